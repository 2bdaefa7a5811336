// Small answers that many windows of the hotel need: pictures of the world's coins, what speeding up costs, which counter moves.
// The present world is the one that the player is in.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/graphics/picture.h"
#include "game/player/common_sprites.h"
#include "game/player/reached_levels.h"

namespace Vantrel {
using namespace engine;

namespace Config {
struct HotelWorldConfig;
}

namespace HotelConst {
inline constexpr char CommonUIAtlas[] = "HotelCommonUIAtlas/HotelCommonUIAtlas";
inline constexpr char MapCommonAtlas[] = "HotelMapCommonAtlas/HotelMapCommonAtlas";
inline constexpr char DiamondImageName[] = "icon_currency_diamond";
inline constexpr char LikeImageName[] = "icon_likes";
inline constexpr char SmileImageName[] = "icon_smile";
inline constexpr char KeyChainImageName[] = "icon_map_key_mix";
inline constexpr char EnergyImageName[] = "icon_currency_energy";
inline constexpr char EnergyUnlimitedImageName[] = "icon_currency_energy_infinite";
inline constexpr int WorldGrade = 10000, MapGrade = 1000, MinLevelId = 11001;
inline constexpr float MoveStandardRate = 85, GuestMoveStandardRate = 80, EmployeeMoveStandardRate = 200;
std::string GetMapAtlasPath(int mapId);
}  // namespace HotelConst

namespace HotelUtils {

inline int GetMapIdByLevelId(int levelId) { return levelId / HotelConst::MapGrade; }
inline int GetLevelCntByLevelId(int levelId) { return levelId % HotelConst::MapGrade; }

Picture GetSprite(const std::string& atlas, std::string_view name);
Picture GetMapSprite(std::string_view name, int mapId);  // from what all maps share, else the map's own; 0: the present one

// ---- worlds; without a row: no picture, 0 or ""
const Config::HotelWorldConfig* GetWorldCfg(int worldId);
Picture GetCurCoinSprite();
Picture GetCurGameCoinSprite();
Picture GetCurGameCoinDoubleSprite();
Picture GetCurLevelVectoryCoin();
Picture GetCurLevelVectoryCoinDouble();
Picture GetCurCheckoutCoin();
Picture GetCurDailyBonusCoinSprite();
Picture GetDailyBonusCoinSprite();  // of the highest world
Picture GetDailyBonusCoinSpriteByWorldID(int worldId);
std::string GetCurWorldCoinEff();
std::string GetWorldCoinEffByWorldID(int worldId);
int GetMaxWorldCoinID();

int GetDiamondByTime(float seconds);  // that end a delivery with so much time left
std::string GetFormatTimeString(std::int64_t seconds);  // "04:00:00"
void SendItemChangeEventOnFlyEnd(int itemId);  // a reward has arrived at its counter
bool IsLocalConfigValid(std::string_view fetchedAt);  // what the server said is young enough not to be asked again

}  // namespace HotelUtils
}  // namespace Vantrel
