// Every asset of the game, by its path, wherever it lies:
//
//   Ref<Node> window = ResourcesManager::Instance().LoadResource<Node>("UI/HotelUI/Notice");
//   Bytes rows = ResourcesManager::Instance().LoadResource<TextAsset>("Configs/WorldConfig/world");
//   Picture icon = ResourcesManager::Instance().GetSpriteVariant("HotelCommonUIAtlas", "icon_coin");
//
// Paths ignore case and have no ending. What is missing gives an empty result and a log line.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/assets.h"
#include "engine/graphics/picture.h"
#include "game/framework/manager.h"

namespace Vantrel {

struct TextAsset;  // tables, texts and other bytes

// What a loaded asset of a type is held by.
template <class T>
struct AssetHandle;
template <>
struct AssetHandle<Node> {
  using type = Ref<Node>;  // a template: copies are made of it (Clone)
};
template <>
struct AssetHandle<TextAsset> {
  using type = Bytes;
};
template <>
struct AssetHandle<Picture> {
  using type = Picture;
};
template <class T>
using Asset = typename AssetHandle<T>::type;

class ResourcesManager : public Manager<ResourcesManager> {
 public:
  template <class T>
  Asset<T> LoadResource(std::string_view path, bool forceBundle = false, bool addToCache = true);
  template <class T>  // the callback comes in a later frame, with an empty result when there is no such asset
  void LoadResourceAsync(std::string_view path, std::function<void(Asset<T>)> callback, bool addToCache = true);

  // Atlases by name, with or without a folder in front: "HotelMap11Atlas/HotelMap11Atlas" is "HotelMap11Atlas".
  Picture GetSprite(std::string_view atlas, std::string_view sprite);
  Picture GetSpriteVariant(std::string_view atlas, std::string_view sprite, bool forceBundle = false);
};

}  // namespace Vantrel
