// Fetches packs and the files of live events into the download folder.
//
//   DownloadManager::Instance().DownloadInSeconds("ui/hotelui.ab", md5, [](const DownloadInfo& file) { ... });
//
// What was cut off goes on where it stopped, also in the next run; each file is checked before it takes its place, and tried up
// to four times, with a growing pause between. Every caller is answered once, in a later frame.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/worker.h"
#include "game/framework/manager.h"
#include "game/sdk/base/sdk_events.h"

namespace engine {
class HttpCall;
}

namespace Vantrel {

class BreakPointDownloader;

enum class DownloadResult : int { Unknown = -1, Success, Failed, TimeOut, ServerUnreachable, Md5Error, ForceAbort };
enum class ActivityResType : int { Non = -1, Activity, Bundle };  // the folder of a live event's file on the server

struct DownloadInfo {
  using Complete = std::function<void(const DownloadInfo&)>;
  using Progress = std::function<void(int downloaded, int total)>;

  std::string fileName;  // below the download folder
  std::string fileMd5, url;
  std::string savePath, tempPath;  // "" when the name leads out of the folder
  int timeout = 20;
  int downloadSize = 0, downloadedSize = 0;
  Complete onComplete;
  Progress onProgressChange;
  int retry = 3;           // attempts after this one
  double notBefore = 0;    // when the next one may start, in real seconds of the run
  float currProgress = 0;  // 0 .. 1
  bool isFinished = false;
  DownloadResult result = DownloadResult::Unknown;  // of the last attempt
};
using Download = std::shared_ptr<DownloadInfo>;

// Told on the main loop: "finish" when the last byte of a file has come, right or wrong; "DiskFullException" and "IOException"
// when it can't be written.
struct DownloadFileEvent : Subject<DownloadFileEvent> {
  std::string name, stage;
  int bytesDownloaded = 0;
  DownloadFileEvent& Data(std::string file, std::string at, int bytes) {
    name = std::move(file);
    stage = std::move(at);
    bytesDownloaded = bytes;
    return *this;
  }
};

class DownloadManager : public Manager<DownloadManager> {
 public:
  // A pack of the remote version file.
  Download DownloadInSeconds(const std::string& fileName, const std::string& md5, DownloadInfo::Complete onComplete);
  // A file of a live event, named part_part_tag_md5.ab.
  Download DownloadInSeconds(const std::string& directoryName, const std::string& fileNameWithMd5, ActivityResType resType,
                             DownloadInfo::Complete onComplete);
  // Any file in a folder of the server.
  Download DownloadInSeconds(const std::string& directoryName, const std::string& fileName, const std::string& md5,
                             DownloadInfo::Complete onComplete, DownloadInfo::Progress onProgressChange = nullptr);

  int maxDownloads = 4;  // at once
  void SetMaxDownloadsCount(int count) { maxDownloads = count; }
  void AbortDownloadTask(const std::string& fileName);
  void AbortAllDownloadTask();
  double SilentSeconds() const;  // that no server has said anything while something is being fetched; 0 when nothing is
  void ClearLeftOvers();         // partial files that nobody will go on with

  // Copies packs, given with their MD5, from folder to folder: each checked, and whole or not at all. `onError` hears of each
  // that fails, with the system's error number; `onComplete` comes once, after the last, whatever has failed.
  using FilesByName = OrderedMap<std::string, std::string>;
  using CopyError = std::function<void(const std::string& name, int error)>;
  void CopyBundleToDownloadFolder(const std::string& source, const std::string& destination, const FilesByName& packs,
                                  std::function<void()> onComplete, CopyError onError, bool clearDir);

  static FilesByName FilterUpdateFiles(const FilesByName& files);  // those that are missing or differ on the device

  // The end of an attempt, told by the downloader. Nothing happens for a file that isn't being downloaded any more.
  void RetryDownload(const Download& info);
  void FinishDownloadTask(const Download& info);
  void OnProgressChange(const Download& info);
  const char* TellWritingFailed(const Download& info);  // errno tells why; gives a full disk its last space back

  void OnCreate() override;
  void OnFrame(float) override;

 private:
  struct DownloadingTask {
    Download info;
    std::vector<Download> joined;  // asked for the same file meanwhile
    Ref<HttpCall> headRequest;
    std::shared_ptr<BreakPointDownloader> downloader;
  };
  Download Enqueue(const std::string& fileName, const std::string& md5, const std::string& url, DownloadInfo::Complete onComplete);
  void StartTask(const Download& info);
  void OnHead(const Download& info, const HttpCall& head);
  DownloadingTask* Find(const Download& info);
  void Abort(DownloadingTask& task);
  Routine<> SubCopy(std::string source, std::string destination, FilesByName packs, std::function<void()> onComplete,
                    CopyError onError);
  void OnFileEvent(const DownloadFileEvent& event);

  std::vector<Download> pendingDownloads_;  // the first is next
  std::map<std::string, DownloadingTask> tasks_;
  double heard_ = 0;  // when a server last said something, or the first file was asked for
  Worker copier_;
};

void ShowStorageFull();  // a notice for the player

}  // namespace Vantrel
