// Rectangles of windows: where they hang from, their margins, and places of the screen in their units.
#pragma once

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

ENUM(AnchorType, None, BOTTOM, RIGHT_TOP, LEFT, LEFT_TOP, MIDDLE, RIGHT_BOTTOM, RIGHT, LEFT_BOTTOM, TOP);

Vec2 ScreenToCanvasPos(const Ref<Node>& parent, Vec2 screen);    // in the parent's own units
Vec2 WorldToCanvasPos(const Ref<Node>& parent, Vec2 world);

namespace RectTransformExtension {
void SetRectTransformAnchor(const Ref<Node>& rect, AnchorType type);
void SetFullRect(const Ref<Node>& rect);  // fills its parent
void MoveOrigin(const Ref<Node>& rect);  // into its parent's middle
void CopyPositionFrom(const Ref<Node>& to, const Ref<Node>& from);  // anchors, pivot, position and size
void SetMargin(const Ref<Node>& rect, AnchorType type, float marginX, float marginY);  // from its parent's edges
// Hangs it from its parent's edges, at a distance and with a size.
void SetAnchorWithMarginAndSize(const Ref<Node>& rect, AnchorType type, float marginX, float marginY, float sizeX, float sizeY);
void SetAnchorWithMargin(const Ref<Node>& rect, AnchorType type, float marginX, float marginY);  // with its present size
}  // namespace RectTransformExtension

}  // namespace Vantrel
