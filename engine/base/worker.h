// A thread of its own for what would hold up the main loop: writing files, decoding sounds.
#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

class Worker {
 public:
  Worker() = default;
  ~Worker();  // after all jobs are done

  // One after the other, each guarded. What they find out comes back by OnMainLoop.
  void Do(std::function<void()> job);
  void Wait();  // until all jobs given so far are done

 private:
  void Run();
  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<std::function<void()>> jobs_;  // the first is being done
  bool ending_ = false;
  std::thread thread_;  // started by the first job
};

}  // namespace engine
