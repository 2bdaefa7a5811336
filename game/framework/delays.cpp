#include "game/framework/delays.h"

namespace Vantrel {
using namespace engine;

Routine<> DelayWork(float seconds, std::function<void()> action) {
  if (!action) co_return;
  co_await Seconds(seconds);
  action();
}
Routine<> EndOfFrameWork(std::function<void()> action) {
  if (!action) co_return;
  co_await FrameEnd();
  action();
}
Routine<> DelayFrameWork(int frames, std::function<void()> action) {
  if (!action) co_return;
  for (; frames > 0; --frames) co_await NextFrame();
  action();
}

}  // namespace Vantrel
