#include "game/resources/web/custom_download_subsystem.h"

#include "engine/base/log.h"
#include "game/framework/game.h"

namespace Vantrel {

SUBSYSTEM(CustomDownloadSubsystem);

constexpr double kConnectSeconds = 5, kSeconds = 10;

void CustomDownloadSubsystem::Download(const std::string& fileUrl, Callback callback) {
  pendingDownloads_.push_back({fileUrl, std::move(callback)});
}

void CustomDownloadSubsystem::CancelAllDownloading() {
  pendingDownloads_.clear();
  currentDownloadCount_ = 0;
  ++round_;
}

void CustomDownloadSubsystem::Update(float) {
  if (pendingDownloads_.empty() || currentDownloadCount_ >= MaxDownloadCount) return;
  Entry next = std::move(pendingDownloads_.front());
  pendingDownloads_.pop_front();
  Start(std::move(next));
}

void CustomDownloadSubsystem::Start(Entry entry) {
  auto answer = [callback = std::move(entry.callback)](const HttpCall* response) {
    if (callback) Guarded("the end of a small download", [&] { callback(response != nullptr, response); });
  };
  if (entry.fileUrl.empty()) {
    LogError("a small download has no address");
    return answer(nullptr);
  }
  ++currentDownloadCount_;
  Http::Get().Send({
      .url = entry.fileUrl,
      .connectSeconds = kConnectSeconds,
      .seconds = kSeconds,
      .onDone =
          [answer, round = round_](const HttpCall& response) {
            if (Instance && Instance->round_ == round) --Instance->currentDownloadCount_;
            bool came = response.state == HttpState::Finished, fine = came && response.status / 100 == 2;
            if (!came) LogError("no answer from ", WithoutQuery(response.request.url));
            else if (!fine) LogError(WithoutQuery(response.request.url), " answers ", response.status);
            answer(fine ? &response : nullptr);
          },
  });
}

}  // namespace Vantrel
