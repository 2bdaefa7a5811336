#include "game/home/least_price.h"

#include "engine/platform/preferences.h"
#include "game/home/method_injector.h"

namespace Vantrel {

constexpr char kKey[] = "DecorCurrentBuyNodeMinEgg";

int DecorCurrentBuyNodeMinNeed() {
  if (ThePreferences().Int(kKey, kUnknownPrice) == kUnknownPrice)
    SetDecorCurrentBuyNodeMinNeed(MethodInjector::I().ExOriginDecorNodePrice());
  return ThePreferences().Int(kKey, kUnknownPrice);
}
void SetDecorCurrentBuyNodeMinNeed(int price) { ThePreferences().SetInt(kKey, price); }

}  // namespace Vantrel
