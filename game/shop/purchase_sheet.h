// Where players of the test store pay, without money.
#pragma once

#include <functional>

#include "game/plugins/app_store.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class PurchaseSheetController : public UIWindowController {
  DESCRIBED(PurchaseSheetController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/PurchaseSheet", UIWindowType::Fixed};
  using Answer = std::function<void(bool buys)>;  // always comes, once

  static void Ask(const StoreProduct& product, bool declines, Answer answered);
  void Show(const StoreProduct& product, bool declines, Answer answered);
  void PrivateAwake() override;
  void Tick(float seconds) override;
  void OnCloseWindow(bool) override;

 private:
  enum class State { Asks, Busy, Bought, Declined };
  void Turn(State state);
  void GoOn();
  void Leave();
  State state_ = State::Asks;
  bool declines_ = false, buys_ = false, isWaitedFor_ = false;
  Answer answered_;
};

}  // namespace Vantrel
