#pragma once
// One machine can be several phones, each with a data folder and an id of its own.

#include <string_view>

// Before the preferences are opened. False, and nothing changes, unless the name is of letters and digits.
[[nodiscard]] bool BecomeDevice(std::string_view name);
