/*
 * Plays the game against a test server and checks that the save and the analytics arrive there,
 * and that the save outlives a lost or killed device. Changes go in through the board, the
 * managers and UserData, and are checked in what the server heard, in the stored save and in the
 * save's versions.
 */
#include <filesystem>

#include "app/UserData.h"
#include "engine/io/PreferenceFile.h"
#include "engine/io/Preferences.h"
#include "framework/ResData.h"
#include "net/AccountManager.h"
#include "net/GameBIManager.h"
#include "protocol/bi.pb.h"
#include "protocol/pellowin_bi.pb.h"
#include "sdk/save/StorageManager.h"
#include "testing/OnlineTest.h"

namespace {

using Record = pellowin_bi::BiEventPellowin;

// Each batch holds events whose payload is a message of its own, so it is parsed only when its
// type fits.
std::vector<Record> Balloons(const TestServer& server) {
  std::vector<Record> events;
  for (auto& batch : server.Heard("CSendEvents"))
    for (auto& event : batch.As<Protocol::CSendEvents>().bi_events()) {
      Record record;
      // has_merge_event is asked first, because a missing part would read as one full of defaults.
      if (event.payload_type() == "BiEventPellowin" && record.ParseFromString(event.payload()) &&
          record.has_merge_event() && record.merge_event().merge_event_type() == Record::MERGE_ITEM_CHANGE_BALLOON)
        events.push_back(record);
    }
  return events;
}

TEST_F(OnlineTest, WhatIsPlayedReachesTheServerAndComesBackWhenTheDeviceHasLostItsSave) {
  Start();
  ASSERT_TRUE(AccountManager::Instance().HasLogin());
  PutItem(31, 101101);
  PutItem(32, 101101);
  Drag("cell 31", "cell 32");
  // Only 101102 is a merge item, so these two rewards make a single event.
  GameBIManager::Instance().SendMergeEvent({{102, 50}, {101102, 1}}, MergeEventType::MergeItemChangeBalloon);
  Pass(32);
  const auto events = Balloons(server);
  ASSERT_EQ(events.size(), 1u);
  EXPECT_EQ(events[0].merge_event().item_a_level(), 2u);
  EXPECT_GT(events[0].merge_event().bag_total_cell(), 0u);
  EXPECT_EQ(events[0].common().energy(), Saved("StorageHome.energy").Get<std::uint64_t>());

  End();
  Preferences::Delete("StorageData");
  // The copy has to go too, or the save could be restored from it and nothing would be left to
  // fetch.
  std::filesystem::remove(PreferenceFile::CopyFile());
  Launch();
  ASSERT_TRUE(PassUntil([] { return StorageManager::Instance().InConflict(); }));
  StorageManager::Instance().ResolveProfileConfictWithServer();
  Restart();
  EXPECT_EQ(Saved("StorageMerge.mergeBoards.0.items.32.id").Get<int>(), 101102);
}

TEST_F(OnlineTest, AKillRightAfterAnUploadHasLeftLeavesNothingToChoose) {
  Start();
  server.Forget();
  bool hasLeft = false;  // before the next write to the disk
  // Keeps the disk as it is when the server has heard the upload but the device hasn't written
  // that down yet.
  Preferences::onWrite = [&](bool isDone) {
    if (isDone || hasLeft || server.Heard("CUpdateProfile").empty()) return;
    hasLeft = true;
    KeepDisk();
  };
  for (int change = 0; change < 2 && !hasLeft; ++change) {
    UserData::Instance().AddRes(ResourceId::Diamond, 1, {});
    storageChanges.uploadNow = true;
    Pass(0.5);
  }
  // The handler refers to locals of this test and must not be called by later writes.
  Preferences::onWrite = {};
  ASSERT_TRUE(hasLeft);
  Kill();
  UserData::Instance().AddRes(ResourceId::Diamond, 1, {});
  storageChanges.uploadNow = true;
  Pass(0.5);
  // The server's save is newer than what the disk knew, yet it has to be recognised as the
  // device's own.
  EXPECT_FALSE(StorageManager::Instance().InConflict());
  EXPECT_EQ(StorageManager::Instance().RemoteVersionACK(), StorageManager::Instance().LocalVersion());
}

}  // namespace
