// Taps and drags: who is under the finger, and who is told.
//
// One ray cast finds what lies under a point, topmost first, in the order of drawing. A press goes to the nearest node at or
// above the hit one that handles presses, a drag to the nearest that handles drags, and so on. On release the order is up,
// click, drag end. What is dragged by a finger that came down on something else, as a list by its rows, takes the press from it.
#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/base/signal.h"

namespace engine {

class Node;

enum PointerKind : std::uint16_t {
  PointerEnter = 1,
  PointerExit = 2,
  PointerDown = 4,
  PointerUp = 8,
  PointerClick = 16,
  PointerDragBegin = 32,
  PointerDrag = 64,
  PointerDragEnd = 128,
  PointerScroll = 256,
  PointerSelect = 512,
  PointerDeselect = 1024,
  PointerHold = 2048,  // a finger came down on it or on something that lies on it, and may begin to drag
  PointerUpdateSelected = 4096,  // each frame in which it is selected
  PointerSubmit = 8192,          // Enter was pressed while it is
};

struct PointerEvent {
  PointerKind kind;
  int id;                 // of the finger; 0: the mouse or the first one
  Vec2 screen, delta;     // pixels from the window's lower left corner
  Vec2 world;
  Vec2 pressed;           // where the finger came down, in pixels
  Ref<Node> hit;          // what lies under it; empty: nothing
  bool clickable = true;  // false: it was dragged too far to be a click, or who was told of its hold says so
  bool dragging = false;
  Ref<Node> from;         // what lay under the finger when it came down
};

// Components that want to be told; all on the node that handles a kind are. Enter, exit and hold are told to all nodes above too.
class PointerTarget {
 public:
  virtual unsigned Handles() const = 0;  // PointerKinds
  virtual bool DragsAlong(Vec2 /*way*/) const { return true; }  // false: leaves a drag that way to one further up that wants it
  virtual void OnPointer(PointerEvent& event) = 0;

 protected:
  ~PointerTarget() = default;
};

// Components that rays hit, within their node's rectangle.
class RayTarget {
 public:
  virtual bool CatchesRays() const = 0;

 protected:
  ~RayTarget() = default;
};

// Asked for each hit on its node or below; false lets the ray go on. It may close windows and cast rays itself.
class RayFilter {
 public:
  virtual bool IsHit(Vec2 screen) = 0;

 protected:
  ~RayFilter() = default;
};

std::vector<Ref<Node>> CastRay(Vec2 screen);  // topmost first; what is tapped is hit as large as a thumb, however small it is

// Takes the taps from a part of the tree, and gives them back. What is being closed takes none: a quick second tap would pay or
// open twice.
void SetTakesTaps(const Ref<Node>& node, bool takes);

void SetManyFingers(bool many);          // false: only the first finger counts
Signal<PointerEvent&>& AnyPress();       // each press, drag and release, after those that take it; also where nothing lies
void Select(const Ref<Node>& node);      // who is typed into; empty: nobody
Ref<Node> Selected();

void DispatchPointers();                 // once a frame, from the loop

// Tells what the player's finger would do, for tests and tools: each call feeds one frame's input.
void FeedTouch(Vec2 screen, bool down);
void TapAt(Vec2 screen);                 // two frames of the world: down and up
void Tap(const Ref<Node>& node);         // in its middle

}  // namespace engine
