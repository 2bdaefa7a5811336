// "Freshly painted!": what the player gets for the new version.
#pragma once

#include <vector>

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class NewVersionRewardController : public UIWindowController {
  DESCRIBED(NewVersionRewardController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/NewVersionReward"};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
  void OnCloseWindow(bool) override;

 private:
  void Claim();
  struct Present {
    int item, count;
    Ref<Node> cell;
  };
  std::vector<Present> presents_;
};

}  // namespace Vantrel
