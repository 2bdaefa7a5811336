// Colours that mean the same in all windows.
#pragma once

#include "engine/base/math.h"

namespace Vantrel::EColor {

constexpr engine::Colour Rgb(int rrggbb) {
  auto part = [=](int shift) { return static_cast<float>(rrggbb >> shift & 0xFF) / 255; };
  return {part(16), part(8), part(0), 1};
}
inline constexpr engine::Colour NOT_HAS_COINS = Rgb(0xC63B35);  // a price that the player can't pay
inline constexpr engine::Colour TABVIEW_CLOSE_TEXT = Rgb(0xFFFFFF), TABVIEW_CLOSE_SHADOW = Rgb(0x7B4827);
inline constexpr engine::Colour TABVIEW_OPEN_TEXT = Rgb(0xA6501A), TABVIEW_OPEN_SHADOW = Rgb(0xFFBF28);
inline constexpr engine::Colour BUTTON_GREEN_TEXT = Rgb(0x284416), BUTTON_GREEN_SHADOW = Rgb(0x97D44A);
inline constexpr engine::Colour BUTTON_GRAY_TEXT = Rgb(0x263B53), BUTTON_GRAY_SHADOW = Rgb(0xA2B7CF);

}  // namespace Vantrel::EColor
