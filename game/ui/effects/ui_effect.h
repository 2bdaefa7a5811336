// For layouts: effects that lie over their whole window, and trails that are forgotten when a clip moves their node.
#pragma once

#include "engine/animation/effect.h"
#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

// Its node and all below are drawn over the canvas that they belong to, whatever comes after them there, and under the next one.
class UIEffect : public Component {
  DESCRIBED(UIEffect, Component);
  FIELD(int, layerOffset, 1);  // which of several is higher

 public:
  void Surround(Painter& painter) override;
};

class TrailClear : public Component {
  DESCRIBED(TrailClear, Component);
  METHOD(TrailRenderersClear);

 public:
  void TrailRenderersClear(std::string_view trailRendererName);  // of that node below it, or "ALL"
};

// Starts or stops an effect, and those below its node with it. A missing one is left alone.
namespace ParticleSystemUtils {
void Play(const Ref<Effect>& ps, bool withChildren = true);
void Stop(const Ref<Effect>& ps, bool withChildren = true);
}  // namespace ParticleSystemUtils

}  // namespace Vantrel
