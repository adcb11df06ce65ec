#pragma once
// What the tables of several live events have in common.

#include "config/tables/Table.h"
#include "framework/ResData.h"

// The rewards of a row with the columns "RewardId" and "RewardNum". An id without a count is none.
template <class Row> std::vector<ResData> RewardsOf(const Row& row) {
  std::vector<ResData> rewards;
  for (std::size_t i = 0; i < std::min(row.RewardId.size(), row.RewardNum.size()); ++i)
    if (row.RewardNum[i] > 0) rewards.push_back({row.RewardId[i], row.RewardNum[i]});
  return rewards;
}
