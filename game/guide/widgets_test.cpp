#include "game/guide/widgets.h"

#include "game/guide/guide_test.h"

namespace Vantrel {
namespace {

class GuideWidgetsTest : public GuideTest {
 protected:
  GuideWidgets widgets = GuideWidgets::Make();
};

// ---- the mask

TEST_F(GuideWidgetsTest, TheEdgeIsPartOfTheHole) {
  std::vector<HotelGGTouchMaskEnum> results;
  Vec2 lastPosition;
  widgets.mask->OnTouchMaskEvent = [&](HotelGGTouchMaskEnum result, Vec2 position) {
    results.push_back(result);
    lastPosition = position;
  };
  const float radius = 50;
  widgets.mask->ChangeTarget({100, 0}, radius, /*gradient=*/20, /*isTransparent=*/false);
  for (float x : {149.9f, 151.0f}) {
    PointerEvent event{PointerDown};
    event.screen = WorldToScreen(widgets.mask->node->ToWorld({x, 0}));
    widgets.mask->OnPointer(event);
    Run(0.05);
  }
  EXPECT_THAT(results, testing::ElementsAre(HotelGGTouchMaskEnum::Within, HotelGGTouchMaskEnum::Outside));
  EXPECT_NEAR(lastPosition.x, 151, 0.1) << "taps outside the hole are reported in canvas units";
}

TEST_F(GuideWidgetsTest, OnlyTheFirstTapOfAFrameCounts) {
  widgets.mask->Show();
  int taps = 0;
  widgets.mask->OnTouchMaskEvent = [&](HotelGGTouchMaskEnum, Vec2) { ++taps; };
  PointerEvent event{PointerDown};
  widgets.mask->OnPointer(event);
  widgets.mask->OnPointer(event);
  Run(0.05);
  EXPECT_EQ(taps, 1);
}

TEST_F(GuideWidgetsTest, AHoleGrowsWithAnOpeningWindow) {
  Ref<Node> window = Node::Create("Window", widgets.mask->node->Parent()), button = Node::Create("Button", window);
  button->size = {60, 60};
  window->scale = {0.1f, 0.1f, 1};
  const float margin = 10;
  widgets.mask->ChangeTarget(button, {.radiusOffset = margin});
  EXPECT_NEAR(widgets.mask->Around().size().x, 6 + 2 * margin, 0.1);
  window->scale = {1, 1, 1};
  EXPECT_TRUE(widgets.mask->Follow(button));
  EXPECT_NEAR(widgets.mask->Around().size().x, 60 + 2 * margin, 0.1);
  EXPECT_FALSE(widgets.mask->Follow(button));
}

TEST_F(GuideWidgetsTest, ARectangularHoleReservesExactlyItsSize) {
  widgets.mask->ChangeTarget(Box{{-300, -100}, {300, 100}}, {.isRect = true, .rectSize = {600, 200}});
  EXPECT_EQ(widgets.mask->Around().size(), (Vec2{600, 200}));
}

TEST_F(GuideWidgetsTest, AnInvisibleTapCatcherReportsEachTap) {
  Ref<Node> cover = Node::Create("Cover", UIRoot::Instance().mRoot);
  cover->size = {400, 300};
  std::vector<HotelGGTouchMaskEnum> results;
  cover->Add<HotelGuideTouchAnywhere>()->OnTouchMaskEvent = [&](HotelGGTouchMaskEnum result, Vec2) { results.push_back(result); };
  Tap(cover);
  EXPECT_THAT(results, testing::ElementsAre(HotelGGTouchMaskEnum::Within));
}

// ---- the hand and the sign

TEST_F(GuideWidgetsTest, TheHandStaysOnTheScreenWhileItFollowsItsTarget) {
  const Ref<Node> canvas = widgets.arrow->node->Parent();
  const Vec2 upperRight = canvas->Size() * 0.5f, nearCorner = upperRight - Vec2{50, 50};
  widgets.arrow->WorldPointTo(canvas->ToWorld({}), /*radius=*/30, /*arrowPointFromLeft2Right=*/false);
  widgets.arrow->Follow(canvas->ToWorld(nearCorner));
  EXPECT_LE(widgets.arrow->Around().max.x, upperRight.x);
  widgets.arrow->Follow(canvas->ToWorld(nearCorner * -1));
  EXPECT_GE(widgets.arrow->Around().min.y, -upperRight.y);
}

TEST_F(GuideWidgetsTest, TheSignStaysIfTheNextTutorialBeginsWhileItDisappears) {
  widgets.tip->Show();
  widgets.tip->Hide();
  Run(0.5);
  EXPECT_TRUE(widgets.tip->node->Active()) << "it is still disappearing";
  widgets.tip->Show();
  Run(2);
  EXPECT_TRUE(widgets.tip->node->Active());
  widgets.tip->Hide();
  Run(1.1);
  EXPECT_FALSE(widgets.tip->node->Active());
}

}  // namespace
}  // namespace Vantrel
