/*
 * Two tests guard the source tree and its build script. The first walks the files under
 * SOURCE_FOLDER and compares the floor of each file's folder with the floors of the folders it
 * includes. The second runs tools/compile.sh in a temporary folder and compares the sums that it
 * writes.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

// From the ground up. Folders on one floor may include each other.
const std::vector<std::vector<std::string>> kFloors{
    {"engine"},     {"framework"}, {"platform"}, {"sdk"},    {"assets"},  {"protocol"}, {"net"},
    {"config"},     {"app", "ui"}, {"economy"},  {"ads"},    {"account"}, {"merge"},    {"orders"},
    {"decoration"}, {"home"},      {"store"},    {"daily"},  {"story"},   {"minigame"}, {"start"},
    {"activity"},   {"debug"},     {"testing"},  {"library"}};

// The ground is 0, and "app" and "ui" both give 8. A folder that isn't listed gives the number of
// floors, which is above all of them, so including from it fails the test.
std::ptrdiff_t FloorOf(const std::string& folder) {
  return std::ranges::find_if(kFloors, [&](auto& floor) { return std::ranges::count(floor, folder) > 0; }) -
         kFloors.begin();
}

bool MayIncludeAnything(const std::string& name) {
  return name == "Features" || name.ends_with("Test") || name.ends_with("Bench") || name.ends_with("Fixture");
}

TEST(Folders, IncludeOnlyWhatLiesBelowThem) {
  for (auto& file : std::filesystem::recursive_directory_iterator(SOURCE_FOLDER)) {
    const auto path = file.path().lexically_relative(SOURCE_FOLDER);
    if (!file.is_regular_file() || !path.has_parent_path() || MayIncludeAnything(path.stem())) continue;
    const auto floor = FloorOf(*path.begin());
    ASSERT_LT(floor, std::ssize(kFloors)) << path << " needs its floor in this test";
    std::ifstream source(file.path());
    constexpr std::string_view kInclude = "#include \"";
    for (std::string line; std::getline(source, line);) {
      // For ui/View.h this compares the floor of "ui". Includes without a slash name no folder and
      // are passed over.
      if (!line.starts_with(kInclude) || line.find('/') == line.npos) continue;
      EXPECT_LE(FloorOf(line.substr(kInclude.size(), line.find('/') - kInclude.size())), floor) << path << ": " << line;
    }
  }
}

// With a sum that misses a header, the compiler's cache hands out objects of that header's older text.
TEST(Folders, MayHaveSpacesAndQuotesInTheirNames) {
  // The stubs for ccache and sleep do nothing and succeed. Each header gets the same date, so only
  // its text can change the sum: "one" and "two" must differ, and "one" twice must agree.
  constexpr auto kScript = R"sh(
    cd "$(mktemp -d)" && trap 'rm -r "$PWD"' EXIT && mkdir "Wren's tree" || exit
    printf '#!/bin/sh\n' | tee ccache >sleep && chmod +x ccache sleep
    printf '%s\n' 'p.gch: \' " Wren's\\ tree/Core.h" >p.gch.d
    sum() {
      echo "$1" >"Wren's tree/Core.h" && touch -d 2000-01-01 "Wren's tree/Core.h"
      PATH=.:$PATH TMPDIR=. "$SOURCE_FOLDER/../tools/compile.sh" . c++ -o p.gch -c p.h && cat p.gch.sum
    }
    [ "$(sum one)" != "$(sum two)" ] && [ "$(sum one)" = "$(sum one)" ])sh";
  // The raw string can't expand the macro, so the script gets the folder through its environment.
  setenv("SOURCE_FOLDER", SOURCE_FOLDER, 1);
  EXPECT_EQ(std::system(kScript), 0);
}

}  // namespace
