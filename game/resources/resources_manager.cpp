#include "game/resources/resources_manager.h"

#include "engine/base/log.h"
#include "engine/base/main_loop.h"
#include "engine/scene/template.h"

namespace Vantrel {

template <>
Ref<Node> ResourcesManager::LoadResource<Node>(std::string_view path, bool, bool) {
  return LoadTemplate(path);
}

template <>
Bytes ResourcesManager::LoadResource<TextAsset>(std::string_view path, bool, bool) {
  for (const char* ending : {".txt", ".json", ".xml", ".bytes"})
    if (Bytes bytes = LoadAsset(Cat(path, ending))) return bytes;
  LogError("Asset not found at path:", path);
  return nullptr;
}

template <>
Picture ResourcesManager::LoadResource<Picture>(std::string_view path, bool, bool) {
  return Picture::Exists(path) ? Picture::Named(path) : Picture();
}

template <class T>
void ResourcesManager::LoadResourceAsync(std::string_view path, std::function<void(Asset<T>)> callback, bool addToCache) {
  OnMainLoop([this, path = std::string(path), callback = std::move(callback), addToCache] {
    Asset<T> asset = LoadResource<T>(path, false, addToCache);
    if (callback) callback(asset);
  });
}
template void ResourcesManager::LoadResourceAsync<Node>(std::string_view, std::function<void(Ref<Node>)>, bool);
template void ResourcesManager::LoadResourceAsync<TextAsset>(std::string_view, std::function<void(Bytes)>, bool);
template void ResourcesManager::LoadResourceAsync<Picture>(std::string_view, std::function<void(Picture)>, bool);

Picture ResourcesManager::GetSprite(std::string_view atlas, std::string_view sprite) { return GetSpriteVariant(atlas, sprite); }

Picture ResourcesManager::GetSpriteVariant(std::string_view atlas, std::string_view sprite, bool) {
  if (Picture::Exists(sprite)) return Picture::Named(sprite);
  LogError("sprite load error, atlas : ", atlas, ", sprite name : ", sprite);
  return {};
}

}  // namespace Vantrel
