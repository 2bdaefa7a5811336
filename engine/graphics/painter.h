// What a component's Draw(Painter&) draws with. Everything lands in one list of quads, in the units of the component's node.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>

#include "engine/graphics/picture.h"

namespace engine {

class Component;
class DrawList;
class Material;
class Node;

class Painter {
 public:
  // ---- the node that is being drawn
  const Node& node() const { return *node_; }
  Vec2 size() const { return size_; }  // of its rectangle
  Box rectangle() const;               // around its pivot
  bool muted() const { return state_.muted; }
  float PixelsPerUnit() const;         // at its present size on the screen

  // ---- pictures; nothing for an empty one. All is faded and clipped as the nodes above say.
  void Draw(Picture picture, Box place, Colour colour = {});                   // stretched to the box
  void Draw(Picture picture, Box place, Box part, Colour colour = {});  // a part: (0,0) is its lower left, (1,1) its upper right
  void Draw(Picture picture, const Affine& place, Colour colour = {});         // at its own size around its centre, placed
  // Corners going round; a triangle repeats one.
  void DrawQuad(Picture picture, const Vec2 (&corners)[4], const Vec2 (&parts)[4], Colour colour = {});
  void Fill(Box place, Colour colour);

  void SetAdding(bool adding) { state_.adding = adding; }  // light: what follows is added to what lies below
  void SetMaterial(Material* material);                    // for what follows in this Draw; nullptr: plain

  // One letter: distances to its edge (engine/text), drawn where they are above `edge` (0.5: the letter itself; less: grown by
  // an outline). `softness`: how wide the rim from nothing to full is, in distance. `place` puts the area's pixels, counted
  // from its lower left corner, into the node's units.
  void DrawGlyph(const PageArea& area, const Affine& place, Colour colour, float edge, float softness);

  // What `draw` draws shows only in the box, and only where another component of the node draws, unless `shape` is empty.
  void DrawInside(Component* shape, Box box, const std::function<void()>& draw);

  // ---- from Surround: for the node and all below
  void Fade(float alpha);                                // as a whole: nothing of it shines through what covers it
  void Place(const Affine& place) { state_.toScreen = state_.toScreen * place; }  // moves, turns or scales it in its own units
  void MoveChildren(Vec2 by) { below_ = by; }   // all below, but not the node itself
  void MuteChildren() { mutesBelow_ = true; }   // fades them; texts lose their outline
  void MakeGrey();
  void Clip(Box place);                         // shows it only inside; the node may be turned
  void ClipToPicture(Picture picture, Box place);
  void SortAs(const std::string& sortingLayer, int sortingOrder);

 private:
  friend class DrawList;
  friend class Renderer;
  struct State {                // what the walk through the tree passes down
    Affine toScreen;            // the node's units to -1 .. 1
    float alpha = 1;
    bool hidden = false, adding = false, makesMask = false, muted = false;
    std::uint8_t stencil = 0;   // masks around it
    std::uint16_t clips = 4;    // edges around it; the first keep out what is far off
    std::uint16_t group = 0;    // that fades as a whole
    int canvas = 0;
    Material* material = nullptr;
  };
  explicit Painter(DrawList& list) : list_(list) {}
  template <class F>
  void ClipTo(F drawShape);

  DrawList& list_;
  const Node* node_ = nullptr;
  Vec2 size_, below_;
  bool mutesBelow_ = false;
  Vec2 pixels_;  // of the target
  State state_;
};

// Keeps a glyph's distances (one byte each, 128 = the edge, top row first) where DrawGlyph finds them.
PageArea AddGlyph(int width, int height, const std::uint8_t* distances);
void RemoveGlyph(const PageArea& area);

}  // namespace engine
