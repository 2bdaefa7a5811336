#include "engine/scene/component_class.h"
#include "engine/ui/label.h"
#include "game/guide/widgets.h"
#include "game/text/localization_manager.h"

namespace Vantrel {

COMPONENT(HotelGuideNpcSay);
COMPONENT(HotelGuideTip);

// ---- who speaks

constexpr float kGoneSeconds = 0.3f, kTipGoneSeconds = 1;
constexpr float kFeetBelowScreen = 68;  // figures stand behind its lower edge, wherever their bubble is
constexpr float kHeadHeight = -60;      // a bubble below this points up to them

void HotelGuideNpcSay::NpcSay(const std::string& key, Vec2 canvasPoint, int whoSay, float scale) {
  node->Find("characterGroup/characterImage1")->SetActive(whoSay == Left);
  node->Find("characterGroup/characterImage2")->SetActive(whoSay == Right);
  node->Find("characterGroup/characterImage3")->SetActive(false);
  Say(key, canvasPoint, scale, whoSay == Right, whoSay == Left ? "Character_name_receptionist" : whoSay == Right ? "Character_name_waiter" : "");
}

void HotelGuideNpcSay::ActivityNpcSay(const std::string& key, Vec2 canvasPoint, const Picture& npc, float scale) {
  for (const char* other : {"characterGroup/characterImage1", "characterGroup/characterImage2"}) node->Find(other)->SetActive(false);
  Ref<Image> head = node->Find<Image>("characterGroup/characterImage3");
  head->node->SetActive(true);
  head->picture = npc;
  head->SetNativeSize();
  Say(key, canvasPoint, scale, false, "Character_name_rabbit");
}

void HotelGuideNpcSay::Say(const std::string& key, Vec2 canvasPoint, float scale, bool speakerIsRight, const std::string& name) {
  node->SetLocalPosition(canvasPoint);
  node->scale = {scale, scale, 1};
  const float ground = -node->Parent()->Size().y / 2 - kFeetBelowScreen;
  node->Find("characterGroup")->position.y = (ground - canvasPoint.y) / scale;

  Ref<Node> bubble = node->Find("TextGroup");
  bubble->Find<Label>("Text")->SetText(LocalizationManager::Instance().GetLocalizedString(key));
  const float side = speakerIsRight ? 1 : -1, half = bubble->Size().x / 2;
  const bool pointsUp = canvasPoint.y < kHeadHeight;
  Ref<Node> tail = bubble->Find("Tail"), sign = bubble->Find("Name");
  tail->anchorMin = tail->anchorMax = {0.5f, pointsUp ? 1.0f : 0.0f};
  tail->position = {side * (half - 80), pointsUp ? 14.2f : -14.2f, 0};
  tail->scale = {-side, pointsUp ? -1.0f : 1.0f, 1};
  sign->SetActive(!name.empty());
  sign->anchorMin = sign->anchorMax = {0.5f, 1};
  sign->position.x = (pointsUp ? -side : side) * (half - 102);
  sign->Find<Label>("Text")->SetTerm(name);
  Show();
}

// Its clip begins anew with each speech.
void HotelGuideNpcSay::Show() {
  Hide();
  node->SetActive(true);
}

void HotelGuideNpcSay::Hide() {
  if (hide_) hide_->Kill();
  node->SetActive(false);
}

void HotelGuideNpcSay::HideAnim() {
  if (!node->Active()) return;
  if (Ref<Animator> animator = node->Get<Animator>()) animator->Play("GuideNpc_disappear");
  if (hide_) hide_->Kill();
  hide_ = Delay(this, kGoneSeconds, [this] { node->SetActive(false); });
}

// ---- the sign of a lesson

void HotelGuideTip::Show() {
  if (hide_) hide_->Kill();
  node->SetActive(true);
  if (Ref<Animator> animator = node->Get<Animator>()) animator->Play("GuideMask_BottomGroup_appear");
}

void HotelGuideTip::Hide(bool immediately) {
  if (!node->Active()) return;
  if (hide_) hide_->Kill();
  if (immediately) return node->SetActive(false);
  if (Ref<Animator> animator = node->Get<Animator>()) animator->Play("GuideMask_BottomGroup_disappear");
  hide_ = Delay(this, kTipGoneSeconds, [this] { node->SetActive(false); });
}

}  // namespace Vantrel
