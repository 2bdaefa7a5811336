// An effects file is either refused with an exception, or all of its effects can be drawn at any time.
#include "engine/animation/effect_definition.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size) {
  try {
    std::vector<engine::Particle> particles;
    for (const engine::EffectDefinition& effect : engine::ReadEffectDefinitions({reinterpret_cast<const char*>(bytes), size}))
      for (double time : {0.0, 0.4, 1e5}) {
        particles.clear();
        AppendParticles(effect, {.time = time, .end = {900, 600}}, particles);
        NodeScaleAt(effect, time);
      }
  } catch (const std::exception&) {
  }
  return 0;
}
