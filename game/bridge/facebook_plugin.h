// Signs in with Facebook. Each operation ends in one report of SDK::loginDispatcher, and none throws.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/bridge/providers.h"
#include "game/plugins/sign_in_services.h"

namespace Vantrel {

class FacebookSDKPlugin : public IUserLogin {
 public:
  void Initialize();
  const UserInfo* GetUserInfo() const override { return user_ ? &*user_ : nullptr; }
  void Login(const Permissions& permissions) override;  // without asking the player, when an earlier login still holds
  void ReauthToken(const Permissions& permissions) override;
  bool CheckLoggedIn() const override { return service_ && ValidToken() && user_; }
  void RefreshUserInfo() override;  // name and address
  void ChangePermission(const Permissions& permissions) override;
  void Logout() override;
  void LogAdEvent(AD_Type adType, AD_Event_Type eventType) override;

 private:
  using Token = FacebookService::Token;
  std::optional<Token> ValidToken() const;
  void Ask(const Permissions& permissions, FacebookService::Answered answered);
  void TakeUser(const Token& token);
  void EndLogin(const FacebookService::Answer& answer);

  std::unique_ptr<FacebookService> service_;
  std::optional<UserInfo> user_;
  std::optional<float> timeScale_;  // of the game, which Facebook covers
};

}  // namespace Vantrel
