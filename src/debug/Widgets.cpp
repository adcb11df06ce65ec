/*
 * Wraps ImGui's widgets for the debug panel. A widget is drawn anew in each frame from the value
 * passed in, and a change comes back as the result. After drawing, the named ones report to the
 * ImGuiSheet being composed, which therefore has to exist. Edit chooses between a checkbox, a list
 * and a text field, and Written supplies the text that the last two show.
 */
#include "debug/Widgets.h"

#include <imgui.h>

#include "debug/ImGuiSheet.h"

namespace Widgets {
namespace {

constexpr std::size_t kRoomToType = 256;  // bytes

ImGuiSheet& Sheet() { return ImGuiSheet::Composing(); }

// ImGui doesn't show what follows "##" but makes the widget's id from it, so names must differ
// within a window.
std::string Hidden(std::string_view name) { return "##" + std::string(name); }

std::optional<std::string> Switch(std::string_view name, bool isOn) {
  // Checkbox flips the local copy, so isOn holds the new state below.
  const bool wasPressed = ImGui::Checkbox(Hidden(name).c_str(), &isOn);
  Sheet().NameWidget(name);
  if (!wasPressed) return std::nullopt;
  return isOn ? "true" : "false";
}

std::optional<std::string> Choice(std::string_view name, const Schema& kind, const std::string& chosen) {
  ImGui::SetNextItemWidth(-1);
  if (!ImGui::BeginCombo(Hidden(name).c_str(), chosen.c_str())) {
    // A closed list is named here, an open one is left to its entries. EndCombo may be called only
    // after BeginCombo gave true.
    Sheet().NameWidget(name);
    return std::nullopt;
  }
  std::optional<std::string> choice;
  for (auto each : kind.names) {
    // An empty name is a gap in the numbering and can't be chosen.
    if (each.empty()) continue;
    if (ImGui::Selectable(std::string(each).c_str(), each == chosen)) choice = each;
    Sheet().NameWidget(each);
  }
  ImGui::EndCombo();
  return choice;
}

std::optional<std::string> Field(std::string_view name, std::string text) {
  // A field that is left shows its value again in the same frame, so what was typed is kept here.
  static std::map<ImGuiID, std::string> typed;
  // The same hidden name under the same id stack gives the id that the input itself has.
  const auto id = ImGui::GetID(Hidden(name).c_str());
  if (TextField(name, text)) typed[id] = text;
  // These questions concern the last widget drawn, so nothing may be drawn between TextField and
  // here. Entering the field drops an old entry, and leaving it hands out the typed text once, or
  // nothing if nothing was typed.
  if (ImGui::IsItemActivated()) typed.erase(id);
  if (!ImGui::IsItemDeactivated() || !typed.contains(id)) return std::nullopt;
  return typed.extract(id).mapped();
}

}  // namespace

void Label(const std::string& text) {
  ImGui::AlignTextToFramePadding();
  ImGui::PushTextWrapPos();
  ImGui::TextUnformatted(Sheet().Letters(text));
  ImGui::PopTextWrapPos();
}

void Hint(const std::string& text) {
  ImGui::SameLine();
  ImGui::TextDisabled("%s", Sheet().Letters(text));
}

bool Button(const std::string& label, std::string_view name) {
  // The label is part of the id as well, so a button whose label changes is a new widget to ImGui.
  const auto text = label + Hidden(name);
  const bool wasPressed = ImGui::Button(Sheet().Letters(text));
  Sheet().NameWidget(name);
  return wasPressed;
}

void Column(float x) {
  ImGui::SameLine();
  // With x at 200 and a label that ends at 260, the widget stands at 260.
  ImGui::SetCursorPosX(std::max(x, ImGui::GetCursorPosX()));
}

bool TextField(std::string_view name, std::string& text) {
  auto buffer = text;
  // ImGui edits in place and can't grow the buffer, so there is room for 255 more bytes and the
  // closing zero.
  buffer.resize(text.size() + kRoomToType);
  ImGui::SetNextItemWidth(-1);
  const bool wasEdited =
      ImGui::InputText(Hidden(name).c_str(), buffer.data(), buffer.size(), ImGuiInputTextFlags_AutoSelectAll);
  Sheet().NameWidget(name);
  Sheet().Letters(buffer);
  // Through c_str the text ends at the first zero, without the padding.
  if (wasEdited) text = buffer.c_str();
  return wasEdited;
}

std::optional<std::string> Edit(std::string_view name, const Schema& kind, const Json& value) {
  if (kind.kind == Schema::Bool) return Switch(name, value.Get<bool>());
  if (!kind.names.empty()) return Choice(name, kind, Written(kind, value));
  return Field(name, Written(kind, value));
}

std::string Written(const Schema& kind, const Json& value) {
  if (value.IsText()) return value.Get<std::string>();
  // The fallback is one past the last name, so what isn't a number ends in Write. With the names
  // "Off", "" and "On", 2 gives "On" and 1 is written as a number.
  const auto number = value.Get<std::size_t>(kind.names.size());
  if (number < kind.names.size() && !kind.names[number].empty()) return std::string(kind.names[number]);
  return value.Write();
}

}  // namespace Widgets
