// The player's switches for music, sounds and vibration, which are stored in the profile. "Close" means off.
#pragma once

#include "game/framework/manager.h"

namespace Vantrel {

class SetModel : public Manager<SetModel> {
 public:
  void Init();  // applies the stored switches for music and sounds; game/app/scenes.cpp applies vibration

  bool MusicClose() const;
  void SetMusicClose(bool close);
  bool SoundClose() const;
  void SetSoundClose(bool close);
  bool ShakeEnable() const;
  void SetShakeEnable(bool enable);
};

}  // namespace Vantrel
