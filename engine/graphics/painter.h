// What a component's Draw(Painter&) draws with. Everything lands in one list of quads, in the units of the component's node.
#pragma once

#include <cstdint>
#include <span>

#include "engine/graphics/picture.h"

namespace engine {

class Node;
class Material;

class Painter {
 public:
  // ---- the node that is being drawn
  const Node& node() const { return *node_; }
  const Affine& matrix() const { return matrix_; }  // its units to the world's
  Vec2 size() const { return size_; }               // of its rectangle
  Box rectangle() const;                            // around its pivot
  float alpha() const { return alpha_; }            // of the groups above it
  float PixelsPerUnit() const;                      // at its present size on the screen

  // ---- pictures; nothing for an empty one. All colours are faded by alpha() and clipped by the masks above.
  void Draw(Picture picture, Box place, Colour colour = {});                  // stretched to the box
  void Draw(Picture picture, Box place, Box part, Colour colour);             // a part of it: (0,0) lower left, (1,1) upper right
  void Draw(Picture picture, const Affine& place, Colour colour = {});        // at its own size around its centre, placed
  void Draw(Picture picture, std::span<const Vec2> corners, std::span<const Vec2> parts, Colour colour);  // 3 or 4 corners
  void Fill(Box place, Colour colour);                                        // plain colour

  // Light: what follows is added to what lies below instead of covering it.
  void SetAdding(bool adding) { adding_ = adding; }
  // Until the end of this component's Draw; nullptr: plain.
  void SetMaterial(const Material* material);

  // One letter: distances to its edge (engine/text), drawn where they are above `edge` (0.5: the letter itself, less: grown
  // by an outline). `softness` is how wide the rim from nothing to full is, in distance.
  void DrawGlyph(const PageArea& area, const Affine& place, Colour colour, float edge, float softness);

 private:
  friend class Renderer;
  const Node* node_ = nullptr;
  Affine matrix_;
  Vec2 size_;
  float alpha_ = 1;
  bool adding_ = false;
  class Renderer* renderer_ = nullptr;
};

// Keeps a glyph's distances (one byte each, 128 = the edge, top row first) where DrawGlyph finds them.
PageArea AddGlyph(int width, int height, const std::uint8_t* distances);

}  // namespace engine
