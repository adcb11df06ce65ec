/*
 * Drives whole starts of the game from outside: the tests launch it, pass time frame by frame,
 * press buttons by their paths, and look at the windows, the scene and the save. The fixtures
 * differ in where they begin. Some leave the launch to the test, GameTest has a game running
 * already, UpdateTest adds a server with newer content, and OnlineStartTest can set two saves
 * against each other. Many tests end the game and launch it again, so they check what outlasts a
 * run. A change to the device or the server has to precede the step that is meant to notice it.
 */
#include <zip.h>

#include <filesystem>
#include <regex>

#include "app/BackHomeControl.h"
#include "app/LoadingController.h"
#include "app/Pages.h"
#include "app/PrivacyModel.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/SubSystems.h"
#include "app/UserData.h"
#include "assets/AssetConfigController.h"
#include "assets/AssetUtils.h"
#include "assets/AtlasConfigController.h"
#include "assets/FilePathTools.h"
#include "assets/ResourcesManager.h"
#include "assets/testing/FolderServer.h"
#include "assets/versions/AssetCheck.h"
#include "assets/versions/EnterAssetCheck.h"
#include "assets/versions/VersionManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "decoration/DecoManager.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/DecorationHooks.h"
#include "economy/energy/EnergyModel.h"
#include "engine/io/Files.h"
#include "engine/io/PreferenceFile.h"
#include "engine/io/Preferences.h"
#include "engine/scene/Input.h"
#include "engine/testing/LogRecorder.h"
#include "framework/helpers/CommonUtils.h"
#include "library/scene/ShareUtils.h"
#include "merge/info/MergeInfoView.h"
#include "net/NetHooks.h"
#include "platform/NativeBridge.h"
#include "platform/Notifications.h"
#include "sdk/ConfigurationController.h"
#include "sdk/device/QualityManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageHome.h"
#include "sdk/storage/StorageMerge.h"
#include "sdk/storage/StorageOrder.h"
#include "start/LoadingTransitionController.h"
#include "start/UIPopupChooseProgressController.h"
#include "testing/OnlineTest.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/popups/AutoPopUIManager.h"
#include "ui/popups/UIPopupNoticeController.h"
#include "ui/popups/WaitingManager.h"

namespace {

namespace fs = std::filesystem;

// These paths belong to the common notice, whose text Notice() reads. They are pressed without a
// check of which notice is open, so a test makes sure of the text first where it matters.
constexpr auto *kOk = "Root/ButtonGroup/ButtonNew", *kCancel = "Root/ButtonGroup/ButtonReturn",
               *kCross = "Root/BgPopupBoand/ButtonClose";

StatusType Scene() { return SceneFsm::Instance().GetCurrSceneType(); }
auto& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
int Owned(int resource) { return UserData::Instance().GetRes(resource); }
int Setting(const char* key) { return GlobalConfigManager::Instance().GetNumValue(key); }
// Needs a loading in progress, as Current() is null once the game has been entered. The value runs
// from 0 to 100.
float Bar() { return LoadingController::Current()->DisplayProgress(); }
// An empty result means that no common notice is open. The tests use it to show that the player
// isn't told anything.
std::string Notice() {
  auto* notice = UIManager::Instance().GetOpenedWindowByPath<UIPopupNoticeController>(UINameConst::UINotice);
  return notice ? notice->Data().DescString : "";
}

// --- The first start ---

struct FirstStartTest : NotStartedTest {
  FirstStartTest() : NotStartedTest(Newcomer) {}
};

TEST_F(FirstStartTest, ANewcomerAgreesAndComesHomeWithoutANetwork) {
  Launch();
  std::string story;
  // Bar() is read only in the branch for the finished loading, when the loading still exists. The
  // words are added in the order of the calls, so one comparison below checks the order as well as
  // the number of them.
  SceneHooks::Instance().onReady +=
      [&](bool isLogin) { story += isLogin ? "login " : Format("ready at {0} ", {Bar()}); };
  EventDispatcher::Instance().AddEventListener(EventEnum::LOADING_FINISH, [&] { story += "finish "; });
  Pass(Pointer::kFrame);
  EXPECT_TRUE(LoadingController::Current()) << "in the first frame";
  Pass(5);
  EXPECT_TRUE(Shows(PrivacyModel::kWindow));
  EXPECT_EQ(Bar(), 0);

  GoIn();
  EXPECT_EQ(story, "ready at 100 finish login ");
  EXPECT_FALSE(LoadingController::Current());
  EXPECT_EQ(Owned(ResourceId::Diamond), Setting("InitDiamond"));

  End();
  Launch();
  EXPECT_TRUE(PassUntil([] { return SceneFsm::Instance().ClientLogin; }, 2)) << "nothing is asked, and no time is lost";
  // The same amount as after the first start: the second one has granted nothing more.
  EXPECT_EQ(Owned(ResourceId::Diamond), Setting("InitDiamond"));
}

TEST_F(FirstStartTest, WhoHasAgreedToAGameThatSendsNothingIsAskedOnceMoreByTheFirstOneWithAServer) {
  constexpr auto* kServer = "http://127.0.0.1:1";
  // Each pair is one start on the same device. Without a server the player is asked at the first
  // start and not at the second. The first start with a server asks once more, and after that
  // neither kind does.
  for (auto [url, isAsked] : {std::pair("", true), {"", false}, {kServer, true}, {"", false}, {kServer, false}}) {
    ConfigurationController::Instance().API_Server_URL_Beta = url;
    Launch();
    Pass(1);
    EXPECT_EQ(Shows(PrivacyModel::kWindow), isAsked) << url;
    GoIn();
    Home().privacy_agreed = false;  // the device still knows
    End();
  }
}

TEST_F(FirstStartTest, NoServerHearsOfThePlayerBeforeHeHasAgreed) {
  FolderServer server{Files::DataFolder()};
  // With a token left on the device the game has something to log in with. Even so, no request may
  // go out before the consent.
  Preferences::SetText("refreshToken", "of a lost save");
  // The first round has the network from the beginning, the second gets it after 19.5 seconds of
  // reading. The second run isn't ended here, because the consent is given in it further down.
  for (auto atFirst : {Reachability::Local, Reachability::None}) {
    auto& settings = ConfigurationController::Instance();
    settings.API_Server_URL_Beta = settings.Res_Server_URL_Beta = server.url;
    settings.API_Server_Secret_Beta = "any";
    Device::Get().reachability = atFirst;
    Launch();
    Pass(19.5);
    Device::Get().reachability = Reachability::Local;  // the network comes while he reads
    Pass(70);
    EXPECT_TRUE(server.Heard().empty());
    if (atFirst == Reachability::Local) End();
  }
  ConfigurationController::Instance().Res_Server_URL_Beta = "";  // it has no content to offer
  GoIn();
  // The request that comes now shows that the silence before was due to the missing consent and
  // not to a server that can't be reached.
  Pass(20);
  EXPECT_FALSE(server.Heard("POST").empty());
}

TEST_F(FirstStartTest, AConsentThatCannotBeAskedForIsToldAsDamage) {
  // With nothing provided for its path the consent window can't open, so the notice about damaged
  // files has to appear in its place.
  Provide(PrivacyModel::kWindow, nullptr);
  Launch();
  Pass(1);
  EXPECT_EQ(Notice(), "&key.UI_game_files_damaged");
}

// --- Damaged tables ---

class DamagedTablesTest : public GameTest {
 protected:
  // Puts the ids on the board, the unlocked ids and the coins into one string, so a single
  // comparison shows a loss in any of them. The ids come from the saved form, in the order of the
  // cells.
  std::string Belongings() const {
    std::string ids;
    const auto board = Saved("StorageMerge.mergeBoards.0.items");
    for (auto& item : board.Elements()) ids += item["id"].Write() + " ";
    return ids + Saved("StorageMerge.mergeUnlockItem.unlockIds").Write() + std::to_string(Owned(ResourceId::Coin));
  }
  // Replaces the first occurrence. The old text has to be there: find would return npos otherwise,
  // and replace would throw.
  static std::string Replaced(std::string text, const std::string& old, const std::string& fresh) {
    return text.replace(text.find(old), old.size(), fresh);
  }
  static constexpr auto *kMerge = "configs/merge/mergeconfig", *kGlobal = "configs/global/globalconfig";
  // Read when the fixture is built, while the tables are still whole, so that the tests can put
  // them back after the damage.
  const std::string merge = LoadAsset<TextAsset>(kMerge)->text, global = LoadAsset<TextAsset>(kGlobal)->text;
};

TEST_F(DamagedTablesTest, TheGameWaitsForWholeTablesAndLosesNothing) {
  const auto before = Belongings();
  // Four kinds of damage: an empty file, one cut off after 5000 characters, a table under the
  // wrong name, and valid JSON with nothing in it. In each round the game must stay in Loading.
  // The file is mended before OK is pressed, so the same run has to go on without another launch.
  for (auto& [path, damaged] :
       std::vector<std::pair<std::string, std::string>>{{kMerge, ""},
                                                        {kMerge, merge.substr(0, 5000)},
                                                        {kMerge, Replaced(merge, "\"mergeitem\"", "\"other\"")},
                                                        {kGlobal, "{}"}}) {
    End();
    Write(path, damaged);
    Launch();
    Pass(3);
    EXPECT_EQ(Notice(), "&key.UI_game_files_damaged");
    EXPECT_EQ(Scene(), StatusType::Loading);
    Write(path, path == kMerge ? merge : global);
    Press(kOk);
    GoIn();
    EXPECT_EQ(Belongings(), before);
  }
}

TEST_F(DamagedTablesTest, AnItemWhoseRowCannotBeReadWaitsInItsCell) {
  constexpr int kItem = 101103, kCell = 31;
  PutItem(kCell, kItem);
  PutItem(kCell + 1, kItem + 1);
  const auto before = Belongings();
  // Parsing and writing brings the table into the compact form in which the search text is given.
  // The word in Level then spoils the row of 101103, while the neighbour's row for 101104 stays as
  // it was.
  Write(kMerge, Replaced(Json::Parse(merge).Write(), R"({"Id":101103,)", R"({"Id":101103,"Level":"high",)"));
  Restart();
  // The item without a readable row is pressed, dragged onto its neighbour, and has the neighbour
  // dragged onto it. None of this may cost an item, which shows after the restart with the mended
  // table.
  Press("cell 31");
  Drag("cell 31", "cell 32");
  Drag("cell 32", "cell 31");
  Pass(6);
  Write(kMerge, merge);
  Restart();
  EXPECT_EQ(Belongings(), before);
}

TEST_F(NotStartedTest, WithoutTheBoardsBundleThePlayerIsToldAndComesBackHome) {
  // A second shipped folder is made of links to the real files, all but the bundle of the board.
  // The files of the game itself stay untouched that way.
  const auto own = Files::ShippedFolder(), lacking = Files::DataFolder() + "/shipped";
  for (auto& file : FilePathTools::GetFiles(own)) {
    const auto link = lacking + file.substr(own.size());
    FilePathTools::CreateFolderByFilePath(link);
    if (!file.ends_with("prefabs/merge.ab")) fs::create_symlink(file, link);
  }
  Files::SetFolders(Files::DataFolder(), lacking);
  Launch();
  EXPECT_TRUE(PassUntil([] { return Notice() == "&key.UI_game_files_damaged"; }));
  Pass(0.5);
  Press(kOk);
  // The way to the board can't succeed without the bundle. The player has to end up at home again
  // with touches on, and without hearing of the same bundle a second time.
  SceneFsm::Instance().TransitionGame();
  Pass(3);
  EXPECT_TRUE(SceneFsm::Instance().IsInSceneHome() && !InputBlock::Any());
  EXPECT_EQ(Notice(), "") << "once is enough";
  // The folders are shared by the whole program, so they are put back before the next test.
  Files::SetFolders(Files::DataFolder(), own);
}

// --- Downloads ---

// The server has newer texts than the game.
class UpdateTest : public NotStartedTest {
 protected:
  // The version file that the game brings along is read first and serves as the base for the newer
  // one. The server's address is set after Launch but before any frame is passed, here and in
  // Relaunch, so the start finds it in time.
  UpdateTest() {
    Device::Get().reachability = Reachability::Local;
    Launch();
    ReadJson(LoadBuiltIn<TextAsset>("versionfile/Version")->text, newer);
    newer.Version += "_1";
    Publish("Data", kBundle, "locale_en.json", R"([{"Key": "UI_button_play", "Value": "Go!"}])");
    ConfigurationController::Instance().Res_Server_URL_Beta = server.url;
  }
  // The game's own bundle with another file in it.
  void Publish(const char* group, const std::string& bundle, const char* file, std::string_view text) {
    // Begins with a copy of the game's own bundle, so the published one differs just in the file
    // added or overwritten. The version file is written again at the end, so one call is enough to
    // announce the change.
    FilePathTools::CopyFile(VersionManager::Instance().GetBundleFile(bundle), Published(bundle));
    auto* archive = zip_open(Published(bundle).c_str(), 0, nullptr);
    // The last argument of zip_source_buffer leaves the memory with the caller, and libzip reads
    // it as late as zip_close. The text therefore has to live until the archive is closed.
    zip_file_add(archive, file, zip_source_buffer(archive, text.data(), text.size(), 0), ZIP_FL_OVERWRITE);
    zip_close(archive);
    auto& entry = newer.ResGroups[group]->AssetBundles[bundle];
    // The checksum is taken after zip_close, because the file on disk is still the unchanged copy
    // before that. With an outdated sum the download wouldn't match its entry.
    entry.HashString = entry.Md5 = *AssetUtils::BuildFileMd5(Published(bundle));
    Files::Write(versionFile, WriteJson(newer));
  }
  std::string Published(const std::string& bundle) const { return folder + "/android/" + newer.Version + "/" + bundle; }
  void Relaunch() {
    End();
    Launch();
    ConfigurationController::Instance().Res_Server_URL_Beta = server.url;
  }
  // At the pace of the server's thread.
  void AwaitServer(const Callback<bool()>& condition) {
    // One frame of the game and one real millisecond alternate, so the server's thread gets time
    // to answer. After 30,000 turns, half a minute or more, the condition counts as failed.
    for (int frame = 0; frame < 30'000 && !condition(); ++frame) {
      Pass(Pointer::kFrame);
      usleep(1000);
    }
    ASSERT_TRUE(condition());
  }
  void AwaitNotice() {
    AwaitServer([] { return !Notice().empty(); });
    Pass(0.5);
  }
  // The search text includes the quote and the brackets that end the published file, so the same
  // words elsewhere in the shipped texts don't pass for the update.
  static bool IsUpdated() {
    return LoadAsset<TextAsset>("Configs/LocaleConfig/locale_en")->text.find("Go!\"}]") != std::string::npos;
  }

  static constexpr auto* kBundle = "configs/localeconfig.ab";
  // The order of the members matters: versionFile and server are initialised from folder, so
  // folder has to come before them.
  const std::string folder = Files::DataFolder() + "/server",
                    versionFile = folder + "/android/" + VersionManager::Instance().RemoteVersionFileName();
  VersionInfo newer;
  FolderServer server{folder};
};

TEST_F(UpdateTest, ChangedBundlesAreFetchedOnceAndUsedAtOnce) {
  GoIn();
  EXPECT_TRUE(IsUpdated());
  VersionManager::Instance().SaveInitialVersionFileToDownloadPath();  // as if the game had died before noting it
  Relaunch();
  GoIn();
  EXPECT_TRUE(IsUpdated());
  // One download for two starts: the second has found the file from the first, although the note
  // of the version had been set back. The small v matches the folder of a version, while the
  // version file is asked for with a capital letter and isn't counted.
  EXPECT_EQ(server.Heard("GET /android/v").size(), 1u);
  Device::Get().reachability = Reachability::None;
  Relaunch();
  GoIn();
  EXPECT_TRUE(IsUpdated());

  Files::Write(versionFile, LoadBuiltIn<TextAsset>("versionfile/Version")->text);  // the update was a mistake
  Device::Get().reachability = Reachability::Local;
  Relaunch();
  GoIn();
  // The version on the server is the shipped one again, and the game has to follow it back
  // although the newer file was already on the device.
  EXPECT_FALSE(IsUpdated());
}

TEST_F(UpdateTest, NewContentMayHaveAtlasesThatTheGameHasNot) {
  // This is a copy, so the new atlas is added to the published table and not to the one in use.
  // The game can learn of it just through the download.
  auto atlases = AtlasConfigController::Instance();
  atlases.AtlasPathNodeList.push_back({.AtlasName = "Scarecrow"});
  Publish("Data", "configs/atlases.ab", "atlasconfigcontroller.json", WriteJson(atlases));
  GoIn();
  EXPECT_TRUE(AtlasConfigController::Instance().GetAtlasPath("Scarecrow"));
}

TEST_F(UpdateTest, TheNewestItemsAreSafeWhileOlderTablesMayBeStandingIn) {
  constexpr int kNewest = 909001;
  auto& boards = StorageManager::Instance().GetStorage<StorageMerge>();
  // Counts the places where the player holds the new item: a cell of the board, the first reward
  // and the unlocked ids. 3 means that it is kept everywhere, 0 that it is gone from all three.
  auto held = [&] {
    auto& board = *boards.mergeBoards.Get(0);
    return (board.items[31]->id == kNewest) + (board.rewards[0]->id == kNewest) +
           std::ranges::count(boards.mergeUnlockItem.unlockIds, kNewest);
  };
  GoIn();
  // Gives the player a reward first, since the next statement writes the new id into rewards[0].
  UserData::Instance().AddRes(101101, 1, {});
  boards.mergeBoards.Get(0)->items[31]->id = boards.mergeBoards.Get(0)->rewards[0]->id = kNewest;
  boards.mergeUnlockItem.unlockIds.Add(kNewest);
  StorageManager::Instance().GetStorage<StorageOrder>().orders[0]->needItemIds.Add(kNewest);

  // Without a network the tables may simply be older than the save, so an unknown item has to
  // stay. After the start with the server its tables are known to be the newest, and an item that
  // they lack is taken away.
  Device::Get().reachability = Reachability::None;
  Relaunch();
  GoIn();
  Press("cell 31");
  Pass(1);
  EXPECT_EQ(held(), 3);
  Device::Get().reachability = Reachability::Local;
  Relaunch();
  GoIn();
  EXPECT_EQ(held(), 0) << "the server has no such item either";
}

TEST_F(UpdateTest, TheBarFollowsTheBytes) {
  const auto whole = *Files::Read(Published(kBundle));
  server.Meddle([&](const std::string& request) {  // half of it, and then nothing
    if (!request.starts_with("GET /android/v")) return std::optional<std::string>();
    const bool isFirst = request.find("bytes=0-") != request.npos;
    // The request that begins at byte 0 gets the reply without the last half of the body: of 1000
    // bytes, 500 arrive. The one that asks for the rest gets nothing. Other requests have returned
    // an empty optional above and are answered as usual.
    return std::optional(
        isFirst ? LocalServer::Found(whole).substr(0, LocalServer::Found(whole).size() - whole.size() / 2) : "");
  });
  // The second request is the attempt to go on after the break. By then half of the bytes are
  // there, and the bar has to stand at 50 instead of starting over or running ahead.
  AwaitServer([&] { return server.Heard("GET /android/v").size() == 2; });
  Pass(2);
  EXPECT_NEAR(Bar(), 50, 0.1);
}

TEST_F(UpdateTest, AFailedDownloadIsTriedAgainOrLeftForLater) {
  // The version file still announces the bundle, but the server no longer has it, so the download
  // has to fail.
  fs::rename(Published(kBundle), folder + "/aside.ab");
  CommonUtils::OpenCommonConfirmWindow({.DescString = "something else"});
  // The notice about something else is still open when the attempts are used up. The one about the
  // download has to wait until that is answered, and must not be lost.
  AwaitServer([&] { return server.Heard("HEAD").size() == 4; });
  Pass(1);
  Press(kOk);
  Pass(0.3);
  AwaitNotice();
  EXPECT_EQ(Notice(), "&key.UI_download_resources_error") << "once the other notice has gone";
  Press(kCancel);
  GoIn();
  EXPECT_FALSE(IsUpdated());

  fs::rename(versionFile, folder + "/aside");
  Relaunch();
  const auto asked = server.Heard("GET /android/Version").size();
  AwaitNotice();
  // The version file is asked for three times before the player is told. The server's list runs on
  // from the first start, so the earlier requests are subtracted.
  EXPECT_EQ(server.Heard("GET /android/Version").size() - asked, 3u);
  // Both files are back before OK is pressed, so that a single press has to bring the version file
  // and the bundle that failed before.
  fs::rename(folder + "/aside", versionFile);
  fs::rename(folder + "/aside.ab", Published(kBundle));
  Press(kOk);
  GoIn();
  EXPECT_TRUE(IsUpdated());
}

TEST_F(UpdateTest, HalfAnUpdateIsNotPlayedAndAllOfItNeedsOneStart) {
  constexpr int kArea = 101;
  const auto lacksPictures = [] { return DecorationHooks::Instance().map.NeedsDownload(kArea); };
  Publish("Decoration", "decoration/worlds/world1/spriteatlas/build101/hd.ab", "new.txt", "repainted");
  const auto repainted = Published("decoration/worlds/world1/spriteatlas/build101/hd.ab");
  // The new texts can be fetched now but the new pictures can't, so the update stays incomplete.
  // After the refusal the game has to use the old texts with the old pictures, and it must not
  // regard the area as lacking its files.
  fs::rename(repainted, folder + "/aside.ab");
  AwaitNotice();
  Press(kCancel);
  GoIn();
  EXPECT_FALSE(IsUpdated()) << "though the texts have come";
  EXPECT_FALSE(lacksPictures());

  fs::rename(folder + "/aside.ab", repainted);
  // One start with the missing file back has to complete the update and use it in the same run,
  // without a further launch.
  Relaunch();
  GoIn();
  EXPECT_TRUE(IsUpdated());
  EXPECT_FALSE(lacksPictures());
  Device::Get().reachability = Reachability::None;
  Relaunch();
  GoIn();
  EXPECT_FALSE(lacksPictures()) << "also without a network";
}

TEST_F(UpdateTest, ANewDesignIsOfferedOnlyTogetherWithItsFiles) {
  constexpr int kLetterbox = 101001;
  const std::string folderOfDesigns = "decoration/worlds/world1/prefabs/building/101/",
                    fresh = folderOfDesigns + "7.ab";
  const auto isOffered = [] {
    return std::ranges::count(DecorationConfigManager::Instance().GetNodeConfig(kLetterbox)->ItemList, 7) > 0;
  };
  auto tables = LoadAsset<TextAsset>("Configs/Decoration/DecorationConfig")->text;
  // Turns a list that begins with [1010011 into one that begins with [7,1010011. The step of 1
  // goes past the bracket. The next line gives the design a row of its own, in front of the row of
  // 1010011.
  tables.insert(tables.find("[1010011") + 1, "7,");
  tables.insert(tables.find(R"({"Id": 1010011)"), R"({"Id": 7}, )");
  Publish("Data", "configs/decoration.ab", "decorationconfig.json", tables);
  // The entry is copied, so the old design keeps its own. The checksum taken over with it will fit
  // later, when the same file is published under the new name.
  auto entry = newer.ResGroups["Building"]->AssetBundles[folderOfDesigns + "1010011.ab"];
  entry.AssetBundleName = entry.AssetBundlePathAddress = fresh;
  newer.ResGroups["Building"]->AssetBundles[fresh] = entry;
  // Written directly and not through Publish, which would also have put a file in place. For now
  // the version announces a bundle that the server can't deliver.
  Files::Write(versionFile, WriteJson(newer));
  AwaitNotice();
  Device::Get().reachability = Reachability::None;
  // The first notice is left open when the game ends, the second one is refused. After either, the
  // new table may not be used, or the player would be offered a design without its pictures.
  Relaunch();  // without an answer
  GoIn();
  EXPECT_FALSE(isOffered());
  Device::Get().reachability = Reachability::Local;
  Relaunch();
  AwaitNotice();
  Press(kCancel);
  GoIn();
  EXPECT_FALSE(isOffered());

  // Now the announced file exists, and its content fits the checksum copied above. The next start
  // offers the design, and its bundle is on the device.
  FilePathTools::CopyFile(VersionManager::Instance().GetBundleFile(folderOfDesigns + "1010011.ab"), Published(fresh));
  Relaunch();
  GoIn();
  EXPECT_TRUE(isOffered());
  EXPECT_TRUE(VersionManager::Instance().HasBundleFile(fresh));
}

TEST_F(UpdateTest, AfterAnOfflineStartTheNetworkIsLookedFor) {
  Device::Get().reachability = Reachability::None;
  Relaunch();
  GoIn();
  Pass(20);
  EXPECT_FALSE(NetworkSubSystem::Instance().UseNetwork());
  EXPECT_TRUE(server.Heard().empty());
  // The network appears in the middle of the game. UseNetwork has to become true without a new
  // launch, and until now the server must not have heard anything.
  Device::Get().reachability = Reachability::Local;
  Pass(3.1);
  AwaitServer([] { return NetworkSubSystem::Instance().UseNetwork(); });
}

// --- With the game's server ---

class OnlineStartTest : public OnlineTest {
 protected:
  // The server has level 12 with 250 diamonds, and this device has gone on by itself to 15 with 40.
  void Disagree() {
    Start();
    Home().level = 12;
    UserData::Instance().SetRes(ResourceId::Diamond, 250, {});
    // The server's save is written out between the two settings, so it holds 12 and 250 while the
    // live one goes on to 15 and 40. Taken later, it would be the same as the device's, and there
    // would be nothing to choose.
    const ServerProfile other{StorageManager::Instance().ToJson(), 1'000'000};
    Home().level = 15;
    UserData::Instance().SetRes(ResourceId::Diamond, 40, {});
    StorageManager::Instance().OnServerProfileConfict(other);
    Pass(0.5);
  }
  std::string Card(const std::string& card) const {
    auto text = [&](const char* path) { return Find("ChooseProgress/" + card + path)->Get<Text>()->text; };
    return text("/Level") + ", " + text("/Lv/Textcontent/Text") + ", " + text("/Diamonds/Textcontent/Text");
  }
  void Tap(const std::string& path) {
    Press(path);
    Pass(0.5);
  }
};

TEST_F(OnlineStartTest, AnOldAppIsAskedToUpdateAndMayHaveTo) {
  Start();
  constexpr auto* kTables = "configs/global/globalconfig";
  const std::regex address(R"("https?:[^"]*")");  // of the store, which a browser would open
  // The addresses are emptied so that pressing OK in the notice doesn't open a browser on the
  // machine that runs the test.
  Write(kTables, std::regex_replace(LoadAsset<TextAsset>(kTables)->text, address, R"("")"));
  // The first round is the optional update: it has a cross, and the game goes on after it. The
  // forced one has no cross, and OK brings the same notice back while the game stays in Loading.
  for (const bool isForced : {false, true}) {
    // Doubled braces stand for single ones in the format. The first round sends {"google": 99999,
    // "force": {"google": false}}.
    server.Enter("config/minSupportAppVer.json",
                 Format(R"({{"google": 99999, "force": {{"google": {0}}}}})", {isForced ? "true" : "false"}));
    End();
    Launch();
    Pass(5);
    EXPECT_EQ(Notice(), "&key.UI_update_app_desc_text");
    EXPECT_EQ(Bar(), 20);
    ASSERT_EQ(Find(kCross)->Active(), !isForced);
    Tap(isForced ? kOk : kCross);
    EXPECT_EQ(Notice(), "");
    Pass(5);
    EXPECT_EQ(Notice().empty(), !isForced);
    EXPECT_EQ(Scene() == StatusType::Loading, isForced);
  }
  End();
  // The app now has exactly the version demanded, which has to count as new enough.
  AssetConfigController::Instance().VersionCode = "99999";  // the release that the others have to update to
  Start();
  EXPECT_EQ(Notice(), "");
}

TEST_F(OnlineStartTest, ThePlayerKeepsTheSaveOfThisDevice) {
  Disagree();
  EXPECT_EQ(Card("Progress1"), "On the server, Level 12, 250");
  EXPECT_EQ(Card("Progress2"), "On this device, Level 15, 40");
  // The first tap on a card opens the confirmation, which shows that card and hides the other. The
  // close button leads back to the choice. The conflict is therefore still open after the first
  // tap on Progress2 and settled after the second.
  Tap("ChooseProgress/Progress1/Button");
  EXPECT_FALSE(Find("ChooseProgress/Progress2")->Active());
  Tap("ChooseProgress/BgPopupBoandBig/ButtonClose");
  Tap("ChooseProgress/Progress2/Button");
  EXPECT_TRUE(StorageManager::Instance().InConflict());
  Tap("ChooseProgress/Progress2/Button");
  EXPECT_FALSE(StorageManager::Instance().InConflict());
  // Without a network the level after the restart can come just from the save on this device.
  Device::Get().reachability = Reachability::None;
  Restart();
  EXPECT_EQ(Home().level, 15);
}

TEST_F(OnlineStartTest, ThePlayerTakesTheSaveOfTheServerAndComesInAnew) {
  Disagree();
  Tap("ChooseProgress/Progress1/Button");
  Tap("ChooseProgress/Progress1/Button");
  EXPECT_EQ(Notice(), "&key.UI_profile_force_use_server_profile_desc");
  // The network goes before the player is led to the login, so the server's save has to be on the
  // device by now. It has to survive the restart below as well.
  Device::Get().reachability = Reachability::None;
  Tap(kOk);
  ASSERT_TRUE(Shows(UINameConst::UILogin));
  GoIn();
  EXPECT_FALSE(Shows(UINameConst::UILogin) || LoadingController::Current());
  Restart();
  EXPECT_EQ(Home().level, 12);
  EXPECT_EQ(Owned(ResourceId::Diamond), 250);
}

TEST_F(OnlineStartTest, TheChoiceOutlastsAReturnToLoginAndEndsWhenTheServerDecides) {
  Disagree();
  SceneFsm::Instance().BackToLogin();
  Pass(0.5);
  EXPECT_EQ(Card("Progress1"), "On the server, Level 12, 250");
  // A decision by the server closes the conflict without a tap. The window has to go with it, or
  // the player would answer a question that no longer exists.
  StorageManager::Instance().ResolveProfileConfictWithServer();
  Pass(0.5);
  EXPECT_FALSE(Shows(UINameConst::UIPopupChooseProgress));
}

TEST_F(OnlineStartTest, ASaveThatComesDuringTheStartIsLoadedBeforeThePlayerSeesAnything) {
  Start();
  auto* next = DecoManager::Instance().CurrentWorld()->GetUnlockAndNotOwnedNodes().begin()->second.front();
  const int point = next->Id(), diamonds = Owned(ResourceId::Diamond);
  // Buying a design makes the save recognisable in the village, not just in its numbers. The 40
  // seconds that follow leave time for the upload, since the device's own save is deleted below.
  DecoManager::Instance().UnlockDecoBuilding(next->Config().ItemList.front(), true);
  Pass(40);
  // With 20 seconds the loading reaches the login while the choice is still open. With 0 the
  // answer falls into the loading itself. The new save has to be loaded in either case before the
  // player is let in.
  for (const double thinking : {20., 0.}) {  // until after loading, or not
    End();
    // The save and its copy both have to go. With the copy left, the device would restore itself
    // from it and wouldn't come up empty.
    Preferences::Delete("StorageData");
    fs::remove(PreferenceFile::CopyFile());
    Launch();
    ASSERT_TRUE(PassUntil([] { return StorageManager::Instance().InConflict(); }));
    Pass(thinking);
    EXPECT_EQ(Scene(), thinking > 0 ? StatusType::Login : StatusType::Loading);
    // The same path is clicked twice, first in the choice and then in the confirmation, without a
    // frame between them. The component is called directly, so no pointer or animation is
    // involved.
    for (int asked = 0; asked < 2; ++asked) Find("ChooseProgress/Progress1/Button")->Get<Button>()->Click();
    GoIn();
    EXPECT_EQ(Notice(), "");
    EXPECT_TRUE(DecoManager::Instance().IsOwnedNode(point));
    EXPECT_EQ(Owned(ResourceId::Diamond), diamonds);
  }
}

TEST_F(OnlineStartTest, ALoginThatTakesTooLongLeavesTheWayInToThePlayer) {
  // Answers a request with nothing, so the login gets neither a success nor a failure and has to
  // run into its time limit.
  const LocalServer silent([](auto&) { return ""; });
  setenv("QUILLBARROW_SERVER_URL", silent.url.c_str(), 1);
  Http::waitsForReplies = false;
  Launch();
  int entries = 0;
  SceneHooks::Instance().onReady += [&](bool isLogin) { entries += isLogin; };
  // The login may take 10 seconds, and the loading before it needs some time as well. So the
  // spinner is still there after 10 seconds, and by 13 the login window has taken its place.
  Pass(10);
  EXPECT_TRUE(Shows(UINameConst::UIWaiting));
  Pass(3);
  ASSERT_TRUE(Shows(UINameConst::UILogin));
  EXPECT_FALSE(LoadingController::Current());
  GoIn();
  Pass(30);
  // The player has gone in by the button. In the 30 seconds after that, nothing left over from the
  // slow login may enter the game a second time or bring the spinner back.
  EXPECT_EQ(entries, 1);
  EXPECT_FALSE(Shows(UINameConst::UIWaiting));
}

TEST_F(OnlineStartTest, PlayLeadsOnWhicheverFrameOfTheStartAReturnToLoginFallsInto) {
  Start();
  bool hasLeftTheLogin = false;
  // Each round returns to the login one frame later than the one before, counted from the moment
  // the bar reaches 98. The loop ends when the login has already been left by then, so no frame in
  // between is passed over, however many there are.
  for (int frames = 0; !hasLeftTheLogin; ++frames) {
    End();
    Launch();
    ASSERT_TRUE(PassUntil([] { return LoadingController::Current() && Bar() >= 98; }));
    Pass(frames * Pointer::kFrame);
    hasLeftTheLogin = Scene() == StatusType::LoadRoom;
    SceneFsm::Instance().BackToLogin();
    Pass(0.5);
    ASSERT_NO_THROW(GoIn()) << frames;
  }
}

// The copy is from the moment of an upload, or from before the last one.
TEST_F(OnlineStartTest, AfterDamageTheServersLaterVillageIsThereUnasked) {
  Start();
  const LogRecorder log;
  // In the first round the copy has the same level as the server; in the second the level rises
  // once more after the copy, so the server is one ahead. With a copy at 6 the game must come up
  // at 6 in the first case and at 7 in the second, as isOlder adds 0 or 1.
  for (const bool isOlder : {false, true}) {
    const int level = ++Home().level;
    StorageManager::Instance().SaveToLocal(true);
    const auto copy = *Files::Read(PreferenceFile::CopyFile());
    if (isOlder) ++Home().level;
    storageChanges.uploadNow = true;
    Pass(0.5);
    End();
    Files::Write(PreferenceFile::CopyFile(), copy);  // as after a kill
    // Spoiling the main save makes the game fall back on the copy written just before. The
    // server's save then has to win without a notice or a choice.
    Preferences::SetText("StorageData", "damaged");
    Start();
    EXPECT_EQ(Notice(), "");
    EXPECT_EQ(Home().level, level + isOlder);
  }
}

// A level written as text still counts, a currency of the wrong shape gives 0 diamonds, and text
// that is no JSON gives 0 for both. Nothing in a foreign save may throw here, since the player has
// to see the two cards in any case.
TEST(ChooseProgressData, ShowsWhatCanBeRead) {
  for (auto [json, level, diamonds] :
       {std::tuple(R"({"StorageHome": {"level": "7", "currency": {"currency_101": {"_vc0": 12.5, "_vc1": 4}}}})", 7,
                   104),
        {R"({"StorageHome": {"level": 3, "currency": {"currency_101": []}}})", 3, 0},
        {"{}", 0, 0},
        {"no save", 0, 0}}) {
    const ChooseProgressData data(json);
    EXPECT_EQ(std::pair(data.Level, data.DiamondNum), std::pair(level, diamonds)) << json;
  }
}

// --- Old saves ---

TEST_F(FirstStartTest, AnOldSaveBeginsAnewWithItsDiamondsOnce) {
  Start();
  const auto freshBoard = Saved("StorageMerge.mergeBoards.0.items.31.id").Get<int>();
  PutItem(31, 101107);
  Home().level = 30;
  Home().guideFinished.Set(9999, 9999);
  for (const int resource : {ResourceId::Coin, ResourceId::Diamond}) UserData::Instance().SetRes(resource, 5000, {});
  auto& flags = StorageManager::Instance().GetStorage<StorageGlobal>();
  // Switching isAdaptGame off has the save examined again at the next start, in both rounds. The
  // level of 30 has to come through that, whatever isFirstLogin says.
  for (const bool hasBeenHome : {false, true}) {
    flags.isAdaptGame = false;
    flags.isFirstLogin = hasBeenHome;
    Restart();
    EXPECT_EQ(Home().level, 30) << "a save of this generation is left alone, examined or not";
  }

  flags.isAdaptGame = false;
  // This older login version is what makes the difference to the rounds above. Level, coins,
  // energy, board and guides begin anew, while the 5000 diamonds stay: the coins also stood at
  // 5000 and fall back to InitCoin.
  flags.lastLoginVersion = 3;
  Restart();
  EXPECT_EQ(
      (std::vector{Home().level(), Owned(ResourceId::Coin), Owned(ResourceId::Diamond), Owned(ResourceId::Energy)}),
      (std::vector{1, Setting("InitCoin"), 5000, Setting("InitEnergy")}));
  EXPECT_EQ(Saved("StorageMerge.mergeBoards.0.items.31.id").Get<int>(), freshBoard);
  EXPECT_FALSE(Home().guideFinished.Contains(9999));
  // A level reached after the new beginning outlasts the next start, so the save isn't reset a
  // second time.
  Home().level = 2;
  Restart();
  EXPECT_EQ(Home().level, 2);
}

// --- In the game ---

TEST_F(NotStartedTest, TheShippedAdUnitsAndLogoAreFound) {
  auto& calls = NativeBridge::Get().calls;
  calls.clear();
  Start();
  // The list was cleared before the start, so the first entry is the first native call of this
  // run. Its second argument must not be empty, or the shipped ad settings haven't been found.
  ASSERT_EQ(calls.front().first, "initialize");
  EXPECT_NE(calls.front().second.Get<std::string>(1), "");
  EXPECT_TRUE(ShareUtils::GetWatermark());
}

TEST_F(GameTest, TheSmallerReferenceSizeEnlargesTheLayout) {
  // The height of the root follows the chosen reference size. The second switch leads back to the
  // larger one, so the change works in both directions.
  UIRoot::Instance().SwitchCanvasScaler(UIRoot::S1334_750);
  EXPECT_NEAR(UIRoot::Instance().Root()->Size().y, 1334, 0.01);
  UIRoot::Instance().SwitchCanvasScaler(UIRoot::S1365_768);
  EXPECT_NEAR(UIRoot::Instance().Root()->Size().y, 1365, 0.01);
}

TEST_F(GameTest, PrivacyAndTermsAreReadInTheGameInThePlayersLanguageOrInEnglish) {
  const auto title = [this](const std::string& page) {
    Pages::Show(page);
    Pass(0.5);
    EXPECT_NE(Find("Root/List/Viewport/Content/Section0/Text")->Get<Text>()->text, "") << page;
    const auto shown = Find("Root/Title")->Get<Text>()->text;
    Press("Root/CloseButton");
    Pass(0.5);
    return shown;
  };
  SetLanguage("de");
  EXPECT_EQ(title("Pages/OfflinePrivacy"), "Datenschutz");
  EXPECT_EQ(title("Pages/OfflineTerms"), "Nutzungsbedingungen");
  // The language is still German here. The English title shows that a page without a German
  // version falls back instead of staying empty.
  EXPECT_EQ(title("Pages/PretendTerms"), "Terms of service");
}

TEST_F(GameTest, ThePlayerHearsOfADamagedSaveBeforeTheVillageIsBack) {
  const int diamonds = Owned(ResourceId::Diamond);
  End();
  // Just the main save is spoiled. The copy is left alone, so the diamonds must be the same after
  // the player has been told.
  Preferences::SetText("StorageData", "damaged");
  LogRecorder log;
  Launch();
  ASSERT_TRUE(PassUntil([] { return Notice() != ""; }));
  EXPECT_NE(Notice().find("2026-05-04"), std::string::npos) << Notice();
  Press(kOk);
  GoIn();
  EXPECT_EQ(Owned(ResourceId::Diamond), diamonds);
}

TEST_F(GameTest, TheQuestionWhetherToLeaveOpensOverItemInformation) {
  GoHome();
  MergeInfoView::Instance().OpenMergeInfo(101101);
  Pass(1);
  Engine::onBackKey();
  Pass(0.5);
  // The notice being open isn't enough: the pointer has to reach its button, which it couldn't
  // with the item information lying on top.
  EXPECT_TRUE(Pointer::Reaches(Find(kOk)));
}

TEST_F(GameTest, WhoMayNotWriteToTheGamesFolderReadsItsName) {
  const auto own = Files::DataFolder(), shipped = Files::ShippedFolder();
  const std::string folder = "/home/wren/.local/share/quillbarrow";
  Files::SetFolders(folder, shipped);
  EventBus::Send(DiskFullEvent{});
  // The text with the folder's name is chosen while the event is being sent. The real folder is
  // put back before any frame passes, so the game doesn't go on working with the other one.
  Files::SetFolders(own, shipped);
  Pass(1);
  EXPECT_NE(Notice().find(folder), std::string::npos);
}

TEST_F(GameTest, NoticesThatMustBeReadComeOneAfterTheOther) {
  GoHome();
  // The second event about the disk falls into the notice that the first has opened and is
  // dropped. The login elsewhere waits behind it, so two notices come in this order and not three.
  // The back key may close neither of them.
  EventBus::Send(DiskFullEvent{});
  EventBus::Send(DiskFullEvent{});
  EventBus::Send(AccountLoginOtherDeviceEvent{});
  for (auto* text : {"&key.UI_storagefull_notice_text", "&key.UI_errmsg_duplicate_login_native"}) {
    Pass(1);
    Engine::onBackKey();
    EXPECT_EQ(Notice(), text);
    Press(kOk);
  }
  Pass(0.5);
  ASSERT_TRUE(Shows(UINameConst::UILogin));
  Engine::onBackKey();
  Pass(0.5);
  EXPECT_EQ(Notice(), "&key.UI_quit_game_tips_text");
  Press(kOk);
  Pass(0.3);
  EXPECT_TRUE(Engine::Quitting());
}

TEST_F(GameTest, TheCornersOfTheLoginWindowOpenTheAssetCheck) {
  SceneFsm::Instance().BackToLogin();
  Pass(0.5);
  for (int i = 0; i < EnterAssetCheck::kTaps * EnterAssetCheck::kPasses; ++i) {
    Press("LeftCorner");
    Press("RightCorner");
  }
  EXPECT_TRUE(Engine::FindActive<AssetCheck>());
}

TEST_F(GameTest, ABindingThatSucceedsLeadsFromTheLoginIntoTheGame) {
  // This binding reports success at once. The other button keeps its own, which fails here, so the
  // test also shows that a failure leaves the window usable for a second try.
  NetHooks::Instance().signIn.BindApple = [](Callback<void(bool)> done, Callback<void()>) { done(true); };
  SceneFsm::Instance().BackToLogin();
  Pass(0.5);
  Open(UINameConst::UISaveProgress);
  Press("Root/FBSignButton");
  Pass(0.5);
  EXPECT_EQ(Notice(), "&key.UI_bind_fb_fail_authen_error_text");
  Press(kOk);
  Pass(0.5);
  Press("Root/AppleSignButton");
  EXPECT_TRUE(PassUntil([] { return Scene() == StatusType::Home; }));
  EXPECT_FALSE(Shows(UINameConst::UISaveProgress) || Shows(UINameConst::UIWaiting));
}

TEST_F(GameTest, PopupsWaitForAPlainReturnHome) {
  int asked = 0;
  // Counts how often the popups are asked for and refuses each time, so that no window gets in the
  // way of the steps below.
  AutoPopUIManager::Instance().Add("UIDailyBonusController.CanShowUI",
                                   [&] {
                                     ++asked;
                                     return false;
                                   },
                                   {});
  // A preview is an operation to carry out, so BackHome ends after it and doesn't get as far as
  // the popups. The pending operation has to be empty afterwards, or the next arrival would repeat
  // it.
  SceneFsm::Instance().BackHome({DecoOperationType::Preview, std::vector<int>{}});
  Pass(3);
  EXPECT_EQ(asked, 0);
  EXPECT_EQ(BackHomeControl::Instance().opType, DecoOperationType::None);
  EXPECT_FALSE(InputBlock::Any());
  GoToBoard();
  Pass(1);
  // Set back at the board, because popups may be asked for on the way there as well. What counts
  // is the one request of the plain return.
  asked = 0;
  GoHome();
  Pass(1);
  EXPECT_EQ(asked, 1);
}

TEST_F(GameTest, APlayerComesHomeToThePointThatTheyWantToBuy) {
  auto* point = DecoManager::Instance().CurrentWorld()->GetUnlockAndNotOwnedNodes().begin()->second.front();
  // The node travels as the argument of the operation. Carrying out a purchase shows the buying
  // view and manages the touches by itself, which is why none may be blocked in the end.
  SceneFsm::Instance().BackHome({DecoOperationType::Buy, Ref<DecoNode>(point)});
  Pass(3);
  EXPECT_TRUE(SceneHooks::Instance().home.IsShow(AnimKey::Der_BuyNode));
  EXPECT_FALSE(InputBlock::Any());
}

TEST_F(GameTest, WhoLeftInTheMiddleOfALessonAtTheBoardIsLedBackThere) {
  // With this set, the guidance on entering home leads on to the board when nothing else is due
  // first.
  Home().isBackGame = true;
  End();
  Launch();
  EXPECT_TRUE(PassUntil([] { return Scene() == StatusType::Game; }));
}

TEST_F(NotStartedTest, AWeakPhoneGetsSmallerPicturesAndFewerFrames) {
  Device::Get().operatingSystem = "Android OS 12";
  // The rows give memory, processor speed and the expected frames. 2999 MB is too little, 3000 MB
  // is enough even with a speed of 0, and 1249 MHz is too slow even with a memory of 0. So 0 means
  // unknown and doesn't make a phone weak.
  for (auto [memory, processor, frames] : {std::tuple(2999, 2000, 30), {3000, 0, 60}, {0, 1249, 30}}) {
    Device::Get().memoryMb = memory;
    Device::Get().processorMhz = processor;
    Launch();
    EXPECT_EQ(QualityManager::TargetFrameRate(), frames) << memory;
    EXPECT_EQ(ResourcesManager::Instance().IsSdVariant(), frames == 30) << memory;
    End();
  }
}

TEST_F(GameTest, RemindersAreSetOnLeavingAndCancelledOnComingBack) {
  auto& scheduled = Notifications::Service()->scheduled;
  // Leaves out the noons with the ids 12 to 38. The first two and the last remain, which is enough
  // to see where the row of thirty begins and ends.
  auto ids = [&] {
    std::string some;
    for (auto& [id, reminder] : scheduled)
      if (id < 12 || id > 38) some += std::to_string(id) + " ";
    return some;
  };
  Clock::SetUtcMs(Clock::FromUtc({.year = 2026, .month = 5, .day = 5, .hour = 11}));
  Engine::Pause(true);
  EXPECT_EQ(ids(), "1 2 3 4 10 11 39 ");
  // From 11:00 to noon is one hour, 3,600,000 ms. Today's noon is still ahead, so id 10 is in the
  // list.
  EXPECT_EQ(scheduled[10].fireTime - Clock::UtcMs(), 3'600'000);
  EXPECT_EQ(scheduled[10].title + ": " + scheduled[10].message, "Quillbarrow Dene: Your garden is waiting for you.");
  Engine::Pause(false);
  EXPECT_EQ(ids(), "");

  // Two hours later it is 13:00, so today's noon has passed and id 10 is missing. The energy of 1
  // is not full and adds id 5. This time the reminders are set by ending the game and not by a
  // pause.
  Skip(2 * 3600);
  EnergyModel::Instance().SetEnergy(1, false);
  End();
  EXPECT_EQ(ids(), "1 2 3 4 5 11 39 ");
  Start();
  EXPECT_EQ(ids(), "");
}

TEST_F(GameTest, TheCurtainComesInFullBeforeItGoes) {
  std::string story;
  LoadingTransitionController::Show([] { return 0.5f; }, [&] { story += "covered "; });
  // Both calls come before a frame has passed, while the curtain is still coming in. The work
  // behind it has to run all the same, and the second callback replaces the first, so the word
  // first doesn't turn up in the story.
  LoadingTransitionController::Hide([&] { story += "first "; });
  LoadingTransitionController::Hide([&] { story += "gone "; });
  Pass(0.2);
  EXPECT_EQ(Find("Text")->Get<Text>()->text, "50.0");
  EXPECT_TRUE(InputBlock::Any());
  Pass(1);
  EXPECT_EQ(story, "covered gone ");
  EXPECT_FALSE(InputBlock::Any() || Shows(UINameConst::LoadingTransition));
}

TEST_F(GameTest, TheCompensationIsItsFirstTwoRewardsOnce) {
  const int diamonds = Owned(ResourceId::Diamond);
  const auto rewardBox = Saved("StorageMerge.mergeBoards.0.rewards").Write();
  Open(UINameConst::UIPopupCompensate);
  Press("Root/ButtonClaim");
  Pass(1);
  const auto rewards =
      *ResData::ParseList(GlobalConfigManager::Instance().GetGlobal_Config_Number_Value("compensate_item"));
  EXPECT_EQ(Owned(ResourceId::Diamond), diamonds + rewards[0].count);
  // The box is compared in its saved form: claiming may add the diamonds but must leave nothing in
  // here.
  EXPECT_EQ(Saved("StorageMerge.mergeBoards.0.rewards").Write(), rewardBox);
}

TEST_F(GameTest, TheSpinnerMayBeShownAgainFromItsOwnTimeOut) {
  // The time-out of the first spinner opens the second after 1 second. At 3 seconds that one has
  // to be there, so closing the first must not take it along. It ends at about 6 seconds, and at 7
  // it is gone.
  WaitingManager::Instance().OpenWindow(1, 0, [] { WaitingManager::Instance().OpenWindow(5, 0); });
  Pass(3);
  EXPECT_TRUE(Shows(UINameConst::UIWaiting));
  Pass(4);
  EXPECT_FALSE(Shows(UINameConst::UIWaiting));
}

}  // namespace
