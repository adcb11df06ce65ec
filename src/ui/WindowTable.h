#pragma once
// The windows that the game knows from its start, in the order of the window table.

#include <span>

#include "ui/UIManager.h"

std::span<const std::pair<std::string_view, WindowInfo>> BuiltInWindows();
