// The world map: the hotels of a world along their road, what each has earned meanwhile, and those that are still to be fetched.
//
//   UIManager::Instance().Open<MapSelectController>(1);       // the coast
//   UIManager::Instance().Open<MapSelectController>(2, 21);   // at the manor
#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "game/framework/events.h"
#include "game/ui/effects/effect_manager.h"
#include "game/ui/rewards/currency_bar.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

namespace Config {
struct HotelWorldMapConfig;
}
class HotelMapTimeReward;
class MapSelectController;
struct ResBundleInfo;

inline constexpr char kMapSelectAtlas[] = "MapSelect/MapSelect";

class MapSelectItemController : public Component {  // a hotel
  DESCRIBED(MapSelectItemController, Component);

 public:
  int MapId = 0;
  void Init(const Config::HotelWorldMapConfig& map, MapSelectController& window);
  Ref<Node> HookFinish() const { return node->Find("IdleGroup/Idle2"); }  // guides point at it and tap it
  void OnHookClick();      // collects what it has earned
  void OnDownClick();
  void OnSelectedItem();

  void OnCreate() override;
  void OnFrame(float seconds) override;
  void OnDestroy() override;

 private:
  void Refresh();          // its packs
  void ShowReward();
  void ShowLevels();
  void OnDownload(std::shared_ptr<ResBundleInfo> packs);
  Ref<Node> Group() const { return node->Find(isOpen_ ? "CompletGroup" : "LockGroup"); }

  const Config::HotelWorldMapConfig* map_ = nullptr;
  MapSelectController* window_ = nullptr;  // that this lies in
  HotelMapTimeReward* Reward() const;  // nullptr: it has none
  EffectManager::Flights flights_;
  EventListeners listeners_;
  bool isOpen_ = false, isAwaited_ = false;  // the player has asked for its packs
  float untilRefresh_ = 0;
};

class MapSelectController : public UIWindowController {
  DESCRIBED(MapSelectController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/MapSelect"};
  void Show(int worldId = 0, int mapId = 0);  // 0: where the player is

  std::vector<Ref<MapSelectItemController>> ItemRectList;
  int TheWorldId = 0, TheMapId = 0;  // what is shown, and where it begins
  void OnSelectedMap(int mapId);
  void OnGoToPrveWorld() { Turn(-1); }
  void OnGoToNextWorld() { Turn(1); }
  void OnClickClose();
  void MoveToAssignMap(int mapId);
  Ref<UICurrencyController> Currency() const { return GetItem<UICurrencyController>("Currency"); }

  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
  void OnCloseWindow(bool) override;
  void Tick(float seconds) override;

 private:
  void Turn(int way);
  void MakeRow();
  void ShowCoins();
  void SpreadStrip();
  void KeepWaysInSight();
  Vec2 PlaceOf(int mapId, int index) const;  // on the strip
  Routine<> ShowMaps();
  Vec2 view_;                        // for which the strip is spread
  float wayOn_ = 0, wayBack_ = 0;    // on the strip, from its middle
  float untilDownload_ = 1, pause_ = 30;  // seconds
};

}  // namespace Vantrel
