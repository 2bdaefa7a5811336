#include "game/world/hotel_fashion_model.h"

#include "game/framework/red_points.h"
#include "game/player/hotel_item_model.h"
#include "game/player/test_player.h"

namespace Vantrel {
namespace {

// Item 700 is a sailor's outfit for the waiter, for 30 days.
constexpr char kOutfits[] = R"({
  "global": [{}], "adhotelconfig": [{}],
  "items": [{"Id": 700, "Type": 20, "SubId": 3, "Duration": 2592000}],
  "fashionconfig": [{"Id": 3, "Icon": "sailor", "Spine": "Waiter_Sailor", "CanEquip": 0}]})";
constexpr int kSailorItem = 700, kSailor = 3;

class HotelFashionModelTest : public PlayerTest {
 protected:
  const std::string* Table(const std::string& path) override {
    static const std::string game = kOutfits;
    return path.find("game") != path.npos ? &game : PlayerTest::Table(path);
  }
  HotelFashionModel& outfits() { return HotelFashionModel::Instance(); }
};

TEST_F(HotelFashionModelTest, AnOutfitIsWornByItsEmployee) {
  EXPECT_EQ(outfits().GetIcon(kSailor), "sailor_noHave");
  EXPECT_TRUE(HotelItemModel::Instance().AddItem(kSailorItem, 1));
  EXPECT_TRUE(RedPointCenter::Instance().Get("mapfashion"));
  EXPECT_EQ(outfits().GetIcon(kSailor), "sailor_have");
  outfits().TakeOn(EmployeeType::WAITER, kSailor);
  EXPECT_EQ(outfits().GetSpineName(EmployeeType::WAITER), "Waiter_Sailor");
  EXPECT_EQ(outfits().GetSpineName(EmployeeType::RECEPTIONIST), "Receptionist");
}

TEST_F(HotelFashionModelTest, AnExpiredOutfitIsTakenOff) {
  HotelItemModel::Instance().AddItem(kSailorItem, 1);
  outfits().TakeOn(EmployeeType::WAITER, kSailor);
  AdvanceClock(30 * kDay - kSecond);
  EXPECT_EQ(outfits().TimeLeft(kSailor), 1);
  AdvanceClock(kSecond);
  for (int frame = 0; frame < 2; ++frame) world->Frame(0.6);  // outfits are checked once per second
  EXPECT_EQ(outfits().GetSpineName(EmployeeType::WAITER), "Waiter");
  EXPECT_FALSE(outfits().IsOwned(kSailor));
  EXPECT_FALSE(RedPointCenter::Instance().Get("mapfashion"));
}

TEST_F(HotelFashionModelTest, AnOutfitWithoutATimeLimitNeverGetsOne) {
  constexpr int kForever = 0, kMinuteInSeconds = 60;
  outfits().AddFashion(kSailor, kForever);
  outfits().AddFashion(kSailor, kMinuteInSeconds);
  AdvanceClock(kDay);
  EXPECT_TRUE(outfits().IsOwned(kSailor));
}

}  // namespace
}  // namespace Vantrel
