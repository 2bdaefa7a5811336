// The two cards in the month of tools/month.
#include "tools/month/month.h"

namespace Vantrel {

static const DueWindows kCards = {
    {"EventPrivilegeCard/UIPrivilegeCard", Called("cards"), "Root/Monthly/ButtonGroup/BuyButton"},
};

}  // namespace Vantrel
