#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/config/item_text.h"
#include "game/player/hotel_item_model.h"
#include "game/protocol/mail.pb.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/social/mail_window.h"
#include "game/social/mailbox_rows.h"
#include "game/ui/windows/ui_manager.h"
#include "game/world/hotel_utils.h"

namespace Vantrel {

void LetterRow::OnBindData(const std::string& mailId) {
  MailModel& model = MailModel::Instance();
  const MailModel::SystemMail mail = model.Find(mailId);
  if (!mail) return;
  const bool isNew = !model.GetIsReadStateById(mailId), hasRewards = !mail->rewards().empty();
  GetItem<Label>("Title")->SetText(MailModel::GetSystemMailTitle(*mail));
  GetItem("New")->SetActive(isNew);
  GetItem<Image>("Button")->picture = HotelUtils::GetCommonSprite(isNew ? "btn_leaf_m" : "btn_sky_m");
  GetItem("Mail")->SetActive(!hasRewards);
  GetItem("Diamond")->SetActive(hasRewards);
  GetItem("Amount")->SetActive(hasRewards);
  if (hasRewards) {
    const auto item = static_cast<int>(mail->rewards(0).reward_id());
    GetItem<Image>("Diamond")->picture = HotelItemModel::Instance().GetItemSprite(item);
    GetItem<Label>("Amount/Number")->SetText(GetItemText(item, static_cast<int>(mail->rewards(0).reward_value())));
  }
  BindButton("Button", [mailId] {
    AudioManager::PlaySound("sfx_ui_Common_ClickButton");
    MailModel::Instance().SetIsReadStateById(mailId, true);
    MailModel::Instance().CheckIsHaveNoReadSystemMails();
    UIManager::Instance().Open<MailController>(mailId);
  });
}

}  // namespace Vantrel
