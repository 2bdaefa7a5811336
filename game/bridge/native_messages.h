// How plug-ins that are written in a phone's own language talk to the game: texts to one node of the scene, whose fields and messages
// are set apart by control letters. The plug-ins of this build are none of those; a port may bring some.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/bridge/providers.h"

namespace Vantrel {

namespace Constants {
inline constexpr char kMessageReceiverName[] = "__PLUGIN_RECEIVER__", kMessageReceiverMethod[] = "OnPluginMessage";
inline constexpr char kEngineSendMessageDelimiter = '\x02', kStructDelimiter = '\x01';

enum MessageType {
  kMessageTypeLoginOver = 1,
  kMessageTypeLogoutOver,
  kMessageTypeRefreshUserInfoOver,
  kMessageTypeChangePermissionOver,
  kMessageTypePayOver,
  kMessageTypeConsumeOver = 7,
  kMessageTypeGetUnfinishedOver,
  kMessageTypeGetProductListOver,
  kMessageTypeAdsLoaded,
  kMessageTypeAdsWatched,
  kMessageTypeAdsPlayFinished,
  kMessageTypeAdsAvailabilityChanged,
  kMessageTypeNetworkStatusChanged
};
enum AdsType {  // AD_Type without the medium rectangle
  kAdsTypeUnknown,
  kAdsTypeInterstitial,
  kAdsTypeRewardVideo,
  kAdsTypeCrossPromotion,
  kAdsTypeBanner,
  kAdsTypeOfferWall,
  kAdsTypeCount
};
enum ProductType { kProductTypeSubscript = 1, kProductTypeConsume, kProductTypeUnknown };
enum NetworkStatus { kNetworkStatusUnknown, kNetworkStatusNoNetwork, kNetworkStatusCellular, kNetworkStatusWifi };
enum UrgentLevel { kUrgentLevelCrash = 1, kUrgentLevelError, kUrgentLevelWarning, kUrgentLevelDefect };
enum SocialPrivacy { kSocialPrivacyEveryone = 1, kSocialPrivacyFriendOnly, kSocialPrivacyMeOnly };
}  // namespace Constants

namespace PluginStructs {

using Fields = std::vector<std::string>;

struct ProductInfo {
  std::string productId, description, title, localePrice;
  int productType = Constants::kProductTypeConsume, price = 0;

  static constexpr std::size_t kFields = 5;  // localePrice stays here
  Fields Encode() const;
  // Nothing: too few fields. All of them throw std::invalid_argument for a number that is none.
  static std::optional<ProductInfo> Decode(const Fields& fields, std::size_t startIndex);
  static std::vector<ProductInfo> DecodeMany(const Fields& fields, std::size_t startIndex);
};

struct PaymentInfo {
  DESCRIBED(PaymentInfo);
  FIELD(std::string, productId);
  FIELD(std::string, payload);
  FIELD(std::string, desc);
  FIELD(std::string, paymentId);
  FIELD(int, count);
  FIELD(int, productType);
  FIELD(std::string, purchaseReceipt);
  FIELD(std::string, purchaseSignature);
  FIELD(std::string, purchaseInfo);
};
struct DataStatPurchase : PaymentInfo {
  DESCRIBED(DataStatPurchase, PaymentInfo);
  FIELD(std::string, userId);
  FIELD(int, revenue);
};
struct DataStatLogin {
  DESCRIBED(DataStatLogin);
  FIELD(std::string, userId);
};

// ---- what comes from there
struct MessageBase {
  int msg = 0;  // Constants::MessageType
  std::string pluginId, context;  // the second as the game has sent it along
  std::optional<SDKError> error;
};
struct MSGPayment : MessageBase {
  PaymentInfo paymentInfo;
};
struct MSGPaymentArray : MessageBase {
  std::vector<PaymentInfo> paymentInfos;
};
struct MSGProductArray : MessageBase {
  std::vector<ProductInfo> productInfos;
};
struct MSGAdsLoaded : MessageBase {
  AdsUnitDefine adsUnit;
};
struct MSGAdsWatched : MSGAdsLoaded {};
struct MSGAdsPlayFinished : MSGAdsLoaded {};
struct MSGAdsAvailabilityChanged : MSGAdsLoaded {
  bool newAvailability = false;
};
struct MSGNetworkStatusChanged : MessageBase {
  int newStatus = Constants::kNetworkStatusUnknown;
};

// ---- what is asked there, and answered at once
struct PARAMLogin {
  std::vector<int> permissions;
  std::string context;
};
struct PARAMPay {
  std::string productId, desc, payload;
  int count = 0;
};
struct PARAMProductArray {
  std::vector<ProductInfo> infos;
};
struct RETPluginArray {
  std::vector<PluginDefine> allPlugins;
};
struct RETAdsUnitArray {
  std::vector<AdsUnitDefine> units;
};

}  // namespace PluginStructs

namespace Util {
std::vector<std::string> DecodeEngineMessage(std::string_view msg);  // into messages
std::vector<std::string> DecodeStructString(std::string_view str);  // into fields
std::string EncodeStructString(const std::vector<std::string>& fields);
UserInfo DecodeUserInfo(const std::vector<std::string>& fields, std::size_t startIndex);  // those that are there
int Float01MapToInteger(float value01, int a, int b);
}  // namespace Util

}  // namespace Vantrel
