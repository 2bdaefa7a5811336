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
constexpr float kFeetBelowScreen = 68, kMouth = 256;  // figures stand behind the screen's lower edge
constexpr float kLowSpeech = -60;       // what is to be said below this hangs under the speaker's mouth: people play on above it
constexpr float kWantedBeside = 378;    // of a speech's place in the tables: there the figure stands
constexpr Vec2 kFigure = {190, 390};
constexpr float kHead = 92, kBody = 76;  // from the mouth to a bubble beside it, and below
constexpr float kBubbleWidth = 586, kLeastBubble = 330, kSearchStep = 16;
constexpr Vec2 kTail = {45.5f, 39.8f};
constexpr float kTailInside = 13, kTailFromEnd = 58;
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
  text->SetText(Localised(key));
  bubble->SetSize(BubbleFor(*text));
  sign->SetActive(!name.empty());
  sign->Find<Label>("Text")->SetTerm(name);
  isRight_ = speakerIsRight;
  StandAt(
      wanted_ = {.x = canvasPoint.x + (isRight_ ? kWantedBeside : -kWantedBeside) * scale, .isLow = canvasPoint.y < kLowSpeech});
  Show();
}

void HotelGuideNpcSay::StandAt(const Stand& stand) {
  node->SetLocalPosition({stand.x, Mouth()});
  Ref<Node> bubble = node->Find("TextGroup"), tail = bubble->Find("Tail"), sign = bubble->Find("Name");
  const float side = isRight_ ? 1 : -1, half = bubble->Size().x / 2, up = stand.isLow ? -1 : 1;
  const float away = kTail.y - kTailInside + stand.lift;
  bubble->position = {-side * ((stand.isLow ? kBody : kHead) + half), up * (away + bubble->Size().y / 2), 0};
  tail->anchorMin = tail->anchorMax = {0.5f, stand.isLow ? 1.0f : 0.0f};
  tail->size.y = kTail.y + stand.lift;
  tail->position = {side * (half - kTailFromEnd), up * (kTailInside - tail->size.y / 2), 0};
  tail->scale = {-side, up, 1};
  sign->anchorMin = sign->anchorMax = {0.5f, 1};
  sign->position.x = (stand.isLow ? -side : side) * (half - 102);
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

float HotelGuideNpcSay::Mouth() const { return kMouth * node->scale.y - node->Parent()->Size().y / 2 - kFeetBelowScreen; }

std::array<Box, 2> HotelGuideNpcSay::PlacesAt(const Stand& stand) const {
  const Ref<Node> bubble = node->Find("TextGroup");
  const float scale = node->scale.x, side = isRight_ ? 1 : -1, up = stand.isLow ? -1 : 1;
  const Vec2 half = bubble->Size() * 0.5f, mouth = {stand.x, Mouth()};
  const float end = -side * (stand.isLow ? kBody : kHead), away = up * (kTail.y - kTailInside + stand.lift);
  const Vec2 near = mouth + Vec2{end, away} * scale, far = mouth + Vec2{end - side * 2 * half.x, away + up * 2 * half.y} * scale;
  const float feet = mouth.y - kMouth * scale;
  return {Box{{std::min(near.x, far.x), std::min(near.y, far.y)}, {std::max(near.x, far.x), std::max(near.y, far.y)}},
          Box{{stand.x - kFigure.x / 2 * scale, feet}, {stand.x + kFigure.x / 2 * scale, feet + kFigure.y * scale}}};
}

void HotelGuideNpcSay::KeepOff(const std::vector<Box>& seen) {
  if (!node->Active()) return;
  constexpr float kTurns = 150, kLifted = 2;  // what other places cost, in steps aside
  const Vec2 screen = node->Parent()->Size() * 0.5f;
  auto isFree = [&](const Stand& stand) {
    const auto [bubble, figure] = PlacesAt(stand);
    if (bubble.min.x < -screen.x || bubble.max.x > screen.x || bubble.min.y < -screen.y || bubble.max.y > screen.y) return false;
    if (figure.min.x < -screen.x || figure.max.x > screen.x) return false;
    return std::none_of(seen.begin(), seen.end(),
                        [&, b = bubble, f = figure](const Box& box) { return box.Overlaps(b) || box.Overlaps(f); });
  };
  Stand best = wanted_;
  float least = isFree(wanted_) ? 0 : std::numeric_limits<float>::max();
  for (float x = -screen.x; x < screen.x && least > 0; x += kSearchStep)
    for (bool isLow : {wanted_.isLow, !wanted_.isLow})
      for (float lift = 0; lift < screen.y; lift += kSearchStep) {
        const float cost = std::abs(x - wanted_.x) + (isLow != wanted_.isLow) * kTurns + lift * kLifted;
        if (cost >= least) break;
        if (isFree({x, isLow, lift})) least = cost, best = {x, isLow, lift};
      }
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
