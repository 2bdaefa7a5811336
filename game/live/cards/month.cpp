// Registers the window of the privilege cards for the simulated month of tools/month.
// FixedName() returns the name that the simulation's record gives a window.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kCards = {
    {.path = "EventPrivilegeCard/UIPrivilegeCard", .name = FixedName("cards"), .buyButton = "Root/Monthly/ButtonGroup/BuyButton"},
};

}  // namespace Vantrel
