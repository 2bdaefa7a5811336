// What the purchase manager reports of each step.
#pragma once

#include <string>

namespace Vantrel {

struct PurchaseStep {
  int step = 0;  // BiEventCommon::IapStep
  std::string product, payment, data, transaction;
};
void Report(const PurchaseStep& step);
void ReportFailure(const std::string& what);  // also to the log: players cancel and networks go, so it is no error of the game

}  // namespace Vantrel
