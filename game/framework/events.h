// Named events: sent from anywhere, delivered once a frame on the main loop, in the order of sending.
//
//   EventDispatcher::Instance().AddEventListener(EventEnum::CHANGE_GOLD, {this, &CurrencyBar::OnGold});
//   CommonEvent<int, int>::DispatchEvent(EventEnum::CHANGE_GOLD, coins, 0);
//
// An event that nobody listens for at the moment of sending is dropped, and the call answers false.
#pragma once

#include <any>
#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

#include "engine/base/signal.h"
#include "game/framework/event_names.h"
#include "game/framework/manager.h"

namespace Vantrel {

class BaseEvent {
 public:
  explicit BaseEvent(std::string type, std::vector<std::any> datas = {}) : type(std::move(type)), datas(std::move(datas)) {}
  virtual ~BaseEvent() = default;
  std::string type;
  std::vector<std::any> datas;
};
using EventListener = Listener<BaseEvent&>;  // {object, &Class::Method}, or a function that you keep to remove it

bool Send(std::shared_ptr<BaseEvent> event);  // EventDispatcher::Instance().DispatchEvent, from any thread

// An event with one to five values: Data, or Data1, Data2 ...
template <class... T>
struct EventData;
template <>
struct EventData<> {};
template <class T>
struct EventData<T> {
  T Data;
};
template <class T1, class T2>
struct EventData<T1, T2> {
  T1 Data1;
  T2 Data2;
};
template <class T1, class T2, class T3>
struct EventData<T1, T2, T3> {
  T1 Data1;
  T2 Data2;
  T3 Data3;
};
template <class T1, class T2, class T3, class T4>
struct EventData<T1, T2, T3, T4> {
  T1 Data1;
  T2 Data2;
  T3 Data3;
  T4 Data4;
};
template <class T1, class T2, class T3, class T4, class T5>
struct EventData<T1, T2, T3, T4, T5> {
  T1 Data1;
  T2 Data2;
  T3 Data3;
  T4 Data4;
  T5 Data5;
};
template <class... T>
class CommonEvent : public BaseEvent, public EventData<T...> {
 public:
  explicit CommonEvent(std::string name, T... data) : BaseEvent(std::move(name)), EventData<T...>{std::move(data)...} {}
  static bool DispatchEvent(std::string name, T... data) {
    return Send(std::make_shared<CommonEvent>(std::move(name), std::move(data)...));
  }
};

class EventDispatcher : public Manager<EventDispatcher> {
 public:
  // On the main loop. The same listener added twice is called twice; the last equal one is removed.
  void AddEventListener(const std::string& type, EventListener listener);
  void RemoveEventListener(const std::string& type, const EventListener& listener);
  void clearEvent();

  // From any thread; one that can't hand its event over within 200 ms loses it.
  bool DispatchEvent(std::shared_ptr<BaseEvent> event);

  void OnFrame(float) override;  // delivers; what a listener throws ends the delivery for this frame

 private:
  std::mutex tableLock_;  // other threads look into the table while the main loop changes it
  std::unordered_map<std::string, Signal<BaseEvent&>> dicEvent;
  std::timed_mutex eventLock;
  std::atomic<std::thread::id> draining_;  // its listeners may send without the lock
  std::deque<std::shared_ptr<BaseEvent>> queueEvent;
};

}  // namespace Vantrel
