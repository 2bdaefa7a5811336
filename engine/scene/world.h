// The running game: the scene and the fixed order of one frame (docs/frame.md).
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/log.h"
#include "engine/scene/node.h"
#include "engine/scene/tween.h"

namespace engine {

class World {
 public:
  World();   // there is one at a time
  ~World();  // ends everything, with all hooks
  static World& Get();

  Ref<Node> Root() const { return scene_; }  // goes with a scene change
  Ref<Node> Kept() const { return kept_; }   // stays

  void Frame(double seconds);

  // What other libraries do in a frame; set by them.
  std::function<void()> input, layout, draw;

  // Keeps what has changed: after all hooks of a pause and of the end, which may still change something.
  std::function<void()> save;

  // Replaces all below Root() at the end of the frame by what `build` makes there.
  void ChangeScene(std::function<void()> build);

  void Pause(bool paused);  // the application went to the background, or came back
  void Focus(bool focus);
  void LowMemory();
  void Quit();

  Routines routines;
  Tweens tweens;

 private:
  friend class Node;
  friend class Component;
  using Hooked = std::vector<Ref<Component>>;  // in the order of creation
  void List(Component& component);
  template <class F>
  void ForEach(const Hooked& list, const char* hook, F call);
  void RunFirstFrames();
  void RemoveDestroyed();
  void TakeLeavingFromParents();

  Ref<Node> top_, scene_, kept_;
  Hooked starting_, frame_, animate_, late_, application_;
  std::vector<Ref<Object>> destroyed_;
  // Those that are being started and taken out just now: lists that keep their memory from frame to frame.
  Hooked firstFrames_;
  std::vector<Ref<Object>> leaving_;
  std::vector<Node*> parents_;
  bool sweep_ = false;  // the lists hold components that are gone
  std::function<void()> nextScene_;
};

std::string PlaceOf(const Component& component, std::string_view hook);  // "Door.OnFrame on Hotel/Door 2"

// Runs a hook of a component; what it throws is logged with its place and ends this call only.
template <class F>
void CallHook(const Component& component, std::string_view hook, F&& call) {
  try {
    call();
  } catch (...) {
    LogException(PlaceOf(component, hook));
  }
}

}  // namespace engine
