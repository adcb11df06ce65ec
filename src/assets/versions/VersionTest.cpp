/*
 * Plays the life of bundles through a packed game and a server that reads its files from a folder.
 * The fixture packs two windows, clones the local version file, gives the clone a newer version
 * and other sums for one window, and serves it as the remote file. The tests load both files with
 * Load(), put files where downloads would lie, take them over, and look at what is still wanted.
 * Restart() is followed by Begin(), which points the game at the server again. Further tests cover
 * the question for a newer app, paths that leave their folder, and the screen that checks the
 * bundles.
 */
#include "assets/AssetConfigController.h"
#include "assets/AssetUtils.h"
#include "assets/EncryptDecrypt.h"
#include "assets/FilePathTools.h"
#include "assets/Register.h"
#include "assets/testing/FolderServer.h"
#include "assets/testing/PackedContent.h"
#include "assets/versions/AssetCheck.h"
#include "assets/versions/EnterAssetCheck.h"
#include "assets/versions/VersionManager.h"
#include "engine/core/Json.h"
#include "engine/io/Preferences.h"
#include "library/assets/ProductResources.h"
#include "sdk/ConfigServer.h"
#include "sdk/ConfigurationController.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

auto& Versions() { return VersionManager::Instance(); }

// A packed game and a server that has a newer version of its window.
class VersionTest : public PackedContent {
 protected:
  // Pack() comes before the clone, because the served file is made from the version file of the
  // packed game and differs from it in one bundle only.
  VersionTest() {
    Preferences::Open("");
    Write("Prefabs/Home/UIHome.xml", "<Node/>");
    Write("Prefabs/Well/UIWell.xml", "<Node/>");
    Write("Resources/Prefabs/Android/AssetCheck.xml", "<Node><AssetCheck/></Node>");
    Pack();
    Begin();
    auto newer = *Versions().GetLocalVersion()->Clone();
    newer.Version = "v1_0_1";
    // ResGroups holds shared pointers. Changing a copy of the group keeps the new sums out of the
    // local version, whether or not the clone shares its groups with it.
    auto group = std::make_shared<VersionItemInfo>(*newer.ResGroups["UI"]);
    group->AssetBundles["prefabs/home.ab"].HashString = "new";
    // This is the sum that the update list hands out beside the bundle's name, so the tests look
    // for 0123 there.
    group->AssetBundles["prefabs/home.ab"].Md5 = "0123";
    newer.ResGroups["UI"] = group;
    Serve(WriteJson(newer));
  }
  void Begin() {
    StorageManager::Instance().GetStorage<StorageCommon>();
    ConfigurationController::Instance().Res_Server_URL_Beta = server.url;
  }
  // Overwrites the server's one version file, so the last call before a fetch decides what the
  // game gets to see.
  void Serve(const std::string& file) { Files::Write(folder + "/server/android/Version.1.txt", file); }
  // Turns the callback into a return value. The answer may come within the call or frames later,
  // so the loop steps the engine and also sleeps, which gives the request real time to travel. It
  // relies on LoadVersionFile() answering when it fails, too.
  bool Load() {
    std::optional<bool> answer;
    Versions().LoadVersionFile([&](bool success) { answer = success; });
    while (!answer) {
      Engine::Step(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return *answer;
  }
  std::vector<std::string> Wanted() const { return Versions().GetUpdateFiles("UI"); }

  // The member is built after the base class and before the constructor's body, where Begin()
  // reads its url.
  FolderServer server{folder + "/server"};
};

// Follows one changed bundle: wanted at first, no longer wanted once it is downloaded and taken
// over, and wanted again when its file disappears.
TEST_F(VersionTest, ChangedBundlesAreWantedUntilTheyAreHere) {
  ASSERT_TRUE(Load());
  EXPECT_EQ(Versions().GetResDesplayVersion(), "v1.0.1");
  EXPECT_EQ(StorageManager::Instance().GetStorage<StorageCommon>().resVersion, "v1_0_1");
  EXPECT_EQ(Versions().GetUpdateFilesDict("UI"), (OrderedMap<std::string, std::string>{{"prefabs/home.ab", "0123"}}));
  // The address holds the remote version, v1_0_1, so a new version never reads from the folder of
  // an older one.
  EXPECT_EQ(Versions().GetRemoteAssetBundleUrl("prefabs/home.ab"), server.url + "android/v1_0_1/prefabs/home.ab");

  const auto stored = FilePathTools::GetBundleLoadPath("prefabs/home.ab");
  // The text has another sum than 0123. RefreshRemoteToLocal() takes the bundle over all the same,
  // so comparing sums is up to whoever downloads.
  Files::Write(stored, "downloaded");
  Versions().RefreshRemoteToLocal({"prefabs/home.ab"});
  // After a restart the takeover can be known only from what was saved.
  Restart();
  Begin();
  ASSERT_TRUE(Load());
  EXPECT_EQ(Wanted(), std::vector<std::string>()) << "the window that came with the game counts as here, too";
  // The local version file goes on listing the new sums. It is the missing file alone that makes
  // the bundle wanted again.
  std::filesystem::remove(stored);
  EXPECT_EQ(Wanted(), std::vector<std::string>{"prefabs/home.ab"}) << "the old one that came with the game won't do";
}

// Packing a changed window over the old data stands for installing a newer game. GetBundleFile()
// must then change from the download, which it named before, to the shipped file.
TEST_F(VersionTest, ANewGameReadsItsOwnBundlesAndNotAnOldDownload) {
  ASSERT_TRUE(Load());
  const auto stored = FilePathTools::GetBundleLoadPath("prefabs/home.ab");
  Files::Write(stored, "downloaded");
  Versions().RefreshRemoteToLocal({"prefabs/home.ab"});
  EXPECT_EQ(Versions().GetBundleFile("prefabs/home.ab"), stored);

  Write("Prefabs/Home/UIHome.xml", "<Node name='New'/>");
  Pack();
  Restart();
  Begin();
  // The answer is left unchecked, since this is about the choice between two files on the device.
  Load();
  EXPECT_EQ(Versions().GetBundleFile("prefabs/home.ab"), FileOf("prefabs/home.ab"));
}

// The second release has another window, and its owner publishes it late.
TEST_F(VersionTest, TwoReleasesMeetOneServer) {
  // The name goes into the window's content, so each release has a window with sums of its own.
  // Version and code must be written before Pack(), which builds the release from these files.
  const auto release = [&](const std::string& name, const std::string& version, const std::string& code) {
    Write("Prefabs/Home/UIHome.xml", "<Node name='" + name + "'/>");
    Write("Resources/Settings/AssetConfigController.json",
          R"({"RootVersion": ")" + version + R"(", "VersionCode": ")" + code + R"("})");
    Pack("release " + folder + "/" + name);
  };
  const auto publish = [&] { Pack("publish " + folder + "/published " + folder + "/server"); };
  // Each release gets its own data folder beside its own installation, and so acts as a separate
  // device that asks the same server.
  const auto wanted = [&](const std::string& name) {
    Restart();
    Files::SetFolders(folder + "/data of " + name, folder + "/" + name);
    Begin();
    EXPECT_TRUE(Load());
    return Wanted();
  };
  const std::vector<std::string> none, window{"prefabs/home.ab"};
  release("First", "v1_0_9", "1");
  publish();
  // As text, v1_0_10 would sort before v1_0_9. The expectations below hold only if the parts are
  // compared as numbers.
  release("Second", "v1_0_10", "1");
  EXPECT_EQ(wanted("Second"), none) << "the first one's content won't do";
  publish();
  // Both releases have the code 1, so the first one is offered the window of the newer v1_0_10.
  EXPECT_EQ(wanted("First"), window);
  EXPECT_EQ(wanted("Second"), none);
  // The code changes to 2 here. What this release publishes is newer than the second one's
  // content, but meant for apps with the same code.
  release("Third", "v1_0_11", "2");
  publish();
  EXPECT_EQ(wanted("Second"), none) << "the third one's code is another";
  EXPECT_EQ(wanted("Third"), none);
}

// Sets the remote version by hand instead of loading it, with a group that gives a bundle only
// when it is named.
TEST_F(VersionTest, OtherGroupsGiveTheBundlesThatAreAskedFor) {
  auto remote = *Versions().GetLocalVersion()->Clone();
  auto event = std::make_shared<VersionItemInfo>();
  event->Version = "v2";
  for (auto* name : {"event/race.ab", "event/fish.ab"})
    event->Add(name, {.AssetBundleName = name, .HashString = "1", .Md5 = name, .AssetBundlePathAddress = name});
  // Such a bundle comes from a library. AssetBundleNameOutside picks the entry with the same
  // CustomName, pond, whose address and commit c1 go into the url, and AssetBundlePathOutside
  // takes the place of the usual path.
  event->AssetBundles["event/fish.ab"].FromOutside = true;
  event->AssetBundles["event/fish.ab"].AssetBundleNameOutside = "pond";
  event->AssetBundles["event/fish.ab"].AssetBundlePathOutside = "animals/fish.ab";
  remote.Add("Event", event);
  remote.ResPublicLibraryCommits.push_back(std::make_shared<ResPublicLibraryCommit>(
      ResPublicLibraryCommit{.CustomName = "pond", .Res_Server_URL_Beta = "http://library", .Commit = "c1"}));
  Versions().SetRemoteVersion(std::make_shared<VersionInfo>(remote));

  EXPECT_TRUE(Versions().GetUpdateFiles("Event").empty()) << "nobody asked for one";
  EXPECT_EQ(Versions().GetUpdateFiles("Event", "event/race.ab"), std::vector<std::string>{"event/race.ab"});
  EXPECT_EQ(Versions().GetRemoteAssetBundleUrl("event/fish.ab"),
            "http://library/android/c1/v10000_0_1/animals/fish.ab");
  EXPECT_EQ(Versions().GetRemoteAssetBundleUrl("event/none.ab"), "");

  // The file must lie there as well: a bundle that is listed without its file would still be
  // wanted.
  Files::Write(FilePathTools::GetBundleLoadPath("event/race.ab"), "downloaded");
  Versions().RefreshRemoteToLocal({"event/race.ab"});
  // The local group takes over the remote version v2, although just one of its two bundles has
  // come. Its list of files therefore has to be read together with its version.
  EXPECT_EQ(Versions().GetGroupVersion("Event")->Version, "v2");
  EXPECT_EQ(Versions().GetFilesInGroup("Event"), std::vector<std::string>{"event/race.ab"});
  EXPECT_TRUE(Versions().GetUpdateFiles("Event", "event/race.ab").empty());

  // What was downloaded once counts on when the game begins without its server.
  Versions().StartProtectAndMergeDownloadedVersions(Versions().LoadVersionFileInDownloadPath());
  // The first bundle comes from the merged download file. The second comes from the shipped file,
  // which now counts as the remote one, too.
  EXPECT_TRUE(Versions().GetLocalVersion()->Find("event/race.ab"));
  EXPECT_TRUE(Versions().GetRemoteVersion()->Find("prefabs/home.ab"));
}

TEST_F(VersionTest, TheServerIsAskedOnceADay) {
  Pass(100);
  ASSERT_TRUE(Load());
  // Within the same day the answer is true without a new request, so the server's count stays at
  // 1.
  EXPECT_TRUE(Load());
  EXPECT_EQ(server.Heard().size(), 1u);
  // A day has 86,400 seconds; 50 more make the remote file due again.
  Engine::Step(86'450);
  EXPECT_TRUE(Load());
  EXPECT_EQ(server.Heard().size(), 2u);
}

TEST_F(VersionTest, WithoutAVersionFileTheGameGoesOnWithItsOwn) {
  // Among these are JSON that breaks off, JSON that is no object, and a web page. A refused file
  // must not count as the day's fetch, or the next round would answer true without asking.
  for (auto* garbage : {"", "{", "[]", "<html>"}) {
    Serve(garbage);
    EXPECT_FALSE(Load()) << garbage;
    EXPECT_EQ(Versions().GetRemoteVersion()->Version, "v1_0_0");
    EXPECT_TRUE(Wanted().empty());
  }
  std::filesystem::remove_all(folder + "/server");
  EXPECT_FALSE(Load());
  // An unreadable file in the download folder is passed over, and the shipped one takes its place.
  Files::Write(FilePathTools::GetBundleLoadPath("Version.txt"), "garbage");
  Load();
  EXPECT_TRUE(Versions().GetLocalVersion()->Find("prefabs/home.ab"));

  // The failed loads have already asked the server, so requests are counted from here. Neither
  // offline nor protect mode may add one.
  const auto asked = server.Heard().size();
  Versions().StartOfflineMode();
  EXPECT_TRUE(Load());
  Versions().StartProtect();
  // Long enough for the manager to notice the network and leave offline mode by itself. Protect
  // mode is still on and keeps the next Load() from asking.
  Pass(12);
  EXPECT_FALSE(Versions().OfflineMode()) << "the network is there";
  EXPECT_TRUE(Load());
  EXPECT_EQ(server.Heard().size(), asked);
  Versions().EndProtect();
  Load();
  EXPECT_EQ(server.Heard().size(), asked + 1);
}

TEST_F(VersionTest, AGroupThatIsNullWantsNothing) {
  // The null must pass both the loading and the search for updates. The file doesn't list the UI
  // group either, and a bundle unknown to the server isn't wanted.
  Serve(R"({"Version": "v1_0_0", "ResGroups": {"a": null}})");
  Load();
  EXPECT_TRUE(Wanted().empty());
}

TEST_F(VersionTest, ABundleThatTheInstallationLacksIsNamedUnlessAServerHasIt) {
  // Only bundles that should have come with the game can be missing from it, so they are marked as
  // such first.
  for (auto& bundle : AssetConfigController::Instance().Groups[0].Paths) bundle.InInitialPacket = true;
  EXPECT_EQ(Versions().FindMissingBundle(), std::nullopt);
  std::filesystem::remove(folder + "/shipped/assetpack/prefabs/well.ab");
  EXPECT_EQ(Versions().FindMissingBundle(), std::nullopt);
  // As long as there is an address, well.ab could still be downloaded and isn't reported.
  ConfigurationController::Instance().Res_Server_URL_Beta.clear();
  EXPECT_EQ(Versions().FindMissingBundle(), "prefabs/well.ab");
}

TEST_F(VersionTest, AnOldAppHearsThatItMustUpdate) {
  struct Case {
    const char* reply;  // with the app's own version for {0} and a newer one for {1}
    AppUpdateResult expected;
    double wait;  // stored for the next start
  };
  const int mine = WrenlyNativeBridge::GetVersionCode();
  // The version comes as a number or as text, and force as an object or as JSON within a text. A
  // force of 7 is no object and counts as not forced. The fifth case forces the app's own version,
  // which leaves nothing to update to, so the answer is Newest. Doubled braces become single ones
  // in Format().
  for (auto& [pattern, expected, wait] :
       {Case{R"({{"google": {1}, "force": {{"google": "true"}}}})", AppUpdateResult::Force, 3},
        {R"({{"google": "{1}", "force": "{{\"google\": true}}"}})", AppUpdateResult::Force, 3},
        {R"({{"google": {1}, "force": {{"google": false}}}})", AppUpdateResult::Suggested, 0},
        {R"({{"google": {1}, "force": 7}})", AppUpdateResult::Suggested, 0},
        {R"({{"google": {0}, "force": {{"google": true}}}})", AppUpdateResult::Newest, 0},
        {"no json", AppUpdateResult::Newest, 0}}) {
    const auto reply = Format(pattern, {mine, mine + 2});
    ConfigServer::Instance().ask = [&](auto&, auto answer) { answer({.error = "", .message = "", .json = reply}); };
    // The app check is due once a day, while these cases run within seconds. Ending protect mode
    // makes it due again.
    Versions().EndProtect();
    std::vector<AppUpdateResult> heard;
    Versions().CheckAppVersion([&](AppUpdateResult result) { heard.push_back(result); }, 3);
    Pass(5);
    // The reply and the end of the waiting time could both answer, but the callback must be called
    // exactly once.
    EXPECT_EQ(heard, std::vector{expected}) << reply;
    EXPECT_EQ(Preferences::GetReal("CheckAppVersionWaitTime"), wait) << reply;
  }
  // A silent server holds nobody up.
  ConfigServer::Instance().ask = [](auto&, auto) {};
  Versions().EndProtect();
  int heard = 0;
  Versions().CheckAppVersion([&](AppUpdateResult) { ++heard; }, 3);
  // The last case above stored a waiting time of 0, so the answer comes within this second and not
  // after 3.
  Pass(1);
  EXPECT_EQ(heard, 1);
  ConfigServer::Instance().ask = nullptr;
}

// A reply with neither an error nor a version means Newest, and it must not be logged as an error.
TEST_F(VersionTest, AServerThatAsksForNoVersionIsNoError) {
  const LogRecorder log;
  ConfigServer::Instance().ask = [](auto&, auto answer) { answer({.error = "", .message = "", .json = ""}); };
  std::optional<AppUpdateResult> heard;
  Versions().CheckAppVersionSync([&](AppUpdateResult result) { heard = result; });
  Pass(1);
  ConfigServer::Instance().ask = nullptr;
  EXPECT_EQ(heard, AppUpdateResult::Newest);
  EXPECT_EQ(log.errors, 0) << log.lines;
}

TEST_F(VersionTest, NamesFromOutsideStayInTheirFolder) {
  auto version = *Versions().GetLocalVersion()->Clone();
  // Only the path climbs out of the folder; the name stays as it was. The one entry is dropped and
  // the rest of the file kept, so the load succeeds and well.ab is found.
  version.ResGroups["UI"]->AssetBundles["prefabs/home.ab"].AssetBundlePathAddress = "../../save.db";
  Serve(WriteJson(version));
  ASSERT_TRUE(Load());
  EXPECT_FALSE(Versions().GetRemoteVersion()->Find("prefabs/home.ab"));
  EXPECT_TRUE(Versions().GetRemoteVersion()->Find("prefabs/well.ab"));
  // The path is checked here again, for callers that don't get their name from a version file.
  // Climbing up and starting at the root both throw.
  EXPECT_THROW(FilePathTools::GetBundleLoadPath("../save.db"), std::invalid_argument);
  EXPECT_THROW(FilePathTools::GetBundleLoadPath("/etc/passwd"), std::invalid_argument);
  EXPECT_EQ(FilePathTools::NormalizeDirectory("a\\b"), "a/b/");
  // A file that can't be read has no sum, while an empty one has the MD5 of no bytes. Callers can
  // tell the two apart.
  EXPECT_EQ(AssetUtils::BuildFileMd5("/dev/null/none"), std::nullopt);
  Write("empty", "");
  EXPECT_EQ(AssetUtils::BuildFileMd5(folder + "/content/empty"), "d41d8cd98f00b204e9800998ecf8427e");

  AssetConfigController::Instance().TextKey = "0123456789abcdef";
  // The word has 9 letters but 10 bytes in UTF-8, so the round trip has to keep bytes, not
  // letters.
  EXPECT_EQ(EncryptDecrypt::Decrypt(EncryptDecrypt::Encrypt("Gärtnerei")), "Gärtnerei");
}

TEST_F(VersionTest, TheAssetCheckFindsWhatIsBroken) {
  RegisterEngineComponents();
  RegisterAssets();
  // The server now offers the shipped bundles under v1_0_0, the version that the file served next
  // names, so the check finds each download where it looks.
  std::filesystem::copy(folder + "/shipped/assetpack", folder + "/server/android/v1_0_0",
                        std::filesystem::copy_options::recursive);
  Serve(WriteJson(*Versions().GetLocalVersion()));
  auto check = [&] {
    auto* tapped = Node::Create()->Add<EnterAssetCheck>();
    // The screen opens after enough taps to the left and right in turn.
    for (int i = 0; i < EnterAssetCheck::kTaps * EnterAssetCheck::kPasses; ++i) {
      tapped->LeftOnClick();
      tapped->RightOnClick();
    }
    const auto screen = Engine::FindActive<AssetCheck>();
    // Success and failure both end in three exclamation marks, so this waits for either.
    while (screen->Lines().find("!!!") == std::string::npos) {
      Engine::Step(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // The text is copied before the node, and the screen with it, is destroyed.
    const auto lines = screen->Lines();
    screen->GetNode()->Destroy();
    return lines;
  };
  EXPECT_NE(check().find("success!!!"), std::string::npos);
  EXPECT_TRUE(FilePathTools::IsFileExists("prefabs/home.ab"));

  // The served version file still describes the undamaged bundle.
  Files::Write(folder + "/server/android/v1_0_0/prefabs/home.ab", "damaged on the way");
  const auto lines = check();
  EXPECT_NE(lines.find("can not load bundle file : prefabs/home.ab"), std::string::npos) << lines;
  EXPECT_NE(lines.find("fail!!!"), std::string::npos);
}

TEST(ProductResources, ARoomNamesWhatItNeeds) {
  MarrowickConfigController settings;
  settings.ResVersionCode = 7;
  settings.FakeVersionInfos = {settings.MakeInfo({"Rooms/Hall", true}, "Room")};
  // The lookup takes small letters, although the room was made with capitals. The download path
  // keeps the capitals and begins with the version code, 7.
  const auto* room = settings.GetRoomResInfoByABPath("rooms/hall/room.ab");
  ASSERT_TRUE(room);
  EXPECT_EQ(room->DownloadABPath, "7/Rooms/Hall/Room.ab");
  EXPECT_EQ(room->DependenciesBundleNames, (std::vector<std::string>{"dummymaterial.ab", "rooms/hall/item.ab"}));
  settings.RefreshMd5({{"a", {.targetPath = "7/rooms/hall/room.ab", .md5 = "12", .versionCode = 7}}}, true);
  // The pointer was taken before the refresh, so the entry has to change in place. One of the two
  // sums gets the 12 and the other stays empty; joined, they needn't be told apart.
  EXPECT_EQ(room->Md5 + room->Md5Ios, "12");
}

}  // namespace
