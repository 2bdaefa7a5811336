// Stands in for Send(EventEnum::NAME, values...) until the events have it.
#pragma once

#include "game/framework/events.h"

namespace Vantrel {

template <class... T>
void Send(const char* name, T... values) {
  CommonEvent<T...>::DispatchEvent(name, values...);
}

}  // namespace Vantrel
