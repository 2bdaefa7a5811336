// All that one camera sees, as quads in the order in which they are drawn. Used by the library's own files only.
//
// Quads that can go to the card together form a run. Canvases are sorted at the end: what one draws without another in
// between is a segment, and each segment opens and closes the masks that it stands in.
//
// A part of the tree that fades is a group. One with letters is drawn on its own and shown as a whole: else the outlines of
// neighbours would show through each other. Pictures alone fade each for itself, which costs nothing.
#pragma once

#include <vector>

#include "engine/graphics/material.h"
#include "engine/graphics/painter.h"

namespace engine {

struct Vertex {               // as the card reads it
  std::int16_t x, y;          // -2 .. 2; the target shows -1 .. 1
  std::uint16_t u, v;         // 1/32 pixels of the page
  std::uint8_t colour[4];     // premultiplied; alpha 0 is light that is added
  std::uint8_t layer, kind;   // kind: 0 a picture, 1 .. 4 a letter in that channel; + 8 grey; 16 filled
  std::uint8_t edge, softness;  // of a letter; how much it is filled, and its colour: 1 + red + 6 green + 36 blue, in fifths
};
static_assert(sizeof(Vertex) == 16);

// What the card has to know of a run's pixels. Measured, each further thing costs time at every one of them.
enum class Program : std::uint8_t { Pictures, Letters, Greys, Looks };

struct Run {
  enum class Pass : std::uint8_t { Show, OpenMask, CloseMask, ShowGroup };
  Ref<Material> material;     // empty: plain
  Affine place;               // of the node that the material belongs to, its units to -1 .. 1
  Pass pass = Pass::Show;
  std::uint8_t stencil = 0;   // masks around it
  std::uint16_t group = 0;    // that it is drawn into; 0: straight into the target
  Program program = Program::Pictures;
  bool opaque = false;
  int first = 0, count = 0;   // quads
  float covered = 0;          // of the target, as a share
  Box bounds = {{2, 2}, {-2, -2}};
};

class DrawList {
 public:
  using State = Painter::State;
  struct Corner {
    Vec2 place, texel;
  };

  void Clear();
  void AddQuad(const State& state, const PageArea& area, const Corner (&corners)[4], Colour colour, bool opaque, float edge = 0,
               float softness = 0);
  void AddPicture(const State& state, const PictureData& picture, Box place, Box part, Colour colour);

  int AddCanvas(int layer, int order);
  std::uint16_t AddGroup(float alpha);
  void AddClip(State& state, Box place);
  void BeginMask(State& state);        // what is drawn until EndMask is the shape of a mask around all that follows
  void EndMask(State& state);
  void CloseMasks(std::size_t depth);  // the latest, until so many are left

  // Appends all, sorted.
  void TakeTo(std::vector<Vertex>& vertices, std::vector<Run>& runs);

 private:
  struct Canvas {
    int layer, order;
  };
  struct Group {
    float alpha;
    bool hasLetters = false;
  };
  struct Batch {  // runs that are drawn in one call
    Run all;
    int first, last;
  };
  struct Segment {
    Canvas canvas;
    std::uint16_t group;
    int firstRun, endRun;
  };
  struct Edge {  // shows where a x + b y + c >= 0
    float a, b, c;
  };
  struct Shape;
  struct Mask {
    int first, end;  // the quads of its shape
  };

  int Quads() const { return static_cast<int>(vertices_.size() / 4); }
  void OpenSegment(const State& state);  // unless it is the open one
  Run& RunFor(const State& state, Program program, bool opaque);
  void Stamp(std::size_t mask, Run::Pass pass);
  void Fade(Run& run, float alpha);
  void ShowGroup(std::uint16_t group);
  void AddToBatch(int run);
  bool Covers(const Run& run, const Batch& batch) const;
  Box BoundsOf(int quad) const;

  std::vector<Vertex> vertices_;
  std::vector<Run> runs_;
  std::vector<Segment> segments_;
  std::vector<Canvas> canvases_;
  std::vector<Group> groups_;  // the first: what doesn't fade
  std::vector<Edge> edges_;
  std::vector<Mask> masks_;  // around what is drawn now
  int canvas_ = -1;          // of the open segment, and its group
  std::uint16_t group_ = 0;
  std::size_t stamped_ = 0;  // masks that are open in it
  std::vector<int> order_;      // of the segments
  std::vector<Batch> batches_;
  std::vector<int> next_;       // run in its batch
};

}  // namespace engine
