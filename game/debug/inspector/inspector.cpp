#include "game/debug/inspector/inspector.h"

#include <algorithm>

#include "game/debug/inspector/gui_tools.h"
#include "game/sdk/storage/record.h"

namespace Vantrel {

// Records tell of their own changes; a plain value or a list of them is told of by the record that it stands in.
static bool TellsItself(const Type& type) { return type.element ? TellsItself(*type.element) : type.kind == Kind::Record; }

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
  VisualizerBase& visualizer = GetVisualizer(*value.type);
  bool open = visualizer.AlwaysShowChildren();
  bool changed = InspectRow(path, [&] {
    if (visualizer.HasChildren() && !open) {
      bool& isOpen = isFoldout[path];
      open = isOpen = GUITools::Foldout(isOpen, name);
    } else if (value.fixed) {
      GUITools::Label(name);
      GUITools::Text(TextOf(*value.type, value.data));
      return false;
    }
    return visualizer.InspectSelf(*this, name, value);
  });
  if (open) {
    GUITools::Indent indent;
    changed |= visualizer.InspectChildren(*this, path, value);
  }
  return changed;
}

bool Inspector::InspectRow(const std::string& path, const std::function<bool()>& draw) {
  GUITools::Id id(path);
  refusal_.clear();
  const bool changed = draw();
  if (!refusal_.empty()) refused_ = {path, refusal_};
  else if (changed) refused_ = {};
  if (refused_.row == path) GUITools::Warning(refused_.why);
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
