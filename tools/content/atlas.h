// Packs pictures into pages.
#pragma once

#include "engine/graphics/atlas_file.h"
#include "tools/content/raster.h"

namespace content {

struct Atlas {
  engine::AtlasFile file;
  std::vector<std::vector<std::uint8_t>> pages;
};

// The same pictures give the same bytes. `shrink`: so many of their pixels side by side become one.
Atlas Pack(const AtlasRecipe& recipe, const std::vector<Pixels>& pictures, int shrink = 1);

}  // namespace content
