// Small files by their address, such as the pictures of friends and letters.
//
//   NetworkFileIOManager::Instance().GetFileBytesWithUrl(url, [=](bool success, const auto& bytes, int) {
//     if (success) head->picture = PictureOfOthers(url, *bytes);  // online_img_manager.h
//   });
//
// Who asks for what is on its way waits for the same download. What has come stays in memory, and on the device for a week: then only
// the server's word travels that it is still the same.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/worker.h"
#include "game/framework/manager.h"

namespace engine {
class HttpCall;
}

namespace Vantrel {

class NetworkFileIOManager : public Manager<NetworkFileIOManager> {
 public:
  using Bytes = std::shared_ptr<const std::string>;
  // Without success the bytes are what came of it; status 0: from memory, or there was no answer.
  using Response = std::function<void(bool success, const Bytes& bytes, int statusCode)>;

  Bytes GetFileBytesWithUrl(const std::string& url,
                            Response onResponse = nullptr);  // at once when they are in memory, else nullptr
  void RemoveGetFileBytesResponse(const std::string& url);  // nobody waits for it any more; it comes all the same
  static std::string Url2Key(const std::string& url);  // a digest of all of it

  void InitImmediately() override;

 private:
  void Download(const std::string& url, const std::string& key);
  void OnEnd(const engine::HttpCall& call, const std::string& key);
  std::map<std::string, std::vector<Response>> downloadingActions_;  // who waits, by key
  engine::Worker disk_;
};

}  // namespace Vantrel
