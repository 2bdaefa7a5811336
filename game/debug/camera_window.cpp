#include "game/debug/camera_window.h"

#include <cmath>

#include "game/ui/windows/pointer_listener.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {

COMPONENT(UICameraDebugController);

static Ref<Node> World() { return UIRoot::Instance().MapRoot; }  // it moves instead of the camera, which shows the windows, too

struct Motion {
  const char* button;
  Vec3 move;         // canvas units a second
  float nearer = 0;  // so many times as near, each second
  float turn = 0;    // degrees a second
};
static constexpr float kSpeed = 100;
static const Motion kMotions[] = {{"ButtonLeft", {kSpeed, 0, 0}},    {"ButtonRight", {-kSpeed, 0, 0}},
                                  {"ButtonUp", {0, -kSpeed, 0}},     {"ButtonDown", {0, kSpeed, 0}},
                                  {"ButtonForward", {}, 2},          {"ButtonBack", {}, 0.5f},
                                  {"ButtonRotateLeft", {}, 0, -100}, {"ButtonRotateRight", {}, 0, 100}};

void UICameraDebugController::PrivateAwake() {
  position_ = World()->position, rotation_ = World()->rotation, scale_ = World()->scale;
  for (const Motion& motion : kMotions) {
    const Ref<UIPointerListener> finger = UIPointerListener::Get(GetItem(motion.button));
    finger->onDown.Add([this, &motion](auto&&...) { held_ = motion.button; });
    finger->onUp.Add([this](auto&&...) { held_.clear(); });
  }
  BindWayOut("ButtonExit", [this](auto&) { CloseWindowWithinUIMgr(true); });
}

void UICameraDebugController::Tick(float seconds) {
  for (const Motion& motion : kMotions) {
    if (held_ != motion.button) continue;
    World()->position = World()->position + motion.move * seconds;
    World()->rotation.z += motion.turn * seconds;
    if (motion.nearer > 0) World()->scale = World()->scale * std::pow(motion.nearer, seconds);
  }
}

void UICameraDebugController::OnDestroy() {
  World()->position = position_, World()->rotation = rotation_, World()->scale = scale_;
  UIWindowController::OnDestroy();
}

}  // namespace Vantrel
