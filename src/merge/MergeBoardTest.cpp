#include "app/UserData.h"
#include "debug/GameTest.h"
#include "merge/MergeBoard.h"
#include "merge/MergeMainController.h"
#include "ui/UIManager.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;

// The merge screen, played with a finger.
struct MergeBoardTest : GameTest {
  MergeBoardTest() {
    Open("Merge/MergeMain");
    for (int i = 0; i < 63; ++i) Boards().RemoveBoardItem(i, kMain);
  }

  static MergeManager& Boards() { return MergeManager::Instance(); }
  static MergeBoard& Board() { return MergeMainController::Instance()->Board(); }
  static StorageMergeItem& Cell(int index) { return *Boards().GetBoardItem(index, kMain); }
  static int Id(int index) { return Cell(index).id; }
  static const MergeItem& Row(int id) { return *MergeConfigManager::Instance().GetItemConfig(id); }
  static void Put(int index, int id, MergeItemStatus state = MergeItemStatus::open) {
    Boards().SetNewBoardItem(index, id, state, RefreshItemSource::notDeal, kMain);
  }
  static std::string Name(int cell) { return "cell " + std::to_string(cell); }
  void Tap(int cell) {
    Press(Name(cell));
    Pass(0.1);
  }
  void Drop(int from, const std::string& to) {
    Drag(Name(from), to);
    Pass(0.7);
  }
  void Drop(int from, int to) { Drop(from, Name(to)); }

  static constexpr int kSeeds = 101101;
};

TEST_F(MergeBoardTest, EqualItemsMergeAndOpenWhatIsBeside) {
  Put(31, kSeeds);
  Put(32, kSeeds);
  Put(33, kSeeds + 2, MergeItemStatus::box);
  Drop(31, 32);
  EXPECT_EQ(Id(31), -1);
  EXPECT_EQ(Id(32), Row(kSeeds).Next_level);
  EXPECT_TRUE(Boards().IsLockWeb(33, kMain));
  EXPECT_EQ(Board().SelectIndex(), 32);
  Restart();
  EXPECT_EQ(Id(32), Row(kSeeds).Next_level);
}

}  // namespace
