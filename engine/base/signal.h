// Listeners that can be compared, and lists of them.
//
//   button->click.Add({this, &Notice::OnOk});    // silent once the notice is gone
//   button->click.Add([...] { ... });            // equal only to copies of itself: keep the Listener to remove it
#pragma once

#include <algorithm>
#include <array>
#include <atomic>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/object.h"

namespace engine {

template <class... A>
class Listener {
 public:
  Listener() = default;
  template <class T, class M>
    requires std::is_member_function_pointer_v<M>
  Listener(T* object, M method) : Listener(object, method, [object, method](A... a) { (object->*method)(a...); }) {}
  // Counts as {object, method}, whichever way it calls them.
  template <class T, class M, class F>
  Listener(T* object, M method, F call) : object_(object), call_(std::move(call)) {
    static_assert(sizeof method <= sizeof method_);
    std::memcpy(method_.data(), &method, sizeof method);
    if constexpr (std::derived_from<T, Object>) {
      life_ = Weak<Object>(object);
      hasLife_ = true;
    }
  }
  template <class F>
    requires(std::invocable<F&, A...> && !std::derived_from<std::remove_cvref_t<F>, Listener>)
  Listener(F call) : object_(NextIdentity()), call_(std::move(call)) {}

  void operator()(A... a) const {
    Ref<Object> alive = life_.Lock();  // it stays until the call is over
    if (!hasLife_ || alive) call_(a...);
  }
  bool Gone() const { return hasLife_ && !life_; }  // its object has ended: it hears nothing any more
  explicit operator bool() const { return static_cast<bool>(call_); }
  friend bool operator==(const Listener& a, const Listener& b) { return a.object_ == b.object_ && a.method_ == b.method_; }

 private:
  static const void* NextIdentity() {
    static std::atomic<std::uintptr_t> last = 1;      // any thread makes listeners
    return reinterpret_cast<const void*>(last += 2);  // odd: never the address of an object
  }
  const void* object_ = nullptr;
  std::array<char, 2 * sizeof(void*)> method_{};
  Weak<Object> life_;
  bool hasLife_ = false;
  std::function<void(A...)> call_;
};

// An ordered list: the same listener may stand in it twice, Remove takes out the last equal one, and listeners may change
// the list while it is being called (the change counts from the next call on).
template <class... A>
class Signal {
 public:
  void Add(Listener<A...> listener) { Own().push_back(std::move(listener)); }
  bool Remove(const Listener<A...>& listener) {
    if (Empty()) return false;
    List& list = Own();
    for (auto i = list.end(); i != list.begin();)
      if (*--i == listener) {
        list.erase(i);
        return true;
      }
    return false;
  }
  void Set(Listener<A...> listener) {
    Clear();
    Add(std::move(listener));
  }
  void Clear() { list_ = nullptr; }
  void DropGone() {
    auto gone = [](const Listener<A...>& listener) { return listener.Gone(); };
    if (!Empty() && std::any_of(list_->begin(), list_->end(), gone)) std::erase_if(Own(), gone);
  }
  bool Empty() const { return !list_ || list_->empty(); }
  void operator()(A... a) const {
    ForEach([&](const Listener<A...>& listener) { listener(a...); });
  }
  template <class F>
  void ForEach(F call) const {
    if (Empty()) return;
    auto snapshot = list_;
    for (const Listener<A...>& listener : *snapshot) call(listener);
  }

 private:
  using List = std::vector<Listener<A...>>;
  List& Own() {  // a call in progress keeps the list that it began with
    if (!list_) list_ = std::make_shared<List>();
    else if (list_.use_count() > 1) list_ = std::make_shared<List>(*list_);
    return *list_;
  }
  std::shared_ptr<List> list_;
};

}  // namespace engine
