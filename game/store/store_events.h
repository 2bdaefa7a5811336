// What the store tells.
#pragma once

#include "game/framework/events.h"

namespace Vantrel::EventEnum {

EVENT(HOTEL_PURCHASE_SUCCESS, int);    // shop row: the player has its goods
EVENT(HOTEL_CLAIM_FREE_SUCCESS, int);  // shop row: the same, for nothing
EVENT(STORE_SALE_UPDATE);              // other sales, or more purchases in one

}  // namespace Vantrel::EventEnum
