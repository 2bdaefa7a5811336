// News of the pass. At most one a day opens by itself.
#pragma once

#include <functional>

#include "game/ui/windows/ui_window.h"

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

#define PASS_NOTICE(Class, path) \
  class Class : public PassNotice { \
    DESCRIBED(Class, PassNotice); \
\
   public: \
    static constexpr WindowPath kWindow{path, UIWindowType::PopupTip};

PASS_NOTICE(BattlePassStartNoticeController, "EventEaster/BattlePassStartNotice")  // it has begun
};
PASS_NOTICE(BattlePassComingToAnEndNoticeController, "EventEaster/BattlePassComingToAnEndNotice")
}
;
PASS_NOTICE(BattlePassLoginUIController, "EventEaster/BattlePassLoginUI")  // the way into the room
void OnOpenWindow(const Arguments& args) override;
void GoOn() override;
}
;
PASS_NOTICE(BattlePassChaseNoticeController, "EventEaster/BattlePassChaseNotice")  // lucky days
std::string TimeLeft() const override;
bool GoesOn() const override { return false; }
}
;
PASS_NOTICE(BattlePassEndNoticeController, "EventEaster/BattlePassEndNotice")  // it is over, and presents may wait
void OnOpenWindow(const Arguments& args) override;
bool GoesOn() const override;
}
;
PASS_NOTICE(BattlePassEndController, "Common/BattlePassEnd")  // it ended while the player was away
bool GoesOn() const override { return false; }
}
;
#undef PASS_NOTICE

class BattlePassWarningController : public UIWindowController {  // eggs of the running level would be lost
  DESCRIBED(BattlePassWarningController, UIWindowController);

 public:
  static constexpr WindowPath kWindow{"EventEaster/BattlePassWarning"};
  void Show(int eggs, std::function<void()> quit, std::function<void()> stay);
  void PrivateAwake() override;

 private:
  void Leave(const std::function<void()>& then);
  std::function<void()> quit_, stay_;
};

}  // namespace Vantrel
