// The sheet in which players of the test store pay. Phones have their own.
#pragma once

#include <functional>

#include "game/framework/question.h"
#include "game/plugins/app_store.h"

namespace Vantrel {

struct PurchaseSheet {
  // `answered` is called once: true for Buy, false for Cancel. Without a sheet everybody buys.
  Question<void(const StoreProduct& product, std::function<void(bool buys)> answered)> show{
      [](auto&, const auto& answered) { answered(true); }};
};
inline PurchaseSheet purchaseSheet;

}  // namespace Vantrel
