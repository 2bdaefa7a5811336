#include "game/debug/inspector/inspector.h"

#include <algorithm>

#include "game/debug/inspector/gui_tools.h"
#include "game/sdk/storage/record.h"

namespace Vantrel {

namespace {

template <class T>
class Restored {  // to what it was, also when something throws
 public:
  Restored(T& place, T value) : place_(place), before_(std::exchange(place, std::move(value))) {}
  ~Restored() { place_ = std::move(before_); }
  Restored(const Restored&) = delete;

 private:
  T& place_;
  T before_;
};

// Records tell of their own changes; a plain value or a list of them is told of by the record that it stands in.
bool TellsItself(const Type& type) { return type.element ? TellsItself(*type.element) : type.kind == Kind::Record; }

}  // namespace

void Inspector::SetVisualizer(const Type& type, std::unique_ptr<VisualizerBase> visualizer) {
  rules_[&type] = std::move(visualizer);
}

VisualizerBase& Inspector::GetVisualizer(const Type& type) const {
  auto rule = rules_.find(&type);
  return rule != rules_.end() ? *rule->second : *kinds_.at(type.kind);
}

bool Inspector::Inspect(const std::string& name, const std::string& path, const InspectedValue& value) {
  GUITools::labelWidth = options.labelWidth;
  GUITools::indentOffset = options.indentOffset;
  GUITools::Id id(path);
  VisualizerBase& visualizer = GetVisualizer(*value.type);
  const bool always = visualizer.AlwaysShowChildren() && !parentIsAlwaysShow_;
  bool open = always;
  if (visualizer.HasChildren() && !always) {
    bool& isOpen = isFoldout[path];
    open = isOpen = GUITools::Foldout(isOpen, name);
  }
  bool changed = false;
  {
    Restored row(row_, path);
    refuses_ = false;
    if (value.fixed && !visualizer.HasChildren()) GUITools::Label(name), GUITools::Text(TextOf(*value.type, value.data));
    else changed = visualizer.InspectSelf(*this, name, value);
  }
  if (changed && !refuses_) refused_ = {};
  if (refused_.row == path) GUITools::Warning(refused_.why);
  if (open) {
    Restored above(parentIsAlwaysShow_, always);
    GUITools::Indent indent;
    changed |= visualizer.InspectChildren(*this, path, value);
  }
  return changed;
}

bool Inspector::InspectFields(const std::string& path, const InspectedValue& record) {
  std::vector<std::pair<const Type*, const Member*>> fields;  // and the class that each belongs to
  auto collect = [&](auto& self, const Type& of) -> void {
    if (of.base) self(self, *of.base);
    for (const Member& field : of.members)
      if (field.type && (options.showNonPublicFields || !(field.flags & Hidden))) fields.emplace_back(&of, &field);
  };
  collect(collect, *record.type);
  if (options.sortFields)
    std::stable_sort(fields.begin(), fields.end(),
                     [](auto& a, auto& b) { return std::string_view(a.second->name) < b.second->name; });
  bool changed = false;
  for (auto [owner, field] : fields) {
    if (!Inspect(field->name, Cat(path, ".", field->name), {field->type, field->In(record.data), false, record.stored})) continue;
    changed = true;
    if (record.stored && !TellsItself(*field->type)) profileChanges.Report(owner->name, field->flags);
  }
  return changed;
}

}  // namespace Vantrel
