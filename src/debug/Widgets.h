#pragma once
// The widgets that the pages of the debug panel share. They are laid out inside ImGuiSheet::Compose.

#include "engine/core/Json.h"

namespace Widgets {

void Label(const std::string& text);  // wraps at the window's edge
void Hint(const std::string& text);   // gray, beside the widget before it
bool Button(const std::string& label, std::string_view name);
// What follows stands in the column that begins at x, or behind a label that reaches further.
void Column(float x);

// A field that tells each keystroke.
bool TextField(std::string_view name, std::string& text);
// A switch, a choice or a field, as the kind of the value asks. It gives the written form of a new value once, when the
// tester has finished entering it.
std::optional<std::string> Edit(std::string_view name, const Schema& kind, const Json& value);
std::string Written(const Schema& kind, const Json& value);

}  // namespace Widgets
