// What it costs to have furniture now that is still on its way.
#pragma once

#include <cstdint>
#include <optional>

#include "game/player/user_data.h"

namespace Vantrel::TimeResTransporter {

std::optional<ItemData> ConvertTime(std::uint64_t milliseconds);  // nothing: no row has such a time

}  // namespace Vantrel::TimeResTransporter
