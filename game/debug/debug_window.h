// The debug window: tabs on the left, the selected tab's commands beside them, and two text fields. Each command gets the typed
// texts.
#pragma once

#include "game/debug/commands.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class DebugUiController : public UIWindowController {
  DESCRIBED(DebugUiController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/DebugUi"};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
  void OnCloseWindow(bool) override;

  // Shows this tab's commands. kAllTabs renews the list of tabs and shows the first tab that has commands.
  void ReloadUi(int tab);
  static constexpr int kAllTabs = -1;

 protected:
  virtual DebugTabs Tabs() const;
  virtual void OnUsed(const DebugCfg&) const {}

 private:
  void ReloadTabUi(int index);
  void AddCommand(const DebugCfg& command);
  Ref<Node> AddButton(const char* column, const char* layout, const std::string& caption, const std::string& name,
                      std::function<void()> click);
  int shownTab_ = 0;
};

// The options window: it looks the same, but shows the tabs of DevOptions.
class DevOptionsController : public DebugUiController {
  DESCRIBED(DevOptionsController, DebugUiController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/DevOptions"};

 protected:
  DebugTabs Tabs() const override;
  void OnUsed(const DebugCfg& option) const override;
};

}  // namespace Vantrel
