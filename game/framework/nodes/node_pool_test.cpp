#include "game/framework/nodes/node_pool.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/scene/world.h"

namespace Vantrel {
namespace {

class SimpleNodePoolTest : public testing::Test {
 protected:
  void SetUp() override { Time() = Clock(); }
  World world;
};

TEST_F(SimpleNodePoolTest, ReusesReleasedNodes) {
  SimpleNodePool pool(Node::Create("pool", nullptr));
  Ref<Node> node = pool.Create();
  EXPECT_FALSE(pool.Release(node));
  EXPECT_FALSE(node->Active());
  EXPECT_EQ(pool.Create(), node);
  EXPECT_TRUE(node->Active());
}

// Each of the first 10 nodes is kept, because fewer than 10 are free. The next 6 are destroyed, until fewer than 15 exist.
TEST_F(SimpleNodePoolTest, DestroysReleasedNodesWhileItIsFull) {
  SimpleNodePool pool(Node::Create("pool", nullptr));
  std::vector<Ref<Node>> nodes;
  for (int i = 0; i < 20; ++i) nodes.push_back(pool.Create());
  int destroyed = 0;
  for (const Ref<Node>& node : nodes) destroyed += pool.Release(node);
  EXPECT_EQ(destroyed, 6);
}

TEST_F(SimpleNodePoolTest, DestroysReleasedNodesFromElsewhere) {
  SimpleNodePool pool(Node::Create("pool", nullptr));
  EXPECT_TRUE(pool.Release(Node::Create("stranger", nullptr)));
}

// The pool must not keep the memory of nodes that were destroyed instead of released.
TEST_F(SimpleNodePoolTest, ForgetsNodesThatOtherCodeDestroys) {
  SimpleNodePool pool(Node::Create("pool", nullptr));
  for (int i = 0; i < 5; ++i) {
    pool.Create()->Destroy();
    world.Frame(0.1);
  }
  Weak<Node> last = pool.Create();
  last.Lock()->DestroyNow();
  EXPECT_FALSE(last.Lock().get());
}

}  // namespace
}  // namespace Vantrel
