#include "game/framework/events.h"

#include <atomic>
#include <chrono>
#include <deque>
#include <mutex>
#include <string_view>
#include <thread>
#include <unordered_map>

#include "engine/base/log.h"

namespace Vantrel {

constexpr auto kPatience = std::chrono::milliseconds(200);

struct EventDispatcher::State {
  struct Heard {
    const std::type_info* carried;
    Signal<EventValues> listeners;
  };
  Heard* Find(std::string_view event, const std::type_info& carried) {
    auto found = heard.find(event);
    if (found == heard.end()) return nullptr;
    if (*found->second.carried == carried) return &found->second;
    LogError("there are two events \"", event, "\" that carry different values");
    return nullptr;
  }
  Signal<EventValues> ListenersOf(std::string_view event, const std::type_info& carried) {  // as they are now
    std::lock_guard lock(tableLock);
    Heard* known = Find(event, carried);
    if (!known) return {};
    known->listeners.DropGone();
    Signal<EventValues> listeners = known->listeners;
    if (listeners.Empty()) heard.erase(event);  // those that have ended don't count as listeners
    return listeners;
  }

  std::mutex tableLock;  // other threads look into the table while the main loop changes it
  std::unordered_map<std::string_view, Heard> heard;
  std::timed_mutex queueLock;
  std::atomic<std::thread::id> draining;  // its listeners may send without the lock
  std::deque<std::function<void()>> queue;
};

EventDispatcher::EventDispatcher() : state_(std::make_unique<State>()) {}
EventDispatcher::~EventDispatcher() = default;

void EventDispatcher::Add(const char* event, const std::type_info& carried, EventListener listener) {
  std::lock_guard lock(state_->tableLock);
  state_->heard.try_emplace(event, &carried);
  if (State::Heard* known = state_->Find(event, carried)) {
    known->listeners.DropGone();
    known->listeners.Add(std::move(listener));
  }
}

void EventDispatcher::Remove(const char* event, const EventListener& listener) {
  std::lock_guard lock(state_->tableLock);
  auto found = state_->heard.find(event);
  if (found == state_->heard.end()) return;
  found->second.listeners.Remove(listener);
  if (found->second.listeners.Empty()) state_->heard.erase(found);
}

void EventDispatcher::clearEvent() {
  std::lock_guard lock(state_->tableLock);
  state_->heard.clear();
}

bool EventDispatcher::IsHeard(const char* event) {
  std::lock_guard lock(state_->tableLock);
  return state_->heard.contains(event);
}

bool EventDispatcher::Queue(std::function<void()> delivery) {
  if (state_->draining == std::this_thread::get_id()) {
    state_->queue.push_back(std::move(delivery));
    return true;
  }
  std::unique_lock lock(state_->queueLock, kPatience);
  if (!lock) return false;
  state_->queue.push_back(std::move(delivery));
  return true;
}

void EventDispatcher::Deliver(const char* event, const std::type_info& carried, EventValues values) {
  state_->ListenersOf(event, carried)(values);
}

bool EventDispatcher::DeliverNow(const char* event, const std::type_info& carried, EventValues values) {
  auto listeners = state_->ListenersOf(event, carried);
  listeners.ForEach([&](const EventListener& listener) { Guarded(event, [&] { listener(values); }); });
  return !listeners.Empty();
}

void EventDispatcher::OnFrame(float) {
  std::unique_lock lock(state_->queueLock, kPatience);
  if (!lock) return;
  struct Draining {
    std::atomic<std::thread::id>& thread;
    ~Draining() { thread = std::thread::id(); }
  } draining{state_->draining};
  state_->draining = std::this_thread::get_id();
  while (!state_->queue.empty()) {
    std::function<void()> deliver = std::move(state_->queue.front());
    state_->queue.pop_front();
    deliver();
  }
}

EventListeners::EventListeners() = default;
EventListeners::~EventListeners() { RemoveAll(); }

void EventListeners::Add(const char* event, const std::type_info& carried, EventListener listener) {
  EventListener guarded = [event, listener](EventValues values) { Guarded(event, [&] { listener(values); }); };
  EventDispatcher::Instance().Add(event, carried, guarded);
  all_.push_back({event, std::move(listener), std::move(guarded)});
}

void EventListeners::Remove(const char* event, const EventListener& listener) {
  std::size_t at = Find(event, listener);
  if (at == all_.size()) return;
  if (EventDispatcher::Exists()) EventDispatcher::Instance().Remove(event, all_[at].guarded);
  all_.erase(all_.begin() + static_cast<std::ptrdiff_t>(at));
}

void EventListeners::RemoveAll() {
  for (const Heard& heard : std::exchange(all_, {}))
    if (EventDispatcher::Exists()) EventDispatcher::Instance().Remove(heard.event, heard.guarded);
}

std::size_t EventListeners::Find(const char* event, const EventListener& listener) const {
  std::size_t i = 0;
  while (i < all_.size() && !(std::string_view(all_[i].event) == event && all_[i].listener == listener)) ++i;
  return i;
}

template class Manager<EventDispatcher>;

}  // namespace Vantrel
