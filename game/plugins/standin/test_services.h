// How the services behave that stand in for those of a phone: films, accounts, attribution, remote configuration, links. Tests and
// developers change it while the game runs.
//
//   testServices.fills = 0;  // no network has a film any more
//
// All that the game tells them stands in DataFolder()/services.log, a line each.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/text.h"

namespace Vantrel {
using namespace engine;

struct TestServices {
  double late = 0;           // seconds until each answer
  // films and interstitials
  double loadSeconds = 1.5;
  float fills = 0.95f, displays = 0.98f;  // how many of all loads and shows succeed
  // accounts
  bool signsIn = true;       // else Facebook is out of order
  bool sharesFriends = true; // else the player has to agree again
  // remote configuration
  bool answersFlags = true;
};
inline TestServices testServices;

void LogService(std::string_view service, std::string_view event);

// Calls back later, unless its owner has ended by then.
class Later {
 public:
  void operator()(std::function<void()> call) const {
    After(testServices.late, std::move(call));
  }  // in the next frame at the earliest
  void After(double seconds, std::function<void()> call) const;
  // A page of the game's development server; nothing: there is no network, or no such page.
  void Ask(const std::string& page, std::function<void(const std::optional<std::string>& text)> answered) const;
  template <class F>
  auto IfAlive(F call) const {  // for answers of others
    return [call = std::move(call), alive = std::weak_ptr(alive_)](auto&&... values) {
      if (!alive.expired()) call(values...);
    };
  }

 private:
  std::shared_ptr<bool> alive_ = std::make_shared<bool>();
};

}  // namespace Vantrel
