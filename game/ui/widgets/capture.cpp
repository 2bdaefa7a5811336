#include "game/ui/widgets/capture.h"

#include "engine/base/log.h"
#include "engine/scene/node.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "game/framework/render_textures.h"

namespace Vantrel {

SceneRenderer::SceneRenderer(Ref<Camera> camera, Ref<Image> image) : camera_(std::move(camera)), image_(std::move(image)) {
  Vec2 size = image_->node->Size();
  texture_ = RenderTextureFactory::Instance->Create(static_cast<int>(size.x), static_cast<int>(size.y));
  if (!texture_) return;
  camera_->target = texture_;
  image_->picture = texture_->AsPicture();
}

SceneRenderer::~SceneRenderer() {
  if (off_) off_->Kill();
  if (camera_) {
    camera_->SetEnabled(false);  // it would draw on the screen
    camera_->target = nullptr;
  }
  if (image_) image_->picture = {};
  if (texture_ && RenderTextureFactory::Instance) RenderTextureFactory::Instance->Destroy(texture_);
}

void SceneRenderer::Render(float seconds) {
  if (!texture_ || !camera_) return;
  camera_->SetEnabled(true);
  camera_->DrawNow();
  if (off_) off_->Kill();
  off_ = Delay(camera_, seconds, [camera = camera_.get()] { camera->SetEnabled(false); });
}

constexpr int kViewQuality = 75, kCardQuality = 50;  // of 100

std::string CamCapture(const Ref<Camera>& camera) {
  if (!camera || !camera->target) {
    LogError("CamCapture: there is no camera that draws into a texture");
    return {};
  }
  camera->DrawNow();
  return WriteJpeg(camera->target->Read(), kViewQuality);
}

std::string SnapShot(std::string_view templatePath, const std::function<void(const Ref<Node>& card)>& fill) {
  Ref<Node> card = MakeFromTemplate(templatePath, nullptr);  // which logs a missing one
  if (!card) return {};
  card->layer = kHiddenLayer;
  if (fill) fill(card);
  LayOutNow(card);
  Vec2 size = card->Size();
  Ref<Camera> camera = Node::Create("SnapShot", nullptr)->Add<Camera>();
  camera->SetEnabled(false);
  camera->node->SetWorldPosition(Vec3(card->ToWorld(card->Rectangle().centre())));
  camera->halfHeight = size.y / 2;
  camera->onlyLayers = {kHiddenLayer};
  camera->clears = true;
  camera->background = {1, 1, 1, 1};
  std::string file;
  Guarded("SnapShot", [&] {
    camera->target = RenderTexture::Make(static_cast<int>(size.x), static_cast<int>(size.y));
    camera->DrawNow();
    file = WriteJpeg(camera->target->Read(), kCardQuality);
  });
  card->DestroyNow();
  camera->node->DestroyNow();
  return file;
}

}  // namespace Vantrel
