// How far the player has come, as most things ask that open at a level.
#pragma once

namespace Vantrel::HotelUtils {

bool IsArrivedLevel(int levelId);  // it can be played: the next one of its hotel, or an earlier one
bool IsPassLevel(int levelId);     // it was won

}  // namespace Vantrel::HotelUtils
