// Opens and closes the game's windows by path, one of each, and knows which lie over which.
//
//   UIManager::Instance().OpenWindow("HotelUI/Notice", UIWindowType::PopupTip);
//
// Opening a window that is open further down closes all above it. docs/windows.md.
#pragma once

#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "game/framework/manager.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

class UIManager : public Manager<UIManager> {
 public:
  // Empty, with a log line, when its layout or class is missing. It may have closed itself already.
  Ref<UIWindow> OpenWindow(const std::string& uipath, UIWindowType windowType = UIWindowType::Normal, const Arguments& objs = {});
  template <class T>
  Ref<T> OpenWindow(const std::string& uipath, UIWindowType windowType = UIWindowType::Normal, const Arguments& objs = {}) {
    return RefCast<T>(OpenWindow(uipath, windowType, objs));
  }
  // A map: behind all windows.
  Ref<UIWindow> OpenMap(const std::string& uipath, UIWindowType windowType = UIWindowType::Normal, const Arguments& objs = {});

  bool CloseWindow(const std::string& windowName, bool destroy = false);  // hidden or destroyed; false: there is none
  void CloseAllWindows(bool destroy = false);                             // those on the stack, down to a fixed one
  void ClearAllWindows();                                                 // all there are, for good

  template <class T>
  Ref<T> GetUIWindow(const std::string& uipath) const {  // also a hidden one
    const Ref<UIWindow>* window = mMemoryWindows.Find(uipath);
    return window ? RefCast<T>(*window) : nullptr;
  }
  template <class T>
  Ref<T> FindWindow() const {  // the first of a class, also a hidden one
    for (auto& [path, window] : mMemoryWindows)
      if (Ref<T> found = RefCast<T>(window)) return found;
    return nullptr;
  }
  bool IsWindowOpen(const std::string& uipath) const;
  bool OnlyThisUIOpen(const std::vector<std::string>& uipaths) const;  // maps don't count

  void ShowLoading();
  void HideLoading();
  void SetLoadingOrderInLayerMax();  // over every window there is

  std::function<void(bool shown)> changeHud = [](bool) {};  // of the main screen; set by it

 private:
  Ref<UIWindow> Open(const std::string& uipath, UIWindowType windowType, const Arguments& objs, bool isMap);
  void Stack(const Ref<UIWindow>& window);
  void Close(const Ref<UIWindow>& window, bool destroy);
  OrderedMap<std::string, Ref<UIWindow>> mMemoryWindows;  // all that were made and not destroyed, by path
  std::vector<Ref<UIWindow>> mStackWindows;               // the latest last
  int loadingSortingOrder = 0;                            // its own, while it lies over all windows
};

}  // namespace Vantrel
