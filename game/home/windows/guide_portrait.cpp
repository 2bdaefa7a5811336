#include "game/home/windows/guide_portrait.h"

#include "engine/base/clock.h"
#include "engine/graphics/camera.h"
#include "engine/ui/label.h"
#include "game/home/room.h"
#include "game/home/room_guide.h"
#include "game/home/widgets/pointers.h"
#include "game/resources/resources_manager.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {

COMPONENT(TutorialMask);
COMPONENT(UIGuidePortraitController);

using Config::TableGuide;

constexpr float kSmallest = 15, kAround = 1.2f, kShrinksFrom = 1.3f, kShrinkSeconds = 0.3f, kEdge = 20;
constexpr float kBelowTop = 60;

static Ref<Node> TargetOf(const TableGuide& row, std::size_t index) {
  return GuideSubSystem::Instance && index < row.targetTypes.size() ? GuideSubSystem::Instance->GetTarget(row, index) : nullptr;
}
static Vec2 CentreOf(const Ref<Node>& target) { return target->ToWorld(target->Rectangle().centre()); }

// ---- the veil

void TutorialMask::SetConfig(const TableGuide& config) {
  config_ = config;
  Ref<Image> veil = node->Get<Image>();
  if (!material_) material_ = veil->material = Material::Make(Look::RoundHole);
  veil->colour.a = config.clearMask ? 0 : 0.76f;
  const Ref<Node> first = TargetOf(config_, 0);
  const Vec2 size = first ? first->Size() : Vec2();
  radius_ = first ? std::max(std::max(size.x, size.y) / 2, kSmallest) * kAround : 0;
  shown_ = radius_ * kShrinksFrom;
  shrinkSpeed_ = 0;
  ShowHole();
}

// What it is around may move.
void TutorialMask::ShowHole() {
  const Ref<Node> first = TargetOf(config_, 0);
  const Vec2 centre = first ? node->FromWorld(CentreOf(first)) : Vec2();
  material_->Set("_Center", Colour{centre.x, centre.y, 0, 0});
  material_->Set("_Radius", first ? shown_ : 0);
  material_->Set("_Gradient", std::min(shown_, kEdge));
}

void TutorialMask::OnFrame(float seconds) {
  if (!material_) return;
  shown_ = SmoothDamp(shown_, radius_, shrinkSpeed_, kShrinkSeconds, seconds);
  ShowHole();
}

bool TutorialMask::IsHit(Vec2 screen) {
  if (config_.blockAll) return true;
  const Vec2 place = node->FromWorld(ScreenToWorld(screen));
  for (std::size_t i = 0; i < config_.targetTypes.size(); ++i)
    if (Ref<Node> target = TargetOf(config_, i); target && (node->FromWorld(CentreOf(target)) - place).Length() < radius_)
      return false;
  return true;
}

// ---- the window

void UIGuidePortraitController::Show(const TableGuide& row) {
  row_ = row;
  Ref<Image> face = GetItem<Image>("UIGuideNPC/BgImage/NPCAvater/AvatarImage");
  if (Picture npc = row.npcName.empty() ? Picture() : ResourcesManager::Instance().GetSprite("GuideAtlas", row.npcName))
    face->picture = npc;
  node->Get<TutorialMask>()->SetConfig(row);
  PointAtTargets();
  Ref<Node> text = GetItem("UIGuideNPC");
  text->SetActive(!row.textGuide.empty());
  GetItem<Label>("UIGuideNPC/BgImage/Text")->SetTerm(row.textGuide);
  text->SetLocalPosition(PlaceOfText());
  UIRoot::Instance().FitUIPos(text, kBelowTop, 0, 0, 0);
  Room::OutStatus();
}

// Above what lies in the lower half of the screen, below what lies in the upper one.
Vec2 UIGuidePortraitController::PlaceOfText() const {
  const Ref<Node> first = TargetOf(row_, 0);
  if (!first) return {};
  const float at = node->FromWorld(CentreOf(first)).y,
              away = node->Get<TutorialMask>()->GetRadius() + GetItem("UIGuideNPC")->Size().y;
  return {0, at < 0 ? at + away : at - away};
}

void UIGuidePortraitController::PointAtTargets() {
  // Left of it, right, above, below.
  static constexpr Arrow::Direction kFrom[] = {Arrow::RIGHT, Arrow::LEFT, Arrow::DOWN, Arrow::UP};
  Ref<Node> arrows = GetItem("TARGET_ARROW_ROOT");
  for (const Ref<Node>& old : arrows->Children()) old->Destroy();
  for (std::size_t i = 0; i < row_.handsGuide.size(); ++i)
    if (Ref<Node> target = TargetOf(row_, i); target && row_.handsGuide[i] == 1 && row_.arrowPos >= 0 && row_.arrowPos < 4)
      Node::Create("Arrow", arrows)->Add<Arrow>()->SetTarget(target, kFrom[row_.arrowPos]);
}

void UIGuidePortraitController::OnPointer(PointerEvent&) {
  if (GuideSubSystem::Instance && (row_.blockAll || row_.targetTypes.empty())) GuideSubSystem::Instance->FinishCurrent();
}

void UIGuidePortraitController::OnCloseWindow(bool destroy) {
  UIWindowController::OnCloseWindow(destroy);
  Room::WaitingStatus();
}

}  // namespace Vantrel
