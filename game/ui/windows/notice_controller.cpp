#include "game/ui/windows/notice_controller.h"

#include <algorithm>

#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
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
  BindClick("Root/ButtonGroup/YesButton", [this](auto&) { Press(&NoticeUIData::OKCallback, "sfx_ui_Common_ClickButton"); }, nullptr, false);
  BindClick("Root/ButtonGroup/NoButton", [this](auto&) { Press(&NoticeUIData::CancelCallback, "sfx_ui_Common_Cancel"); }, nullptr, false);
  BindClick("Root/BGGroup/CloseButton", [this](auto&) { Press(&NoticeUIData::CloseCallback, "sfx_ui_Common_Cancel"); }, nullptr, false);
}

void NoticeController::OnOpenWindow(const Arguments&) { CommonUtils::TweenOpen(node->Find("Root")); }

void NoticeController::SetData(NoticeUIData data) {
  Data = std::move(data);
  int& order = node->Get<Canvas>()->sortingOrder;
  if (Data.IsHighSortingOrder) order = std::max({order, kHighOrder, UIRoot::Instance().CanvasOrder});
  GetItem<Label>("Root/DescribeText")->SetText(Data.DescString);
  GetItem("Root/BGGroup/CloseButton")->SetActive(Data.HasCloseButton);
  GetItem("Root/ButtonGroup/NoButton")->SetActive(Data.HasCancelButton);
  GetItem<Image>("Root/Crest/Icon")->picture = Picture::Named(Data.Icon);
  GetItem("Root/Crest/Bad")->SetActive(Data.IsBadNews);
  auto write = [this](std::string_view path, const std::string& text, const char* otherwise) {
    text.empty() ? GetItem<Label>(path)->SetTerm(otherwise) : GetItem<Label>(path)->SetText(text);
  };
  write("Root/ButtonGroup/YesButton/Text", Data.OKButtonText, "UI_button_ok");
  write("Root/ButtonGroup/NoButton/Text", Data.CancelButtonText, "UI_button_no");
}

// What was pressed may ask the next question in this very window: then it stays open.
void NoticeController::Press(std::function<void()> NoticeUIData::*call, const char* sound) {
  int opened = Opened();
  bool atOnce = Data.NoTweenClose;
  AudioManager::PlaySound(sound);
  if (auto run = Data.*call) run();
  if (opened != Opened() || !Alive()) return;
  atOnce ? CloseWindowWithinUIMgr(true) : CloseWithTween(node->Find("Root"));
}

}  // namespace Vantrel
