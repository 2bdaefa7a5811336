// The staff of a hotel.
#pragma once

#include "engine/base/describe.h"

namespace Vantrel {

ENUM(EmployeeType, WAITER, RECEPTIONIST, MUSICIAN);

}  // namespace Vantrel
