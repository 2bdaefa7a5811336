// What the purchase manager reports of each step.
#pragma once

#include <string>

namespace Vantrel {

struct PurchaseStep {
  int step = 0;  // BiEventCommon::IapStep
  std::string product, payment, data, transaction;
};
void Report(const PurchaseStep& step);
void ReportFailure(const std::string& what);  // also to the log

}  // namespace Vantrel
