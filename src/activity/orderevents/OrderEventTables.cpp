/*
 * Picks rows of the order events by player level. The lookups take the first level that reaches
 * the player's and fall back to the highest one, which relies on levels rising through the table.
 */
#include "activity/orderevents/OrderEventTables.h"

#include "config/tables/TableLoading.h"

using namespace OrderEvents;

LimitTimeOrderConfigManager::LimitTimeOrderConfigManager()
    : TableTrimSingleton("Configs/Activity/LimitTimeOrder/config") {}

const LimitTimeOrderConfig* LimitTimeOrderConfigManager::OfferFor(int level) const {
  const LimitTimeOrderConfig* offer = nullptr;
  for (auto& row : LimitTimeOrderConfigList) {
    // With levels 10, 20 and 20, a player at 15 gets the first row of 20. One at 25 gets it too,
    // as offer moves only when the level changes.
    if (row.Level >= level) return &row;
    if (!offer || offer->Level != row.Level) offer = &row;
  }
  return offer;
}

LimitOrderLineConfigManager::LimitOrderLineConfigManager()
    : TableTrimSingleton("Configs/Activity/LimitOrderLine/config") {}

const TimeOrderLineGroup* LimitOrderLineConfigManager::LineFor(int level) const {
  const TimeOrderLineGroup* line = nullptr;
  for (auto& row : TimeOrderLineGroupList) {
    // Unlike OfferFor, a player above all levels gets the very last row, even if several share its
    // level.
    line = &row;
    if (row.Level >= level) break;
  }
  return line;
}

CrazeOrderConfigManager::CrazeOrderConfigManager() : TableTrimSingleton("Configs/CrazeOrder/crazeorder") {}

int CrazeOrderConfigManager::AdaptOrderLevel(int level) const {
  int adapted = 0;
  for (auto& [served, rows] : orderTrimConfigs_) {
    adapted = served;
    if (served >= level) break;
  }
  return adapted;
}

// Expects a level from AdaptOrderLevel, not the player's own: with rows for 10 and 20, asking for
// 12 gives none.
CrazeOrderConfigManager::Rows CrazeOrderConfigManager::GetOrderConfig(int level) const {
  return orderTrimConfigs_.contains(level) ? orderTrimConfigs_.at(level) : Rows();
}

int CrazeOrderConfigManager::TotalOrderNum() const {
  // OrderNum is a running total, so the last stage's number is the sum.
  return CrazeStageConfigList.empty() ? 0 : CrazeStageConfigList[CrazeStageConfigList.size() - 1].OrderNum;
}

void CrazeOrderConfigManager::Trim() {
  // Without this a second call would list each row twice. The lists point into
  // CrazeOrderConfigList, so they hold only as long as its rows stay in place.
  orderTrimConfigs_.clear();
  for (auto& row : CrazeOrderConfigList) orderTrimConfigs_[row.Level].push_back(&row);
}
