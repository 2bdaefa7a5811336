// Windows that may open by themselves after a level, and the data with which UIPopupManager opens them.
#pragma once

#include <functional>

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

ENUM(PopupType, LikeUs, RateUs, BindFacebook);

struct PopupData {
  PopupType type = PopupType::LikeUs;
  unsigned level = 0;  // never set; kept as part of the fixed interface
  int priority = 0;  // the popup with the lowest number is shown first
};

// Unused; kept as part of the fixed interface. The base class of windows that may open by themselves after a level. The game uses
// only PopupType and PopupData.
class UIPopupBase : public UIWindowController {
  DESCRIBED(UIPopupBase, UIWindowController);

 public:
  void SetPopupInfo(const PopupData& data, std::function<void()> onClose);
  virtual void MarkAutoPopup(bool autoPopup) = 0;  // false: the player opened the window
  void OnCloseWindow(bool destroy) override;

 protected:
  virtual void OnPopupInfo(const PopupData& data) = 0;
  bool isAutomatic_ = false;
  PopupType popupType_ = PopupType::LikeUs;

 private:
  std::function<void()> onClose_;
};

}  // namespace Vantrel
