#include "game/home/least_price.h"

#include "engine/platform/preferences.h"
#include "game/home/method_injector.h"

namespace Vantrel {

constexpr char kKey[] = "DecorCurrentBuyNodeMinEgg";

int DecorCurrentBuyNodeMinNeed() {
  if (ThePreferences().Int(kKey, -1) == -1) SetDecorCurrentBuyNodeMinNeed(MethodInjector::I().ExOriginDecorNodePrice());
  return ThePreferences().Int(kKey, -1);
}
void SetDecorCurrentBuyNodeMinNeed(int price) { ThePreferences().SetInt(kKey, price); }

}  // namespace Vantrel
