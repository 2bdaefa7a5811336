// The cheapest place that the player could buy next, as the device remembers it: the event's button shows it outside the room too.
#pragma once

namespace Vantrel {

int DecorCurrentBuyNodeMinNeed();
void SetDecorCurrentBuyNodeMinNeed(int price);

}  // namespace Vantrel
