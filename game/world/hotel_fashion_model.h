// What the staff can wear, since when and until when, and what they wear now. Outfit 0 stands for their own clothes.
//
// It tells FashionEventConst::Gain and TakeOn.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/framework/manager.h"
#include "game/sdk/storage/records/hotel_map.h"
#include "game/world/employee_type.h"

namespace Vantrel {

namespace Config {
struct HotelFashionConfig;
}

class HotelFashionModel : public Manager<HotelFashionModel> {
 public:
  enum class FashionOrigin { Christmas2020 = 10, Valentine2021 = 11 };

  void Init();  // each time the hotel is entered
  std::string GetSpineName(EmployeeType staff) const;  // the template in Character/ of what they wear

  bool IsOwned(int id);
  bool IsOn(int id) const;
  std::int64_t TimeLeft(int id);  // seconds; 0 also for one that is owned for good
  bool HasTimeLeft(int id) { return TimeLeft(id) > 0; }
  std::string TimeLeftString(int id);
  void AddFashion(int id, int seconds);  // below 1: for good
  void TakeOn(EmployeeType staff, int id);

  const Config::HotelFashionConfig* GetConfig(int id) const;
  std::vector<const Config::HotelFashionConfig*> GetConfigs(EmployeeType staff) const;
  int GetMaxCount() const;  // of outfits for one of them
  std::string GetIcon(int id);
  std::shared_ptr<StorageHotelFashionItem> GetItemData(int id) const;

  void RedCheck() const;  // the mark of new outfits
  void RedClear();
  static bool IsOriginAvailable(FashionOrigin origin);  // the event that has it
  static void JumpToOrigin(FashionOrigin origin);

  void OnFrame(float deltaTime) override;

 private:
  void TimeCheck();
  std::int64_t TimeLeft(StorageHotelFashionItem& item);
  float lastTime_ = 0;
};

}  // namespace Vantrel
