// JSON under the type description: no tree in between. For JSON without a known shape include <nlohmann/json.hpp> in the
// source file that needs it and use nlohmann::ordered_json.
#pragma once

#include "engine/base/describe.h"

namespace engine {

void WriteJson(const Type& type, const void* object, std::string& out);  // compact, members in declared order

struct JsonResult {
  std::string error;  // "" when the text was read to its end
  std::size_t at = 0;  // the error's place in the text
  struct Key {
    std::string path;
    std::size_t at;
    const Type* type;  // that has no such key
  };
  std::vector<Key> unknown;  // an error in authored files
  explicit operator bool() const { return error.empty(); }
};
// Fills what the text names and keeps the rest; null is skipped, lists grow. After an error the object is half filled: load
// into a fresh one.
JsonResult ReadJson(const Type& type, void* object, std::string_view json);

// Everything that is wrong with a file that people write, a line each: "fonts/fonts.json:12: there is no key flie, did you mean
// file"; "" when nothing is.
std::string Mistakes(std::string_view file, std::string_view json, const JsonResult& result);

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

// An asset that people write. Its mistakes are logged; false when it is missing or damaged.
bool LoadJson(const Type& type, void* object, std::string_view path);
template <class T>
bool LoadJson(T& object, std::string_view path) {
  return LoadJson(TypeOf<T>(), &object, path);
}

}  // namespace engine
