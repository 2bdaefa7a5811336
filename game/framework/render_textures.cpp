#include "game/framework/render_textures.h"

#include "engine/base/log.h"
#include "game/framework/game.h"

namespace Vantrel {

SUBSYSTEM(RenderTextureFactory);

Ref<RenderTexture> RenderTextureFactory::Create(int width, int height) {
  Ref<RenderTexture> texture;
  Guarded("RenderTextureFactory", [&] {
    Textures& unused = _unusedRenderTexture[{width, height}];
    if (unused.empty()) {
      texture = RenderTexture::Make(width, height);
      texture->SetSamples(antiAliasing);
    } else {
      texture = unused.back();
      unused.pop_back();
    }
    _usingRenderTexture.push_back(texture);
  });
  return texture;
}

void RenderTextureFactory::Destroy(const Ref<RenderTexture>& rt) {
  if (!rt || std::erase(_usingRenderTexture, rt) == 0) return;
  Textures& unused = _unusedRenderTexture[{rt->width(), rt->height()}];
  if (unused.size() < MaxCountAKey) unused.push_back(rt);
}

void RenderTextureFactory::ClearUnUsed() { _unusedRenderTexture.clear(); }

void RenderTextureFactory::SetAntiAliasing(int level) {
  antiAliasing = level;
  Guarded("RenderTextureFactory", [&] {
    for (const Ref<RenderTexture>& texture : _usingRenderTexture) texture->SetSamples(level);
    for (const auto& [size, unused] : _unusedRenderTexture)
      for (const Ref<RenderTexture>& texture : unused) texture->SetSamples(level);
  });
}

void RenderTextureFactory::Release() {
  _usingRenderTexture.clear();
  ClearUnUsed();
}

}  // namespace Vantrel
