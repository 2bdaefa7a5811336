#include "game/home/remote/res_object.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"

namespace Vantrel {

void ResObject::Load(AssetData* data) {
  if (!data || disposed_) return;
  if (data_) return LogError("A ResObject load asset twice.");
  const auto* asset = std::any_cast<LoadedAsset>(&data->asset);
  if (const auto* node = asset ? std::get_if<Ref<Node>>(asset) : nullptr; node && *node) instance_ = (*node)->Clone(nullptr);
  data_ = data;
  ++data->refCount;
  if (onReady_) onReady_(GetInstance());
}

LoadedAsset ResObject::GetInstance() const {
  if (instance_) return instance_;
  const auto* asset = data_ ? std::any_cast<LoadedAsset>(&data_->asset) : nullptr;
  return asset ? *asset : LoadedAsset();
}

void ResObject::Dispose() {
  if (std::exchange(disposed_, true)) return;
  if (instance_) instance_->Destroy();
  if (data_ && --data_->refCount < 1) {
    data_->refCount = 0;
    data_->lastUsingTime = static_cast<float>(Time().time);
  }
  instance_ = nullptr;
  data_ = nullptr;
  onReady_ = nullptr;
}

}  // namespace Vantrel
