// A chain of those who may use the back key, for a game that wants one: the first who does ends it. Ours asks before it is left
// (check_chain.h), so nobody registers this as a subsystem.
//
//   BackEventManager::Subscribe({this, &Shop::OnBack}, 10, "shop");  // void OnBack(bool& used)
#pragma once

#include <climits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/signal.h"
#include "game/framework/subsystem.h"

namespace Vantrel {
using namespace engine;

class BackEventManager : public GlobalSystem<BackEventManager>, public IInitable {
 public:
  using Handler = Listener<bool&>;  // sets it to true when the key was for it
  static constexpr int kLast = INT_MAX;

  static void Subscribe(Handler handler, int priority = kLast, std::string name = "");  // lower ones first; each once
  static void UnSubscribe(const Handler& handler, int priority = kLast);
  static void UnSubscribe(std::string_view name);

  bool ForbiddenExit = false;
  bool HandleBackAction();  // asks whether to leave the game; false: that is forbidden

  void Init() override;
  void Release() override;
  void Back();

 private:
  struct ActionItem {
    std::string name;
    int priority;
    Handler action;
  };
  static inline std::vector<ActionItem> handlers_;
};

}  // namespace Vantrel
