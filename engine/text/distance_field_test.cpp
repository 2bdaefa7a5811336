#include "engine/text/distance_field.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

TEST(DistanceField, IsAccurateToATenthOfAPixelForACircle) {
  constexpr int kSize = 61, kScale = 3, kSpread = 10;
  constexpr float kRadius = 25.3f, kMiddle = 30.5f;  // in pixels of the drawing
  auto depthInCircle = [](float x, float y) { return kRadius - std::hypot(x - kMiddle, y - kMiddle); };
  std::vector<std::uint8_t> drawn(kSize * kSize);
  for (int y = 0; y < kSize; ++y)
    for (int x = 0; x < kSize; ++x) {
      float covered = depthInCircle(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f) + 0.5f;
      drawn[y * kSize + x] = static_cast<std::uint8_t>(std::clamp(covered, 0.0f, 1.0f) * 255);
    }
  DistanceField field = MakeDistanceField(drawn.data(), kSize, kSize, kSize, kScale, kSpread);
  ASSERT_EQ(field.width, 21 + 2 * kSpread);  // 61 pixels at a third of the resolution, and the border
  for (int y = 0; y < field.height; ++y)
    for (int x = 0; x < field.width; ++x) {
      auto toDrawing = [](int pixel) { return (static_cast<float>(pixel - kSpread) + 0.5f) * kScale; };
      float expected = std::clamp(depthInCircle(toDrawing(x), toDrawing(y)) / kScale, -1.0f * kSpread, 1.0f * kSpread);
      float found = (static_cast<float>(field.distances[y * field.width + x]) - 127.5f) / 127.5f * kSpread;
      EXPECT_NEAR(found, expected, 0.1) << x << ", " << y;
    }
}

}  // namespace
}  // namespace engine
