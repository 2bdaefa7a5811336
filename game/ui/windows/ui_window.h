// A window is a layout and a short class that binds its children. in_developing_controller.cpp is a whole one, and
// docs/windows.md tells the way there.
#pragma once

#include <functional>
#include <source_location>
#include <string>
#include <vector>

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "game/framework/events.h"
#include "game/framework/values/arguments.h"

namespace engine {
class Animator;
class Toggle;
class Tween;
}  // namespace engine

namespace Vantrel {

ENUM(UIWindowType,
     Normal,         // stacked: the one below is shown anew when it closes
     PopupTip,       // the same, for dialogs
     Fixed,          // HUDs, maps, the main screen: never stacked
     SystemPopupTip);

// Where the layout of a window lies, and of which kind it is. It stands in the window's class:
//   static constexpr WindowPath kWindow{"HotelUI/Notice", UIWindowType::PopupTip};
struct WindowPath {
  const char* path;  // below UI/
  UIWindowType type = UIWindowType::Normal;
};

class UIWindow : public Component {
  DESCRIBED(UIWindow, Component);

 public:
  using ClickAction = std::function<void(const Ref<Node>& clicked)>;
  using Caller = std::source_location;  // for messages

  std::string WindowName;  // the path it was opened by; known after its creation
  UIWindowType WindowType = UIWindowType::Normal;
  bool IsOpen = false;

  // ---- what a window overrides
  virtual void PrivateAwake() {}                  // once: bind children and buttons
  virtual void AddEventListener() {}              // once, after it: AddEvent
  virtual void OnOpenWindow(const Arguments&) {}  // each time it is opened, also when it is open; then its Show(...)
  virtual void OnReloadWindow() {}                // the window above it has closed
  virtual void OnCloseWindow(bool /*destroy*/) {}
  virtual void Tick(float) {}                     // each frame while it is shown
  virtual bool HidesHud() const { return false; } // of the main screen
  virtual bool IsMap() const { return false; }    // a view of a hotel, behind all windows

  // ---- opened and closed by UIManager
  void OpenWindow(const Arguments& args);
  void CloseWindow(bool destroy = false);
  void ReloadWindow();
  void CloseWindowWithinUIMgr(bool destroy = false);  // how a window closes itself
  // The same, after its panel has popped out or a clip has ended. It takes no more taps, and stays when it is opened again
  // meanwhile.
  void CloseWithTween(const Ref<Node>& panel, bool destroy = true);
  void CloseWithClip(const Ref<Animator>& animator, const std::string& clip, bool destroy = true);

  // A listener that lives as long as the window, hidden or not.
  template <class... T>
  void AddEvent(const EventName<T...>& event, typename EventName<T...>::Listener listener) {
    listeners_.Add(event, std::move(listener));
  }

  // The only click of the child at the path, which needs no button and no picture for it. Empty when there is no such child.
  Ref<Node> BindClick(std::string_view target, ClickAction action = nullptr, const Ref<Node>& par = nullptr, bool playAudio = true,
                      Caller caller = Caller::current());
  Ref<Node> BindClick(const Ref<Node>& widget, ClickAction action = nullptr, bool playAudio = true);
  // A button by which the window is left. When it is missing, a tap anywhere does it: nobody is stuck. The back key presses the
  // first of them that is shown.
  void BindWayOut(std::string_view target, ClickAction action, bool playAudio = true, Caller caller = Caller::current());
  void BindWayOut(std::string_view target, const char* sound, std::function<void()> action, Caller caller = Caller::current());
  virtual bool PressWayOut();  // false: it has none

  void OnCreate() override;
  void OnFrame(float seconds) override { Tick(seconds); }
  void OnDestroy() override { listeners_.RemoveAll(); }

 protected:
  void ShowUI();
  void HideUI();
  void DestroyUI();
  int Opened() const { return opened_; }  // how often it was

 private:
  std::function<void()> CloseUnlessOpened(bool destroy);  // again
  void FadeVeil(float alpha);
  EventListeners listeners_;
  std::vector<Ref<Node>> waysOut_;
  int opened_ = 0;
  Ref<Tween> veil_;
};

// For a window that is opened by its path and whose class isn't named after that ("HotelUI/Notice": NoticeController). One line
// beside the class:
//   static const WindowClass kSetting{"HotelUI/Setting", "HotelSetController"};
struct WindowClass {
  WindowClass(const char* path, const char* className);
};
std::string WindowClassOf(const std::string& path);

class UIWindowController : public UIWindow {
  DESCRIBED(UIWindowController, UIWindow);

 public:
  // Children by path. What is missing is logged and comes back empty.
  Ref<Node> GetItem(std::string_view key, const Ref<Node>& par = nullptr, Caller caller = Caller::current()) const;
  Ref<Node> TryGetItem(std::string_view key, const Ref<Node>& par = nullptr, Caller caller = Caller::current()) const;  // silent
  template <class T>
  Ref<T> GetItem(std::string_view key, const Ref<Node>& par = nullptr, Caller caller = Caller::current()) const {
    return GetItem<T>(GetItem(key, par, caller));
  }
  template <class T>
  Ref<T> GetItem(const Ref<Node>& item) const {
    Ref<T> found = item ? item->Get<T>() : nullptr;
    if (item && !found) LogMissing(item, TypeName(typeid(T)));
    return found;
  }
  void SetText(std::string_view key, const std::string& text, Caller caller = Caller::current());  // of the label there
  void SetShown(std::string_view key, bool shown, Caller caller = Caller::current());
  Ref<Toggle> BindValueChange(std::string_view key, std::function<void(bool)> onValueChanged, const Ref<Node>& par = nullptr,
                              Caller caller = Caller::current());

 private:
  void LogMissing(const Ref<Node>& item, const std::string& component) const;
};

}  // namespace Vantrel
