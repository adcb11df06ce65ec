/*
 * Runs Preferences against real files in a temporary folder that carries the process number, so
 * test programs running side by side don't meet. Opening a file again plays the restart, since
 * Open flushes, forgets the values and loads them anew.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/LogRecorder.h"
#include "engine/Preferences.h"

namespace engine {
namespace {

class PreferencesTest : public testing::Test {
 protected:
  PreferencesTest() {
    std::filesystem::remove_all(folder_);
    std::filesystem::create_directories(folder_);
  }
  ~PreferencesTest() override {
    // Closes the store and waits for a background job before the folder goes.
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
  Preferences::Delete("name");
  Preferences::SetInt("coins", 6);
  EXPECT_FALSE(Preferences::Has("name"));
  EXPECT_EQ(Preferences::GetInt("coins"), 6);

  std::filesystem::copy(folder_, folder_ + "/killed");  // as a killed process leaves it
  // The copy holds only what was flushed, so it shows the old values. This call also flushes the
  // deletion and the 6 to the first file, which is opened again below.
  Preferences::Open(folder_ + "/killed/values");
  EXPECT_EQ(Preferences::GetText("name"), "Dene");
  EXPECT_EQ(Preferences::GetInt("coins"), -5);
  EXPECT_EQ(Preferences::GetReal("volume"), 0.1);

  Preferences::Open(file_);
  EXPECT_EQ(Preferences::GetText("name", "none"), "none");
  EXPECT_EQ(Preferences::GetInt("coins"), 6);
  Preferences::DeleteAll();
  Preferences::Open(file_);
  EXPECT_FALSE(Preferences::Has("coins"));
}

TEST_F(PreferencesTest, ADamagedFileIsKeptAsideAndTheGameStarts) {
  LogRecorder log;
  std::ofstream(file_) << std::string(5000, 'x');
  Preferences::Open(file_);
  Preferences::SetInt("coins", 1);
  Preferences::Open(file_);
  EXPECT_EQ(Preferences::GetInt("coins"), 1);
  EXPECT_EQ(std::filesystem::file_size(file_ + ".damaged"), 5000u);
}

TEST_F(PreferencesTest, TheJournalIsTidiedWhileTheGameGoesOn) {
  Preferences::Open(file_);
  for (char letter = 'a'; letter < 'k'; ++letter) {
    Preferences::SetText("save", std::string(1 << 20, letter));
    Preferences::Flush();
  }
  // Each flush adds 64 pages of 16384 bytes and a few more, so the journal passes 500 pages after
  // about eight. The file grows only once the job has moved them, for which this waits about five
  // seconds or longer. It must look before the next Open, because closing the last connection
  // moves the pages too.
  for (int i = 0; i < 5000 && std::filesystem::file_size(file_) < 1 << 20; ++i) usleep(1000);
  EXPECT_GE(std::filesystem::file_size(file_), 1u << 20);
  Preferences::Open(file_);
  EXPECT_EQ(Preferences::GetText("save"), std::string(1 << 20, 'j'));
}

}  // namespace
}  // namespace engine
