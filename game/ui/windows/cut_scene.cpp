#include "game/ui/windows/cut_scene.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/base/text.h"
#include "engine/ui/image.h"
#include "game/resources/resources_manager.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/session/client_mgr.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {

constexpr char kSound[] = "sfx_ui_Change_scene";

COMPONENT(CutSceneCtrl);
static const WindowClass kCutScene{CutSceneCtrl::kWindow.path, "CutSceneCtrl"};

Ref<CutSceneCtrl> CutSceneCtrl::Instance() {
  UIManager& windows = UIManager::Instance();
  Ref<CutSceneCtrl> known = windows.Find<CutSceneCtrl>();
  return known ? known : windows.Open<CutSceneCtrl>();
}

void CutSceneCtrl::PrivateAwake() {
  leftPhoto_ = GetItem<Image>("Root/PhotoGroup/Photo_Img01");
  rightPhoto_ = GetItem<Image>("Root/PhotoGroup/Photo_Img02");
  mapId_ = ClientMgr::Instance().CurMapId();
}

void CutSceneCtrl::RefreshPhotos(int mapId) {
  mapId_ = ClientMgr::Instance().CurMapId();
  for (auto& [image, number] : {std::pair(leftPhoto_, 1), std::pair(rightPhoto_, 2)}) {
    if (!image) continue;
    image->picture = ResourcesManager::Instance().GetSpriteVariant("UILoading", Cat("Loading_map", mapId, "_image_", number));
    image->node->SetActive(static_cast<bool>(image->picture));  // an empty frame would look like a mistake
  }
}

void CutSceneCtrl::Play(CutSceneType cutSceneType, StageCall onEnd, float stayTime, int mapId) {
  bool lift = cutSceneType == CutSceneType::Normal;
  if (!lift && cutSceneType != CutSceneType::Black) return;
  int current = ClientMgr::Instance().CurMapId();
  if (lift && mapId != -1) RefreshPhotos(mapId);
  else if (lift && mapId_ != current) RefreshPhotos(current);
  onStage_ = std::move(onEnd);
  nextStage_ = 0;
  node->SetAsLastSibling();
  UIRoot::Instance().KeepOnTop(node);
  if (lift) {
    AudioManager::PlaySound(kSound);
    AudioManager::PauseAllMusic();
  }
  node->SetActive(true);
  lift ? PlayClips("appear", "disappear", stayTime) : PlayClips("BlackAppear", "BlackDisappear", stayTime);
}

void CutSceneCtrl::PlayClips(const char* appear, const char* disappear, float stayTime) {
  Ref<Animator> animator = node->Get<Animator>();
  auto open = [this, disappear, stayTime] {
    if (stayTime == 0) Open(disappear);
  };
  if (!animator || !animator->Play(appear, 0, open)) return Open(disappear);
  if (stayTime == 0) return;
  opening_.Stop();
  opening_ = StartRoutine(OpenAfter(stayTime, disappear));
}

Routine<> CutSceneCtrl::OpenAfter(float seconds, const char* disappear) {
  co_await Seconds(seconds);
  co_await Until([this] { return nextStage_ > 0; });  // never before it has closed
  Open(disappear);
}

void CutSceneCtrl::Open(const char* disappear) {
  Ref<Animator> animator = node->Get<Animator>();
  if (!animator || !animator->Play(disappear)) OnStageEvent(static_cast<int>(StageIndex::End));
}

// A clip that lacks a stage must not keep who waits for it. Who is told may play the next one at once.
void CutSceneCtrl::OnStageEvent(int index) {
  for (int stage = nextStage_; stage <= std::min(index, 2) && stage == nextStage_; ++stage) {
    ++nextStage_;
    StageCall call = onStage_;
    if (static_cast<StageIndex>(stage) == StageIndex::End) {
      onStage_ = nullptr;
      node->SetActive(false);
    }
    if (call) call(static_cast<StageIndex>(stage));
  }
}

// ---- the transition

COMPONENT(UITransitionController);

void UITransitionController::Show() {
  AudioManager::StopAllMusic();
  AudioManager::PlaySound(kSound);
  StartRoutine(CloseByItself());
}

Routine<> UITransitionController::CloseByItself() {
  int opened = Opened();
  co_await Seconds(3.5);
  if (opened == Opened()) CloseWithTween(node, false);
}

// ---- the doors

COMPONENT(LiftDoors);

void LiftDoors::Arrange() {
  constexpr float kShadow = 34, kPhoto = 0.577f;  // the place of a photograph on its door
  Vec2 room = node->Parent()->Size();
  float larger = room.y / node->size.y, door = room.x / larger / 2, away = open * (door + kShadow);
  float smaller = std::min(1.0f, 2 * door / node->size.x);  // photographs on the narrow doors of squarer screens
  node->scale = {larger, larger, 1};
  photos->scale = {smaller, smaller, 1};
  for (int side : {-1, 1}) {
    float to = static_cast<float>(side);
    const Ref<Node>& wing = side < 0 ? left : right;
    wing->size.x = door;
    wing->position.x = to * (door / 2 + away);
    photos->Child(side < 0 ? 0 : 1)->position.x = to * (door * kPhoto + away) / smaller;
  }
}

}  // namespace Vantrel
