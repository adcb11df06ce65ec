/*
 * Tests on the real disk that Files gives back the exact bytes last written, and that Below
 * refuses names that lead out of a folder.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/io/Files.h"

namespace engine {
namespace {

TEST(FilesTest, WhatWasWrittenIsReadAndNothingElse) {
  const std::string folder = testing::TempDir() + "quillbarrow-files" + std::to_string(getpid());
  const std::string file = folder + "/deep/er/save.json";
  EXPECT_TRUE(Files::Write(file, "first"));
  // The length is given because a plain C string would end at the zero byte and leave only "a".
  EXPECT_TRUE(Files::Write(file, std::string_view("a\0b", 3)));
  EXPECT_EQ(Files::Read(file), std::string("a\0b", 3));
  EXPECT_EQ(Files::Read(folder), std::nullopt);
  EXPECT_FALSE(Files::Write(file + "/below a file", "x"));
  std::filesystem::remove_all(folder);
}

TEST(FilesTest, NamesFromOutsideStayInTheirFolder) {
  // Two dots inside a name are no step upwards.
  EXPECT_EQ(Files::Below("/data", "images/a..b.png"), "/data/images/a..b.png");
  for (std::string name :
       {std::string("/etc/passwd"), std::string("../save"), std::string("images/../../save"), std::string("a\0b", 3)})
    EXPECT_EQ(Files::Below("/data", name), std::nullopt) << name;
}

}  // namespace
}  // namespace engine
