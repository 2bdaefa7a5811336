// The rows of the mailbox. Each knows the id of what it shows, and looks the rest up.
#pragma once

#include <string>

#include "game/ui/widgets/ui_list.h"

namespace Vantrel {

struct LetterRow : UIListItem<std::string> {
  using UIListItem::UIListItem;
  void OnBindData(const std::string& mailId) override;
};

struct GiftRow : UIListItem<std::string> {
  using UIListItem::UIListItem;
  void OnBindData(const std::string& giftId) override;

 private:
  void OnClick(const std::string& giftId);
};

}  // namespace Vantrel
