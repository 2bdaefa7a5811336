// How downloads go.
#pragma once

#include <memory>

#include "game/framework/events.h"

namespace Vantrel {

struct ResBundleInfo;

namespace EventEnum {
// clang-format off: one event a line
EVENT(DOWNLOAD_FINISH);  // a second after the last of a burst of files
EVENT(DOWNLOAD_ERROR);
EVENT(DYNAMIC_DOWNLOAD_REFRESH_EVENT, std::shared_ptr<ResBundleInfo>);  // how a hotel's download goes, each frame
// clang-format on
}  // namespace EventEnum

}  // namespace Vantrel
