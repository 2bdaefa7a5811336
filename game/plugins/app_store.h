// What the game needs of the store that sells its products: Google Play, the App Store, or the one that stands in for them
// (game/plugins/standin). Everything happens on the main loop, and nothing is answered inside the call that asks for it.
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel {
using namespace engine;

enum class EProductType { UNKNOWN = -1, CONSUMABLE, NONCONSUMABLE, SUBSCRIPTION };

struct StoreProduct {
  DESCRIBED(StoreProduct);
  FIELD(std::string, Id);
  FIELD(std::string, LocalizedPriceString);  // as the store wants it to be read: "4,99 €"
  FIELD(std::string, LocalizedPrice);        // the same as a number: "4.99"
  FIELD(std::string, IsoCurrencyCode);
  FIELD(std::string, LocalizedTitle);
  FIELD(std::string, LocalizedDescription);
  FIELD(bool, AvailableToPurchase, true);
};

struct StorePurchase {
  std::string productId, transactionId, receipt;
};

// The names are reported as they are.
ENUM(InitializationFailureReason, PurchasingUnavailable, NoProductsAvailable, AppNotKnown);
ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable, SignatureInvalid, UserCancelled,
     PaymentDeclined, DuplicateTransaction, Unknown);

class AppStore {
 public:
  class Listener {
   public:
    virtual void OnInitialized(std::vector<StoreProduct> products) = 0;
    virtual void OnInitializeFailed(InitializationFailureReason reason) = 0;
    // Paid for, now or long ago. It comes again at each start until it is confirmed.
    virtual void OnPurchased(const StorePurchase& purchase) = 0;
    // The store's own code and words are for the reports.
    virtual void OnPurchaseFailed(const std::string& productId, PurchaseFailureReason reason, const std::string& code,
                                  const std::string& description) = 0;

   protected:
    ~Listener() = default;
  };
  virtual ~AppStore() = default;  // tells nobody anything any more

  virtual void Initialize(const std::vector<std::pair<std::string, EProductType>>& products, Listener& listener) = 0;
  virtual void Purchase(const std::string& productId) = 0;
  // The player has the goods, or gets none: it is never delivered again.
  virtual void Confirm(const StorePurchase& purchase) = 0;
  virtual void DeliverAgain() = 0;  // what isn't confirmed
};

// Set by the library of the platform that the build is for; nullptr: nothing can be bought.
inline std::unique_ptr<AppStore> (*makeAppStore)() = nullptr;

}  // namespace Vantrel
