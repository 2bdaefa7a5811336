#include "game/plugins/standin/test_services.h"

#include <utility>

#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/main_loop.h"
#include "engine/base/text.h"
#include "engine/platform/app.h"
#include "game/sdk/base/utils.h"

namespace Vantrel {
using namespace engine;

void LogService(std::string_view service, std::string_view event) {
  if (DataFolder().empty()) return;
  Folder(DataFolder()).Append("services.log", Cat(Utils::GetTimeStampDateString(Time().UtcMillis()), "  ", service, ": ", event, "\n"));
}

static void At(double due, std::weak_ptr<bool> alive, std::function<void()> call) {
  OnMainLoop([=] {
    if (alive.expired()) return;
    if (Time().unscaledTime < due) At(due, alive, call);
    else call();
  });
}
void Later::After(double seconds, std::function<void()> call) const { At(Time().unscaledTime + seconds, alive_, std::move(call)); }

}  // namespace Vantrel
