#include "app/SceneFsm.h"
#include "app/SettingManager.h"
#include "app/UserData.h"
#include "config/tables/StoryTables.h"
#include "economy/energy/EnergyPackageModel.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/level/ExperenceModel.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/core/Random.h"
#include "engine/scene/Input.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"
#include "framework/helpers/XUtility.h"
#include "home/Aux_ItemBase.h"
#include "home/HeadIconNode.h"
#include "home/HomeHooks.h"
#include "home/UIHomeMainController.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"
#include "testing/TestServer.h"
#include "ui/AnimControlManager.h"
#include "ui/Entries.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/guide/Guide.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

constexpr auto kPlay = "Root/BottomGroup/Middle/Play";
const std::string kTop = "Root/Views/MainGroup/TopGroup/", kSheet = "Root/BGGroup/BG/";

class HomeTest : public GameTest {
 protected:
  HomeTest() { GoHome(); }
  static StatusType Scene() { return SceneFsm::Instance().GetCurrSceneType(); }
  static StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
  void Tap(const std::string& path) {
    Press(path);
    Pass(1.1);
  }
};

// --- Home and board ---

TEST_F(HomeTest, ATapLeadsToTheBoardAndBackAndTheGroupsFollow) {
  EXPECT_TRUE(UIHomeMainController::IsMainUIShow());
  Tap(kPlay);
  EXPECT_EQ(Scene(), StatusType::Game);
  EXPECT_FALSE(AnimControlManager::Instance().IsShow(AnimKey::Main_Bottom));
  EXPECT_TRUE(AnimControlManager::Instance().IsShow(AnimKey::Main_ResBar));
  EXPECT_FALSE(InputBlock::Any());
  GoHome();
  EXPECT_TRUE(UIHomeMainController::IsMainUIShow());
  Tap(kTop + "ButtonSet");
  EXPECT_TRUE(Shows(UINameConst::UIPopupSet));
}

TEST_F(HomeTest, WhileTheTutorialForbidsItPlayIsSilentAndLeadsNowhere) {
  static Global::Guide step;
  step.Id = 9999;
  step.TargetType = static_cast<int>(GuideTargetType::PlayButton);
  step.MaskEnterGame = true;
  Tutorial().isOn = true;
  Tutorial().Trigger(&step);
  Pass(1.5);
  Press(kPlay);
  EXPECT_EQ(Sounds().find("sfx_button"), std::string::npos);
  EXPECT_FALSE(InputBlock::Any());
  Pass(1);
  EXPECT_TRUE(SceneFsm::Instance().IsInSceneHome());
}

TEST_F(HomeTest, ASecondFingerTakesNoWindowOfHomeAlongToTheBoard) {
  for (const auto& other : {kTop + "ButtonSet", std::string("Root/BottomGroup/Middle/Decoration")})
    for (const int first : {0, 1}) {
      const Pointer::Place places[] = {At(kPlay), At(other)};
      for (const int finger : {0, 1}) Pointer::Down(places[finger], finger);
      for (const int finger : {first, 1 - first}) Input::Feed(finger, Touch::Ended, places[finger].position);
      Pass(1.1);
      EXPECT_NE(Scene() == StatusType::Game, Shows(UINameConst::UIPopupSet) || Shows(UINameConst::UIPopupTask))
          << other << " " << first;
      for (auto window : {UINameConst::UIPopupSet, UINameConst::UIPopupTask})
        UIManager::Instance().CloseWindow(window, true);
      GoHome();
    }
}

TEST_F(HomeTest, AFeatureThatFailsOnTheWayCostsItsOwnStepOnly) {
  auto fail = [] { throw std::runtime_error("broken"); };
  auto& hooks = SceneHooks::Instance();
  hooks.orders.AutoTryCreateOrder = fail;
  hooks.board.RefreshGridsStatus = fail;
  hooks.world.HideControls = fail;
  hooks.onTransition += fail;
  EventDispatcher::Instance().AddEventListener(EventEnum::HIDE_NODE_BUY, fail);
  Tap(kPlay);
  EXPECT_EQ(Scene(), StatusType::Game);
  GoHome();
  EXPECT_TRUE(SceneFsm::Instance().IsInSceneHome());
}

TEST_F(HomeTest, AWayEndsAlsoWhenTheBoardIsDestroyedUnderIt) {
  SceneFsm::Instance().TransitionGame();
  Pass(0.1);
  UIManager::Instance().CloseWindow(UINameConst::MergeMain, true);
  Pass(2);
  EXPECT_NE(Scene(), StatusType::Transition);
  EXPECT_FALSE(InputBlock::Any());
}

TEST_F(HomeTest, NoWayLeadsOnFromTheFrameOfAReturnToLogin) {
  SceneFsm::Instance().BackToLogin();
  SceneFsm::Instance().TransitionGame();
  Pass(2);
  EXPECT_TRUE(SceneFsm::Instance().IsAtLogin());
  EXPECT_FALSE(Shows(UINameConst::MergeMain));
}

TEST_F(GameTest, OfTwoWaysAskedForInOneFrameTheLaterIsGone) {
  SceneFsm::Instance().BackHome({});
  SceneFsm::Instance().TransitionGame();
  Pass(2);
  EXPECT_EQ(SceneFsm::Instance().GetCurrSceneType(), StatusType::Game);
  EXPECT_TRUE(Shows(UINameConst::MergeMain));
  EXPECT_FALSE(InputBlock::Any());
}

TEST_F(HomeTest, WhoWaitsForAGroupGoesOnOnceAlsoWhenItsMoveIsReversed) {
  auto& groups = AnimControlManager::Instance();
  auto* bar = Find("Root/BottomGroup");
  const float shown = bar->AnchoredPosition().y;
  std::string told;
  auto tell = [&](const char* word) { return [&told, word] { told += word; }; };
  groups.AnimShow(AnimKey::Main_Bottom, false, false, tell("out "));
  Pass(0.15);
  EXPECT_LT(bar->AnchoredPosition().y, shown);
  EXPECT_EQ(told, "");
  groups.AnimShow(AnimKey::Main_Bottom, true, false, tell("in "));
  groups.AnimShow(AnimKey::Main_Bottom, true, false, tell("again "));
  EXPECT_EQ(told, "out again ");
  Pass(0.4);
  EXPECT_EQ(told, "out again in ");
  EXPECT_EQ(bar->AnchoredPosition().y, shown);
}

TEST_F(HomeTest, WhoeverTapsEverywhereWhileRewardsComeLosesNothingAndKeepsTheTouches) {
  const LogRecorder log;
  auto anyButton = [] {
    auto buttons = UIRoot::Instance().GetNode()->AllBelow<Button>(false);
    std::erase_if(buttons, [](Button* button) { return !Pointer::Reaches(button->GetNode()); });
    if (buttons.empty()) return Pointer::Place(Vec2());
    return Pointer::Place(buttons[Random::Range(0, static_cast<int>(buttons.size()))]->GetNode());
  };
  constexpr int kToken = ResourceId::RareDecoCoin;  // which no button here spends
  for (int round = 1; round <= 10; ++round) {
    CommonRewardManager::Instance().PopCommonReward({{kToken, 1}, {ResourceId::Exp, 6}}, {},
                                                    [] { CurrencyGroupManager::Instance().CheckLevelUp(); });
    for (int tap = 0; tap < 20; ++tap) {
      for (const int finger : {0, 1}) Pointer::Down(anyButton(), finger);
      for (const int finger : {0, 1}) Pointer::Up(finger);
      Pass(Random::Range(0.f, 0.5f));
    }
    if (round % 4 == 0) {
      SceneFsm::Instance().BackToLogin();
      GoIn();
      GoHome();
    }
  }
  EXPECT_TRUE(PassUntil([] { return !InputBlock::Any(); }));
  EXPECT_EQ(UserData::Instance().GetRes(kToken), 10);
  EXPECT_EQ(log.errors, 0) << log.lines;
}

// --- Entries ---

std::set<std::string> openEntries;

struct TestEntry : Aux_ItemBase {
  void UpdateUI() override { GetNode()->SetActive(openEntries.contains(GetNode()->Name())); }
  void OnButtonClick() override { openEntries.erase(GetNode()->Name()); }
};

TEST_F(HomeTest, EntriesStandInTheirOrderAndOneThatHidItselfReturns) {
  const std::string bar = "Root/Views/MainGroup/RightGroup/Content";
  auto shown = [&] {
    Pass(2.1);
    std::string names;
    for (auto* entry : Find(bar)->Children()) names += entry->Active() ? entry->Name() + " " : "";
    return names;
  };
  // The features' own entries have these keys, so the home screen is made anew without them.
  UIManager::Instance().CloseWindow(UINameConst::UIMainHome, true);
  Entries() = ActivityDynamicEntryManager();
  UIHomeMainController::ShowUI(HomeMove::Whole);
  for (const std::string key : {"Dc_HomeGiftBagLink", "Dc_HomePigBank", "DailyGift"})
    Entries().Add({key, EntryPlace::HomeRight, [] { return "Home/SideButton"; }, &TypeOf<TestEntry>(),
                   [key] { return openEntries.contains(key); }});
  openEntries = {"Dc_HomeGiftBagLink", "DailyGift"};
  EXPECT_EQ(shown(), "DailyGift Dc_HomeGiftBagLink ");
  EXPECT_FALSE(Entries().GetDynamicEntry("Dc_HomePigBank"));
  openEntries.insert("Dc_HomePigBank");
  Press(bar + "/DailyGift");
  EXPECT_EQ(shown(), "Dc_HomePigBank Dc_HomeGiftBagLink ");
  openEntries.insert("DailyGift");
  EXPECT_EQ(shown(), "DailyGift Dc_HomePigBank Dc_HomeGiftBagLink ");

  UIManager::Instance().CloseWindow(UINameConst::UIMainHome, true);
  EXPECT_FALSE(Entries().GetDynamicEntry("DailyGift"));
  UIHomeMainController::ShowUI(HomeMove::Whole);
  EXPECT_EQ(shown(), "DailyGift Dc_HomePigBank Dc_HomeGiftBagLink ");
}

TEST_F(HomeTest, ManyEntriesLeaveTheButtonsBelowFree) {
  for (char key = 'a'; key < 'a' + 12; ++key)
    Entries().Add({{key}, EntryPlace::HomeLeft, [] { return "Home/SideButton"; }, nullptr, [] { return true; }});
  Pass(2.2);
  EXPECT_GT(XUtility::GetWorldRect(Find("Root/Views/MainGroup/LeftGroup/Content/l")).y,
            XUtility::GetWorldRect(Find("Root/BottomGroup/Middle/Decoration")).Max().y);
}

TEST_F(HomeTest, TheEnergyPackageHasItsEntryForAsLongAsItIsOnOffer) {
  const std::string entry = "Root/Views/MainGroup/RightGroup/Content/EnergyGift";
  StoreHooks::Instance().purchase = [] { return true; };
  Home().level = 15;
  ASSERT_TRUE(EnergyPackageModel::Instance().CanShow());
  Pass(2.1);
  Tap("Root/CloseButton");
  Tap(entry);
  EXPECT_TRUE(Shows(UINameConst::UIPopupEnergyBuy));
  Skip(EnergyPackageModel::Instance().GetPackageLeftTime() / 1000);
  Pass(2.1);
  EXPECT_FALSE(Find(entry)->Active());
}

TEST_F(HomeTest, TheChaptersButtonNeedsItsGameModeAndAnOpenChapter) {
  std::optional chapter = HomeHooks::Chapter{.id = 1, .done = 3, .total = 12};
  HomeHooks::Instance().playableChapter = [&] { return chapter; };
  auto* button = Find("Root/BottomGroup/Middle/MiniGame");
  auto shown = [&] {
    Pass(1.1);
    return button->Active() ? button->Find("Slider/Text")->Get<Text>()->text : "";
  };
  EXPECT_EQ(shown(), "");
  StorageManager::Instance().GetStorage<StorageGlobal>().gameMode = 2;
  EXPECT_EQ(shown(), "3/12");
  chapter.reset();
  EXPECT_EQ(shown(), "");
}

TEST_F(HomeTest, TheMailButtonShowsWithUnreadMailOrWhenTheBarIsUnfolded) {
  EXPECT_FALSE(Find(kTop + "ButtonOpen")->Active()) << "without a server nobody can write";
  const TestServer server;
  Restart();
  GoHome();
  int opened = 0;
  HomeHooks::Instance().mail.Open = [&] { ++opened; };
  HomeHooks::Instance().mail.HasNoReadMails = [&] { return opened == 0; };
  Pass(1.1);
  Tap(kTop + "ButtonMail");
  EXPECT_EQ(opened, 1);
  EXPECT_FALSE(Find(kTop + "ButtonMail")->Active());
  Tap(kTop + "ButtonOpen");
  EXPECT_TRUE(Find(kTop + "ButtonMail")->Active());
}

// --- Popups ---

class PopUps : public HomeTest {
 protected:
  PopUps() {
    for (auto* name : {"ShootMouseModel.CanShowUI", "PigBankModel.CanShow", "UIPopupRateUsController.CanShowUI",
                       "UIDailyBonusController.CanShowUI", "IcebreakingPackModel.CanShowUI"})
      AutoPopUIManager::Instance().Add(name, [=, this] { return Show(std::string(name, 4)); }, {kWindow});
  }
  bool Show(const std::string& word) {
    EXPECT_FALSE(Shows(kWindow)) << word << " opens over another popup";
    story += word + " ";
    return UIManager::Instance().OpenWindow(kWindow) != nullptr;
  }
  void Walk(AutoType type, const char* end) {
    Tasks::Start(nullptr, AutoPopUIManager::Instance().AutoPopUILogic(type, [=, this] { story += end; }));
    Pass(0.6);
  }
  std::string CloseAll() {
    while (Shows(kWindow)) Tap(kSheet + "TitleGroup/ButtonClose");
    return std::exchange(story, "");
  }

  static constexpr auto kWindow = UINameConst::UIPopupSet;
  std::string story;
};

TEST_F(PopUps, ComeOneAfterAnotherUpToTheLimitOfTheMoment) {
  Walk(AutoType::BackHome, "end");
  AutoPopUIManager::Instance().PopCustomUI([this] { Show("custom"); }, {kWindow});
  EXPECT_EQ(CloseAll(), "UIPo custom Iceb UIDa end");
  Walk(AutoType::Login, "end");
  EXPECT_EQ(CloseAll(), "Iceb end");
  Walk(AutoType::LevelUp, "end");
  EXPECT_EQ(CloseAll(), "Iceb Shoo end");
}

TEST_F(PopUps, ALaterWalkTakesOverAndWaitsForWhatIsOpen) {
  Walk(AutoType::BackHome, "first");
  Walk(AutoType::Login, "second");
  EXPECT_EQ(CloseAll(), "UIPo Iceb second");
}

TEST_F(PopUps, OfTheHomeScreenDoNotFollowThePlayerToTheBoard) {
  Walk(AutoType::BackHome, "end");
  UIManager::Instance().CloseWindow(kWindow);
  SceneFsm::Instance().TransitionGame();
  Pass(2);
  EXPECT_EQ(CloseAll(), "UIPo end");
}

TEST_F(PopUps, WaitForALevelThatWasEarnedOnTheWayHome) {
  GoToBoard();
  const int needed = ExperenceModel::Instance().GetCurrentLevelTotalExp();
  UserData::Instance().AddRes(ResourceId::Exp, needed, {});
  FlyGameObjectManager::Instance().FlyCurrency(ResourceId::Exp, needed, {},
                                               [] { CurrencyGroupManager::Instance().CheckLevelUp(); });
  SceneFsm::Instance().BackHome({});
  Pass(2.5);
  EXPECT_EQ(story, "");
  Tap("Root/ContentGroup/Button");
  EXPECT_EQ(story, "") << "the level's gifts fly first";
  Pass(1.5);
  EXPECT_EQ(CloseAll(), "UIPo Iceb UIDa ");
}

TEST_F(PopUps, GiveWayToTheTutorialAndWhatWasPushedComesAfterIt) {
  Tutorial().InGuideChain = true;
  AutoPopUIManager::Instance().PopCustomUI([this] { Show("one"); }, {kWindow});
  Walk(AutoType::Login, "end");
  EXPECT_EQ(CloseAll(), "end");
  Tutorial().InGuideChain = false;
  AutoPopUIManager::Instance().PopCustomUI([this] { Show("two"); }, {kWindow});
  Pass(0.6);
  EXPECT_EQ(CloseAll(), "one two ");
}

// --- Settings ---

TEST_F(HomeTest, ANameIsKeptUnlessItIsNone) {
  auto rename = [&](const std::string& name) {
    Tap(kTop + "ButtonSet");
    Find(kSheet + "PlayerGroup/Name")->Get<InputField>()->SetValue("");
    Tap(kSheet + "PlayerGroup/Name/Button");
    Input::FeedText(name);
    Pass(0.1);
    Tap(kSheet + "TitleGroup/ButtonClose");
    return Saved("StorageHome.avatarData.userName").Get<std::string>();
  };
  EXPECT_TRUE(rename("").starts_with("Player "));
  EXPECT_EQ(rename("Odette of Quillbarrow Dene"), "Odette of Quillbarro");
  EXPECT_EQ(rename("none"), "Odette of Quillbarro");
  Restart();
  EXPECT_EQ(HeadIconUtils::GetMyViewState().UserName, "Odette of Quillbarro");
}

TEST_F(HomeTest, OpenSettingsLeaveTheNameOfASaveThatArrivesAlone) {
  Home().avatarData.userName = "Wren";
  const ServerProfile other{StorageManager::Instance().ToJson(), 1000};
  Home().avatarData.userName = "Odette";
  Tap(kTop + "ButtonSet");
  EXPECT_FALSE(Find(kSheet + "BottomGroup/VersionsText")->Get<Text>()->text.ends_with("v0.0.0")) << "also offline";
  StorageManager::Instance().ResolveProfileConfict(other, true);
  ASSERT_TRUE(PassUntil([&] { return Shows(UINameConst::UILogin); }));
  EXPECT_EQ(Home().avatarData.userName(), "Wren");
}

TEST_F(HomeTest, OnlyOkKeepsAnAvatarAndLookingAtANewOneEndsItsRedPoints) {
  constexpr std::string_view kTables = "configs/global/globalconfig", kPicture = R"("head_12")";
  auto tables = LoadAsset<TextAsset>(kTables)->text;
  Write(kTables, tables.insert(tables.find(kPicture) + kPicture.size(), R"(, "IsNeedCollect": true)"));
  Restart();
  GoHome();
  HeadIconUtils::GetAvatar(11);
  EXPECT_TRUE(Find(kTop + "ButtonSet/RedPoint")->Active());
  Ref<HeadIconNode> mine = HeadIconNode::GetMyHeadIconNode({60, 60}),
                    rival = HeadIconNode::GetHeadIconNode({2}, {60, 60});
  const int before = mine->ViewState().HeadIconId;
  Tap(kTop + "ButtonSet");
  for (const std::string button : {"CloseButton", "OKButton"}) {
    EXPECT_EQ(HeadIconUtils::GetMyViewState().HeadIconId, before);
    Tap(kSheet + "PlayerGroup/HeadGroup");
    Tap("Root/ScrollView/Viewport/Content/Item11");
    Tap("Root/" + button);
    EXPECT_FALSE(Find(kSheet + "PlayerGroup/HeadGroup/RedPoint")->Active());
  }
  EXPECT_FALSE(Find(kTop + "ButtonSet/RedPoint")->Active());
  EXPECT_EQ(mine->ViewState().HeadIconId, 11);
  EXPECT_EQ(rival->ViewState().HeadIconId, 2);
  Restart();
  EXPECT_EQ(HeadIconUtils::GetMyViewState().HeadIconId, 11);
}

TEST_F(HomeTest, SwitchesAnswerQuickTaps) {
  Tap(kTop + "ButtonSet");
  for (const bool isOff : {true, false, true}) {
    Press(kSheet + "TopButtonGroup/MusicButton");
    EXPECT_EQ(SettingManager::Instance().MusicClose(), isOff);
    EXPECT_EQ(Find(kSheet + "TopButtonGroup/MusicButton/CloseIcon")->Active(), isOff);
  }
}

// --- The energy frenzy ---

TEST_F(HomeTest, TheFrenzyIntroducesItselfOnTheBoardUntilThePlayerHasAnswered) {
  Home().level = 20;
  auto isIntroduced = [&] {
    GoHome();
    Tap(kPlay);
    return Shows(UINameConst::UIPopupEnergyTorrentStart);
  };
  Home().energyTorrent.isShowStart = false;
  EXPECT_TRUE(isIntroduced());
  UIManager::Instance().CloseWindow(UINameConst::UIPopupEnergyTorrentStart, true);
  EXPECT_TRUE(isIntroduced());
  Tap("Root/ButtonNew");
  EXPECT_FALSE(isIntroduced());
}

TEST_F(GameTest, TheFrenzysSwitchTellsOnlyOfAChange) {
  for (const int taps : {2, 1}) {
    Open(UINameConst::UIPopupEnergyTorrentMain);
    for (int i = 0; i < taps; ++i) Press("Root/Button");
    Press("Root/CloseButton");
    Pass(0.5);
    EXPECT_EQ(EnergyTorrentModel::Instance().GetMultiply(), taps == 1 ? 2 : 1);
    EXPECT_EQ(Shows(UINameConst::UIEnergyTorrentTips), taps == 1);
  }
  Pass(1.5);
  EXPECT_FALSE(Shows(UINameConst::UIEnergyTorrentTips));
}

}  // namespace
