// Cases for game/debug/commands_test.cpp: a developers' command, and what must be true afterwards.
#include "game/debug/test_commands.h"

namespace Vantrel {

static const CommandCases kGifts = {
    {"NextDailyBonus", Opens("HotelUI/HotelDailyBouns")},
};

}  // namespace Vantrel
