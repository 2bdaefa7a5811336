#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/base/log.h"
#include "engine/base/main_loop.h"
#include "engine/graphics/image_file.h"
#include "engine/net/http.h"
#include "engine/scene/world.h"
#include "game/resources/file_path_tools.h"
#include "game/resources/web/custom_download_subsystem.h"
#include "game/resources/web/network_file_io_manager.h"
#include "game/resources/web/online_img_manager.h"
#include "game/resources/web/texture_2d_factory.h"
#include "game/sdk/base/file_memory_cache.h"

namespace Vantrel {
namespace {

using testing::ElementsAre;

class SmallDownloads : public testing::Test {
 protected:
  SmallDownloads() {
    FilePathTools::SetFolders(testing::TempDir() + "small", "");
    FilePathTools::Downloads().Empty();
    queue.ToGlobal();
    textures.ToGlobal();
    http.fake = [this](const HttpRequest& request) {
      asked.push_back(request.url);
      auto answer = answers.find(request.url);
      return answer == answers.end() ? HttpAnswer{.status = 404} : HttpAnswer{.status = 200, .body = answer->second};
    };
  }
  LogCapture log;
  Http http;
  CustomDownloadSubsystem queue;
  Texture2DFactory textures;
  std::map<std::string, std::string> answers;
  std::vector<std::string> asked;
};

TEST_F(SmallDownloads, StartOneAFrameAndFourAtATimeAndEveryEndFreesItsPlace) {
  int good = 0, bad = 0;
  auto told = [&](bool success, const HttpCall* response) {
    ++(success ? good : bad);
    EXPECT_EQ(success, response != nullptr);
    throw std::runtime_error("a listener's own fault");
  };
  answers["http://a/1"] = "1";
  queue.Download("", told);
  for (int i = 0; i < 9; ++i) queue.Download(Cat("http://a/", i), told);
  for (int i = 0; i < 8; ++i) queue.Update(0);
  EXPECT_EQ(asked.size(), 4u);
  EXPECT_EQ(queue.CurrentDownloadCount(), 4);
  for (int i = 0; i < 10; ++i) RunHandOver(), queue.Update(0);
  EXPECT_EQ(good, 1);
  EXPECT_EQ(bad, 9);
  EXPECT_EQ(queue.CurrentDownloadCount(), 0);

  queue.Download("http://a/1", told);
  queue.Update(0);
  queue.CancelAllDownloading();
  RunHandOver();
  EXPECT_EQ(queue.CurrentDownloadCount(), 0) << "one that was given up doesn't count down again";
}

static std::string Png(int width, int height) {
  return WritePng({width, height, std::vector<std::uint8_t>(static_cast<std::size_t>(width * height * 4), 255)});
}

TEST_F(SmallDownloads, PicturesOfTheWebComeOnceAndStayInTheirFolder) {
  const std::string url = "http://a/pics/cat.png", other = "http://b/pics/cat.png", evil = "http://a/..", large = "http://a/large";
  answers[url] = answers[evil] = Png(3, 2);
  answers[other] = Png(4, 4);
  answers[large] = Png(2049, 1);
  answers["http://a/text.png"] = "no picture";
  std::vector<std::string> got;
  auto load = [&](const std::string& address, bool force = false) {
    OnlineImgManager::Instance().LoadImage(
        address,
        [&](bool success, Picture picture) {
          got.push_back(success
                            ? Cat(std::lround(picture->size.x / kUnitsPerPixel), "x", std::lround(picture->size.y / kUnitsPerPixel))
                            : "none");
        },
        force);
    for (int i = 0; i < 3; ++i) queue.Update(0), RunHandOver();
  };
  load(url), load(other), load(url), load(url, true), load(evil), load(large), load("http://a/text.png"), load("http://a/gone.png");
  EXPECT_THAT(got, ElementsAre("3x2", "4x4", "3x2", "3x2", "3x2", "none", "none", "none"));
  EXPECT_THAT(asked, ElementsAre(url, other, url, evil, large, "http://a/text.png", "http://a/gone.png"));
}

class FilesFromTheWeb : public SmallDownloads {
 protected:
  FilesFromTheWeb() { FileMemoryCacheManager::Instance().ClearMemoryCache(); }
  NetworkFileIOManager::Response Heard(const char* who) {
    return [=, this](bool success, const auto& bytes, int status) {
      heard.push_back(Cat(who, success ? ": " : " no: ", *bytes, " ", status));
    };
  }
  void Wait() {
    while (g_workElsewhere > 0) std::this_thread::yield();
    RunHandOver();
  }
  World world;
  NetworkFileIOManager& files = NetworkFileIOManager::Instance();
  std::vector<std::string> heard;
};

TEST_F(FilesFromTheWeb, AllWhoAskWaitForOneDownload) {
  answers["http://a/1"] = "one";
  answers["http://a/2"] = "two";
  files.GetFileBytesWithUrl("http://a/1");
  files.GetFileBytesWithUrl("http://a/1", [&](auto&&...) { files.GetFileBytesWithUrl("http://a/2", Heard("next")); });
  EXPECT_EQ(files.GetFileBytesWithUrl("http://a/1", Heard("second")), nullptr);
  Wait(), Wait();
  EXPECT_EQ(*files.GetFileBytesWithUrl("http://a/1", Heard("late")), "one");
  EXPECT_THAT(heard, ElementsAre("second: one 200", "next: two 200", "late: one 0"));
  EXPECT_THAT(asked, ElementsAre("http://a/1", "http://a/2"));

  files.GetFileBytesWithUrl("", Heard("nobody"));
  answers["http://a/3"] = "three";
  files.GetFileBytesWithUrl("http://a/3", Heard("closed"));
  files.RemoveGetFileBytesResponse("http://a/3");
  Wait();
  EXPECT_EQ(heard.size(), 3u);
  EXPECT_NE(files.GetFileBytesWithUrl("http://a/3"), nullptr);
}

TEST_F(FilesFromTheWeb, AFailureIsToldAndTriedAgain) {
  http.fake = [](const HttpRequest& request) {
    if (request.url == "nonsense") return HttpAnswer{.state = HttpState::Error};
    return HttpAnswer{.status = 404, .body = "gone"};
  };
  for (int i = 0; i < 2; ++i) files.GetFileBytesWithUrl("http://a/1?token=secret", Heard("a")), Wait();
  files.GetFileBytesWithUrl("nonsense", Heard("b")), Wait();
  EXPECT_THAT(heard, ElementsAre("a no: gone 404", "a no: gone 404", "b no:  0"));
  EXPECT_FALSE(log.Has("secret"));
}

TEST_F(FilesFromTheWeb, InALaterRunTheServerOnlySaysThatItIsTheSame) {
  std::vector<HttpHeaders> headers;
  http.fake = [&](const HttpRequest& request) {
    headers.push_back(request.headers);
    if (!request.headers.empty()) return HttpAnswer{.status = 304};
    return HttpAnswer{.status = 200, .headers = {{"ETag", "\"7\""}}, .body = "line\nline"};
  };
  for (int run = 0; run < 2; ++run) {
    files.GetFileBytesWithUrl("http://a/1", Heard("a")), Wait(), Wait();
    FileMemoryCacheManager::Instance().ClearMemoryCache();
  }
  EXPECT_THAT(heard, ElementsAre("a: line\nline 200", "a: line\nline 304"));
  EXPECT_THAT(headers, ElementsAre(HttpHeaders(), HttpHeaders{{"if-none-match", "\"7\""}}));
}

TEST(EncryptDecryptTest, GivesTextsBackAndNothingForDamagedOnes) {
  EXPECT_EQ(EncryptDecrypt::Decrypt(EncryptDecrypt::Encrypt("Überall")), "Überall");
  EXPECT_EQ(EncryptDecrypt::Encrypt(""), "");
  EXPECT_EQ(EncryptDecrypt::Decrypt("no cipher"), std::nullopt);
}

}  // namespace
}  // namespace Vantrel
