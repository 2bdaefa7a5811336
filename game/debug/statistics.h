// Figures over the game. Each stands on the node of a label (content/ui/HotelUI/DebugTools.layout) and rests while that is hidden.
#pragma once

#include "engine/scene/component_class.h"
#include "engine/ui/label.h"
#include "game/framework/subsystem.h"

namespace Vantrel {
using namespace engine;

class ShowFPS : public Component {  // once a second
  DESCRIBED(ShowFPS, Component);

 public:
  void OnFrame(float seconds) override;

 private:
  int mFrameCount = 30;  // as if a second had been measured already
  float mTime = 1;
};

class ShowMemory : public Component {  // once a second
  DESCRIBED(ShowMemory, Component);

 public:
  void OnFrame(float seconds) override;

 private:
  float sinceShown_ = 1;
};

class ShowNetwork : public Component {  // player, login, profile and films: twice a second
  DESCRIBED(ShowNetwork, Component);

 public:
  void OnFrame(float seconds) override;

 private:
  float timer = 1;
};

// How many frames the last second had, also while nothing of it is shown.
class ProfilerSystem : public GlobalSystem<ProfilerSystem>, public IUpdatable {
 public:
  float FPS() const { return fps_; }
  void Update(float deltaTime) override;

 private:
  int frameCount_ = 0;
  float timePass_ = 0, fps_ = 0;
};

}  // namespace Vantrel
