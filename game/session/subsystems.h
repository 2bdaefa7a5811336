// Small long-lived services of the game. Their place in the order of all stands in game/framework/game.cpp.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/signal.h"
#include "engine/scene/node.h"
#include "game/framework/subsystem.h"

namespace Vantrel {
using namespace engine;

// Why the player left for a moment, and what waits for the return. Both hold for one absence.
enum class PauseReasonMask : std::uint8_t { BindFacebook = 1, LikeUs = 2, RateUs = 4, Pay = 8, Share = 16 };
class GamePauseManager : public GlobalSystem<GamePauseManager>, public IOnApplicationPause {
 public:
  void RegisterPauseReason(PauseReasonMask reason) { reasons_ |= static_cast<std::uint8_t>(reason); }
  void AddCallback(std::function<void()> callback) { callbacks_.push_back(std::move(callback)); }  // once, at the return
  void OnApplicationPause(bool pause) override;

 private:
  std::uint8_t reasons_ = 0;
  std::vector<std::function<void()>> callbacks_;
  std::int64_t leftAt_ = 0;
};

// Templates of the shop's cells, loaded ahead for a shop that opens at once.
ENUM(TemplateName, UIShopBaseBundleItem, UIShopBaseCommodityItem, UIShopBaseCommodityAbbreviationItem,
     UIShopBaseBundleCommodityItem1, UIShopTimeLimitedActivityBundleItem1, UIShopTimeLimitedActivityBundleItem2);
class PreloadSubSystem : public GlobalSystem<PreloadSubSystem> {
 public:
  void PreloadAsset();
  Ref<Node> GetTemplate(TemplateName name) const;  // empty when it wasn't loaded
  int ExceptTag() const;
  void SetExceptTag(int tag);

 private:
  std::unordered_map<TemplateName, Ref<Node>> templates_;
};

// Whether a letter waits that the player hasn't opened.
class RedSpotSystem : public GlobalSystem<RedSpotSystem> {
 public:
  Signal<bool> DlgtHasRedSpotEmail;
  void SetEmailRedSpot(const std::vector<std::string>& mailIds);  // all letters there are
  void GetEmailRedSpot() const;                                   // tells it once more

 private:
  bool unread_ = false;
};

// What nodes of the scene stand for.
enum class GameInfoType { Unit, MatNode };
struct GameplayInfo {
  int id;
  GameInfoType type;
};
class GameplayInfoManager : public GlobalSystem<GameplayInfoManager> {
 public:
  void Register(const Ref<Node>& node, GameplayInfo info) { infos_[node.get()] = {node, info}; }
  void UnRegister(const Ref<Node>& node) { infos_.erase(node.get()); }
  const GameplayInfo* QueryByTransform(Ref<Node> node, int queryDeep) const;  // of it or the nearest above it, so many looked at

 private:
  struct Known {
    Weak<Node> node;  // another one may lie in its memory later
    GameplayInfo info;
  };
  std::unordered_map<const Node*, Known> infos_;
};

}  // namespace Vantrel
