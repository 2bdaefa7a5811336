// Covers the screen while the place behind it changes: a ride in the lift, or a fade.
//
//   CutSceneCtrl::Instance()->Play(CutSceneType::Normal, [=](StageIndex stage) {
//     if (stage == StageIndex::CoverScreen) EnterRoom(room);
//   });
#pragma once

#include <functional>

#include "engine/ui/layout.h"
#include "game/ui/windows/ui_window.h"

namespace engine {
class Image;
}  // namespace engine

namespace Vantrel {

ENUM(CutSceneType, Normal, Black);
ENUM(StageIndex,
     CoverScreen,  // all is covered: change it now
     StartOpen, End);

class CutSceneCtrl : public UIWindowController {
  DESCRIBED(CutSceneCtrl, UIWindowController);
  METHOD(OnStageEvent);

 public:
  static constexpr WindowPath kWindow{"HotelUI/Loading", UIWindowType::Fixed};
  using StageCall = std::function<void(StageIndex)>;

  static Ref<CutSceneCtrl> Instance();  // empty when its layout is missing

  // Each stage comes once and in its order, whatever is missing. It stays closed for `stayTime` seconds from its beginning, at
  // least as long as it takes to close; 0: for a usual ride. The lift shows photographs of a map; -1: of the present one.
  void Play(CutSceneType cutSceneType = CutSceneType::Normal, StageCall onEnd = nullptr, float stayTime = 0, int mapId = -1);

  void PrivateAwake() override;
  void OnCloseWindow(bool) override { OnStageEvent(static_cast<int>(StageIndex::End)); }  // with its scene, perhaps half-way
  void OnStageEvent(int index);  // told by the clips

 private:
  void RefreshPhotos(int mapId);
  void PlayClips(const char* appear, const char* disappear, float stayTime);
  void Open(const char* disappear);
  Routine<> OpenAfter(float seconds, const char* disappear);

  Ref<Image> leftPhoto_, rightPhoto_;
  StageCall onStage_;
  RoutineHandle opening_;
  int mapId_ = 0;     // whose photographs it shows
  int nextStage_ = 3;  // that is still to come
};

// The lift on its own, while the game changes from one state to another.
class UITransitionController : public UIWindowController {
  DESCRIBED(UITransitionController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"Home/UITransition"};
  void Show();

 private:
  Routine<> CloseByItself();
};

// Two doors that together are as wide as the screen, and as high.
class LiftDoors : public LayoutControl {
  DESCRIBED(LiftDoors, LayoutControl);
  FIELD(float, open);         // 0: closed, 1: out of sight
  FIELD(Ref<Node>, left);
  FIELD(Ref<Node>, right);
  FIELD(Ref<Node>, photos);   // one on each door

 public:
  void Arrange() override;
};

}  // namespace Vantrel
