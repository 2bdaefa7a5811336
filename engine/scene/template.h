// Templates: windows, map scenes, effects and characters as short text files (docs/templates.md).
//
//   # a node a line, children further in; "+" adds a component
//   Notice size=720,420 + Image picture=panel_popup
//     Title at=0,150 size=600,64 + Label text=UI_notice_title
//     "OK Button" use=UI/Kit/GreenButton at=0,-130
//       ./Text + Label text=UI_button_ok        # a child that the used template has
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/node.h"

namespace engine {

struct TemplateProblem {
  std::string file;
  int line;
  std::string text;  // what is wrong, and what would have been right where that can be told
};

// Reads all it can; what is wrong is left out and told. `checksNames`: also what its fields name but isn't there, such as a
// method, a text or a clip.
Ref<Node> ReadTemplate(std::string_view file, std::string_view text, std::vector<TemplateProblem>& problems,
                       bool checksNames = false);

// The tree of "<path>.layout", in no scene: copies are made of it, and an edit of it shows in all later copies. Read once;
// empty with a log line when there is none.
Ref<Node> LoadTemplate(std::string_view path);
Ref<Node> MakeFromTemplate(std::string_view path, Ref<Node> parent);  // a copy in the scene; empty when missing
void ForgetTemplates();
void RereadTemplates();  // the files may be others now: later copies are made of them, and who holds a template keeps the old one

// A method by name, as buttons and clip events call it: onClick=OnOk, or onClick=Choose:3 with an argument.
struct Binding {
  std::string method, argument;
  // Calls it on the nearest component at or above the node that has such a METHOD; false: there is none (a log line tells).
  bool Call(const Ref<Node>& from) const;
  std::string Check(const Ref<Node>& from) const;  // "there is no METHOD OnOpne, did you mean OnOpen"; "" when there can be one
  explicit operator bool() const { return !method.empty(); }
};
bool ReadText(std::string_view text, Binding& binding);
void WriteText(const Binding& binding, std::string& out);

}  // namespace engine
