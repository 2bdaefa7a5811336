// Pictures as files that leave the game.
#pragma once

#include <string>

#include "engine/graphics/image_file.h"

namespace Vantrel::ShareUtils {

using engine::Pixels;

// Into the lower right corner, or so far away from it; what doesn't fit is cut off. `logo` is premultiplied.
void AddWatermark(Pixels& picture, const Pixels& logo, int offsetX = 0, int offsetY = 0);

// With the game's logo, by the system's own way. False, with a log line: it can't be written.
bool ShareImg(Pixels picture, const std::string& title, const std::string& text);
bool SaveImg(Pixels picture, const std::string& name);  // into the pictures of the device's owner

}  // namespace Vantrel::ShareUtils
