// Guides between the levels: on the main screen, the world map, the windows of upgrades, of a level's goal and of rewards.
//
// A guide is a list of sub-steps (world_guides.cpp). It is raised where what it explains comes up, shows one sub-step after the
// other, and waits while a window that it needs isn't there. A guide that was led to its end never comes back.
//
//   HotelWorldGuideManager::Instance().CheckGuide(HotelWorldGuideStepEnum::Shop1, levelId);
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/graphics/picture.h"
#include "game/framework/manager.h"
#include "game/guide/widgets.h"

namespace Vantrel {

// Numbers that profiles keep.
// clang-format off
ENUM(HotelWorldGuideStepEnum, None, FirstEnterGame, Upgrade1, Upgrade2, LevelReward1, Shop1, Upgrade3, BindAccount, ItemFlyShoe,
     DropFoodCondition, PiggyBank, ChallengeLevel, OfflineReward, MissGuestCondition, MissOrderCondition, FinishMap1, FinishMap2,
     FinishMap3, FirstIntoMap2, FirstIntoMap3, Booster601, Booster602, Booster603, Booster604, Booster605, PassMap1, PassMap2,
     PassMap3, UseBooster602, UseBooster603, PassMap4, FirstIntoMap4, FirstIntoMap5, PassMap5, FirstIntoMap6, PassMap6,
     FirstIntoMap7, PassMap7, UnmathchRoomCondition, CancelMoveStepCondition, EasterEggActivityGuide);
// clang-format on

// One sub-step.
struct HotelWorldGuideData {
  int subStep = 0;                             // its number, from 1, for reports
  int tutorialId = -1;                         // of what is said
  Ref<Node> target;                            // that the hole opens around; empty: nothing
  std::function<void()> callbackInside, callbackOutside;  // on a tap within the hole, and beside it
  bool canTouchAnywhere2FinishCurrentSubStep = false;     // any tap is one within
  bool forceGuide = true;                      // false: a tap beside the hole puts the guide off
  bool waitNextUI = false;                     // what follows waits for the next window
  bool showMask = true, showArrow = true, hasCircle = false, arrowPointFromLeft2Right = false;
  HotelGuideMask::Hole hole = {.radiusOffset = 10};
  float gradient = 20, offsetX = 0, offsetY = 0;  // of the soft edge; of the ring
  float npcScale = 1;
  Picture activityNpc;                         // who speaks in a live event; else the row says
};

struct HotelWorldGuide {
  using MakeStep = std::function<std::optional<HotelWorldGuideData>()>;  // nothing: what it needs isn't there yet
  enum Condition { Always, AtLevel, AtMap };

  HotelWorldGuideStepEnum step = HotelWorldGuideStepEnum::None;
  Condition condition = Always;
  int value = 0;                      // the level or map
  std::vector<MakeStep> steps;
  std::function<bool()> isOffered;    // empty: always. No: what it explains doesn't exist, or needs no explaining any more
  bool isRemembered = true;           // false: it comes each time it is raised

  bool CanWork(int raisedValue) const { return (condition == Always || raisedValue == value) && (!isOffered || isOffered()); }
};

class HotelWorldGuideManager : public Manager<HotelWorldGuideManager> {
 public:
  // Features with guides of their own add them when they start.
  void Add(HotelWorldGuide guide) { guides_.push_back({std::move(guide)}); }

  void CheckGuide(HotelWorldGuideStepEnum step, int val);  // raises it, in two frames
  void CheckContinue();                                    // in a frame: a window has come that a guide may wait for
  bool CanDoGuide(HotelWorldGuideStepEnum step, int val) const;
  bool IsFinished(HotelWorldGuideStepEnum step) const;
  bool HasBegun(HotelWorldGuideStepEnum step) const;        // and isn't finished
  void SaveStep(HotelWorldGuideStepEnum step);
  void HideGuide();
  void Dispose();                                          // the hotel is left: unfinished ones begin anew another time

  bool IsRunning() const { return shows_ != nullptr; }     // one shows
  HotelWorldGuideStepEnum CurrentStep() const { return shows_ ? shows_->guide.step : HotelWorldGuideStepEnum::None; }

  void InitImmediately() override;
  void OnFrame(float) override;
  void OnLateFrame() override;

 private:
  struct Run {
    HotelWorldGuide guide;
    std::size_t index = 0;   // of the next sub-step
    bool isMarked = false;   // it has begun and not ended
    bool lacksTarget = false;
  };
  Routine<> Raise(HotelWorldGuideStepEnum step, int val);
  Routine<> Resume();
  void DoGuide(Run& run);
  bool TryShowGuide(Run& run, HotelWorldGuideData data);
  void Appear();
  void OpenVeil();
  void Speak(const HotelWorldGuideData& data);
  void PointAtTarget();
  void PutOff();
  void OnTouchMaskEvent(HotelGGTouchMaskEnum kind);
  void Report(bool isTouched) const;

  std::deque<Run> guides_;   // they stay where they are
  Run* shows_ = nullptr;
  bool isSeen_ = false;      // while presents arrive it only keeps taps off what it isn't about
  HotelWorldGuideData data_; // of what shows
  GuideWidgets widgets_;
  Ref<Node> nowhere_;        // a hole of no size, beside the screen
};

std::vector<HotelWorldGuide> WorldGuides();  // those of the hotels

}  // namespace Vantrel
