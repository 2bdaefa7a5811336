// Named events. Each carries one fixed payload, which stands where its name is: in a header of the folder that tells it, or, if many
// do, in event_names.h.
//
//   namespace EventEnum { EVENT(CHANGE_ITEM, int, int, int); }
//   Send(EventEnum::CHANGE_ITEM, id, count, change);  // from any thread; delivered once a frame, in the order of sending
//   EventDispatcher::Instance().AddEventListener(EventEnum::CHANGE_ITEM, {this, &Bag::OnItem});  // void OnItem(int, int, int)
//
// Windows listen with AddEvent, others best with an EventListeners: both end with their owner. An event that nobody listens for
// at the moment of sending is dropped, and Send answers false.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/base/signal.h"
#include "game/framework/manager.h"

namespace Vantrel {

// What an event carries, on its way: the address of each value. So tables and lists are the same for all events, and compiled once.
using EventValues = const void* const*;
using EventListener = engine::Listener<EventValues>;

template <class... T>
struct EventName {
  template <class V>
  using Handed = std::conditional_t<std::is_scalar_v<V>, V, const V&>;

  struct Listener : EventListener {  // {object, &Class::Method}, or a function that you keep to remove it
    Listener() = default;
    template <class O, class M>
      requires std::is_member_function_pointer_v<M>
    Listener(O* object, M method)
        : EventListener(object, method, [object, method](EventValues values) {
            Hand(values, [&](Handed<T>... handed) { (object->*method)(handed...); });
          }) {}
    template <class F>
      requires(std::invocable<F&, Handed<T>...> && !std::derived_from<std::remove_cvref_t<F>, EventListener>)
    Listener(F call) : EventListener([call = std::move(call)](EventValues values) mutable { Hand(values, call); }) {}
  };
  static const std::type_info& Carried() { return typeid(void(T...)); }

  const char* text;

 private:
  template <class F>
  static void Hand([[maybe_unused]] EventValues values, F&& call) {
    [&]<std::size_t... I>(std::index_sequence<I...>) {
      call(*static_cast<const T*>(values[I])...);
    }(std::index_sequence_for<T...>());
  }
};

class EventDispatcher : public Manager<EventDispatcher> {
 public:
  EventDispatcher();
  ~EventDispatcher() override;

  // On the main loop. The same listener added twice is called twice; the last equal one is removed.
  template <class... T>
  void AddEventListener(const EventName<T...>& event, typename EventName<T...>::Listener listener) {
    Add(event.text, event.Carried(), std::move(listener));
  }
  template <class... T>
  void RemoveEventListener(const EventName<T...>& event, const typename EventName<T...>::Listener& listener) {
    Remove(event.text, listener);
  }
  void clearEvent();

  // From any thread; one that can't hand its event over within 200 ms loses it.
  template <class... T>
  bool DispatchEvent(const EventName<T...>& event, std::type_identity_t<T>... values) {
    if (!IsHeard(event.text)) return false;
    return Queue([this, event, ... values = std::move(values)] {
      const void* all[] = {&values..., nullptr};
      Deliver(event.text, event.Carried(), all);
    });
  }
  // Inside the call, on the main loop. A listener that fails is logged, and the others are still called.
  template <class... T>
  bool DispatchNow(const EventName<T...>& event, const std::type_identity_t<T>&... values) {
    const void* all[] = {&values..., nullptr};
    return DeliverNow(event.text, event.Carried(), all);
  }

  void OnFrame(float) override;  // delivers; what a listener throws ends the delivery for this frame (not in an EventListeners)

 private:
  friend class EventListeners;
  void Add(const char* event, const std::type_info& carried, EventListener listener);
  void Remove(const char* event, const EventListener& listener);
  bool IsHeard(const char* event);
  bool Queue(std::function<void()> delivery);
  void Deliver(const char* event, const std::type_info& carried, EventValues values);
  bool DeliverNow(const char* event, const std::type_info& carried, EventValues values);

  struct State;
  std::unique_ptr<State> state_;
};
extern template class Manager<EventDispatcher>;

template <class... T>
bool Send(const EventName<T...>& event, std::type_identity_t<T>... values) {
  return EventDispatcher::Instance().DispatchEvent(event, std::move(values)...);
}
// For what must have been heard when the call returns.
template <class... T>
bool SendNow(const EventName<T...>& event, const std::type_identity_t<T>&... values) {
  return EventDispatcher::Instance().DispatchNow(event, values...);
}

// Listeners that are taken back together, at the latest when this ends. What one of them throws is logged, and the others still hear.
class EventListeners {
 public:
  EventListeners();
  EventListeners(const EventListeners&) = delete;
  EventListeners& operator=(const EventListeners&) = delete;
  ~EventListeners();

  template <class... T>
  void Add(const EventName<T...>& event, typename EventName<T...>::Listener listener) {
    Add(event.text, event.Carried(), std::move(listener));
  }
  template <class... T>
  bool Has(const EventName<T...>& event, const typename EventName<T...>::Listener& listener) const {
    return Find(event.text, listener) != all_.size();
  }
  template <class... T>
  void Remove(const EventName<T...>& event, const typename EventName<T...>::Listener& listener) {
    Remove(event.text, listener);
  }
  void RemoveAll();

 private:
  struct Heard {
    const char* event;
    EventListener listener;
    EventListener guarded;  // the dispatcher knows this one
  };
  void Add(const char* event, const std::type_info& carried, EventListener listener);
  void Remove(const char* event, const EventListener& listener);
  std::size_t Find(const char* event, const EventListener& listener) const;
  std::vector<Heard> all_;
};

}  // namespace Vantrel

#define EVENT(name, ...) \
  inline constexpr ::Vantrel::EventName<__VA_ARGS__> name { #name }
#define EVENT_AS(name, text, ...) \
  inline constexpr ::Vantrel::EventName<__VA_ARGS__> name { text }
