// Web addresses in texts that others have written.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/describe.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer.h"

namespace Vantrel {
using namespace engine;

// What a label shows of it: each address is a link, and nothing else in it is a tag. Linear in the text's length.
std::string WithLinks(std::string_view text);

// On a label: a tap on a link opens it, outside of the game.
class LinkImageText : public Component, public PointerTarget, public RayTarget {
  DESCRIBED(LinkImageText, Component);

 public:
  unsigned Handles() const override { return PointerClick; }
  bool CatchesRays() const override { return true; }
  void OnPointer(PointerEvent& event) override;
};

}  // namespace Vantrel
