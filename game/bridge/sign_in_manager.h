// What signing in with Facebook and with Apple have in common: one who waits for the next result, whatever it is of.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/account/sign_in.h"
#include "game/bridge/dispatchers.h"
#include "game/framework/manager.h"

namespace Vantrel {

class SignInManager {
 public:
  using Callback = std::function<void(const std::string& pluginId, const UserInfo* user, const SDKError& error)>;

  bool IsLoggedIn() const { return Service() && Service()->CheckLoggedIn(); }
  const UserInfo* GetUserInfo();                       // nullptr: nobody is logged in, and the player is asked
  const UserInfo* Login(Callback callback = nullptr);  // who is logged in already; nullptr: the callback will tell
  void LogOut(Callback callback = nullptr);

 protected:
  ~SignInManager() = default;
  // The account layer signs in through this one from then on.
  void Connect(const std::unique_ptr<IUserLogin>& service, UserLoginDispatcher& results, SignIn& account);
  IUserLogin* Service() const { return service_ ? service_->get() : nullptr; }
  void Ask(Callback callback, const std::function<void(IUserLogin& service)>& ask);
  static IUserLogin::Permissions Permissions();

 private:
  void Tell(const std::string& pluginId, const UserLoginDispatcher::Who& user, const SDKError& error);
  const std::unique_ptr<IUserLogin>* service_ = nullptr;
  Callback callback_;
  Answers answers_;
};

class AppleLoginManager : public Manager<AppleLoginManager>, public SignInManager {
 public:
  bool IsCurrentPlatformSupported() const { return Service(); }
  bool CanShowAppleLogin() const;
  void InitImmediately() override;
};

extern template class Manager<AppleLoginManager>;

}  // namespace Vantrel
