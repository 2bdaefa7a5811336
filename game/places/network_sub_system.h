// Whether the game goes by the network: since its start, or since the newest version file came after a start without one.
#pragma once

#include "game/framework/subsystem.h"

namespace Vantrel {

class NetworkSubSystem : public GlobalSystem<NetworkSubSystem>, public IInitable, public IUpdatable {
 public:
  void Init() override;
  void Release() override {}
  void Update(float deltaTime) override;
  bool UseNetwork() const { return useNetwork_; }

 private:
  bool useNetwork_ = false, isAsking_ = false;
  float untilLook_ = 0;  // seconds
};

}  // namespace Vantrel
