#include "game/ui/windows/notice_controller.h"

#include "engine/base/log.h"
#include "engine/ui/image.h"
#include "game/framework/ui_effects.h"
#include "game/sdk/audio/audio_manager.h"
#include "game/ui/windows/ui_manager.h"
#include "game/ui/windows/ui_root.h"

namespace Vantrel {

COMPONENT(NoticeController);

constexpr char kPath[] = "HotelUI/Notice";
constexpr int kHighOrder = 9999;

bool NoticeController::IsLockSystemBack() {
  Ref<NoticeController> notice = UIManager::Instance().GetUIWindow<NoticeController>(kPath);
  return notice && notice->mIsOpen && notice->Data.IsLockSystemBack;
}

void NoticeController::PrivateAwake() {
  auto press = [this](std::function<void()> NoticeUIData::* call, const char* sound) {
    return [=, this](const Ref<Node>&) { Press(call, sound); };
  };
  BindWayOut("Root/ButtonGroup/YesButton", press(&NoticeUIData::OKCallback, "sfx_ui_Common_ClickButton"), false);
  BindClick("Root/ButtonGroup/NoButton", press(&NoticeUIData::CancelCallback, "sfx_ui_Common_Cancel"), nullptr, false);
  BindClick("Root/BGGroup/CloseButton", press(&NoticeUIData::CloseCallback, "sfx_ui_Common_Cancel"), nullptr, false);
}

void NoticeController::OnOpenWindow(const Arguments&) { CommonUtils::TweenOpen(node->Find("Root")); }

void NoticeController::SetData(NoticeUIData data) {
  Data = std::move(data);
  if (Data.IsHighSortingOrder) UIRoot::Instance().KeepOnTop(node, kHighOrder);
  SetText("Root/DescribeText", Data.DescString);
  SetShown("Root/BGGroup/CloseButton", Data.HasCloseButton);
  SetShown("Root/ButtonGroup/NoButton", Data.HasCancelButton);
  SetShown("Root/Crest/Bad", Data.IsBadNews);
  if (Ref<Image> icon = GetItem<Image>("Root/Crest/Icon")) icon->picture = Picture::Named(Data.Icon);
  auto text = [](const std::string& own, const char* term) { return own.empty() ? TheNeighbours().localise(term) : own; };
  SetText("Root/ButtonGroup/YesButton/Text", text(Data.OKButtonText, "&key.UI_button_ok"));
  SetText("Root/ButtonGroup/NoButton/Text", text(Data.CancelButtonText, "&key.UI_button_no"));
}

// What was pressed may ask the next question in this very window: then it stays open.
void NoticeController::Press(std::function<void()> NoticeUIData::* call, const char* sound) {
  int opened = Opened();
  bool atOnce = Data.NoTweenClose;
  AudioManager::PlaySound(sound);
  if (auto run = Data.*call) Guarded(mWindowName, run);
  if (opened != Opened() || !Alive()) return;
  atOnce ? CloseWindowWithinUIMgr(true) : CloseWithTween(node->Find("Root"));
}

}  // namespace Vantrel
