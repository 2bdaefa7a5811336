// Packs that are fetched together. Each that has come counts as current at once, whatever becomes of the others.
//
//   PackDownloads packs(files);
//   while (!packs.Over()) co_await FrameEnd();
//   if (packs.Failed()) ...
#pragma once

#include <memory>
#include <vector>

#include "game/resources/download_manager.h"

namespace Vantrel {

class PackDownloads {
 public:
  explicit PackDownloads(const DownloadManager::FilesByName& files);  // MD5 by name; none at all are over at once
  bool Over() const { return state_->failed || !state_->left; }
  bool Failed() const { return state_->failed; }  // one of them; others may still be on their way
  float Progress() const;                         // 0 .. 1
  const std::vector<Download>& Files() const { return files_; }

 private:
  struct State {  // shared with the answers, which may come when nobody waits for them any more
    std::size_t left = 0;
    bool failed = false;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
  std::vector<Download> files_;
};

}  // namespace Vantrel
