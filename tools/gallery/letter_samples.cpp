// Letters, the front desk, and windows that ask for a favour.
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "game/protocol/mail.pb.h"
#include "game/resources/network_file_io_manager.h"
#include "game/sdk/base/file_memory_cache.h"
#include "game/social/mail_model.h"
#include "game/social/mail_window.h"
#include "game/text/localization_manager.h"
#include "game/ui/windows/ui_manager.h"
#include "tools/gallery/sample.h"

using namespace Vantrel;

// One of content/live/mails.json, in the language of the pictures.
static Ref<MailController> Letter(const std::string& name, const std::vector<std::pair<int, int>>& rewards, const char* picture = "",
                                  const char* link = "") {
  PlayedUpTo(11012);
  static MailModel model;
  Protocol::SListMail list;
  Protocol::Mail& mail = *list.add_mails();
  mail.set_mail_id(name);
  mail.set_mail_type(Protocol::Mail::NORMAL);
  auto text = [](const std::string& key) { return LocalizationManager::Instance().GetLocalizedString("&key." + key); };
  mail.mutable_mail_info()->set_title(text("Mail_" + name + "_title"));
  mail.mutable_mail_info()->set_message(text("Mail_" + name + "_text"));
  mail.set_expire(static_cast<std::uint64_t>(Time().UtcMillis() + 36 * 3600'000));
  mail.set_img_url(picture);
  mail.set_link(link);
  for (const auto& [id, count] : rewards) {
    Protocol::Mail::Reward& reward = *mail.add_rewards();
    reward.set_reward_id(static_cast<unsigned>(id));
    reward.set_reward_value(static_cast<unsigned>(count));
  }
  model.OnResponseMailList(list);
  return UIManager::Instance().Open<MailController>(name);
}

static const Sample kLetter("HotelUI/Mail", [] { Letter("welcome", {{101, 20}, {302, 2}, {601, 2}, {602, 3}}); });
static const Sample kUniform("HotelUI/Mail gift", [] { Letter("gift", {{701, 1}, {302, 2}}); });
static const Sample kPlain("HotelUI/Mail plain", [] { Letter("invited", {}, "", "https://example.com"); });
static const Sample kPicture("HotelUI/Mail picture", [] {
  const std::string url = "news_guestbook.jpg";
  FileMemoryCacheManager::Instance().AddDataToMemoryCache(
      NetworkFileIOManager::Url2Key(url), std::make_shared<std::string>(Folder("content/live/pictures").Read(url).value()));
  Letter("news", {{101, 10}, {800, 1}}, url.c_str());
});
