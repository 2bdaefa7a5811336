// Offers to connect the game with Facebook: then the hotel is safe, and friends are there.
#pragma once

#include <string>

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

// Opened by its path, also by windows that don't know it: openWindow("HotelUI/FBLoginFirst", type, {std::string("settings")}). The
// argument tells the reports from where.
class FBLoginFirstController : public UIWindowController {
  DESCRIBED(FBLoginFirstController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/FBLoginFirst"};

  void PrivateAwake() override;
  void OnOpenWindow(const Arguments& from) override;

 private:
  void Bind();
  void OnBound();
  std::string openFrom_;
};

}  // namespace Vantrel
