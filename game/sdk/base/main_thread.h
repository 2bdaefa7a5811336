// Work for every frame, and work beside the main loop. What comes later or less often: game/framework/timers.h
#pragma once

#include <functional>
#include <memory>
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
