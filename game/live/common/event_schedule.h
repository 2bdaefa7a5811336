// An event's progress beside the windows of a level: the bar runs from what it was to what it is; a full one turns the gift over.
//
//   class RoseSchedule : public EventSchedule { ... void ShowProgress(float share) override; void ShowResult() override; };
//   schedule->Run(0.3f, 0.7f);
#pragma once

#include "engine/scene/component_class.h"

namespace Vantrel {
using namespace engine;

class EventSchedule : public Component {
  DESCRIBED(EventSchedule, Component);
  METHOD(exchange);

 public:
  void exchange() { ShowResult(); }  // told by the clip, while the gift stands on its edge
  void OnFrame(float seconds) override;

 protected:
  void Run(float from, float to, float seconds = 1.4f);  // from == to: shows it at once
  virtual void ShowProgress(float share);  // 0 .. 1
  virtual void ShowResult() {}  // once it has arrived
  void ShowFull(bool isFull) const;

 private:
  float shown_ = 0, to_ = 0, speed_ = 0;  // a second; 0: it has arrived
};

}  // namespace Vantrel
