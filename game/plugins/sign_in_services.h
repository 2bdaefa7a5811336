// What the game needs of those who know the player: Facebook, and Sign in with Apple. Everything happens on the main loop, and nothing
// is answered inside the call that asks for it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Vantrel {

class FacebookService {
 public:
  using Texts = std::vector<std::string>;
  using Fields = std::vector<std::pair<std::string, std::string>>;
  struct Token {
    std::string text, userId;
    Texts permissions;  // that the player has granted
    std::int64_t expires = 0;  // ms since 1970
  };
  struct Answer {
    bool cancelled = false;  // by the player
    std::string error;
    std::string text;  // as it came: JSON
  };
  using Answered = std::function<void(const Answer& answer)>;

  // The one that this build has; the system's side of the game asks it, too. nullptr: none is there yet.
  static inline FacebookService* current = nullptr;
  FacebookService() { current = this; }
  FacebookService(const FacebookService&) = delete;
  virtual ~FacebookService() { current = nullptr; }  // tells nobody anything any more

  // onGameShown: its own screens cover the game, or leave it again.
  virtual void Initialize(std::function<void()> done, std::function<void(bool shown)> onGameShown) = 0;
  virtual bool IsInitialized() const = 0;
  virtual std::string AppId() const = 0;

  virtual std::optional<Token> CurrentToken() const = 0;  // kept between runs; it may have expired
  virtual void LogIn(const Texts& permissions, bool publishes, Answered answered) = 0;
  virtual void LogOut() = 0;
  virtual bool HasDataAccess() const = 0;  // the player has to agree again every three months
  virtual void RenewDataAccess(std::function<void(bool granted)> done) = 0;

  virtual void Get(const std::string& path, Answered answered) = 0;  // of its graph: "me/friends?fields=id,name"
  virtual void Post(const std::string& path, const Fields& form, Answered answered) = 0;
  virtual void ShowAppRequest(const std::string& message, Answered answered) = 0;
  virtual void ShareLink(const std::string& link, const std::string& title, const std::string& description,
                         const std::string& picture) = 0;

  virtual void ActivateApp() = 0;
  virtual void LogAppEvent(const std::string& name, double valueToSum, const Fields& parameters) = 0;
};

class AppleService {
 public:
  enum Error { kUnknown = 1000, kCanceled, kInvalidResponse, kNotHandled, kFailed };
  enum class CredentialState { Revoked, Authorized, NotFound, Transferred };
  struct AppleIdCredential {  // the player's name and address come with the first login only
    std::string fullName, email, identityToken, authorizationCode;
  };
  struct Credential {
    std::string user;
    std::optional<AppleIdCredential> appleId;  // none: a password that the device knew
  };
  using LoggedIn = std::function<void(const Credential& credential)>;
  using Failed = std::function<void(Error code, const std::string& text)>;
  virtual ~AppleService() = default;  // tells nobody anything any more

  virtual void QuickLogin(LoggedIn loggedIn, Failed failed) = 0;  // as whom the device knows already
  virtual void LoginWithAppleId(LoggedIn loggedIn, Failed failed) = 0;  // asks for name and address
  virtual void GetCredentialState(const std::string& user, std::function<void(CredentialState)> answer) = 0;

  virtual bool NeedsTrackingAuthorization() const = 0;
  virtual void RequestTrackingAuthorization() = 0;
};

// Set by the library of the platform that the build is for; nullptr: there is none.
inline std::unique_ptr<FacebookService> (*makeFacebookService)() = nullptr;
inline std::unique_ptr<AppleService> (*makeAppleService)() = nullptr;

}  // namespace Vantrel
