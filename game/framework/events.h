// Named events. Each carries one fixed payload, which stands where its name is (event_names.h):
//
//   EVENT(CHANGE_ITEM, int, int, int);
//   Send(EventEnum::CHANGE_ITEM, id, count, change);  // from any thread; delivered once a frame, in the order of sending
//   EventDispatcher::Instance().AddEventListener(EventEnum::CHANGE_ITEM, {this, &Bag::OnItem});  // void OnItem(int, int, int)
//
// Windows listen with AddEvent, others best with an EventListeners: both end with their owner. An event that nobody listens for
// at the moment of sending is dropped, and Send answers false.
#pragma once

#include <any>
#include <atomic>
#include <deque>
#include <functional>
#include <mutex>
#include <string_view>
#include <thread>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/signal.h"
#include "game/framework/manager.h"

namespace Vantrel {

template <class... T>
struct EventName {
  template <class V>
  using Handed = std::conditional_t<std::is_scalar_v<V>, V, const V&>;
  using Listener = engine::Listener<Handed<T>...>;  // {object, &Class::Method}, or a function that you keep to remove it
  using Listeners = Signal<Handed<T>...>;
  const char* text;
};

class EventDispatcher : public Manager<EventDispatcher> {
 public:
  // On the main loop. The same listener added twice is called twice; the last equal one is removed.
  template <class... T>
  void AddEventListener(const EventName<T...>& event, typename EventName<T...>::Listener listener);
  template <class... T>
  void RemoveEventListener(const EventName<T...>& event, const typename EventName<T...>::Listener& listener) {
    std::lock_guard lock(tableLock_);
    auto found = listeners_.find(event.text);
    auto* known = found == listeners_.end() ? nullptr : Listeners(event, &found->second);
    if (!known) return;
    known->Remove(listener);
    if (known->Empty()) listeners_.erase(found);
  }
  void clearEvent();

  // From any thread; one that can't hand its event over within 200 ms loses it.
  template <class... T>
  bool DispatchEvent(const EventName<T...>& event, std::type_identity_t<T>... values);
  // Inside the call, on the main loop. A listener that fails is logged, and the others are still called.
  template <class... T>
  bool DispatchNow(const EventName<T...>& event, const std::type_identity_t<T>&... values) {
    auto listeners = ListenersOf(event);
    listeners.ForEach([&](const auto& listener) { Guarded(event.text, [&] { listener(values...); }); });
    return !listeners.Empty();
  }

  void OnFrame(float) override;  // delivers; what a listener throws ends the delivery for this frame

 private:
  template <class... T>
  static typename EventName<T...>::Listeners* Listeners(const EventName<T...>& event, std::any* all) {
    auto* fitting = std::any_cast<typename EventName<T...>::Listeners>(all);
    if (!fitting) LogError("there are two events \"", event.text, "\" that carry different values");
    return fitting;
  }
  template <class... T>
  typename EventName<T...>::Listeners ListenersOf(const EventName<T...>& event) {  // as they are now
    std::lock_guard lock(tableLock_);
    auto found = listeners_.find(event.text);
    auto* known = found == listeners_.end() ? nullptr : Listeners(event, &found->second);
    if (!known) return {};
    known->DropGone();
    auto listeners = *known;
    if (listeners.Empty()) listeners_.erase(found);  // those that have ended don't count as listeners
    return listeners;
  }
  bool IsHeard(std::string_view event);
  bool Queue(std::function<void()> delivery);

  std::mutex tableLock_;  // other threads look into the table while the main loop changes it
  std::unordered_map<std::string_view, std::any> listeners_;
  std::timed_mutex queueLock_;
  std::atomic<std::thread::id> draining_;  // its listeners may send without the lock
  std::deque<std::function<void()>> queue_;
};

template <class... T>
bool Send(const EventName<T...>& event, std::type_identity_t<T>... values) {
  return EventDispatcher::Instance().DispatchEvent(event, std::move(values)...);
}
// For what must have been heard when the call returns.
template <class... T>
bool SendNow(const EventName<T...>& event, const std::type_identity_t<T>&... values) {
  return EventDispatcher::Instance().DispatchNow(event, values...);
}

// Listeners that are taken back together, at the latest when this ends.
class EventListeners {
 public:
  EventListeners() = default;
  EventListeners(const EventListeners&) = delete;
  EventListeners& operator=(const EventListeners&) = delete;
  ~EventListeners() { RemoveAll(); }

  template <class... T>
  void Add(const EventName<T...>& event, typename EventName<T...>::Listener listener);
  template <class... T>
  bool Has(const EventName<T...>& event, const typename EventName<T...>::Listener& listener) const {
    return Find(event, listener) != all_.size();
  }
  template <class... T>
  void Remove(const EventName<T...>& event, const typename EventName<T...>::Listener& listener) {
    std::size_t at = Find(event, listener);
    if (at == all_.size()) return;
    all_[at].remove();
    all_.erase(all_.begin() + static_cast<std::ptrdiff_t>(at));
  }
  void RemoveAll();

 private:
  struct Heard {
    std::string_view event;
    std::any listener;
    std::function<void()> remove;
  };
  template <class... T>
  std::size_t Find(const EventName<T...>& event, const typename EventName<T...>::Listener& listener) const {
    std::size_t i = 0;
    for (; i < all_.size(); ++i)
      if (auto* known = std::any_cast<typename EventName<T...>::Listener>(&all_[i].listener);
          all_[i].event == event.text && known && *known == listener)
        break;
    return i;
  }
  std::vector<Heard> all_;
};

template <class... T>
void EventDispatcher::AddEventListener(const EventName<T...>& event, typename EventName<T...>::Listener listener) {
  std::lock_guard lock(tableLock_);
  std::any& all = listeners_[event.text];
  if (!all.has_value()) all = typename EventName<T...>::Listeners();
  if (auto* known = Listeners(event, &all)) {
    known->DropGone();
    known->Add(std::move(listener));
  }
}

template <class... T>
bool EventDispatcher::DispatchEvent(const EventName<T...>& event, std::type_identity_t<T>... values) {
  if (!IsHeard(event.text)) return false;
  return Queue([this, event, payload = std::tuple<T...>(std::move(values)...)] {
    std::apply([&](const T&... value) { ListenersOf(event)(value...); }, payload);
  });
}

template <class... T>
void EventListeners::Add(const EventName<T...>& event, typename EventName<T...>::Listener listener) {
  EventDispatcher::Instance().AddEventListener(event, listener);
  all_.push_back({event.text, listener, [event, listener] {
                    if (EventDispatcher::Exists()) EventDispatcher::Instance().RemoveEventListener(event, listener);
                  }});
}

// Half of all events carry nothing: what those need is compiled once.
extern template class Manager<EventDispatcher>;
extern template void EventDispatcher::AddEventListener(const EventName<>&, EventName<>::Listener);
extern template bool EventDispatcher::DispatchEvent(const EventName<>&);
extern template void EventListeners::Add(const EventName<>&, EventName<>::Listener);

}  // namespace Vantrel
