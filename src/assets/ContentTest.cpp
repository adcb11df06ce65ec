#include "assets/VersionManager.h"
#include "debug/GameTest.h"
#include "engine/BundleFile.h"
#include "engine/LogRecorder.h"

namespace {

TEST_F(GameTest, EverythingThatShipsLoadsWithoutAComplaint) {
  LogRecorder log;
  auto& versions = VersionManager::Instance();
  for (auto& [key, group] : versions.GetLocalVersion()->ResGroups)
    for (auto& [name, info] : group->AssetBundles) {
      const auto bundle = BundleFile::Open(versions.GetBundleFile(name), name);
      ASSERT_TRUE(bundle) << name;
      for (auto& [asset, kind] : bundle->Entries()) EXPECT_TRUE(bundle->Load(asset, kind)) << name << " " << asset;
    }
  EXPECT_EQ(log.lines, "");
}

}  // namespace
