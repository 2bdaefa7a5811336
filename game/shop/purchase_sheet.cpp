#include "game/shop/purchase_sheet.h"

#include <utility>

#include "engine/scene/component_class.h"
#include "engine/scene/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/config/hotel_config_manager.h"
#include "game/framework/notices.h"
#include "game/store/hotel_bundle_model.h"
#include "game/store/store_model.h"
#include "game/text/localization_manager.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"

#include "game/world/hotel_utils.h"

namespace Vantrel {

COMPONENT(PurchaseSheetController);

constexpr char kTitle[] = "Sheet/Ask/Product/Texts/Title";
constexpr float kRiseSeconds = 0.25f, kSinkSeconds = 0.2f, kBusySeconds = 0.6f, kSignSeconds = 0.2f, kWheelSeconds = 1.1f,
                kLongestWait = 30;

// What the shop shows has its name in all languages; the test store writes English.
struct Ware {
  std::string picture, name;
};
static Ware WareOf(const StoreProduct& product) {
  for (const Config::HotelShopConfig& row : Config::HotelConfigManager::Instance().HotelShopConfigs) {
    if (row.Product_Id != product.Id) continue;
    if (const Config::HotelBundleConfig* bundle = HotelBundleModel::Instance().GetBundleByShopID(row.Id))
      return {bundle->Image, Localised(bundle->Name)};
    if (row.ProductType == static_cast<int>(eProductType::Diamond))
      return {row.Image, Cat(row.Amount, " × ", Localised("UI_boost_name_101"))};
    return {row.Image};
  }
  return {};
}

void PurchaseSheetController::Ask(const StoreProduct& product, bool declines, Answer answered) {
  UIManager::Instance().Open<PurchaseSheetController>(product, declines, std::move(answered));
}

void PurchaseSheetController::PrivateAwake() {
  BindWayOut("Sheet/Back", [this](auto&) { Leave(); });
  BindWayOut("Sheet/Next", [this](auto&) { GoOn(); });
}

void PurchaseSheetController::Show(const StoreProduct& product, bool declines, Answer answered) {
  declines_ = declines;
  answered_ = std::move(answered);
  isWaitedFor_ = IsUIWaiting();
  HideUIWaiting();
  UIRoot::Instance().KeepOnTop(node, WindowLayer::Notice);
  const Ware ware = WareOf(product);
  GetItem<Image>("Sheet/Ask/Product/Picture")->picture =
      HotelUtils::GetCommonSprite(ware.picture.empty() ? "icon_gift" : ware.picture);
  SetText(kTitle, ware.name.empty() ? product.LocalizedTitle : ware.name);
  SetText("Sheet/Ask/Product/Texts/Group", product.LocalizedDescription);
  SetShown("Sheet/Ask/Product/Texts/Group", ware.name.empty());
  SetText("Sheet/Ask/Product/Price", product.LocalizedPriceString);
  Turn(State::Asks);
  const Ref<Node> sheet = GetItem("Sheet");
  const float place = sheet->position.y;
  sheet->position.y = -sheet->size.y;
  MoveYTo(sheet, place, kRiseSeconds)->SetUnscaled();
}

void PurchaseSheetController::Turn(State state) {
  state_ = state;
  const bool isOver = state == State::Bought || state == State::Declined, isBusy = state == State::Busy;
  SetShown("Sheet/Ask", !isOver);
  SetShown("Sheet/Ask/Free/Text", !isBusy);
  SetShown("Sheet/Ask/Free/Busy", isBusy);
  SetShown("Sheet/Result", isOver);
  SetShown("Sheet/Back", state != State::Bought);
  for (const char* button : {"Sheet/Back", "Sheet/Next"}) GetItem<Button>(button)->interactable = !isBusy;
  const bool isBought = state == State::Bought;
  GetItem("Sheet/Next")->position.x = isBought ? 0 : -GetItem("Sheet/Back")->position.x;
  GetItem<Label>("Sheet/Next/Text")
      ->SetTerm(isBought                   ? "UI_button_ok"
                : state == State::Declined ? "UI_button_retry_text"
                                           : "UI_test_store_buy");
  GetItem<Label>("Sheet/Back/Text")->SetTerm(state == State::Declined ? "UI_test_store_close" : "UI_button_cancel");
  if (isBusy) Delay(this, kBusySeconds, [this] { Turn(declines_ ? State::Declined : State::Bought); });
  if (!isOver) return;
  const Ref<Node> sign = GetItem("Sheet/Result/Sign");
  sign->Get<Image>()->picture = HotelUtils::GetCommonSprite(isBought ? "plain_done" : "plain_declined");
  sign->scale = {0.6f, 0.6f, 1};
  ScaleTo(sign, 1, kSignSeconds)->SetUnscaled();
  GetItem<Label>("Sheet/Result/Title")->SetTerm(isBought ? "UI_test_store_bought" : "UI_test_store_declined");
  if (isBought) SetText("Sheet/Result/What", GetItem<Label>(kTitle)->Shown());
  else GetItem<Label>("Sheet/Result/What")->SetTerm("UI_test_store_nothing");
}

void PurchaseSheetController::GoOn() {
  if (state_ == State::Bought) return Leave();
  buys_ = true;
  Turn(State::Busy);
}

void PurchaseSheetController::Tick(float seconds) {
  if (state_ == State::Busy) GetItem("Sheet/Ask/Free/Busy/Wheel")->rotation.z -= seconds * 360 / kWheelSeconds;
}

void PurchaseSheetController::Leave() {
  const Ref<Node> sheet = GetItem("Sheet");
  for (const char* button : {"Sheet/Back", "Sheet/Next"}) GetItem<Button>(button)->SetEnabled(false);
  MoveYTo(sheet, -sheet->size.y, kSinkSeconds)->SetUnscaled()->OnDone([this] { CloseWindowWithinUIMgr(true); });
}

void PurchaseSheetController::OnCloseWindow(bool) {
  if (isWaitedFor_) ShowUIWaiting(kLongestWait);
  if (Answer answered = std::exchange(answered_, nullptr)) answered(buys_);
}

}  // namespace Vantrel
