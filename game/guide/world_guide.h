// Guides between the levels: on the main screen, the world map, the windows of upgrades, of a level's goal and of rewards.
//
// A guide is a list of sub-steps (world_guides.cpp). It is raised where what it explains comes up, shows one sub-step after the
// other, and waits while a window that it needs isn't there. A guide that was led to its end never comes back.
//
//   HotelWorldGuideManager::Instance().CheckGuide(HotelWorldGuideStepEnum::Shop1, levelId);
#pragma once

#include <deque>
#include <vector>

#include "game/framework/manager.h"
#include "game/guide/widgets.h"
#include "game/lobby/guides.h"

namespace Vantrel {

class HotelWorldGuideManager : public Manager<HotelWorldGuideManager> {
 public:
  void Add(HotelWorldGuide guide) { guides_.push_back({std::move(guide)}); }

  void CheckGuide(HotelWorldGuideStepEnum step, int val);  // raises it, in two frames
  void CheckContinue();                                    // in a frame: a window has come that a guide may wait for
  bool CanDoGuide(HotelWorldGuideStepEnum step, int val);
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
  void Learn(HotelWorldGuideStepEnum step);
  Routine<> Raise(HotelWorldGuideStepEnum step, int val);
  Routine<> Resume();
  void DoGuide(Run& run);
  bool TryShowGuide(Run& run, HotelWorldGuideData data);
  void Appear();
  void OpenVeil();
  void Speak(const HotelWorldGuideData& data);
  void PointAtTarget();
  void LeaveMattersFree() const;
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
