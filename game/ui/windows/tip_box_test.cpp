#include "game/ui/windows/tip_box.h"

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/windows/real_windows_test.h"

namespace Vantrel {
namespace {

class TipBoxTest : public RealWindowsTest {
 protected:
  TipBoxTest() {
    thing->SetSize({80, 80});
    thing->Add<Button>()->click.Add([this] { ++taps; });
  }
  Box InWindow(const Ref<Node>& box) {
    const Ref<Node>& all = UIRoot::Instance().mRoot;
    return {all->FromWorld(box->ToWorld(box->Rectangle().min)), all->FromWorld(box->ToWorld(box->Rectangle().max))};
  }
  Ref<Node> Shown(const char* path) {
    auto window = windows.GetUIWindow<UIWindow>(path);
    return window ? window->node : nullptr;
  }
  Ref<Node> thing = Node::Create("Thing", UIRoot::Instance().mRoot);
  int taps = 0;
};

TEST_F(TipBoxTest, APressBesideItClosesItAndStillCounts) {
  TipBoxController::ShowTip("A hint", thing, 0, 48);
  Run(0.5);
  Tap(Shown("HotelUI/TipBox")->Find("Input/Image"));
  EXPECT_TRUE(Shown("HotelUI/TipBox"));
  EXPECT_EQ(taps, 0);
  Tap(thing);
  EXPECT_EQ(taps, 1);
  EXPECT_FALSE(Shown("HotelUI/TipBox"));
}

TEST_F(TipBoxTest, APressMayAskForTheNextOne) {
  thing->Get<Button>()->click.Add([this] { TipBoxController::ShowTip("Another", thing, 0, 48); });
  for (int i = 0; i < 3; ++i) {
    Tap(thing);
    Run(0.5);
    ASSERT_TRUE(Shown("HotelUI/TipBox")) << i;
  }
}

TEST_F(TipBoxTest, ItPointsAtTheThingAndStaysOnTheScreen) {
  struct Case {
    Vec2 thing;
    Vec2 slides;  // the box against its pointer, and the pointer against the thing
  } cases[] = {{{0, 0}, {0, 0}}, {{670, 0}, {-1, 0}}, {{-670, 0}, {1, 0}}, {{0, 370}, {0, -1}}, {{0, -480}, {0, 1}}};
  Vec2 room = UIRoot::Instance().mRoot->Size() * 0.5f;
  auto sign = [](float x) { return x > 0.01f ? 1.0f : x < -0.01f ? -1.0f : 0.0f; };
  for (const Case& c : cases) {
    thing->position = c.thing;
    TipBoxController::ShowTip("A hint that is somewhat longer", thing, 0, 40, 520);
    Run(0.5);
    Ref<Node> tip = Shown("HotelUI/TipBox")->Find("Input"), box = tip->Find("Image");
    EXPECT_EQ(sign(box->position.x), c.slides.x) << c.thing.x;
    EXPECT_EQ(sign(tip->position.y - c.thing.y - 40), c.slides.y) << c.thing.y;
    Box place = InWindow(box);
    EXPECT_TRUE(place.min.x > -room.x - 0.1f && place.max.x < room.x + 0.1f && place.min.y > -room.y - 0.1f &&
                place.max.y < room.y + 0.1f);
  }
  thing->position = {0, 370};
  TipBoxController::ShowTopTip("Beyond the edge", thing, 0, 40);
  Run(0.5);
  EXPECT_GT(InWindow(Shown("HotelUI/TipBoxTop")->Find("Input/Image")).max.y, room.y);
}

TEST_F(TipBoxTest, ThingsStandThreeInARow) {
  struct Case {
    int things;
    float height;
    bool scrolls;
  } cases[] = {{0, 90, false}, {3, 90, false}, {5, 170, false}, {9, 250, false}, {12, 232, true}};
  for (const Case& c : cases) {
    std::vector<TipBoxItemsController::TipBoxItemInfo> things(static_cast<std::size_t>(c.things), {{}, 0, 3});
    TipBoxItemsController::ShowTip("Chest", things, thing, TipBoxItemsController::TipBoxItemDir::Down);
    Run(0.1);
    Ref<ScrollView> list = Shown("HotelUI/TipBoxItems")->Find<ScrollView>("Root/Image/Scroll View");
    EXPECT_EQ(list->node->Size().y, c.height) << c.things;
    EXPECT_EQ(list->vertical, c.scrolls);
    EXPECT_EQ(list->content->ChildCount(), static_cast<std::size_t>(c.things));
    if (c.things) {
      EXPECT_EQ(list->content->Child(0)->Find<Label>("Text")->Shown(), "x3");
    }
    Ref<Node> knob = list->node->Find("Bar/Knob");
    EXPECT_EQ(knob->scale.x > 0, c.scrolls);
    if (!c.scrolls) continue;
    float before = knob->WorldPosition().y;
    list->SetPlace({0, 0});
    Run(0.1);
    EXPECT_LT(knob->WorldPosition().y, before);
  }
}

}  // namespace
}  // namespace Vantrel
