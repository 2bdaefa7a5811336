#include "game/framework/screen_shape.h"

#include <algorithm>

#include "engine/graphics/camera.h"

namespace Vantrel {

bool IsLE_16_10() {
  Vec2 screen = ScreenSize();
  return std::max(screen.x, screen.y) / std::min(screen.x, screen.y) <= 1.605f;
}
bool IsWideScreenDevice() { return ScreenSize().x / ScreenSize().y <= 1.5f; }  // true for tablets, in spite of its name
bool IsPadScreen() { return ScreenSize().y / ScreenSize().x < 1.6f; }  // always true if the screen is held sideways

Ref<Node> GetParObjByPlatform(const Ref<Node>& parent, std::string_view tabletChild, std::string_view phoneChild) {
  bool tablet = IsPadScreen();
  Ref<Node> shown = parent->Find(tablet ? tabletChild : phoneChild), hidden = parent->Find(tablet ? phoneChild : tabletChild);
  shown->SetActive(true);
  hidden->SetActive(false);
  return shown;
}

}  // namespace Vantrel
