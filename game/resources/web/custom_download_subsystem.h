// Small files by their address, whole and into memory: one request a frame, four at a time.
#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/net/http.h"
#include "game/framework/subsystem.h"

namespace Vantrel {
using namespace engine;

class CustomDownloadSubsystem : public GlobalSystem<CustomDownloadSubsystem>, public IUpdatable {
 public:
  static constexpr int MaxDownloadCount = 4;
  using Callback = std::function<void(bool success, const HttpCall* response)>;  // nullptr unless it was a success

  void Download(const std::string& fileUrl, Callback callback);
  void CancelAllDownloading();  // what waits; what was asked already still comes
  int CurrentDownloadCount() const { return currentDownloadCount_; }
  void Update(float) override;

 private:
  struct Entry {
    std::string fileUrl;
    Callback callback;
  };
  void Start(Entry entry);
  std::deque<Entry> pendingDownloads_;
  int currentDownloadCount_ = 0;
  int round_ = 0;  // of the last CancelAllDownloading: answers of older ones count no more
};

}  // namespace Vantrel
