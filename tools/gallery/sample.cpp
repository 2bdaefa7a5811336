#include "tools/gallery/sample.h"

static std::vector<Sample>& All() {
  static std::vector<Sample> samples;
  return samples;
}

Sample::Sample(std::string newName, std::function<void()> newShow) : name(std::move(newName)), show(std::move(newShow)) {
  All().push_back(*this);
}

const std::vector<Sample>& Samples() { return All(); }
