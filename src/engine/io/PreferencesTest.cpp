/*
 * Exercises the store through its public calls, with real files in a folder named after the test
 * process. A restart is played by opening a path again, since Open flushes what the old store
 * still held; a kill is played by copying the folder while the store has unwritten changes. Damage
 * is made by changing one byte of a file that the store has left. The store is static and outlives
 * each test, so the fixture moves it back to memory at the end.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/core/Worker.h"
#include "engine/io/Files.h"
#include "engine/io/PreferenceFile.h"
#include "engine/io/Preferences.h"
#include "engine/testing/LogRecorder.h"
#include "engine/testing/SmallDisk.h"

namespace engine {
namespace {

class PreferencesTest : public testing::Test {
 protected:
  // An earlier process with the same id may have left its folder, whose values would show up in
  // this test.
  PreferencesTest() {
    std::filesystem::remove_all(folder_);
    std::filesystem::create_directories(folder_);
  }
  ~PreferencesTest() override {
    // The empty path takes the store off the file before the folder is removed.
    Preferences::Open("");
    std::filesystem::remove_all(folder_);
  }
  std::string folder_ = testing::TempDir() + "preferences" + std::to_string(getpid());
  std::string file_ = folder_ + "/values";
};

TEST_F(PreferencesTest, WhatWasFlushedIsThereAfterARestart) {
  Preferences::Open(file_);
  Preferences::SetText("name", "Dene");
  Preferences::SetInt("coins", -5);
  Preferences::SetReal("volume", 0.1);
  Preferences::Flush();
  // These changes come after the flush: they can be read at once, but the copy of the folder must
  // not have them.
  Preferences::Delete("name");
  Preferences::SetInt("coins", 6);
  EXPECT_FALSE(Preferences::Has("name"));
  EXPECT_EQ(Preferences::GetInt("coins"), 6);

  std::filesystem::copy(folder_, folder_ + "/killed");  // as a killed process leaves it
  Preferences::Open(folder_ + "/killed/values");
  EXPECT_EQ(Preferences::GetText("name"), "Dene");
  EXPECT_EQ(Preferences::GetInt("coins"), -5);
  EXPECT_EQ(Preferences::GetReal("volume"), 0.1);

  // No Flush was called for the deleted name and the 6; opening the copy wrote them, as it left
  // this file.
  Preferences::Open(file_);
  EXPECT_EQ(Preferences::GetText("name", "none"), "none");
  EXPECT_EQ(Preferences::GetInt("coins"), 6);
  Preferences::DeleteAll();
  Preferences::Open(file_);
  EXPECT_FALSE(Preferences::Has("coins"));
}

TEST_F(PreferencesTest, ADamagedFileIsKeptAsideAndWhatCanBeReadGoesOn) {
  LogRecorder log;
  Preferences::Open(file_);
  Preferences::SetInt("coins", 5);
  Preferences::Open("");
  // Read after the empty path has made the store flush and leave the file. Each case damages a
  // fresh copy of these bytes.
  const auto sound = *Files::Read(file_);
  const struct {
    // With the byte at `place` overwritten, `coins` is what must still be read: 5 where the value
    // survives, 0, the fallback, where it is lost.
    const char* what;
    std::size_t place;
    int coins;
  } cases[] = {{"no database", 0, 0},
               {"format", 47, 0},
               {"schema", sound.find("value TEXT"), 0},
               {"free list", 39, 5},
               {"read only", 18, 5}};
  for (auto [what, place, coins] : cases) {
    auto damaged = sound;
    damaged[place] = 'x';
    Files::Write(file_, damaged);
    Preferences::Open(file_);
    // The store must go on after the damage: this value is flushed and then read back by another
    // Open.
    Preferences::SetInt("level", 1);
    EXPECT_TRUE(Preferences::Flush()) << what;
    Preferences::Open(file_);
    EXPECT_EQ(Preferences::GetInt("level"), 1) << what;
    EXPECT_EQ(Preferences::GetInt("coins"), coins) << what;
    // Compared byte for byte, so the file has to be set aside as it was found, before anything is
    // mended or written.
    EXPECT_TRUE(Files::Read(file_ + ".damaged") == damaged) << what;
    Preferences::Open("");
  }
}

// A key with a wrong letter stands out of order, where a write doesn't look for it.
TEST_F(PreferencesTest, AWrongLetterInAKeyCostsNoLaterWrite) {
  LogRecorder log;
  Preferences::Open(file_);
  for (auto* key : {"coins", "diamonds", "level", "save"}) Preferences::SetInt(key, 5);
  Preferences::Open("");
  auto damaged = *Files::Read(file_);
  // "Ziamonds" sorts before "coins", as capitals come first in byte order, yet it stands in the
  // place of "diamonds".
  damaged[damaged.find("diamonds")] = 'Z';
  Files::Write(file_, damaged);
  Preferences::Open(file_);
  Preferences::SetInt("coins", 6);
  EXPECT_TRUE(Preferences::Flush());
  Preferences::Open(file_);
  EXPECT_EQ(Preferences::GetInt("coins"), 6);
}

TEST_F(PreferencesTest, WhatCouldNotBeReadIsNotWrittenOver) {
  LogRecorder log;
  Preferences::Open(file_);
  Preferences::SetInt("coins", 5);
  Preferences::Open("");
  std::filesystem::rename(file_, file_ + "-away");
  // A folder in the place of the file can't be read as one, though the values themselves are
  // unharmed.
  std::filesystem::create_directory(file_);
  Preferences::Open(file_);
  std::filesystem::remove(file_);
  std::filesystem::rename(file_ + "-away", file_);
  Preferences::SetInt("coins", 0);
  // The file is back and could be written, but the store never read it. A flush that passed would
  // put 0 over a 5 that nobody saw.
  EXPECT_FALSE(Preferences::Flush());
  Preferences::Open(file_);
  EXPECT_EQ(Preferences::GetInt("coins"), 5);
}

TEST_F(PreferencesTest, AWriteThatFailsLeavesNoPartOfItself) {
  LogRecorder log;
  Preferences::Open(file_);
  Preferences::SetInt("level", 1);
  Preferences::Flush();
  {
    SmallDisk disk(400'000);
    Preferences::SetInt("level", 2);
    // The text alone is twice what the disk holds, so the flush fails, and the level set along
    // with it must not arrive either.
    Preferences::SetText("save", std::string(800'000, 'x'));
    EXPECT_FALSE(Preferences::Flush());
  }
  // Copied before the next Open, which flushes the waiting changes to the first file now that
  // there is room.
  std::filesystem::copy(folder_, folder_ + "/killed");
  Preferences::Open(folder_ + "/killed/values");
  EXPECT_EQ(Preferences::GetInt("level"), 1);
}

TEST_F(PreferencesTest, ASmallDiskTakesEverySaveAndAFullOneIsStillRead) {
  LogRecorder log;
  Preferences::Open(file_);
  std::string failed;
  {
    SmallDisk disk(400'000);
    // Twelve saves of 80,000 make 960,000, more than twice the disk, so the room of old saves has
    // to be used again.
    for (char letter = 'a'; letter <= 'l'; ++letter) {
      Preferences::SetText("save", std::string(80'000, letter));
      if (!Preferences::Flush()) failed += letter;
    }
  }
  EXPECT_EQ(failed, "");

  std::filesystem::copy(folder_, folder_ + "/killed");  // with its journal
  for (auto& file : {folder_ + "/killed/values", file_}) {
    // Leaves the file while there is still room, so that the Open below starts on the full disk.
    Preferences::Open("");
    {
      SmallDisk disk(0);
      Preferences::Open(file);
      Preferences::SetInt("coins", 1);
      if (Preferences::Flush()) failed += "written";
    }
    // Checks two things at once: "written" would stand before the letter if a flush had passed
    // without room, and "l" is the last save.
    EXPECT_EQ(failed + Preferences::GetText("save").substr(0, 1), "l") << file;
    // The coins waited in memory; this Open writes them, now that there is room, before it reads.
    Preferences::Open(file);
    EXPECT_EQ(Preferences::GetInt("coins"), 1) << file;
  }
}

TEST_F(PreferencesTest, WhatWasFlushedToDiskNeedsNoJournalAndIsTheOwnersAlone) {
  Preferences::Open(file_);
  Preferences::SetInt("diamonds", 500);
  EXPECT_TRUE(Preferences::FlushToDisk());
  using std::filesystem::perms;
  for (auto& file : {file_, file_ + "-wal"})
    EXPECT_EQ(std::filesystem::status(file).permissions(), perms::owner_read | perms::owner_write);
  // Copied without the "-wal" file, so the 500 must be in the main file.
  std::filesystem::copy(file_, file_ + "-alone");
  Preferences::Open(file_ + "-alone");
  EXPECT_EQ(Preferences::GetInt("diamonds"), 500);
}

TEST_F(PreferencesTest, ASecondGameWaitsForTheFirstToEndAndIsRefusedWhileItGoesOn) {
  // flock belongs to the opened descriptor, so this one shuts out the store even within the same
  // process.
  const int first = open(folder_.c_str(), O_RDONLY);
  ASSERT_EQ(flock(first, LOCK_EX), 0);
  EXPECT_FALSE(Preferences::Open(file_));
  // The first Open was refused with the lock held throughout; the second begins under it and must
  // last out the 200 ms.
  std::jthread ending([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    close(first);
  });
  EXPECT_TRUE(Preferences::Open(file_));
}

TEST_F(PreferencesTest, TheJournalIsTidiedWhileTheGameGoesOn) {
  Worker::worksAtOnce = false;
  Preferences::Open(file_);
  for (char letter = 'a'; letter < 'k'; ++letter) {
    Preferences::SetText("save", std::string(1 << 20, letter));
    Preferences::Flush();
  }
  // Tries for about a minute, until the main file has the size of one save: the values have then
  // moved there while the store stayed open.
  for (int tick = 0; tick < 600 && std::filesystem::file_size(file_) < 1 << 20; ++tick) {
    usleep(100'000);
    Preferences::SetInt("tick", tick);  // a disk that was busy is asked again
    Preferences::Flush();
  }
  EXPECT_GE(std::filesystem::file_size(file_), 1u << 20);
  Preferences::Open(file_);
  EXPECT_EQ(Preferences::GetText("save"), std::string(1 << 20, 'j'));
}

}  // namespace
}  // namespace engine
