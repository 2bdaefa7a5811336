// What only the system around the app knows or can do. These answers are a desktop's; a port gives its own in native_bridge.cpp.
#pragma once

#include <functional>
#include <string>

namespace Vantrel::VantrelNativeBridge {

std::string GetVersionName();  // "1.2.3"
int GetVersionCode();          // 10203
std::string getDeviceType();   // "desktop"
std::string getDeviceId();

// Other apps. Where one isn't installed, its page opens in the browser.
bool IsFacebookInstalled();
void OpenFacebookAndroid(const std::string& facebookUrl, const std::string& pageId);
void OpenTwitterAndroid(const std::string& name, const std::string& pageId);
void OpenInstagramAndroid(const std::string& name, const std::string& pageId);

// Whether Facebook lets the game read what the player has shared. Without its app nothing is shared.
bool isFaceBookAccessTokenActive();
bool isFacebookDataAccessExpired();
void ReauthorizeFacebookDataAccess(std::function<void(int granted)> callback);  // 1 or 0, in a later frame
bool FBMessagerShare(const std::string& link, const std::string& image, const std::string& pageId, const std::string& title,
                     const std::string& subtitle, const std::string& button);  // false: it wasn't shared

// The system's own way to pass something on. A desktop has none.
bool ShareText(const std::string& title, const std::string& text);  // false: it was only copied
void ShareFile(const std::string& path, const std::string& title,
               const std::string& text);  // a desktop shows it, to be passed on there

void Copy(const std::string& text);
std::string Paste();

}  // namespace Vantrel::VantrelNativeBridge
