// Short vibrations when something lands. They need a device that can, and a player who wants them.
#pragma once

#include <memory>

#include "engine/base/describe.h"

namespace Vantrel {

ENUM(HapticTypes, Selection, Success, Warning, Failure, Light, Medium, Heavy, None);

// One kind of device. A desktop has a vibrating controller at best.
class HapticsBase {
 public:
  virtual ~HapticsBase() = default;
  virtual bool Available() = 0;
  struct Pulse {
    int milliseconds, amplitude;  // 0 to 255; 0 is a pause
  };
  virtual void Play(std::span<const Pulse> pulses) = 0;
};

namespace HapticsManager {
void Init(std::unique_ptr<HapticsBase> handler = nullptr);  // nullptr: what the system has
void Release();
bool Available();
extern bool Active;  // the player's switch
void Vibrate(int milliseconds);
void Haptics(HapticTypes type);
}  // namespace HapticsManager

}  // namespace Vantrel
