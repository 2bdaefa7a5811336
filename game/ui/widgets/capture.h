// Stills: what a camera sees, in an image of a window or as the bytes of a JPEG file.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/graphics/camera.h"
#include "engine/graphics/render_texture.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"

namespace Vantrel {
using namespace engine;

// Shows a camera's view in an image of a window. Between two renderings the last picture stays, and the camera costs nothing.
class SceneRenderer {
 public:
  SceneRenderer(Ref<Camera> camera, Ref<Image> image);
  SceneRenderer(const SceneRenderer&) = delete;
  SceneRenderer& operator=(const SceneRenderer&) = delete;
  ~SceneRenderer();
  void Render(float seconds);  // at once, and on for so long

 private:
  Ref<Camera> camera_;
  Ref<Image> image_;
  Ref<RenderTexture> texture_;  // empty: the device can't
  Ref<Tween> off_;
};

// Both "" with a log line when there is nothing to take.
std::string CamCapture(const Ref<Camera>& camera);  // one that draws into a texture
// A card that nobody sees on the screen, at its own size: `fill` puts names and pictures on it.
std::string SnapShot(std::string_view templatePath, const std::function<void(const Ref<Node>& card)>& fill = nullptr);

}  // namespace Vantrel
