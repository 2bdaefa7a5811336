#include "engine/graphics/device.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <cstdlib>
#include <cstring>
#include <stdexcept>

#include "engine/base/text.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/pages.h"
#include "engine/graphics/renderer.h"

namespace engine {
namespace {

SDL_Window* g_window = nullptr;
SDL_GLContext g_context = nullptr;
bool g_visible = false;
int g_width = 1280, g_height = 720;

// Without a window everything is drawn into this: the offscreen driver's own surface keeps its first size for ever.
Ref<RenderTexture> g_screen;

[[noreturn]] void Fail(const char* what) {
  std::string why = Cat(what, ": ", SDL_GetError());
  CloseDevice();
  throw std::runtime_error(why);
}

}  // namespace

void OpenDevice(const DeviceOptions& options) {
  CloseDevice();
  g_visible = options.window;
  SetScreenSize(options.width, options.height);
  if (!g_visible) setenv("SDL_VIDEODRIVER", "offscreen", 1);
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("no display can be opened");
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  Uint32 flags = SDL_WINDOW_OPENGL | (g_visible ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : 0);
  g_window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, g_visible ? g_width : 16,
                              g_visible ? g_height : 16, flags);
  if (!g_window) Fail("no window can be opened");
  g_context = SDL_GL_CreateContext(g_window);
  if (!g_context) Fail("OpenGL ES 3 is missing");
  if (g_visible) SDL_GL_SetSwapInterval(1);
  else g_screen = RenderTexture::Make(g_width, g_height);
}

void OpenDeviceIfClosed() {
  if (!g_context) OpenDevice({g_width, g_height});
}

void CloseDevice() {
  if (!g_window) return;
  ForgetRendererOnDevice();
  ForgetPagesOnDevice();
  g_screen = nullptr;
  if (g_context) SDL_GL_DeleteContext(g_context);
  SDL_DestroyWindow(g_window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  g_context = nullptr;
  g_window = nullptr;
}

bool DeviceIsOpen() { return g_context != nullptr; }
SDL_Window* DeviceWindow() { return g_visible ? g_window : nullptr; }

void SetScreenSize(int width, int height) {
  if (width <= 0 || height <= 0 || (width == g_width && height == g_height)) return;
  g_width = width;
  g_height = height;
  if (g_screen) g_screen = RenderTexture::Make(width, height);
}
Vec2 ScreenSize() { return {static_cast<float>(g_width), static_cast<float>(g_height)}; }

void BindScreen() {
  glBindFramebuffer(GL_FRAMEBUFFER, g_screen ? g_screen->framebuffer() : 0);
  glViewport(0, 0, g_width, g_height);
}

void Present() {
  if (g_visible) SDL_GL_SwapWindow(g_window);
  else glFinish();
}

// What is bound for drawing, its rows turned to begin at the top.
static std::vector<std::uint8_t> ReadBound(int width, int height) {
  std::size_t row = static_cast<std::size_t>(width) * 4;
  std::vector<std::uint8_t> upward(row * static_cast<std::size_t>(height)), pixels(upward.size());
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upward.data());
  for (int y = 0; y < height; ++y)
    std::memcpy(&pixels[static_cast<std::size_t>(y) * row], &upward[static_cast<std::size_t>(height - 1 - y) * row], row);
  return pixels;
}

Image ReadScreen() {
  OpenDeviceIfClosed();
  BindScreen();
  return {g_width, g_height, ReadBound(g_width, g_height)};
}

// ---- targets of cameras

Ref<RenderTexture> RenderTexture::Make(int width, int height) {
  OpenDeviceIfClosed();
  Ref<RenderTexture> target = new RenderTexture;
  target->width_ = width;
  target->height_ = height;
  glGenFramebuffers(1, &target->framebuffer_);
  glGenRenderbuffers(2, target->buffers_);
  glBindFramebuffer(GL_FRAMEBUFFER, target->framebuffer_);
  glBindRenderbuffer(GL_RENDERBUFFER, target->buffers_[0]);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, target->buffers_[0]);
  glBindRenderbuffer(GL_RENDERBUFFER, target->buffers_[1]);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, target->buffers_[1]);
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    throw std::runtime_error(Cat("no picture of ", width, " x ", height, " pixels can be drawn into"));
  return target;
}

RenderTexture::~RenderTexture() {
  if (!DeviceIsOpen()) return;
  glDeleteFramebuffers(1, &framebuffer_);
  glDeleteRenderbuffers(2, buffers_);
}

std::vector<std::uint8_t> RenderTexture::Read() {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  return ReadBound(width_, height_);
}

}  // namespace engine
