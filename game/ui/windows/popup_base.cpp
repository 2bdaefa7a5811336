#include "game/ui/windows/popup_base.h"

#include "engine/base/log.h"

namespace Vantrel {

void UIPopupBase::SetPopupInfo(const PopupData& data, std::function<void()> onClose) {
  LogInfo(TypeName(typeid(*this)), ".SetPopupInfo, data = ", NameOf(data.type), " ", data.level, " ", data.priority);
  _onClose = std::move(onClose);
  _popupType = data.type;
  _SetPopupInfo(data);
}

void UIPopupBase::OnCloseWindow(bool) {
  if (_onClose) _onClose();
}

}  // namespace Vantrel
