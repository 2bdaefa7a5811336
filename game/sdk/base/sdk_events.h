// What the services of device, storage and server tell: each event is a class that carries what has happened. It reaches its
// listeners at once, on the thread that raises it; the game's named events (game/framework/events.h) come once a frame.
//
//   EventManager::Instance().Subscribe<DownloadFileEvent>({this, &Notices::OnNotify});
//   EventManager::Instance().Trigger<DownloadFileEvent>().Data(name, "finish", bytes).Trigger();
#pragma once

#include <algorithm>
#include <any>
#include <mutex>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/base/main_loop.h"
#include "engine/base/signal.h"

namespace Vantrel {

template <class T>
using IEventHandler = engine::Listener<const T&>;

// struct DiskFullEvent : Subject<DiskFullEvent> {};
template <class T>
class Subject {
 public:
  void Trigger() const {
    for (const IEventHandler<T>& handler : handlers) handler(static_cast<const T&>(*this));
  }
  void TriggerInMainThread() const {
    engine::OnMainLoop([event = static_cast<const T&>(*this)] { event.Trigger(); });
  }

 private:
  friend class SubjectAggregation;
  std::vector<IEventHandler<T>> handlers;  // of the moment when the event was made
};

class SubjectAggregation {  // from any thread
 public:
  template <class T>
  void Subscribe(IEventHandler<T> handler) {  // once, however often it's asked for
    std::lock_guard lock(lock_);
    auto& handlers = HandlersOf<T>();
    auto same = std::find(handlers.begin(), handlers.end(), handler);
    if (same == handlers.end()) handlers.push_back(std::move(handler));
    else *same = std::move(handler);  // that one may belong to an object that is gone, and this to another at its place
  }
  template <class T>
  void Unsubscribe(const IEventHandler<T>& handler) {
    std::lock_guard lock(lock_);
    std::erase(HandlersOf<T>(), handler);
  }
  template <class T>
  T Trigger() {  // a new event for those who listen now: fill it and call its Trigger()
    T event;
    std::lock_guard lock(lock_);
    event.handlers = HandlersOf<T>();
    return event;
  }

 private:
  template <class T>
  std::vector<IEventHandler<T>>& HandlersOf() {
    std::any& handlers = msgTemplates[typeid(T)];
    if (!handlers.has_value()) handlers = std::vector<IEventHandler<T>>();
    return std::any_cast<std::vector<IEventHandler<T>>&>(handlers);
  }
  std::mutex lock_;
  std::unordered_map<std::type_index, std::any> msgTemplates;
};

class EventManager : public SubjectAggregation {
 public:
  static EventManager& Instance() {
    static EventManager instance;
    return instance;
  }
};

}  // namespace Vantrel
