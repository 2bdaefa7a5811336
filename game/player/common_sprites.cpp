#include "game/player/common_sprites.h"

#include "game/resources/resources_manager.h"

namespace Vantrel::HotelUtils {

engine::Picture GetCommonSprite(std::string_view name) {
  return ResourcesManager::Instance().GetSprite("HotelCommonUIAtlas/HotelCommonUIAtlas", name);
}

}  // namespace Vantrel::HotelUtils
