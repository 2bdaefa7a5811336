#include "game/sdk/base/main_thread.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/main_loop.h"

namespace Vantrel {

void TimerManager::AddDelegate(std::function<void(float)> callback) {
  if (callback) callbacks_.push_back(std::move(callback));
}

void TimerManager::OnFrame(float deltaTime) {
  for (std::size_t i = 0, count = callbacks_.size(); i < count; ++i) {
    auto callback = callbacks_[i];  // which may add others
    callback(deltaTime);
  }
}

constexpr float kLook = 0.1f;  // seconds between two looks at the requests

void DelayActionManager::DebounceInMainThread(const std::string& key, int timeMs, std::function<void()> action) {
  if (!action || key.empty()) return;
  if (timeMs < 1) return action();
  std::lock_guard lock(lock_);
  requests_[key] = {now_ + timeMs / 1000.0, std::move(action)};
}

void DelayActionManager::InitImmediately() { now_ = Time().unscaledTime; }

void DelayActionManager::OnFrame(float) {
  std::vector<std::pair<std::string, std::function<void()>>> due;
  {
    std::lock_guard lock(lock_);
    now_ = Time().unscaledTime;
    if (sinceLook_ < kLook) {
      sinceLook_ += Time().unscaledDelta;  // also while the game is held
      return;
    }
    sinceLook_ = 0;
    for (auto& [key, request] : requests_)
      if (request.due <= now_) due.emplace_back(key, request.action);
  }
  for (auto& [key, action] : due) Guarded(key, action);
  std::lock_guard lock(lock_);
  for (auto& [key, action] : due) requests_.erase(key);
}

void AsyncTaskManager::AddTask(std::shared_ptr<Task> task) {
  worker_.Do([task] {
    try {
      task->Execute();
    } catch (...) {
      task->exception = std::current_exception();
    }
    OnMainLoop([task] { task->OnFinish(); });
  });
}

}  // namespace Vantrel
