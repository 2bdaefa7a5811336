#include "engine/graphics/renderer.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/device.h"
#include "engine/graphics/material.h"
#include "engine/graphics/pages.h"
#include "engine/scene/world.h"

namespace engine {

void BindScreen();  // device.cpp

namespace {

using Vertex = CapturedVertex;
constexpr float kTexelSteps = 32;  // a place in a page is counted in steps of 1/32 pixel

// ---- programs

constexpr const char* kVertexShader = R"(#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 texel;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 more;
out highp vec3 at;
out highp vec2 screen;
out mediump vec4 tint;
flat out mediump vec3 letter;
void main() {
  gl_Position = vec4(place, 0.0, 1.0);
  at = vec3(texel / 65536.0, more.x);
  screen = place;
  tint = colour;
  letter = vec3(more.y, more.zw / 255.0);
})";

constexpr const char* kPictureShader = R"(#version 300 es
precision mediump float;
precision highp sampler2DArray;
uniform sampler2DArray pages;
in highp vec3 at;
in vec4 tint;
out vec4 result;
void main() { result = texture(pages, at) * tint; })";

constexpr const char* kTextShader = R"(#version 300 es
precision mediump float;
precision highp sampler2DArray;
uniform sampler2DArray pages;
in highp vec3 at;
in vec4 tint;
flat in vec3 letter;
out vec4 result;
void main() {
  vec4 texel = texture(pages, at);
  if (letter.x > 0.5) texel = vec4(smoothstep(letter.y - letter.z, letter.y + letter.z, texel.a));
  result = texel * tint;
})";

constexpr const char* kLookShader = R"(#version 300 es
precision highp float;
precision highp sampler2DArray;
uniform sampler2DArray pages;
uniform int look;
uniform vec4 toNodeTurn, toNodePlace;
uniform vec4 _Center, _Silder, _Gradient, _FillColor, _FillPhase, _OutlineWidth;
in highp vec3 at;
in highp vec2 screen;
in vec4 tint;
flat in mediump vec3 letter;
out vec4 result;
void main() {
  vec4 texel = texture(pages, at);
  if (letter.x > 0.5) texel = vec4(smoothstep(letter.y - letter.z, letter.y + letter.z, texel.a));
  texel *= tint;
  vec2 place = mat2(toNodeTurn.xy, toNodeTurn.zw) * screen + toNodePlace.xy;
  if (look == 1) {
    texel.rgb = vec3(dot(texel.rgb, vec3(0.299, 0.587, 0.114)));
  } else if (look == 2) {
    float rim = 0.0;
    if (_OutlineWidth.x > 0.0) {
      float step = _OutlineWidth.x / 0.7111 / 2048.0, least = 1.0;
      for (int i = 0; i < 8; ++i) {
        float turn = float(i) * 0.7854;
        least = min(least, texture(pages, at + vec3(cos(turn), sin(turn), 0.0) * step).a);
      }
      rim = 1.0 - smoothstep(0.3, 0.7, least);
    }
    texel.rgb = mix(texel.rgb, _FillColor.rgb * texel.a, max(_FillPhase.x, rim * _FillColor.a));
  } else if (look == 3 || look == 4) {
    vec2 from = place - _Center.xy;
    float outside = look == 3 ? length(from) - _Silder.x : length(max(abs(from) - _Center.zw, 0.0));
    texel *= smoothstep(0.0, max(_Gradient.x, 0.001), outside);
  } else if (look == -1 && texel.a < 0.5) {
    discard;
  }
  result = texel;
})";

constexpr int kMaskLook = -1;

unsigned Compile(unsigned kind, const char* source) {
  unsigned shader = glCreateShader(kind);
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  int fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (fine) return shader;
  char log[1000] = "";
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  throw std::runtime_error(Cat("a shader can't be compiled: ", log));
}

unsigned MakeProgram(const char* fragments) {
  unsigned program = glCreateProgram();
  glAttachShader(program, Compile(GL_VERTEX_SHADER, kVertexShader));
  glAttachShader(program, Compile(GL_FRAGMENT_SHADER, fragments));
  glLinkProgram(program);
  glUseProgram(program);
  glUniform1i(glGetUniformLocation(program, "pages"), 0);
  return program;
}

// ---- the list

struct Segment {  // what one canvas draws without another in between
  int layer, order;
  int firstRun, endRun;
};
struct Edge {  // shows where a x + b y + c >= 0
  float a, b, c;
};

std::vector<std::string> g_sortingLayers;

}  // namespace

void SetSortingLayers(std::vector<std::string> fromBackToFront) { g_sortingLayers = std::move(fromBackToFront); }
int SortingLayerPlace(std::string_view name) {
  if (name.empty()) return 0;
  auto found = std::find(g_sortingLayers.begin(), g_sortingLayers.end(), name);
  return found == g_sortingLayers.end() ? 0 : static_cast<int>(found - g_sortingLayers.begin());
}

class Renderer {
 public:
  void DrawFrame();
  void ForgetDevice();
  FrameNumbers numbers;
  std::vector<Vertex> sent;  // as they went to the card

 private:
  friend class Painter;
  using Pass = Painter::Pass;
  struct Corner {
    Vec2 place, texel;
  };
  // Quads that go to the card in one call.
  struct Run {
    Ref<Material> material;
    Affine toNode;  // from -1 .. 1 to the units of the node that the material belongs to
    std::uint8_t stencil;
    Pass pass;
    bool letters, opaque;
    int first, count;
  };
  struct OpenMask {
    Painter::State state;
    Box around;
  };

  void DrawCamera(const Camera* camera);
  void Walk(const Node& node, Vec2 parentSize, Vec2 parentPivot, const Painter::State& above);
  Run& RunFor(const Painter::State& state, bool letter, bool opaque);
  void AddQuad(const Painter::State& state, const PageArea& area, const Corner (&corners)[4], Colour colour, bool opaque,
               int isGlyph = 0, float edge = 0, float softness = 0);
  void AddPicture(const Painter::State& state, const PictureData& picture, Box place, Box part, Colour colour);
  void DropMasks(std::uint8_t until);
  void Send();
  void SetPasses(const Run& run);

  Painter painter_{*this};
  const Camera* camera_ = nullptr;
  std::vector<Vertex> vertices_;
  std::vector<Run> runs_;
  std::vector<Segment> segments_, canvases_;
  int openCanvas_ = -1;
  std::vector<Edge> edges_;
  std::vector<OpenMask> masks_;  // as many as the state's stencil says
  std::vector<int> order_;

  unsigned pictures_ = 0, text_ = 0, looks_ = 0;
  unsigned arrays_[3] = {}, buffers_[3] = {}, indices_ = 0;
  std::size_t capacity_[3] = {};
  int indexed_ = 0, turn_ = 0;
};

static Renderer& TheRenderer() {
  static Renderer renderer;
  return renderer;
}

// ---- the walk

void Renderer::Walk(const Node& node, Vec2 parentSize, Vec2 parentPivot, const Painter::State& above) {
  if (!node.live_) return;
  painter_.state_ = above;
  painter_.state_.toScreen = above.toScreen * node.MatrixIn(parentSize, parentPivot);
  if (painter_.state_.toScreen.Determinant() == 0) return;
  if (!node.layer.empty()) {
    auto has = [&](const std::vector<std::string>& layers) { return std::find(layers.begin(), layers.end(), node.layer) != layers.end(); };
    painter_.state_.hidden = camera_ && (has(camera_->hiddenLayers) || (!camera_->onlyLayers.empty() && !has(camera_->onlyLayers)));
  }
  Vec2 size = node.SizeIn(parentSize);
  painter_.node_ = &node;
  painter_.size_ = size;
  painter_.below_ = {};
  for (const Ref<Component>& c : node.components_)
    if (c->hooks_ & HookSurround && c->Running()) c->Surround(painter_);
  const Painter::State state = painter_.state_;
  auto draw = [&](Hook hook, void (Component::*call)(Painter&), const char* name) {
    if (state.hidden) return;
    for (const Ref<Component>& c : node.components_) {
      if (!(c->hooks_ & hook) || !c->Running()) continue;
      painter_.state_ = state;
      painter_.node_ = &node;
      painter_.size_ = size;
      try {
        (c.get()->*call)(painter_);
      } catch (...) {
        LogException(PlaceOf(*c, name));
      }
      DropMasks(state.stencil);
    }
  };
  Painter::State below = state;
  below.toScreen = state.toScreen * Affine{1, 0, 0, 1, painter_.below_.x, painter_.below_.y};
  if (state.alpha > 0) {
    draw(HookDraw, &Component::Draw, "Draw");
    for (const Ref<Node>& child : node.children_) Walk(*child, size, node.pivot, below);
    draw(HookDrawAbove, &Component::DrawAbove, "DrawAbove");
  }
  DropMasks(above.stencil);
}

Renderer::Run& Renderer::RunFor(const Painter::State& state, bool letter, bool opaque) {
  if (state.canvas != openCanvas_) {
    openCanvas_ = state.canvas;
    Segment segment = canvases_[state.canvas];
    segment.firstRun = segment.endRun = static_cast<int>(runs_.size());
    segments_.push_back(segment);
  }
  if (segments_.back().firstRun < static_cast<int>(runs_.size())) {
    Run& last = runs_.back();
    // Only holes have a place of their own.
    bool sameNode = !state.material || state.material->look < Look::RoundHole || last.toNode == state.toScreen;
    if (last.material.get() == state.material && last.stencil == state.stencil && last.pass == state.pass && last.opaque == opaque && sameNode) {
      last.letters |= letter;
      return last;
    }
  }
  runs_.push_back({state.material, state.toScreen, state.stencil, state.pass, letter, opaque, static_cast<int>(vertices_.size() / 4), 0});
  segments_.back().endRun = static_cast<int>(runs_.size());
  return runs_.back();
}

static std::uint8_t Byte(float v) { return static_cast<std::uint8_t>(Clamp01(v) * 255 + 0.5f); }

void Renderer::AddQuad(const Painter::State& state, const PageArea& area, const Corner (&corners)[4], Colour colour, bool opaque,
                       int isGlyph, float edge, float softness) {
  if (!area.width || colour.a * state.alpha <= 0) return;
  Corner shape[16];
  int count = 4;
  float left = 2, right = -2, bottom = 2, top = -2;
  for (int i = 0; i < 4; ++i) {
    shape[i] = {state.toScreen(corners[i].place), corners[i].texel};
    left = std::min(left, shape[i].place.x), right = std::max(right, shape[i].place.x);
    bottom = std::min(bottom, shape[i].place.y), top = std::max(top, shape[i].place.y);
  }
  if (left > 1 || right < -1 || bottom > 1 || top < -1) return;

  for (int e = 0; e < state.clips && count; ++e) {  // cut along each edge that goes through it
    const Edge& cut = edges_[e];
    float inside[16];
    bool whole = true;
    for (int i = 0; i < count; ++i) {
      inside[i] = cut.a * shape[i].place.x + cut.b * shape[i].place.y + cut.c;
      whole &= inside[i] >= 0;
    }
    if (whole) continue;
    Corner kept[16];
    int n = 0;
    for (int i = 0; i < count && n < 15; ++i) {
      int j = (i + 1) % count;
      if (inside[i] >= 0) kept[n++] = shape[i];
      if ((inside[i] >= 0) != (inside[j] >= 0)) {
        float t = inside[i] / (inside[i] - inside[j]);
        kept[n++] = {Lerp(shape[i].place, shape[j].place, t), Lerp(shape[i].texel, shape[j].texel, t)};
      }
    }
    std::copy_n(kept, n, shape);
    count = n;
  }
  if (count < 3) return;

  float alpha = colour.a * state.alpha;
  Vertex v{};
  v.colour[0] = Byte(colour.r * alpha);
  v.colour[1] = Byte(colour.g * alpha);
  v.colour[2] = Byte(colour.b * alpha);
  v.colour[3] = state.adding ? 0 : Byte(alpha);
  v.layer = static_cast<std::uint8_t>(LayerOf(area.page));
  v.isGlyph = static_cast<std::uint8_t>(isGlyph);
  v.edge = Byte(edge);
  v.softness = std::max<std::uint8_t>(1, Byte(softness));
  Run& run = RunFor(state, isGlyph, opaque && alpha >= 1);
  auto add = [&](const Corner& c) {
    v.x = c.place.x, v.y = c.place.y;
    v.u = static_cast<std::uint16_t>(std::clamp(c.texel.x * kTexelSteps, 0.0f, 65535.0f));
    v.v = static_cast<std::uint16_t>(std::clamp(c.texel.y * kTexelSteps, 0.0f, 65535.0f));
    vertices_.push_back(v);
  };
  for (int i = 1; i + 1 < count; i += 2) {  // a fan of quads; the last may be a triangle
    add(shape[0]);
    add(shape[i]);
    add(shape[i + 1]);
    add(shape[std::min(i + 2, count - 1)]);
    ++run.count;
  }
}

void Renderer::AddPicture(const Painter::State& state, const PictureData& picture, Box place, Box part, Colour colour) {
  Vec2 scale = place.size();  // of the wanted part; the whole picture would be this large:
  Vec2 partSize = part.size();
  if (partSize.x == 0 || partSize.y == 0) return;
  Vec2 whole = {scale.x / partSize.x, scale.y / partSize.y};
  Vec2 origin = place.min - part.min * whole;
  for (const PictureData* tile = &picture; tile; tile = tile->next) {
    // What of the wanted part lies in this tile, as shares of the whole picture.
    Vec2 half = {0.5f, 0.5f};
    Box shown = {Vec2{tile->shown.min.x / tile->size.x, tile->shown.min.y / tile->size.y} + half,
                 Vec2{tile->shown.max.x / tile->size.x, tile->shown.max.y / tile->size.y} + half};
    Vec2 min = {std::max(part.min.x, shown.min.x), std::max(part.min.y, shown.min.y)};
    Vec2 max = {std::min(part.max.x, shown.max.x), std::min(part.max.y, shown.max.y)};
    if (min.x >= max.x || min.y >= max.y) continue;
    const PageArea& area = tile->area;
    Vec2 pixels = {static_cast<float>(area.width) / (shown.max.x - shown.min.x), static_cast<float>(area.height) / (shown.max.y - shown.min.y)};
    float u0 = static_cast<float>(area.x) + (min.x - shown.min.x) * pixels.x, u1 = static_cast<float>(area.x) + (max.x - shown.min.x) * pixels.x;
    float v0 = static_cast<float>(area.y) + (shown.max.y - min.y) * pixels.y, v1 = static_cast<float>(area.y) + (shown.max.y - max.y) * pixels.y;
    Vec2 from = origin + min * whole, to = origin + max * whole;
    AddQuad(state, area, {{from, {u0, v0}}, {{to.x, from.y}, {u1, v0}}, {to, {u1, v1}}, {{from.x, to.y}, {u0, v1}}}, colour, tile->opaque);
  }
}

void Renderer::DropMasks(std::uint8_t until) {
  while (masks_.size() > until) {
    painter_.state_ = masks_.back().state;
    painter_.state_.pass = Pass::DropMask;
    painter_.Fill(masks_.back().around, {});
    masks_.pop_back();
  }
}

// ---- a frame

void Renderer::DrawCamera(const Camera* camera) {
  camera_ = camera;
  vertices_.clear();
  runs_.clear();
  segments_.clear();
  edges_.clear();
  masks_.clear();
  canvases_.assign(1, {0, 0, 0, 0});
  openCanvas_ = -1;
  Box view = camera ? camera->View() : ScreenView();
  Vec2 middle = view.centre(), half = view.size() * 0.5f;
  Painter::State state;
  state.toScreen = {1 / half.x, 0, 0, 1 / half.y, -middle.x / half.x, -middle.y / half.y};
  for (const Ref<Node>& root : {World::Get().Root(), World::Get().Kept()}) Walk(*root, {}, {0.5f, 0.5f}, state);
}

static constexpr int kFewQuads = 256;  // joining so few to a run of another kind costs less than a call of their own

void Renderer::Send() {
  order_.resize(segments_.size());
  for (std::size_t i = 0; i < order_.size(); ++i) order_[i] = static_cast<int>(i);
  std::sort(order_.begin(), order_.end(), [&](int a, int b) {
    const Segment &x = segments_[a], &y = segments_[b];
    return std::tie(x.layer, x.order, a) < std::tie(y.layer, y.order, b);
  });
  // Copied in the order of drawing, so that runs of different canvases join.
  sent.clear();
  static std::vector<Run> joined;
  joined.clear();
  for (int s : order_)
    for (int r = segments_[s].firstRun; r < segments_[s].endRun; ++r) {
      const Run& run = runs_[r];
      if (!run.count) continue;
      auto from = vertices_.begin() + static_cast<std::ptrdiff_t>(run.first) * 4;
      int first = static_cast<int>(sent.size() / 4);
      sent.insert(sent.end(), from, from + static_cast<std::ptrdiff_t>(run.count) * 4);
      Run* last = joined.empty() ? nullptr : &joined.back();
      bool joins = last && !run.material.get() && !last->material.get() && last->stencil == run.stencil && last->pass == run.pass &&
                   last->pass == Pass::Show && (last->opaque == run.opaque || (run.opaque && run.count < kFewQuads)) &&
                   (last->letters == run.letters || std::min(last->count, run.count) < kFewQuads);
      if (joins) {
        last->count += run.count;
        last->letters |= run.letters;
      } else {
        joined.push_back(run);
        joined.back().first = first;
      }
    }
  std::swap(runs_, joined);
}

void Renderer::SetPasses(const Run& run) {
  glStencilFunc(GL_EQUAL, run.pass == Pass::DropMask ? run.stencil + 1 : run.stencil, 0xFF);
  glStencilOp(GL_KEEP, GL_KEEP, run.pass == Pass::Show ? GL_KEEP : run.pass == Pass::AddMask ? GL_INCR : GL_DECR);
  GLboolean shows = run.pass == Pass::Show;
  glColorMask(shows, shows, shows, shows);
  run.opaque ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
  bool masks = run.pass != Pass::Show;
  if (!masks && !run.material.get()) return glUseProgram(run.letters ? text_ : pictures_);
  glUseProgram(looks_);
  glUniform1i(glGetUniformLocation(looks_, "look"), masks ? kMaskLook : static_cast<int>(run.material->look));
  if (masks) return;
  Affine toNode = run.toNode.Inverse();
  glUniform4f(glGetUniformLocation(looks_, "toNodeTurn"), toNode.a, toNode.b, toNode.c, toNode.d);
  glUniform4f(glGetUniformLocation(looks_, "toNodePlace"), toNode.x, toNode.y, 0, 0);
  for (const char* name : {"_Center", "_Silder", "_Gradient", "_FillColor", "_FillPhase", "_OutlineWidth"}) {
    Colour v = run.material->Get(name);
    glUniform4f(glGetUniformLocation(looks_, name), v.r, v.g, v.b, v.a);
  }
}

void Renderer::DrawFrame() {
  OpenDeviceIfClosed();
  if (!pictures_) {
    pictures_ = MakeProgram(kPictureShader);
    text_ = MakeProgram(kTextShader);
    looks_ = MakeProgram(kLookShader);
    glGenVertexArrays(3, arrays_);
    glGenBuffers(3, buffers_);
    glGenBuffers(1, &indices_);
  }
  numbers = {};
  std::vector<Ref<Camera>>& cameras = Camera::All();
  std::stable_sort(cameras.begin(), cameras.end(), [](auto& a, auto& b) { return std::pair(!a->target, a->order) < std::pair(!b->target, b->order); });
  bool cleared = false;  // the screen
  for (std::size_t i = 0; i < std::max<std::size_t>(1, cameras.size()); ++i) {
    const Camera* camera = cameras.empty() ? nullptr : cameras[i].get();
    auto start = std::chrono::steady_clock::now();
    DrawCamera(camera);
    Send();
    numbers.seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();

    bool toScreen = !camera || !camera->target;
    if (toScreen) {
      BindScreen();
    } else {
      glBindFramebuffer(GL_FRAMEBUFFER, camera->target->framebuffer());
      glViewport(0, 0, camera->target->width(), camera->target->height());
    }
    if (!toScreen || !cleared || camera->clears) {
      Colour back = camera ? camera->background : Colour{0, 0, 0, 1};
      glColorMask(true, true, true, true);
      glClearColor(back.r * back.a, back.g * back.a, back.b * back.a, back.a);
      glClearStencil(0);
      glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
      cleared |= toScreen;
    }
    int quads = static_cast<int>(sent.size() / 4);
    numbers.quads += quads;
    if (!quads) continue;

    // Three buffers in turn: the card may still read the ones before.
    turn_ = (turn_ + 1) % 3;
    glBindVertexArray(arrays_[turn_]);
    glBindBuffer(GL_ARRAY_BUFFER, buffers_[turn_]);
    std::size_t bytes = sent.size() * sizeof(Vertex);
    if (bytes > capacity_[turn_]) {
      capacity_[turn_] = bytes * 2;
      glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(capacity_[turn_]), nullptr, GL_STREAM_DRAW);
      for (unsigned a = 0; a < 4; ++a) glEnableVertexAttribArray(a);
      auto at = [](std::size_t offset) { return reinterpret_cast<const void*>(offset); };
      glVertexAttribPointer(0, 2, GL_FLOAT, false, sizeof(Vertex), at(0));
      glVertexAttribPointer(1, 2, GL_UNSIGNED_SHORT, false, sizeof(Vertex), at(8));
      glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), at(12));
      glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, false, sizeof(Vertex), at(16));
    }
    glBufferSubData(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(bytes), sent.data());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    if (quads > indexed_) {
      indexed_ = quads * 2;
      std::vector<std::uint32_t> indices;
      for (std::uint32_t q = 0; q < static_cast<std::uint32_t>(indexed_); ++q)
        for (std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(q * 4 + corner);
      glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
    }
    BindPages();
    glEnable(GL_STENCIL_TEST);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const Run& run : runs_) {
      SetPasses(run);
      glDrawElements(GL_TRIANGLES, run.count * 6, GL_UNSIGNED_INT, reinterpret_cast<const void*>(std::size_t{24} * static_cast<std::size_t>(run.first)));
      ++numbers.calls;
    }
  }
}

void Renderer::ForgetDevice() {
  pictures_ = 0;
  indexed_ = 0;
  for (std::size_t& c : capacity_) c = 0;
}

void DrawWorld() { TheRenderer().DrawFrame(); }
const FrameNumbers& LastFrame() { return TheRenderer().numbers; }
const std::vector<CapturedVertex>& LastVertices() { return TheRenderer().sent; }
void ForgetRendererOnDevice() { TheRenderer().ForgetDevice(); }

// ---- the painter

Box Painter::rectangle() const {
  Vec2 min = -(node_->pivot * size_);
  return {min, min + size_};
}

float Painter::PixelsPerUnit() const {
  Vec2 up = state_.toScreen.Direction({0, 1});
  Vec2 screen = ScreenSize();
  return Vec2{up.x * screen.x, up.y * screen.y}.Length() * 0.5f;
}

void Painter::SetMaterial(Material* material) { state_.material = material; }

void Painter::Draw(Picture picture, Box place, Colour colour) { Draw(picture, place, {{0, 0}, {1, 1}}, colour); }
void Painter::Draw(Picture picture, Box place, Box part, Colour colour) {
  if (picture) renderer_.AddPicture(state_, *picture.data(), place, part, colour);
}
void Painter::Draw(Picture picture, const Affine& place, Colour colour) {
  if (!picture) return;
  State state = state_;
  state.toScreen = state.toScreen * place;
  Vec2 half = picture->size * 0.5f;
  renderer_.AddPicture(state, *picture.data(), {-half, half}, {{0, 0}, {1, 1}}, colour);
}
void Painter::DrawQuad(Picture picture, const Vec2 (&corners)[4], const Vec2 (&parts)[4], Colour colour) {
  if (!picture) return;
  const PageArea& area = picture->area;
  Renderer::Corner c[4];
  for (int i = 0; i < 4; ++i) {
    // Shares of the whole picture to pixels of its page; the empty rim that isn't there is left out at the nearest edge.
    Vec2 at = (parts[i] - Vec2{0.5f, 0.5f}) * picture->size - picture->shown.min, shown = picture->shown.size();
    c[i] = {corners[i], {static_cast<float>(area.x) + Clamp01(at.x / shown.x) * static_cast<float>(area.width),
                         static_cast<float>(area.y) + (1 - Clamp01(at.y / shown.y)) * static_cast<float>(area.height)}};
  }
  renderer_.AddQuad(state_, area, c, colour, false);
}

void Painter::Fill(Box place, Colour colour) {
  static const Picture white = [] {
    std::uint8_t pixels[4 * 4 * 4];
    std::memset(pixels, 255, sizeof pixels);
    return MakePicture("white", 4, 4, pixels);
  }();
  Draw(white, place, {{0.25f, 0.25f}, {0.75f, 0.75f}}, colour);
}

void Painter::DrawGlyph(const PageArea& area, const Affine& place, Colour colour, float edge, float softness) {
  float x = static_cast<float>(area.x), y = static_cast<float>(area.y), w = static_cast<float>(area.width), h = static_cast<float>(area.height);
  renderer_.AddQuad(state_, area,
                    {{place({0, 0}), {x, y + h}}, {place({w, 0}), {x + w, y + h}}, {place({w, h}), {x + w, y}}, {place({0, h}), {x, y}}}, colour,
                    false, 1, edge, softness);
}

PageArea AddGlyph(int width, int height, const std::uint8_t* distances) {
  PageArea area = ReserveArea(width, height);
  std::vector<std::uint8_t> pixels(std::size_t{area.width} * area.height * 4);
  for (std::size_t i = 0; i < pixels.size(); ++i) pixels[i] = distances[i / 4];
  WriteArea(area, pixels.data());
  return area;
}

void Painter::Clip(Box place) {
  Vec2 corners[4] = {place.min, {place.max.x, place.min.y}, place.max, {place.min.x, place.max.y}};
  for (Vec2& corner : corners) corner = state_.toScreen(corner);
  float side = state_.toScreen.Determinant() < 0 ? -1 : 1;  // mirrored: the inside lies on the other hand
  renderer_.edges_.resize(state_.clips);
  for (int i = 0; i < 4; ++i) {
    Vec2 from = corners[i], along = corners[(i + 1) % 4] - from;
    renderer_.edges_.push_back({-along.y * side, along.x * side, (along.y * from.x - along.x * from.y) * side});
  }
  state_.clips = static_cast<std::uint16_t>(renderer_.edges_.size());
}

template <class F>
void Painter::ClipTo(Box around, F draw) {
  State before = state_;
  state_.alpha = 1;  // what fades still cuts
  renderer_.masks_.push_back({state_, around});
  state_.pass = Pass::AddMask;
  draw();
  state_ = before;
  ++state_.stencil;
}
void Painter::ClipToPicture(Picture picture, Box place) {
  ClipTo(place, [&] { Draw(picture, place); });
}
void Painter::ClipToDrawing(Component& shape, Box around) {
  ClipTo(around, [&] { shape.Draw(*this); });
}

void Painter::SortAs(const std::string& sortingLayer, int sortingOrder) {
  renderer_.canvases_.push_back({SortingLayerPlace(sortingLayer), sortingOrder, 0, 0});
  state_.canvas = static_cast<int>(renderer_.canvases_.size() - 1);
}

}  // namespace engine
