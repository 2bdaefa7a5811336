#include "tools/content/raster.h"

#include <librsvg/rsvg.h>

#include <cmath>
#include <memory>
#include <stdexcept>

#include "engine/base/text.h"

namespace content {

Pixels Rasterise(const Source& source) {
  Pixels out;
  std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)> surface(nullptr, cairo_surface_destroy);
  std::vector<std::string> unknown = source.without;
  for (const fs::path& path : source.layers) {
    auto fail = [&](const char* why) { throw std::runtime_error(engine::Cat(path.string(), ": ", why)); };
    GError* error = nullptr;
    std::unique_ptr<RsvgHandle, void (*)(void*)> svg(rsvg_handle_new_from_file(path.c_str(), &error), g_object_unref);
    if (!svg) {
      std::string why = error->message;
      g_error_free(error);
      fail(why.c_str());
    }
    std::string style;
    for (const std::string& id : source.without) {
      std::string element = "#" + id;
      if (!rsvg_handle_has_sub(svg.get(), element.c_str())) continue;
      style += element + "{display:none}";
      std::erase(unknown, id);
    }
    rsvg_handle_set_stylesheet(svg.get(), reinterpret_cast<const guint8*>(style.data()), style.size(), nullptr);
    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(svg.get(), &width, &height)) {
      gboolean hasBox = false;
      RsvgRectangle box{};
      rsvg_handle_get_intrinsic_dimensions(svg.get(), nullptr, nullptr, nullptr, nullptr, &hasBox, &box);
      if (!hasBox) fail("it has neither a width and height nor a viewBox");
      width = box.width, height = box.height;
    }
    width *= source.detail, height *= source.detail;
    if (!(width >= 1 && height >= 1 && width <= 8192 && height <= 8192)) fail("its size is not between 1 and 8192 pixels");
    if (!surface) {
      out.width = static_cast<int>(std::ceil(width));
      out.height = static_cast<int>(std::ceil(height));
      surface.reset(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, out.width, out.height));
      if (cairo_surface_status(surface.get()) != CAIRO_STATUS_SUCCESS) fail("there is no memory for it");
    }
    std::unique_ptr<cairo_t, void (*)(cairo_t*)> cairo(cairo_create(surface.get()), cairo_destroy);
    if (source.right) {
      cairo_rectangle(cairo.get(), source.left, 0, source.right - source.left, height);
      cairo_clip(cairo.get());
    }
    RsvgRectangle place{0, 0, width, height};
    if (!rsvg_handle_render_document(svg.get(), cairo.get(), &place, &error)) {
      std::string why = error->message;
      g_error_free(error);
      fail(why.c_str());
    }
  }
  if (!unknown.empty())
    throw std::runtime_error(engine::Cat(source.layers[0].string(), ": ", source.name, " is without ", unknown[0], ", which isn't in it"));
  cairo_surface_flush(surface.get());
  const unsigned char* from = cairo_image_surface_get_data(surface.get());
  int stride = cairo_image_surface_get_stride(surface.get());
  out.rgba.resize(static_cast<std::size_t>(out.width) * out.height * 4);
  std::uint8_t* to = out.rgba.data();
  for (int y = 0; y < out.height; ++y)
    for (int x = 0; x < out.width; ++x, to += 4) {
      const unsigned char* p = from + static_cast<std::ptrdiff_t>(y) * stride + x * 4;  // blue, green, red, alpha
      to[0] = p[2], to[1] = p[1], to[2] = p[0], to[3] = p[3];
    }
  return out;
}

}  // namespace content
