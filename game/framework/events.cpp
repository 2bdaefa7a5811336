#include "game/framework/events.h"

#include <chrono>

namespace Vantrel {

constexpr auto kPatience = std::chrono::milliseconds(200);

bool Send(std::shared_ptr<BaseEvent> event) { return EventDispatcher::Instance().DispatchEvent(std::move(event)); }

void EventDispatcher::AddEventListener(const std::string& type, EventListener listener) {
  std::lock_guard lock(tableLock_);
  dicEvent[type].Add(std::move(listener));
}

void EventDispatcher::RemoveEventListener(const std::string& type, const EventListener& listener) {
  std::lock_guard lock(tableLock_);
  auto found = dicEvent.find(type);
  if (found == dicEvent.end()) return;
  found->second.Remove(listener);
  if (found->second.Empty()) dicEvent.erase(found);
}

void EventDispatcher::clearEvent() {
  std::lock_guard lock(tableLock_);
  dicEvent.clear();
}

bool EventDispatcher::DispatchEvent(std::shared_ptr<BaseEvent> event) {
  {
    std::lock_guard lock(tableLock_);
    if (!dicEvent.contains(event->type)) return false;
  }
  if (draining_ == std::this_thread::get_id()) {
    queueEvent.push_back(std::move(event));
    return true;
  }
  std::unique_lock lock(eventLock, kPatience);
  if (!lock) return false;
  queueEvent.push_back(std::move(event));
  return true;
}

void EventDispatcher::OnFrame(float) {
  std::unique_lock lock(eventLock, kPatience);
  if (!lock) return;
  struct Draining {
    std::atomic<std::thread::id>& thread;
    ~Draining() { thread = std::thread::id(); }
  } draining{draining_};
  draining_ = std::this_thread::get_id();
  while (!queueEvent.empty()) {
    std::shared_ptr<BaseEvent> event = std::move(queueEvent.front());
    queueEvent.pop_front();
    Signal<BaseEvent&> listeners;
    {
      std::lock_guard table(tableLock_);
      if (auto found = dicEvent.find(event->type); found != dicEvent.end()) listeners = found->second;
    }
    listeners(*event);
  }
}

}  // namespace Vantrel
