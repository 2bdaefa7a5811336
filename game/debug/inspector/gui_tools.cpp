#include "game/debug/inspector/gui_tools.h"

#include <imgui.h>
#include <imgui_stdlib.h>

#include <algorithm>

namespace Vantrel::GUITools {

static float LabelEnd() { return Units(static_cast<float>(labelWidth)); }
static float ToIndent() {
  const float at = Units(static_cast<float>(indentLevel * indentOffset));
  ImGui::SetCursorPosX(ImGui::GetCursorStartPos().x + at);
  return std::max(Units(60), LabelEnd() - at);
}
static void ToControl() {
  ImGui::SameLine(std::max(LabelEnd(), Units(static_cast<float>(indentLevel * indentOffset) + 60)) + ImGui::GetCursorStartPos().x);
}

float Units(float units) { return units * ImGui::GetIO().DisplaySize.y / 720; }

Id::Id(const std::string& path) { ImGui::PushID(path.c_str()); }
Id::~Id() { ImGui::PopID(); }

bool Foldout(bool open, const std::string& caption) {
  const float width = ToIndent();
  ImGui::PushStyleVar(ImGuiStyleVar_FramePadding, {0, ImGui::GetStyle().FramePadding.y});
  ImGui::AlignTextToFramePadding();
  const bool pressed =
      ImGui::Selectable(((open ? "-  " : "+ ") + caption + "###Foldout").c_str(), false, 0, {width, ImGui::GetFrameHeight()});
  ImGui::PopStyleVar();
  return open != pressed;
}

void Label(const std::string& caption) {
  const float width = ToIndent();
  const ImVec2 at = ImGui::GetCursorScreenPos();
  ImGui::AlignTextToFramePadding();
  ImGui::PushClipRect(at, {at.x + width - Units(6), at.y + ImGui::GetFrameHeight()}, true);
  ImGui::TextUnformatted(caption.data(), caption.data() + caption.size());
  ImGui::PopClipRect();
}

void Text(const std::string& text) {
  ToControl();
  ImGui::AlignTextToFramePadding();
  ImGui::TextUnformatted(text.data(), text.data() + text.size());
}

void Warning(const std::string& text) {
  ToIndent();
  ImGui::PushStyleColor(ImGuiCol_Text, {1, 0.6f, 0.5f, 1});
  ImGui::TextWrapped("%s", text.c_str());
  ImGui::PopStyleColor();
}

bool TextField(const std::string& caption, std::string& text, Takes when) {
  Label(caption);
  ToControl();
  ImGui::SetNextItemWidth(-Units(34));
  static std::string typed;  // into the one that is typed into: its value may change by itself, and isn't set again each frame
  const std::string before = text;
  const bool differs = ImGui::InputText("##Text", &text, when == Takes::Enter ? ImGuiInputTextFlags_EnterReturnsTrue : 0);
  if (ImGui::IsItemActivated()) typed = before;
  return differs && (when == Takes::Enter || std::exchange(typed, text) != text);
}

bool Toggle(const std::string& caption, bool& value) {
  Label(caption);
  ToControl();
  return ImGui::Checkbox("##Toggle", &value);
}

bool SmallButton(const char* caption) {
  ImGui::SameLine(ImGui::GetContentRegionMax().x - Units(26));
  return ImGui::Button(caption, {Units(26), 0});
}

}  // namespace Vantrel::GUITools
