/*
 * Keeps the debug rows in the order in which they are added, whether directly or as a category's
 * commands, and finds them by category and name.
 */
#include "framework/DebugRows.h"

DebugRows::Row& DebugRows::Category::Command(std::string_view name, std::string_view label,
                                             Callback<void()> run) const {
  Row& row = Instance().Add(text, name, label);
  row.run = std::move(run);
  return row;
}

const DebugRows::Row* DebugRows::Find(std::string_view category, std::string_view name) const {
  const auto found =
      std::ranges::find_if(rows_, [&](const Row& row) { return row.category == category && row.name == name; });
  return found != rows_.end() ? &*found : nullptr;
}

DebugRows::Row& DebugRows::Add(std::string_view category, std::string_view name, std::string_view label) {
  // The second row is added all the same; Find goes on returning the first.
  if (Find(category, name)) Log::Error("The debug row {0} stands twice in {1}", name, category);
  return rows_.emplace_back(
      Row{.category = std::string(category), .name = std::string(name), .label = std::string(label)});
}
