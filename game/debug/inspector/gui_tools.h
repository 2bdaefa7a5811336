// The rows of the inspector: a caption, whose column ends at the same place at every depth, and something to read or to edit.
// Widths are pixels of a screen that is 720 high.
#pragma once

#include <string>

namespace Vantrel::GUITools {

inline int labelWidth = 250, indentOffset = 15;
inline int indentLevel = 0;
float Units(float units);  // in pixels of this screen

class Indent {
 public:
  Indent() { ++indentLevel; }
  ~Indent() { --indentLevel; }
  Indent(const Indent&) = delete;
};

class Id {  // what is drawn while it lives is told by it from other rows with the same captions
 public:
  explicit Id(const std::string& path);
  ~Id();
  Id(const Id&) = delete;
};

bool Foldout(bool open, const std::string& caption);  // whether it is open now
void Label(const std::string& caption);
void Text(const std::string& text);  // behind what was drawn last
void Warning(const std::string& text);

enum class Takes { EachLetter, Enter };
bool TextField(const std::string& caption, std::string& text, Takes when = Takes::EachLetter);  // true: another one was typed
bool Toggle(const std::string& caption, bool& value);
bool SmallButton(const char* caption);

}  // namespace Vantrel::GUITools
