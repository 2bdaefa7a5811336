#include "game/world/hotel_utils.h"

#include "game/player/test_player.h"

namespace Vantrel {
namespace {

class HotelUtilsTest : public PlayerTest {
 protected:
  const std::string* Table(const std::string& path) override {
    // The tables can't be loaded without a row in "adhotelconfig".
    static const std::string game =
        R"({"global": [{"DeliveryPrice": 60, "SeverActivityDataFetchCD": 600}], "adhotelconfig": [{}]})";
    return path.find("game") != path.npos ? &game : PlayerTest::Table(path);
  }
};

TEST_F(HotelUtilsTest, EachMinuteThatHasBegunCostsADiamond) {
  EXPECT_EQ(HotelUtils::GetDiamondByTime(0), 0);
  EXPECT_EQ(HotelUtils::GetDiamondByTime(60), 1);
  EXPECT_EQ(HotelUtils::GetDiamondByTime(61), 2);
}

TEST_F(HotelUtilsTest, FetchedDataIsValidForTenMinutes) {
  const std::int64_t now = Time().UtcMillis() / 1000;
  EXPECT_TRUE(HotelUtils::IsLocalConfigValid(Cat(now - 599)));
  EXPECT_FALSE(HotelUtils::IsLocalConfigValid(Cat(now - 600)));
  EXPECT_FALSE(HotelUtils::IsLocalConfigValid(Cat(now + kDay / 1000))) << "the clock was ahead";
  EXPECT_FALSE(HotelUtils::IsLocalConfigValid("abc"));
}

}  // namespace
}  // namespace Vantrel
