#include "game/home/least_price.h"

#include "engine/platform/preferences.h"
#include "game/home/method_injector.h"

namespace Vantrel {

constexpr char kKey[] = "DecorCurrentBuyNodeMinEgg";

int DecorCurrentBuyNodeMinNeed() {
  constexpr int kUnknown = -1;
  if (ThePreferences().Int(kKey, kUnknown) == kUnknown) SetDecorCurrentBuyNodeMinNeed(MethodInjector::I().ExOriginDecorNodePrice());
  return ThePreferences().Int(kKey, kUnknown);
}
void SetDecorCurrentBuyNodeMinNeed(int price) { ThePreferences().SetInt(kKey, price); }

}  // namespace Vantrel
