// Between two frames the driver's work empties the processor's caches, and each object that is read first thing then costs a wait.
// Asked for ahead, many of them come during one. The address is never followed: what stood there may be gone.
#pragma once

#include <cstddef>

namespace engine {

inline void ReadAhead(const void* address, std::size_t size = 1) {
  if (!address) return;  // asked for, it would take longer than what is there
  for (std::size_t at = 0; at < size; at += 64) __builtin_prefetch(static_cast<const char*>(address) + at);
}

}  // namespace engine
