#pragma once
// What the tables of several live events have in common.

#include "config/tables/Table.h"
#include "framework/ResData.h"

// The rewards of two columns, position by position. An id without a count is none.
inline std::vector<ResData> RewardsOf(const std::vector<int>& ids, const std::vector<int>& counts) {
  std::vector<ResData> rewards;
  for (std::size_t i = 0; i < std::min(ids.size(), counts.size()); ++i)
    if (counts[i] > 0) rewards.push_back({ids[i], counts[i]});
  return rewards;
}

// The rewards of a row with the columns "RewardId" and "RewardNum".
template <class Row> std::vector<ResData> RewardsOf(const Row& row) { return RewardsOf(row.RewardId, row.RewardNum); }

// Of a table of settings. An empty table reads like a blank row.
template <class Row> const Row& FirstRowOf(const Table<Row>& table) {
  static const Row blank;
  return table.empty() ? blank : table[0];
}
