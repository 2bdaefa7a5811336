// How far a place of a room and the furniture for it have come, as the profile keeps it.
#pragma once

#include "engine/base/describe.h"

namespace Vantrel {

ENUM(RoomNodeStatus, Lock, Unlock, Own, HaveItemPurchased, AllItemPurchased);
ENUM(RoomItemStatus, Lock = -1, UnBuy, Pending, Received);  // Pending: on its way

}  // namespace Vantrel
