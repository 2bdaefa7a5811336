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
#include "engine/ui/image.h"
#include "game/framework/events.h"
#include "game/level/session/level_items.h"
#include "game/level/staff/employee.h"
#include "game/map/names.h"

namespace Vantrel {

// Whether somebody may begin to work it, and why not.
ENUM(eCanWorkReason, Max, NotEnoughMaterial, NotFoundComponent, IsWorking, NoGuest, OK, NoWork, Lock, GuestIsMoveing,
     InviteMusician);

struct HotelComponentData {
  const Config::ResponseAreaConfig* areaCfg = nullptr;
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
  void OnDestroy() override;
  virtual void OnMapComponentsInited() {}                       // all facilities exist: look up those it belongs to

  // ---- its rows
  int BaseAreaId() const;                       // of its place
  int ToolId() const;                           // of its kind: what is upgraded
  int PointNodeID() const;                      // where staff stand to work it
  int ShadowNodeId() const;                     // a second point: the place inside, a musician's; else the first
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
  virtual bool ServesFromAfar() const { return false; }  // staff hand over what a guest waits for from some steps away

  // ---- work
  virtual eCanWorkReason CanWork(const Ref<Employee>& worker);
  bool DoWork(const Ref<Employee>& worker);     // false: it can't
  virtual void StopWork();                      // without its result
  void FinishNow();                             // with the next tick
  virtual HotelItem Pick();                     // one of what it has made; empty: none
  int Count() const;                            // ready
  void SetCount(int count);
  bool IsWorking() const { return working_; }
  bool TakesTime() const { return takes_ > 0; }  // the work that runs, or was the last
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
  void SetStepImage(const Picture& picture);              // the check beside it
  void ShowRest(bool shown = true);
  void PlayHint();
  void ShowNobodyWaits();                                 // the bell of the desk shakes
  void RefreshOutput();

  // ---- upgrades
  virtual void ShowUnlockAnim();
  virtual void ShowUpgradeAnim();
  void Upgrade();                               // takes its row and look of now
  void UpgradeOutput();
  void UpdateItemNeed();

 protected:
  virtual eCanWorkReason CheckCanWork(const Ref<Employee>& /*worker*/) { return eCanWorkReason::OK; }
  virtual void WorkStart(const Ref<Employee>& worker);  // may set workSeconds_
  virtual void WorkDone();
  virtual void OnUpgrade() {}
  virtual void OnInitData(const Ref<Node>& /*look*/, const Ref<Node>& /*lookBehind*/) {}
  virtual void ShowWorkAnim();
  virtual void ShowFinishAnim();
  void PlayLook(const char* clip);
  virtual bool OpensAt(const Config::HotelUpgradeConfig& /*row*/) const { return true; }  // once its level is that
  virtual float WorkPace() const;  // of the level's difficulty
  Ref<Node> FindObject(std::string_view name) const;  // in its look of now, behind it, or among its marks

  HotelComponentData data_;
  EmployeeType workerType_ = EmployeeType::RECEPTIONIST;
  float workSeconds_ = 0;          // of one work, before difficulty and boosters
  bool paused_ = false;
  Ref<Node> back_, ui_;

 private:
  void InitData();
  void RefuseToOpen() const;
  void ShowOutput();
  void ShowWorkTimer();
  void EndWork();
  void StopSound();
  void OnUnlock(int toolId);
  EventListeners events_;

  bool working_ = false;
  bool waitsForSource_ = false;    // it works by itself, and goes on when there is material
  float worked_ = 0, takes_ = 0;   // seconds of the running work
  int count_ = 0;                  // places filled
  std::size_t handsOut_ = 0;       // which output: that of the material used last
  int sound_ = -1;
  Ref<Node> look_, lookBehind_, shownOutput_, step_, timer_, rest_;
  Ref<Image> timerFill_;
  Ref<Animator> mainAnimator_, lookAnimator_, hint_, bell_;
};

class HotelComponent : public HotelBaseComponent {  // makes goods: a bar, a linen shelf
  DESCRIBED(HotelComponent, HotelBaseComponent);

 public:
  HotelComponent() { CType = eHotelComponentType::Tool; }

 protected:
  void OnInitData(const Ref<Node>& look, const Ref<Node>& lookBehind) override;
  void ShowWorkAnim() override;
  void ShowFinishAnim() override;

 private:
  Ref<SkeletonController> bartender_;
};

}  // namespace Vantrel
