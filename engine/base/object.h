// Counted handles to things that can die before the last reference to them is gone.
//
// A node, component or tween that was destroyed tests as missing at once, and stays readable while anybody holds a Ref to
// it. Children refer to their owner by Weak, so that the two don't keep each other's memory for ever.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace engine {

// Thrown where something that is needed isn't there; the loop logs it and goes on.
struct Missing : std::runtime_error {
  using std::runtime_error::runtime_error;
};
[[noreturn]] void ThrowMissing(const std::type_info& type);
std::string TypeName(const std::type_info& type);  // "game::Guest"

// Lives on the main loop only.
class Object {
 public:
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;
  bool Alive() const { return alive_; }
  // They come and go while a level runs: the memory of one that has gone serves the next of its size.
  static void* operator new(std::size_t size);
  static void operator delete(void* memory, std::size_t size);

 protected:
  Object() = default;
  virtual ~Object();
  void Die() { alive_ = false; }

 private:
  friend struct ObjectCount;
  friend struct LifeNote;
  std::uint32_t references_ = 0;
  bool alive_ = true;
  struct LifeNote* note_ = nullptr;
};

// What Weak handles share: outlives the object and knows whether it is still in memory.
struct LifeNote {
  Object* object;
  std::uint32_t references = 1;  // the object's own
  static LifeNote* Of(Object* object);
  static void Drop(LifeNote* note) {
    if (note && --note->references == 0) delete note;
  }
};

struct ObjectCount {
  static void Add(Object* o) {
    if (o) ++o->references_;
  }
  static void Drop(Object* o) {
    if (o && --o->references_ == 0) delete o;
  }
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : object_(object) { ObjectCount::Add(object_); }
  Ref(const Ref& o) : object_(o.object_) { ObjectCount::Add(object_); }
  Ref(Ref&& o) noexcept : object_(o.object_) { o.object_ = nullptr; }
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(const Ref<U>& o) : Ref(static_cast<T*>(o.get())) {}
  ~Ref() { ObjectCount::Drop(object_); }
  Ref& operator=(Ref o) noexcept {
    Object* before = object_;
    object_ = o.object_;
    o.object_ = before;
    return *this;
  }

  explicit operator bool() const { return object_ && object_->Alive(); }  // does it exist?
  T* get() const { return static_cast<T*>(object_); }                     // also when dead; nullptr when empty
  T* operator->() const {
    if (!object_) [[unlikely]]
      ThrowMissing(typeid(T));
    return static_cast<T*>(object_);
  }
  T& operator*() const { return *operator->(); }

  friend bool operator==(const Ref& a, const Ref& b) { return a.object_ == b.object_; }
  bool operator==(std::nullptr_t) const = delete;  // ask "does it exist?" instead

 private:
  Object* object_ = nullptr;  // not T*, so that a header can hold Refs to classes that it only names
};

template <class To, class From>
Ref<To> RefCast(const Ref<From>& from) {
  return dynamic_cast<To*>(from.get());
}

template <class T>
class Weak {
 public:
  Weak() = default;
  Weak(std::nullptr_t) {}
  Weak(T* object) : note_(LifeNote::Of(object)) { Add(); }
  Weak(const Ref<T>& ref) : Weak(ref.get()) {}
  Weak(const Weak& o) : note_(o.note_) { Add(); }
  Weak(Weak&& o) noexcept : note_(o.note_) { o.note_ = nullptr; }
  ~Weak() { LifeNote::Drop(note_); }
  Weak& operator=(Weak o) noexcept {
    LifeNote* before = note_;
    note_ = o.note_;
    o.note_ = before;
    return *this;
  }

  explicit operator bool() const { return note_ && note_->object && note_->object->Alive(); }
  Ref<T> Lock() const { return note_ ? static_cast<T*>(note_->object) : nullptr; }  // empty once the memory is gone
  Ref<T> operator->() const { return Lock(); }
  friend bool operator==(const Weak& a, const Weak& b) { return a.note_ == b.note_; }

 private:
  void Add() {
    if (note_) ++note_->references;
  }
  LifeNote* note_ = nullptr;
};

}  // namespace engine
