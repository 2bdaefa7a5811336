#include "game/social/mail_model.h"

#include "engine/base/json.h"
#include "engine/platform/preferences.h"

namespace Vantrel {

FEATURE(MailModel);

constexpr char kReadStates[] = "MAIL_READ_STATE";

OrderedMap<std::string, bool>& MailModel::States() {
  if (!std::exchange(areRead_, true))
    if (std::string kept = ThePreferences().Text(kReadStates); !kept.empty()) FromJson(states_, kept);
  return states_;
}
bool MailModel::GetIsReadStateById(const std::string& id) {
  const bool* state = States().Find(id);
  return state && *state;
}
void MailModel::SetIsReadStateById(const std::string& id, bool isRead) {
  States()[id] = isRead;
  ThePreferences().SetText(kReadStates, ToJson(states_));
}

}  // namespace Vantrel
