// Sounds of the decoration and of stars and points that fly in: they follow the events that these send.
#pragma once

#include "game/framework/events.h"

namespace Vantrel {

class HotelAudioModel : public Manager<HotelAudioModel> {
 public:
  void Init();  // also a second time
  void OnDestroy() override { listeners_.RemoveAll(); }

 private:
  EventListeners listeners_;
};

}  // namespace Vantrel
