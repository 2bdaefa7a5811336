#include "engine/base/worker.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/base/log.h"

namespace engine {
namespace {

TEST(Worker, RunsJobsInOrderAndSurvivesExceptions) {
  LogCapture log;
  std::string done;
  {
    Worker worker;
    for (char c = 'a'; c < 'f'; ++c) worker.Do([&done, c] { done += c; });
    worker.Wait();
    EXPECT_EQ(done, "abcde");
    worker.Do([] { throw 1; });
    worker.Do([&done] { done += '!'; });
  }
  EXPECT_EQ(done, "abcde!");
  EXPECT_TRUE(log.Has("a worker's job"));
}

}  // namespace
}  // namespace engine
