// How much of a hotel a level shows.
#include "engine/graphics/camera.h"
#include "engine/graphics/device.h"
#include "game/level/level_test.h"

namespace Vantrel {
namespace {

TEST_F(LevelTest, AWindowOfAnotherShapeShowsTheWholeHotelAgain) {
  Begin();
  Map().InHotelView();
  Run(1.5);
  const Vec2 before = ScreenSize();
  const struct {
    Vec2 shape;
    bool isMoving;  // to the level when the window changes
  } cases[] = {{{1440, 1080}, false}, {{2400, 1080}, false}, {{1440, 1080}, true}};
  for (const auto& [shape, isMoving] : cases) {
    SCOPED_TRACE(Cat(shape.x, isMoving ? " on the way" : ""));
    if (isMoving) Map().InHotelView();
    Run(0.2);
    SetScreenSize(static_cast<int>(shape.x), static_cast<int>(shape.y));
    Run(isMoving ? 1.5 : 0.2);
    const Ref<Node> map = Map().node;
    const Vec2 screen = map->Parent()->Size(), seen = map->Size() * map->scale.x;
    EXPECT_LE(seen.y, screen.y + 1);
    EXPECT_NEAR(map->position.y - seen.y / 2, -screen.y / 2, 1) << "it stands on the lower edge";
  }
  SetScreenSize(static_cast<int>(before.x), static_cast<int>(before.y));
}

}  // namespace
}  // namespace Vantrel
