#include "game/sdk/device/native_bridge.h"

#include <cstdio>

#include "build_settings.h"
#include "engine/base/main_loop.h"
#include "engine/platform/device.h"

namespace Vantrel::VantrelNativeBridge {

std::string GetVersionName() { return BuildSettings::kVersion; }

int GetVersionCode() {
  int major = 0, minor = 0, patch = 0;
  std::sscanf(BuildSettings::kVersion, "%d.%d.%d", &major, &minor, &patch);
  return major * 10000 + minor * 100 + patch;
}

std::string getDeviceType() { return "desktop"; }
std::string getDeviceId() { return engine::Device().id; }

bool IsFacebookInstalled() { return false; }
void OpenFacebookAndroid(const std::string& facebookUrl, const std::string&) { engine::OpenUrl(facebookUrl); }
void OpenTwitterAndroid(const std::string& name, const std::string&) { engine::OpenUrl("https://twitter.com/" + name); }
void OpenInstagramAndroid(const std::string& name, const std::string&) { engine::OpenUrl("https://www.instagram.com/" + name); }

bool isFaceBookAccessTokenActive() { return false; }
bool isFacebookDataAccessExpired() { return true; }
void ReauthorizeFacebookDataAccess(std::function<void(int)> callback) {
  if (callback) engine::OnMainLoop([=] { callback(isFacebookDataAccessExpired() ? 0 : 1); });
}
bool FBMessagerShare(const std::string&, const std::string&, const std::string&, const std::string&, const std::string&,
                     const std::string&) {
  return false;
}

void Copy(const std::string& text) { engine::SetClipboard(text); }
std::string Paste() { return engine::Clipboard(); }

}  // namespace Vantrel::VantrelNativeBridge
