// JSON under the type description: no tree in between. For JSON without a known shape include <nlohmann/json.hpp> in the
// source file that needs it and use nlohmann::ordered_json.
#pragma once

#include "engine/base/describe.h"

namespace engine {

void WriteJson(const Type& type, const void* object, std::string& out);  // compact, members in declared order

struct JsonResult {
  std::string error;                 // "" when the text was read to its end
  std::vector<std::string> unknown;  // paths of keys that the type doesn't have: an error in authored files
  explicit operator bool() const { return error.empty(); }
};
// Fills what the text names and keeps the rest; null is skipped, lists grow. After an error the object is half filled: load
// into a fresh one.
JsonResult ReadJson(const Type& type, void* object, std::string_view json);

template <class T>
std::string ToJson(const T& object) {
  std::string out;
  WriteJson(TypeOf<T>(), &object, out);
  return out;
}
template <class T>
JsonResult FromJson(T& object, std::string_view json) {
  return ReadJson(TypeOf<T>(), &object, json);
}

}  // namespace engine
