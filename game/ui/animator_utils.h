// Small help with animators.
#pragma once

#include <functional>
#include <string_view>

#include "engine/animation/animator.h"

namespace Vantrel {
using namespace engine;

// Lets code hear the moment "change" of clips on a node that it isn't a component of.
class AnimatorCallbackHelper : public Component {
  DESCRIBED(AnimatorCallbackHelper, Component);
  METHOD(change);

 public:
  std::function<void()> changeCallback;
  void change() {
    if (changeCallback) changeCallback();
  }
};

namespace AnimatorUtils {
const AnimationClip* GetClipInfo(const Ref<Animator>& animator, std::string_view clipName);  // nullptr: it has none of that name
}

}  // namespace Vantrel
