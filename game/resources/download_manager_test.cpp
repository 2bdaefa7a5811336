#include "game/resources/download_manager.h"

#include <gtest/gtest.h>

#include "engine/base/cipher.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/main_loop.h"
#include "engine/net/http.h"
#include "engine/scene/world.h"
#include "game/resources/file_path_tools.h"

namespace Vantrel {
namespace {

// A server of which so many bytes come until the time is up.
class SlowServerTest : public testing::Test {
 protected:
  SlowServerTest() {
    Time() = Clock();
    FilePathTools::SetFolders(testing::TempDir() + "slow_server", "");
    FilePathTools::Downloads().Empty();
    http.fake = [this](const HttpRequest& request) -> HttpAnswer {
      if (request.method == HttpRequest::Method::Head) return {.status = 200, .headers = {{"Content-Length", Cat(file.size())}}};
      ++attempts;
      const auto from = static_cast<std::size_t>(std::atoi(request.headers.at(0).second.c_str() + 6));  // "bytes=7-10"
      const bool isLast = from + bytesEach >= file.size();
      return {.state = isLast ? HttpState::Finished : HttpState::TimedOut, .status = 206, .body = file.substr(from, bytesEach)};
    };
  }
  DownloadResult Fetch() {
    DownloadResult result = DownloadResult::Unknown;
    DownloadManager::Instance().DownloadInSeconds("folder", "slow.ab", Hex(Md5(file)),
                                                  [&](const DownloadInfo& info) { result = info.result; });
    for (int i = 0; i < 600 && result == DownloadResult::Unknown; ++i) {
      world.Frame(0.1);
      RunHandOver();
    }
    return result;
  }
  const std::string file = "twenty bytes of pack";
  std::size_t bytesEach = 3;
  int attempts = 0;
  LogCapture log;
  World world;
  Http http;
};

TEST_F(SlowServerTest, APackComesWhileItGetsOnHoweverLongItTakes) {
  EXPECT_EQ(Fetch(), DownloadResult::Success);
  EXPECT_EQ(attempts, 7);
  EXPECT_EQ(FilePathTools::Downloads().Read("slow.ab"), file);
}

TEST_F(SlowServerTest, OneThatSendsNothingIsGivenUpAfterFourAttempts) {
  bytesEach = 0;
  EXPECT_EQ(Fetch(), DownloadResult::ServerUnreachable);
  EXPECT_EQ(attempts, 4);
}

}  // namespace
}  // namespace Vantrel
