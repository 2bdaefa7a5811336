// Signs in with Apple, where the system offers it. Each login ends in one report of SDK::AppleLoginDispatcher.
#pragma once

#include <memory>
#include <optional>

#include "game/bridge/providers.h"
#include "game/plugins/sign_in_services.h"

namespace Vantrel {

class AppleSignInPlugin : public IUserLogin {
 public:
  void Initialize();
  const UserInfo* GetUserInfo() const override { return user_ ? &*user_ : nullptr; }
  void Login(const Permissions&) override;  // as whom the device knows already, else it asks
  bool CheckLoggedIn() const override { return user_.has_value(); }
  void Logout() override;
  // Apple knows no such things.
  void ReauthToken(const Permissions&) override { NotSupported(); }
  void RefreshUserInfo() override { NotSupported(); }
  void ChangePermission(const Permissions&) override { NotSupported(); }
  void LogAdEvent(AD_Type, AD_Event_Type) override { NotSupported(); }

 private:
  [[noreturn]] static void NotSupported();
  void Succeed(const AppleService::Credential& credential);
  void Fail(AppleService::Error code, const std::string& text);

  std::unique_ptr<AppleService> service_;
  std::optional<UserInfo> user_;
};

// Asks whether the player may be recognised in other apps, where the system wants that asked, and only once a file on the resource server
// says "1".
class iOSATTManager {
 public:
  static void Tracking(AppleService& service);
};

}  // namespace Vantrel
