// Makes a node smaller on tablets, whose screens are squarer, so that it covers less of the hotel.
#pragma once

#include "engine/scene/component.h"

namespace Vantrel {
using namespace engine;

class TabletScale : public Component {
  DESCRIBED(TabletScale, Component);

 public:
  void OnEnable() override { OnFrame(0); }
  void OnFrame(float) override;

 private:
  bool isSmall_ = false;
};

}  // namespace Vantrel
