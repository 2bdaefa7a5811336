#include "game/debug/test_commands.h"

namespace Vantrel {

static const CommandCases kGifts = {
    {"NextDailyBonus", Opens("HotelUI/HotelDailyBouns")},
};

}  // namespace Vantrel
