/*
 * Checks dialogues, movies, villagers, films and subtitles in a running game, mostly with small
 * tables written for one test. Begin starts the game with those rows, a trigger starts the story,
 * and Pass moves the clock to just before or after the expected moment. What callers are told is
 * gathered in one string, so a comparison covers both the answers and their order.
 */
#include "app/SceneFsm.h"
#include "decoration/DecoManager.h"
#include "decoration/map/DecoItemGraphic.h"
#include "decoration/world/DecoSceneRoot.h"
#include "decoration/world/PinchMapComponent.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"
#include "merge/MergeManager.h"
#include "story/CGSubtitles.h"
#include "story/CGVideoManager.h"
#include "story/NpcManager.h"
#include "story/StoryFixture.h"
#include "story/StoryMovieSubSystem.h"
#include "story/StorySubSystem.h"
#include "ui/UIRoot.h"

namespace {

// The rows below write this trigger as 9, and the movie trigger after it as 5.
constexpr auto kTrigger = StoryTrigger::LevelUp;
constexpr auto kMovieTrigger = StoryMovieTrigger::StartNode;
const std::string kLines = "Dialog/MiddleGroup/Scroll View/Viewport/Content";
const std::string kContinue = "Dialog/BottomGroup/ContinueButton";

// The extra fields go in before the closing brace, so they must begin with a comma. Role 1 is a
// speaker who exists; 999 is used for one who doesn't.
std::string Line(int id, std::string_view more = "", int role = 1) {
  return Format(R"({{"Id": {0}, "Role_id": {1}, "Position": 1, "En": "story_101101"{2}}})", {id, role, more});
}

struct StoryTest : StoryFixture {
  void Start() override {
    StoryFixture::Start();
    // Keeps the hand out of the tests about stories; a test that needs it switches it on after
    // Begin.
    Tutorial().isOn = false;
  }

  std::string heard;
  StoryCallback Hears(std::string what) {
    // True adds a plus and false a minus, so "guide- end+ " means that no step followed and that
    // the story then ended.
    return [this, what](bool answer) { heard += what + (answer ? "+ " : "- "); };
  }
  std::size_t Lines() const { return Find(kLines)->Children().size(); }
  static std::string Playing(NpcType type) {
    return NpcManager::Instance().GetNpc(type)->GetNode()->GetBelow<Skeleton>()->Current()->name;
  }
};

// --- Dialogues ---

TEST_F(StoryTest, LinesComeWithATapOrByThemselvesAndTheCallerHearsOfTheEnd) {
  Begin();
  ASSERT_TRUE(TriggerStory(StoryTrigger::BuyNodeShowSuccess, "101001", Hears("end"), Hears("guide")));
  Pass(2.9);
  EXPECT_EQ(WindowsAlpha(), 0);
  EXPECT_EQ(Lines(), 1u);
  // Now at 3.1: the second line has come by itself, between 2.9 and here.
  Pass(0.2);
  EXPECT_EQ(Lines(), 2u);
  // Five taps take the two lines to six, so one of them adds none. The button is still missing
  // before the last tap.
  for (int tap = 0; tap < 5; ++tap) {
    EXPECT_FALSE(Find(kContinue)->Active());
    Press("384,700");
    Pass(0.4);
  }
  EXPECT_EQ(Lines(), 6u);
  EXPECT_GT(Pointer::Place(Find(kLines)->Children().back()).position.y, 280) << "the last line has scrolled into view";
  Press(kContinue);
  Pass(0.45);
  EXPECT_EQ(heard, "");
  // At 0.45 after the press the window was still closing; by 1.15 both callbacks have been
  // answered, the one about the guide first.
  Pass(0.7);
  EXPECT_EQ(heard, "guide- end+ ");
  EXPECT_EQ(WindowsAlpha(), 1);

  Restart();
  // The story is in the save, so it is refused and both callbacks hear false, this time the end
  // first.
  EXPECT_FALSE(TriggerStory(StoryTrigger::BuyNodeShowSuccess, "101001", Hears("end"), Hears("guide")));
  EXPECT_EQ(heard, "guide- end+ end- guide- ");
}

TEST_F(StoryTest, NoDialogueIsLostOrLeavesTheWindowsHidden) {
  // The first row leads back to itself, and the second leads to a line whose speaker doesn't
  // exist. Neither may hang or hold up the queue.
  Begin({{"story", Line(1, R"(, "TriggerPosition": 9, "TriggerParam": "skipped", "Next_id": 1)") + "," +
                       Line(2, R"(, "TriggerPosition": 9, "TriggerParam": "broken", "Next_id": 3)") + "," +
                       Line(3, "", 999)}});
  const LogRecorder log;
  TriggerStory(kTrigger, "skipped", Hears("first"));
  TriggerStory(kTrigger, "broken", Hears("second"));
  Pass(1);
  Input::FeedKey("Back");
  Pass(1);
  EXPECT_EQ(heard, "first+ ");
  EXPECT_TRUE(IsStoryShowing()) << "the second has waited for its turn";
  Pass(4.5);
  EXPECT_EQ(heard, "first+ second+ ") << "a line without a speaker ends it";
  EXPECT_TRUE(IsStoryFinished(1) && IsStoryFinished(2));
  EXPECT_EQ(WindowsAlpha(), 1);
}

TEST_F(StoryTest, ABackdropFadesInAndStaysBehindTheLaterLines) {
  Begin({{"story", R"({"Id": 1, "TriggerPosition": 9, "Next_id": 2, "Role_id": 5, "Position": 5},)" + Line(2)}});
  TriggerStory(kTrigger);
  Pass(0.3);
  // Half visible after 0.3, so the fade is caught in the middle.
  EXPECT_NEAR(Find("dynamic")->Get<Image>()->color.a, 0.5, 0.1);
  EXPECT_EQ(Lines(), 0u);
  Press("384,700");
  // The tap brings the line at once, with no time passing in between.
  EXPECT_EQ(Lines(), 1u);
  EXPECT_TRUE(Find("dynamicBg")->Active() && !Find("dynamic")->Active());
}

TEST_F(StoryTest, AStoryThatStartsAMovieIsOverAfterThatMoviesOwnStory) {
  // A chain of three: story 1 ends and starts movie 7, whose end starts story 2. The caller of
  // story 1 must wait for the last of them.
  Begin({{"story",
          Line(1, R"(, "TriggerPosition": 9)") + "," + Line(2, R"(, "TriggerPosition": 8, "TriggerParam": "7")")},
         {"storymovie", R"({"Id": 7, "TriggerPosition": 2, "TriggerParam": ["1"], "MovieTime": 1})"}});
  TriggerStory(kTrigger, "", Hears("end"));
  for (int story : {1, 2}) {
    // On the first round this lets the dialogue open; on the second, the movie of length 1 runs
    // out and its own story opens.
    Pass(2);
    EXPECT_EQ(heard, "");
    Press("Dialog/TopGroup/Play");
    Pass(0.7);
    EXPECT_TRUE(IsStoryFinished(story));
    EXPECT_EQ(IsMovieShowing(), story == 1);
  }
  EXPECT_EQ(heard, "end+ ");
}

TEST_F(StoryTest, AStepThatADialogueInterruptsIsSeenAgainAfterIt) {
  Begin({{"guide", R"({"Id": 1, "TriggerPosition": 21, "BlockAll": true, "RayCast": true})"}});
  Tutorial().isOn = true;
  Tutorial().Trigger(GuideTriggerPosition::GoDeco);
  Pass(1);
  // The dialogue cuts in on a step that is already shown.
  StorySubSystem::Instance().DEBUG_StartStory(101101);
  Pass(1);
  Press("Dialog/TopGroup/Play");
  Pass(2);
  ASSERT_EQ(ShownStep(), 1);
  EXPECT_EQ(AlphaOf(*UIManager::Instance().GetWindowByPath(UINameConst::UIGuidePortrait)->GetNode()), 1);
}

TEST_F(StoryTest, NothingStaysHiddenWhenTheWayLeadsToTheLoginInTheMiddle) {
  Begin();
  for (bool isFilm : {false, true}) {
    GoHome();
    // These calls go straight to the two classes, so the second round works although the hooks
    // were switched off in the first.
    isFilm ? StoryMovieSubSystem::Instance().DEBUG_StartStory(10001)
           : StorySubSystem::Instance().DEBUG_StartStory(101101);
    Pass(1);
    // Off, so that coming home again starts no new story; whatever is still hidden or blocked
    // afterwards was left behind by the old one.
    StoryHooks::Instance().isOn = false;
    SceneFsm::Instance().BackToLogin();
    Pass(0.1);
    GoIn();
    GoHome();
    Pass(1);
    EXPECT_FALSE(IsStoryShowing() || CGVideoManager::Instance().IsVideoPlaying() || InputBlock::Any());
    EXPECT_EQ(WindowsAlpha(), 1);
    EXPECT_EQ(AlphaOf(*UIRoot::Instance().WorldUI()), 1) << "the bubbles of the village";
  }
}

// --- Movies ---

TEST_F(StoryTest, AMovieLastsAsLongAsItsSlowestRowWhateverTheOthersSay) {
  // Row 2 decides the length: it starts at 2 and lasts 3, so the movie ends at 5. Rows 3 and 4
  // claim 99 but mustn't hold it up, row 5 names a node that doesn't exist, and row 6 leads back
  // to the first.
  Begin({{"storymovie", R"(
      {"Id": 1, "Next_id": 2, "TriggerPosition": 5, "AutoSave": true, "SaveIds": [50], "MovieTime": 1, "UiLogic": [1, 1],
       "RestoreUI": true, "ControlType": 3, "ActionType": 9, "ActionParam": "7", "OtherNpcList": ["Npc/Dog"]},
      {"Id": 2, "Next_id": 3, "TimeLine": 2, "MovieTime": 3, "ControlType": 1, "PauseNpcStatus": true, "ActionType": 2,
       "EaseType": 1, "Position": [1, 2, 0], "ActionParam": "7,2", "AnimationName": "walk", "IsLoop": true},
      {"Id": 3, "Next_id": 4, "MovieTime": 99, "ActionType": 6, "ActionParam": "1001"},
      {"Id": 4, "Next_id": 5, "MovieTime": 99, "ControlType": 1, "ActionType": 2, "ActionParam": "left,up"},
      {"Id": 5, "Next_id": 6, "ControlType": 10, "ControlNames": "Nowhere", "ActionType": 10},
      {"Id": 6, "Next_id": 1, "ActionType": 11, "ActionParam": "CG/Nothing"})"}});
  GoHome();
  const LogRecorder log;
  const auto root = DecoSceneRoot::Instance().mRoot;
  const auto figures = root->Children().size();
  const auto wren = NpcManager::Instance().GetNpc(NpcType::Chief)->GetNode();
  ASSERT_TRUE(TriggerMovie(kMovieTrigger, "", Hears("end"), Hears("story")));
  // Refused while the first one plays; its callback hears false at once, and "again- " opens the
  // string below.
  EXPECT_FALSE(TriggerMovie(kMovieTrigger, "", Hears("again")));
  EXPECT_EQ(WindowsAlpha(), 0);
  EXPECT_EQ(root->Children().size(), figures + 1);
  Pass(3.5);
  EXPECT_FLOAT_EQ(DecoSceneRoot::Instance().mSceneCamera->halfHeight, 7);
  // At 3.5 the walk from 1 to 7 has had 1.5 of its 3, so Wren is half way: 1 + 6 / 2 = 4.
  EXPECT_NEAR(wren->Position().x, 4, 0.1);
  EXPECT_EQ(Playing(NpcType::Chief), "walk");
  // Now at 4.9, just before the end, with touches still blocked and nothing recorded; the next
  // wait leads to 5.6.
  Pass(1.4);
  EXPECT_TRUE(InputBlock::Any());
  EXPECT_FALSE(IsMovieFinished(1));
  Pass(0.7);
  // No dialogue belongs to this movie, so its callback hears false from the search and then true
  // from the movie's end.
  EXPECT_EQ(heard, "again- story- story+ end+ ");
  EXPECT_FALSE(InputBlock::Any());
  // Movie 50 has not been played; it is recorded because the first row lists it in SaveIds.
  EXPECT_TRUE(IsMovieFinished(1) && IsMovieFinished(50));
  EXPECT_EQ(WindowsAlpha(), 1);
}

TEST_F(StoryTest, AMovieBorrowsAPieceOfTheMapAndShowsADesignForAWhile) {
  // The kite is hung below the boy, who is hidden at 1. The design of 101001 shows from the start
  // until row 4 takes it away at 3.
  Begin({{"storymovie", R"(
      {"Id": 1, "Next_id": 2, "ControlType": 10, "ControlNames": "Kite", "LinkPath": "Boy", "ActionType": 1,
       "AnimationName": "high", "ActionParam": "0.5"},
      {"Id": 2, "Next_id": 3, "TimeLine": 1, "ControlType": 10, "ControlNames": "Boy", "ActionType": 10},
      {"Id": 3, "Next_id": 4, "ActionType": 4, "ActionParam": "101001"},
      {"Id": 4, "TimeLine": 3, "ActionType": 5, "ActionParam": "101001"})"}});
  GoHome();
  auto* map = DecoManager::Instance().CurrentWorld()->PinchMap()->GetNode();
  auto* boy = ParseTemplate(R"(<Node name="Boy"/>)", "boy")->Create(map);
  auto* kite = ParseTemplate(R"(<Node name="Kite"><Node name="Tail"/><Animator>
      <Clip name="low"><scale node="Tail" keys="0 1, 1 1"/></Clip>
      <Clip name="high"><scale node="Tail" keys="0 3, 2 3"/></Clip></Animator></Node>)",
                             "kite")
                   ->Create(map);
  auto& village = DecoManager::Instance();
  auto showsDesign = [&] {
    // Looked up at each call, since the design may have no node before or after it is shown.
    const auto design = village.FindItem(village.FindNode(101001)->Config().ItemList[0])->GetGraphic().GetNode();
    return design && design->ActiveInScene();
  };
  StoryMovieSubSystem::Instance().DEBUG_StartStory(1);
  Pass(0.5);
  EXPECT_EQ(kite->Parent().get(), boy);
  // The tail's scale is 1 in the low state and 3 in the high one, so 2 is the middle of the blend.
  EXPECT_NEAR(kite->Find("Tail")->LocalScale().x, 2, 0.1) << "half way from one state to the other";
  Pass(2);
  EXPECT_FALSE(boy->Active());
  EXPECT_TRUE(showsDesign());
  // Now at 3.5, after the last row: the kite has to be back under its old parent.
  Pass(1);
  EXPECT_EQ(kite->Parent().get(), map);
  EXPECT_FALSE(showsDesign());
}

TEST_F(StoryTest, AMoviesRewardGoesToTheFrontOfTheBoxAndGivesTheTouchesBack) {
  Begin(
      {{"storymovie",
        R"({"Id": 1, "TriggerPosition": 5, "AutoSave": true, "MovieTime": 9, "ActionType": 6, "ActionParam": "1001,2"},
      {"Id": 2, "TriggerPosition": 4, "TriggerParam": ["101001", "101002"], "CheckDecoNode": true})"}});
  auto& boards = MergeManager::Instance();
  // Something already lies in the box, to show that the reward goes in front of it.
  boards.AddRewardItem(*boards.GetEmptyItem(101101, MergeItemStatus::open), MergeBoardEnum::Main);
  DecoManager::Instance().FindNode(101001)->Buy();
  // Just 101001 has been bought, and the row asks for 101002 too.
  EXPECT_FALSE(TriggerMovie(StoryMovieTrigger::FinishNode, "101001")) << "it waits for both points";
  TriggerMovie(kMovieTrigger);
  // No time has passed since the trigger: the movie pays in its first step. The two items 1001
  // take places 0 and 1 and push the older one to 2.
  for (int place : {0, 1, 2})
    EXPECT_EQ(boards.GetRewardItem(place, MergeBoardEnum::Main)->id, place < 2 ? 1001 : 101101);
  // Touches return within 8 although the movie lasts 9, so the next line still finds it showing.
  EXPECT_TRUE(PassUntil([] { return !InputBlock::Any(); }, 8));
  EXPECT_TRUE(IsMovieShowing());
  SceneFsm::Instance().BackToLogin();
  Pass(0.1);
  EXPECT_FALSE(IsMovieShowing());
  Restart();
  EXPECT_FALSE(TriggerMovie(kMovieTrigger)) << "it has paid, though it was cut short";
}

// --- Villagers ---

TEST_F(StoryTest, VillagersFollowTheCameraAndPassTheTime) {
  Begin();
  GoHome();
  auto& village = DecoManager::Instance();
  auto& npcs = NpcManager::Instance();
  const auto dog = npcs.GetNpc(NpcType::Dog);
  const auto atLetterbox = dog->Placement();
  auto lookAt = [&](int node) {
    // Moving the camera's node tells nobody. The short drag after it makes the map report a
    // movement, on which the villagers are placed.
    DecoSceneRoot::Instance().mSceneCamera->GetNode()->SetPosition(
        village.FindNode(node)->GetGraphic().IconTipTransform()->Position() + Vec3{0, 0, -50});
    Pointer::Drag(Vec2{384, 1000}, Vec2{384, 980}, 0.5);
    Pass(0.1);
  };
  lookAt(101012);
  // Placements are compared as pointers, so equal means the very same row of the table.
  EXPECT_EQ(dog->Placement(), atLetterbox) << "nobody goes to a point that is still locked";
  village.FindNode(101012)->Buy();
  lookAt(101012);
  ASSERT_NE(dog->Placement(), atLetterbox);
  EXPECT_EQ(Playing(NpcType::Dog), "walk");

  ASSERT_TRUE(PassUntil([&] { return dog->GetStatus() == Villager::Idle; }, 1));
  EXPECT_NEAR(dog->GetNode()->Position().x, dog->Placement()->Position[0] - 1, 0.001);
  Pass(4.9);
  npcs.SetNpcStatus(NpcType::Dog, false);
  // Who is hidden rests, so this time mustn't count: the dog has waited 4.9, not 9.9, and is still
  // idle when it returns.
  Pass(5);
  npcs.SetNpcStatus(NpcType::Dog, true);
  EXPECT_EQ(Playing(NpcType::Dog), "idle");
  ASSERT_TRUE(PassUntil([&] { return Playing(NpcType::Dog) == "happy" || Playing(NpcType::Dog) == "scare"; }, 4.2));
  EXPECT_TRUE(PassUntil([&] { return Playing(NpcType::Dog) == "idle"; }, 1.5));
}

TEST_F(StoryTest, TheStreetCarDrivesItsWayAgainAndAgainUntilThePlayerHasArrived) {
  Begin();
  GoHome();
  const Decoration::NpcNodeInfo way{
      .Type = 3, .Position = {0, 0, 0}, .DestPosition = {2, 0, 0, 1, 0, 0}, .IsMoveShow = true};
  const auto car = NpcManager::Instance().GetNpc(NpcType::StreetCar);
  car->Place(way);
  Pass(2.5);
  // The way goes from 0 to 2 and back to 1. After 2.5 the car has covered 2 and then 0.5 of the
  // way back, which puts it at 1.5.
  EXPECT_NEAR(car->GetNode()->Position().x, 1.5, 0.1);
  EXPECT_EQ(Playing(NpcType::StreetCar), "angry");
  // From 1 it must begin anew at 0; the way itself leads no further back than 1.
  EXPECT_TRUE(PassUntil([&] { return car->GetNode()->Position().x < 0.1; }, 11));
  // Movie 10001 stands for the arrival; once it is recorded the car disappears.
  StoryMovieSubSystem::Instance().FinishedMovie(10001);
  Pass(0.1);
  EXPECT_FALSE(car->GetNode()->Active());
}

// --- Films ---

TEST_F(StoryTest, AFilmShowsMovingPicturesWithSubtitlesUntilItEndsOrIsSkipped) {
  Begin();
  SetLanguage("de");
  auto& films = CGVideoManager::Instance();
  // Reads one pixel of a picture 77 wide: row 8, column 40. The shift below takes the second
  // lowest byte of its colour.
  auto skyColour = [] { return Renderer::Screenshot(77, 136)->pixels[77 * 8 + 40]; };
  films.TryStartCG([&] { heard += "start "; }, [&] { heard += "end "; });
  Pass(2);
  EXPECT_LT(skyColour() >> 8 & 255, 80u) << "night at sea";
  // A second report of the start mustn't call the caller again, so the string below has a single
  // "start ".
  Find("Canvas/UICGVideo/RawImage_Video")->Get<VideoPlayer>()->onStarted();  // as when playback goes on
  const auto subtitle = Find("Canvas/UICGVideo/Text2")->Get<Text>();
  EXPECT_EQ(subtitle->text, "Es begann mit einem Licht.");
  EXPECT_EQ(subtitle->color.a, 1);
  Pass(3);
  EXPECT_GT(skyColour() >> 8 & 255, 160u) << "day in the garden";
  auto hearsMusic = [] { return Audio::AudioManager::Instance().AnyMusicPlaying(); };
  // Away and back again: the return must not bring the music in while the film still plays.
  for (const bool isAway : {true, false}) Engine::Pause(isAway);
  Pass(0.1);
  EXPECT_FALSE(hearsMusic());
  Press("Canvas/UICGVideo/SkipButton");
  Pass(0.1);
  EXPECT_TRUE(hearsMusic());
  EXPECT_EQ(heard, "start end ");
  EXPECT_THROW(Find("Canvas/UICGVideo"), std::runtime_error);

  for (auto* view : {"CG/UICGThreeOClock", "CG/UICGTheLamp"}) {
    heard.clear();
    films.TryStartCG(
        {}, [&] { heard += "end "; }, view, false);
    // These films end by themselves at about 16: still playing at 15.9, over at 16.1.
    Pass(15.9);
    EXPECT_TRUE(films.IsVideoPlaying());
    Pass(0.2);
    EXPECT_EQ(heard, "end ");
  }
}

TEST_F(StoryTest, AFilmThatGoesOnAndOnFadesOut) {
  Begin();
  CGVideoManager::Instance().DebugPlayCG();
  Pass(1);
  const auto picture = Find("Canvas/UICGVideo/RawImage_Video")->Get<VideoPlayer>();
  // Without its listeners the end of the picture goes unheard, as if the film ran on, and another
  // limit has to stop it.
  picture->onEnd.Clear();
  Pass(23.9);
  EXPECT_EQ(picture->color.a, 1);
  // The picture was opaque at 24.9 and is gone by 27.2, so the fade lies between the two.
  Pass(2.3);
  EXPECT_EQ(picture->color.a, 0);
}

TEST_F(StoryTest, AFilmThatCannotBePlayedEndsAtOnce) {
  Write("CG/TheKey/Film", "#EXTM3U\n#EXT-X-TARGETDURATION:9\n#EXTINF:9,\nfile:///etc/passwd\n#EXT-X-ENDLIST\n");
  Begin();
  const LogRecorder log;
  CGVideoManager::Instance().TryStartCG([&] { heard += "start "; }, [&] { heard += "end "; });
  // Only the end is reported, without a start, and within the call itself, so a caller who waits
  // for the end isn't stuck.
  EXPECT_EQ(heard, "end ");
  EXPECT_THROW(Find("Canvas/UICGVideo"), std::runtime_error);
}

TEST(Subtitles, BlocksAreReadAndFoundByTheirTime) {
  // Mixes line endings, commas and points. Text without a number is passed over, and in block 2
  // the lines with three times or with minute 61 don't count, so it runs from 5 to 6.5. In block
  // 3, "00:01" is one minute, 60, and "1.00:00:00" is a day, 86400.
  CGSubtitleParser file(
      "no number\n1\r\n00:00:01,000 --> 00:00:03.000\rOne\r\nand a half\n\n"
      "2\n0:0:4 --> 0:0:5 --> 0:0:6\n00:61:00 --> 00:62:00\n 00:00:05 --> 00:00:06,5 \nTwo\n\n"
      "3\n00:01 --> 1.00:00:00\nThree");
  // A start belongs to its block and an end doesn't: 1 finds the first text, 3 finds none. Between
  // blocks the text is empty, while after the last there is no block at all, which the loop turns
  // into "over".
  const std::pair<double, const char*> cases[] = {
      {0.9, ""},     {1, "One\r\nand a half"}, {3, ""},        {5, "Two"}, {6.5, ""},
      {60, "Three"}, {86399, "Three"},         {86400, "over"}};
  for (auto [time, text] : cases)
    EXPECT_EQ(file.GetForTime(time).value_or(SubtitleBlock{.Text = "over"}).Text, text) << time;
}

}  // namespace
