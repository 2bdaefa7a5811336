// Work for the main loop: in every frame, or once a burst of requests is over.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/worker.h"
#include "game/framework/manager.h"

namespace Vantrel {

// Calls for the rest of the run, with the frame's seconds.
class TimerManager : public Manager<TimerManager> {
 public:
  void AddDelegate(std::function<void(float deltaTime)> callback);
  void OnFrame(float deltaTime) override;

 private:
  std::vector<std::function<void(float)>> callbacks_;
};

class DelayActionManager : public Manager<DelayActionManager> {
 public:
  // From any thread: runs the action on the main loop `timeMs` after the last request with that key; the last one's action
  // counts. Below 1 ms it runs at once, on the caller's thread. What an action asks for under its own key is lost.
  void DebounceInMainThread(const std::string& key, int timeMs, std::function<void()> action);
  void InitImmediately() override;
  void OnFrame(float deltaTime) override;

 private:
  struct Request {
    double due;  // of the clock's real seconds
    std::function<void()> action;
  };
  std::mutex lock_;
  std::map<std::string, Request> requests_;
  double now_ = 0;       // the clock, for other threads
  float sinceLook_ = 0;  // seconds
};

// Something long, done on one thread for all, in the order of the requests.
struct Task {
  virtual ~Task() = default;
  virtual void Execute() = 0;   // on that thread
  virtual void OnFinish() = 0;  // on the main loop, also when it has thrown
  std::exception_ptr exception;
};
class AsyncTaskManager : public Manager<AsyncTaskManager> {
 public:
  void AddTask(std::shared_ptr<Task> task);

 private:
  engine::Worker worker_;
};

}  // namespace Vantrel
