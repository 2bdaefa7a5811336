// The steps that prepare tables, texts and models while the game loads.
#pragma once

#include <vector>

namespace Vantrel {

struct StartStep {
  const char* name;
  void (*run)();
};

extern const std::vector<StartStep> kFirstLoadSteps;  // for the launch, and after another profile was loaded

void RunSteps(const std::vector<StartStep>& steps);  // a failed step is logged, and the next one runs

}  // namespace Vantrel
