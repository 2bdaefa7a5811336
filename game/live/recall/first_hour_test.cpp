#include "game/live/recall/recall_model.h"
#include "tools/first_hour/test_event_weeks.h"

namespace Vantrel {

static const BeginsItself kRecall([] { RecallModel::Instance().Restart(); });

}  // namespace Vantrel
