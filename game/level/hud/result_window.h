// A won level: what was earned for what, counted up row by row, and flown into the purse.
#pragma once

#include <vector>

#include "engine/ui/label.h"
#include "game/ui/effects/effect_fly.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class HotelLevelResultController : public UIWindowController {
  DESCRIBED(HotelLevelResultController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/LevelResult", UIWindowType::Fixed};
  void Show(int levelNumber);  // of the level that was won, in its map
  void OnClickContinue();
  void OnClickRV();

  void PrivateAwake() override;
  void OnCloseWindow(bool destroy) override;
  void OnDestroy() override;

 private:
  void AddRow(const Ref<Node>& row, int coins, int count = -1);
  void Shrink(float height);
  Routine<> Count();
  void ShowAll();
  void FlyCoins(int coins);
  void ShowPurse(int coins, bool counts);
  void HoldLevel(bool hold);

  std::vector<Ref<Node>> rows_;  // the coins of each that pays, shown in their turn
  std::vector<Ref<EffectFly>> flights_;
  Ref<Label> total_, purse_;
  RoutineHandle counting_;
  int level_ = 0, money_ = 0, before_ = 0;  // coins of this level, and of the player before it
  float shrunk_ = 0;                        // by the rows that it doesn't show
  int rolls_ = -1;                          // the sound of counting
  bool isChallenge_ = false, holds_ = false;
};

}  // namespace Vantrel
