/*
 * Starts the game in the test's own process and checks what has to hold across an end, a kill, a
 * pause, a missing network and a server clock that goes back. The tests reach the game through its
 * own singletons, so each starts it first and reads the storages only after that.
 */
#include "app/GamePauseManager.h"
#include "app/LastTimeCountModel.h"
#include "app/SceneFsm.h"
#include "app/SubSystems.h"
#include "app/UserData.h"
#include "assets/versions/VersionManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/io/Device.h"
#include "engine/io/Preferences.h"
#include "platform/NativeBridge.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"

namespace {

using Game = NotStartedTest;

StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

TEST_F(Game, StartsAgainWithWhatItHasSavedAndLeavesNothingBehind) {
  Start();
  Home().level = 7;
  End();
  EXPECT_TRUE(Engine::Roots().empty());
  Start();
  EXPECT_EQ(Home().level, 7);
}

// One frame must be enough to keep a change, since neither a pause nor End comes before Kill.
// InitCoin is taken off because a new player already owns that amount.
TEST_F(Game, AKilledProgramHasLostNothing) {
  Start();
  UserData::Instance().AddRes(ResourceId::Coin, 77, ItemChangeReason::Debug);
  Engine::Step(Pointer::kFrame);
  Kill();
  EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Coin) - GlobalConfigManager::Instance().GetNumValue("InitCoin"),
            77);
}

TEST_F(Game, WithoutANetworkItStartsOffline) {
  Device::Get().reachability = Reachability::None;
  Start();
  EXPECT_FALSE(NetworkSubSystem::Instance().UseNetwork());
  EXPECT_TRUE(VersionManager::Instance().OfflineMode());
  EXPECT_EQ(SceneFsm::Instance().GetCurrSceneType(), StatusType::Game);
}

TEST_F(Game, APauseSavesEverythingAndTellsItsReasonsOnce) {
  Start();
  std::vector<std::string> lines;
  // Listen returns the earlier listener, which is put back below: this one refers to the local
  // `lines` and must not outlive it.
  auto before = Log::Listen([&](Log::Level, const std::string& line) {
    if (line.starts_with("pause time")) lines.push_back(line.substr(line.find("reason")));
  });
  auto& pause = GamePauseManager::Instance();
  pause.RegisterPauseReason(GamePauseManager::BindFacebook);
  pause.RegisterPauseReason(GamePauseManager::Share);
  std::string calls;
  pause.AddCallback([&] { calls += "a"; });
  pause.AddCallback([&] { calls += "b"; });

  Home().level = 9;
  Engine::Pause(true);
  EXPECT_NE(Preferences::GetText("StorageData"), "");
  EXPECT_EQ(NativeBridge::Get().calls.back().first, "pauseAllSound");
  Engine::Pause(false);
  EXPECT_EQ(NativeBridge::Get().calls.back().first, "resumeAllSound");
  Engine::Pause(true);
  Engine::Pause(false);
  Log::Listen(before);
  // The first pause uses up callbacks and reasons: both reasons come as one number, 17, and the
  // second pause has 0.
  EXPECT_EQ(calls, "ab");
  EXPECT_EQ(lines, (std::vector<std::string>{"reason = 17", "reason = 0"}));
}

TEST_F(Game, AServerClockThatGoesBackIsNotedInTheSave) {
  Start();
  EXPECT_NEAR(static_cast<double>(Home().lastServerTime), static_cast<double>(Clock::ServerMs()), 10000);
  struct Case {
    std::uint64_t server, stored;
    std::size_t lines;
  };
  Home().lastServerTime = 1'000'000;
  // Going back 60,000 ms is tolerated, so 940,000 leaves 1,000,000 stored. 939,999 is 60,001 ms
  // back: it is noted and stored. 950,000 is then ahead and is taken without a note.
  for (auto [server, stored, lines] :
       std::vector<Case>{{940'000, 1'000'000, 0}, {939'999, 939'999, 1}, {950'000, 950'000, 1}}) {
    Clock::SetServerMs(static_cast<std::int64_t>(server));
    LastTimeCountModel::Instance().UpdateLastTime();
    EXPECT_EQ(Home().lastServerTime, stored) << server;
    EXPECT_EQ(Home().illegalTimeRecordList.size(), lines) << server;
  }
  EXPECT_EQ(Home().illegalTimeRecordList[0], "StorageTime=1970-01-01 12:16:40 AM ResetTime=1970-01-01 12:15:39 AM");
  // Each odd turn goes back 1000 s, so 100 notes would join the one already there; the list has to
  // stop at 100.
  for (int i = 0; i < 200; ++i) {
    Clock::SetServerMs(i % 2 ? 0 : 1'000'000);
    LastTimeCountModel::Instance().UpdateLastTime();
  }
  EXPECT_EQ(Home().illegalTimeRecordList.size(), 100u);
}

}  // namespace
