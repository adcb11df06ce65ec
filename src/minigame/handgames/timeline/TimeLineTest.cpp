// Levels of time lines, written small.
#include "engine/testing/LogRecorder.h"
#include "minigame/handgames/HandGameFixture.h"
#include "minigame/handgames/timeline/TimeLineLevel.h"

namespace {

// "Tap" starts time line 1. "Figure" carries its "Bone" from 0 to 1 in the second of "out".
constexpr auto kScene = R"(
<Node name="Test"><MouseDown interval="0.1"/><Node name="Root">
  <OperateTarget name="Behind" TimeLineId="2"><PolygonCollider points="-1 -1, 1 -1, 1 1, -1 1"/></OperateTarget>
  <OperateTarget name="Tap" TimeLineId="1"><PolygonCollider points="-1 -1, 1 -1, 1 1, -1 1"/></OperateTarget>
  <Node name="A" active="false"/><Node name="B" active="false"/><Node name="C" active="false"/>
  <Node name="Figure"><Node name="Bone"/>
    <Node name="Hat" active="false"><SkinPart skin="hat"/></Node><Node name="Scarf" active="false"><SkinPart skin="scarf"/></Node>
    <Skeleton><Clip name="out"><position node="Bone" keys="0 0 0 0, 1 1 0 0 Linear"/></Clip></Skeleton></Node>
</Node></Node>)";

// Actions 1 to 3 show "A", "B" and "C", and 4 shows "Tap" again; each reports.
constexpr auto kShows = R"(
    {"Id": 1, "Type": 1, "Parameters": [1], "Parameters1": ["A"], "FinishedTrigger": 1},
    {"Id": 2, "Type": 1, "Parameters": [1], "Parameters1": ["B"], "FinishedTrigger": 1},
    {"Id": 3, "Type": 1, "Parameters": [1], "Parameters1": ["Nowhere", "C"], "FinishedTrigger": 1},
    {"Id": 4, "Type": 1, "Parameters": [1], "Parameters1": ["Tap"], "FinishedTrigger": 1})";

// Each test writes its own tables around the one scene, plays the level for some seconds and looks
// at what is shown. Begin stops a level that is still playing, so a test can call it in a loop.
class TimeLineTest : public HandGameTest {
 protected:
  // The default step wants 99 ends, so a test that taps once or twice stays within it and never
  // meets the change of steps.
  void Begin(const std::string& timeLines, const std::string& actions = kShows,
             const std::string& steps = R"({"Id": 1, "LevelId": 1, "FinishedCount": 99})") {
    playing.Stop();
    WriteLevel(R"({"asmrlevelcfg": [{"Id": 1, "LevelId": 1, "ResName": "Test"}], "asmrstepcfg": [)" + steps +
                   R"(], "asmrcustomertimelinecfg": [)" + timeLines + R"(], "asmractioncfg": [)" + actions + "]}",
               kScene);
    Play(kWritten);
    Pass(kCurtainGone);
  }
  // The origin lies inside both squares. "Tap" comes after "Behind" in the scene, so it is the one
  // hit while it is active.
  void Tap() { Pointer::Press(PixelsAt({})); }
  TimeLineLevel& Level() const { return *Find("HandGame")->Get<TimeLineLevel>(); }
  // The names come in this fixed order, whatever the order in which they were shown.
  std::string Shown() const {
    std::string shown;
    for (auto* name : {"A", "B", "C", "Hat", "Scarf"})
      if (Thing(name)->Active()) shown += name;
    return shown;
  }
};

TEST_F(TimeLineTest, StepsAreDoneByTheTimeLinesThatTapsStart) {
  Begin(
      R"({"Id": 1, "ExcuteStartTime": [200], "ExcuteActionId": [1], "IsEndTriggerStepCount": true, "FinishedExcuteActionId": [4]},
           {"Id": 3, "ExcuteStartTime": [0], "ExcuteActionId": [2]}, {"Id": 4, "ExcuteStartTime": [1000], "ExcuteActionId": [3]})",
      kShows,
      R"({"Id": 1, "LevelId": 1, "FinishedCount": 2}, {"Id": 2, "LevelId": 1, "FinishedCount": 1},
           {"Id": 3, "LevelId": 1, "StartTrigger": 3, "FinishedTrigger": 4}, {"Id": 4, "LevelId": 1, "FinishedCount": 1})");
  auto tapAndWait = [this](double seconds) {
    Tap();
    EXPECT_FALSE(Thing("Tap")->Active());
    Pass(seconds);
  };
  // The point (3, 3) is outside both squares, which reach from -1 to 1, so no target is found.
  Pointer::Press(PixelsAt({3, 3}));
  EXPECT_EQ(Sounds(), "yx_common_tap") << "a tap beside the target is heard";
  // The interval of MouseDown is 0.1 seconds, and the miss has restarted it.
  Pass(0.1);
  tapAndWait(1.1);
  EXPECT_EQ(Cells(), "1/4 - - - ");
  // The second end completes the first step, and the third tap alone completes the second, which
  // brings the index to 2 of 4.
  tapAndWait(1.1);
  tapAndWait(0.3);
  EXPECT_EQ(Percent() + " " + Cells() + Shown(), "50% done done - - A");
  EXPECT_FLOAT_EQ(Fill(), 2 / 3.0f);
  EXPECT_EQ(Entry(kWritten)["maxComplete"].Get<int>(), 50);
  // The third step begins within this time, and its StartTrigger shows "B" without any tap.
  Pass(0.8);
  EXPECT_EQ(Cells() + Shown(), "done done 3/4 - AB");
  tapAndWait(1);
  EXPECT_EQ(Percent(), "50%");
  Pass(1.2);
  EXPECT_EQ(Percent() + Shown(), "75%ABC");
  // The last step has no next one, so its end finishes the level directly.
  tapAndWait(0.3);
  EXPECT_EQ(Outcome(), true);
  EXPECT_EQ(Entry(kWritten)["maxComplete"].Get<int>(), 100);
}

TEST_F(TimeLineTest, ALevelGoesOnAfterAQuestionToQuitBetweenTwoSteps) {
  // Action 4 runs at 0 and shows "Tap" again, so the same place can be tapped in both steps.
  Begin(R"({"Id": 1, "ExcuteStartTime": [0], "ExcuteActionId": [4], "IsEndTriggerStepCount": true})", kShows,
        R"({"Id": 1, "LevelId": 1, "FinishedCount": 1}, {"Id": 2, "LevelId": 1, "FinishedCount": 1})");
  Tap();
  Pass(0.1);
  ASSERT_EQ(Cells(), "done - ");
  // The question opens before the second step has begun. StartStep must still be reached after it
  // is closed, or the last tap would find no count to lower and the level would not end.
  Press("Root/CloseButton");
  Pass(0.5);
  Press("Root/BgPopupBoand/ButtonClose");
  Pass(1);
  Tap();
  Pass(0.1);
  EXPECT_EQ(Outcome(), true);
}

TEST_F(TimeLineTest, ATimeLineEndsAtAsManyReportsAsItAwaitsAndKeepsTapsAwayUntilThen) {
  Begin(
      R"({"Id": 1, "ExcuteStartTime": [0, 500, 1000], "ExcuteActionId": [1, 2, 3], "NeedWatingActionFinished": [0, 1, 1]})");
  Tap();
  Pass(0.3);
  // "Tap" is hidden by now and "Behind" would be hit, so it is the running time line that keeps
  // this tap from hiding it.
  Tap();
  EXPECT_EQ(Shown(), "A");
  EXPECT_TRUE(Level().TaskRuning() && Thing("Behind")->Active());
  // This makes 0.55 seconds in all, just past the second report at 0.5.
  Pass(0.25);
  EXPECT_FALSE(Level().TaskRuning());
  // "C" was due at 1 second, but the end at 0.5 has stopped its task.
  Pass(1);
  EXPECT_EQ(Shown(), "AB");
}

TEST_F(TimeLineTest, ASecondTimeLineDropsWhatTheFirstStillHadToDo) {
  Begin(
      R"({"Id": 1, "ExcuteStartTime": [800], "ExcuteActionId": [2]}, {"Id": 3, "ExcuteStartTime": [300], "ExcuteActionId": [1]})");
  Level().ExecuteTimeLine(3);
  Level().ExecuteTimeLine(1);
  Pass(1);
  EXPECT_EQ(Shown(), "B");
}

TEST_F(TimeLineTest, ATimeLineThatCanNeverReportLetsTheTapsGo) {
  // The three cases are a row without actions, a row whose action 77 isn't in the table, and a
  // target whose time line has no row.
  for (const auto* timeLine :
       {R"({"Id": 1})", R"({"Id": 1, "ExcuteStartTime": [0], "ExcuteActionId": [77]})", R"({"Id": 9})"}) {
    const LogRecorder log;
    Begin(timeLine);
    Tap();
    Pass(0.1);
    // A hidden "Tap" proves that the tap arrived, so the level isn't at rest merely because
    // nothing began.
    EXPECT_FALSE(Thing("Tap")->Active() || Level().TaskRuning()) << timeLine;
  }
}

TEST_F(TimeLineTest, EachKindOfActionDoesItsDeedAndReportsWhenItIsDone) {
  // Stands for no report, and lies beyond the 1.5 seconds that the loop below watches.
  constexpr double kNever = 9;
  // The bone goes from 0 to 1 in one second. After 1.5 seconds a clip played once rests at 1, a
  // loop is halfway through its second round at 0.5, and the part from 0.2 to 0.7 seconds has
  // stopped at 0.7.
  const struct {
    std::string action;
    double reportsAfter;  // seconds
    float bone;           // after 1.5 seconds
    std::string shown = "";
  } cases[] = {
      {R"("Type": 4, "Parameters": [0], "Parameters1": ["Figure"], "Parameters2": ["out"])", 1, 1},
      {R"("Type": 4, "Parameters": [1], "Parameters1": ["Figure"], "Parameters2": ["out"])", 1, 0.5f},
      {R"("Type": 4, "Parameters": [-1], "Parameters1": ["Figure"], "Parameters2": ["out"])", kNever, 0},
      {R"("Type": 4, "Parameters": [-2], "Parameters1": ["Figure"], "Parameters2": ["out"])", kNever, 1},
      {R"("Type": 4, "Parameters": [0], "Parameters1": ["Nowhere"], "Parameters2": ["out"])", 0, 0},
      {R"("Type": 5, "Parameters1": ["Figure"], "Parameters2": ["hat", "scarf", "boots"])", 0, 0, "HatScarf"},
      {R"("Type": 7, "Parameters": [600], "Parameters1": ["Figure/Bone"], "Parameters2": ["2.5", "x", "0"])", 0.6,
       2.5f},
      {R"("Type": 7, "Parameters": [0], "Parameters1": ["Figure/Bone"], "Parameters2": ["3", "0", "0"])", 0, 3},
      {R"("Type": 13, "Parameters1": ["sfx_coin"])", 0, 0},
      {R"("Type": 14, "Parameters": [200, 700], "Parameters1": ["Figure"], "Parameters2": ["out"])", kNever, 0.7f},
      {R"("Type": 15, "Parameters": [0])", 0, 0},
  };
  for (auto& each : cases) {
    // The second action ends the time line where the first doesn't.
    Begin(R"({"Id": 1, "ExcuteStartTime": [0, 9000], "ExcuteActionId": [1, 2]})",
          R"({"Id": 1, "FinishedTrigger": 1, )" + each.action +
              R"(}, {"Id": 2, "Type": 15, "Parameters": [0], "FinishedTrigger": 1})");
    Level().ExecuteTimeLine(1);
    // The minimum keeps the first frame in which taps are free again, since a looping clip goes on
    // reporting.
    double reported = kNever;
    for (int frame = 1; frame <= 90; ++frame) {
      Engine::Step(Pointer::kFrame);
      if (!Level().TaskRuning()) reported = std::min(reported, frame * Pointer::kFrame);
    }
    EXPECT_NEAR(reported, each.reportsAfter, 0.05) << each.action;
    EXPECT_NEAR(Thing("Bone")->LocalPosition().x, each.bone, 0.03) << each.action;
    EXPECT_EQ(Shown(), each.shown) << each.action;
  }
}

TEST_F(TimeLineTest, AFigureCanBePausedAndResumedToASound) {
  Begin(
      R"({"Id": 1, "ExcuteStartTime": [0, 300, 900, 900], "ExcuteActionId": [1, 2, 3, 4]})",
      R"({"Id": 1, "Type": 4, "Parameters": [0], "Parameters1": ["Figure"], "Parameters2": ["out"], "FinishedTrigger": 1},
           {"Id": 2, "Type": 11, "Parameters1": ["Figure"]}, {"Id": 3, "Type": 12, "Parameters1": ["Figure"]},
           {"Id": 4, "Type": 10, "Parameters": [0], "Parameters1": ["sfx_coin"]})");
  Level().ExecuteTimeLine(1);
  // The clip plays for 0.3 seconds, stands still until 0.9 and plays for another 0.2, which puts
  // the bone at 0.5.
  Pass(1.1);
  EXPECT_NEAR(Thing("Bone")->LocalPosition().x, 0.5, 0.04);
  EXPECT_EQ(Sounds(), "sfx_coin");
}

}  // namespace
