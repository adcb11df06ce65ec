/*
 * Tests the downloads from end to end, with real files and a small server on this machine that
 * hands out a folder. The fixture packs two shipped bundles, serves a map of 10,000 bytes, and
 * collects the results and stages that are reported. Tests start a request with Want or Fetch, and
 * Await steps the engine until a condition holds, since nothing moves without frames. The first
 * group covers the queue and odd servers, the next the download folder at a start, then damaged
 * bundles, and finally pictures, decorations and groups.
 */
#include <sys/resource.h>

#include <fstream>

#include "assets/AssetUtils.h"
#include "assets/FilePathTools.h"
#include "assets/download/CustomDownloadSubsystem.h"
#include "assets/download/DownloadManager.h"
#include "assets/download/OnlineImgManager.h"
#include "assets/testing/FolderServer.h"
#include "assets/testing/PackedContent.h"
#include "assets/versions/VersionManager.h"
#include "engine/core/Json.h"
#include "engine/draw/Pictures.h"
#include "engine/io/BundleFile.h"
#include "engine/io/Preferences.h"
#include "library/assets/MapDownloadMgr.h"
#include "library/assets/NewDecoAssetManager.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/ConfigurationController.h"

namespace {

namespace fs = std::filesystem;
using enum DownloadResult;
using FilePathTools::GetBundleLoadPath;

auto& Downloads() { return DownloadManager::Instance(); }
auto& Versions() { return VersionManager::Instance(); }
std::string Sum(std::string_view content) { return AssetUtils::FormatMD5(AssetUtils::CreateMD5(content)); }

class DownloadTest : public PackedContent {
 protected:
  DownloadTest() {
    Preferences::Open("");
    // These become configs/well.ab and configs/pond.ab, the shipped bundles that later tests copy,
    // move and damage.
    Write("Configs/Well/Prices.json", "[3]");
    Write("Configs/Pond/Fish.json", "[\"carp\"]");
    Pack();
    Begin();
    // Running numbers, so a piece that lands in the wrong place changes the content and its sum.
    for (int i = 0; content.size() < 10'000; ++i) content += std::to_string(i);
    content.resize(10'000);
    Serve("maps/map", content);
  }
  void Begin() {
    // Kept apart from the constructor because tests repeat it after a Restart or after they have
    // cleared the address.
    ConfigurationController::Instance().Res_Server_URL_Beta = server.url;
    EventBus::Register<DownloadFileEvent>([this](const DownloadFileEvent& event) { stages += event.stage + " "; });
  }
  void Serve(const std::string& file, std::string_view bytes) {
    Files::Write(folder + "/server/android/" + file, bytes);
  }
  DownloadManager::Download Want(const std::string& name = "map") {
    // The expected sum is that of content, whatever is served under the name, so serving other
    // bytes is enough for a mismatch.
    return Downloads().DownloadInSeconds("maps", name, Sum(content),
                                         [this](DownloadInfo& file) { results.push_back(file.result); });
  }
  void Await(const Callback<bool()>& condition) {
    // Gives up after 60,000 frames, a minute or more with the sleep. The pause leaves time for the
    // server and for the sums that are worked out in the background.
    for (int frame = 0; frame < 60'000 && !condition(); ++frame) {
      Engine::Step(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // A failed assertion leaves only this function, and the calling test goes on.
    ASSERT_TRUE(condition());
  }
  DownloadResult Fetch(const std::string& name = "map") {
    // Cleared, so that the first entry belongs to this fetch.
    results.clear();
    Want(name);
    Await([&] { return !results.empty(); });
    return results.at(0);
  }
  void Run(Task<> task) {
    const auto run = Versions().Run(std::move(task));
    Await([&] { return !run.Running(); });
  }

  FolderServer server{folder + "/server"};
  std::string content, stages;
  std::vector<DownloadResult> results;
  // partial has to match DownloadInfo::TempPath(), and it is built from map, which must come
  // first.
  const std::string map = GetBundleLoadPath("map"), partial = map + ".temp";
};

TEST_F(DownloadTest, AFileGoesOnWhereItStopped) {
  // Stands for what an earlier run of the game left behind.
  Files::Write(partial, content.substr(0, 4000));
  std::vector<int> progress;
  const auto download = Want();
  download->onProgressChange += [&](int here, int) { progress.push_back(here); };
  EXPECT_EQ(Want(), download) << "a second caller shares it";
  Await([&] { return download->isFinished; });

  // One download, yet both callers are answered.
  EXPECT_EQ(results, (std::vector{Success, Success}));
  EXPECT_NE(server.Heard("GET").at(0).find("Range: bytes=4000-10000"), std::string::npos);
  // Bytes that were here before count as progress, so the first report is already beyond 4000.
  EXPECT_GT(progress.front(), 4000);
  EXPECT_EQ(Files::Read(map), content);
  EXPECT_FALSE(fs::exists(partial));
  EXPECT_EQ(stages, "finish ");
  // The blank in front shows that sums are trimmed. The map lies in the folder with its sum, and
  // the other file doesn't exist, so only that one is wanted.
  EXPECT_EQ(DownloadManager::FiterUpdateFiles({{"map", " " + Sum(content)}, {"other", "1"}}),
            (FileSums{{"other", "1"}}));
}

TEST_F(DownloadTest, AnOddServerCostsAtMostAnAttempt) {
  struct Case {
    const char* what;
    std::string kept, firstReply;
    std::size_t attempts;
  };
  // A whole reply to a range request replaces the old 4000 bytes within the attempt. A broken
  // connection or an error page leaves the partial file for a second attempt. A body of 20,000
  // bytes exceeds the 10,000 that HEAD told and is thrown away. With 10,004 bytes here the range
  // begins behind the end; the 416 removes them and the second attempt starts from nothing.
  const auto whole = LocalServer::Found(content);
  for (auto& [what, kept, firstReply, attempts] :
       std::vector<Case>{{"knows no ranges", content.substr(0, 4000), whole, 1},
                         {"hangs up in the middle", "", whole.substr(0, 6000), 2},
                         {"sends more than the file", "", LocalServer::Found(content + content), 2},
                         {"sends an error page", content.substr(0, 4000), LocalServer::Missing(), 2},
                         {"has nothing beyond what is here", content + "more", "", 2}}) {
    // Each case starts with its own partial file and without the finished map of the case before.
    Files::Write(partial, kept);
    fs::remove(map);
    const auto before = server.Heard("GET").size();
    // Replaces only the first GET. HEAD requests and later GETs go to the folder server, and an
    // empty firstReply replaces nothing.
    server.Meddle([once = firstReply](const std::string& request) mutable {
      return request.starts_with("GET") && !once.empty() ? std::optional(std::exchange(once, "")) : std::nullopt;
    });
    EXPECT_EQ(Fetch(), Success) << what;
    EXPECT_EQ(Files::Read(map), content) << what;
    // The server remembers all requests, so only those since the start of the case count.
    EXPECT_EQ(server.Heard("GET").size() - before, attempts) << what;
  }
}

TEST_F(DownloadTest, AWrongFileIsTriedFourTimesAndLeavesNothing) {
  // The size is right, as HEAD tells it for these same bytes; only the sum can give the file away.
  Serve("maps/map", "not a map");
  std::string left;
  SdkHooks::Instance().onCommonGameEvent += [&](CommonGameEventType type, const std::vector<std::string>& values) {
    // The third value of a head report is the number of attempts left, so four attempts spell
    // 3210.
    if (type == CommonGameEventType::HeadFileStart) left += values.at(2);
  };
  EXPECT_EQ(Fetch(), Md5Error);
  EXPECT_EQ(left, "3210");
  EXPECT_FALSE(fs::exists(partial) || fs::exists(map));
  // A wrong sum sends no DownloadFileEvent.
  EXPECT_EQ(stages, "");
}

TEST_F(DownloadTest, WhatCannotBeHadFailsAndFreesItsPlace) {
  // With a single place, a failure that didn't free it would keep all later fetches in this test
  // from starting.
  Downloads().SetMaxDownloadsCount(1);
  EXPECT_EQ(Fetch("missing"), Failed);
  // The server does have this file. The fetch fails because the name leads out of the download
  // folder and gets no place to be saved.
  Serve("outside", content);
  EXPECT_EQ(Fetch("../outside"), Failed);
  // The version file doesn't know it, so there is no address.
  const auto unlisted = Downloads().DownloadInSeconds("unlisted.ab", "1", {});
  Await([&] { return unlisted->isFinished; });
  EXPECT_EQ(unlisted->result, Failed);

  // On Linux this device can be opened but reports a full disk on each write, so the attempt gets
  // as far as the body and fails there.
  fs::create_symlink("/dev/full", partial);
  EXPECT_EQ(Fetch(), Failed);
  EXPECT_TRUE(stages.starts_with("DiskFullException")) << stages;
  fs::remove(partial);
  EXPECT_EQ(Fetch(), Success);

  // Nothing can be reached at port 0.
  ConfigurationController::Instance().Res_Server_URL_Beta = "http://127.0.0.1:0/";
  EXPECT_EQ(Fetch(), ServerUnreachable);
}

TEST_F(DownloadTest, TenFilesComeFourAtATime) {
  int begun = 0;
  SdkHooks::Instance().onCommonGameEvent += [&](CommonGameEventType type, const std::vector<std::string>&) {
    begun += type == CommonGameEventType::HeadFileStart;
    // Each of these files needs one attempt, so the starts minus the results are the downloads
    // under way.
    EXPECT_LE(begun - std::ssize(results), 4);
  };
  for (int i = 0; i < 10; ++i) {
    Serve("maps/" + std::to_string(i), content);
    Want(std::to_string(i));
  }
  // Asking only queues; the first step then fills all four places at once.
  EXPECT_EQ(begun, 0);
  Engine::Step(0.01);
  EXPECT_EQ(begun, 4);
  Await([&] { return results.size() == 10; });
  EXPECT_EQ(results, std::vector(10, Success));
}

TEST_F(DownloadTest, AnAbortAnswersEverybodyAndTheFileCanBeWantedAgainAtOnce) {
  // With one place the map runs while the other file waits, so both ways to abort are covered.
  Downloads().SetMaxDownloadsCount(1);
  server.Meddle([](const std::string& request) {
    return request.starts_with("GET") ? std::optional<std::string>("") : std::nullopt;
  });
  Want();
  Want("waits");
  Await([&] { return !server.Heard("GET").empty(); });
  // Lifted before the abort, so the request that follows is served as usual.
  server.Meddle({});
  Downloads().AbortAllDownloadTask();
  // The abort calls nobody back by itself; the answers come in a later frame.
  EXPECT_TRUE(results.empty());
  // Has the name and sum of the aborted download, which still holds its entry in running_. It must
  // neither join that one nor start before it is gone.
  Want();
  Await([&] { return results.size() == 3; });
  EXPECT_EQ(results, (std::vector{ForceAbort, ForceAbort, Success}));
}

TEST_F(DownloadTest, AnEventsBundleCarriesItsSumInItsName) {
  // The version and the sum are stripped and the underscore becomes a slash, so the file ends up
  // as prefabs/race.ab.
  const auto name = "prefabs_race_7_" + Sum(content) + ".ab";
  Serve("activities/spring/" + name, content);
  const auto download = Downloads().DownloadInSeconds("spring", name, ActivityResType::Activity, {});
  Await([&] { return download->isFinished; });
  EXPECT_EQ(Files::Read(GetBundleLoadPath("prefabs/race.ab")), content);
}

// --- The download folder at a start ---

TEST_F(DownloadTest, TheShippedBundlesAreCopiedOnceAndAllOfThem) {
  const auto well = GetBundleLoadPath("configs/well.ab");
  // Counts windows that would be shown to the player. A bundle that can't be copied must not open
  // one.
  int told = 0;
  EventBus::Register<ConfirmWindowEvent>([&] { ++told; });
  // Without a server address the shipped bundles are left where they are.
  ConfigurationController::Instance().Res_Server_URL_Beta.clear();
  Run(Versions().CheckInInitialPacketExport(true));
  EXPECT_FALSE(fs::exists(well)) << "no server will ever replace one";

  Begin();
  // Taken away so that one copy fails while the other succeeds.
  fs::rename(FileOf("configs/pond.ab"), folder + "/aside");
  ASSERT_TRUE(Versions().IsNeedPatchVersionAfterOverLayInstall());
  Run(Versions().PatchVersionAfterOverLayInstall());
  EXPECT_EQ(Files::Read(well), Files::Read(FileOf("configs/well.ab")));
  // The mark is set only when all bundles have been copied, so a later start tries again.
  EXPECT_FALSE(Preferences::Has("InInitialPacketExported")) << "one could not be copied";
  EXPECT_EQ(told, 0);

  fs::rename(folder + "/aside", FileOf("configs/pond.ab"));
  // The stored version file is in order by now, so it is the export check, not the patch, that
  // brings the missing bundle.
  EXPECT_FALSE(Versions().IsNeedPatchVersionAfterOverLayInstall());
  Run(Versions().CheckInInitialPacketExport(false));
  EXPECT_TRUE(FilePathTools::IsFileExists("configs/pond.ab"));
  EXPECT_EQ(Preferences::GetText("InInitialPacketExported"), Versions().GetLocalVersion()->UniqueID);
  // Shows that the mark is believed: once it is set, a bundle that was removed isn't copied again.
  fs::remove(well);
  Run(Versions().CheckInInitialPacketExport(false));
  EXPECT_FALSE(fs::exists(well));
}

TEST_F(DownloadTest, ANewAppKeepsTheStoredBundlesThatAreItsOwn) {
  Run(Versions().PatchVersionAfterOverLayInstall());
  // Taken before the second Pack, so it lists the old hash of the well bundle and the unchanged
  // one of the pond.
  const auto older = *Files::Read(GetBundleLoadPath("Version.txt"));
  Write("Configs/Well/Prices.json", "[4]");
  Pack();
  auto ofAnotherEngine = older;
  // Only the first digit changes, from 1.0.0f1 to 2.0.0f1; the rest of the version file stays as
  // it was.
  ofAnotherEngine.replace(older.find("1.0.0f1"), 1, "2");
  for (auto& [stored, keeps] : {std::pair(older, true), {ofAnotherEngine, false}, {"no version file", false}}) {
    Files::Write(GetBundleLoadPath("Version.txt"), stored);
    // The word can't be mistaken for a real bundle, so it shows afterwards which files were kept
    // and which were replaced. No version file lists event.ab.
    for (auto* file : {"configs/well.ab", "configs/pond.ab", "event.ab"})
      Files::Write(GetBundleLoadPath(file), "stored");
    Restart();
    Begin();
    ASSERT_TRUE(Versions().IsNeedPatchVersionAfterOverLayInstall());
    Run(Versions().PatchVersionAfterOverLayInstall());
    // The well has changed in the new app, so it is replaced in all three cases. The pond and the
    // event's bundle survive only with a readable version file of the same engine.
    EXPECT_EQ(Files::Read(GetBundleLoadPath("configs/well.ab")), Files::Read(FileOf("configs/well.ab")));
    EXPECT_EQ(Files::Read(GetBundleLoadPath("configs/pond.ab")) == "stored", keeps);
    EXPECT_EQ(FilePathTools::IsFileExists("event.ab"), keeps);
  }
}

// --- Damage ---

std::string Picture(int width) {
  // The pixels stay blank. The width tells pictures apart, since JPEG may change colours but not
  // the size.
  Texture picture;
  picture.width = width;
  picture.height = 2;
  picture.pixels.resize(static_cast<std::size_t>(width) * 2);
  return Pictures::EncodeJpeg(picture, 50);
}

std::string Prices() {
  const auto text = LoadAsset<TextAsset>("Configs/Well/Prices");
  return text ? text->text : "none";
}

TEST_F(DownloadTest, NoFlippedBitInABundleIsTakenForContent) {
  const auto sound = *Files::Read(FileOf("configs/well.ab"));
  // Tries every fifth bit to save time. As 5 and 8 share no factor, all eight positions in a byte
  // still get their turn.
  for (std::size_t bit = 0; bit < sound.size() * 8; bit += 5) {
    auto damaged = sound;
    damaged[bit / 8] ^= static_cast<char>(1 << bit % 8);
    // Opened for reading as well, so the file is overwritten in place and not cut to nothing
    // first.
    std::ofstream(FileOf("configs/well.ab"), std::ios::binary | std::ios::in) << damaged;
    ResourcesManager::Instance().Clear();
    // On odd bits the bundle is opened before the content is asked for, so both ways to come upon
    // the damage are tried.
    if (bit % 2) HasAsset<TextAsset>("Configs/Well/Prices");  // the bundle is open already
    const auto prices = Prices();
    // Either the true content or none at all; a changed text would mean that the damage went
    // unnoticed.
    ASSERT_TRUE(prices == "[3]" || prices == "none") << "bit " << bit << " gives " << prices;
  }
}

TEST_F(DownloadTest, APictureWithAWrongPixelIsDamage) {
  Write("Configs/Well/Rose.jpg", Picture(50));
  Pack();
  const auto file = FileOf("configs/well.ab");
  // Opens the bundle anew each time, so the second call reads the damaged file.
  auto load = [&] { return BundleFile::Open(file, "well")->Load("rose", Texture::kAsset); };
  EXPECT_TRUE(load());
  auto damaged = *Files::Read(file);
  // Flips one bit at 200 bytes after the start of the entry's name.
  damaged[damaged.find("rose.tga") + 200] ^= 1;
  Files::Write(file, damaged);
  EXPECT_THROW(load(), std::runtime_error);
}

TEST_F(DownloadTest, ASmallBundleThatClaimsGigabytesGetsNone) {
  auto bundle = *Files::Read(FileOf("configs/well.ab"));
  // In a ZIP file's central directory the uncompressed size is four bytes at offset 24, lowest
  // first. Setting the top byte to 0x95 makes it claim about 2.5 GB.
  constexpr std::size_t kSizeInDirectory = 24;
  bundle[bundle.find("PK\1\2") + kSizeInDirectory + 3] = '\x95';
  std::ofstream(FileOf("configs/well.ab"), std::ios::binary | std::ios::in) << bundle;
  ResourcesManager::Instance().Clear();
  const auto mostKilobytes = [] {
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    // The highest use so far, in kilobytes on Linux. It doesn't fall when memory is freed, so even
    // a short peak shows in the difference.
    return used.ru_maxrss;
  };
  const auto before = mostKilobytes();
  EXPECT_EQ(Prices(), "none");
  EXPECT_LT(mostKilobytes() - before, 1'000'000);
}

TEST_F(DownloadTest, ADamagedBundleGivesWayToASoundOneAndIsWantedAgain) {
  // Puts copies of the shipped bundles into the download folder, which the test then plays off
  // against the shipped ones.
  Run(Versions().PatchVersionAfterOverLayInstall());
  const auto sound = *Files::Read(FileOf("configs/well.ab")), stored = GetBundleLoadPath("configs/well.ab");
  auto wrongInside = sound;
  // Just behind the entry's name, so the bundle still has its full length and only something
  // inside is wrong.
  wrongInside[wrongInside.find("prices.json") + 12] ^= 4;

  Files::Write(FileOf("configs/well.ab"), wrongInside);
  ResourcesManager::Instance();
  EXPECT_EQ(Prices(), "[3]") << "the copy stands in for what came with the game";
  Files::Write(FileOf("configs/well.ab"), sound);

  auto newer = *Versions().LoadVersionFileInDownloadPath();
  // Gives the stored bundle a hash that the shipped one lacks, so the shipped file can't pass for
  // the newer version.
  newer.ResGroups["UI"]->AssetBundles["configs/well.ab"].HashString = "newer";
  // Two kinds of damage: a flipped bit inside, and a file that breaks off half way.
  for (auto& damaged : {wrongInside, sound.substr(0, sound.size() / 2)}) {
    Files::Write(GetBundleLoadPath("Version.txt"), WriteJson(newer));
    Files::Write(stored, damaged);
    Restart();
    ResourcesManager::Instance();
    Versions().SetRemoteVersion(newer.Clone());
    // Hashes agree and the file is there, so nothing seems wanted until somebody loads the bundle.
    // This check has to come before Prices().
    EXPECT_TRUE(Versions().GetUpdateFiles("UI").empty());
    // The stored copy turns out to be damaged and the shipped bundle steps in; from then on the
    // newer one is wanted again.
    EXPECT_EQ(Prices(), "[3]");
    EXPECT_EQ(Versions().GetUpdateFiles("UI"), std::vector<std::string>{"configs/well.ab"});
  }
}

TEST_F(DownloadTest, NoFlippedBitInTheLocalVersionFileHidesWhatCameWithTheGame) {
  Run(Versions().PatchVersionAfterOverLayInstall());
  const auto file = GetBundleLoadPath("Version.txt"), sound = *Files::Read(file);
  // Changes the lowest bit of every third byte, so names, hashes and punctuation are hit in turn.
  // Some of these files still parse and some don't, and the shipped content must be found either
  // way.
  for (std::size_t at = 0; at < sound.size(); at += 3) {
    auto damaged = sound;
    damaged[at] ^= 1;
    std::ofstream(file) << damaged;
    Restart();
    ResourcesManager::Instance();
    ASSERT_EQ(Prices(), "[3]") << damaged;
    ASSERT_EQ(Versions().GetAssetBundleInfo("configs/well.ab").AssetBundleName, "configs/well.ab") << damaged;
  }
}

// --- What no version file lists ---

TEST_F(DownloadTest, PicturesComeOnceEachAndAFewAtATime) {
  std::map<int, int> widths;
  auto load = [&](int i, bool anew) {
    OnlineImgManager::Instance().LoadSprite(
        Format("{0}android/{1}/head.jpg", {server.url, i}),
        [&, i](std::shared_ptr<Sprite> sprite) { widths[i] = sprite ? sprite->width : 0; }, anew);
  };
  // The fifth is served but is no picture, and the sixth isn't served at all.
  for (int i = 1; i <= 5; ++i) Serve(std::to_string(i) + "/head.jpg", i == 5 ? "no picture" : Picture(i));
  for (int i = 1; i <= 6; ++i) load(i, false);
  Await([&] {
    EXPECT_LE(CustomDownloadSubsystem::Instance().CurrentDownloadCount(), 4);
    return widths.size() == 6;
  });
  EXPECT_EQ(widths, (std::map<int, int>{{1, 1}, {2, 2}, {3, 3}, {4, 4}, {5, 0}, {6, 0}}));

  widths.clear();
  // The server's picture changes, but the old width 1 must come back without a frame going by.
  // Only a request with anew set fetches the new one.
  Serve("1/head.jpg", Picture(9));
  load(1, false);
  EXPECT_EQ(widths[1], 1) << "from the disk, at once";
  load(1, true);
  Await([&] { return widths[1] == 9; });
}

TEST_F(DownloadTest, ADecorationIsFetchedByItsKeyAndForgottenWhenNobodyShowsIt) {
  auto publish = [&](const std::string& name, const std::string& ending, const std::string& bytes) {
    Serve("DynRes/" + name + ending, bytes);
    // The sum lies beside the file in a text of its own, with a line break that has to be ignored.
    Serve("DynRes/" + name + ".txt", Sum(bytes) + "\n");
  };
  // The list leads from a key to a file. The last path points out of the folder and must be
  // refused.
  publish("pathfile", ".json",
          R"({"bench": {"path": "bench.jpg"}, "prices": {"path": "prices.ab"}, "evil": {"path": "../x.jpg"}})");
  publish("bench", ".jpg", Picture(7));
  publish("prices", ".ab", *Files::Read(FileOf("configs/well.ab")));
  auto& decorations = NewDecoAssetManager::Instance();
  bool hasPaths = false;
  decorations.DownPathFile([&](bool isLoaded) { hasPaths = isLoaded; });
  Await([&] { return hasPaths; });

  std::shared_ptr<Sprite> bench;
  std::shared_ptr<TextAsset> prices;
  // Asked for with a capital although the list has it in lower case, so keys have to match
  // regardless of case.
  decorations.Load<Sprite>("Bench", [&](std::shared_ptr<Sprite> loaded) { bench = loaded; });
  decorations.Load<TextAsset>("prices", [&](std::shared_ptr<TextAsset> loaded) { prices = loaded; });
  Await([&] { return bench && prices; });
  EXPECT_EQ(bench->width, 7);
  EXPECT_EQ(prices->text, "[3]");
  // Begins as true, so the check also fails if the callback isn't called at once.
  bool isEvilHere = true;
  decorations.Download("evil", [&](bool isHere) { isEvilHere = isHere; });
  EXPECT_FALSE(isEvilHere);

  // Lets go of the test's own pointer. From here the weak one tells whether the manager still
  // holds the text.
  const std::weak_ptr<TextAsset> unused = std::exchange(prices, nullptr);
  decorations.CleanUnusedAsset(1);
  EXPECT_FALSE(unused.expired());
  decorations.CleanUnusedAsset(0);
  EXPECT_TRUE(unused.expired());
  // The test still shows the bench, so cleaning up has kept it and the same object is handed out
  // again.
  decorations.Load<Sprite>("bench", [&](std::shared_ptr<Sprite> loaded) { EXPECT_EQ(loaded, bench); });
}

TEST_F(DownloadTest, AGroupTellsItsAverageAndTakesItsDownloadsAlongWhenItIsRemoved) {
  auto& groups = MapDownloadMgr::Instance();
  // Counts as done at one half. With the map at 1 the average is (1 + 0.5) / 2 = 0.75, which a
  // float holds exactly.
  const auto half = std::make_shared<DownloadInfo>(DownloadInfo{.currProgress = 0.5f, .isFinished = true});
  float told = -1;
  groups.AddTask("map", {Want(), half}, [&](float progress) { told = progress; });
  Await([&] { return !groups.HaveTask(); });
  EXPECT_EQ(told, 0.75f);

  Serve("maps/other", content);
  const auto other = Want("other");
  groups.AddTask("map", {other}, nullptr);
  // Aborting by name leaves a waiting download alone, so a frame goes by first to let this one
  // begin.
  Engine::Step(0);
  groups.RemoveTask("map");
  Await([&] { return other->result != Unknown; });
  EXPECT_EQ(other->result, ForceAbort);
}

}  // namespace
