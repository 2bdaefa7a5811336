#include "tools/gallery/sample.h"

#include <cmath>

#include "engine/scene/world.h"

static std::vector<Sample>& All() {
  static std::vector<Sample> samples;
  return samples;
}

Sample::Sample(std::string newName, std::function<void()> newShow) : name(std::move(newName)), show(std::move(newShow)) {
  All().push_back(*this);
}

const std::vector<Sample>& Samples() { return All(); }

void RunFrames(double seconds) {
  constexpr double kFrameSeconds = 0.02;
  const long frameCount = std::lround(seconds / kFrameSeconds);
  for (long frame = 0; frame < frameCount; ++frame) engine::World::Get().Frame(kFrameSeconds);
}
