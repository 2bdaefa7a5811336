// A lost level can go on: for items, or once for a video.
#pragma once

#include <string>
#include <vector>

#include "game/level/session/level_session.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class LevelChanceController : public UIWindowController {
  DESCRIBED(LevelChanceController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/LevelChance", UIWindowType::Fixed};
  static constexpr int kReviveItem = 800;
  void Show(LevelChanceType type);
  void TakeChance();
  void GiveUpChance();

  void PrivateAwake() override;
  void AddEventListener() override;
  void OnCloseWindow(bool destroy) override;

 protected:
  LevelChanceType CurrentChanceType = LevelChanceType::None;

 private:
  void RefreshItemInfo();
  int cost_ = 1;
};

class LevelChanceVideoController : public LevelChanceController {
  DESCRIBED(LevelChanceVideoController, LevelChanceController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/LevelChanceVideo", UIWindowType::Fixed};
  void Show(LevelChanceType type);
  void PrivateAwake() override;

 private:
  void OnClickVideo();
};

void OpenLevelChanceUI();

// Asks about each loss of a live event that leaving the level brings, one after another. Any of them may call the whole thing off.
void WarnOfLosses(const Ref<UIWindow>& window, std::function<void()> quit, std::function<void()> stay, std::size_t from = 0);

}  // namespace Vantrel
