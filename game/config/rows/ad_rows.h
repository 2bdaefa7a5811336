// Rows of the game's table file, "Configs/CommonConfig/game": when videos and other ads show. UserGroupModel has those that hold.
#pragma once

#include <string>
#include <vector>

#include "engine/base/describe.h"

namespace Vantrel::Config {

struct AdConfig {
  DESCRIBED(AdConfig);
  FIELD(int, ADSettingMaxCount);
  FIELD(int, ADSettingLevel);  // level id before which no ad shows
  FIELD(int, ADMinInterval);
  FIELD(int, ADRewardLevel);  // level id before which no video is offered
  FIELD(int, ShowAds);
  FIELD(int, ShowReward);
};

// A place for ads that nobody asked for.
struct AdSettingConfig {
  DESCRIBED(AdSettingConfig);
  FIELD(int, Id);
  FIELD(int, PlaceId);
  FIELD(std::string, Desc);
  FIELD(int, ShowInterval);
  FIELD(int, ShowAfterNewBee);
  FIELD(bool, Lock);  // never here
};

struct HotelAdConfig {
  DESCRIBED(HotelAdConfig);
  FIELD(int, AdPerLevel);
  FIELD(int, AdDeliveryTime);  // seconds that a video takes off a delivery
  FIELD(int, AdFreeCoolDown);  // seconds, after so many videos for diamonds
  FIELD(int, AdFreeCount);
  FIELD(int, AdFreeLifeCoolDown);  // the same for energy
  FIELD(int, AdFreeLifeCount);
};

// A place for videos. Those that hold are the rows of the player's user group.
struct AdRewardConfig {
  DESCRIBED(AdRewardConfig);
  FIELD(int, Id);
  FIELD(int, PlaceId);
  FIELD(std::string, Desc);
  FIELD(int, ShowInterval);  // seconds
  FIELD(int, LimitPerDay);
  FIELD(std::vector<int>, Bonus);
  FIELD(std::vector<int>, BonusWeight);
  FIELD(std::vector<int>, LimitPerDayCoEffect);  // places that count with it
};

}  // namespace Vantrel::Config
