// Where things lie among the assets.
#pragma once

#include <string>

#include "engine/base/text.h"

namespace Vantrel::PathManager {

inline constexpr char targetName[] = "android";  // the platform's part of the paths of packs
inline constexpr char dynPathFile[] = "pathfile.json";
inline constexpr char jsonConfigPath[] = "configs/home";
inline constexpr char ConfigsCooking[] = "Configs/Cooking";
inline constexpr char MaterialsCommon[] = "Materials/UIMaterials";
inline constexpr char ParticalSystemsCommon[] = "ParticalSystems/Common";
inline constexpr char CommonTemplatePrefix[] = "UI//Common";
inline constexpr char InviteItemPath[] = "UI//Common/InviteItem";
inline constexpr char FriendHeadPath[] = "UI//Common/FriendHead";
inline constexpr char SystemMailItemPath[] = "UI//Common/FBMailBoxItem2";
inline constexpr char FriendMailItemPath[] = "UI//Common/FBMailBoxItem";
// {0}: the id
inline constexpr char ROOM_NODE_JSON[] = "RoomRes/Configs/Room/Room{0}/RoomNode";
inline constexpr char ROOM_TEMPLATE_PATH[] = "RoomRes/Templates/Room/Room{0}";
inline constexpr char ROOM_CONFIG_PATH[] = "RoomRes/Configs/Room/Room{0}";
inline constexpr char MAP_CONFIG_PATH[] = "Configs/Map{0}Config";

inline std::string AudioPath(std::string_view prefix, std::string_view name) { return engine::Cat("Audios/", prefix, "/", name); }
inline std::string MapAudioPath(int mapId) { return AudioPath("BGM", engine::Cat("bgm_map", mapId)); }
inline std::string MapPath(int mapId) { return engine::Cat("UI/Map", mapId); }
inline std::string CommonTemplate(std::string_view name) { return engine::Cat(CommonTemplatePrefix, "/", name); }
inline std::string HomeTemplates(std::string_view name) { return engine::Cat("UI/Home/", name); }
inline std::string HotelEffects(std::string_view name) { return engine::Cat("UI/HotelEffects/", name); }

}  // namespace Vantrel::PathManager
