// The device's back key: Escape on a desktop.
#pragma once

#include "engine/base/signal.h"
#include "game/framework/manager.h"

namespace Vantrel {

class Device : public Manager<Device> {
 public:
  void AddBackButtonCallback(Listener<> action) { BackButtonCallbacks.Add(std::move(action)); }  // called in this order
  void RemoveBackButtonCallback(const Listener<>& action) { BackButtonCallbacks.Remove(action); }

  void OnFrame(float) override;

 private:
  Signal<> BackButtonCallbacks;
};

}  // namespace Vantrel
