// The lovers' table, and the musician who plays for it. Each call wants something else: a dish from the waiter, a photograph by the
// receptionist, or music.
#pragma once

#include <array>
#include <vector>

#include "game/level/facilities/facility.h"

namespace Vantrel {

class Guest;

void ShowHearts(const Ref<Node>& over, bool shown);  // over a guest or a table

class LoverComponent : public HotelBaseComponent {
  DESCRIBED(LoverComponent, HotelBaseComponent);

 public:
  LoverComponent() { CType = eHotelComponentType::Lover; }
  void SetGuest(const Ref<Guest>& guest);  // has come to the table
  void OnGuestCallService();  // who is next to be served may have changed
  void SetItemOnTable(const Picture& item);
  void OnDoneService(const Ref<Guest>& guest);
  bool IsNeedMusicianNow();
  void OnCalledMusician();

  EmployeeType WorkerType() const override { return wantsPhoto_ ? EmployeeType::RECEPTIONIST : EmployeeType::WAITER; }
  eCanWorkReason CanWork(const Ref<Employee>& worker) override;
  void PlayEmployeeWork(const Ref<Employee>& worker) override;
  void Reset() override;

 protected:
  void OnInitData(const Ref<Node>& look, const Ref<Node>& lookBehind) override;
  void WorkStart(const Ref<Employee>& worker) override;
  void WorkDone() override;

 private:
  Ref<Guest> Caller();  // and notes what it wants
  void ShowLove(bool shown);
  std::vector<Ref<Guest>> lovers_;
  std::array<Ref<Guest>, 2> seats_;
  Ref<Image> dish_;
  Ref<Tween> loves_;
  bool wantsPhoto_ = false;
};

class MusicianComponent : public HotelBaseComponent {
  DESCRIBED(MusicianComponent, HotelBaseComponent);

 public:
  MusicianComponent() { CType = eHotelComponentType::Musician; }
  void Reset() override;
  void Pause() override;
  void Resume() override;
  void PlayEmployeeWork(const Ref<Employee>& worker) override;

 protected:
  void OnUpgrade() override { BringBack(); }
  eCanWorkReason CheckCanWork(const Ref<Employee>& worker) override;
  void WorkStart(const Ref<Employee>& worker) override;
  void WorkDone() override;

 private:
  void BringBack();
  Ref<Tween> show_;
  bool away_ = false;
};

}  // namespace Vantrel
