// Pictures that cameras draw into, used again instead of being made anew.
//
//   Ref<RenderTexture> room = RenderTextureFactory::Instance->Create(512, 512);
#pragma once

#include <map>
#include <utility>
#include <vector>

#include "engine/graphics/render_texture.h"
#include "game/framework/subsystem.h"

namespace Vantrel {
using namespace engine;

class RenderTextureFactory : public GlobalSystem<RenderTextureFactory>, public IInitable {
 public:
  Ref<RenderTexture> Create(int width, int height);  // empty, with a log line, when the device can't
  void Destroy(const Ref<RenderTexture>& rt);        // gives it back; one that isn't from here is left alone
  void ClearUnUsed();

  int AntiAliasing() const { return antiAliasing_; }
  void SetAntiAliasing(int level);  // samples a pixel, of all there are and will be

  void Init() override {}
  void Release() override;

 private:
  static constexpr std::size_t kMostOfASize = 2;
  using Textures = std::vector<Ref<RenderTexture>>;
  std::map<std::pair<int, int>, Textures> unused_;  // by size, so many of each
  Textures used_;
  int antiAliasing_ = 2;
};

}  // namespace Vantrel
