// The process-wide managers and models: StorageManager::Instance().SaveToLocal().
#pragma once

#include <mutex>
#include <typeinfo>

#include "engine/scene/node.h"

namespace Vantrel {
using namespace engine;

// What managers of all classes share, so that it is compiled once.
struct ManagerPlaces {
  static Component* Find(bool (*isIt)(Component*));         // one that is active in the scene or among the kept nodes
  static Ref<Node> MakeNode(const std::type_info& manager);  // every scene change keeps it
};

// T is a component with the node "<T> (Singleton)", which every scene change keeps. It is made when it is first asked for, and
// anew when it was destroyed. One that lies in the scene or among the kept nodes already is taken instead.
//
// What is asked for in many files is compiled in one: extern template class Manager<UIManager>; below the class, and the same
// without "extern" in its source file.
template <class T>
class Manager : public Component {
 public:
  static T& Instance();
  static bool Exists() { return instance_ && instance_->Alive(); }  // for what ends with the game
  virtual void InitImmediately() {}  // its set-up; not for one found in a scene

 protected:
  ~Manager() override {
    if (instance_ == this) instance_ = nullptr;
  }

 private:
  static inline std::recursive_mutex lock_;  // set-up may ask for the instance, and so may other threads later
  static inline T* instance_ = nullptr;
};

template <class T>
T& Manager<T>::Instance() {
  std::lock_guard lock(lock_);
  if (instance_ && instance_->Alive()) return *instance_;
  if (Component* found = ManagerPlaces::Find([](Component* c) { return dynamic_cast<T*>(c) != nullptr; }))
    return *(instance_ = dynamic_cast<T*>(found));
  instance_ = ManagerPlaces::MakeNode(typeid(T))->template Add<T>().get();
  instance_->InitImmediately();
  return *instance_;
}

}  // namespace Vantrel
