// A facility: whatever players tap in a hotel. Staff work it, guests wait at it.
//
// A work is started by somebody (DoWork), takes its time in the level's own clock, and ends in WorkDone. What makes goods fills a
// place with each work; the waiter empties them (Pick).
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/scene/component.h"
#include "game/level/session/level_items.h"
#include "game/level/staff/employee.h"
#include "game/map/names.h"

namespace Vantrel {

namespace Config {
struct HotelUpgradeConfig;
struct ToolsAreaConfig;
}  // namespace Config

// Whether somebody may begin to work it, and why not.
ENUM(eCanWorkReason, Max, NotEnoughMaterial, NotFoundComponent, IsWorking, NoGuest, OK, NoWork, Lock, GuestIsMoveing, InviteMusician);

struct HotelComponentData {
  const ResponseAreaConfig* areaCfg = nullptr;
  const Config::ToolsAreaConfig* toolCfg = nullptr;
  const Config::HotelUpgradeConfig* upgradeCfg = nullptr;  // of its level now
  bool isUnlock = false;
  std::vector<HotelItem> output, itemNeed;
  void UpdateOutput();
  void UpdateItemNeed();
};

class HotelBaseComponent : public Component {
  DESCRIBED(HotelBaseComponent, Component);

 public:
  // ---- made by the level's window, in this order
  void SetLayers(const Ref<Node>& back, const Ref<Node>& ui);  // its nodes further back, and among the marks
  virtual void Init(HotelComponentData data);
  virtual void OnMapComponentsInited() {}                       // all facilities exist: look up those it belongs to
  virtual void Dispose();

  // ---- its rows
  int BaseAreaId() const;                       // of its place
  int ToolId() const;                           // of its kind: what is upgraded
  int PointNodeID() const;                      // where staff stand to work it
  int ShadowNodeId() const;                     // a second point, such as the place inside; else the first
  int ToolSource() const;                       // the place that supplies its material; 0: the worker brings it
  int DependOnArea() const;
  const std::string& HungNode() const;
  int Level() const;
  float Patience() const;                       // seconds that it adds to a guest's first step
  int Slots() const;
  float TimeLast() const;
  bool IsAutoWork() const;
  bool IsUnlock() const { return data_.isUnlock; }
  bool IsNeedMaterial() const { return !data_.itemNeed.empty(); }
  const std::vector<HotelItem>& Output() const { return data_.output; }
  const std::vector<HotelItem>& ItemNeed() const { return data_.itemNeed; }
  const HotelComponentData& Data() const { return data_; }
  eHotelComponentType CType = eHotelComponentType::Tool;
  virtual EmployeeType WorkerType() const { return workerType_; }

  // ---- work
  virtual eCanWorkReason CanWork(const Ref<Employee>& worker);
  bool DoWork(const Ref<Employee>& worker);     // false: it can't
  virtual void StopWork();                      // without its result
  void FinishNow();                             // with the next tick
  virtual HotelItem Pick();                     // one of what it has made; empty: none
  int Count() const;                            // ready
  void SetCount(int count);
  bool IsWorking() const { return working_; }
  Ref<Employee> Worker;
  HotelItem CurNeedItem;                        // what the last CanWork missed
  std::shared_ptr<HotelServiceData> CurNeedTool;
  virtual void PlayEmployeeWork(const Ref<Employee>& worker);
  virtual bool IsNeedSupply() const { return false; }
  virtual void ReceivedSupply() {}

  // ---- the level
  virtual void Tick(float seconds);
  virtual void Reset();
  virtual void Pause();
  virtual void Resume();
  virtual bool OnBtnClick(bool doScale);        // false: it isn't open yet
  void ChangeWorkTimer(bool isHighClass);       // looks faster, while the booster lasts

  // ---- marks over it
  void ShowStep(const std::string& text, bool showAnim);  // its number in a queue of errands
  void HideStep();
  void ShowRest(bool shown = true);
  void PlayHint();
  void RefreshOutput();

  // ---- upgrades
  virtual void ShowUnlockAnim();
  virtual void ShowUpgradeAnim();
  void Upgrade();                               // takes its row and look of now
  void UpgradeOutput();
  void UpdateItemNeed();

 protected:
  virtual eCanWorkReason CheckCanWork(const Ref<Employee>& /*worker*/) { return eCanWorkReason::OK; }
  virtual void WorkStart(const Ref<Employee>& worker);
  virtual void WorkDone();
  virtual void OnUpgrade() {}
  virtual void OnInitData(const Ref<Node>& /*levelNode*/, const Ref<Node>& /*backLevelNode*/) {}
  virtual void ShowWorkAnim();
  virtual void ShowFinishAnim();
  Ref<Node> FindObject(std::string_view name) const;  // in its look of now, behind it, or among its marks

  HotelComponentData data_;
  EmployeeType workerType_ = EmployeeType::RECEPTIONIST;

 private:
  bool working_ = false;
};

class HotelComponent : public HotelBaseComponent {  // makes goods: a bar, a linen shelf
  DESCRIBED(HotelComponent, HotelBaseComponent);

 public:
  void Init(HotelComponentData data) override;
};

}  // namespace Vantrel
