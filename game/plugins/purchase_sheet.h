// The sheet in which players of the test store pay. Phones have their own.
#pragma once

#include <functional>

#include "game/framework/question.h"
#include "game/plugins/app_store.h"

namespace Vantrel {

struct PurchaseSheet {
  // `answered` is called once: true for Buy, false for Cancel. The sheet has told the player by then that it was bought or, when the
  // store `declines` it, that it wasn't. Without a sheet everybody buys.
  Question<void(const StoreProduct& product, bool declines, std::function<void(bool buys)> answered)> show{
      [](auto&, bool, const auto& answered) { answered(true); }};
};
inline PurchaseSheet& ThePurchaseSheet() {
  static PurchaseSheet all;
  return all;
}

}  // namespace Vantrel
