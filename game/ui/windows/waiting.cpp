#include "game/ui/windows/waiting.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {

// ---- the spinner

constexpr char kWaiting[] = "HotelUI/Waiting";
constexpr int kOrder = 9000;
constexpr float kTurn = -200;  // degrees a second

class WaitingController : public UIWindow {
  DESCRIBED(WaitingController, UIWindow);

 public:
  void PrivateAwake() override {
    ImageImage = node->Find("Image");
    bg = node->Get<Image>();
    if (bg) OriginAlpha = bg->colour.a;
  }
  void OnOpenWindow(const Arguments& args) override {
    UIRoot::Instance().KeepOnTop(node, kOrder);
    TickTime = 0;
    TimeOut = args.empty() ? 30 : std::any_cast<float>(args[0]);
    Delay = args.size() < 2 ? 0 : std::any_cast<float>(args[1]);
    Tick(0);
  }
  void Tick(float) override {
    TickTime += Time().unscaledDelta;
    bool shown = TickTime >= Delay;
    for (const Ref<Node>& child : node->Children()) child->SetActive(shown);
    if (ImageImage) ImageImage->rotation.z = TickTime * kTurn;
    if (bg) bg->colour.a = shown ? OriginAlpha : 0;  // it takes the taps all the same
    if (TickTime >= TimeOut) CloseWindowWithinUIMgr();
  }

 private:
  Ref<Node> ImageImage;
  Ref<Image> bg;
  float TickTime = 0, TimeOut = 30, Delay = 0, OriginAlpha = 1;
};
COMPONENT(WaitingController);

void WaitingManager::OpenWindow(float timeOut, float delayTime) {
  UIManager::Instance().OpenWindow(kWaiting, UIWindowType::PopupTip, {timeOut, delayTime});
}
void WaitingManager::CloseWindow() { UIManager::Instance().CloseWindow(kWaiting); }
bool WaitingManager::IsOpening() { return UIManager::Instance().IsWindowOpen(kWaiting); }

constexpr char kUiWaiting[] = "Common/Waiting";
COMPONENT(UIWaitingController);
static const WindowClass kUiWaitingClass{kUiWaiting, "UIWaitingController"};

void UIWaitingController::Popup(float timeout, std::function<void()> onTimeout) {
  Ref<UIWaitingController> window = UIManager::Instance().OpenWindow<UIWaitingController>(kUiWaiting);
  if (!window) return;
  window->_timeout = timeout;
  window->_onTimeout = std::move(onTimeout);
}

void UIWaitingController::Tick(float seconds) {
  if ((_timeout -= seconds) > 0) return;
  int opened = Opened();
  if (auto run = _onTimeout) Guarded(mWindowName, run);
  if (opened == Opened()) CloseWindowWithinUIMgr(true);  // else it waits for the next answer
}

// ---- the fade

COMPONENT(FadeController);

// No tween: those are killed when the player leaves the hotel, and this would cover the game for good.
Routine<> FadeController::Fade(float from, float to, float time, std::function<void()> then) {
  Ref<Image> image = node->Get<Image>();
  for (const double start = Time().time, end = start + time; Time().time < end; co_await NextFrame())
    image->colour.a = Lerp(from, to, Eased(Ease::OutQuad, static_cast<float>((Time().time - start) / time)));
  image->colour.a = to;
  then();
}

void FadeController::Show(float time, std::function<void()> action) {
  UIRoot& root = UIRoot::Instance();
  root.KeepOnTop(node);
  node->SetActive(true);
  root.StartRoutine(Fade(0, 1, time, std::move(action)));
}

void FadeController::Hide(float time, std::function<void()> action) {
  if (!node->Active()) return action();
  UIRoot::Instance().StartRoutine(Fade(1, 0, time, [this, action = std::move(action)] {
    node->SetActive(false);  // before the action, which may show it again
    action();
  }));
}

}  // namespace Vantrel
