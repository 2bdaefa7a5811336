// Films for two diamonds or a heart of energy at any time: so many in a round, then a rest. HotelAdConfig says how many and how long.
// No button leads there yet; who makes one calls Init() when the hotel opens.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "game/config/user_groups/user_group_model.h"
#include "game/session/ticks.h"
#include "game/ui/windows/ui_window.h"

namespace Vantrel {

namespace EventEnum {
// clang-format off: one event a line
EVENT(HOTEL_FREERV_UPDATE);
EVENT(HOTEL_FREERV_Life_UPDATE);
// clang-format on
}  // namespace EventEnum

class FreeFilms : public ITickable {
 public:
  void Init();
  void Dispose();
  void Tick(float) override;

  int CD() const { return GetTerms().rest; }
  int MaxWatchCount() const { return GetTerms().films; }
  int WatchFreeRVCount() const { return GetRound().watched; }
  int LastWatchFreeRVCount() const { return MaxWatchCount() - WatchFreeRVCount(); }  // that are left
  bool InCD() const { return LeftOfRest() > 0; }
  bool CanWatch() const;
  std::string TimeStr() const;  // until the next round
  void WatchRV(std::function<void()> callback);  // called once it has paid
  virtual void GetReward() const = 0;  // the counter shows what there is now

 protected:
  struct Terms {
    int films = 0;
    int rest = INT32_MAX;  // seconds
  };
  struct Round {  // in the profile
    int watched = 0;
    std::int64_t last = 0;  // when the round before was over, in seconds since 1970
  };
  explicit FreeFilms(RewardedVideoPositionEnum place) : place_(place) {}
  virtual Terms GetTerms() const = 0;
  virtual Round GetRound() const = 0;
  virtual void SetRound(Round round) = 0;  // and tells of it
  virtual void Pay() = 0;

 private:
  std::int64_t LeftOfRest() const;
  const RewardedVideoPositionEnum place_;
};

class HotelFreeRVModel : public Manager<HotelFreeRVModel>, public FreeFilms {
 public:
  static constexpr int GetDiamondNum = 2;
  HotelFreeRVModel() : FreeFilms(RewardedVideoPositionEnum::Free) {}
  void GetReward() const override;

 private:
  Terms GetTerms() const override;
  Round GetRound() const override;
  void SetRound(Round round) override;
  void Pay() override;
};

class HotelFreeLifeRVModel : public Manager<HotelFreeLifeRVModel>, public FreeFilms {
 public:
  HotelFreeLifeRVModel() : FreeFilms(RewardedVideoPositionEnum::Life) {}
  void GetReward() const override;

 private:
  Terms GetTerms() const override;
  Round GetRound() const override;
  void SetRound(Round round) override;
  void Pay() override;
};

// Two diamonds for a film, without rounds.
class UIFreeAdsController : public UIWindowController {
  DESCRIBED(UIFreeAdsController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"HotelUI/FreeAds", UIWindowType::PopupTip};
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;

 private:
  void Refresh();
  void OnClickGO();
};

}  // namespace Vantrel
