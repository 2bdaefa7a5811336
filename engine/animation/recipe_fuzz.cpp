// An effects file may hold anything: it is refused, or every effect can be shown at any moment.
#include "engine/animation/recipe.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t size) {
  try {
    std::vector<engine::Particle> particles;
    for (const engine::Recipe& recipe : engine::ReadRecipes({reinterpret_cast<const char*>(bytes), size}))
      for (double time : {0.0, 0.4, 1e5}) {
        particles.clear();
        Show(recipe, {.time = time, .end = {900, 600}}, particles);
        PopOf(recipe, time);
      }
  } catch (const std::exception&) {
  }
  return 0;
}
