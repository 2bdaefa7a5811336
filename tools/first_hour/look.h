// Whether somebody who sees a step of a guide could follow it.
#pragma once

#include <gtest/gtest.h>

#include "game/guide/follow.h"

namespace Vantrel {

inline Box OnScreen(const Ref<Node>& node, const Box& box) {
  const Vec2 a = WorldToScreen(node->ToWorld(box.min)), b = WorldToScreen(node->ToWorld(box.max));
  return {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}};
}

// What is said lies on the screen, and not on what it is about.
inline void ExpectClear(const std::string& step) {
  Ref<HotelGuideNpcSay> speaker = ShownSpeaker();
  if (!speaker) return;
  const Ref<Node> bubble = speaker->node->Find("TextGroup");
  const Box said = OnScreen(bubble, bubble->Rectangle());
  EXPECT_TRUE(IsOnScreen(said.min) && IsOnScreen(said.max)) << step << " is cut off";
  EXPECT_LT(speaker->Hidden(), 500) << step << " hides what it speaks of, or who waits";
  Ref<HotelGuideMask> veil = ShownVeil();
  if (!veil || !IsOnScreen(veil->ScreenPlace())) return;
  const Box ring = OnScreen(veil->node, veil->Around());
  EXPECT_FALSE(said.Overlaps(ring)) << step << " hides what it is about";
}

}  // namespace Vantrel
