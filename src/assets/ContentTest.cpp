/*
 * Checks the content that ships: the packer must have found no mistakes, each asset of the local
 * bundles must load without a line in the log, and the music must join its end to its beginning.
 */
#include "assets/versions/VersionManager.h"
#include "engine/io/BundleFile.h"
#include "engine/io/Files.h"
#include "engine/media/SoundReader.h"
#include "engine/testing/LogRecorder.h"
#include "testing/GameTest.h"

namespace {

TEST_F(GameTest, EverythingThatShipsLoadsWithoutAComplaint) {
  EXPECT_EQ(Files::Read(Files::ShippedFolder() + "/mistakes.txt"), "") << "found while packing";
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

TEST_F(GameTest, MusicGoesRoundWithoutAClick) {
  for (auto* name : {"bgm_home", "bgm_merge", "bgm_event", "bgm_story"}) {
    const auto music = LoadAsset<AudioClip>(std::string("Audios/BGM/") + name);
    ASSERT_TRUE(music) << name;
    SoundReader reader(music->encoded);
    std::vector<std::int16_t> piece(4096), last;
    while (reader.Read(piece)) last = piece;
    reader.Seek(0);
    // Gives the piece its full size again, whatever the reads before the end left of it.
    piece.resize(4096);
    reader.Read(piece);
    // The values of two channels alternate, so the last two are the final sample of each: with
    // 4096 values side is 4094.
    const auto side = last.size() - 2;
    // Both channels together may jump by up to 199, out of the 32767 that 16 bits reach.
    EXPECT_LT(std::abs(piece[0] - last[side]) + std::abs(piece[1] - last[side + 1]), 200) << name;
  }
}

}  // namespace
