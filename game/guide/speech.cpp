#include <algorithm>
#include <limits>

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
constexpr float kFigureBeside = 378;    // the bubble's place
constexpr Vec2 kFigure = {190, 390};
constexpr float kBubbleWidth = 586, kLeastBubble = 330, kTail = 30, kSearchStep = 16;
constexpr float kMarkPlace = -26, kMarkNods = 6, kNodSeconds = 0.5f;
constexpr Vec2 kBubbleEdge = {80, 56};  // around its text

// No wider than its lines are.
static Vec2 BubbleFor(Label& text) {
  float width = kBubbleWidth - kBubbleEdge.x;
  const float height = text.PreferredSize(width).y;
  while (width - 20 > kLeastBubble - kBubbleEdge.x && text.PreferredSize(width - 20).y <= height) width -= 20;
  return Vec2{width, height} + kBubbleEdge;
}

void HotelGuideNpcSay::NpcSay(const std::string& key, Vec2 canvasPoint, int whoSay, float scale) {
  node->Find("characterGroup/characterImage1")->SetActive(whoSay == Left);
  node->Find("characterGroup/characterImage2")->SetActive(whoSay == Right);
  node->Find("characterGroup/characterImage3")->SetActive(false);
  Say(key, canvasPoint, scale, whoSay == Right,
      whoSay == Left    ? "Character_name_receptionist"
      : whoSay == Right ? "Character_name_waiter"
                        : "");
}

void HotelGuideNpcSay::ActivityNpcSay(const std::string& key, Vec2 canvasPoint, const Picture& npc, float scale) {
  for (const char* other : {"characterGroup/characterImage1", "characterGroup/characterImage2"})
    node->Find(other)->SetActive(false);
  Ref<Image> head = node->Find<Image>("characterGroup/characterImage3");
  head->node->SetActive(true);
  head->picture = npc;
  head->SetNativeSize();
  Say(key, canvasPoint, scale, false, "Character_name_rabbit");
}

void HotelGuideNpcSay::Say(const std::string& key, Vec2 canvasPoint, float scale, bool speakerIsRight, const std::string& name) {
  node->scale = {scale, scale, 1};
  Ref<Node> bubble = node->Find("TextGroup"), sign = bubble->Find("Name");
  Ref<Label> text = bubble->Find<Label>("Text");
  text->SetText(LocalizationManager::Instance().GetLocalizedString(key));
  bubble->SetSize(BubbleFor(*text));
  sign->SetActive(!name.empty());
  sign->Find<Label>("Text")->SetTerm(name);
  isRight_ = speakerIsRight;
  StandAt(wanted_ = canvasPoint);
  Show();
}

void HotelGuideNpcSay::StandAt(Vec2 canvasPoint) {
  node->SetLocalPosition(canvasPoint);
  node->Find("characterGroup")->position.y = (Ground() - canvasPoint.y) / node->scale.y;
  Ref<Node> bubble = node->Find("TextGroup"), tail = bubble->Find("Tail"), sign = bubble->Find("Name");
  const float side = isRight_ ? 1 : -1, half = bubble->Size().x / 2;
  const bool pointsUp = canvasPoint.y < kHeadHeight;
  bubble->position.x = side * (kBubbleWidth / 2 - half);  // beside who speaks
  tail->anchorMin = tail->anchorMax = {0.5f, pointsUp ? 1.0f : 0.0f};
  tail->position = {side * (half - 80), pointsUp ? 14.2f : -14.2f, 0};
  tail->scale = {-side, pointsUp ? -1.0f : 1.0f, 1};
  sign->anchorMin = sign->anchorMax = {0.5f, 1};
  sign->position.x = (pointsUp ? -side : side) * (half - 102);
}

void HotelGuideNpcSay::ShowGoesOn(bool withAnyTap) {
  Ref<Node> mark = node->Find("TextGroup/GoesOn");
  mark->SetActive(withAnyTap);
  if (nods_) nods_->Kill();
  if (!withAnyTap) return;
  mark->position.x = kMarkPlace;
  nods_ = MoveTo(mark, Vec2(mark->position) + Vec2{kMarkNods, 0}, kNodSeconds);
  nods_->SetLoops(-1, true)->SetUnscaled();
}

// ---- beside what is to be tapped

float HotelGuideNpcSay::Ground() const { return -node->Parent()->Size().y / 2 - kFeetBelowScreen; }

std::array<Box, 2> HotelGuideNpcSay::PlacesAt(Vec2 canvasPoint) const {
  const Ref<Node> bubble = node->Find("TextGroup");
  const float scale = node->scale.x, side = isRight_ ? 1 : -1;
  const Vec2 half = bubble->Size() * (scale / 2), middle = canvasPoint + Vec2{bubble->position.x * scale, 0};
  const float head = canvasPoint.x + side * kFigureBeside * scale;
  return {Box{middle - half - Vec2{0, kTail}, middle + half + Vec2{0, kTail}},
          Box{{head - kFigure.x / 2 * scale, Ground()}, {head + kFigure.x / 2 * scale, Ground() + kFigure.y * scale}}};
}

void HotelGuideNpcSay::KeepOff(const std::vector<Box>& seen) {
  if (!node->Active()) return;
  const Vec2 screen = node->Parent()->Size() * 0.5f;
  auto isFree = [&](Vec2 place) {
    const auto [bubble, figure] = PlacesAt(place);
    if (bubble.min.x < -screen.x || bubble.max.x > screen.x || bubble.min.y < -screen.y || bubble.max.y > screen.y) return false;
    if (figure.min.x < -screen.x || figure.max.x > screen.x) return false;
    return std::none_of(seen.begin(), seen.end(),
                        [&, b = bubble, f = figure](const Box& box) { return box.Overlaps(b) || box.Overlaps(f); });
  };
  Vec2 best = wanted_;
  float least = isFree(wanted_) ? 0 : std::numeric_limits<float>::max();
  for (float x = -screen.x; x < screen.x && least > 0; x += kSearchStep)
    for (float y = -screen.y; y < screen.y; y += kSearchStep)
      if (const float way = (Vec2{x, y} - wanted_).Length(); way < least && isFree({x, y})) least = way, best = {x, y};
  StandAt(best);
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
