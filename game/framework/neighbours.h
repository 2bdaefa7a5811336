// What the framework asks of libraries above it. Each sets its own part when it starts; until then the answer is the safe one.
#pragma once

#include <functional>
#include <string>

#include "engine/base/clock.h"
#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

// A question or message in the shared notice window.
struct NoticeUIData {
  std::string DescString;
  std::function<void()> OKCallback;
  std::string OKButtonText;         // empty: "OK"
  bool HasCancelButton = false;
  std::function<void()> CancelCallback;
  std::string CancelButtonText;
  std::function<void()> CloseCallback;  // of the corner button
  bool HasCloseButton = true, NoTweenClose = false;
  bool IsLockSystemBack = false;    // the back key does nothing while it shows
  bool IsHighSortingOrder = false;  // over everything
  std::string Icon = "icon_bell";
  bool IsBadNews = false;           // a red mark on the icon
};

struct Neighbours {
  std::function<void()> showTransition = [] {};
  std::function<void(const NoticeUIData&)> openNotice = [](const NoticeUIData&) {};
  std::function<void(const std::string& text)> showHint = [](const std::string&) {};
  std::function<void(bool shown)> shieldInput = [](bool) {};  // a full-screen cover that swallows all taps
  std::function<void(float seconds, std::function<void()> onTimeout)> showWaiting = [](float, const std::function<void()>&) {};
  std::function<void(const std::string& path)> openWindow = [](const std::string&) {};
  std::function<void(const std::string& path)> closeWindow = [](const std::string&) {};
  std::function<bool(const std::string& path)> isWindowOpen = [](const std::string&) { return false; };
  std::function<std::int64_t()> serverTime = [] { return Time().UtcMillis(); };  // ms since 1970, as the server counts
  std::function<std::string(const std::string& term)> localise = [](const std::string& term) { return term; };
};
Neighbours& TheNeighbours();

}  // namespace Vantrel
