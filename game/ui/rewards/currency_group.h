// The counters over the player's rooms: energy, coins, diamonds and stars, each of which slides in while it matters.
//
//   CurrencyUtils::Show(TopCurrencyType::Coin | TopCurrencyType::Diamond, true, true);
//   CurrencyUtils::FlyCurrencyItem(101, icon, place, target, 0.6f, 1, [=] { Buy(); });
#pragma once

#include <array>
#include <vector>

#include "game/ui/effects/transform_fly.h"
#include "game/ui/rewards/number_text.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

enum class TopCurrencyType : int {  // a set of them
  None = 0,
  Energy = 1,
  Coin = 2,
  Diamond = 4,
  Star = 8,
  Item = 16,
  MagicWand = 32,
  AllExceptWand = 15,
  All = -1
};
constexpr TopCurrencyType operator|(TopCurrencyType a, TopCurrencyType b) {
  return static_cast<TopCurrencyType>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool IsIn(TopCurrencyType set, TopCurrencyType one) { return (static_cast<int>(set) & static_cast<int>(one)) != 0; }

class UICurrencyGroupController : public UIWindowController {
  DESCRIBED(UICurrencyGroupController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"Hotel3UI/Common/UICurrencyGroup", UIWindowType::Fixed};

  // Sets lie on each other, and the one on top is shown. A counter that leaves waits until the numbers have counted.
  void Show(TopCurrencyType set, bool playAnimation = true, bool updateNumbers = true);  // only this one
  void Push(TopCurrencyType set, bool playAnimation = true, bool updateNumbers = true);
  void Append(TopCurrencyType set) { Push(set | current_); }
  void Pop();

  // Counts to what the player has; `onFinish` comes half a second later, or at once when nothing has changed.
  void UpdateText(TopCurrencyType set, float seconds, std::function<void()> onFinish = nullptr, bool forceUpdate = false);
  void PlayEffect(TopCurrencyType set);                   // as when something arrives
  Ref<Node> GetIconTransform(TopCurrencyType type) const; // where flying icons land; empty: it has no counter
  Ref<Label> GetText(TopCurrencyType type) const;
  Ref<Node> DiamondTransform() const { return GetItem("Root/DiamondButton"); }
  void SetButtonEnabled(bool enable) { buttonEnabled_ = enable; }  // that of the energy

  void PrivateAwake() override;
  void AddEventListener() override;
  void OnOpenWindow(const Arguments&) override;
  void Tick(float seconds) override;

 private:
  struct Counter {
    TopCurrencyType type;
    Ref<Node> button, sliding, icon;
    UINumberText number;
    Ref<Tween> slide;
  };
  enum class EnergyShowType { Times, Infinite, NextAddCountDown, None };

  void ShowCurrency(TopCurrencyType set, bool playAnimation, bool updateNumbers);
  void Slide(Counter& counter, bool in);
  void UpdateEnergyLabel();
  void OnClickEnergy();
  Routine<> Later(float seconds, std::function<void()> call);
  Counter* Of(TopCurrencyType type);

  std::array<Counter, 4> counters_;
  std::vector<TopCurrencyType> sets_;  // the shown one last
  TopCurrencyType current_ = TopCurrencyType::None;
  EnergyShowType energyShows_ = EnergyShowType::None;
  float untilRefresh_ = 0;
  bool buttonEnabled_ = true;
};

namespace CurrencyUtils {

Ref<UICurrencyGroupController> OpenWindow();  // the one there is, or a new one
Ref<Node> GetTransform(TopCurrencyType type);  // where its icons land
void Show(TopCurrencyType set, bool playAnimation, bool updateNumbers);
void Append(TopCurrencyType set, std::function<void()> callback = nullptr);  // 0.1 seconds later
void Pop();
void StaticUpdate();  // all numbers at once, while it is open
void OpenAndStaticUpdate();
void AnimateUpdate(TopCurrencyType set, float seconds);

TopCurrencyType ResourceId2TopCurrencyType(int resourceId);
Ref<Node> CreateFlyTemplate(int resourceId);  // an icon to fly, in no scene
void PlayEffectAudio(int resourceId);

// A copy of `flying` flies to the target, where it arrives `scaleTo` times as large; then its counter shines and counts. `finishFly` always
// comes, at once when there is nothing that could fly.
void FlyCurrencyItem(int resourceId, const Ref<Node>& flying, Vec2 start, const Ref<Node>& target, float seconds, float scaleTo,
                     std::function<void()> finishFly);

}  // namespace CurrencyUtils

}  // namespace Vantrel
