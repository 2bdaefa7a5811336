// Messages as most of the game asks for them, from anywhere, also while a window opens or closes: they come a frame later.
//
//   UIInterface::ShowMsgBox({.content = text, .txtOk = retry, .onButtonOk = [] { LogIn(); }});
#pragma once

#include "game/ui/windows/ui_window.h"

namespace engine {
class Image;
}  // namespace engine

namespace Vantrel {

// A message in the shared notice window.
class UIMsgBoxController : public UIWindowController {
  DESCRIBED(UIMsgBoxController, UIWindowController);

 public:
  struct PopupInfo {  // texts in the player's language
    std::string title;  // only with a picture
    std::string content;
    std::string txtOk, txtCancel;  // "": as always
    bool showCancel = false;
    bool showClose = true;
    std::function<void()> onButtonOk, onButtonCancel;
    std::string atlasName, imgName;  // the picture; or the path of one:
    std::string imgPath;
  };
  static void Popup(const PopupInfo& info);

  // Keys of texts that are asked for in several places.
  static constexpr char COMMON_TITLE_MSG[] = "UI_POPUP_MESSAGE_Title";
  static constexpr char COMMON_TITLE_FAILED[] = "UI_POPUP_FAILED_Title";
  static constexpr char COMMON_BUTTON_CONTINUE[] = "UI_button_continue";
  static constexpr char COMMON_BUTTON_RETRY[] = "UI_BUTTON_Retry";
  static constexpr char COMMON_BUTTON_OK[] = "UI_button_ok";
  static constexpr char UI_NTWORKXNET_Content[] = "UI_NTWORKXNET_Content";
  static constexpr char UI_POPUP_EXIT_Title[] = "UI_POPUP_EXIT_Title";
  static constexpr char UI_POPUP_EXIT_Content[] = "UI_POPUP_EXIT_Content";
  static constexpr char UI_POPUP_EXIT_BUTTON_Exit[] = "UI_POPUP_EXIT_BUTTON_Exit";
  static constexpr char UI_HOME_LACKCOINS_Title[] = "UI_HOME_LACKCOINS_Title";
  static constexpr char UI_HOME_LACKCOINS_Content[] = "UI_HOME_LACKCOINS_Content";
  static constexpr char UI_HOME_LACKCOINS_BUTTON_StartColoring[] = "UI_HOME_LACKCOINS_BUTTON_StartColoring";
  static constexpr char UI_POPUP_FB_FAILED_Content[] = "UI_POPUP_FB_FAILED_Content";
  static constexpr char UI_LOGOUT_POPUP_FAILED_Content[] = "UI_LOGOUT_POPUP_FAILED_Content";
  static constexpr char UI_POPUP_SERVERERROR_[] = "UI_POPUP_SERVERERROR_";  // and the error's number
};

// One with a title and a picture.
class UIMsgBoxWithTextureController : public UIMsgBoxController {
  DESCRIBED(UIMsgBoxWithTextureController, UIMsgBoxController);

 public:
  static constexpr WindowPath kWindow{"Home/UIMsgBoxWithTexture"};
  void PrivateAwake() override;
  void Show(const PopupInfo& info);

 private:
  void CloseWith(std::function<void()> action);
  std::function<void()> onButtonOk_, onButtonCancel_;
};

namespace UIInterface {
void ShowMsgBox(UIMsgBoxController::PopupInfo info);
void ShowMsgBoxWithTexture(UIMsgBoxController::PopupInfo info);
// There isn't enough of something: coins (102), diamonds (101), stars (150).
void ShowLackResMsgBox(int resId = 102, std::function<void()> onClose = nullptr);
}  // namespace UIInterface

// Pictures that a name leads to. A missing one leaves the image as it was, an empty name clears it.
namespace UIUtils {
void SetImage(const Ref<Image>& image, const std::string& path);
void SetAtlasImage(const Ref<Image>& image, const std::string& atlas, const std::string& sprite);
}  // namespace UIUtils

}  // namespace Vantrel
