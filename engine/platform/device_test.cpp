#include "engine/platform/device.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

namespace engine {
namespace {

TEST(DeviceTest, KnowsWhereItRuns) {
  EXPECT_EQ(Device().id.size(), 32u);
  EXPECT_FALSE(Device().system.empty());
  EXPECT_GT(Device().memory, 256);
  EXPECT_FALSE(Device().timeZone.empty());
  EXPECT_GT(FreeStorage("/tmp"), 0);
  EXPECT_EQ(FreeStorage("/no such folder"), -1);
}

TEST(DeviceTest, OpensWebAddressesOnly) {
  LogCapture log;
  for (const char* wrong : {"file:///etc/passwd", "/usr/bin/true", "javascript:alert(1)", "-x"}) {
    OpenUrl(wrong);
    EXPECT_TRUE(log.Has(Cat("this is no web address: ", wrong)));
  }
}

}  // namespace
}  // namespace engine
