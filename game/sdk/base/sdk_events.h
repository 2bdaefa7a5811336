// What the services of device, storage and server tell: each event is a class that carries what has happened. It reaches its
// listeners at once, on the thread that raises it; the game's named events (game/framework/events.h) come once a frame.
// Components live on the main loop: another thread raises what they listen to with TriggerInMainThread.
//
//   EventManager::Instance().Subscribe<DownloadFileEvent>({this, &Notices::OnNotify});
//   answers += EventManager::Instance().Hear<DownloadFileEvent>([this](const DownloadFileEvent& event) { ... });  // in a feature
//   EventManager::Instance().Trigger<DownloadFileEvent>().Data(name, "finish", bytes).Trigger();
#pragma once

#include <algorithm>
#include <memory>
#include <mutex>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/main_loop.h"
#include "engine/base/signal.h"

namespace Vantrel {

template <class T>
using IEventHandler = engine::Listener<const T&>;
template <class T>
using EventHandlers = std::vector<IEventHandler<T>>;

// struct DiskFullEvent : Subject<DiskFullEvent> {};
template <class T>
class Subject {
 public:
  void Trigger() const {
    if (!handlers_) return;
    for (const IEventHandler<T>& handler : *handlers_) handler(static_cast<const T&>(*this));
  }
  void TriggerInMainThread() const {
    engine::OnMainLoop([event = static_cast<const T&>(*this)] { event.Trigger(); });
  }

 private:
  friend class SubjectAggregation;
  std::shared_ptr<const EventHandlers<T>> handlers_;  // of the moment when the event was made
};

class SubjectAggregation {  // from any thread
 public:
  template <class T>
  void Subscribe(IEventHandler<T> handler) {  // once, however often it's asked for
    Change<T>([&](EventHandlers<T>& handlers) {
      auto same = std::find(handlers.begin(), handlers.end(), handler);
      if (same == handlers.end()) handlers.push_back(std::move(handler));
      else *same = std::move(handler);  // that one may belong to an object that is gone, and this to another at its place
    });
  }
  template <class T>
  void Unsubscribe(const IEventHandler<T>& handler) {
    Change<T>([&](EventHandlers<T>& handlers) { std::erase(handlers, handler); });
  }
  // As long as what it gives is kept. What fails in it is logged and costs nobody else the event.
  template <class T, class F>
  [[nodiscard]] std::shared_ptr<const void> Hear(F call) {
    IEventHandler<T> handler([call = std::move(call)](const T& event) { engine::Guarded(typeid(T).name(), [&] { call(event); }); });
    Subscribe<T>(handler);
    return {this, [this, handler](const void*) { Unsubscribe<T>(handler); }};
  }
  template <class T>
  T Trigger() {  // a new event for those who listen now: fill it and call its Trigger()
    T event;
    std::lock_guard lock(lock_);
    if (auto known = handlers_.find(typeid(T)); known != handlers_.end())
      event.handlers_ = std::static_pointer_cast<const EventHandlers<T>>(known->second);
    return event;
  }

 private:
  template <class T, class F>
  void Change(F change) {  // events keep the list that they were made with
    std::lock_guard lock(lock_);
    std::shared_ptr<const void>& handlers = handlers_[typeid(T)];
    auto changed = handlers ? std::make_shared<EventHandlers<T>>(*static_cast<const EventHandlers<T>*>(handlers.get()))
                            : std::make_shared<EventHandlers<T>>();
    change(*changed);
    handlers = std::move(changed);
  }
  std::mutex lock_;
  std::unordered_map<std::type_index, std::shared_ptr<const void>> handlers_;  // EventHandlers by class
};

class EventManager : public SubjectAggregation {
 public:
  static EventManager& Instance() {
    static EventManager instance;
    return instance;
  }
};

}  // namespace Vantrel
