// Holds one loaded asset for its user: a picture as it is, a template as a copy of its own. The cache counts who holds what.
#pragma once

#include <functional>
#include <variant>

#include "engine/graphics/picture.h"
#include "engine/scene/node.h"
#include "game/framework/asset_data.h"

namespace Vantrel {
using namespace engine;

using LoadedAsset = std::variant<std::monostate, Picture, Ref<Node>>;  // what AssetData::asset holds; a node: the template

class ResObject {
 public:
  using Ready = std::function<void(const LoadedAsset& asset)>;
  explicit ResObject(Ready onReady) : onReady_(std::move(onReady)) {}
  ~ResObject() { Dispose(); }
  ResObject(const ResObject&) = delete;

  void Load(AssetData* data);       // once; the cache keeps the data as long as somebody holds it
  LoadedAsset GetInstance() const;  // the picture, or the copy of the template
  bool Disposed() const { return disposed_; }
  void Dispose();

 private:
  AssetData* data_ = nullptr;
  Ready onReady_;
  Ref<Node> instance_;
  bool disposed_ = false;
};

}  // namespace Vantrel
