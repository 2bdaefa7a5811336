#include "engine/base/object.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace engine {

Object::~Object() {
  if (note_) note_->object = nullptr;
  LifeNote::Drop(note_);
}

LifeNote* LifeNote::Of(Object* object) {
  if (!object) return nullptr;
  if (!object->note_) object->note_ = new LifeNote{object};
  return object->note_;
}

std::string TypeName(const std::type_info& type) {
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
  return name ? name.get() : type.name();
}

void ThrowMissing(const std::type_info& type) { throw Missing("there is no " + TypeName(type) + " where one is needed"); }

}  // namespace engine
