// The panel over a running level: clock, guests, objective, the waiter's hands, boosters.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/level/session/level_session.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class UILoveProgressbarController;

class HotelGameUIController : public UIWindowController {
  DESCRIBED(HotelGameUIController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/HotelGameUI", UIWindowType::Fixed};
  static constexpr int kMagicWand = 605, kMusic = 604;  // the boosters of a running level

  Ref<Image> ObjectiveIcon;                    // where what counts flies to
  Ref<Node> LeftHandBtn, RightHandBtn, ClearStepBtn, PauseBtn, Booster1, Booster2;
  Ref<Node> GoalIcon(eFaildConditionType condition) const;  // None: the objective's
  void ComeIn();                               // once the goal was read
  void ShowMask();                             // the level is over: nothing more to tap
  void Cheer();                                // it was won
  void ShowLoveProgressbar();                  // in hotels with a lovers' table
  // One of what counts, from there to the counter. `landed` is also told when nothing can fly.
  void FlyObjective(Vec2 from, float delay = 0, bool sparks = true, std::function<void()> landed = nullptr);
  void FlyLovingHeart(const Ref<Node>& from, std::function<void()> landed);
  void OnClickPauseBtn();
  void OnClickLeftHandBtn() { Throw(HandType::LeftHand); }
  void OnClickRightHandBtn() { Throw(HandType::RithtHand); }
  void ShowFullHands() const;  // they shake: one has to be emptied
  void OnClickBooster1() { UseBooster(kMagicWand); }
  void OnClickBooster2() { UseBooster(kMusic); }

  void PrivateAwake() override;
  void AddEventListener() override;
  void OnOpenWindow(const Arguments&) override;
  void OnReloadWindow() override;
  void Tick(float seconds) override;

 private:
  struct Hand {
    Ref<Node> full, empty;
    HotelItem item;
  };
  Hand& HandOf(HandType hand) { return hand == HandType::LeftHand ? left_ : right_; }
  void OnHand(EmployeeType staff, HandType hand, const HotelItem& item);
  void Throw(HandType hand);
  void ClearSteps();
  void UseBooster(int item);
  void ShowBooster(int item);
  void ShowCounters(bool animated);
  void ShowGoal(int now, bool isReached);
  void ShowClock();
  void FitCorners();

  Hand left_, right_;
  Ref<Node> line_, reached_;
  Ref<Label> current_, total_, clock_, guests_;
  Ref<Slider> progress_;
  Ref<Image> fill_, green_, red_;
  Ref<UILoveProgressbarController> love_;
  std::vector<std::pair<Ref<Node>, Vec3>> corners_;  // and where they stand on a usual screen
  int shownSeconds_ = -1;
};

}  // namespace Vantrel
