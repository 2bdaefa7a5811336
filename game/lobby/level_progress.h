// The chapter on the main screen: a bar with up to three chests at their levels. After a level was won it fills up, and a chest that
// is reached opens.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/tween.h"
#include "game/config/rows/world_rows.h"
#include "game/framework/events.h"

namespace Vantrel {

class UILevelReward : public Component {  // one chest
  DESCRIBED(UILevelReward, Component);

 public:
  Config::LevelChapterConfig Cfg;  // its level; 0: it has none
  void Refresh();
  void PlayAppear();  // glitters, and opens after a moment
  void OnClickReward();
  void OnCreate() override;
};

class LevelProgressController : public Component {
  DESCRIBED(LevelProgressController, Component);

 public:
  static inline bool MarkSuccess = false;  // a level was won: the next RefreshUI shows the way

  std::vector<Ref<UILevelReward>> Rewards;
  void OnlyRefresh();  // at once
  void RefreshUI(bool isTween);  // then opens what is reached, or lets the next popup come
  void ShowTip(Vec2 place, const std::string& text);
  void OnClickDiningIcon();

  void OnCreate() override;
  void OnDestroy() override { listeners_.RemoveAll(); }

 private:
  void RefreshRewards();
  void PlaceCaptions(const UILevelReward& first, bool isOnBar);
  void ShowChapter();
  void TryPlayReward();
  void OnShowTip(Vec3 place, std::string text) { ShowTip(place, text); }
  Ref<Tween> tip_;
  EventListeners listeners_;
  bool isFirst_ = true;
};

void OpenChapterReward();  // all chests of the hotel that are reached; the next popup comes when it closes

}  // namespace Vantrel
