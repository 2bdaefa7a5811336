// Shows how far a list has been moved, and nothing when all of it is in sight. It lies along its own width: turn it for a column.
//
//   "Scroll View" size=250,232 + ScrollView content=...
//     Bar use=UI/Kit/ScrollBar pin=Right at=9,0 size=480,17.1 + ScrollBar list=..
#include <algorithm>

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"

namespace Vantrel {
using namespace engine;

class ScrollBar : public LayoutControl {
  DESCRIBED(ScrollBar, LayoutControl);
  FIELD(Ref<ScrollView>, list);
  FIELD(Ref<Node>, knob);

 public:
  void Arrange() override {
    if (!list || !list->content || !knob) return;
    float shown = list->node->Size().y / std::max(1.0f, list->content->Size().y), room = node->Size().x;
    knob->scale.x = shown < 1 ? 1 : 0;
    knob->size.x = room * std::min(1.0f, shown);
    knob->position.x = (Clamp01(list->Place().y) - 0.5f) * (room - knob->size.x);
  }
};
COMPONENT(ScrollBar);

}  // namespace Vantrel
