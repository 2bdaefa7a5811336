// Rewards that fly to their counters, and effects by name (a template of content/ui/HotelEffects) or path.
//
//   EffectManager::Instance().FlyRewards(101, gift->WorldPosition(), {}, 1.2f, [=] { ShowDiamonds(); });
//
// Whatever is given as `action` always runs, also when art, target or item are missing.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/framework/manager.h"
#include "game/framework/nodes/node_pool.h"
#include "game/ui/effects/effect_fly.h"
#include "game/ui/effects/fly_targets.h"

namespace Vantrel {

class EffectManager : public Manager<EffectManager> {
 public:
  using Call = std::function<void()>;
  using Flights = std::vector<Ref<EffectFly>>;  // for who wants to stop them

  // An item's icon, to the counter of such items or, where it has none, to `to`. Of diamonds, coins and energy only when `to`
  // is (0, 0). Item 200 is the coin of the player's highest world.
  Flights FlyRewards(int rewardId, Vec2 from, Vec2 to, float time, Call action = nullptr, float scale = 0.3f,
                     const Ref<Node>& endTrans = nullptr, bool playFeedback = true);
  Flights FlyDiamonds(Vec2 from, Vec2 to, float time, Call action = nullptr, const Ref<Node>& endTrans = nullptr, float delay = 0);
  Flights FlyCoins(const std::string& effPath, Vec2 from, Vec2 to, float time, Call action = nullptr,
                   const Ref<Node>& endTrans = nullptr, float delay = 0);

  // A copy of the star turns once on its way, with a trail.
  Ref<EffectFly> FlyStar(const Ref<Node>& starObj, Vec2 from, const Ref<Node>& to, float time, Call action = nullptr,
                         float scale = 1, float delayDistroy = 0);
  Ref<EffectFly> FlyRoomItemExp(Vec2 from, const Ref<Node>& to, float time, Call action = nullptr);
  std::string roomItemExpEffect = "vfx_Trail_Reputation_0";  // some rooms have another one

  // Copies of any template. Several set off one after the other, and only the first lands with a spark.
  Ref<EffectFly> FlyObject(const Ref<Node>& target, EffectData data);
  Flights FlyObjects(const Ref<Node>& target, EffectData data, int effectNum);
  // A picture of its own size with a light trail, for what flies often. A spark only where somebody receives it.
  bool FlySpriteCache(EffectData data);

  // Below a node, for so many seconds of real time.
  Ref<Node> PlayEffect(const std::string& effectName, const Ref<Node>& effectParent, float duration, bool isDestory = true,
                       Call action = nullptr);
  Ref<Node> PlayEffectCache(const std::string& effectName, const Ref<Node>& effectParent, float duration, bool isDestory = true,
                            Call action = nullptr);

  void SetEndCallback(float time, Call action);  // after so much game time

  // Something comes so many seconds from now, and the player should see it. What flies to somebody tells it by itself.
  void Arrives(float seconds);
  double AllHasArrived() const { return allHasArrived_; }  // then, and a second longer: nobody speaks before

  Ref<Node> EffectRoot();  // of all that flies, over every window
  void InitImmediately() override;
  void OnFrame(float deltaTime) override;

 private:
  Flights FlyCurrency(const char* what, const std::string& effect, FlyTarget counter, EffectData data);
  using Ended = std::function<void(const Ref<Node>& effect)>;
  Ref<Node> Show(const Ref<Node>& effect, const Ref<Node>& parent, float duration, Call action, Ended end);
  Routine<> EndAfter(float duration, Ref<Node> effect, Call action, Ended end);

  struct EndCallback {
    float delay;
    Call action;
  };
  std::vector<EndCallback> endCallbacks_;
  double allHasArrived_ = 0;
  std::unique_ptr<SimpleNodePool> pool_;
};

extern template class Manager<EffectManager>;

}  // namespace Vantrel
