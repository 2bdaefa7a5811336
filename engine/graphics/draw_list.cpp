#include "engine/graphics/draw_list.h"

#include <algorithm>
#include <tuple>

#include "engine/graphics/pages.h"

namespace engine {
namespace {

constexpr float kTexelSteps = 32;
constexpr float kFar = 1.99f;        // no vertex lies farther out
constexpr std::uint8_t kGrey = 8;
constexpr float kWorthACall = 0.03f;  // a run of its own pays when its pixels get cheaper on so much of the target

std::uint8_t Byte(float v) { return static_cast<std::uint8_t>(Clamp01(v) * 255 + 0.5f); }

}  // namespace

void DrawList::Clear() {
  vertices_.clear();
  runs_.clear();
  segments_.clear();
  masks_.clear();
  canvases_.assign(1, {0, 0});
  edges_ = {{1, 0, kFar}, {-1, 0, kFar}, {0, 1, kFar}, {0, -1, kFar}};
  canvas_ = -1;
  stamped_ = 0;
}

// ---- quads

void DrawList::AddQuad(const State& state, const PageArea& area, const Corner (&corners)[4], Colour colour, bool opaque, float edge,
                       float softness) {
  float alpha = colour.a * state.alpha;
  if (!area.width || !(alpha > 0) || (state.hidden && !state.makesMask)) return;
  Corner shape[16];
  int count = 4;
  Vec2 min = {kFar, kFar}, max = {-kFar, -kFar};
  bool far = false;
  for (int i = 0; i < 4; ++i) {
    Vec2 at = state.toScreen(corners[i].place);
    shape[i] = {at, corners[i].texel};
    min = {std::min(min.x, at.x), std::min(min.y, at.y)};
    max = {std::max(max.x, at.x), std::max(max.y, at.y)};
    far |= !(std::abs(at.x) <= kFar && std::abs(at.y) <= kFar);
  }
  if (!(min.x < 1 && max.x > -1 && min.y < 1 && max.y > -1)) return;

  for (std::size_t e = far ? 0 : 4; e < state.clips && count; ++e) {  // cut along each edge that goes through it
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

  bool grey = state.material && state.material->look == Look::Grey;
  Vertex v{};
  v.colour[0] = Byte(colour.r * alpha);
  v.colour[1] = Byte(colour.g * alpha);
  v.colour[2] = Byte(colour.b * alpha);
  v.colour[3] = state.adding ? 0 : Byte(alpha);
  v.layer = static_cast<std::uint8_t>(LayerOf(area.page));
  v.kind = static_cast<std::uint8_t>(area.channel | (grey ? kGrey : 0));
  v.edge = Byte(edge);
  v.softness = std::max<std::uint8_t>(1, Byte(softness));
  Program program = grey ? Program::Greys : area.channel ? Program::Letters : Program::Pictures;
  Run& run = RunFor(state, program, opaque && alpha >= 1 && !state.adding);
  run.covered += (std::min(max.x, 1.0f) - std::max(min.x, -1.0f)) * (std::min(max.y, 1.0f) - std::max(min.y, -1.0f)) / 4;
  auto packed = [](float place) { return static_cast<std::int16_t>(static_cast<int>(place * 16383.5f + 32768.5f) - 32768); };
  auto add = [&](const Corner& c) {
    v.x = packed(c.place.x);
    v.y = packed(c.place.y);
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

void DrawList::AddPicture(const State& state, const PictureData& picture, Box place, Box part, Colour colour) {
  Vec2 size = place.size(), share = part.size();
  if (share.x == 0 || share.y == 0) return;
  Vec2 whole = {size.x / share.x, size.y / share.y};  // the whole picture would be this large, and begin here:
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
    Vec2 pixels = {static_cast<float>(area.width) / (shown.max.x - shown.min.x),
                   static_cast<float>(area.height) / (shown.max.y - shown.min.y)};
    float u0 = static_cast<float>(area.x) + (min.x - shown.min.x) * pixels.x,
          u1 = static_cast<float>(area.x) + (max.x - shown.min.x) * pixels.x;
    float v0 = static_cast<float>(area.y) + (shown.max.y - min.y) * pixels.y,
          v1 = static_cast<float>(area.y) + (shown.max.y - max.y) * pixels.y;
    Vec2 from = origin + min * whole, to = origin + max * whole;
    AddQuad(state, area, {{from, {u0, v0}}, {{to.x, from.y}, {u1, v0}}, {to, {u1, v1}}, {{from.x, to.y}, {u0, v1}}}, colour,
            tile->opaque);
  }
}

// ---- canvases and runs

int DrawList::AddCanvas(int layer, int order) {
  canvases_.push_back({layer, order});
  return static_cast<int>(canvases_.size() - 1);
}

void DrawList::OpenSegment(const State& state) {
  for (std::size_t mask = stamped_; mask-- > 0;) Stamp(mask, Run::Pass::CloseMask);
  canvas_ = state.canvas;
  int first = static_cast<int>(runs_.size());
  segments_.push_back({canvases_[state.canvas], first, first});
  for (stamped_ = 0; stamped_ < state.stencil; ++stamped_) Stamp(stamped_, Run::Pass::OpenMask);
}

Run& DrawList::RunFor(const State& state, Program program, bool opaque) {
  if (state.canvas != canvas_) OpenSegment(state);
  Run wanted;
  wanted.pass = state.makesMask ? Run::Pass::OpenMask : Run::Pass::Show;
  wanted.stencil = state.stencil;
  wanted.program = state.makesMask ? Program::Looks : program;
  wanted.opaque = opaque;
  wanted.first = Quads();
  Material* material = state.makesMask ? nullptr : state.material;
  if (material && material->look != Look::Grey) {
    wanted.material = material;
    wanted.program = Program::Looks;
    if (material->look >= Look::RoundHole || material->Get("_OutlineWidth").r > 0) wanted.place = state.toScreen;
  }
  Segment& segment = segments_.back();
  if (segment.firstRun < segment.endRun) {
    Run& last = runs_.back();
    if (last.material == wanted.material && last.place == wanted.place && last.program == wanted.program &&
        last.pass == wanted.pass && last.stencil == wanted.stencil && last.opaque == opaque)
      return last;
  }
  runs_.push_back(wanted);
  segment.endRun = static_cast<int>(runs_.size());
  return runs_.back();
}

// ---- clips and masks

void DrawList::AddClip(State& state, Box place) {
  Vec2 corners[4] = {place.min, {place.max.x, place.min.y}, place.max, {place.min.x, place.max.y}};
  for (Vec2& corner : corners) corner = state.toScreen(corner);
  float side = state.toScreen.Determinant() < 0 ? -1 : 1;  // mirrored: the inside lies on the other hand
  edges_.resize(state.clips);
  for (int i = 0; i < 4; ++i) {
    Vec2 from = corners[i], along = corners[(i + 1) % 4] - from;
    edges_.push_back({-along.y * side, along.x * side, (along.y * from.x - along.x * from.y) * side});
  }
  state.clips = static_cast<std::uint16_t>(edges_.size());
}

void DrawList::BeginMask(State& state) {
  if (state.canvas != canvas_) OpenSegment(state);
  masks_.push_back({Quads(), 0});
  state.makesMask = true;
}

void DrawList::EndMask(State& state) {
  masks_.back().end = Quads();
  state.makesMask = false;
  state.stencil = static_cast<std::uint8_t>(stamped_ = masks_.size());
}

void DrawList::CloseMasks(std::size_t depth) {
  for (; masks_.size() > depth; masks_.pop_back())
    if (stamped_ == masks_.size()) Stamp(--stamped_, Run::Pass::CloseMask);
}

void DrawList::Stamp(std::size_t mask, Run::Pass pass) {
  Run run;
  run.program = Program::Looks;
  run.pass = pass;
  run.stencil = static_cast<std::uint8_t>(mask);
  run.first = Quads();
  for (int i = masks_[mask].first * 4; i < masks_[mask].end * 4; ++i) vertices_.push_back(Vertex(vertices_[i]));
  run.count = Quads() - run.first;
  runs_.push_back(run);
  segments_.back().endRun = static_cast<int>(runs_.size());
}

// ---- the end

void DrawList::TakeTo(std::vector<Vertex>& vertices, std::vector<Run>& runs) {
  order_.resize(segments_.size());
  for (std::size_t i = 0; i < order_.size(); ++i) order_[i] = static_cast<int>(i);
  std::sort(order_.begin(), order_.end(), [&](int a, int b) {
    const Canvas &x = segments_[a].canvas, &y = segments_[b].canvas;
    return std::tie(x.layer, x.order, a) < std::tie(y.layer, y.order, b);
  });
  std::size_t start = runs.size();
  for (int s : order_)
    for (int r = segments_[s].firstRun; r < segments_[s].endRun; ++r) {
      const Run& run = runs_[r];
      if (!run.count) continue;
      int first = static_cast<int>(vertices.size() / 4);
      auto from = vertices_.begin() + std::ptrdiff_t{run.first} * 4;
      vertices.insert(vertices.end(), from, from + std::ptrdiff_t{run.count} * 4);
      if (runs.size() > start) {
        Run& last = runs.back();
        float dearer = (last.program != run.program ? (last.program < run.program ? last : run).covered : 0) +
                       (last.opaque != run.opaque ? (last.opaque ? last : run).covered : 0);
        if (!last.material.get() && !run.material.get() && last.stencil == run.stencil && last.pass == run.pass &&
            run.pass == Run::Pass::Show && dearer < kWorthACall) {
          last.count += run.count;
          last.covered += run.covered;
          last.program = std::max(last.program, run.program);
          last.opaque &= run.opaque;
          continue;
        }
      }
      runs.push_back(run);
      runs.back().first = first;
    }
}

}  // namespace engine
