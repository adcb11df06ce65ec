/*
 * Tests the whole path of an ad, from a button or AdHooks through the rules and a pretended
 * network to the answer, the payment and the analytics. The fixture starts the game at the level
 * that unlocks videos and waits until one is ready. Play collects what callers hear in `answers`,
 * Pass moves the game's time on, and Kill or Restart show what the save preserves. Interstitials
 * builds on Ads with a player to whom interstitials may show. Tests change config rows, hooks and
 * the network in place, so the order of steps within each matters.
 */
#include <thread>

#include "ads/AdLogicManager.h"
#include "ads/AdSubSystem.h"
#include "ads/AdsFixture.h"
#include "ads/GooglePlayReviewManager.h"
#include "ads/mediation/AdsManager.h"
#include "ads/mediation/MaxPlugin.h"
#include "app/SettingManager.h"
#include "app/audio/AudioPlayer.h"
#include "config/ad/AdConfigHandle.h"
#include "config/ad/UserGroupManager.h"
#include "daily/DailyRVModel.h"
#include "economy/AdHooks.h"
#include "economy/StoreHooks.h"
#include "economy/rewards/CommonRewardManager.h"
#include "economy/shortage/BuyResourceManager.h"
#include "engine/scene/Input.h"
#include "engine/testing/LogRecorder.h"
#include "engine/ui/Scroll.h"
#include "merge/MergeManager.h"
#include "merge/balloon/LuckyBalloon.h"
#include "protocol/bi.pb.h"
#include "sdk/storage/StorageAd.h"
#include "ui/guide/Guide.h"

namespace {

using Answers = std::vector<bool>;
using Lines = std::vector<std::string>;

const std::string kGem(ADConstDefine::RV_GET_DIAMOND), kEnergy(ADConstDefine::RV_GET_ENERGY);
const std::string kBalloon(ADConstDefine::RV_BALLOON);
const std::string kOrder(ADConstDefine::IN_TaskComplete), kReturn(ADConstDefine::IN_BackGround);
// Half a second more than an ad runs and lingers, so that it has closed by itself when the time
// has passed.
constexpr float kWholeVideo = PretendAds::kVideoSeconds + PretendAds::kLingerSeconds + 0.5f;
constexpr float kWholeInterstitial = PretendAds::kInterstitialSeconds + PretendAds::kLingerSeconds + 0.5f;

class Ads : public StandInTest {
 protected:
  Ads() {
    Start();
    // The check is `level < RvUnlock`, so this exact level already passes.
    Home().level = Settings().RvUnlock;
    AwaitVideo();
  }

  static AdSubSystem& Rules() { return AdSubSystem::Instance(); }
  static PretendAds& Network() { return *Services().ads; }
  static StorageAdData& Record() { return StorageManager::Instance().GetStorage<StorageAd>().adData; }
  // The cast opens the loaded row itself, so the rules see a changed limit at their next check.
  static Ad::Common& Settings() { return const_cast<Ad::Common&>(*AdConfigHandle::Instance().GetCommon()); }
  static Ad::RVAd& Row(const std::string& placement) {
    return const_cast<Ad::RVAd&>(
        *AdConfigHandle::Instance().GetRvAd(UserGroupManager::Instance().SubUserGroup(), placement));
  }
  static int Energy() { return UserData::Instance().GetRes(ResourceId::Energy); }
  static int BonusOf(const std::string& placement) {
    // Asks with `false` where CountWatched asks with `true`, as a test only looks. `at(0)` throws
    // if the placement has no bonus.
    return AdConfigHandle::Instance().GetBonus(placement, false).at(0).count;
  }
  static bool IsMusicOff() { return Audio::AudioManager::Instance().MusicClose(); }
  bool ShowsAd() const { return Shows(PretendAds::kWindow); }

  // A worker's reports need real time.
  bool Await(const Callback<bool()>& condition, double seconds = 10) {
    return PassUntil(
        [&] {
          // Without this pause the game's time could run out before the worker's thread has had
          // its turn.
          if (Network().reports.fromWorker) std::this_thread::sleep_for(std::chrono::milliseconds(1));
          return condition();
        },
        seconds);
  }
  void AwaitVideo() {
    ASSERT_TRUE(Await([] { return Rules().IsRVReady(); }));
  }
  void Play(const std::string& placement, bool outer_reward = false) {
    AdHooks::Instance().play({.placement = placement, .outer_reward = outer_reward},
                             [this](bool watched) { answers.push_back(watched); });
  }
  void Watch(const std::string& placement) {
    AwaitVideo();
    Play(placement);
    Pass(kWholeVideo);
  }

  // The analytics of one placement since the last call, each as "type/reason parameters".
  Lines Reported(const std::string& placement) {
    // Only batches that the server has heard can be read, so the events need time to be sent
    // first.
    Pass(17);
    Lines lines;
    for (auto& batch : server.Heard("CSendEvents"))
      for (auto& event : batch.As<Protocol::CSendEvents>().bi_events()) {
        Protocol::BiEventCommon common;
        if (event.payload_type() != "BiEventCommon" || !common.ParseFromString(event.payload())) continue;
        auto& ad = common.common_monetization_ad_event();
        if (ad.placement() != placement) continue;
        // A refusal for want of a loaded video reads "3/7": the event's type, then the reason.
        lines.push_back(Format("{0}/{1}", {int{ad.monetization_event_type()}, int{ad.reason()}}));
        for (auto& parameter : ad.params()) lines.back() += " " + parameter;
      }
    server.Forget();
    return lines;
  }

  Answers answers;
};

// --- Videos ---

TEST_F(GameTest, AdsAreAbsentWithoutAService) {
  Pass(3);
  EXPECT_FALSE(AdHooks::Instance().play);
  EXPECT_FALSE(AdHooks::Instance().isLoading(kBalloon));
}

TEST_F(Ads, TheEnergyWindowPaysAWatchedVideoAndNoSkippedOne) {
  const int before = Energy();
  // The skipped round comes first and pays nothing, so `before` still holds as the base of the
  // watched one.
  for (const bool skips : {true, false}) {
    AwaitVideo();
    BuyResourceManager::Instance().TryShowBuyResource(ResourceId::Energy, 0, "test");
    Pass(0.6);
    Tap("Root/ContentGroup/FG1/WatchButton");
    ASSERT_TRUE(ShowsAd());
    EXPECT_TRUE(IsMusicOff());
    if (skips) Press("Root/ButtonClose");
    Pass(kWholeVideo);
    EXPECT_FALSE(ShowsAd() || IsMusicOff());
    EXPECT_EQ(Energy(), skips ? before : before + BonusOf(kEnergy));
  }
  EXPECT_EQ(Services().signIn->Calls("LogAppEvent AdImpression").back(),
            R"(LogAppEvent AdImpression 1 {"ad_type":"Rewarded"})");
  // Two videos were opened, yet the list allows just one report of revenue.
  EXPECT_EQ(Services().attribution->Calls("TrackAdRevenue"),
            Lines{"TrackAdRevenue 0.004 USD from applovin_max_sdk Test test-rewarded " + kEnergy});
  EXPECT_EQ(Services().analytics->Calls("LogEvent ad_impression").size(), 1u);
  auto events = Reported(kEnergy);
  // Refused videos leave lines too, which start with "3/" and are not what this test is about.
  std::erase_if(events, [](auto& line) { return line.starts_with("3/"); });
  EXPECT_EQ(events, (Lines{"1/0", "2/0 100_101_1", "21/0", "1/0", "2/0 100_101_2", "4/0 100_101 1"}));
  const int paid = Energy();
  // A video that was paid before the kill must not be paid again at the next start.
  Kill();
  EXPECT_EQ(Energy(), paid);
}

TEST_F(Ads, TheBalloonGivesItsLoadForAVideo) {
  StoreHooks::Instance().purchase = nullptr;  // or it may bring a parcel for money
  Home().level = 10;
  auto inRewardBox = [] { return MergeManager::Instance().GetRewardCount(MergeBoardEnum::Main); };
  const int before = inRewardBox();
  Pass(80);
  Tap("BoxWithBalloon/ButtonTargetGraphic");
  Tap("Root/ButtonGroup/PlayButton");
  ASSERT_TRUE(ShowsAd());
  Pass(kWholeVideo);
  EXPECT_GT(inRewardBox(), before);
  EXPECT_FALSE(Shows(UINameConst::UIPopupLuckyBalloon));
}

TEST_F(Ads, TheVideoShopPaysItsOwnGiftAndNoBonus) {
  Home().level = 10;
  auto& shop = DailyRVModel::Instance();
  shop.RefreshRVShopList();
  Open(UINameConst::UIDailyRV);
  Pass(1);
  Pointer::Press(
      Find("Root/MiddleGroup/Scroll View")->Get<ScrollList>()->CellAt(0)->Find("UIBgNormal/ReplayButton").get());
  Pass(0.5);
  ASSERT_TRUE(ShowsAd());
  Pass(kWholeVideo);
  TakeReward();
  // The shop hands over its gift once and moves on by one. No second popup may follow, since
  // CountWatched returns no bonus to a caller that pays by itself.
  EXPECT_EQ(shop.CurRvShopElementIdx(), 1);
  EXPECT_FALSE(Shows(UINameConst::UIPopupReward));
  EXPECT_EQ(Rules().GetSuccessGetRewardCount(std::string(ADConstDefine::RV_TV_REWARD)), 0);
}

TEST_F(Ads, AVideoIsAnsweredOnceHoweverItsServiceReports) {
  // Fields left out keep their defaults, so "not shown" fails only because `displays` is false.
  const struct {
    const char* name;
    StandIn::Reports reports;
    bool displays, isBroken, isWatched;
  } cases[] = {
      {.name = "late", .reports = {.delay = 4}, .displays = true, .isWatched = true},
      {.name = "twice", .reports = {.times = 2}, .displays = true, .isWatched = true},
      {.name = "never", .reports = {.times = 0}, .displays = true},
      {.name = "not shown"},
      {.name = "throws", .displays = true, .isBroken = true},
  };
  const LogRecorder log;
  for (auto& each : cases) {
    AwaitVideo();
    const int plays = Rules().GetCurrentPlayCount(kBalloon);
    Network().reports = each.reports;
    Network().displays = each.displays;
    Network().isBroken = each.isBroken;
    Play(kBalloon, true);
    // Nothing may be answered within the call, even when the service throws.
    EXPECT_EQ(answers, Answers{}) << each.name;
    Await([this] { return !answers.empty(); }, MaxPlugin::kSecondsToAppear + 1);
    Network().reports = {};
    Network().isBroken = false;
    // Leaves room for a second answer, which the comparison below would show.
    Pass(1);
    EXPECT_EQ(std::exchange(answers, {}), Answers{each.isWatched}) << each.name;
    // `isWatched` adds 1 or 0. The count only grows here, as `outer_reward` leaves CountWatched
    // before the reset.
    EXPECT_EQ(Rules().GetCurrentPlayCount(kBalloon), plays + each.isWatched) << each.name;
    EXPECT_FALSE(IsMusicOff() || ShowsAd() || InputBlock::Any()) << each.name;
  }
}

TEST_F(Ads, ALoadThatThrowsIsTriedAgain) {
  const LogRecorder log;
  // Uses up the loaded video, so that another load is needed.
  Watch(kBalloon);
  Network().isBroken = true;
  Pass(4);
  Network().isBroken = false;
  AwaitVideo();
}

TEST_F(Ads, ReportsFromAnotherThreadAreAnsweredOnTheMainThreadAfterTheMusic) {
  Network().reports = {.times = 2, .fromWorker = true};
  const auto mainThread = std::this_thread::get_id();
  Rules().PlayRV(
      kBalloon,
      [&](bool watched) {
        EXPECT_EQ(std::this_thread::get_id(), mainThread);
        // AdSubSystem::End runs before the callback, so the music is already back.
        EXPECT_FALSE(IsMusicOff());
        answers.push_back(watched);
      },
      true);
  EXPECT_EQ(AdsManager::Instance().RewardBufferCount(), 0);
  ASSERT_TRUE(Await([this] { return !answers.empty(); }, 30));
  // Waiting for the next video gives a second report time to arrive before the answers are
  // compared.
  AwaitVideo();
  EXPECT_EQ(answers, Answers{true});
}

TEST_F(Ads, AVideoThatCantBeginIsRefusedAtOnceAndLeavesTheMusicAsItIsSet) {
  // With the player's music off, an ad that simply switched it on at its end would fail below.
  SettingManager::Instance().SetMusicClose(true);
  Play(kBalloon, true);
  // This call comes while the first ad plays and is answered at once, hence its false stands
  // before the true of the first.
  Play(kBalloon, true);
  EXPECT_EQ(answers, Answers{false});
  Pass(kWholeVideo);
  EXPECT_EQ(answers, (Answers{false, true}));
  EXPECT_TRUE(IsMusicOff());
  EXPECT_TRUE(AdHooks::Instance().isLoading(kEnergy));

  SettingManager::Instance().SetMusicClose(false);
  AwaitVideo();
  // A loaded video is not enough without a connection: IsRVReady is false, so Begin never runs and
  // the music stays on.
  Device::Get().reachability = Reachability::None;
  Play(kBalloon, true);
  EXPECT_EQ(answers, (Answers{false, true, false}));
  EXPECT_FALSE(IsMusicOff());
}

TEST_F(Ads, ACallerThatPaysByItselfGetsNoBonus) {
  const int before = Diamonds();
  // This placement pays diamonds when `outer_reward` is false, so an unchanged amount shows that
  // no bonus came.
  Play(kGem, true);
  Pass(kWholeVideo);
  EXPECT_EQ(answers, Answers{true});
  EXPECT_EQ(Diamonds(), before);
}

TEST_F(Ads, AKillCostsOnlyAVideoThatWasNotWatchedToItsEnd) {
  const int before = Diamonds(), bonus = BonusOf(kGem);
  StorageManager::Instance().SaveToLocal();
  // One second short of the end pays nothing. At 0.3 seconds past it, while the ad still lingers,
  // the bonus is due although the ad never closed.
  for (const auto& [seconds, paid] :
       {std::pair{PretendAds::kVideoSeconds - 1, 0}, {PretendAds::kVideoSeconds + 0.3f, bonus}}) {
    AwaitVideo();
    Play(kGem);
    Pass(seconds);
    // The second kill would reveal a payment that is repeated from the save.
    for (int kill = 0; kill < 2; ++kill) {
      Kill();
      Pass(2);
      EXPECT_EQ(Diamonds(), before + paid);
    }
  }
}

TEST_F(Ads, AKillBeforeTheAdClosesCostsNoRewardThatItsCallerPays) {
  constexpr int kMain = MergeBoardEnum::Main, kCell = 31, kFlower = 101104;
  // Each case is paid by its own feature and not from the bonus table. `timesPaid` must rise by
  // exactly one, so the balloon carries a single item, and the bubble counts as 0 until its item
  // is open and as 1 after that.
  const struct {
    const char* name;
    Callback<void()> askForVideo;
    Callback<int()> timesPaid;
  } cases[] = {
      {"balloon",
       [this] {
         UIManager::Instance().OpenWindow(UINameConst::UIPopupLuckyBalloon, {BalloonOffer{{{kFlower, 1}}}});
         Pass(0.6);
         Press("Root/ButtonGroup/PlayButton");
       },
       [] { return MergeManager::Instance().GetRewardCount(kMain); }},
      {"bubble",
       [this] {
         auto& boards = MergeManager::Instance();
         boards.SetNewBoardItem(kCell, kFlower, MergeItemStatus::bubble, RefreshItemSource::mergeBubble, kMain);
         boards.GetBoardItem(kCell, kMain)->bubbleType = 1;  // for a video
         Tap("cell 31");
         Press("Root/BottomGroup/TaskBtn/Rv2");
       },
       [] {
         const auto item = MergeManager::Instance().GetBoardItem(kCell, kMain);
         return item->id == kFlower && MergeManager::Instance().IsOpen(*item);
       }},
      {"video shop",
       [] {
         DailyRVModel::Instance().RefreshRVShopList();
         DailyRVModel::Instance().TakeOffer();
       },
       [] { return DailyRVModel::Instance().CurRvShopElementIdx(); }},
      {"flash sale", [this] { Play(std::string(ADConstDefine::RV_FLASH_REFRESH), true); },
       [] { return Home().flashSale.refreshCount_Rv(); }},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(each.name);
    const int before = each.timesPaid();
    AwaitVideo();
    each.askForVideo();
    Pass(PretendAds::kVideoSeconds + 0.3);
    // The ad must still be open: the kill then takes the feature's callback with it, and the
    // payment has to come from what was saved.
    ASSERT_TRUE(ShowsAd());
    for (int kill = 0; kill < 2; ++kill) {
      Kill();
      Pass(2);
      EXPECT_EQ(each.timesPaid(), before + 1);
    }
  }
}

TEST_F(Ads, ARewardThatComesAfterItsVideoWasGivenUpIsPaidOnce) {
  const LogRecorder log;
  const int before = Diamonds(), bonus = BonusOf(kGem);
  // The reward comes one second after the wait for the ad is given up. Reporting it twice would
  // also expose a double payment.
  Network().reports = {.delay = MaxPlugin::kSecondsToAppear + 1, .times = 2};
  Play(kGem);
  Pass(Network().reports.delay + kWholeVideo + 2);
  // The caller hears false when the wait ends, and the bonus is paid later without another answer.
  EXPECT_EQ(answers, Answers{false});
  EXPECT_EQ(Diamonds(), before + bonus);
}

TEST_F(Ads, ALateRewardWaitsUntilThePlayerIsFree) {
  const LogRecorder log;
  const int before = Diamonds(), bonus = BonusOf(kGem);
  const Callback<bool()> isStoryShowing = StoryHooks::Instance().isStoryShowing;
  Network().reports = {.delay = MaxPlugin::kSecondsToAppear + 1};
  Play(kGem);
  StoryHooks::Instance().isStoryShowing = [] { return true; };
  Pass(Network().reports.delay + kWholeVideo + 2);
  EXPECT_EQ(Diamonds(), before);
  StoryHooks::Instance().isStoryShowing = isStoryShowing;
  // PayLateVideo looks once a second, so two seconds are enough.
  Pass(2);
  EXPECT_EQ(Diamonds(), before + bonus);
}

TEST_F(Ads, AVideoThatEndsDuringTheChoiceOfSavesPaysIntoTheChosenOne) {
  const LogRecorder log;
  auto& saves = StorageManager::Instance();
  const int before = Diamonds(), bonus = BonusOf(kGem);
  Play(kGem);
  // The server's save is a copy of the local one, so taking it leaves the diamonds comparable with
  // `before`.
  saves.OnServerProfileConfict({.json = saves.ToJson(), .version = 1'000'000});
  Pass(kWholeVideo);
  // While the choice is open the caller is told false, though the video ran to its end. The bonus
  // waits for the save that is chosen.
  EXPECT_EQ(answers, Answers{false});
  saves.ResolveProfileConfictWithServer();
  Restart();
  Pass(2);
  EXPECT_EQ(Diamonds(), before + bonus);
}

TEST_F(Ads, AReturnToTheLoginAnswersAndPaysAWatchedVideo) {
  const int before = Diamonds();
  const int bonus = BonusOf(kGem);
  Play(kGem);
  // The video is over but its ad has not closed, so the return to the login has to bring the
  // answer.
  Pass(PretendAds::kVideoSeconds + 0.3);
  SceneFsm::Instance().BackToLogin();
  Pass(1);
  EXPECT_EQ(answers, Answers{true});
  EXPECT_EQ(Diamonds(), before + bonus);
  EXPECT_FALSE(IsMusicOff());

  // This time the bonus's popup waits behind another.
  GoIn();
  // The coins' popup comes first and holds back the bonus's popup, and with it the answer. The
  // second answer therefore arrives only with the return to the login.
  CommonRewardManager::Instance().PopCommonReward({{ResourceId::Coin, 1}}, ItemChangeReason::Debug);
  Watch(kEnergy);
  EXPECT_EQ(answers.size(), 1u);
  SceneFsm::Instance().BackToLogin();
  Pass(1);
  EXPECT_EQ(answers, (Answers{true, true}));
}

TEST_F(Ads, EachRewardOfADayMayNeedMoreVideosUpToTheDaysLimit) {
  auto& row = Row(kEnergy);
  // The first video completes a reward and leaves "0/2", the second leaves "1/2" without one, and
  // the third completes the next and leaves "0/3". The limit of 3 counts these videos, not the two
  // rewards.
  row.Price_idex = {1, 2, 3};
  row.ShowInterval = 60;
  row.LimitPerDay = 3;
  const int bonus = BonusOf(kEnergy);
  const int before = Energy();  // more than grows back
  for (const auto& [text, rewards] : {std::pair{"0/2", 1}, {"1/2", 1}, {"0/3", 2}}) {
    AwaitVideo();
    EXPECT_TRUE(Rules().CanPlayRV(kEnergy));
    Watch(kEnergy);
    if (Shows(UINameConst::UIPopupReward)) TakeReward();
    EXPECT_EQ(Rules().GetRvText(kEnergy), text);
    EXPECT_EQ(Energy(), before + rewards * bonus);
    EXPECT_FALSE(Rules().CanPlayRVFilterFill(kEnergy));
    // IsWithin compares with <, so exactly 60 seconds later the cooldown is over.
    Skip(60);
  }
  EXPECT_EQ(answers, (Answers{true, true, true}));
  // The cooldown has passed by now, so this refusal comes from the day's limit: 3 >= 3.
  EXPECT_FALSE(Rules().CanPlayRVFilterFill(kEnergy));
  SetClock({.year = 2026, .month = 5, .day = 5, .hour = 0, .minute = 1});
  EXPECT_TRUE(Rules().CanPlayRVFilterFill(kEnergy));
  EXPECT_EQ(Rules().GetRvText(kEnergy), "");

  row.LimitPerDay = 1;
  Watch(kEnergy);
  Skip(60);
  EXPECT_FALSE(Rules().CanPlayRVFilterFill(kEnergy));
  // The last video now lies in the future, on another date. Its count is therefore cleared, and it
  // is much further away than the 60 seconds of the cooldown.
  SetClock({.year = 2026, .month = 5, .day = 4});
  EXPECT_TRUE(Rules().CanPlayRVFilterFill(kEnergy)) << "the clock was ahead";
}

TEST_F(Ads, ARefusalIsReportedWithItsFirstReasonOnceThePlacementIsQuiet) {
  auto refusals = [this] {
    // Three asks a second apart merge into one report, because the placement is not quiet until
    // after the last.
    for (int ask = 0; ask < 3; ++ask) {
      EXPECT_FALSE(Rules().CanPlayRV(kGem));
      Pass(1);
    }
    Pass(5.2);
    return Reported(kGem);
  };
  Network().fills = false;
  // Uses up the loaded video while no new one arrives, which leaves AdNofill as the reason.
  Play(kBalloon, true);
  Pass(kWholeVideo);
  EXPECT_EQ(refusals(), Lines{"3/7"});
  EXPECT_GT(Network().Calls("Load test-rewarded").size(), 5u) << "a failed load is tried again";
  // From here each step breaks a rule that is checked earlier and leaves the others broken, so the
  // reported reason falls from 7 to 6, 4, 3 and 1.
  Rules().ADPlayRecord(kGem);
  EXPECT_EQ(refusals(), Lines{"3/6"});
  Row(kGem).LimitPerDay = 0;
  EXPECT_EQ(refusals(), Lines{"3/4"});
  Home().level = 1;
  EXPECT_EQ(refusals(), Lines{"3/3"});
  Row(kGem).IfOpen = 0;
  // A closed placement is reported at every ask, without the wait for quiet.
  EXPECT_EQ(refusals(), (Lines{"3/1", "3/1", "3/1"}));
}

TEST_F(Ads, EachMilestoneOfAUtcDaysVideosIsReportedOnce) {
  for (const std::size_t day : {1, 2}) {
    for (int video = 0; video < 21; ++video) AdLogicManager::Instance().AddRewardWatchCount();
    EXPECT_EQ(Services().signIn->Calls("LogAppEvent RV_DIDREWARD_STAGE_").size(), 2 * day) << "the 15th and the 20th";
    EXPECT_EQ(Common().adRewardWatchedCount, 21);
    // Moves on to the next day, whose count begins anew: it reaches 21 again and not 42.
    Skip(24 * 3600);
  }
  for (int video = 0; video < 9; ++video) AdLogicManager::Instance().AddRewardWatchCount();
  Watch(kGem);
  EXPECT_EQ(Services().signIn->Calls("LogAppEvent RV_DIDREWARD_STAGE_10").size(), 1u);
}

TEST_F(Ads, AButtonIsCountedEachTimeThatItComesIntoView) {
  BuyResourceManager::Instance().TryShowBuyResource(ResourceId::Energy, 0, "test");
  auto seen = [this] {
    Pass(2);
    return AdLogicManager::Instance().ValidShouleTotalCnt;
  };
  // Two seconds hold some twenty checks, but they make one count, since the button stayed in view.
  EXPECT_EQ(seen(), 1);
  auto* card = Find("Root/ContentGroup/FG1");
  card->SetActive(false);
  EXPECT_EQ(seen(), 1);
  card->SetActive(true);
  EXPECT_EQ(seen(), 2);
  auto* panel = Find("Root/ContentGroup");
  const auto place = panel->AnchoredPosition();
  // The button stays active but lies outside the screen, which IsOnScreen refuses for a video.
  panel->SetAnchoredPosition({5000, 0});
  EXPECT_EQ(seen(), 2);
  panel->SetAnchoredPosition(place);
  EXPECT_EQ(seen(), 3);
}

// --- Interstitials ---

// A player who has never paid, some days and some minutes into the game.
class Interstitials : public Ads {
 protected:
  Interstitials() {
    UserGroupManager::Instance().SetSubUserGroup(CommercialUserType::NotPaidWithin96hours);
    Home().level = Settings().InterstitialUnlock;
    // Passes the quiet time after the day's login, which would otherwise refuse every interstitial
    // with AdDailyStartCooldown.
    Skip(Settings().AdOpenTime);
    Pass(3);
  }

  bool Comes(const Callback<void()>& occasion) {
    occasion();
    // Four seconds outlast the three that PlayWhenSettled may wait. An ad that comes is waited
    // out, so the next occasion finds none playing.
    const bool comes = PassUntil([this] { return ShowsAd(); }, 4);
    if (comes) Pass(kWholeInterstitial + 3);
    return comes;
  }
  bool ComesAfterAnOrder() {
    return Comes([] { AdHooks::Instance().playInterstitial(kOrder); });
  }
  bool ComesAtAReturn() {
    return Comes([] {
      Engine::Pause(true);
      Engine::Pause(false);
    });
  }
};

TEST_F(Interstitials, NoneBreaksIntoWhatThePlayerIsDoing) {
  StoreHooks::Instance().isPaying = [] { return true; };
  EXPECT_FALSE(ComesAfterAnOrder());
  EXPECT_EQ(Reported(kOrder), Lines{"6/8"});
  StoreHooks::Instance().isPaying = nullptr;

  const Callback<bool()> isStoryShowing = StoryHooks::Instance().isStoryShowing;
  StoryHooks::Instance().isStoryShowing = [] { return true; };
  EXPECT_FALSE(ComesAfterAnOrder());
  StoryHooks::Instance().isStoryShowing = isStoryShowing;

  EXPECT_FALSE(Comes([] {
    AdHooks::Instance().playInterstitial(kOrder);
    // Set only after the offer was made, so it is noticed only because the rules are asked after
    // the wait.
    Tutorial().InGuideChain = true;  // the order has led to a step
  }));
  Tutorial().InGuideChain = false;

  Play(kBalloon, true);
  AdHooks::Instance().playInterstitial(kOrder);
  Pass(kWholeVideo);
  EXPECT_EQ(Network().Calls("Show test-interstitial"), Lines{});

  EXPECT_TRUE(Comes([this] {
    // The block ends with this scope, and the ad that it held back comes afterwards.
    const InputBlock repair;
    AdHooks::Instance().playInterstitial(kOrder);
    Pass(1);
    EXPECT_FALSE(ShowsAd());
  }));
  // Only the ad that was shown has left lines, so the story, the tutorial and the playing video
  // refused in silence.
  EXPECT_EQ(Reported(kOrder), (Lines{"5/0 100_201", "11/0 100_201"}));
}

TEST_F(Interstitials, EachLimitHoldsThemBack) {
  auto& row = const_cast<Ad::InterstitialAd&>(
      *AdConfigHandle::Instance().GetInterstitialAd(UserGroupManager::Instance().SubUserGroup(), kOrder));
  const Ad::InterstitialAd usual = row;
  const Ad::Common settings = Settings();
  const struct {
    const char* reported;
    Callback<void()> limit;
  } cases[] = {
      {"6/1", [&] { row.IfOpen = 0; }},
      {"6/3", [] { Home().level = Settings().InterstitialUnlock - 1; }},
      {"6/4 100_NotPaidWithin96hours", [&] { row.LimitPerDay = 0; }},
      {"6/11", [] { Settings().AdOpenTime = 24 * 3600; }},
  };
  // The case with the group's name is refused by CanPlayInterstitial itself, the others by
  // registered checks. Each breaks one rule, and the rows are restored from the copies before the
  // next.
  for (auto& each : cases) {
    each.limit();
    EXPECT_FALSE(ComesAfterAnOrder()) << each.reported;
    EXPECT_EQ(Reported(kOrder), Lines{each.reported});
    row = usual;
    Settings() = settings;
    Home().level = Settings().InterstitialUnlock;
  }
  // A return brings nothing while the player is on the board.
  GoHome();
  EXPECT_TRUE(ComesAfterAnOrder());
  // This is another placement, so it is the shared AdsMinInterval that holds it back.
  EXPECT_FALSE(ComesAtAReturn()) << "too soon after the other";
  Skip(Settings().AdsMinInterval);
  EXPECT_TRUE(ComesAtAReturn());
}

TEST_F(Interstitials, OneThatFailsToShowIsNotCounted) {
  const LogRecorder log;
  // The ad is asked for but never displayed, so neither the counts nor the intervals may move.
  Network().displays = false;
  EXPECT_FALSE(ComesAfterAnOrder());
  EXPECT_FALSE(IsMusicOff());
  Network().displays = true;
  EXPECT_TRUE(ComesAfterAnOrder());
  EXPECT_EQ(Record().playedInterstitalToday, 1);
  EXPECT_FALSE(ComesAfterAnOrder()) << "its interval has begun";
}

TEST_F(Interstitials, TheDaysTotalIsFreeAgainAtThreeInTheMorning) {
  Settings().IntTotalPerDay = 1;
  EXPECT_TRUE(ComesAfterAnOrder());
  // For a day stamped on 4 May, EndOfInterstitialDay is 5 May 03:00. At 02:58 the total still
  // holds, and at three sharp `now >= end` frees it.
  SetClock({.year = 2026, .month = 5, .day = 5, .hour = 2, .minute = 58});
  EXPECT_FALSE(Rules().CanPlayInterstitial(kOrder));
  SetClock({.year = 2026, .month = 5, .day = 5, .hour = 3});
  EXPECT_TRUE(Rules().CanPlayInterstitial(kOrder));
}

TEST_F(Interstitials, AReturnFromTheBackgroundBringsOneAtHomeButNotAfterAVideo) {
  EXPECT_FALSE(ComesAtAReturn()) << "on the board";
  GoHome();
  EXPECT_TRUE(ComesAtAReturn());
  Skip(3600);
  // Makes sure that one is due, so the refusal below comes from the video.
  ASSERT_TRUE(Rules().CanPlayInterstitial(kReturn));
  Play(kBalloon, true);
  Pass(kWholeVideo);
  EXPECT_FALSE(ComesAtAReturn());
}

TEST_F(Interstitials, APlayerWhoIsFreeOfThemKeepsTheVideos) {
  Rules().DebugSetNoAddTime(3601);
  EXPECT_EQ(Rules().GetNoAdsLeftTimeString(), "01h00m");
  EXPECT_FALSE(ComesAfterAnOrder());
  // Puts the end into the past, so the next refusal comes from the purchase alone.
  Rules().DebugSetNoAddTime(-1);
  Home().shopData.gotNoAds = true;
  EXPECT_FALSE(ComesAfterAnOrder());
  EXPECT_EQ(Reported(kOrder), (Lines{"6/11 RV_NO_INT", "6/2 RV_NO_INT"}));
  Restart();
  Pass(10);
  EXPECT_TRUE(Rules().CanPlayRV(kEnergy));
  // After the restart not even a load was asked for, while the videos go on as usual.
  EXPECT_EQ(Network().Calls("Load test-interstitial"), Lines{});
}

// --- The review ---

TEST_F(Ads, AReviewNeedsItsOwnPreparation) {
  auto& review = GooglePlayReviewManager::Instance();
  // The last round shows that one preparation serves only one review.
  for (const bool isPrepared : {false, true, false}) {
    if (isPrepared) review.Prepare();
    Pass(0.1);
    review.OpenReview();
    Pass(0.6);
    EXPECT_EQ(Notice(), isPrepared ? "&key.UI_test_review" : "");
    if (isPrepared) ConfirmNotice();
  }
}

}  // namespace
