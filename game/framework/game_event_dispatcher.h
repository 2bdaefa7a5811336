// Events that are delivered inside the call, to listeners with exactly the arguments that are sent.
//
//   GameEventDispatcher::Instance().AddListener<int>(FashionEventConst::Gain, {this, &OutfitCell::OnGain});
//   GameEventDispatcher::Instance().Dispatch(FashionEventConst::Gain, 7);
#pragma once

#include <any>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/signal.h"
#include "game/framework/manager.h"

namespace Vantrel {

namespace FashionEventConst {
inline constexpr char Gain[] = "Fashion_Gain";      // int outfit id
inline constexpr char TakeOn[] = "Fashion_TakeOn";  // EmployeeType staff, int outfit id
}  // namespace FashionEventConst

class GameEventDispatcher : public Manager<GameEventDispatcher> {
 public:
  template <class... T>
  void AddListener(const std::string& key, Listener<T...> callback) {
    ListenersMap[key].push_back(std::move(callback));
  }
  template <class... T, class F>
    requires std::is_pointer_v<F>
  void AddListener(const std::string& key, F function) = delete;  // a free function belongs to nobody who could remove it
  template <class... T>
  void RemoveListener(const std::string& key, const Listener<T...>& callback) {
    auto found = ListenersMap.find(key);
    if (found == ListenersMap.end()) return;
    auto& list = found->second;
    for (auto i = list.end(); i != list.begin();)
      if (const auto* same = std::any_cast<Listener<T...>>(&*--i); same && *same == callback) {
        list.erase(i);
        break;
      }
    if (list.empty()) ListenersMap.erase(found);
  }
  template <class... T>
  void Dispatch(const std::string& key, T... arguments) {
    for (const std::any& listener : GetMethods(key)) {  // a snapshot: changes count from the next call on
      const auto* call = std::any_cast<Listener<T...>>(&listener);
      if (!call) {
        LogError("a listener of ", key, " takes other arguments than are sent");
        continue;
      }
      Guarded(key, [&] { (*call)(arguments...); });
    }
  }
  std::vector<std::any> GetMethods(const std::string& key) const {
    auto found = ListenersMap.find(key);
    return found == ListenersMap.end() ? std::vector<std::any>() : found->second;
  }

 private:
  std::unordered_map<std::string, std::vector<std::any>> ListenersMap;
};

}  // namespace Vantrel
