#pragma once
// The tables of one edition of the season pass. A run may bring its own.

#include "activity/ActivityTables.h"

struct BattlePassEdition;

namespace BattlePass {

// In "RewardType_1" and "RewardType_2", beside the ids of resources and items.
enum Perk { kPoints = 1, kBonus = 2 };

// Only the first row counts. A bonus is in percent, on top of what tasks bring.
struct BattlePassConfig : TableBase {
  int Id = 0;
  int EventCoinId = 0;                        // unused
  ListColumn<int> UserShopIds;                // the products of the golden and the ultimate tier
  ListColumn<int> RewardType_1, RewardNum_1;  // what the golden tier brings at once
  ListColumn<int> RewardType_2, RewardNum_2;  // and the ultimate one
  int UltimateShopId = 0;                     // the product of the upgrade
  int UltimateSkipStep = 0;                   // levels that the upgrade skips
  int UltimateScoreMultiple = 0;              // the upgrade's bonus
  int UltimateShowHour = 0;                   // minutes after the start from which the upgrade is offered
  int LoopRewardScore = 0;                    // points for each box after the last level
  ListColumn<int> LoopRewardList;             // the boxes, which come in turn
  int GoldScoreMultiple = 0;                  // unused: the window names the bonus that the player has
  ListColumn<int> BuyReward;                  // a reward and its count, for the extra view
  FIELDS(BattlePassConfig, Id, EventCoinId, UserShopIds, RewardType_1, RewardNum_1, RewardType_2, RewardNum_2,
         UltimateShopId, UltimateSkipStep, UltimateScoreMultiple, UltimateShowHour, LoopRewardScore, LoopRewardList,
         GoldScoreMultiple, BuyReward)
};

struct BattlePassLoopRewardConfig : TableBase {
  int Id = 0;
  ListColumn<int> RewardId, RewardNum;
  FIELDS(BattlePassLoopRewardConfig, Id, RewardId, RewardNum)
};

// A level. The rows stand in the order of their scores.
struct BattlePassReward : TableBase {
  int Id = 0;
  ListColumn<int> NormalRewardId, NormalRewardNum;  // for everybody
  ListColumn<int> KeyRewardId, KeyRewardNum;        // for buyers
  int ExchangeItemNum = 0;                          // the score that reaches it
  FIELDS(BattlePassReward, Id, NormalRewardId, NormalRewardNum, KeyRewardId, KeyRewardNum, ExchangeItemNum)
};

// Daily tasks have the difficulties from 1 on: up to 6 for orders, and up to 3 for every other type.
enum Difficulty { kHardestDaily = 3, kHardestDailyOrders = 6, kChallenge = 9, kFixed = 100 };

struct BattlePassTask : TableBase {
  int Id = 0;
  std::string ContentKey;  // a text key; "{0}" is the goal and "{1}" the item
  std::string Image;       // "Atlas/sprite"; a task on an item shows that instead
  int Type = 0;            // a TaskType
  int Mergeid = 0;         // the item or resource that counts
  int Number = 0;          // the goal
  int Difficulty = 0;
  int Reward = 0;  // points
  FIELDS(BattlePassTask, Id, ContentKey, Image, Type, Mergeid, Number, Difficulty, Reward)
};

}  // namespace BattlePass

class BattlePassConfigManager : public TableFamily {
 public:
  static BattlePassConfigManager& Of(const BattlePassEdition& edition);
  explicit BattlePassConfigManager(std::string_view document);

  std::vector<const BattlePass::BattlePassTask*> GetTasksByDifficulty(int difficulty) const;

  Table<BattlePass::BattlePassConfig> BattlePassConfigList;
  Table<BattlePass::BattlePassLoopRewardConfig> BattlePassLoopRewardConfigList;
  Table<BattlePass::BattlePassTask> BattlePassTaskList;
  Table<BattlePass::BattlePassReward> BattlePassRewardList;
};
