/*
 * Checks which writes to stored records count as changes, and that currency balances read back
 * exactly. Both tests watch the global storageChanges, where localVersion counts changes while
 * saveNow and uploadNow flag the urgent ones. The first runs a table of writes against shared
 * records; the second writes to one balance repeatedly.
 */
#include <gtest/gtest.h>

#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"

namespace {

TEST(Storage, OnlyAChangeCounts) {
  StorageHome home;
  StorageCommon common;
  auto bag = std::make_shared<StorageStoreItem>();
  // Rows run in order and build on each other: the equal text needs the name set just before, and
  // the second Add of 501 throws because an earlier row added that key.
  struct {
    const char* what;
    std::function<void()> change;
    int counted;
    bool now = false, upload = false;
  } cases[] = {
      {"an equal number", [&] { home.energy = 0; }, 0},
      {"a number", [&] { home.energy = 5; }, 1},
      {"an equal important number", [&] { home.level = 0; }, 0},
      {"an important number", [&] { home.level += 2; }, 1, true},
      {"a text", [&] { common.name = "Dene"; }, 1},
      {"an equal text", [&] { common.name = "Dene"; }, 0},
      {"a new entry", [&] { home.storeItems.Set(3, bag); }, 1},
      {"the same record", [&] { home.storeItems.Set(3, bag); }, 0},
      {"another record with the same content", [&] { home.storeItems.Set(3, std::make_shared<StorageStoreItem>()); },
       1},
      {"an absent key removed", [&] { home.storeItems.Remove(9); }, 1},
      {"an empty list cleared", [&] { home.illegalTimeRecordList.Clear(); }, 1},
      {"an absent element removed", [&] { home.illegalTimeRecordList.Remove("x"); }, 1},
      {"an important map", [&] { home.bag.Add(501, 2); }, 1, true},
      {"a map to upload", [&] { common.extensions.Set("a", "b"); }, 1, true, true},
      {"a key added twice", [&] { EXPECT_THROW(home.bag.Add(501, 3), std::invalid_argument); }, 0},
  };
  for (auto& [what, change, counted, now, upload] : cases) {
    // Only the counters start afresh for each row; the records keep what earlier rows wrote.
    storageChanges = {};
    change();
    EXPECT_EQ(storageChanges.localVersion, counted) << what;
    EXPECT_EQ(storageChanges.saveNow, now) << what;
    EXPECT_EQ(storageChanges.uploadNow, upload) << what;
  }
  EXPECT_EQ(Format("{0} {1}", {common.name, home.level}), "Dene 2");
}

TEST(Storage, BalancesReadBackExactly) {
  StorageCurrency balance;
  // 16'777'217 is the first whole number a float cannot hold, so rounding through one would show
  // here.
  for (int value : {0, 1, 7, 16'777'216, 16'777'217, 20'000'000, 2'147'483'647}) {
    for (int times = 0; times < 100; ++times) {
      balance.SetValue(0);
      balance.SetValue(value);
      ASSERT_EQ(balance.GetValue(), value);
    }
    auto version = storageChanges.localVersion;
    balance.SetValue(value);
    EXPECT_EQ(storageChanges.localVersion, version);
  }
  // A negative amount reads back as 0.
  balance.SetValue(-5);
  EXPECT_EQ(balance.GetValue(), 0);
}

}  // namespace
