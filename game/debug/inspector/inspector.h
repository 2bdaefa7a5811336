// Looks into any described value of the running game, and changes it. Each value is a row; what it holds stands in rows below it once
// that is opened. How a value is shown is up to the visualizer of its type: visualizers.cpp, collections.cpp.
//
//   inspector.Inspect("Options", "options", ValueOf(options));
//
// What is edited is there at once. Records of the profile are told of it, so that it is saved.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "game/debug/inspector/collections.h"

namespace Vantrel {
using namespace engine;

class Inspector;

struct InspectedValue {
  const Type* type;
  void* data;
  bool fixed = false;  // it is only shown: the value itself, not what objects hold that it names
  bool stored = false;  // in the profile, which has to hear of each change
};
template <class T>
InspectedValue ValueOf(T& value) {
  return {&TypeOf<T>(), &value};
}

class VisualizerBase {
 public:
  virtual ~VisualizerBase() = default;
  virtual bool InspectSelf(Inspector& inspector, const std::string& name,
                           const InspectedValue& value) = 0;  // its row; true: changed
  virtual bool HasChildren() const { return false; }
  virtual bool AlwaysShowChildren() const { return false; }  // without a foldout
  virtual bool InspectChildren(Inspector&, const std::string& /*path*/, const InspectedValue&) { return false; }
};

struct InspectorOptions {
  DESCRIBED(InspectorOptions);
  FIELD(int, labelWidth, 250);
  FIELD(int, indentOffset, 15);
  FIELD(int, listBucketSize, 30);  // longer lists are shown in groups
  FIELD(int, showSearchAtSize, 10);
  FIELD(bool, showNonPublicFields);  // those flagged as Hidden
  FIELD(bool, sortFields);
};

class Inspector {
 public:
  Inspector();
  bool Inspect(const std::string& name, const std::string& path, const InspectedValue& value);  // true: something in it was changed
  bool InspectFields(const std::string& path, const InspectedValue& record);

  void SetVisualizer(const Type& type, std::unique_ptr<VisualizerBase> visualizer);  // in place of that of its kind
  VisualizerBase& GetVisualizer(const Type& type) const;

  // For visualizers: what `draw` draws is a row of its own. What was typed there and can't be is told below it until the next edit.
  bool InspectRow(const std::string& path, const std::function<bool()>& draw);
  void Refuse(const std::string& why) { refusal_ = why; }

  InspectorOptions options;
  std::map<std::string, bool> isFoldout;  // by path: whether it is open
  GUIContainerTools containers;

 private:
  std::map<Kind, std::unique_ptr<VisualizerBase>> kinds_;
  std::map<const Type*, std::unique_ptr<VisualizerBase>> rules_;
  std::string refusal_;  // in the row that is being drawn
  struct {
    std::string row, why;
  } refused_;
};

std::string TextOf(const Type& type, const void* value);  // of a single value
std::string NameOfObject(Object* object);  // "-": it is gone
std::string ClassNameOf(const Object& object);  // without its namespace

}  // namespace Vantrel
