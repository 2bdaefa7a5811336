// What has to be ready before the first scene after the loading: tables, texts, models. One line each, in this order.
#pragma once

#include <vector>

namespace Vantrel {

struct StartStep {
  const char* name;
  void (*run)();  // also a second time in one run of the game, when another profile has taken the place of the player's
};

extern const std::vector<StartStep> kFirstLoadSteps;  // until SceneFsm::ClientInited is set

void RunSteps(const std::vector<StartStep>& steps);  // one that fails is logged, and the next one runs

}  // namespace Vantrel
