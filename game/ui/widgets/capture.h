// Stills: what a camera sees, in an image of a window or as a JPEG file. Only PixelsOf is in use yet.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/graphics/camera.h"
#include "engine/graphics/image_file.h"
#include "engine/graphics/render_texture.h"
#include "engine/scene/node.h"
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

// On a camera: draws what that sees into a texture when it is asked to, once.
class CameraTextureVisitor : public Component {
  DESCRIBED(CameraTextureVisitor, Component);

 public:
  Ref<RenderTexture> RT;  // empty: nothing is kept
  void SetCopyRTOnce(bool copies) { copies_ = copies; }
  bool CopyRTOnce() { return std::exchange(copies_, false); }  // and forgets it

  void OnLateFrame() override;

 private:
  bool copies_ = false;
};

// Shows one still of a camera, as large as the screen.
class SceneRenderer2 {
 public:
  SceneRenderer2(Ref<Camera> camera, Ref<Image> image);
  SceneRenderer2(const SceneRenderer2&) = delete;
  SceneRenderer2& operator=(const SceneRenderer2&) = delete;
  ~SceneRenderer2();
  void Render(float seconds);  // the still is taken so much later; until then the camera runs and the image shows nothing

 private:
  void Take();
  void Show();
  Ref<Camera> camera_;
  Ref<Image> image_;
  Ref<CameraTextureVisitor> visitor_;
  Ref<Tween> next_;
};

// Both give the bytes of a JPEG file; "" with a log line when there is nothing to take, or it can't be written.
class PhotoGrapher {
 public:
  explicit PhotoGrapher(Ref<Camera> camera) : camera_(std::move(camera)) {}  // one that draws into a texture
  std::string CamCapture() const;

 private:
  Ref<Camera> camera_;
};

Pixels PixelsOf(const Picture& picture, int width);  // so large; premultiplied

namespace UISnapShotModel {
// A card that nobody sees on the screen, at its own size: `fill` puts names and pictures on it.
std::string SnapShot(std::string_view templatePath, const std::string& imageSaveFullPath,
                     const std::function<void(const Ref<Node>& card)>& fill = nullptr);
}  // namespace UISnapShotModel

// Effects that are components of a camera's node.
namespace PostProcessingUtils {
template <class T>
Ref<T> AddPostProcessing(const Ref<Camera>& camera) {
  return camera->node->GetOrAdd<T>();
}
template <class T>
void RemovePostProcessing(const Ref<Camera>& camera) {
  if (Ref<T> effect = camera->node->Get<T>()) effect->Destroy();
}
}  // namespace PostProcessingUtils

}  // namespace Vantrel
