// When the counters on the screen show that a balance has changed.
#pragma once

namespace Vantrel {

enum class ShowChange {
  Now,    // the model sends CHANGE_ITEM, CHANGE_DIAMOND or CHANGE_GOLD, which the counters listen to
  Later,  // the caller sends the event, usually when a reward has flown to its counter
};

}  // namespace Vantrel
