/*
 * Drives the one StorageManager the way a running game does and looks at the outcome from outside.
 * A test changes a record, lets frames pass with Pass, and then reads what Preferences holds, what
 * the scripted server was asked, or which conflicts were announced. Restart ends the run while the
 * preferences and the server keep their contents, so what the next run finds can be spoiled in
 * between. The manager comes into being at the first Save(), Home() or Common() after that, which
 * makes the order of damaging and first use part of many tests.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "engine/core/Bytes.h"
#include "engine/core/Json.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/testing/LogRecorder.h"
#include "engine/testing/SmallDisk.h"
#include "platform/NativeBridge.h"
#include "sdk/SDKEvents.h"
#include "sdk/Utils.h"
#include "sdk/ciphers/RijndaelManager.h"
#include "sdk/save/SafetyCopy.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageASMR.h"
#include "sdk/storage/StorageAd.h"
#include "sdk/storage/StorageBaseAsmr.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageDecoration.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageHome.h"
#include "sdk/storage/StorageMerge.h"
#include "sdk/storage/StorageMiniGameVersion.h"
#include "sdk/storage/StorageOrder.h"
#include "sdk/storage/StoragePlot.h"

namespace {

// Every record at least once, with a value in every member.
constexpr std::string_view kExample =
#include "sdk/save/ExampleSave.inc"
    ;

// Keeps one profile as the server does. A test takes the network away, loses replies or forces an error.
struct ScriptedServer : ProfileServer {
  // Empty while the server has no profile; get and update are then answered with kNotExists, and
  // create fills it.
  std::optional<ServerProfile> kept;
  bool network = true, login = true, loseReply = false, loseRequest = false;
  int expired = 0;
  std::optional<std::function<void()>> late;  // set it, and the next reply waits there
  std::vector<std::string> requests;          // "update 12 over 7"

  bool HasNetwork() const override { return network; }
  bool HasLogin() const override { return login; }
  void OnTokenExpire() override { ++expired; }

  void GetProfile(std::uint64_t old, Answer answer) override { Handle("get", {}, old, answer); }
  void CreateProfile(const ServerProfile& profile, Answer answer) override { Handle("create", profile, 0, answer); }
  void UpdateProfile(const ServerProfile& profile, std::uint64_t old, Answer answer) override {
    Handle("update", profile, old, answer);
  }

  // Accepts a write only over the version it holds. With 9 kept, "update 12 over 7" is a conflict
  // and leaves 9 in place, while "update 12 over 9" stores 12. A create comes with 0 as the old
  // version, so it conflicts with a kept profile of a higher one. A get is checked the same way,
  // but stores nothing.
  void Handle(std::string request, const ServerProfile& sent, std::uint64_t old, const Answer& answer) {
    requests.push_back(request + " " + std::to_string(sent.version) + " over " + std::to_string(old));
    // Returns before kept is touched and before loseReply is used up, so a test can set both flags
    // and have them hit two successive requests.
    if (std::exchange(loseRequest, false)) return answer({.error = -1, .errorName = "TimeOut"});
    ProfileReply reply;
    if (!kept && request != "create")
      reply.error = ProfileReply::kNotExists;
    else if (kept && kept->version != old)
      reply.error = ProfileReply::kVersionConflict;
    else if (request != "get")
      kept = sent;
    // Sent along with a conflict too, since the manager needs the other save to compare it or to
    // put it before the player.
    reply.profile = kept;
    // By now kept has been changed, which is what sets a lost reply apart from a lost request. A
    // get leaves the flag set for the next create or update.
    if (request != "get" && std::exchange(loseReply, false)) reply = {.error = -1, .errorName = "TimeOut"};
    // Captures by value, because the answer and the reply are gone by the time the test calls it.
    // Once a reply is parked, later ones go straight through.
    if (late && !*late) return void(late = [=] { answer(reply); });
    answer(reply);
  }
};

// Gives a test a fresh manager per run of the game, with one server and one list of conflicts that
// outlast the restarts.
class SaveTest : public testing::Test {
 protected:
  SaveTest() {
    Preferences::Open("");
    EventBus::Register(onConflict_);
  }
  // The manager holds a plain pointer to server_, so it is ended here, while the members still
  // exist. Restart registers the handler again, hence the UnRegister after it.
  ~SaveTest() override {
    Restart();
    EventBus::UnRegister(onConflict_);
  }

  // An orderly end of the app: Shutdown still lets the manager write. The next one isn't created
  // here, which gives a test the chance to alter the preferences before they are read.
  void Restart() {
    Engine::Shutdown();
    ResetSingletons();
    EventBus::Register(onConflict_);
  }
  // save_ is empty again once a restart has destroyed the manager, so the new one is fetched and
  // connected to the same server.
  StorageManager& Save() {
    if (!save_) {
      save_ = &StorageManager::Instance();
      save_->SetServer(&server_);
    }
    return *save_;
  }
  StorageHome& Home() { return Save().GetStorage<StorageHome>(); }
  StorageCommon& Common() { return Save().GetStorage<StorageCommon>(); }
  void Pass(double seconds) {
    // Stops at 0.01 rather than 0 because 0.1 has no exact binary form: ten subtractions from 1
    // leave about 1e-16, which would run an eleventh frame.
    for (; seconds > 0.01; seconds -= 0.1) Engine::Step(0.1);
  }
  // What a start after a sudden end would find.
  int Saved(std::string_view member) {
    // Goes round the manager, straight to the stored text, so changes that are still in memory
    // don't show. A missing save gives 0, the same as a member that is 0.
    auto text = Preferences::GetText("StorageData");
    if (text.empty()) return 0;
    auto json = RijndaelManager::Instance().DecryptStringFromBytes(FromBase64(text));
    return Json::Parse(json)["StorageHome"][member].Get<int>();
  }
  // Local, acknowledged and sent version, in this order: "41 40 40" is one change ahead of a
  // server that holds 40.
  std::string Versions() {
    auto& save = Save();
    return Format("{0} {1} {2}", {save.LocalVersion(), save.RemoteVersionACK(), save.RemoteVersionSYN()});
  }

  Ref<StorageManager> save_;
  ScriptedServer server_;
  std::vector<ServerProfile> asked_;  // what the player had to choose about
  EventBus::Handler<ProfileConflictEvent> onConflict_ = [this](auto& event) { asked_.push_back(event.ServerProfile); };
};

TEST_F(SaveTest, AChangeIsOnDiskAfterItsIntervalAndAnImportantOneAfterTheNextFrame) {
  Save().SetLocalInterval(5);
  Save().SetLocalInterval(0);  // is none
  Pass(11);
  Home().energy = 1;
  Pass(0.1);
  EXPECT_EQ(Saved("energy"), 1);  // after a quiet time at once
  // With the base64 taken off, the member's name still can't be found, so the save isn't stored as
  // readable JSON.
  EXPECT_EQ(FromBase64(Preferences::GetText("StorageData")).find("energy"), std::string::npos);

  // The interval runs from the last write, not from the change: 1 + 3.9 = 4.9 seconds after it
  // nothing is written yet, and 0.3 later the 5 seconds are over.
  Pass(1);
  Home().energy = 2;
  Pass(3.9);
  EXPECT_EQ(Saved("energy"), 1);
  Pass(0.3);
  EXPECT_EQ(Saved("energy"), 2);

  Home().level = 7;
  Pass(0.1);
  EXPECT_EQ(Saved("level"), 7);

  // No frame passes between the change and the pause, so the pause itself has to write. The system
  // may end a paused app without another call.
  Clock::SetTimeScale(0);
  Home().level = 8;
  Engine::Pause(true);
  EXPECT_EQ(Saved("level"), 8);
  Engine::Pause(false);
  Clock::SetTimeScale(1);

  // Changes the save while the nodes are being destroyed. It reaches the disk only if the
  // manager's last write comes after that.
  struct Farewell : Component {
    void OnDestroy() override { StorageManager::Instance().GetStorage<StorageHome>().level = 9; }
  };
  Node::Create()->Add<Farewell>();
  Restart();
  EXPECT_EQ(Saved("level"), 9);
  EXPECT_EQ(Home().energy, 2);
}

TEST_F(SaveTest, AfterASaveIsDamagedOrGoneThePlayerIsNewAndTheServersSaveStays) {
  for (bool isGone : {false, true}) {
    // True in the second round as well: with the save, the marks of what was done once are gone.
    EXPECT_TRUE(Save().RunOnce([&] { Home().level = 9; }));
    Restart();
    isGone ? Preferences::Delete("StorageData") : Preferences::SetText("StorageData", "AAAA");
    LogRecorder log;
    EXPECT_EQ(Home().level, 0);
    EXPECT_EQ(log.errors, isGone ? 0 : 1);
    // At 0 the manager claims to know nothing of the server's save, so an upload from this new
    // player can't pass for its successor.
    EXPECT_EQ(Versions(), "0 0 0");
    // The unreadable text is set aside under a name of its own. In the second round, where the
    // save is simply gone, the one from the first round is still there.
    EXPECT_EQ(Preferences::GetText("StorageDataDamaged"), "AAAA");
  }
  EXPECT_TRUE(Save().RunOnce([] {}));
}

TEST_F(SaveTest, ADamagedCounterCostsNeitherTheSaveNorItsUploads) {
  LogRecorder log;
  for (int level = 0; auto* counter : {"StorageVersion", "RemoteStorageVersion", "RemoteVersionLocal"})
    for (bool isGone : {false, true}) {
      // Brings the device and the server into step, so that the round starts from counters that
      // mean something. The level then changes after that, and exists only here.
      Save().GetOrCreateProfile({});
      Home().level = ++level;
      Restart();
      isGone ? Preferences::Delete(counter) : Preferences::SetText(counter, "AAAA");
      EXPECT_EQ(Home().level, level) << counter;
      // Long enough for two remote intervals of 30 seconds.
      Pass(62);
      EXPECT_EQ(Json::Parse(server_.kept->json)["StorageHome"]["level"].Get<int>(), level) << counter;
    }
  EXPECT_EQ(asked_.size(), 0u);
}

// A device whose save is on the disk, with a copy from the last start or end.
class DamagedSaveTest : public SaveTest {
 protected:
  DamagedSaveTest() { Preferences::Open(file_); }
  // The manager writes at its end, so it is ended first; then the preferences leave the file, and
  // only then does the folder go.
  ~DamagedSaveTest() override {
    Restart();
    Preferences::Open("");
    std::filesystem::remove_all(folder_);
  }
  // The preferences let go of the file before it is overwritten and open it again afterwards, so
  // that the next read meets the spoiled content and not values still held in memory.
  void SpoilFile(std::string_view content) {
    Preferences::Open("");
    Files::Write(file_, content);
    Preferences::Open(file_);
  }
  // Four base64 characters from position 100 stand for the three bytes 75 to 77, so the text keeps
  // its length and can still be decoded. It has to be at least 100 characters long, or replace
  // throws.
  void Damage() { Preferences::SetText("StorageData", Preferences::GetText("StorageData").replace(100, 4, "AAAA")); }

  // The process id keeps test processes that run side by side out of each other's folder.
  const std::string folder_ = testing::TempDir() + "damaged" + std::to_string(getpid());
  const std::string file_ = folder_ + "/values";
  LogRecorder log_;
};

TEST_F(DamagedSaveTest, ThePlayerGoesBackToTheLastSoundSave) {
  // The restart before the damage leaves a copy with the current level, so going back costs
  // nothing here: the rounds expect 2 to 6, one after the other. The second case is encrypted
  // properly and would give level 99 if being readable were enough.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"a damaged value", [this] { Damage(); }},
      {"a value that can be read but isn't what was written",
       [] { Utils::SaveToLocal("StorageData", R"({"StorageHome": {"level": 99}})"); }},
      {"a lost value", [] { Preferences::Delete("StorageData"); }},
      {"a damaged file", [this] { SpoilFile(std::string(50'000, 'x')); }},
      {"an empty file", [this] { SpoilFile(""); }},
  };
  for (int level = 1; auto& [what, damage] : cases) {
    Home().level = ++level;
    Restart();
    damage();
    // Comes before the look at goneBackTo, which is set when this first use reads the save. The
    // same order matters after the second restart.
    EXPECT_EQ(Home().level, level) << what;
    EXPECT_EQ(SafetyCopy::goneBackTo, Common().updatedAt()) << what;
    Home().energy = level;
    Restart();
    EXPECT_EQ(Home().energy, level) << what;
    EXPECT_FALSE(SafetyCopy::goneBackTo) << what;
  }
}

TEST_F(DamagedSaveTest, ThePlayerHearsOfItWhenTheCopyIsDamagedToo) {
  Home().level = 9;
  EXPECT_FALSE(SafetyCopy::goneBackTo) << "a new player has lost nothing";
  Restart();
  SpoilFile(std::string(50'000, 'x'));
  Files::Write(file_ + ".copy", "x");
  EXPECT_EQ(Home().level, 0);
  // Present but 0: there was no copy to go back to, yet something was lost. For a new player it is
  // empty instead.
  EXPECT_EQ(SafetyCopy::goneBackTo, 0u);
}

TEST_F(DamagedSaveTest, ALaterSaveOfTheServersIsTakenUnaskedUntilThePlayerKnows) {
  // In the first round the copy has level 0 and the server 1, which is taken without a question.
  // In the second the copy has 1 and the server 2; as goneBackTo has been reset by then, the
  // player is asked and stays at 1 meanwhile.
  for (const bool knows : {false, true}) {
    Save().GetOrCreateProfile({});
    Restart();
    const auto copy = *Files::Read(file_ + ".copy");
    ++Home().level;
    // A change here is uploaded at once, so the server gets the new level without the wait of 30
    // seconds. The level makes the text differ between the rounds.
    Common().extensions.Set("a", std::to_string(Home().level));
    Pass(1);
    Restart();
    Files::Write(file_ + ".copy", copy);  // as after a kill
    Damage();
    EventBus::Register(onConflict_);
    EXPECT_EQ(Home().level, knows ? 1 : 0);
    if (knows) SafetyCopy::goneBackTo.reset();
    Save().GetOrCreateProfile({});
    EXPECT_EQ(Home().level, 1);
    EXPECT_EQ(asked_.size(), knows ? 1u : 0u);
    EXPECT_FALSE(SafetyCopy::goneBackTo);
  }
}

TEST_F(SaveTest, AFullDiskIsToldOnceUntilThereIsRoomAgain) {
  const auto folder = testing::TempDir() + "full" + std::to_string(getpid());
  Preferences::Open(folder + "/values");
  LogRecorder log;
  int told = 0;
  EventBus::Register<DiskFullEvent>([&] { ++told; });
  for (int times : {1, 2}) {
    {
      SmallDisk disk(0);
      ++Home().level;
      // Time for several failed writes, of which one is told.
      Pass(3);
      EXPECT_FALSE(Save().SaveToLocal(true));
    }
    EXPECT_EQ(told, times);
    // Longer than the local interval of 1 second, so a write succeeds again. That is what lets the
    // second round tell its event.
    Pass(1.2);
  }
  // Opened anew so that the level comes from the file and not from memory.
  Preferences::Open(folder + "/values");
  EXPECT_EQ(Saved("level"), 2);
  Preferences::Open("");
  std::filesystem::remove_all(folder);
}

TEST_F(SaveTest, ANullRecordReadsAsItsDefaults) {
  // Nulls both as elements of a list and as a value of a map; in either place a record with
  // defaults must stand, as users of the boards follow these pointers.
  Save().FromJson(R"({"StorageMerge": {"mergeBoards": {"0": {"items": [null, null]}, "1": null}}})");
  auto& boards = Save().GetStorage<StorageMerge>().mergeBoards;
  EXPECT_TRUE(boards[1] && boards[0]->items[0] && boards[0]->items[1]);
}

TEST_F(SaveTest, EveryRecordIsWrittenAsOtherClientsOfTheProfileReadIt) {
  // Parsed and written once, so that the comparison doesn't depend on the spacing of the example.
  auto text = Json::Parse(kExample).Write();
  Save().FromJson(kExample);
  EXPECT_EQ(Save().LocalVersion(), 0u);
  EXPECT_EQ(Save().ToJson(), text);
  auto updatedAt = Common().updatedAt();
  Save().SaveToLocal();
  Restart();
  // Saving can move this time, so the example's is put back before the texts are compared.
  Common().updatedAt = updatedAt;
  EXPECT_EQ(Save().ToJson(), text);
}

struct StoragePebbles {
  Stored<int, SaveNow> count;
  StorageList<int> colours;
  FIELDS(StoragePebbles, count, colours)
};
struct StorageShells {
  Stored<int> count;
  FIELDS(StorageShells, count)
};
namespace another {
// Same names as a feature's record and as a root, but other types behind them.
struct StoragePebbles : StorageShells {
  static constexpr std::string_view kName = "StoragePebbles";
};
struct StorageHome : StorageShells {
  static constexpr std::string_view kName = "StorageHome";
};
}  // namespace another

TEST_F(SaveTest, ALaterFeatureKeepsARecordOfItsOwn) {
  const std::string plain = Save().ToJson();
  // Drops the closing brace of the save and appends a record that the manager has no type for yet.
  const std::string saved = plain.substr(0, plain.size() - 1) + R"(,"StoragePebbles":{"count":5,"colours":[1]}})";
  Save().FromJson(saved);
  EXPECT_EQ(Save().ToJson(), saved) << "also while nobody has asked for it";
  auto& pebbles = Save().OwnRecord<StoragePebbles>();
  EXPECT_EQ(pebbles.count, 5);
  ++pebbles.count;
  Pass(0.1);
  Restart();
  EXPECT_EQ(Save().OwnRecord<StoragePebbles>().count, 6);
  Save().FromJson(saved);
  // The reference is from before the restart and still valid, because the records stay in place
  // for the whole run.
  EXPECT_EQ(pebbles.count, 5) << "another save refills it in its place";
  Save().Clear();
  EXPECT_EQ(Save().ToJson().find("StoragePebbles"), std::string::npos);
}

TEST_F(SaveTest, TwoRecordsNeverShareAName) {
  Save().OwnRecord<StoragePebbles>();
  EXPECT_THROW(Save().OwnRecord<another::StoragePebbles>(), std::logic_error);
  EXPECT_THROW(Save().OwnRecord<another::StorageHome>(), std::logic_error);
}

TEST_F(SaveTest, ARecordThatCannotBeReadBeginsAnewAndCostsNoOther) {
  auto& pebbles = Save().OwnRecord<StoragePebbles>();
  auto& shells = Save().OwnRecord<StorageShells>();
  const LogRecorder log;
  // The list of colours is a text here, which costs the whole record, so count is 0 and not 3. The
  // rest of the save is taken, and with it the version 40.
  server_.kept = ServerProfile{
      R"({"StoragePebbles": {"count": 3, "colours": "all"}, "StorageShells": {"count": 7}, "StorageHome": {"level": 20}})",
      40, true};
  Save().GetOrCreateProfile({});
  EXPECT_EQ(pebbles.count, 0);
  EXPECT_EQ(shells.count, 7);
  EXPECT_EQ(Home().level, 20);
  EXPECT_EQ(Versions(), "40 40 40");
  EXPECT_EQ(log.errors, 1);
}

// Clears every member on its own and tells which ones ask for a save at once.
std::set<std::string> important;
// Goes down into a member before clearing it, since clearing a list first would take away the
// elements to be visited. The counters are reset before each clear, so one change and its saveNow
// belong to exactly this member. A nested record isn't cleared as a whole; its members are reached
// by the descent.
void ClearEach(const Schema& schema, void* value) {
  for (auto& field : schema.fields) {
    auto& member = field.schema();
    auto* place = static_cast<char*>(value) + field.offset;
    ClearEach(member, place);
    if (member.kind == Schema::Record) continue;
    storageChanges = {};
    member.clear(place);
    EXPECT_EQ(storageChanges.localVersion, 1u) << field.name;
    if (storageChanges.saveNow) important.insert(std::string(schema.name) + "." + std::string(field.name));
  }
  if (schema.each)
    schema.each(value, const_cast<Schema*>(&schema), [](void* container, const void*, const void* element) {
      ClearEach(static_cast<const Schema*>(container)->element(), const_cast<void*>(element));
    });
}
template <class... Root> void ClearEachOf(StorageManager& save) {
  (ClearEach(GetSchema<Root>(), &save.GetStorage<Root>()), ...);
}

TEST_F(SaveTest, WhatMustNeverBeLostIsSavedAtOnce) {
  // Elements of lists and maps are visited only where there are some, so the example has to fill
  // every container.
  Save().FromJson(kExample);
  ClearEachOf<StorageCommon, StorageHome, StorageMerge, StorageOrder, StorageAd, StorageDecoration, StorageGlobal,
              StorageASMR, StorageMiniGameVersion, StoragePlot, StorageBaseAsmr>(Save());
  std::string names;
  for (auto& name : important) names += name + " ";
  // The set sorts the names and merges repeated ones. Whoever makes a member save at once, or
  // stops it from doing so, changes this list too.
  EXPECT_EQ(names,
            "StorageAdData.subUserGroup StorageAdData.userGroup StorageArea.isGetReward StorageArea.state "
            "StorageCommon.adjustId StorageCommon.deviceId StorageCommon.email StorageCommon.extensions "
            "StorageCommon.facebookId StorageCommon.lastRevenueTime StorageCommon.playerId "
            "StorageCommon.revenueCount StorageCommon.revenueUSDCents StorageCurrency._vc0 StorageCurrency._vc1 "
            "StorageHome.abTestConfig StorageHome.bag StorageHome.currency StorageHome.decoCoin StorageHome.exp "
            "StorageHome.level StorageHome.payMaxAmount StorageHome.removeAd "
            "StorageHome.unlimitEnergyEndUTCTimeInSeconds StorageItem.status StorageNode.currentItemId "
            "StorageNode.id StorageNode.itemsData StorageNode.status StorageStage.state "
            "StorageStoryData.finishedId StorageWorld.state ");
}

TEST_F(SaveTest, TheServerGetsWhatIsNewerHere) {
  Home().level = 3;
  // The level is written to disk at once but waits for the remote interval of 30 seconds: the two
  // are separate matters.
  Pass(29.8);
  EXPECT_EQ(server_.requests, std::vector<std::string>());
  Pass(0.5);
  auto version = Save().LocalVersion();
  // The update finds no profile on the server, and the create follows from that reply.
  EXPECT_EQ(server_.requests,
            (std::vector{Format("update {0} over 0", {version}), Format("create {0} over 0", {version})}));
  EXPECT_EQ(Save().RemoteVersionACK(), version);

  server_.requests.clear();
  Pass(40);
  EXPECT_EQ(server_.requests.size(), 0u);
  server_.network = false;
  Common().extensions.Set("a", "b");  // uploaded as soon as there is a network
  Pass(40);
  server_.network = true;
  Pass(0.1);
  EXPECT_EQ(server_.requests, std::vector{Format("update {0} over {1}", {Save().LocalVersion(), version})});
  EXPECT_EQ(Save().RemoteVersionACK(), Save().LocalVersion());
  EXPECT_EQ(Json::Parse(server_.kept->json)["StorageHome"]["level"].Get<int>(), 3);
}

// The rounds build on one another: the later ones lose replies to updates of the profile that the
// first has created.
TEST_F(SaveTest, ALostReplyAsksNobody) {
  struct {
    const char* what;
    std::function<void()> lose;
  } cases[] = {
      {"of the creation", [&] { Save().GetOrCreateProfile([](bool done) { EXPECT_FALSE(done); }); }},
      {"of an upload",
       [&] {
         Common().extensions.Set("a", "b");
         Pass(0.1);
       }},
      {"of an upload after one that never arrived",
       [&] {
         // The first upload is dropped whole. The second arrives, but its reply is lost, so the
         // server holds a save that came after one it has not seen.
         server_.loseRequest = true;
         Common().extensions.Set("a", "c");
         Pass(0.1);
         Common().extensions.Set("a", "d");
         Pass(0.2);
       }},
  };
  for (auto& [what, lose] : cases) {
    ++Home().level;
    server_.loseReply = true;
    lose();
    // The server is ahead of what the device knows, so the next request is a conflict with a save
    // of its own, which must be recognised as such.
    EXPECT_LT(Save().RemoteVersionACK(), server_.kept->version) << what;
    ++Home().level;  // goes on while the reply is missing
    Save().SaveToLocal();
    Restart();

    bool agreed = false;
    Save().GetOrCreateProfile([&](bool done) { agreed = done; });
    EXPECT_TRUE(agreed) << what;
    Pass(31);
    EXPECT_EQ(server_.kept->version, Save().LocalVersion()) << what;
  }
  EXPECT_EQ(asked_.size(), 0u);
}

TEST_F(SaveTest, AnotherDevicesSaveIsAskedAboutAlsoWhenBothHaveCountedAsFar) {
  Save().GetOrCreateProfile({});
  server_.loseRequest = true;
  Common().extensions.Set("a", "b");
  Pass(0.1);
  // The same version as the upload that was lost, but another content. By the number alone it
  // would look like a lost reply.
  server_.kept = ServerProfile{R"({"StorageHome": {"level": 20}})", Save().RemoteVersionSYN()};
  Pass(31);
  EXPECT_EQ(asked_.size(), 1u);
}

TEST_F(SaveTest, ALoginBesideAnUploadWaitsForIt) {
  Save().GetOrCreateProfile({});
  // Present but empty, so the reply to the upload is held back and the request stays under way.
  server_.late = std::function<void()>();
  Common().extensions.Set("a", "b");
  Pass(0.1);
  server_.requests.clear();
  bool agreed = false;
  Save().GetOrCreateProfile([&](bool done) { agreed = done; });
  Pass(1);
  EXPECT_EQ(server_.requests.size(), 0u);
  (*server_.late)();
  Pass(0.1);
  EXPECT_TRUE(agreed);
  // The 0 is the version of the empty profile that a get passes on. The old version is the one
  // just uploaded, so the fetch did wait for that reply.
  EXPECT_EQ(server_.requests, std::vector{Format("get 0 over {0}", {server_.kept->version})});
}

TEST_F(SaveTest, ChoosingASaveThatCannotBeReadAsksAgain) {
  LogRecorder log;
  server_.kept = ServerProfile{"{", 40};
  std::vector<bool> answers;
  Save().GetOrCreateProfile([&](bool agreed) { answers.push_back(agreed); });
  Save().ResolveProfileConfictWithServer();
  // Stops the test here otherwise, since the next line uses the second question.
  ASSERT_EQ(asked_.size(), 2u);
  Save().ResolveProfileConfict(asked_[1], false);
  // One answer for the whole exchange: the failed choice tells nothing yet, and keeping this
  // device's save settles it.
  EXPECT_EQ(answers, std::vector{true});
}

TEST_F(SaveTest, ALateReplyForThePlayerBeforeIsNotHeard) {
  Home().level = 3;
  // Marked with true, such a save is taken without a question, so a reply that was heard would
  // show as level 20.
  server_.kept = ServerProfile{R"({"StorageHome": {"level": 20}})", 40, true};
  server_.late = std::function<void()>();
  Save().GetOrCreateProfile({});
  Save().ForgetServerSave();  // another player has logged in
  (*server_.late)();
  EXPECT_EQ(Home().level, 3);
}

TEST_F(SaveTest, ThePlayerChoosesBetweenTwoDevices) {
  Home().level = 3;
  Common().firebaseInstanceId = "this phone";
  while (Save().LocalVersion() < 35) ++Home().energy;
  // Puts another save on the server and makes a change that is uploaded at once, so the conflict
  // shows in the next frame.
  auto conflict = [&](std::string json) {
    server_.kept = ServerProfile{std::move(json), 40};
    Common().extensions.Set("a", std::to_string(Save().LocalVersion()));
    Pass(0.1);
  };
  conflict(R"({"StorageCommon": {"playerId": 5}, "StorageHome": {"level": 20}})");
  ASSERT_EQ(asked_.size(), 1u);
  // Longer than the remote interval: while the player hasn't chosen, nothing more is sent.
  Pass(40);
  EXPECT_EQ(server_.requests.size(), 1u);

  Save().ResolveProfileConfict(asked_[0], false);
  // This device's save is lifted to one above the server's 40, so it counts as newer and can
  // replace exactly that version.
  EXPECT_EQ(Versions(), "41 40 40");
  EXPECT_FALSE(Save().InConflict());
  Pass(0.1);
  EXPECT_EQ(server_.requests.back(), "update 41 over 40");
  EXPECT_EQ(Home().level, 3);

  int known = 0;  // what is on disk when the game hears of the other save
  Save().onRebuild += [&] { known = Saved("level"); };
  server_.kept->version = 50;
  conflict(R"({"StorageCommon": {"playerId": 5}, "StorageHome": {"level": 20}})");
  Save().ResolveProfileConfictWithServer();
  // Taking the server's save takes its version too, although the counter here had already passed
  // it.
  EXPECT_EQ(Versions(), "40 40 40");
  EXPECT_EQ(Home().level, 20);
  // The other save replaces this one rather than being merged into it: it has no energy, so none
  // is left. What identifies the phone, as below, stays.
  EXPECT_EQ(Home().energy, 0);
  EXPECT_EQ(Common().firebaseInstanceId, "this phone");
  EXPECT_EQ(known, 20);
  Home().level = 21;
  Save().ResolveProfileConfictWithServer();  // long decided
  EXPECT_EQ(Home().level, 21);
}

TEST_F(SaveTest, AnUnreadableReplyTakesNothingAway) {
  Home().level = 3;
  LogRecorder log;
  for (auto* json : {"", "null", "{\"StorageHome\": {\"level\": 20", R"({"StorageHome": {"level": "high"}})"}) {
    server_.kept = ServerProfile{json, 40, true};
    int answers = 0;
    // Adds 1 for a false and 100 for a true, so a sum of 1 means a single answer, and a false one.
    Save().GetOrCreateProfile([&](bool agreed) { answers += agreed ? 100 : 1; });
    EXPECT_EQ(answers, 1) << json;
    EXPECT_EQ(Home().level, 3) << json;
    // The version is refused along with the text. Otherwise the next upload would replace a save
    // that was never read.
    EXPECT_EQ(Save().RemoteVersionACK(), 0u) << json;
  }
  EXPECT_EQ(log.errors, 4);
  server_.expired = 0;
  server_.kept = ServerProfile{R"({"StorageHome": {"level": 20}})", 40, true};
  Save().GetOrCreateProfile([&](bool agreed) { EXPECT_TRUE(agreed); });
  EXPECT_EQ(Home().level, 20);
  EXPECT_EQ(asked_.size(), 0u);
  EXPECT_EQ(server_.expired, 1);  // a save without a player belongs to no login
}

TEST_F(SaveTest, ANewVersionOfTheAppIsToldOnce) {
  std::vector<std::string> told;
  EventBus::Handler<NativeVersionChanged> onChanged = [&](auto& event) {
    told.push_back(event.OldVersion + " " + event.NewVersion);
  };
  EventBus::Register(onChanged);
  Save();
  // Past the first refresh after 1 second. It fills in the version of a new save, which is no
  // change of version and isn't told.
  Pass(1.2);
  auto version = Common().naviveVersion();
  EXPECT_EQ(told.size(), 0u);
  Common().naviveVersion = "0";
  // The refreshes come ever more rarely, so the wait is long; several of them must still tell a
  // single change.
  Pass(100);
  EventBus::UnRegister(onChanged);
  EXPECT_EQ(told, std::vector{"0 " + version});
  EXPECT_EQ(Common().platform, 3);
}

TEST_F(SaveTest, WhatIsDoneOnceIsDoneAgainOnlyAfterClearingAll) {
  int done = 0;
  auto first = [&] { return Save().RunOnce([&] { Home().energy = 100 + ++done; }); };
  EXPECT_TRUE(first());
  // Without a frame in between: RunOnce has written the result of the action by the time it
  // returns.
  EXPECT_EQ(Saved("energy"), 101);
  EXPECT_FALSE(first());
  Restart();
  EXPECT_FALSE(first());
  Save().ClearAll();
  EXPECT_EQ(Home().energy, 0);
  EXPECT_EQ(Versions(), "0 0 0");
  EXPECT_TRUE(first());
}

}  // namespace
