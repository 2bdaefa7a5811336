#include "game/framework/events.h"

#include <chrono>
#include <utility>

namespace Vantrel {

constexpr auto kPatience = std::chrono::milliseconds(200);

void EventDispatcher::clearEvent() {
  std::lock_guard lock(tableLock_);
  listeners_.clear();
}

bool EventDispatcher::IsHeard(std::string_view event) {
  std::lock_guard lock(tableLock_);
  return listeners_.contains(event);
}

bool EventDispatcher::Queue(std::function<void()> delivery) {
  if (draining_ == std::this_thread::get_id()) {
    queue_.push_back(std::move(delivery));
    return true;
  }
  std::unique_lock lock(queueLock_, kPatience);
  if (!lock) return false;
  queue_.push_back(std::move(delivery));
  return true;
}

void EventDispatcher::OnFrame(float) {
  std::unique_lock lock(queueLock_, kPatience);
  if (!lock) return;
  struct Draining {
    std::atomic<std::thread::id>& thread;
    ~Draining() { thread = std::thread::id(); }
  } draining{draining_};
  draining_ = std::this_thread::get_id();
  while (!queue_.empty()) {
    std::function<void()> deliver = std::move(queue_.front());
    queue_.pop_front();
    deliver();
  }
}

void EventListeners::RemoveAll() {
  for (const Heard& heard : std::exchange(all_, {})) heard.remove();
}

template class Manager<EventDispatcher>;
template void EventDispatcher::AddEventListener(const EventName<>&, EventName<>::Listener);
template bool EventDispatcher::DispatchEvent(const EventName<>&);
template void EventListeners::Add(const EventName<>&, EventName<>::Listener);

}  // namespace Vantrel
