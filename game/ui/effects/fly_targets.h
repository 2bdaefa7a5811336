// Where rewards fly to. Who shows a counter says so when it appears; when it is gone, so is the target.
//
//   SetFlyTarget(FlyTarget::Diamonds, node->Find("Diamonds/Icon"));
#pragma once

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

ENUM(FlyTarget, Diamonds, Coins, Energy,            // the main screen's currency bar
     StartLevel,                                    // its button
     SpeedSlot, WorkSlot, CoinSlot,                 // boosters that are taken into a level
     PatienceButton, FinishButton,                  // boosters within one
     ReviveItem,                                    // of the window that offers a second chance
     Token);                                        // the running event's

void SetFlyTarget(FlyTarget target, const Ref<Node>& icon);
Ref<Node> FlyTargetOf(FlyTarget target);  // empty while nobody shows it

}  // namespace Vantrel
