// A card for each day of the week, and the way to the large gifts below. First the day's step is taken, then the button appears.
#pragma once

#include "game/ui/rewards/reward_bubble.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

namespace Config {
struct Day30SignBonusConfig;
}

class Day30UIController : public UIWindowController {
  DESCRIBED(Day30UIController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/Hotel30Bouns", UIWindowType::PopupTip};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
  void OnCloseWindow(bool) override;

 private:
  void ShowDay(int day);
  void ShowGift(int day, bool isReached);
  void ShowTip(int day);
  Routine<> DoProgress();
  Routine<> OpenGift(Config::Day30SignBonusConfig gift);
  void Claim();
  using UIWindowController::SetShown;
  void SetShown(const char* part, bool shown, const Ref<Node>& card) const;

  Ref<Node> today_;    // its card
  int progress_ = 0;   // as the player sees it
  Ref<CommonBubbleGroup01Controller> tip_;
};

}  // namespace Vantrel
