#include "game/framework/screen_shape.h"

#include <gtest/gtest.h>

#include "engine/graphics/device.h"

namespace Vantrel {

// Two names mislead: IsWideScreenDevice is true for screens that aren't wide, and IsPadScreen also for phones.
TEST(ScreenShapeTest, EachFunctionHasItsOwnLimit) {
  struct Case {
    const char* device;
    int width, height;
    bool isLE_16_10, isWideScreenDevice, isPadScreen;
  };
  for (const Case& c : {Case{"tablet, 4:3", 2048, 1536, true, true, true}, Case{"tablet, 16:10", 2560, 1600, true, false, true},
                        Case{"phone", 2340, 1080, false, false, true}, Case{"upright phone", 1080, 2340, false, true, false},
                        Case{"upright tablet", 1536, 2048, true, true, true}}) {
    SCOPED_TRACE(c.device);
    SetScreenSize(c.width, c.height);
    EXPECT_EQ(IsLE_16_10(), c.isLE_16_10);
    EXPECT_EQ(IsWideScreenDevice(), c.isWideScreenDevice);
    EXPECT_EQ(IsPadScreen(), c.isPadScreen);
  }
}

}  // namespace Vantrel
