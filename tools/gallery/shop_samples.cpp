// The shop and the sheet of the test store, as a player in the middle of the first hotel has them.
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "game/level/session/hotel_visit.h"
#include "game/shop/purchase_sheet.h"
#include "game/shop/shop_window.h"
#include "game/ui/windows/ui_manager.h"
#include "tools/gallery/sample.h"

using namespace Vantrel;

static Ref<UIStoreController> OpenShop() {
  PlayedUpTo(11012);
  HotelVisit::EnterMap(11);
  return UIManager::Instance().Open<UIStoreController>();
}

static const Sample kShop("HotelUI/Shop", [] { OpenShop(); });
static const Sample kAll("HotelUI/Shop all", [] {
  Ref<Node> shop = OpenShop()->node;
  shop->FindDeep("ExpandButton")->Get<Button>()->Click();
  LayOutNow(shop);
  shop->FindDeep("Scroll View")->Get<ScrollView>()->SetPlace({1, 0});
});

static void Ask(bool declines, int taps) {
  StoreProduct product;
  product.Id = "vantrel.bundle_opening";
  product.LocalizedTitle = "Grand Opening";
  product.LocalizedPriceString = "$9.99";
  product.LocalizedDescription = "Diamonds, energy and helpers for a big day.";
  OpenShop();
  PurchaseSheetController::Ask(product, declines, [](bool) {});
  for (; taps > 0; --taps) UIManager::Instance().Find<PurchaseSheetController>()->GetItem<Button>("Sheet/Next")->Click();
}
static const Sample kAsk("HotelUI/PurchaseSheet", [] { Ask(false, 0); });
static const Sample kBought("HotelUI/PurchaseSheet bought", [] { Ask(false, 1); });
static const Sample kDeclined("HotelUI/PurchaseSheet declined", [] { Ask(true, 1); });
