// The device as the server, the statistics and the support want to know it.
#pragma once

#include <cstdint>
#include <string>

namespace Vantrel {

namespace DeviceHelper {
std::string GetDeviceId();  // kept in the profile once it was asked for
std::string GetAppVersion();
std::int64_t GetTotalMemory();  // megabytes
std::string GetDeviceModel();
std::string GetDeviceType();
std::string GetLanguage();
std::string GetRegion();
std::string GetOSName();
int GetMainOSVersion();  // 12 of "Debian GNU/Linux 12.5"
int GetSecondaryOSVersion();
std::string GetCPU();
std::string GetResolution();  // "1920 x 1080"
std::string GetTimezone();    // "UNKNOWN" when nobody knows
std::string GetUserAgent();   // "Vantrel/Google/1.2.3"
std::uint64_t CurrentTimeMillis();

// The store's number and name in the server's messages.
inline int GetPlatform() { return 3; }
inline std::string GetPlatformString() { return "Google"; }

enum class NetworkStatus { Unknown, NoNetwork, Cellular, Wifi };
NetworkStatus GetNetworkStatus();

float GetScreenWHRate();    // width / height
bool IsWideScreenDevice();  // as tablets are: 3:2 and squarer
}  // namespace DeviceHelper

namespace SystemInformation {
inline std::string GetADID() { return ""; }  // the device's id for advertisers; a desktop has none
}  // namespace SystemInformation

// Brings the profile's facts of the device up to date. Raises NativeVersionChanged when the app was updated.
void UpdateStorageCommon();

}  // namespace Vantrel
