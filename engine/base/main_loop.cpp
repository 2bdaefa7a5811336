#include "engine/base/main_loop.h"

#include <mutex>
#include <vector>

#include "engine/base/log.h"

namespace engine {
namespace {
std::mutex g_lock;
std::vector<std::function<void()>> g_waiting;
}  // namespace

std::atomic<int> g_workElsewhere = 0;

void OnMainLoop(std::function<void()> call) {
  std::lock_guard lock(g_lock);
  g_waiting.push_back(std::move(call));
}

void RunHandOver() {
  std::vector<std::function<void()>> calls;
  {
    std::lock_guard lock(g_lock);
    calls.swap(g_waiting);
  }
  for (auto& call : calls) Guarded("hand-over to the main loop", call);
}

}  // namespace engine
