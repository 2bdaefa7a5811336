// A picture that cameras draw into.
//
//   camera->target = RenderTexture::Make(512, 512);
//   image->picture = camera->target->AsPicture();   // follows each drawing
#pragma once

#include "engine/base/math.h"
#include "engine/base/object.h"
#include "engine/graphics/image_file.h"
#include "engine/graphics/picture.h"

namespace engine {

class RenderTexture final : public Object {
 public:
  // Throws std::runtime_error when the device can't draw so large a picture.
  static Ref<RenderTexture> Make(int width, int height);
  int width() const { return width_; }
  int height() const { return height_; }
  Vec2 size() const { return {static_cast<float>(width_), static_cast<float>(height_)}; }

  Picture AsPicture();
  Pixels Read();                         // premultiplied

  int samples() const { return samples_; }
  void SetSamples(int samples);          // a pixel, for smooth edges of turned pictures; clears it

  // ---- for the library
  void Bind() const;                     // to be drawn into; the first row is the upper one
  void Drawn();
  unsigned texture() const { return plain_.texture; }

 private:
  RenderTexture(int width, int height) : width_(width), height_(height) {}
  ~RenderTexture() override;
  struct Buffers {
    unsigned frame = 0, colour = 0, stencil = 0, texture = 0;  // the colour is a texture when it has one sample a pixel
    void Make(int width, int height, int samples);
    void Free();
  };
  void Show();  // in its picture

  int width_, height_, samples_ = 1;
  Buffers plain_, drawn_;  // with several samples a pixel it is drawn into the second
  Picture picture_;
};

}  // namespace engine
