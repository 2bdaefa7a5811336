// Member functions of models that only the developers' commands call. Builds for players leave this file out.
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "game/config/rows/facility_rows.h"
#include "game/sdk/base/utils.h"
#include "game/sdk/storage/records/hotel.h"
#include "game/sdk/storage/storage_manager.h"
#include "game/social/mail_model.h"
#include "game/world/hotel_upgrade_model.h"

namespace Vantrel {

// ---- facilities

void HotelUpgradeModel::DEBUG_printCombineImage() const {
  for (const auto* images : {&combineImages_, &combineImagesUI_})
    for (const auto& [itemAndLevels, image] : *images) LogInfo(itemAndLevels.first, " ", itemAndLevels.second, ": ", image);
  LogInfo("total: ", combineImages_.size() + combineImagesUI_.size());
}
void HotelUpgradeModel::DEBUG_timeover() {
  constexpr std::int64_t kSecondsLeft = 10;
  for (HotelUpgradeItem* item : GetAllItems()) {
    if (!item->IsDelivering() || !item->Config()) continue;
    const auto duration = static_cast<std::int64_t>(item->Config()->DeliveryTime);
    item->record_->SetLasttime(Utils::TotalSeconds() + kSecondsLeft - duration);  // when the delivery began
  }
}
void HotelUpgradeModel::DEBUG_printUnlockTools() const {
  for (const HotelUpgradeItem* item : GetAllItems()) LogInfo("facility ", item->Id(), ", level ", item->Level());
}

// ---- mail

void MailModel::DebugRequestMailList() {
  cooldown_ = 0;
  RequestMailList();
}

}  // namespace Vantrel
