// The steps that prepare tables, texts and models while the game loads.
#pragma once

#include <vector>

namespace Vantrel {

struct StartStep {
  const char* name;
  void (*run)();
};

extern const std::vector<StartStep> kFirstLoadSteps;  // for the launch, and after another profile was loaded

void RunSteps(const std::vector<StartStep>& steps);  // in their order; if a step fails, logs the error and runs the next

}  // namespace Vantrel
