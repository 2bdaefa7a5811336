// A photo of the room that the player has just finished, to keep or to share.
#pragma once

#include <functional>

#include "engine/graphics/render_texture.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class UIFinishedRoomSaveShareController : public UIWindowController {
  DESCRIBED(UIFinishedRoomSaveShareController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"UIFinishedRoomSaveShare"};
  void Show(std::function<void()> onClose = nullptr);  // of the room that is in view
  void PrivateAwake() override;

 private:
  void TakePhoto();
  Ref<RenderTexture> photo_;  // empty: the device can't
  std::function<void()> callBack_;
};

}  // namespace Vantrel
