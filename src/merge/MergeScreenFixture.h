/*
 * Gives a test a cleared main board, direct access to its rows, cells and wallet, and finger moves
 * that wait for the screen to follow. The constructor prepares the state; a test then usually puts
 * items down, taps or drops, and reads ids or texts back. All access goes through the game's
 * singletons, so a test works on the same state as the screen.
 */
#pragma once
// For tests that play the merge screen with a finger: an empty board, and a level at which everything is unlocked.

#include "app/UserData.h"
#include "economy/AdHooks.h"
#include "merge/MergeMainController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"
#include "ui/UIManager.h"

class MergeScreenTest : public GameTest {
 protected:
  static constexpr int kMain = MergeBoardEnum::Main;
  static constexpr int kSeeds = 101101, kCart = 100004;

  MergeScreenTest() {
    Home().level = 30;
    // The level has to be set first: listeners run within this call and read it.
    EventDispatcher::Instance().DispatchEventImmediately(EventEnum::OnLevelUp);
    for (int i = 0; i < 63; ++i) Boards().RemoveBoardItem(i, kMain);
  }

  static const MergeItem& Row(int id) { return MergeConfigManager::Instance().MergeItemList.Get(id); }
  // Casts away const on the shared table row, so the change is seen by all code that reads this
  // row, not just by the test.
  static MergeItem& Edit(int id) { return const_cast<MergeItem&>(Row(id)); }  // until the next start
  static const MergeItem& First(MergeItemType type) {
    return *MergeConfigManager::Instance().MergeItemList.First([&](auto& row) { return row.Type == type; });
  }

  static StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
  static MergeManager& Boards() { return MergeManager::Instance(); }
  // Needs the merge screen to be open already, as the instance isn't checked.
  static MergeBoard& Board() { return MergeMainController::Instance()->Board(); }
  static StorageMergeItem& Cell(int index) { return *Boards().GetBoardItem(index, kMain); }
  static int Id(int index) { return Cell(index).id; }
  static Vec3 Place(int index) { return Board().GetGridByIndex(index)->board->GetNode()->LocalPosition(); }
  static int Energy() { return UserData::Instance().GetRes(ResourceId::Energy); }
  static int Diamonds() { return UserData::Instance().GetRes(ResourceId::Diamond); }
  static void SetDiamonds(int count) { UserData::Instance().SetRes(ResourceId::Diamond, count, {}); }

  void Put(int index, int id, MergeItemStatus state = MergeItemStatus::open) {
    Boards().SetNewBoardItem(index, id, state, RefreshItemSource::product, kMain);
    Pass(0.1);
  }
  static void PutInBag(int id) { Boards().AddBagItem(Boards().GetEmptyItem(id, MergeItemStatus::open), kMain); }
  static std::string Name(int cell) { return "cell " + std::to_string(cell); }
  void Tap(int cell) {
    Press(Name(cell));
    Pass(0.7);
  }
  // A hidden button fails the test and is not pressed. The assertion leaves only this helper, so
  // the test's next lines still run.
  void Tap(std::string_view button) {
    ASSERT_TRUE(IsSeen(button)) << button;
    Press(button);
    Pass(1.1);
  }
  void Drop(int from, const std::string& to) {
    Drag(Name(from), to);
    Pass(0.7);
  }
  void Drop(int from, int to) { Drop(from, Name(to)); }

  bool IsSeen(std::string_view path) const { return Find(path)->ActiveInScene(); }
  std::string TextOf(std::string_view path) const { return IsSeen(path) ? Find(path)->Get<Text>()->text : ""; }

  // From now on videos play, until the test ends them with `endVideo`.
  void HaveVideos() {
    AdHooks::Instance().canPlay = [] { return true; };
    // The video stays unfinished until the test calls endVideo(true) or endVideo(false). A second
    // video replaces the callback of the first.
    AdHooks::Instance().play = [this](AdHooks::Video, Callback<void(bool)> done) { endVideo = done; };
  }
  Callback<void(bool watched)> endVideo;
};
