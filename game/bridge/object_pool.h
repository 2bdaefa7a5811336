// Objects that are used again: ObjectPool::Get<Message>().Alloc(). They keep what was in them.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/log.h"

namespace Vantrel {

class IObjectPool {
 public:
  virtual ~IObjectPool() = default;
  virtual void Shrink() = 0;
};

template <class T>
class ObjectPoolImp : public IObjectPool {
 public:
  std::unique_ptr<T> Alloc() {
    if (cached_.empty()) return std::make_unique<T>();
    std::unique_ptr<T> object = std::move(cached_.back());
    cached_.pop_back();
    return object;
  }
  void Free(std::unique_ptr<T> object) {
    if (object) cached_.push_back(std::move(object));
  }
  void Shrink() override { cached_.resize(cached_.size() < 2 ? 0 : cached_.size() / 2); }
  std::size_t Count() const { return cached_.size(); }

 private:
  std::vector<std::unique_ptr<T>> cached_;
};

class ObjectPool {
 public:
  template <class T>
  static ObjectPoolImp<T>& Get() {
    static ObjectPoolImp<T>* pool = [] {
      auto made = std::make_unique<ObjectPoolImp<T>>();
      auto* kept = made.get();
      All().push_back(std::move(made));
      return kept;
    }();
    return *pool;
  }
  static void Shrink() {  // all of them, as when memory runs short
    engine::LogInfo("ObjectPool.Shrink");
    for (auto& pool : All()) pool->Shrink();
  }

 private:
  static std::vector<std::unique_ptr<IObjectPool>>& All() {
    static std::vector<std::unique_ptr<IObjectPool>> all;
    return all;
  }
};

}  // namespace Vantrel
