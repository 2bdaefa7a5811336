#include "game/debug/test_commands.h"

namespace Vantrel {

static const CommandCases kEggs = {
    {"BuyEggs", Opens("EventEaster/EasterExchange")},
    {"NotEnoughEggs 5", Opens("EventEaster/EasterExchange1")},
};

}  // namespace Vantrel
