/*
 * Sets up a run of the pass on small tables and lets a test play it. Begin comes first: it starts
 * the event and joins, which gives the other helpers a record to work on. Do then plays a deed,
 * and OnLevel and CellsIn read what the opened window shows.
 */
#pragma once
// What the tests of the season pass share: small tables of their own, and the deeds of a player.

#include "activity/ActivityFixture.h"
#include "activity/battlepass/BattlePassModel.h"
#include "engine/ui/Scroll.h"

// Test must bring StartEvent, Open, Pass and Find. As it is a template parameter, they are reached
// through this->, or the compiler would not look for them in the base.
template <class Test> class WithPass : public Test {
 protected:
  using Line = BattlePassModel::Line;
  static constexpr std::string_view kHomeKey = "Dc_HomeBattlePass_1", kTileKey = "Dc_GameBattlePass_1";
  // The values are the Ids of the task rows, so a new one belongs at the end, or those after it
  // shift.
  enum { kOneOrder = 1, kTwoOrders, kThreeMerges, kChallengeA, kChallengeB, kFixed };  // its tasks

  static BattlePassModel& Model(std::size_t edition = 0) { return BattlePassModel::Of(BattlePassEditions()[edition]); }
  static const BattlePassEdition::Windows& Windows() { return Model().Edition().windows; }

  // Levels so many points apart, each with a diamond for everybody and ten coins for buyers. Boxes of 7, 8 and 9
  // diamonds follow every 100 points.
  static std::string Tables(int levels = 3, int apart = 50) {
    // Level ids count from 1, and the points needed are id times apart: 50, 100 and 150 by
    // default. A comma goes before each row but the first, which keeps the JSON valid.
    std::string rows;
    for (int id = 1; id <= levels; ++id)
      rows += Format(R"({0}{{"Id": {1}, "ExchangeItemNum": {2}, "NormalRewardId": [101], "NormalRewardNum": [1],
                            "KeyRewardId": [102], "KeyRewardNum": [10]}})",
                     {id > 1 ? "," : "", id, id * apart});
    return R"({"battlepassreward": [)" + rows + R"(],
      "battlepassconfig": [{"Id": 1, "UserShopIds": [1301, 1302], "RewardType_1": [101, 1, 2], "RewardNum_1": [10, 30, 20],
        "RewardType_2": [201, 2], "RewardNum_2": [40, 50], "UltimateShopId": 1303, "UltimateSkipStep": 2,
        "UltimateScoreMultiple": 100, "UltimateShowHour": 60, "LoopRewardScore": 100, "LoopRewardList": [7, 8, 9],
        "BuyReward": [101, 10]}],
      "battlepasslooprewardconfig": [{"Id": 7, "RewardId": [101], "RewardNum": [7]},
        {"Id": 8, "RewardId": [101], "RewardNum": [8]}, {"Id": 9, "RewardId": [101], "RewardNum": [9]}],
      "battlepasstask": [)" +
           TaskRow(kOneOrder, TaskType::Serve, 1, 1) + "," + TaskRow(kTwoOrders, TaskType::Serve, 2, 2) + "," +
           TaskRow(kThreeMerges, TaskType::MergerNum, 3, 1) + "," + TaskRow(kChallengeA, TaskType::Serve, 1, 9) + "," +
           TaskRow(kChallengeB, TaskType::Serve, 1, 9) + "," + TaskRow(kFixed, TaskType::GetRes, 10, 100, 105) + "]}";
  }
  // What the task is about goes into Mergeid; only the fixed task names something, 105. Doubled
  // braces are literal ones for Format.
  static std::string TaskRow(int id, TaskType type, int goal, int difficulty, int about = 0) {
    return Format(R"({{"Id": {0}, "Type": {1}, "Number": {2}, "Difficulty": {3}, "Mergeid": {4}, "Reward": 10,
                       "ContentKey": "ui_battlepass_task_orders", "Image": "HomeAtlas/Tasks"}})",
                  {id, type, goal, difficulty, about});
  }

  // The player has left the poster.
  void Begin(const std::string& tables = Tables(), double hoursGone = 24, double hoursLeft = 72) {
    this->StartEvent("BATTLE_PASS", hoursGone, hoursLeft, tables);
    Model().Join();
  }
  // The record is dereferenced unchecked, so the run must have begun.
  static StorageBattlePass& Record() { return *Model().RecordOf({}); }
  void Do(TaskType type, int id = 1, int amount = 1) {
    RefreshBattlePassTasks(type, id, amount);
    this->Pass(0.1);
  }
  void OpenMain() {
    this->Open(Windows().main);
    this->Pass(0.7);
  }
  Node* OnLevel(int level, std::string_view part) const {
    // Levels count from 1 and cells from 0. Null means either that the list has no such cell or
    // that the part is hidden in it.
    auto* cell = this->Find("Root/Levels")->template Get<ScrollList>()->CellAt(level - 1);
    return cell && cell->Find(part)->ActiveInScene() ? cell->Find(part).get() : nullptr;
  }
  // How many copies of a list's cell are shown.
  int CellsIn(std::string_view list) const {
    return static_cast<int>(
        std::ranges::count_if(this->Find(list)->Find("Viewport/Content")->Children(), &Node::Active));
  }
};
