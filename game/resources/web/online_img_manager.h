// Pictures of the web, kept on the device for the run.
//
//   OnlineImgManager::Instance().LoadImage(url, [=](bool success, Picture picture) { ... });
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/graphics/picture.h"

namespace Vantrel {
using namespace engine;

// What somebody else has put on the web: no side may have more than 2048 pixels. Empty when it can't be shown.
Picture PictureOfOthers(const std::string& url, std::string_view bytes);

class OnlineImgManager {
 public:
  static OnlineImgManager& Instance();
  using Loaded = std::function<void(bool success, Picture picture)>;
  void LoadImage(const std::string& url, Loaded callback, bool forceUpdate = false);  // `forceUpdate`: downloads it anew
  void DownloadImage(const std::string& url, std::function<void(bool success)> callback);

 private:
  Picture LoadLocal(const std::string& url) const;
  std::unordered_map<std::string, std::string> onlineImgs_;  // files by address
};

}  // namespace Vantrel
