#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

// From the ground up. Folders on one floor may include each other.
const std::vector<std::vector<std::string>> kFloors{
    {"engine"},     {"framework"}, {"platform"},  {"sdk"},     {"assets"},   {"protocol"},
    {"net"},        {"config"},    {"app", "ui"}, {"economy"}, {"merge"},    {"orders"},
    {"decoration"}, {"home"},      {"story"},     {"start"},   {"activity"}, {"debug"}};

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
      if (!line.starts_with(kInclude) || line.find('/') == line.npos) continue;
      EXPECT_LE(FloorOf(line.substr(kInclude.size(), line.find('/') - kInclude.size())), floor) << path << ": " << line;
    }
  }
}

}  // namespace
