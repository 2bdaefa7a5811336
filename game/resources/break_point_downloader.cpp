#include "game/resources/break_point_downloader.h"

#include <cerrno>
#include <cstring>

#include "engine/base/log.h"
#include "game/bi/bi_manager.h"
#include "game/protocol/bi.pb.h"
#include "game/resources/file_path_tools.h"
#include "game/sdk/base/utils.h"

namespace Vantrel {

using Bi = Protocol::BiEventCommon;

constexpr std::size_t kFragmentSize = 10240;
constexpr double kConnectSeconds = 5, kSeconds = 20;

void BreakPointDownloader::StartDownload() {
  const DownloadInfo& info = *m_DownloadInfo;
  BIManager::SendCommonGameEvent(Bi::COMMON_GAME_EVENT_TYPE_DOWNLOAD_FILE_START, {info.fileName, Downloaded()});
  auto self = shared_from_this();
  m_HttpRequest = Http::Get().Send({
      .url = info.url,
      .headers = {{"Range", Cat("bytes=", info.downloadedSize, "-", info.downloadSize)}},
      .connectSeconds = kConnectSeconds,
      .seconds = kSeconds,
      .fragmentSize = kFragmentSize,
      .onFragment = [self](const HttpCall& answer, std::string_view bytes) { self->ReadHttpStream(answer, bytes); },
      .onDone = [self](const HttpCall& answer) { self->OnDone(answer); },
  });
}

void BreakPointDownloader::CancelDownload(bool retry) {
  if (m_HttpRequest) m_HttpRequest->Abort();
  if (!retry) m_DownloadInfo->result = DownloadResult::ForceAbort;
  else if (manager_) manager_->RetryDownload(m_DownloadInfo);
}

void BreakPointDownloader::Fail(DownloadResult result, const std::string& downloaded, const std::string& why) {
  ended_ = true;
  if (m_DownloadInfo->result != DownloadResult::ForceAbort) m_DownloadInfo->result = result;
  BIManager::SendCommonGameEvent(Bi::COMMON_GAME_EVENT_TYPE_DOWNLOAD_FILE_FAILURE, {m_DownloadInfo->fileName, downloaded, why});
  CancelDownload(true);
}

void BreakPointDownloader::FailWriting() {
  int error = errno;
  const char* stage = Utils::IsDiskFull(error) ? "DiskFullException" : "IOException";
  LogError("An error occured while downloading ", m_DownloadInfo->tempPath, " due to ", std::strerror(error), ".Cancelling!");
  EventManager::Instance()
      .Trigger<DownloadFileEvent>()
      .Data(m_DownloadInfo->fileName, stage, m_DownloadInfo->downloadedSize)
      .Trigger();
  Fail(DownloadResult::Failed, Downloaded(), stage);
}

void BreakPointDownloader::ReadHttpStream(const HttpCall& answer, std::string_view bytes) {
  if (ended_ || answer.status / 100 != 2) return;
  DownloadInfo& info = *m_DownloadInfo;
  if (!FilePathTools::Downloads().Append(info.fileName + ".temp", bytes)) return FailWriting();
  info.downloadedSize += static_cast<int>(bytes.size());
  if (info.downloadSize > 0) info.currProgress = static_cast<float>(info.downloadedSize) / static_cast<float>(info.downloadSize);
  if (manager_) manager_->OnProgressChange(m_DownloadInfo);
}

void BreakPointDownloader::OnDone(const HttpCall& answer) {
  if (ended_) return;
  // What has come stays in the partial file, and the next attempt asks for the rest.
  if (answer.state != HttpState::Finished) return Fail(DownloadResult::ServerUnreachable, "0", "rep=null");
  if (answer.status / 100 == 2) return CheckAndMove();
  LogError("Unexpected response from server: ", m_DownloadInfo->url, ", StatusCode = ", answer.status);
  if (answer.status == 416) FilePathTools::Downloads().Delete(m_DownloadInfo->fileName + ".temp");  // it was longer than the file
  Fail(DownloadResult::Failed, Downloaded(), std::to_string(answer.status));
}

void BreakPointDownloader::CheckAndMove() {
  DownloadInfo& info = *m_DownloadInfo;
  Folder folder = FilePathTools::Downloads();
  const std::string temp = info.fileName + ".temp";
  ended_ = true;
  info.currProgress = 1;
  if (AssetUtils::BuildFileMd5(info.tempPath).value_or("") != Trim(info.fileMd5)) {
    folder.Delete(temp);
    info.result = DownloadResult::Md5Error;
    info.currProgress = 0;
    CancelDownload(true);
  } else if (!folder.Flush(temp) || !folder.Move(temp, info.fileName)) {
    return FailWriting();
  } else {
    info.result = DownloadResult::Success;
    if (manager_) manager_->FinishDownloadTask(m_DownloadInfo);
  }
  EventManager::Instance().Trigger<DownloadFileEvent>().Data(info.fileName, "finish", info.downloadedSize).Trigger();
  BIManager::SendCommonGameEvent(Bi::COMMON_GAME_EVENT_TYPE_DOWNLOAD_FILE_SUCCESS, {info.fileName, Downloaded()});
}

}  // namespace Vantrel
