#include "game/bridge/deep_link_plugin.h"

#include "engine/base/log.h"
#include "engine/platform/preferences.h"
#include "game/bi/bi_manager.h"
#include "game/protocol/bi.pb.h"
#include "game/sdk/base/service_events.h"
#include "game/sdk/base/utils.h"

namespace Vantrel {

void DeepLinkPlugin::Init() {
  if (!makeAppLinks) return;
  links_ = makeAppLinks();
  links_->Listen(OnLinkActivated);
}

void DeepLinkPlugin::OnLinkActivated(const AppLink& link) {
  LogInfo("opened by the link ", link.Uri);
  if (link.RawQueryString.empty()) return;
  ThePreferences().SetText(kLastLink, link.RawQueryString);  // first, because whoever handles the event may delete it
  EventManager::Instance().Trigger<DeepLinkEvent>().Data(Utils::ParseQueryString(link.RawQueryString)).Trigger();
  BIManager::SendCommonGameEvent(Protocol::BiEventCommon::COMMON_GAME_EVENT_TYPE_DEEP_LINK, {link.Uri, link.RawQueryString});
}

}  // namespace Vantrel
