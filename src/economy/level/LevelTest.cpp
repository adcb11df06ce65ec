/*
 * Plays through level-ups, unlock levels, the energy frenzy and avatar frames on the game's real
 * tables. Most tests set the save or give experience, let time pass and then compare the wallet,
 * the windows and the text in told. Callbacks and events append to told, so it proves their order
 * as well as their number.
 */
#include "activity/ActivityManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/EconomyFixture.h"
#include "economy/HeadIconUtils.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "economy/level/ExperenceModel.h"
#include "economy/level/FunctionUnlock.h"
#include "merge/MergeManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

constexpr auto kLevelUp = UINameConst::UIPopupMergeLevelTipsShow;

ExperenceModel& Levels() { return ExperenceModel::Instance(); }
// Needs a level that has a row in the table, as the result is dereferenced unchecked.
int Needed(int level) { return Levels().GetCurrentLevelConfigByLevel(level)->Xp; }
int Number(const std::string& key) { return GlobalConfigManager::Instance().GetNumValue(key); }

TEST_F(Economy, ALevelSpendsItsExperienceAndPaysWalletAndRewardBox) {
  auto& events = EventDispatcher::Instance();
  events.AddEventListener(EventEnum::OnLevelUp,
                          [&](const BaseEvent& event) { told += std::to_string(event.datas.Get<int>(0)); });
  events.AddEventListener(EventEnum::DO_REFRESH_EXPERENCE, Tell(" refresh"));
  // A resource is counted in the wallet, an item by the reward count of the main board, whatever
  // its id.
  auto owned = [](int id) {
    return UserData::IsResource(id) ? Has(id) : MergeManager::Instance().GetRewardCount(MergeBoardEnum::Main);
  };
  Home().level = 2;
  auto expected = Levels().RewardsForLeaving(2);
  // What is already owned is added first, so the later comparison is between totals.
  for (auto& reward : expected) reward.count += owned(reward.id);
  // One point short, so the first LevelUp must change nothing and tell nobody. The four points
  // after it leave 3 over.
  Give(Exp, Needed(2) - 1);
  Levels().LevelUp();
  EXPECT_EQ(told, "");
  Give(Exp, 4);
  Levels().LevelUp();
  EXPECT_EQ(told, "3");
  EXPECT_EQ(Has(Exp), 3);
  for (auto& reward : expected) EXPECT_EQ(owned(reward.id), reward.count) << reward.id;
  // OnLevelUp has been told at once, while the refresh is queued and needs time to pass.
  Pass(0.1);
  EXPECT_EQ(told, "3 refresh ");

  Home().level = static_cast<int>(MergeConfigManager::Instance().LevelList.size());
  // The 3 points left from before make 100003. At the top level they pile up without a level
  // becoming due.
  Give(Exp, 100000);
  EXPECT_FALSE(Levels().IsCanLevelUp());
  Press("Root/ResourcesGroup/Slider/ButtonAdd");
  EXPECT_EQ(TextAt("Root/ContentGroup/Slider/ExperienceText"), "100003/MAX");
}

TEST_F(Economy, ThreeLevelsAreThreeWindowsAndOneCallback) {
  auto& bar = CurrencyGroupManager::Instance();
  // No level is due yet, so this callback comes at once.
  bar.CheckLevelUp(Tell("none"));
  // Enough for three levels and half of the fourth, which is why the ring ends near 0.5.
  Give(Exp, Needed(1) + Needed(2) + Needed(3) + Needed(4) / 2);
  bar.CheckLevelUp(Tell("replaced"));
  Pass(0.1);
  // Replaces the wait begun above, whose "replaced" must never appear in told.
  bar.CheckLevelUp(Tell("done"));
  for (int level = 2; level <= 4; ++level) {
    Pass(0.7);  // the gifts of the level before are still in the air
    ASSERT_TRUE(Shows(kLevelUp));
    // The level is already gained while its window is open; the button only closes the window and
    // lets the gifts fly.
    EXPECT_EQ(Levels().GetLevel(), level);
    EXPECT_EQ(TextAt("Root/ContentGroup/StarGroup/Text"), std::to_string(level));
    EXPECT_LT(Counted(Energy), Has(Energy)) << "the gift has not flown yet";
    Press("Root/ContentGroup/Button");
  }
  // The callback comes a second after the last window has gone, so one second after the press is
  // still too early.
  Pass(1);
  EXPECT_EQ(told, "none ");
  Pass(2);
  EXPECT_EQ(told, "none done ");
  EXPECT_FALSE(Shows(kLevelUp));
  EXPECT_EQ(Counted(Energy), Has(Energy));
  EXPECT_EQ(TextAt("Root/ResourcesGroup/Slider/StarNode/Text"), "4");
  EXPECT_NEAR(Find("Root/ResourcesGroup/Slider/StarNode/SliderImage")->Get<Image>()->amount, 0.5, 0.05);
}

TEST_F(Economy, ALevelsWindowThatIsHiddenByOthersMakesWayForTheNext) {
  Give(Exp, Needed(1) + Needed(2));
  CurrencyGroupManager::Instance().CheckLevelUp(Tell("done"));
  for (int window = 0; window < 2; ++window) {
    Pass(0.2);
    // Closed from outside instead of by its button, the window must still let the next level
    // follow and the held gifts reach the bar.
    UIManager::Instance().CloseWindow(kLevelUp);
  }
  Pass(2.5);
  EXPECT_EQ(told, "done ");
  EXPECT_EQ(Levels().GetLevel(), 3);
  EXPECT_EQ(Counted(Energy), Has(Energy));
}

TEST_F(Economy, ALevelThatWasDueComesAfterARestartAndPaysOnce) {
  Give(Exp, Needed(1));
  Restart();
  ASSERT_TRUE(PassUntil([&] { return Shows(kLevelUp); }));
  // Noted while the window shows, when the reward has already been paid. After the second start
  // the number must be the same, or the level would have paid twice.
  const int diamonds = Has(Diamond);
  Kill();
  Pass(0.5);
  EXPECT_FALSE(Shows(kLevelUp));
  EXPECT_EQ(Levels().GetLevel(), 2);
  EXPECT_EQ(Has(Diamond), diamonds);
}

TEST_F(Economy, AFeatureIsNearTwoLevelsBeforeItOpens) {
  // The number is how many levels are missing: 3 is too far, 2 and 1 are near, 0 and -1 are open.
  for (const int before : {3, 2, 1, 0, -1}) {
    Home().level = Number("piggybank_unlock") - before;
    EXPECT_EQ(FunctionUnlock::IsUnlockSoon(FuncUnlockType::PigBank), before <= 2) << before;
    EXPECT_EQ(FunctionUnlock::IsOpen(FuncUnlockType::PigBank), before <= 0) << before;
  }
}

TEST_F(Economy, TheKeyOfEachLevelIsInTheTables) {
  // Walks the enum by its numbers, so SummerWatermelonThree has to remain the last entry for the
  // test to reach all of them.
  for (int type = 0; type <= static_cast<int>(FuncUnlockType::SummerWatermelonThree); ++type)
    EXPECT_GT(FunctionUnlock::GetUnlockValue(static_cast<FuncUnlockType>(type)), 0) << "a key is misspelt: " << type;
  for (auto* event : ActivityManager::Instance().Models()) {
    const auto key = event->Info().unlock;
    // A live event may leave its key empty, but a key it does name must have a level above 0.
    EXPECT_TRUE(key.name.empty() || FunctionUnlock::GetUnlockValue(key) > 0) << event->Guid() << ": " << key.name;
  }
}

TEST_F(NotStartedTest, ALevelAskedForBeforeTheTablesAreThereIsNotRemembered) {
  Launch();
  EXPECT_EQ(FunctionUnlock::GetUnlockValue(FuncUnlockType::PigBank), 0);
  GoIn();
  // A remembered 0 would make the feature open here, so false proves that the level was read
  // again.
  EXPECT_FALSE(FunctionUnlock::IsOpen(FuncUnlockType::PigBank));
}

TEST_F(Economy, TheFrenzyOpensEarlierForThoseWhoPayAndSteps) {
  auto& frenzy = EnergyTorrentModel::Instance();
  const int level = Number("energy_frenzy_level"), early = Number("energy_frenzy_charge_level");
  // The quota is multiplied by 100 to compare it with revenue in cents.
  const int quota = Number("energy_frenzy_quota") * 100;
  // At the early level, revenue equal to the quota is not enough; one cent more is. One level
  // lower, even that doesn't help, and at the regular level no revenue is needed.
  for (auto [at, cents, isOpen] :
       {std::tuple{level, 0, true}, {early, quota, false}, {early, quota + 1, true}, {early - 1, quota + 1, false}}) {
    Home().level = at;
    StorageManager::Instance().GetStorage<StorageCommon>().revenueUSDCents = cents;
    EXPECT_EQ(frenzy.IsUnlock(), isOpen) << at << " " << cents;
  }
  // A save with the frenzy on but no multiplier reads as 2, and the steps then go 4, 1 and 2
  // again.
  Home().energyTorrent.multiply = 0;
  Home().energyTorrent.isOpen = true;  // as an older save has it
  for (const int multiply : {2, 4, 1, 2}) {
    EXPECT_EQ(frenzy.GetMultiply(), multiply);
    frenzy.SetMultiply();
  }
  // A multiplier outside the steps goes back to 1 at the next step.
  Home().energyTorrent.multiply = 3;  // from a damaged save
  frenzy.SetMultiply();
  EXPECT_EQ(frenzy.GetMultiply(), 1);
  frenzy.SetMultiply();
  // The step before has led from 1 to 2, and SetOpenState then turns the frenzy off.
  frenzy.SetOpenState();
  EXPECT_FALSE(frenzy.IsOpen());
}

TEST_F(Economy, AChosenFrameShowsOnlyAboveTheAvatarsOwnAndAnAvatarIsCollectedOnce) {
  auto& tables = GlobalConfigManager::Instance();
  const auto& avatar = tables.AvatarList[0];
  const auto& own = tables.AvatarFrameList.Get(avatar.DefaultHeadIconFrameId);
  // A frame of the same type as the avatar's own does not replace it; the type has to be higher.
  for (auto& frame : tables.AvatarFrameList)
    EXPECT_EQ(HeadIconUtils::GetUserAvatarFrame({avatar.Id, frame.Id}),
              frame.HeadIconFrameType > own.HeadIconFrameType ? &frame : &own);
  // An unknown frame falls back to the avatar's own, while an unknown avatar has no picture at
  // all.
  EXPECT_EQ(HeadIconUtils::GetUserAvatarFrame({avatar.Id, 9999}), &own);
  EXPECT_FALSE(HeadIconUtils::GetHeadIcon({9999}));

  EventDispatcher::Instance().AddEventListener(EventEnum::GET_NEW_HEAD, Tell("new"));
  // The second time must neither send the event again nor add a second entry to the unviewed list.
  for (int time = 0; time < 2; ++time) HeadIconUtils::GetAvatar(11);
  EXPECT_EQ(told, "new ");
  EXPECT_EQ(Home().avatarData.unViewedAvatarList(), std::vector{11});
}

}  // namespace
