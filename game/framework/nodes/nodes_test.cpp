#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/framework/nodes/rectangles.h"
#include "game/framework/nodes/ui_node_wrapper.h"

namespace Vantrel {
namespace {

class NodesTest : public testing::Test {
 protected:
  void SetUp() override {
    Time() = Clock();
    node = Node::Create("node", nullptr);
    node->size = {400, 300};
  }
  World world;
  Ref<Node> node;
};

TEST_F(NodesTest, RectanglesKeepTheirMargins) {
  Ref<Node> rect = Node::Create("rect", node);
  rect->size = {100, 50};
  RectTransformExtension::SetMargin(rect, AnchorType::LEFT_TOP, 10, 20);
  EXPECT_EQ(rect->LocalPosition(), Vec3(-200 + 10 + 100 / 2, 150 - 20 - 50 / 2));
  RectTransformExtension::SetAnchorWithMarginAndSize(rect, AnchorType::RIGHT_BOTTOM, 10, 20, 60, 40);
  EXPECT_EQ(rect->LocalPosition(), Vec3(200 - 10 - 60 / 2, -150 + 20 + 40 / 2));
  RectTransformExtension::SetFullRect(rect);
  EXPECT_EQ(rect->Size(), Vec2(400, 300));
}

TEST_F(NodesTest, AWrapperReplacesTheListenersOfAButton) {
  Node::Create("OK", node);
  UINodeWrapper wrapper(node);
  std::string clicked;
  wrapper.BindButton("OK", [&] { clicked += "first"; });
  wrapper.BindButton("OK", [&] { clicked += "second"; })->Click();
  EXPECT_EQ(clicked, "second");
}

TEST_F(NodesTest, AWrapperLogsMissingComponents) {
  LogCapture log;
  Node::Create("OK", node);
  EXPECT_FALSE(UINodeWrapper(node).GetItem<Label>("OK"));
  EXPECT_TRUE(log.Has("key = OK"));
}

}  // namespace
}  // namespace Vantrel
