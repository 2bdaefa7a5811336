// Friends as Facebook shows them: their pictures, cut round.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/graphics/picture.h"
#include "engine/scene/component_class.h"
#include "game/framework/manager.h"

namespace Vantrel {

class FBPicMgr : public Manager<FBPicMgr> {
 public:
  using Loaded = std::function<void(const std::string& fbId, Picture picture)>;

  static std::string GetFacebookPicUrl(const std::string& fbId);  // "" for ""
  // Calls back at once when it was fetched before, and never when it can't be had.
  void GetFacebookPic(const std::string& fbId, Loaded callback);
  Picture Keep(const std::string& fbId, std::string_view bytes);  // of a PNG or JPEG file
  static void RemoveImageDownloadingCallBack(const std::string& fbId);  // nobody waits for it any more

 private:
  std::map<std::string, Picture> pictures_;  // by Facebook id
};

// UI/HotelUI/FriendHead: one friend's picture in its frame. Until it is there, somebody smiles.
class FriendHeadController : public Component {
  DESCRIBED(FriendHeadController, Component);

 public:
  void Show(const std::string& facebookId);
  void OnDestroy() override;

 private:
  std::string shown_;
};

}  // namespace Vantrel
