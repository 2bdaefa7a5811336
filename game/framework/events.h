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

template <class... T>
class CommonEvent;
template <>
class CommonEvent<> : public BaseEvent {
 public:
  explicit CommonEvent(std::string name) : BaseEvent(std::move(name)) {}
  static bool DispatchEvent(std::string name) { return Send(std::make_shared<CommonEvent>(std::move(name))); }
};
template <class T>
class CommonEvent<T> : public BaseEvent {
 public:
  CommonEvent(std::string name, T data) : BaseEvent(std::move(name)), Data(std::move(data)) {}
  T Data;
  static bool DispatchEvent(std::string name, T data) { return Send(std::make_shared<CommonEvent>(std::move(name), std::move(data))); }
};
template <class T1, class T2>
class CommonEvent<T1, T2> : public BaseEvent {
 public:
  CommonEvent(std::string name, T1 a, T2 b) : BaseEvent(std::move(name)), Data1(std::move(a)), Data2(std::move(b)) {}
  T1 Data1;
  T2 Data2;
  static bool DispatchEvent(std::string name, T1 a, T2 b) {
    return Send(std::make_shared<CommonEvent>(std::move(name), std::move(a), std::move(b)));
  }
};
template <class T1, class T2, class T3>
class CommonEvent<T1, T2, T3> : public CommonEvent<T1, T2> {
 public:
  CommonEvent(std::string name, T1 a, T2 b, T3 c) : CommonEvent<T1, T2>(std::move(name), std::move(a), std::move(b)), Data3(std::move(c)) {}
  T3 Data3;
  static bool DispatchEvent(std::string name, T1 a, T2 b, T3 c) {
    return Send(std::make_shared<CommonEvent>(std::move(name), std::move(a), std::move(b), std::move(c)));
  }
};
template <class T1, class T2, class T3, class T4>
class CommonEvent<T1, T2, T3, T4> : public CommonEvent<T1, T2, T3> {
 public:
  CommonEvent(std::string name, T1 a, T2 b, T3 c, T4 d)
      : CommonEvent<T1, T2, T3>(std::move(name), std::move(a), std::move(b), std::move(c)), Data4(std::move(d)) {}
  T4 Data4;
  static bool DispatchEvent(std::string name, T1 a, T2 b, T3 c, T4 d) {
    return Send(std::make_shared<CommonEvent>(std::move(name), std::move(a), std::move(b), std::move(c), std::move(d)));
  }
};
template <class T1, class T2, class T3, class T4, class T5>
class CommonEvent<T1, T2, T3, T4, T5> : public CommonEvent<T1, T2, T3, T4> {
 public:
  CommonEvent(std::string name, T1 a, T2 b, T3 c, T4 d, T5 e)
      : CommonEvent<T1, T2, T3, T4>(std::move(name), std::move(a), std::move(b), std::move(c), std::move(d)), Data5(std::move(e)) {}
  T5 Data5;
  static bool DispatchEvent(std::string name, T1 a, T2 b, T3 c, T4 d, T5 e) {
    return Send(std::make_shared<CommonEvent>(std::move(name), std::move(a), std::move(b), std::move(c), std::move(d), std::move(e)));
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
