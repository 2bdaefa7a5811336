#include "game/live/recall/recall_model.h"
#include "tools/first_hour/test_live_event.h"

namespace Vantrel {

static const LocalEvent kRecall([] { RecallModel::Instance().Restart(); });

}  // namespace Vantrel
