#include "game/world/hotel_unlock_model.h"

#include "game/player/test_player.h"
#include "game/world/hotel_map_model.h"

namespace Vantrel {
namespace {

class HotelUnlockModelTest : public PlayerTest {
 protected:
  const std::string* Table(const std::string& path) override {
    // The tables can't be loaded without a row in "adhotelconfig".
    static const std::string game =
        R"({"global": [{"LockLike": 12005, "DynamicDifficultRange": [11010, 11050]}], "adhotelconfig": [{}]})";
    return path.find("game") != path.npos ? &game : PlayerTest::Table(path);
  }
  HotelUnlockModel& unlocks() { return HotelUnlockModel::Instance(); }
};

TEST_F(HotelUnlockModelTest, LikesCountFromTheirLevelOnButNotInEarlierHotels) {
  HotelMapModel::Instance().UnlockMap(12);
  HotelMapModel::Instance().StorageLevelId(12, 12004);
  EXPECT_FALSE(unlocks().IsEnableLike(12));
  HotelMapModel::Instance().StorageLevelId(12, 12005);
  EXPECT_FALSE(unlocks().IsEnableLike(11));
  EXPECT_TRUE(unlocks().IsEnableLike(12));
  EXPECT_TRUE(unlocks().IsEnableLike(21));
}

TEST_F(HotelUnlockModelTest, TheEndsOfTheRangeKeepTheirDifficulty) {
  EXPECT_FALSE(unlocks().IsInDynamicDifficultRange(11010));
  EXPECT_TRUE(unlocks().IsInDynamicDifficultRange(11011));
  EXPECT_TRUE(unlocks().IsInDynamicDifficultRange(11049));
  EXPECT_FALSE(unlocks().IsInDynamicDifficultRange(11050));
}

}  // namespace
}  // namespace Vantrel
