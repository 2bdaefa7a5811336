// What makes a node do something. Override the hooks you need; keep them public.
//
// The hooks of one frame, and what a destroyed object still answers, are told in docs/frame.md and docs/objects.md.
#pragma once

#include "engine/base/describe.h"
#include "engine/scene/routine.h"

namespace engine {

class Node;
class Painter;  // of engine/graphics: only passed on here

enum Hook : std::uint16_t {
  HookFrame = 1,
  HookAnimate = 2,
  HookLate = 4,
  HookDraw = 8,
  HookSurround = 16,
  HookApplication = 32,
  HookDrawAbove = 64
};

class Component : public Object {
  DESCRIBED(Component);

 public:
  ~Component() override;

  Ref<Node> node;  // set by Node::Add, before any hook; stays readable when both are gone

  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool Running() const { return running_ && Alive(); }  // it exists, is enabled, and its node is active in the scene
  void Destroy();                            // missing at once, gone at the end of the frame

  RoutineHandle StartRoutine(Routine<> routine);  // refused on an inactive node: the handle never runs
  void StopAllRoutines();

  // Names in its fields that lead nowhere. Asked by the check of the content, never in a game: it may load what they name.
  virtual void Check(std::vector<std::string>& /*wrong*/) const {}

  virtual void OnCreate() {}           // once, when its node first is active: inside Node::Add on an active node
  virtual void OnEnable() {}           // each time it starts running
  virtual void OnFirstFrame() {}       // once, before the first OnFrame: who added it had time to set fields
  virtual void OnFrame(float) {}       // seconds of game time
  virtual void OnAnimate(float) {}     // after routines, together with tweens
  virtual void OnLateFrame() {}        // after everything has moved
  virtual void OnDisable() {}
  virtual void OnDestroy() {}          // only after OnCreate
  virtual void ForgetListeners() {}    // the very last: they may hold this component, and it them
  virtual void OnParentChanged() {}
  virtual void OnPause(bool) {}        // the application goes to the background, and comes back
  virtual void OnFocus(bool) {}
  virtual void OnLowMemory() {}
  virtual void OnQuit() {}
  virtual void Surround(Painter&) {}   // before anything of its node is drawn: fades, clips or sorts that and all below
  virtual void Draw(Painter&) {}
  virtual void DrawAbove(Painter&) {}  // over all below its node

 private:
  friend class Node;
  friend class World;
  void Refresh();  // calls the hooks that the state of node and component asks for
  void Leave();    // the last hooks, when it is taken out of its node
  friend class Renderer;
  friend class Routines;
  int routines_ = 0;  // that it has: most have none, and ending them costs nothing
  std::uint16_t hooks_ = 0;
  bool enabled_ = true, created_ = false, started_ = false, running_ = false;
};

// Which per-frame hooks a class overrides, so that the loop calls no empty ones.
template <class T>
constexpr std::uint16_t HooksOf() {
  std::uint16_t hooks = 0;
  if (!std::is_same_v<decltype(&T::OnFrame), decltype(&Component::OnFrame)>) hooks |= HookFrame;
  if (!std::is_same_v<decltype(&T::OnAnimate), decltype(&Component::OnAnimate)>) hooks |= HookAnimate;
  if (!std::is_same_v<decltype(&T::OnLateFrame), decltype(&Component::OnLateFrame)>) hooks |= HookLate;
  if (!std::is_same_v<decltype(&T::Draw), decltype(&Component::Draw)>) hooks |= HookDraw;
  if (!std::is_same_v<decltype(&T::DrawAbove), decltype(&Component::DrawAbove)>) hooks |= HookDrawAbove;
  if (!std::is_same_v<decltype(&T::Surround), decltype(&Component::Surround)>) hooks |= HookSurround;
  if (!std::is_same_v<decltype(&T::OnPause), decltype(&Component::OnPause)> ||
      !std::is_same_v<decltype(&T::OnFocus), decltype(&Component::OnFocus)> ||
      !std::is_same_v<decltype(&T::OnLowMemory), decltype(&Component::OnLowMemory)> ||
      !std::is_same_v<decltype(&T::OnQuit), decltype(&Component::OnQuit)>)
    hooks |= HookApplication;
  return hooks;
}

}  // namespace engine
