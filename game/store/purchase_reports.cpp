#include "game/store/purchase_reports.h"

#include "engine/base/log.h"
#include "game/bi/bi_manager.h"
#include "game/protocol/bi.pb.h"

namespace Vantrel {

void Report(const PurchaseStep& step) {
  Protocol::BiEventCommon::IapDetail detail;
  detail.set_iap_step(static_cast<Protocol::BiEventCommon::IapStep>(step.step));
  detail.set_product_id(step.product);
  detail.set_payment_id(step.payment);
  detail.set_data(step.data);
  detail.set_transaction_id(step.transaction);
  BIManager::SendCommonEvent(detail);
}

void ReportFailure(const std::string& what) {
  LogWarning(what);
  Report({.step = Protocol::BiEventCommon::IAP_STEP_FAILURE, .data = what});
}

}  // namespace Vantrel
