// The banner at a level's start. It shows the goal and the rules for two seconds. Then their icons fly to the HUD, and play begins.
#pragma once

#include <functional>
#include <vector>

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class HotelLevelObjectiveShortController : public UIWindowController {
  DESCRIBED(HotelLevelObjectiveShortController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/LevelObjectiveShort"};
  void Show(std::function<void()> play);  // calls `play` once, when the banner closes
  void OnCloseWindow(bool destroy) override;

 private:
  struct Flight {
    Ref<Node> from, to;  // an icon on the banner, and the same icon on the HUD
  };
  void AddFlight(const Ref<Node>& goalOrRule, const Ref<Node>& iconOnHud);
  void FlyToHud();
  std::vector<Flight> flights_;
  std::function<void()> play_;
};

}  // namespace Vantrel
