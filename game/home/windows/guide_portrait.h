// What a guide of the rooms shows: a veil with a hole around what is to be tapped, arrows that point there, and who says why.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "game/config/rows/home_rows.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

// Beside the veil's Image. Taps go through its holes; one is drawn, around the first target.
class TutorialMask : public Component, public RayFilter {
  DESCRIBED(TutorialMask, Component);

 public:
  void SetConfig(const Config::TableGuide& config);
  float GetRadius() const { return radius_; }
  bool IsHit(Vec2 screen) override;
  void OnFrame(float seconds) override;

 private:
  void ShowHole();
  Config::TableGuide config_;
  Ref<Material> material_;
  float radius_ = 0, shown_ = 0, shrinkSpeed_ = 0;
};

class UIGuidePortraitController : public UIWindowController, public PointerTarget {
  DESCRIBED(UIGuidePortraitController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"Home/UIGuidePortrait", UIWindowType::Fixed};
  void Show(const Config::TableGuide& row);
  void OnCloseWindow(bool destroy) override;

  unsigned Handles() const override { return PointerClick; }
  void OnPointer(PointerEvent& event) override;

 private:
  Vec2 PlaceOfText() const;
  void PointAtTargets();
  Config::TableGuide row_;
};

}  // namespace Vantrel
