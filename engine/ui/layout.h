// Layout: components that place and size the children of their node, or the node itself by what it holds. They work once a
// frame before drawing, or at once with LayOutNow. Nothing is remembered: what they do follows from fields and sizes.
#pragma once

#include "engine/base/describe.h"
#include "engine/scene/component.h"
#include "engine/ui/measured.h"

namespace engine {

// How large a node would like to be: by its layout group, its text or picture, or as it is.
Vec2 PreferredSizeOf(const Ref<Node>& node, float availableWidth);

class LayoutControl : public Component {
  DESCRIBED(LayoutControl, Component);

 public:
  void OnEnable() override;
  void OnDisable() override;
  virtual void Arrange() = 0;
};

void LayOutNow(const Ref<Node>& node);  // it and all below
void LayOutAll();                       // once a frame, from the loop

// What a node in a group asks for; -1: nothing.
class LayoutElement : public Component {
  DESCRIBED(LayoutElement, Component);
  FIELD(bool, ignore);          // the group leaves it where it is
  FIELD(Vec2, min, -1, -1);
  FIELD(Vec2, preferred, -1, -1);
  FIELD(Vec2, max, -1, -1);     // texts that wrap do so there
  FIELD(Vec2, flexible, -1, -1);  // its share of the room that is left
  FIELD(int, priority, 1);      // of several on one node the highest counts
};

ENUM(Corner, UpperLeft, Upper, UpperRight, Left, Middle, Right, LowerLeft, Lower, LowerRight);

struct Padding {
  float left = 0, top = 0, right = 0, bottom = 0;
};
bool ReadText(std::string_view text, Padding& padding);  // "8" or "left,top,right,bottom"
std::string WhatIsWrong(std::string_view text, const Padding*);
void WriteText(const Padding& padding, std::string& out);

// Children in a row or column, in their order; hidden ones take no room.
class LineGroup : public LayoutControl, public Measured {
  DESCRIBED(LineGroup, LayoutControl);
  FIELD(bool, vertical);
  FIELD(float, spacing);
  FIELD(Padding, padding);
  FIELD(Corner, align, Corner::UpperLeft);
  FIELD(bool, sizesChildren, true);  // to what they prefer, and a text in a row to what is left for it; false: they keep their size
  FIELD(bool, stretchesAcross);  // as high as the row, as wide as the column
  FIELD(bool, reversed);

 public:
  void Arrange() override;
  Vec2 PreferredSize(float availableWidth) override;
};

class GridGroup : public LayoutControl, public Measured {
  DESCRIBED(GridGroup, LayoutControl);
  FIELD(Vec2, cell, 100, 100);
  FIELD(Vec2, spacing);
  FIELD(Padding, padding);
  FIELD(Corner, align, Corner::UpperLeft);
  FIELD(int, columns);  // 0: as many as fit the width

 public:
  void Arrange() override;
  Vec2 PreferredSize(float availableWidth) override;
};

// Gives its node the size that it prefers.
class SizeFitter : public LayoutControl {
  DESCRIBED(SizeFitter, LayoutControl);
  FIELD(bool, width, true);
  FIELD(bool, height, true);

 public:
  void Arrange() override;
};

// Keeps its node's width / height as large as fits its parent, or just large enough to cover it.
class AspectFitter : public LayoutControl {
  DESCRIBED(AspectFitter, LayoutControl);
  FIELD(float, aspect, 1);
  FIELD(bool, covers);

 public:
  void Arrange() override;
};

}  // namespace engine
