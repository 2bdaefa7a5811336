// Nothing uses these yet. What is out of view is never drawn; a node whose content also costs time while nobody sees it, such as clips,
// particles and skeletons, puts that into a child "RenderNode", which these switch off and on:
//
//   Fountain size=300,200 + CheckVisible
//     RenderNode ...
#pragma once

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

// At once.
class UIRenderVisible : public Component {
  DESCRIBED(UIRenderVisible, Component);
  FIELD(Ref<Node>, firstChild);  // empty: the child "RenderNode"

 public:
  void ForceActive();  // for some seconds, wherever it is
  void OnFirstFrame() override;
  void OnFrame(float seconds) override;

 private:
  float forced_ = 0;  // seconds left
};

// The name that rooms know it by.
class UIRenderVisible_Home : public UIRenderVisible {
  DESCRIBED(UIRenderVisible_Home, UIRenderVisible);
};

// Somewhat before it comes into view, and not again for a moment: for what moves along the edge.
class CheckVisible : public Component {
  DESCRIBED(CheckVisible, Component);
  FIELD(Ref<Node>, mRenderNode);  // empty: the child "RenderNode"

 public:
  void StopCheck() { checks_ = false; }  // it stays as it is
  void RestartCheck() { checks_ = true; }
  void OnFirstFrame() override;
  void OnFrame(float seconds) override;

 private:
  bool checks_ = true;
  float wait_ = 1;  // seconds until the next look
};

}  // namespace Vantrel
