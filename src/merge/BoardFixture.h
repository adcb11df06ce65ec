#pragma once
// For tests of the boards: a new player, the starter game's tables, and time that only the test moves.

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "app/UserData.h"
#include "assets/ResourcesManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/Json.h"
#include "engine/Preferences.h"
#include "merge/MergeRules.h"
#include "sdk/StorageManager.h"
#include "sdk/storage/StorageHome.h"

class BoardFixture : public testing::Test {
 protected:
  BoardFixture() {
    Clock::SetUtcMs(1'700'010'000'000);
    std::filesystem::remove(kFile);
    Preferences::Open(kFile);
    Start();
  }
  ~BoardFixture() override {
    End();
    Preferences::Open("");
  }

  // Without tables the starter game's are loaded.
  void Start(std::string_view tables = {}) {
    ResourcesManager::Instance();
    wallet_ = std::make_unique<UserData>();
    wallet_->ToGlobal();
    GlobalConfigManager::Instance().InitConfig();
    MergeConfigManager::Instance().InitConfig(tables);
    MergeManager::Instance();
  }
  void End() {
    Engine::Shutdown();
    ResetSingletons();
    wallet_ = nullptr;
  }
  void Restart() {
    StorageManager::Instance().SaveToLocal();
    End();
    Start();
  }
  // The process dies: what was not on disk is gone.
  void Kill() {
    auto keep = std::filesystem::copy_options::overwrite_existing;
    for (std::string journal : {"", "-wal"})
      std::filesystem::copy_file(kFile + journal, kFile + ".killed" + journal, keep);
    End();
    Preferences::Open("");
    for (std::string journal : {"", "-wal"}) std::filesystem::rename(kFile + ".killed" + journal, kFile + journal);
    Preferences::Open(kFile);
    Start();
  }
  static void Pass(std::int64_t seconds) { Clock::SetUtcMs(Clock::UtcMs() + seconds * 1000); }

  static std::string Saved() { return WriteJson(StorageManager::Instance().GetStorage<StorageMerge>()); }
  static MergeManager& Boards() { return MergeManager::Instance(); }
  static StorageMergeBoard& Board() { return *Boards().GetStorageBoard(MergeBoardEnum::Main); }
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
  const std::string kFile = testing::TempDir() + "board_" + std::to_string(getpid()) + ".db";
  std::unique_ptr<UserData> wallet_;
};
