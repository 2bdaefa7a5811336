// The player's Facebook account: signing in, friends who play, requests and shared links. Which account belongs to the profile:
// game/server/account, which signs in through this.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/bridge/providers.h"
#include "game/framework/manager.h"

namespace Vantrel {

struct FacebookFriendInfoModel {
  std::string Id, Name, AvatarUrl;
  int AvatarHeight = 0, AvatarWidth = 0;
  bool Is_sihouette = false;  // has no picture of his own
};

class FacebookManager : public Manager<FacebookManager> {
 public:
  using Callback = std::function<void(const std::string& pluginId, const UserInfo* user, const SDKError& error)>;
  using Friends = std::function<void(const std::vector<FacebookFriendInfoModel>& friends)>;

  bool IsLoggedIn() const;
  const UserInfo* GetUserInfo();          // nullptr: nobody is logged in, and the player is asked
  const UserInfo* Login(Callback callback = nullptr);  // who is logged in already; nullptr: the callback will tell
  void ReauthFacebookToken(Callback callback = nullptr);
  void LogOut(Callback callback = nullptr);

  // Those who play. None when no account is bound, and whenever something fails. When Facebook wants the player to log in again, that
  // is asked for instead (ReauthFacebookAccessTokenComfirmEvent) and nobody is called.
  void GetFBFriendInGame(Friends friends);
  void GetFBFriendInvitable(Friends friends);
  bool SendRequest(const std::vector<std::string>& facebookIds);  // "Come play", to the first; always false: nobody waits for it
  bool AppRequest(const std::string& message);  // the player chooses to whom
  bool FeedShare(const std::string& link, const std::string& linkName, const std::string& linkCaption,
                 const std::string& linkDescription, const std::string& picture, const std::string& mediaSource);
  bool MessangerShare(const std::string& linkUrl, const std::string& imageUrl, const std::string& pageId, const std::string& title,
                      const std::string& subTitle, const std::string& buttonText);
};

}  // namespace Vantrel
