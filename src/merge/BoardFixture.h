/*
 * Brings up the wallet, the tables and the boards in the constructor and takes them down in the
 * destructor, while the static helpers read and change the main board through the same singletons
 * that the game uses.
 */
#pragma once
// For tests of the boards' rules: of the whole game only the wallet and the boards are started.

#include "app/UserData.h"
#include "assets/ResourcesManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/io/Preferences.h"
#include "merge/MergeRules.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"

class BoardFixture : public NotStartedTest {
 protected:
  // A virtual call in a constructor or destructor stops at this class, so an override in a derived
  // test isn't reached from here.
  BoardFixture() { Start(); }
  ~BoardFixture() override { End(); }

  void Start() override { Start({}); }  // with the starter game's tables
  void Start(std::string_view tables) {
    ResourcesManager::Instance();
    wallet_ = std::make_unique<UserData>();
    wallet_->ToGlobal();
    GlobalConfigManager::Instance().InitConfig();
    MergeConfigManager::Instance().InitConfig(tables);
    MergeManager::Instance();
  }
  void End() override {
    // The wallet goes last, so that it still exists while the rest is ended.
    Trial::End();
    wallet_ = nullptr;
  }

  static std::string Saved() { return WriteJson(StorageManager::Instance().GetStorage<StorageMerge>()); }
  static MergeManager& Boards() { return MergeManager::Instance(); }
  static StorageMergeBoard& Board() { return *Boards().GetStorageBoard(MergeBoardEnum::Main); }
  // A reference into the live save: writing to it changes the board without passing through
  // MergeManager.
  static StorageMergeItem& Cell(int index) { return *Board().items[index]; }
  static int Id(int index) { return Cell(index).id; }
  static void Clear() {
    for (int i = 0; i < Boards().GetBoardCount(MergeBoardEnum::Main); ++i)
      Boards().RemoveBoardItem(i, MergeBoardEnum::Main);
  }
  static void Put(int index, int id, MergeItemStatus state = MergeItemStatus::open,
                  RefreshItemSource source = RefreshItemSource::product) {
    Boards().SetNewBoardItem(index, id, state, source, MergeBoardEnum::Main);
  }

 private:
  std::unique_ptr<UserData> wallet_;
};
