#include "game/app/start_steps.h"

#include "engine/base/log.h"
#include "game/config/hotel_config_manager.h"
#include "game/sdk/audio/hotel_audio_model.h"
#include "game/session/client_mgr.h"
#include "game/text/locale_config_manager.h"

namespace Vantrel {

const std::vector<StartStep> kFirstLoadSteps = {
    {"texts", [] { LocaleConfigManager::Instance().InitConfigs(); }},
    {"game tables", [] { Config::HotelConfigManager::Instance().InitGameConfigs(); }},
    {"world tables", [] { Config::HotelConfigManager::Instance().InitWorldConfigs(); }},
    {"session", [] { ClientMgr::Instance().Init(); }},
    {"sounds of the decoration", [] { HotelAudioModel::Instance().Init(); }},
};

const std::vector<StartStep> kEachLoadSteps = {};

void RunSteps(const std::vector<StartStep>& steps) {
  for (const StartStep& step : steps) engine::Guarded(step.name, step.run);
}

}  // namespace Vantrel
