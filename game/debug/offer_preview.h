// Shows any bundle as its offer would look. Nothing can be bought in it.
#pragma once

#include "game/live/offers/offer_window.h"

namespace Vantrel {

class HotelSpecialOfferControllerDebug : public HotelSpecialOfferController {
  DESCRIBED(HotelSpecialOfferControllerDebug, HotelSpecialOfferController);

 public:
  static void Open(int style, int bundleId);  // 1 or 2
  void Show(int bundleId);
  void AddEventListener() override {}
  void OnCloseWindow(bool) override {}

 private:
  bool AsksBeforeClosing() const override { return false; }
};

}  // namespace Vantrel
