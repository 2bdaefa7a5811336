#include "game/player/counters.h"

#include "engine/base/log.h"

namespace Vantrel {

bool StarModel::AddStar(int count) {
  if (count < 1) return false;
  LogInfo("Add Star : ", count);
  return true;
}

bool MagicWandModel::AddMagicWand(int count, const Reason& reason) {
  if (count < 1) return false;
  isIncreased_ = true;
  LogInfo("Add MagicWand : ", count);
  HotelBI::SendItemChangeEvent("MagicWand", count, 0, reason);
  return true;
}

}  // namespace Vantrel
