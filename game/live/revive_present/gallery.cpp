// Gallery sample of the gift of a second chance, whose picture is a pinwheel.
#include "game/config/item_ids.h"
#include "game/live/revive_present/revive_present.h"
#include "game/ui/windows/ui_manager.h"
#include "tools/gallery/sample.h"

using namespace Vantrel;

static const Sample kPinwheel("HotelUI/RevivePresentUI",
                              [] { UIManager::Instance().Open<RevivePresentUIController>(ItemId::kSecondChance); });
