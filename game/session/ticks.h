// Whoever wants to hear of each frame while the session runs: ClientMgr::Instance().AddTick(this).
#pragma once

#include <vector>

#include "engine/base/object.h"

namespace Vantrel {
using namespace engine;

class TickList;

class ITickable {
 public:
  virtual void Tick(float deltaTime) = 0;  // seconds of game time

 protected:
  ITickable() = default;
  ITickable(const ITickable&) = delete;
  ITickable& operator=(const ITickable&) = delete;
  ~ITickable();  // also takes it off its list

 private:
  friend TickList;
  TickList* list_ = nullptr;
};

// In the order of adding. What one throws is logged, and the others get their tick all the same. One that removes itself makes the
// next one miss that frame.
class TickList {
 public:
  TickList() = default;
  TickList(const TickList&) = delete;
  TickList& operator=(const TickList&) = delete;
  ~TickList();
  void Add(ITickable& tickable);
  void Remove(ITickable& tickable);
  void Tick(float deltaTime);

 private:
  friend ITickable;
  struct Entry {
    ITickable* tickable;
    bool isObject;
    Weak<Object> object;  // the same, where it is a component: one that was destroyed gets no more ticks
  };
  std::vector<Entry> all_;
};

}  // namespace Vantrel
