#include "game/config/changeable_config.h"

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/main_loop.h"
#include "engine/platform/app.h"
#include "engine/platform/preferences.h"

namespace Vantrel {

constexpr char kFile[] = "remote_config.json";
constexpr char kGroup[] = "group";
constexpr char kLastAnswer[] = "remote_config";

void ChangeableConfig::InitImmediately() {
  const std::string text = ThePreferences().Long(kLastAnswer);
  if (!text.empty() && !FromJson(remote_, text)) remote_.Clear();
}

void ChangeableConfig::FetchDataAsync(bool) {
  LogInfo("fetching the remote configuration");
  OnMainLoop([self = Ref(this)] {
    if (!self) return;
    const std::string text = Folder(DataFolder()).Read(kFile).value_or("{}");
    OrderedMap<std::string, std::string> values;
    if (JsonResult result = FromJson(values, text); !result) return LogError(Mistakes(kFile, text, result));
    self->remote_ = std::move(values);
    ThePreferences().SetLong(kLastAnswer, [text] { return text == "{}" ? "" : text; });
    self->m_hasNewRemoteData = true;
    self->m_groupId = self->GetGroups();
  });
}

std::string ChangeableConfig::Remote(const std::string& key) const {
  const std::string* value = remote_.Find(key);
  return value ? *value : "";
}

std::string ChangeableConfig::AddChangeableConfig(const std::string& key, const std::string& value) {
  if (key.empty() || value.empty()) return "";
  defaults[key] = value;
  return GetRemoteStringValue(key);
}

std::string ChangeableConfig::GetRemoteStringValue(const std::string& key) {
  if (key.empty()) return LogWarning("ChangeableConfig: key must not be null or empty"), "";
  if (std::string remote = Remote(key); !remote.empty()) return remote;
  const std::string* value = defaults.Find(key);
  return value ? *value : "";
}

std::string ChangeableConfig::GetGroups() const { return m_groupId.empty() ? Remote(kGroup) : m_groupId; }

void ChangeableConfig::SetGroupId(const std::string& groupId) {
  m_isTarget = !groupId.empty();
  if (m_isTarget) {
    m_groupId = groupId;
    ThePreferences().SetText(kGroup, groupId);
  } else {
    ThePreferences().Delete(kGroup);
  }
}

bool ChangeableConfig::IsTargetPlayer() const { return m_isTarget || !ThePreferences().Text(kGroup).empty(); }

}  // namespace Vantrel
