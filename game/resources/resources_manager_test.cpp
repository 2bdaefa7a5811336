#include "game/resources/resources_manager.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

using namespace Vantrel;

class Resources : public testing::Test {
 protected:
  Resources() {
    AddAssetSource([](const std::string& path) -> Bytes {
      if (path == "configs/worldconfig/world.json") return std::make_shared<std::string>("[1]");
      if (path == "ui/hotelui/notice.layout") return std::make_shared<std::string>("Notice\n  Title\n");
      return nullptr;
    });
  }
  ~Resources() override { ClearAssetSources(); }
  LogCapture log;
  World world;
  ResourcesManager& resources = ResourcesManager::Instance();
};

TEST_F(Resources, LoadByPathWithoutAnEnding) {
  Ref<Node> window = resources.LoadResource<Node>("UI/HotelUI/Notice");
  ASSERT_TRUE(window);
  EXPECT_EQ(window->name, "Notice");
  EXPECT_EQ(*resources.LoadResource<TextAsset>("Configs/WorldConfig/world"), "[1]");
  EXPECT_FALSE(resources.LoadResource<TextAsset>("Configs/WorldConfig/nobody"));
  EXPECT_TRUE(log.Has("Configs/WorldConfig/nobody"));
}

TEST_F(Resources, ComeInALaterFrameWhenTheyAreAskedForSo) {
  Bytes got;
  resources.LoadResourceAsync<TextAsset>("Configs/WorldConfig/world", [&](Bytes bytes) { got = bytes; });
  EXPECT_FALSE(got);
  world.Frame(0.1);
  EXPECT_TRUE(got);
}
