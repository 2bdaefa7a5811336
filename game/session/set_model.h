// The player's switches for music, sounds and vibration. They live in the profile.
#pragma once

#include "game/framework/manager.h"

namespace Vantrel {

class SetModel : public Manager<SetModel> {
 public:
  void Init();  // tells sound and vibration what is stored

  bool MusicClose() const;
  void SetMusicClose(bool close);
  bool SoundClose() const;
  void SetSoundClose(bool close);
  bool ShakeEnable() const;
  void SetShakeEnable(bool enable);
};

}  // namespace Vantrel
