// News of the pass. At most one a day opens by itself.
#pragma once

#include "game/live/common/leave_warning.h"

namespace Vantrel {

// What all have: a picture, a clock, a button that leads on.
class PassNotice : public UIWindowController {
  DESCRIBED(PassNotice, UIWindowController);

 public:
  void PrivateAwake() override;
  void OnOpenWindow(const Arguments&) override;
  void OnCloseWindow(bool) override;
  void Tick(float seconds) override;

 protected:
  virtual std::string TimeLeft() const;
  virtual bool GoesOn() const { return true; }  // the button leads into the pass
  virtual void GoOn();

 private:
  bool goesOn_ = false;
  float sinceTime_ = 0;
};

class BattlePassStartNoticeController : public PassNotice {  // it has begun
  DESCRIBED(BattlePassStartNoticeController, PassNotice);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassStartNotice", UIWindowType::PopupTip};
};

class BattlePassComingToAnEndNoticeController : public PassNotice {  // it ends soon
  DESCRIBED(BattlePassComingToAnEndNoticeController, PassNotice);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassComingToAnEndNotice", UIWindowType::PopupTip};
};

class BattlePassLoginUIController : public PassNotice {  // the way into the room
  DESCRIBED(BattlePassLoginUIController, PassNotice);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassLoginUI", UIWindowType::PopupTip};
  void OnOpenWindow(const Arguments& args) override;
  void GoOn() override;
};

class BattlePassChaseNoticeController : public PassNotice {  // lucky days
  DESCRIBED(BattlePassChaseNoticeController, PassNotice);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassChaseNotice", UIWindowType::PopupTip};
  void OnOpenWindow(const Arguments& args) override;
  std::string TimeLeft() const override;
  bool GoesOn() const override { return false; }
};

class BattlePassEndNoticeController : public PassNotice {  // it is over, and presents may wait
  DESCRIBED(BattlePassEndNoticeController, PassNotice);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassEndNotice", UIWindowType::PopupTip};
  void OnOpenWindow(const Arguments& args) override;
  bool GoesOn() const override;
};

class BattlePassEndController : public PassNotice {  // it ended while the player was away
  DESCRIBED(BattlePassEndController, PassNotice);

 public:
  static constexpr WindowPath kWindow{"Common/BattlePassEnd", UIWindowType::PopupTip};
  bool GoesOn() const override { return false; }
};

class BattlePassWarningController : public LeaveWarning {  // eggs of the running level would be lost
  DESCRIBED(BattlePassWarningController, LeaveWarning);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassWarning"};
};

}  // namespace Vantrel
