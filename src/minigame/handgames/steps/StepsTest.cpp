// Levels of steps, written small.
#include "app/audio/AudioPlayer.h"
#include "engine/animation/Animator.h"
#include "engine/testing/LogRecorder.h"
#include "engine/ui/Controls.h"
#include "minigame/handgames/HandGameFixture.h"
#include "ui/UINameConst.h"

namespace {

// "Figure" carries its "Bone" from 0 to 1 in "out", and on to 2 in "further"; each takes a second.
constexpr auto kScene = R"(
<Use template="MiniGame/ASMR/Prefabs/Level" name="Test"><Node name="World">
  <Node name="Figure"><Node name="Bone"/><Skeleton>
    <Clip name="out"><position node="Bone" keys="0 0 0 0, 1 1 0 0 Linear"/></Clip>
    <Clip name="further"><position node="Bone" keys="0 1 0 0, 1 2 0 0 Linear"/></Clip></Skeleton></Node>
  <Node name="Door" active="false"><Animator><Clip name="shut"/><Clip name="swing"><position keys="0 0 0 0, 0.5 3 0 0"/></Clip></Animator></Node>
  <Use template="MiniGame/ASMR/Prefabs/Goal" name="Left" position="-2 3" scale="0.5"/>
  <Use template="MiniGame/ASMR/Prefabs/Goal" name="Right" position="2 3" scale="0.5"/>
  <SpriteRenderer name="Tool" position="0 -3" sprite="HandGames/spark">
    <PolygonCollider name="collision" position="0 1" points="-1.2 -0.1, 1.2 -0.1, 1.2 0.1, -1.2 0.1"/></SpriteRenderer>
  <Node name="Crumb"/>
</Node></Use>)";

// Each test writes the rows of a small level as JSON over kScene, plays it with a simulated
// pointer and reads the outcome from the nodes, the bar and the sounds. Time moves only through
// Pass and the pointer's moves, so the seconds in a test are worked out from the delays and clip
// lengths in its rows.
class StepsTest : public HandGameTest {
 protected:
  // Starts a level of these steps, whose groups are lists of their ids.
  void Begin(const std::string& groups, const std::string& steps, const std::string& more = "") {
    // Borrowed clips stand behind the test's sound names and keep their own: "ding" is reported as
    // "done", and "hum" is known by "bristles".
    Provide(ASMRSys::SoundPath("Test", "hum"), LoadAsset<AudioClip>(ASMRSys::SoundPath("Curtain", "bristles")));
    Provide(ASMRSys::SoundPath("Test", "ding"), LoadAsset<AudioClip>(ASMRSys::SoundPath("Curtain", "done")));
    // The level lists groups 1 and 2. The text in more goes inside the level's row, so it starts
    // with a comma.
    WriteLevel(R"({"asmrlevelcfg": [{"Id": 1, "LevelId": 1, "ResName": "Test", "NewLevel": true, "GroupIds": [1, 2])" +
                   more + R"(}], "asmrgroupcfg": [)" + groups + R"(], "asmrstepnewcfg": [)" + steps + "]}",
               kScene);
    Play(kWritten);
  }
  // The first group is the test's own, and a last one keeps the level from ending.
  void BeginWith(const std::string& stepIds, const std::string& steps, const std::string& fixedOrder = "true") {
    // Step 99 wants two fingers held for 99 seconds, so with the test's own group done the level
    // rests at 50%.
    Begin(
        R"({"Id": 1, "FixedOrder": )" + fixedOrder + R"(, "StepIds": )" + stepIds + R"(}, {"Id": 2, "StepIds": [99]})",
        steps + R"(, {"Id": 99, "ActionType": 5, "RequireValue": 99})");
    Pass(kIntroOver);
  }
  // The bone's x tells how far the figure is: 0 to 1 during "out", up to 2 during "further".
  float Bone() const { return Thing("Bone")->LocalPosition().x; }
  float Bar() const { return Find("Root/Scrollbar")->Get<Slider>()->value; }
  bool HintShows() const { return Thing("GuideHand")->Active(); }
  static bool Hums() {
    const auto sources = Audio::AudioManager::Instance().GetNode()->AllBelow<AudioSource>();
    return std::ranges::any_of(sources,
                               [](auto* each) { return each->Playing() && each->clip->name.ends_with("bristles"); });
  }
};

TEST_F(StepsTest, ALevelOpensWithAZoomAndClosesWithBeforeAndAfter) {
  Begin(
      R"({"Id": 1, "StepIds": [1]}, {"Id": 2, "StepIds": [2]})",
      R"({"Id": 1, "ActionType": 1, "Target": "World/Left", "HidePaths_Exit": ["World/Crumb"]},
           {"Id": 2, "ActionType": 1, "Target": "World/Left", "CameraPos": [-1, 2], "CameraSize": 4})",
      R"(, "CameraInitPos": [2, 0], "CameraSize_Enter": [8, 5], "CameraSize_Finish": [7, 4], "HidePaths_Finish": ["World/Figure"])");
  Pass(0.5);
  // The zoom from 8 to 5 fills the intro's second second, so the sample in its middle is 6.5. The
  // last one falls in the hold, before the level's screen opens.
  for (const float size : {8.0f, 8.0f, 6.5f, 5.0f, 5.0f}) {
    Pass(0.5);
    EXPECT_NEAR(Camera::Main()->halfHeight, size, 0.1);
    EXPECT_FALSE(Shows(UINameConst::UIASMRLevel));
  }
  Pass(5);
  EXPECT_EQ(Cells(), "0/1 - ");
  // This tap lands away from the only target: it sounds but moves nothing on.
  Pointer::Press(PixelsAt({2, 3}));
  EXPECT_EQ(Percent() + " " + Sounds(), "0% yx_common_tap");
  Pointer::Press(Thing("Left"));
  // Longer than the half second that the camera takes to reach the second step's framing.
  Pass(0.6);
  EXPECT_EQ(Percent() + " " + Cells(), "50% done 0/1 ");
  EXPECT_FALSE(Thing("Crumb")->Active());
  EXPECT_EQ(Thing("Camera")->LocalPosition(), Vec3(-1, 2));

  Pointer::Down(Thing("Left"));
  // The level is stored as finished right at the last tap, before the closing scenes have played.
  EXPECT_TRUE(Entry(kWritten)["isFinished"].Get<bool>());
  // The two checks stand on either side of the moment when the copy appears behind the curtain.
  Pass(0.85);
  EXPECT_TRUE(Shows(UINameConst::UIASMRFinish) && !Engine::Find("HandGame/Untouched"));
  Pass(0.1);
  // The first step hid the crumb in the played scene, yet the copy still has it. The figure is
  // missing from the copy because HidePaths_Finish names it.
  EXPECT_TRUE(Find("HandGame/Untouched/World/Crumb")->Active());
  EXPECT_FALSE(Find("HandGame/Untouched/World/Figure")->Active());
  // The copy must not bring a second active camera.
  ASSERT_EQ(Camera::Active().size(), 1);
  // The first of CameraSize_Finish is where the camera ends.
  EXPECT_EQ(Camera::Main()->halfHeight, 7);
  Pass(2.35);
  EXPECT_EQ(Find("HandGame/Test")->Get<Animator>()->Current(), "finish");
  Pass(0.2);
  EXPECT_EQ(Outcome(), true);
}

TEST_F(StepsTest, ATapPlaysItsAnimatorWithSoundAndDelayedHiding) {
  BeginWith(
      "[1]",
      R"({"Id": 1, "ActionType": 1, "TipType": 2, "Target": "World/Left", "AnimatorPath": "World/Door", "AnimatorName": "swing",
      "Sound": ["ding"], "SoundDelay": [0.3], "HidePaths_Player_with_Delay": ["0.3", "World/Crumb"]})");
  // TipType 2 marks the target by an effect instead of its marker.
  EXPECT_TRUE(Thing("vfx_batter")->ActiveInScene());
  Pointer::Press(Thing("Left"));
  // The sound and the hiding both wait 0.3 seconds: 0.22 is before them and 0.37 after.
  Pass(0.22);
  EXPECT_FALSE(HintShows() || Thing("Left")->Active());
  EXPECT_TRUE(Thing("Crumb")->Active());
  EXPECT_EQ(Sounds(), "");
  Pass(0.15);
  EXPECT_FALSE(Thing("Crumb")->Active());
  EXPECT_EQ(Percent() + " " + Sounds(), "0% done");
  // Now 0.52 seconds have gone by, just past the clip's half second, so the step is over and the
  // door has its last place.
  Pass(0.15);
  EXPECT_EQ(Percent(), "50%");
  EXPECT_EQ(Thing("Door")->LocalPosition().x, 3);
}

TEST_F(StepsTest, AToolSticksToTheFingerAndCountsOnlyOverItsTarget) {
  BeginWith(
      "[1]",
      R"({"Id": 1, "ActionType": 2, "Target": "World/Left", "ToolPath": "World/Tool", "ToolAttachPath": "World/Figure/Bone",
      "SpinePath": ["World/Figure"], "SpineAnimName": ["out-further"], "SpineAnimNameTimeScaleFactor": 2})");
  auto* tool = Thing("Tool");
  EXPECT_EQ(tool->Get<Graphic>()->order, 100);
  Pointer::Down(tool);
  // The tool crosses the target while held and is let go elsewhere, which must not count.
  Pointer::MoveTo(PixelsAt({-2, 3}), 0.2);
  EXPECT_FALSE(HintShows());
  Pointer::MoveTo(PixelsAt({2, 0}), 0.2);
  Pointer::Up();
  Pass(0.2);
  // The grip is the collision node, one unit above the tool's own place, so a finger at (2, 0)
  // leaves the tool at (2, -1).
  EXPECT_NEAR((Vec2(tool->LocalPosition()) - Vec2{2, -1}).Length(), 0, 0.01);
  EXPECT_TRUE(HintShows());
  // The hint sets out from where the tool was dropped and, further down, ends on the target.
  EXPECT_NEAR((Vec2(Thing("GuideHand")->LocalPosition()) - Vec2{2, 0}).Length(), 0, 0.01);
  Pass(1.5);
  EXPECT_EQ(Thing("GuideHand")->LocalPosition(), Vec3(-2, 3));

  Pointer::Drag(tool, PixelsAt({-2, 3.4f}));  // across the ring, with no corner of either inside the other
  // At double speed about a quarter of a second brings "out" to its middle.
  Pass(0.27);
  EXPECT_EQ(tool->Parent()->Name(), "Bone");
  EXPECT_NEAR(Bone(), 0.5, 0.05);
  // "out" takes half a second at double speed and "further" a full one at its own, 1.5 in all. The
  // checks come at 1.42 and 1.62 seconds.
  Pass(1.15);
  EXPECT_EQ(Percent(), "0%");
  Pass(0.2);
  EXPECT_EQ(Percent(), "50%");
  EXPECT_EQ(Bone(), 2);
  EXPECT_FALSE(tool->Active());
  // When the step is over the tool is back under World at its starting place, no longer on the
  // bone.
  EXPECT_EQ(Find("HandGame/Test/World/Tool")->LocalPosition(), Vec3(0, -3));
}

TEST_F(StepsTest, InFreeOrderTheStepWhoseTargetIsReachedCounts) {
  constexpr auto kSteps = R"({"Id": 1, "ActionType": 2, "Target": "World/Left", "ToolPath": "World/Tool"},
      {"Id": 2, "ActionType": 2, "Target": "World/Right", "ToolPath": "World/Tool", "HidePaths_Exit": ["World/Crumb"]})";
  // The same drag to the right goal is tried both ways. In fixed order only the left one is a
  // target and the drag misses; in free order it finishes step 2, whose exit hides the crumb. The
  // left goal is still waiting in both.
  for (const bool isFixed : {true, false}) {
    playing.Stop();
    BeginWith("[1, 2]", kSteps, isFixed ? "true" : "false");
    Pointer::Drag(Thing("Tool"), PixelsAt({2, 3}));
    Pass(0.1);
    EXPECT_EQ(Cells(), isFixed ? "0/2 - " : "1/2 - ");
    EXPECT_EQ(Thing("Crumb")->Active(), isFixed);
    EXPECT_TRUE(Thing("Left")->Active() && !Thing("Right")->Active());
  }
}

TEST_F(StepsTest, RubbingWindsThePictureOnAndTheLastTenthFillsByItself) {
  // The work is measured in screen widths, so the width is fixed: 0.5 of 1080 makes 540 pixels for
  // a full bar.
  SetScreen({1080, 1920});
  BeginWith("[1]",
            R"({"Id": 1, "ActionType": 3, "RequireValue": 0.5, "SpinePath": ["World/Figure"], "SpineAnimName": ["out"],
      "Sound": ["hum", "ding"], "SoundDelay": [0, 0.8]})");
  Pointer::Down(Vec2{400, 900});
  // There and back is 270 pixels, half of the 540. The direction doesn't matter.
  Pointer::MoveTo(Vec2{535, 900}, 0.1);
  Pointer::MoveTo(Vec2{400, 900}, 0.1);
  EXPECT_TRUE(Hums() && !HintShows());
  Pointer::Up();
  // Lifting keeps the progress and pauses the hum, and the hint returns.
  Pass(1);
  EXPECT_TRUE(!Hums() && HintShows());
  EXPECT_NEAR(Bar(), 0.5, 0.001);
  EXPECT_NEAR(Bone(), 0.5, 0.001);

  Pointer::Down(Vec2{100, 500});
  EXPECT_TRUE(Hums());
  // 217 more pixels make 487 of 540, just over the 0.9 from which the bar fills by itself. The
  // second sound began on the way, past 0.8.
  Pointer::MoveTo(Vec2{100, 717}, 0.1);
  EXPECT_NEAR(Bar(), 0.9, 0.005);
  EXPECT_EQ(Sounds(), "done");
  // Fifty frames at 0.06 a second add 0.05.
  Pass(50 / 60.0);
  EXPECT_NEAR(Bar(), 0.95, 0.005);
  EXPECT_EQ(Bone(), 1);
  // The bar is full by now, but the step waits for the finger to lift.
  Pass(2);
  EXPECT_EQ(Percent(), "0%");
  Pointer::Up();
  Pass(0.1);
  EXPECT_EQ(Percent(), "50%");
  Pass(1);
  EXPECT_FALSE(Hums());
}

TEST_F(StepsTest, ATouchThatBeginsOnAButtonRubsNothing) {
  BeginWith("[1]", R"({"Id": 1, "ActionType": 3, "RequireValue": 1})");
  // The bar stays empty although the finger then moves on across the scene.
  Drag("Root/Skip1Button", "100,900");
  EXPECT_EQ(Bar(), 0);
}

TEST_F(StepsTest, HoldingTakesExactlyTwoFingers) {
  BeginWith("[1]", R"({"Id": 1, "ActionType": 5, "RequireValue": 2})");
  EXPECT_TRUE(Thing("DoubleHand")->Active());
  // The fingers come down one after another, a second apart. Only the second with exactly two
  // counts, half of the 2 required; the third finger stops the work.
  for (const auto& [finger, bar] : {std::pair{0, 0.0}, {1, 0.5}, {2, 0.5}}) {
    Pointer::Down(Vec2{200.0f + 100 * static_cast<float>(finger), 600}, finger);
    Pass(1);
    EXPECT_NEAR(Bar(), bar, 0.02) << finger;
  }
  EXPECT_FALSE(Thing("DoubleHand")->Active());
}

TEST_F(StepsTest, SpreadingAndPinchingCountWhenBothFingersMove) {
  SetScreen({1000, 2000});
  BeginWith("[1]", R"({"Id": 1, "ActionType": 4, "RequireValue": 1})");
  // One finger alone adds nothing to a spread.
  Drag("200,900", "800,900");
  Pointer::Down(Vec2{400, 900}, 0);
  Pointer::Down(Vec2{500, 900}, 1);
  // Only the second finger moves while the first rests, so their phases differ and nothing is
  // added.
  Pointer::MoveTo(Vec2{900, 900}, 0.2, 1);
  Pointer::Up(0);
  Pointer::Up(1);
  EXPECT_EQ(Bar(), 0);
  HandGamePlayer::Spread(Vec2{500, 900}, 300, 0.2);
  HandGamePlayer::Spread(Vec2{500, 900}, -50, 0.2);
  // Opening by 300 pixels and closing by 50 both add: 350 of a width of 1000 is 0.35.
  EXPECT_NEAR(Bar(), 0.35, 0.001);
}

TEST_F(StepsTest, WhatAStepLacksCostsThatStepAlone) {
  // Each row lacks one thing that its state looks for. The level must log it and still get past
  // the step, with no more than one tap on the left goal.
  for (
      const std::string step : {
          R"("ActionType": 1, "Target": "Nowhere")",
          R"("ActionType": 1, "Target": "World/Crumb")",
          R"("ActionType": 1, "Target": "World/Left", "AnimatorPath": "Nowhere", "AnimatorName": "swing")",
          R"("ActionType": 1, "Target": "World/Left", "SpinePath": ["World/Figure", "Nowhere"], "SpineAnimName": ["no", "no"])",
          R"("ActionType": 2, "Target": "World/Left", "ToolPath": "Nowhere")",
          R"("ActionType": 2, "Target": "World/Left", "ToolPath": "World/Crumb")",
          R"("ActionType": 3, "RequireValue": 0)",
          R"("ActionType": 6)",
      }) {
    const LogRecorder log;
    playing.Stop();
    BeginWith("[1, 7]", R"({"Id": 1, )" + step + "}");
    Pointer::Press(PixelsAt({-2, 3}));
    Pass(0.2);
    EXPECT_EQ(Percent(), "50%") << step;
    // Step 7 has no row and always costs one error, so the step under test must add its own.
    EXPECT_GT(log.errors, 1) << step << ": beside the missing step 7";
  }
}

TEST_F(StepsTest, ALevelWithoutItsVideoIsWonByItsTaps) {
  const LogRecorder log;
  WriteLevel(
      R"({"asmrlevelcfg": [{"Id": 1, "ResName": "Encore", "NewLevel": true, "GroupIds": [1], "VideoName": "CG/Lost"}],
      "asmrgroupcfg": [{"Id": 1, "StepIds": [1]}], "asmrstepnewcfg": [{"Id": 1, "ActionType": 1, "Target": "Lamp", "VideoFrame": 3}]})",
      "");
  Play(kWritten);
  Pass(kCurtainGone);
  // The tap is still needed: a missing video must not win the level by itself.
  EXPECT_FALSE(won);
  Pointer::Press(Thing("Lamp"));
  EXPECT_EQ(Outcome(), true);
}

}  // namespace
