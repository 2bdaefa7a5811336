// Windows that open by themselves when they are due, such as the one that asks for a rating.
#pragma once

#include <functional>

#include "game/ui/windows/ui_window.h"

namespace Vantrel {

ENUM(PopupType, LikeUs, RateUs, BindFacebook);

struct PopupData {
  PopupType type = PopupType::LikeUs;
  unsigned level = 0;
  int priority = 0;  // the lowest is shown first
};

class UIPopupBase : public UIWindowController {
  DESCRIBED(UIPopupBase, UIWindowController);

 public:
  void SetPopupInfo(const PopupData& data, std::function<void()> onClose);  // who shows the next one then
  virtual void MarkAutoPopup(bool autoPopup) = 0;                           // false: the player has asked for it
  void OnCloseWindow(bool destroy) override;

 protected:
  virtual void OnPopupInfo(const PopupData& data) = 0;
  bool auto_ = false;
  PopupType popupType_ = PopupType::LikeUs;

 private:
  std::function<void()> onClose_;
};

}  // namespace Vantrel
