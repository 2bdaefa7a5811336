// Cameras and the four conversions between the screen, the world, a canvas and a node.
#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

// World units are a hundredth of canvas units: the node of a screen-sized canvas has the scale 0.01.
inline constexpr float kCanvasUnitsPerWorldUnit = 100;

inline constexpr const char* kHiddenLayer = "OutUI";  // nodes on it are kept out of sight

class RenderTexture;

// Looks along z at its node's place. The camera that draws last is on top.
class Camera : public Component {
  DESCRIBED(Camera, Component);
  FIELD(float, halfHeight, 3.84f);              // world units from the middle to the upper edge of what it sees
  FIELD(int, order);                            // lower ones draw first
  FIELD(std::vector<std::string>, onlyLayers);  // node layers; empty: all but the hidden ones
  FIELD(std::vector<std::string>, hiddenLayers, kHiddenLayer);
  FIELD(bool, clears);                          // fills its target with `background` first
  FIELD(Colour, background, 0, 0, 0, 1);

 public:
  Ref<RenderTexture> target;  // empty: the screen (engine/graphics/render_texture.h)
  static Ref<Camera> Main();  // the first running one that draws to the screen; empty when there is none
  static const std::vector<Ref<Camera>>& All();  // that are running, as they draw: the last is on top
  void DrawNow();             // at once, also when it isn't running; not from inside a component's Draw
  void OnEnable() override;
  void OnDisable() override;

  Vec2 ScreenToWorld(Vec2 pixel) const;  // pixels from the lower left corner of the window
  Vec2 WorldToScreen(Vec2 point) const;
  Box View() const;                      // what it sees of the world
};

Vec2 ScreenSize();  // of the window, in pixels

// Through the main camera; without one, as an empty scene is shown.
Vec2 ScreenToWorld(Vec2 pixel);
Vec2 WorldToScreen(Vec2 point);
Box ScreenView();

}  // namespace engine
