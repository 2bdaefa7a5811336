// Pictures that all windows of the hotel share.
#pragma once

#include <string_view>

#include "engine/graphics/picture.h"

namespace Vantrel::HotelUtils {

engine::Picture GetCommonSprite(std::string_view name);

}  // namespace Vantrel::HotelUtils
