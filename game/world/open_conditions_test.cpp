#include "game/world/open_conditions.h"

#include "game/player/test_player.h"
#include "game/sdk/storage/records/common.h"
#include "game/session/client_mgr.h"

namespace Vantrel {
namespace {

class OpenConditionsTest : public PlayerTest {};

TEST_F(OpenConditionsTest, AllMustHold) {
  StorageHotelMap& map = Hotel().Maps().Add();
  map.SetMapId(11);
  map.SetUnlock(true);
  map.SetLevelId(11006);
  ClientMgr::Instance().CurLevelId = 11006;
  auto& player = StorageManager::Instance().GetStorage<StorageCommon>();
  player.SetInstalledAt(static_cast<std::uint64_t>(kNoon - kHour));
  const std::tuple<const char*, const char*, bool> cases[] = {{"", "", true},
                                                              {"1", "", true},
                                                              {"1", "11005", true},
                                                              {"1", "11006", false},
                                                              {"1,5", "11005,12001", true},
                                                              {"1,5", "11005,11006", false},
                                                              {"1,5", "11005", false},
                                                              {"2", "1", false},
                                                              {"2", "2", true},
                                                              {"2", "3", true},
                                                              {"3", "3600", true},
                                                              {"3", "3601", false},
                                                              {"4", "3600", true},
                                                              {"4", "3599", false},
                                                              {"6", "1", false},
                                                              {"99", "1", true}};
  for (const auto& [types, values, holds] : cases)
    EXPECT_EQ(HotelUtils::CheckOpenType(types, values), holds) << types << ": " << values;
}

}  // namespace
}  // namespace Vantrel
