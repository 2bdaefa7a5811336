// The kind of build that is being compiled.
#pragma once

namespace engine {

#ifdef VANTREL_SHIPPING
inline constexpr bool kShipping = true;  // for players: no log, no developer tools
#else
inline constexpr bool kShipping = false;
#endif

}  // namespace engine
