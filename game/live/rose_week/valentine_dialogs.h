// What opens from rose week's window: a question before something is spent, how it works, the chest behind the picture, and more roses
// for money.
#pragma once

#include <functional>
#include <vector>

#include "engine/graphics/picture.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class ValentineNoticeController : public UIWindowController {
  DESCRIBED(ValentineNoticeController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventValentine/UINotice", UIWindowType::PopupTip};
  void Show(int count, const Picture& icon, std::function<void()> onConfirm);
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;

 private:
  void Close();
  std::function<void()> onConfirm_;
};

class ValentineHelpController : public UIWindowController {
  DESCRIBED(ValentineHelpController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventValentine/UIValentineHelp", UIWindowType::PopupTip};
  void PrivateAwake() override;
};

class ValentineRewardController : public UIWindowController {
  DESCRIBED(ValentineRewardController, UIWindowController);
  METHOD(OnChestLands);
  METHOD(OnBoxOpen);

 public:
  static constexpr WindowPath kWindow{"EventValentine/UIValentineReward", UIWindowType::PopupTip};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
  void OnChestLands() {}  // these two are told by the clip
  void OnBoxOpen();

 private:
  struct Shown {
    int itemId, itemCount;  // 0: roses
    Ref<Node> cell;
  };
  void Collect();
  std::vector<Shown> items_;
  bool canClose_ = false;
};

class ValentineStoreBundleController : public UIWindowController {
  DESCRIBED(ValentineStoreBundleController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventValentine/UIStoreBundle", UIWindowType::PopupTip};
  void PrivateAwake() override;
  void AddEventListener() override;
  void OnOpenWindow(const Arguments&) override;

 private:
  void Close();
};

}  // namespace Vantrel
