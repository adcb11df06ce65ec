// The life of a level, and the levels that ship.
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/media/Audio.h"
#include "engine/media/Video.h"
#include "engine/scene/Mouse.h"
#include "engine/testing/LogRecorder.h"
#include "framework/events/EventBus.h"
#include "minigame/handgames/HandGameFixture.h"
#include "ui/UINameConst.h"

namespace {

constexpr int kCurtain = 1302, kOpeningNight = 1305, kStorm = 1402, kEncore = 1403;
constexpr auto kOk = "Root/ButtonGroup/ButtonNew";

TEST_F(HandGameTest, EveryLevelIsWonByHandOnEveryScreenAndTakesItsPicturesAlong) {
  const auto village = Camera::Main();
  // One tall and one wide screen, so that strokes are tried both below and above the limit of
  // Fingers::ReachableWidth.
  for (const Vec2 screen : {Vec2{1080, 2400}, Vec2{1920, 1080}}) {
    SetScreen(screen);
    for (auto& level : MiniGameConfigManager::Instance().AsmrLevelCfgList) {
      SCOPED_TRACE(level.ResName + " on " + screen.Print());
      const LogRecorder log;
      Play(level.Id);
      Pass(kLoaded);
      // The village's camera has to rest by now, which leaves the level's own as the single active
      // one.
      EXPECT_EQ(Camera::Active().size(), 1);
      // Weak pointers don't keep the textures alive, so each expires once the level has let go of
      // its pictures. The hand is left out, as it comes from the atlas of the home screen.
      std::vector<std::weak_ptr<const Texture>> pictures;
      for (auto* thing : Find("HandGame")->AllBelow<SpriteRenderer>())
        if (thing->sprite != LoadAsset<Sprite>("HomeAtlas/Hand")) pictures.push_back(thing->sprite->texture);
      PlayToTheEnd();

      EXPECT_EQ(won, true);
      EXPECT_EQ(log.errors, 0) << log.lines;
      // The save is keyed by the row's LevelId, while Play takes its Id.
      EXPECT_TRUE(Entry(level.LevelId)["isFinished"].Get<bool>());
      EXPECT_EQ(Entry(level.LevelId)["maxComplete"].Get<int>(), 100);
      EXPECT_EQ(Camera::Main(), village);
      EXPECT_TRUE(std::ranges::all_of(pictures, [](auto& picture) { return picture.expired(); }));
    }
  }
}

// What a row names and its level lacks is passed over without a word.
TEST_F(HandGameTest, ShippedLevelsNameWhatExists) {
  auto& tables = MiniGameConfigManager::Instance();
  for (auto& level : tables.AsmrLevelCfgList) {
    const auto made = LoadAsset<NodeTemplate>(ASMRSys::TemplatePath(level));
    auto expectThings = [&](std::span<const std::string> paths) {
      for (auto& path : paths) EXPECT_TRUE(made->prototype->Find(path)) << level.ResName << ": " << path;
    };
    expectThings(level.HidePaths_Finish);
    for (const int group : level.GroupIds)
      for (const int id : tables.AsmrGroupCfgList.Get(group).StepIds) {
        auto& step = tables.AsmrStepNewCfgList.Get(id);
        for (auto* paths : {&step.HidePaths_Enter, &step.ShowPaths_Enter, &step.HidePaths_Exit}) expectThings(*paths);
        // The first entry isn't a path, so the check starts at the second. An empty list must be
        // passed over, since subspan(1) would reach beyond its end.
        if (!step.HidePaths_Player_with_Delay.empty())
          expectThings(std::span(step.HidePaths_Player_with_Delay).subspan(1));
        EXPECT_EQ(step.SpinePath.size(), step.SpineAnimName.size()) << id;
        EXPECT_TRUE(!step.Sound.empty() || made->prototype->Find("audio")) << id << " is silent";
      }
    // ASMRSys gives rows without NewLevel to TimeLineLevel; the actions are checked for those
    // alone.
    if (level.NewLevel) continue;
    for (auto& action : tables.AsmrActionCfgList) {
      // An action's id is its level's id with two more digits: 130207 / 100 gives 1302.
      const bool isOfThisLevel = action.Id / 100 == level.Id;
      if (!isOfThisLevel || action.Type == MiniGame::AsmrActionType::PlaySound) continue;
      for (auto& name : action.Parameters1) expectThings(std::array{"Root/" + name});
    }
  }
  for (auto& timeLine : tables.AsmrCustomerTimeLineCfgList)
    for (const int id : timeLine.ExcuteActionId) EXPECT_TRUE(tables.AsmrActionCfgList.Find(id)) << timeLine.Id;
}

TEST_F(HandGameTest, ALevelListsItsOwnBundles) {
  auto bundlesOf = [](int levelId) {
    std::set<std::string> bundles;
    for (auto& group : HandGames::GetDownloadAssetGroups(levelId)) bundles.insert(group.resPath);
    return bundles;
  };
  for (auto* bundle : {"prefabs/minigame/asmr/levels/storm/prefabs.ab", "audios/minigame/asmr/levels/storm/audio.ab",
                       "spriteatlas/minigame/curtaingame.ab"})
    EXPECT_TRUE(bundlesOf(kStorm).contains(bundle)) << bundle;
  // Both atlases are in the mini games' group, so this shows that a level lists what its own
  // templates name and not the whole group.
  EXPECT_FALSE(bundlesOf(kStorm).contains("spriteatlas/minigame/dressgame.ab"));
  EXPECT_TRUE(bundlesOf(kEncore).contains("cg/minigame/encore.ab"));
  EXPECT_TRUE(bundlesOf(-1).empty());
}

TEST_F(HandGameTest, AQuitLevelIsGoneUnfinishedAndCanBePlayedAgain) {
  // Both events write into one string, so a single comparison checks their number and their order.
  std::string told;
  EventBus::Register<EventEnterMiniGameLevel>([&](const EventEnterMiniGameLevel&) { told += "enter "; });
  EventBus::Register<EventExitMiniGameLevel>([&](const EventExitMiniGameLevel&) { told += "exit "; });
  const auto village = Camera::Main();
  Play(kCurtain);
  Pass(kIntroOver);
  // This only raises the question; the level is left after the press on its OK button.
  Press("Root/CloseButton");
  Pass(0.5);
  Press(kOk);
  Pass(0.5);
  EXPECT_EQ(Outcome(), false);
  EXPECT_EQ(told, "enter exit ");
  EXPECT_FALSE(Engine::Find("HandGame") || Shows(UINameConst::UIASMRLevel));
  EXPECT_EQ(Camera::Main(), village);
  // A visit counts from the loading of the level, so one that was quit has been entered all the
  // same.
  EXPECT_EQ(Entry(kCurtain)["enterCount"].Get<int>(), 1);
  EXPECT_FALSE(Entry(kCurtain)["isFinished"].Get<bool>());

  Play(kCurtain);
  PlayToTheEnd();
  EXPECT_EQ(won, true);
  EXPECT_EQ(Entry(kCurtain)["enterCount"].Get<int>(), 2);
}

TEST_F(HandGameTest, TheBackKeyAsksToQuitTheLevelAloneAndOnlyWhereItMayBeQuit) {
  for (const bool mayQuit : {false, true}) {
    Play(kOpeningNight, {.mayQuit = mayQuit});
    Pass(kCurtainGone);
    EXPECT_EQ(Find("Root/CloseButton")->Active(), mayQuit);
    Input::FeedKey("Back");
    Pass(0.5);
    ASSERT_EQ(Shows(UINameConst::UINotice), mayQuit);
    // Where quitting isn't allowed no question is open to end the level, so the task is stopped by
    // hand. The second round leaves its question open for the press after the loop.
    if (!mayQuit) playing.Stop();
  }
  Press(kOk);
  Pass(0.5);
  EXPECT_EQ(Outcome(), false);
  // The key must end at the level's own question and not make the whole game quit.
  EXPECT_FALSE(Engine::Quitting());
}

TEST_F(HandGameTest, ALevelWonBehindTheQuestionStaysWon) {
  Play(kEncore);
  Pass(kCurtainGone);
  while (Cells() != "done done 0/1 ") HandGamePlayer::Act();
  // Two cells are done and the third stands at 0 of 1, so this deed wins the level.
  HandGamePlayer::Act();
  // The question now stands over a level that is already won. Nobody answers it, and the level
  // must still come to its end.
  Press("Root/CloseButton");
  ASSERT_TRUE(PassUntil([this] { return won.has_value(); }));
  Play(kCurtain);
  Pass(kIntroOver);
  // No question was asked in this second level, so an OK left over from the first must not quit
  // it.
  Press(kOk);
  Pass(0.5);
  EXPECT_TRUE(HandGames::IsPlaying());
  EXPECT_TRUE(Entry(kEncore)["isFinished"].Get<bool>());
}

TEST_F(HandGameTest, TwoTapsSkipALevelOfAnyKind) {
  for (const int level : {kOpeningNight, kEncore, kCurtain}) {
    Play(level);
    Pass(kIntroOver);
    Press("Root/Skip1Button");
    Pass(0.2);
    // The first tap alone must not count as a skip; the save changes with the second button.
    EXPECT_FALSE(Entry(level)["isFinished"].Get<bool>());
    // The place is looked up once, as one of the levels is tapped there a second time.
    const auto skip = At("Root/Skip2Button");
    Pointer::Press(skip);
    EXPECT_TRUE(Entry(level)["isFinished"].Get<bool>());
    if (level == kCurtain) {
      EXPECT_TRUE(Thing("Milly")->ActiveInScene() && !Thing("Dust")->Active()) << "the work shows as done";
      // This level gets one more tap while it shows its finished work, and must then end as won
      // like the others.
      Pointer::Press(skip);
    }
    EXPECT_TRUE(PassUntil([this] { return won == true; }, 4)) << level;
  }
}

TEST_F(HandGameTest, AStoppedTaskLeavesNothingOfItsLevel) {
  const auto village = Camera::Main();
  // The curtain takes 0.5 seconds to shut, so the three stops fall before the loading, soon after
  // it and in the middle of play.
  for (const double seconds : {0.2, 1.0, kIntroOver}) {
    Play(kStorm);
    Pass(seconds);
    playing.Stop();
    EXPECT_FALSE(HandGames::IsPlaying() || InputBlock::Any() || Engine::Find("HandGame"));
    EXPECT_FALSE(Shows(UINameConst::UIASMRFinish) || Shows(UINameConst::UIASMRLevel));
    EXPECT_EQ(Camera::Main(), village);
  }
  // After the last stop a new touch must come through again, and be the only one.
  Mouse::Feed(Touch::Began, {400, 700});
  Pass(0.05);
  EXPECT_EQ(Input::Touches().size(), 1);
}

TEST_F(HandGameTest, ALevelWithoutARowIsWonAndOneWithoutATemplateIsQuit) {
  const LogRecorder log;
  const auto village = Camera::Main();
  WriteLevel(R"({"asmrlevelcfg": [{"Id": 1, "ResName": "Test", "NewLevel": true}, {"Id": 2, "ResName": "Test"}]})", "");
  // Levels 1 and 2 have a row, one for each kind of level, but the empty scene provides no
  // template. Level 3 has no row at all.
  for (const auto& [level, outcome] : {std::pair{1, false}, {2, false}, {3, true}}) {
    Play(level);
    // Just past the 0.5 seconds of the curtain, so the failed loading must have ended the task
    // without further delay.
    Pass(kLoaded);
    EXPECT_EQ(won, outcome) << level;
    EXPECT_FALSE(InputBlock::Any() || Shows(UINameConst::UIASMRFinish));
    EXPECT_EQ(Camera::Main(), village);
  }
}

TEST_F(HandGameTest, TheVideoWaitsForEachTapAndEndsWithoutTheCurtain) {
  Play(kEncore);
  Pass(kCurtainGone + 1);
  const auto video = Thing("video")->Get<VideoPlayer>();
  const auto sound = Thing("audio")->Get<AudioSource>();
  EXPECT_EQ(video->Time(), 0);
  // Each tap lets the film run to its next stop, at 3 and then at 6 seconds.
  for (const auto& [target, stop] : {std::pair{"Lamp", 3}, {"Curtain", 6}}) {
    Pointer::Press(Thing(target));
    Pass(1);
    EXPECT_NEAR(sound->Position(), video->Time(), 0.05);
    // With the second before, this makes 5 seconds for a stretch of 3, so the film must have
    // stopped and waited, and its sound with it.
    Pass(4);
    EXPECT_NEAR(video->Time(), stop, 0.05);
    EXPECT_FALSE(sound->Playing());
  }
  Pointer::Press(Thing("Milly"));
  Pass(2.7);
  // won is an optional, so this asks that there is no outcome yet and not that the level was lost.
  EXPECT_FALSE(won);
  Pass(0.3);
  EXPECT_EQ(Outcome(), true);
}

TEST_F(HandGameTest, TheMouseAloneHoldsAndSpreads) {
  Play(kStorm);
  Pass(kIntroOver);
  const Vec2 middle = Screen::Size() / 2;
  Mouse::Feed(Touch::Began, middle);
  // Holding the mouse still for this long does the first half of the level, and the stroke below
  // does the other.
  Pass(2.5);
  Mouse::Feed(Touch::Ended, middle);
  Pass(2);
  EXPECT_EQ(Percent(), "50%");
  Mouse::Feed(Touch::Began, middle);
  Pass(0.1);
  Mouse::Feed(Touch::Moved, middle + Vec2{300, 0});
  // No frame passes between the move and the lifting, and the stroke of 300 pixels must count all
  // the same.
  Mouse::Feed(Touch::Ended, middle + Vec2{300, 0});
  Pass(2);
  EXPECT_EQ(Percent(), "100%");
}

}  // namespace
