#pragma once
// The tables of the three order events. A run may bring its own. Every "OpenTime" is in minutes.
// A row's "Level" is the highest level that it serves; the last row serves all beyond.

#include "activity/ActivityTables.h"
#include "framework/OrderedMap.h"

namespace OrderEvents {

// Only the first row counts.
struct LimitTimeOrderSetting : TableBase {
  int Id = 0;
  int OpenTime = 0;
  FIELDS(LimitTimeOrderSetting, Id, OpenTime)
};

struct LimitTimeOrderConfig : TableBase {
  int Id = 0;  // becomes the order's origin, so no other table of orders may have it
  int Level = 0;
  ListColumn<int> MinDifficulty, MaxDifficulty;  // a range for each item
  ListColumn<int> RewardIds, RewardNums;         // beside the coins; the card shows the first
  FIELDS(LimitTimeOrderConfig, Id, Level, MinDifficulty, MaxDifficulty, RewardIds, RewardNums)
};

struct TimeOrderLineGroup : TableBase {
  int Id = 0;
  int Level = 0;
  ListColumn<int> OrderIds;               // rows of TimeOrderLineConfig; the window has room for five
  ListColumn<int> RewardIds, RewardNums;  // after the last order; the card shows the first
  FIELDS(TimeOrderLineGroup, Id, Level, OrderIds, RewardIds, RewardNums)
};

struct TimeOrderLineConfig : TableBase {
  int Id = 0;                                    // becomes the order's origin, so no other table of orders may have it
  ListColumn<int> MinDifficulty, MaxDifficulty;  // a range for each item
  int OpenTime = 0;
  FIELDS(TimeOrderLineConfig, Id, MinDifficulty, MaxDifficulty, OpenTime)
};

// Only the first row counts.
struct CrazeOrderSetting : TableBase {
  int Id = 0;
  int OpenTime = 0;  // for all orders together
  FIELDS(CrazeOrderSetting, Id, OpenTime)
};

// The orders of one stage, for one level.
struct CrazeOrderConfig : TableBase {
  int Id = 0;
  int Level = 0;
  int Stage = 0;
  int MinDifficulty = 0, MaxDifficulty = 0;
  int CoinFactor = 0;  // percent of the item's price
  FIELDS(CrazeOrderConfig, Id, Level, Stage, MinDifficulty, MaxDifficulty, CoinFactor)
};

// The window has room for five.
struct CrazeStageConfig : TableBase {
  int Id = 0;        // 1, 2, 3 ...
  int OrderNum = 0;  // the orders of this stage and all before it
  ListColumn<int> RewardIds, RewardNums;
  FIELDS(CrazeStageConfig, Id, OrderNum, RewardIds, RewardNums)
};

// What a row pays beside the coins of its orders.
template <class Row> std::vector<ResData> GiftsOf(const Row& row) { return RewardsOf(row.RewardIds, row.RewardNums); }

// The one that a card has room for; id 0 without any.
template <class Row> ResData FirstGiftOf(const Row& row) {
  const auto gifts = GiftsOf(row);
  return gifts.empty() ? ResData() : gifts.front();
}

}  // namespace OrderEvents

class LimitTimeOrderConfigManager : public TableTrimSingleton<LimitTimeOrderConfigManager> {
 public:
  LimitTimeOrderConfigManager();

  Table<OrderEvents::LimitTimeOrderSetting> LimitTimeOrderSettingList{this, "limittimeordersetting"};
  Table<OrderEvents::LimitTimeOrderConfig> LimitTimeOrderConfigList{this, "limittimeorderconfig"};

  // Of rows with one level in succession only the first is ever offered. None from an empty table.
  const OrderEvents::LimitTimeOrderConfig* OfferFor(int level) const;
};

class LimitOrderLineConfigManager : public TableTrimSingleton<LimitOrderLineConfigManager> {
 public:
  LimitOrderLineConfigManager();

  Table<OrderEvents::TimeOrderLineGroup> TimeOrderLineGroupList{this, "timeorderlinegroup"};
  Table<OrderEvents::TimeOrderLineConfig> TimeOrderLineConfigList{this, "timeorderlineconfig"};

  const OrderEvents::TimeOrderLineGroup* LineFor(int level) const;  // none from an empty table
};

class CrazeOrderConfigManager : public TableTrimSingleton<CrazeOrderConfigManager> {
 public:
  using Rows = std::vector<const OrderEvents::CrazeOrderConfig*>;

  CrazeOrderConfigManager();

  Table<OrderEvents::CrazeOrderSetting> CrazeOrderSettingList{this, "crazeordersetting"};
  Table<OrderEvents::CrazeOrderConfig> CrazeOrderConfigList{this, "crazeorderconfig"};
  Table<OrderEvents::CrazeStageConfig> CrazeStageConfigList{this, "crazestageconfig"};

  int AdaptOrderLevel(int level) const;  // the "Level" of the rows that serve this one; 0 from an empty table
  Rows GetOrderConfig(int level) const;  // those with exactly this "Level"
  int TotalOrderNum() const;             // at which the last stage is full

 private:
  void Trim() override;

  OrderedMap<int, Rows> orderTrimConfigs_;  // by level, in the order of their first mention
};
