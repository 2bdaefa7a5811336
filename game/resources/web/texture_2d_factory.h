// Pictures for bytes that come later.
#pragma once

#include <string>

#include "engine/graphics/picture.h"
#include "game/framework/subsystem.h"

namespace Vantrel {
using namespace engine;

class Texture2DFactory : public GlobalSystem<Texture2DFactory> {
 public:
  // Two by two clear pixels, whatever is asked for: who fills it (DecodePicture with the same name) gives it its size.
  Picture CreateTexture(const std::string& name, int width = -1, int height = -1);
};

}  // namespace Vantrel
