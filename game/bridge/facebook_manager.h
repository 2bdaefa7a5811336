// The player's Facebook account: signing in, friends who play, requests and shared links. Which account belongs to the profile is
// AccountManager's matter (game/account), which signs in through this.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/bridge/sign_in_manager.h"
#include "game/plugins/sign_in_services.h"

namespace Vantrel {

struct FacebookFriendInfoModel {
  std::string Id, Name, AvatarUrl;
  int AvatarHeight = 0, AvatarWidth = 0;
  bool Is_sihouette = false;  // has no picture of his own
};

class FacebookManager : public Manager<FacebookManager>, public SignInManager {
 public:
  using Friends = std::function<void(const std::vector<FacebookFriendInfoModel>& friends)>;

  void ReauthFacebookToken(Callback callback = nullptr);

  // Those who play. None when no account is bound, and whenever something fails. When Facebook wants the player to log in again, that
  // is asked for instead (ReauthFacebookAccessTokenComfirmEvent) and nobody is called.
  void GetFBFriendInGame(Friends friends) { AskFriends("me/friends", std::move(friends)); }
  void GetFBFriendInvitable(Friends friends) { AskFriends("/me/invitable_friends", std::move(friends)); }
  void RequestFBData(std::function<void(int)> action);  // 100: friends can be asked for, 1: again since now, else they can't

  // None of these waits for Facebook.
  bool SendRequest(const std::vector<std::string>& facebookIds);  // "Come play", to the first; always false
  bool AppRequest(const std::string& message);  // the player chooses to whom; always true, as the next one
  bool FeedShare(const std::string& link, const std::string& linkName, const std::string& linkCaption,
                 const std::string& linkDescription, const std::string& picture, const std::string& mediaSource);
  bool MessangerShare(const std::string& linkUrl, const std::string& imageUrl, const std::string& pageId, const std::string& title,
                      const std::string& subTitle, const std::string& buttonText);

  // Reports what a request was refused for, and asks the player to log in again when that would help.
  void CheckGraphAPIError(const FacebookService::Answer& result) const;
  bool ReauthFacebookAccessTokenCareCode = true;  // only when his password has changed

  void InitImmediately() override;

 private:
  void AskFriends(const std::string& path, Friends friends);
  void ReadFriends(const std::string& path, const Friends& friends) const;
};

extern template class Manager<FacebookManager>;

}  // namespace Vantrel
