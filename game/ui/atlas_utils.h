// Sets an image's picture by the atlas that it lies in. An empty name takes the picture away.
#pragma once

#include <string>
#include <string_view>

#include "engine/ui/image.h"

namespace Vantrel::AtlasUtils {
using namespace engine;

void SetAtlas(const Ref<Image>& image, const std::string& atlas, std::string_view sprite, bool useNativeSize = false);
void SetCommonAtlas(const Ref<Image>& image, std::string_view sprite, bool useNativeSize = false);
void SetStoreAtlas(const Ref<Image>& image, std::string_view sprite, bool useNativeSize = false);

}  // namespace Vantrel::AtlasUtils
