// One attempt at a file: asks for what is still missing of it, appends it to the partial file, and puts that in its place once
// it is whole and right. How it ends is told to the DownloadManager.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/net/http.h"
#include "game/resources/download_manager.h"

namespace Vantrel {

class BreakPointDownloader : public std::enable_shared_from_this<BreakPointDownloader> {
 public:
  BreakPointDownloader(DownloadManager* manager, Download info) : manager_(manager), info_(std::move(info)) {}
  void StartDownload();
  void CancelDownload(bool retry);  // no retry: the manager has given it up

 private:
  void ReadHttpStream(const HttpCall& answer, std::string_view bytes);
  void OnDone(const HttpCall& answer);
  void CheckAndMove();
  void Fail(DownloadResult result, const std::string& downloaded, const std::string& why);
  void FailWriting();  // errno tells why
  void StartAnew();    // from the first byte
  std::string Downloaded() const { return std::to_string(info_->downloadedSize); }

  Weak<DownloadManager> manager_;  // the last answers come when the game ends
  Download info_;
  Ref<HttpCall> request_;
  bool resumes_ = false;  // and nothing has come yet
  bool ended_ = false;
};

}  // namespace Vantrel
