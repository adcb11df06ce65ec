// Runs whose tables have an amount that nobody can have meant: the player gets too much, and plays on.
#include "activity/conchmusic/ConchMusicModel.h"
#include "activity/fishpond/FishPondCleanupModel.h"
#include "activity/kit/BoardActivityFixture.h"
#include "activity/shootmouse/ShootMouseModel.h"
#include "activity/treasurehunt/TreasureHuntModel.h"
#include "activity/watermelon/SummerWatermelonModel.h"
#include "ui/UIRoot.h"

namespace {

// The item that MergeSeeds merges, and that the first slip gives as an order's reward.
constexpr int kSeeds = 31001;

// Counts the node itself too, so a node without children gives 1.
int NodesBelow(const Node& node) {
  int count = 1;
  for (auto& child : node.Children()) count += NodesBelow(*child);
  return count;
}

class WrongAmountsTest : public OnOwnBoard<Playing<GameTest>, SummerWatermelonModel> {
 protected:
  // Needs the event's own board open, as both seeds are put on it and then merged.
  void MergeSeeds() {
    OpenBoard();
    Put(0, kSeeds);
    Put(1, kSeeds);
    Merge(0, 1);
  }
  // Marks the cells from 1 to kSide - 1 beforehand, so that turning in cell 0 completes the line
  // and brings its reward. The pond has to be joined and revealed first, and the token gained
  // before it is spent.
  static void FillALineOfThePond() {
    auto& pond = FishPondCleanupModel::Instance();
    pond.Join();
    pond.RevealBoard();
    for (int cell = 1; cell < pond.kSide; ++cell) pond.RecordOf({})->boards[0]->items[cell]->state = 1;
    Gain(ResourceId::Fishpond_token, 9);
    pond.TurnIn(0, /*isUseToken=*/true);
  }
};

// Starts each event with one table row that holds a huge amount, does the deed that uses it, and
// then measures three things: how many merge events were told, how much the save grew, and how
// many nodes the screen gained.
TEST_F(WrongAmountsTest, NeitherFillTheSaveNorKeepTheGameBusy) {
  constexpr std::string_view melon = "SUMMER_WATERMELON_3",
                             melons = "Configs/SummerWatermelonThree/summerwatermelonthree";
  // Each slip names the event, the document and table that the row goes into, and the deed that
  // makes the game read the amount.
  const struct {
    std::string_view type, document, table, row;
    std::function<void()> play;
  } slips[] = {{melon, melons, "orderrewardthree",
                R"({"SlotId": 100, "OrderPriceMax": [0], "RewardCardId": [31001], "RewardCardNumber": [1000000]})",
                [] { Serve(10); }},
               {melon, melons, "summerwatermelonthreefirsttimerewardconfig",
                R"({"Id": 31002, "RewardId": [20201], "RewardNum": [1000000]})", [this] { MergeSeeds(); }},
               {melon, melons, "summerwatermelonthreemergerewardconfig",
                R"({"Id": 31002, "RewardId": [20201], "RewardNum": [1000000]})", [this] { MergeSeeds(); }},
               {"DOG_HOPE", "Configs/Activity/ConchMusic/conchmusic", "conchmusicexchange",
                R"({"Id": 1, "Max_value": 999999, "Output": 1000000})", [] { Serve(10); }},
               {"FISHPOND_CLEANUP", "Configs/FishPondCleanup/FishPondCleanup", "fishpondcleanupconfig",
                R"({"Id": 1, "UnlockConsume": [101], "RowReward": [20201], "RowRewardCount": [1000000]})",
                [] { FillALineOfThePond(); }},
               {"TREASURE_HUNT", "Configs/Activity/TreasureHunt/config", "treasurehuntlevelconfig",
                R"({"Id": 1, "ItemCount": 100000})", [this] { Open(TreasureHuntModel::Instance().Info().mainWindow); }},
               {"BUTTERFLY_WORKSHOP", "Configs/ShootMouse/shootmouseconfig", "stagerewardconfig",
                R"({"Id": 1, "Score": 100000})", [this] { Open(ShootMouseModel::Instance().Info().mainWindow); }}};
  // Outlives the loop, since the listener below counts into it through a reference.
  int told = 0;
  GameBIManager::Instance().onMergeEvent += [&](auto&) { ++told; };
  for (auto& slip : slips) {
    StartEvent(slip.type, 1, 1, TablesWith(slip.document, {{std::string(slip.table), std::string(slip.row)}}));
    // Measured only after the start, so that what the run itself adds to the save and the screen
    // doesn't count against the deed.
    const auto save = StorageManager::Instance().ToJson().size();
    const int nodes = NodesBelow(*UIRoot::Instance().Root());
    // Starting the event may have told merge events too, so the count begins here.
    told = 0;
    slip.play();
    // Lets the game work off what the deed has set going before anything is measured.
    Pass(0.5);
    // Far below the 1000000 pieces that some rows promise: a game that told of each piece by
    // itself would fail here.
    EXPECT_LT(told, 1100) << slip.table;
    EXPECT_LT(StorageManager::Instance().ToJson().size() - save, 1'000'000u) << slip.table;
    // Catches a window that builds a node for each of the 100000 that the last two rows ask for.
    EXPECT_LT(NodesBelow(*UIRoot::Instance().Root()) - nodes, 5000) << slip.table;
  }
}

}  // namespace
