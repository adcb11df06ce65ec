/*
 * Tests the helpers for animations, waits, tweens, scrolling, screen shapes and texts against a
 * simulated clock. Nothing waits for real: each test starts some work, moves the engine on by
 * fixed steps and then compares the result. Callbacks append short marks to one string, so a
 * single comparison shows which of them ran and in what order. Screen size and time scale are
 * shared by all tests, so a test that changes them puts them back.
 */
#include <gtest/gtest.h>

#include "app/PlayerUtils.h"
#include "config/tables/StoryTables.h"
#include "engine/animation/Animator.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Scroll.h"
#include "framework/AppServices.h"
#include "framework/events/EventDispatcher.h"
#include "framework/scene/ShieldButtonManager.h"
#include "framework/time/CoroutineManager.h"
#include "library/helpers/CommonUtils.h"
#include "library/helpers/XUtility.h"

namespace {

// Gives each test a clock at zero, a running coroutine manager and a window whose animator knows
// three clips of 0.5, 1 and 0.3 seconds.
struct PlayTest : testing::Test {
  PlayTest() {
    Clock::SetUtcMs(0);
    coroutines.Init();
    coroutines.ToGlobal();
    auto clips = std::make_shared<AnimationClips>();
    for (auto& [name, length] : {std::pair("appear", 0.5f), {"idle", 1}, {"disappear", 0.3f}})
      clips->clips.push_back({.name = name, .length = length});
    auto* node = Node::Create("Window");
    animator = node->Add<Animator>();
    animator->clips = clips;
  }
  ~PlayTest() override {
    // The coroutines are released while the engine is still up; the fixture's own members go only
    // after this body.
    coroutines.Release();
    Engine::Shutdown();
  }
  // In steps of a sixty-fourth of a second, which add up exactly.
  static void Pass(double seconds) {
    // Time is rounded up to whole steps: 0.48 seconds take 31 steps, which make 0.484375.
    for (; seconds > 0; seconds -= 1.0 / 64) Engine::Step(1.0 / 64);
  }
  // The callback holds the fixture itself, so it must not run after the test has ended.
  Callback<void()> Write(std::string what) {
    return [this, what] { told += what; };
  }
  CoroutineManager coroutines;
  Ref<Animator> animator;
  std::string told;
};

TEST_F(PlayTest, AnAnimationCallsBackAfterItsLength) {
  // Four letters are enough to tell that a sound was played without depending on which one.
  AppServices::Instance().playSound = [this](std::string_view sound, float) { told += sound.substr(0, 4); };
  coroutines.StartCoroutine(CommonUtils::PlayAnimation(animator, "appear", "idle", Write("end"), true));
  Pass(0.48);
  EXPECT_EQ(told, "");
  EXPECT_EQ(animator->Current(), "appear");
  // Two more steps bring the time to 0.515625, just past the clip's 0.5 seconds.
  Pass(0.02);
  EXPECT_EQ(told, "end");
  EXPECT_EQ(animator->Current(), "idle");
  coroutines.StartCoroutine(CommonUtils::PlayAnimation(animator, "disappear", "", {}, true));
  EXPECT_EQ(told, "endsfx_") << "only closing is heard";
  AppServices::Instance().playSound = nullptr;
  // Without an animator the callback comes at once instead of being lost.
  coroutines.StartCoroutine(CommonUtils::PlayAnimation(nullptr, "appear", "", Write("!")));
  EXPECT_EQ(told, "endsfx_!");
}

TEST_F(PlayTest, OfTwoAnimationsInARowOnlyTheLastReportsUnlessForced) {
  // The second and third calls cut off the ones before them. "1" is therefore lost, "f" comes
  // because it is forced, and "2" comes after the full second of "idle". The missing "dance"
  // reports at once and doesn't disturb the state that plays.
  CommonUtils::PlayAnimation(animator, "appear", Write("1"));
  CommonUtils::PlayAnimation(animator, "appear", Write("f"), true);
  CommonUtils::PlayAnimation(animator, "idle", Write("2"));
  CommonUtils::PlayAnimation(animator, "dance", Write("missing "));
  EXPECT_EQ(told, "missing ");
  Pass(1.1);
  EXPECT_EQ(told, "missing f2");
  // Unlike the CommonUtils version, this one reports although another state has begun meanwhile.
  XUtility::PlayAnimation(animator, "appear", Write("x"));
  XUtility::PlayAnimation(animator, "idle");
  Pass(0.55);
  EXPECT_EQ(told, "missing f2x");
  CommonUtils::PlayAnimation(animator, "appear", Write("never"));
  // With its node destroyed before the end, the animation has nobody left to report for.
  animator->GetNode()->Destroy();
  Pass(1);
  EXPECT_EQ(told, "missing f2x");
}

// Covers waits of zero, which call back before they return, a wait that is stopped, and waits
// while game time stands still.
TEST_F(PlayTest, WaitsOfNoTimeAreOverAtOnce) {
  XUtility::WaitSeconds(0, Write("a"));
  XUtility::WaitFrames(0, Write("b"));
  CommonUtils::WaitSeconds(0, Write("c"));
  coroutines.StartCoroutine(CommonUtils::DelayWorkFrame(0, Write("d")));
  EXPECT_EQ(told, "abcd");
  XUtility::WaitFrames(2, Write("e"));
  CommonUtils::WaitNFrame(2, Write("f"));
  CommonUtils::WaitSeconds(0.5, Write("stopped")).Stop();
  // At time scale 0 only frames and real time go on. The wait marked "never" counts game time and
  // makes no progress, while "g" and "h" still come after 0.5 and 0.75 seconds.
  Clock::SetTimeScale(0);
  CommonUtils::WaitSeconds(0.5, Write("never"));
  CommonUtils::WaitSeconds(0.5, Write("g"), true);
  CommonUtils::DelayedCall(0.75, Write("h"));
  // One step is one frame, too few for the waits of two frames.
  Engine::Step(0.1);
  EXPECT_EQ(told, "abcd");
  Pass(1);
  Clock::SetTimeScale(1);
  EXPECT_EQ(told, "abcdfegh");
}

// The task waits for step 3, so the end of step 50 must pass it by.
TEST_F(PlayTest, ATaskWaitsForItsStepOfTheTutorial) {
  coroutines.StartCoroutine(XUtility::AddCallBack(XUtility::WaitGuideFinish(3), Write("merged")));
  Global::Guide home, merge;
  home.TriggerPosition = 50;
  merge.TriggerPosition = 3;
  auto finish = [](const Global::Guide* guide) {
    return EventDispatcher::Instance().DispatchEventImmediately(EventEnum::GuideFinish, {guide});
  };
  finish(&home);
  EXPECT_EQ(told, "");
  finish(&merge);
  EXPECT_EQ(told, "merged");
  // The task has stopped listening once its step came, so the same event now finds no receiver.
  EXPECT_FALSE(finish(&merge)) << "nobody listens any more";
}

TEST_F(PlayTest, NumbersCountUpInThirtySteps) {
  coroutines.StartCoroutine(
      CommonUtils::DoNumberJump([this](const std::string& text) { told += text; }, 0, 100, 1, " ", "", Write("!")));
  // A step of 0.04 is longer than a thirtieth of a second, so each value gets its own frame, and
  // 40 frames are enough for all 31.
  for (int i = 0; i < 40; ++i) Engine::Step(0.04);
  EXPECT_TRUE(told.starts_with(" 0 3 6 10 13")) << told;
  EXPECT_TRUE(told.ends_with(" 96 100!")) << told;
}

TEST_F(PlayTest, WindowsBounceAndCallOnceTheyAreClosed) {
  auto* window = Node::Create();
  const auto size = Screen::Size();
  // 1536 / 2048 is 0.75, wider than the 0.625 of a 16:10 screen, so the smaller size applies.
  Screen::SetSize({1536, 2048});
  CommonUtils::TweenOpen(window, true);
  EXPECT_EQ(window->LocalScale().x, 0);
  // Covers both parts of the opening, 0.15 + 0.1 seconds.
  Pass(0.3);
  EXPECT_EQ(window->LocalScale().x, 0.83f) << "smaller on a tablet";
  Screen::SetSize(size);
  CommonUtils::TweenClose(window, Write("closed"));
  // Stops just past the peak of 1.1, where the closing bounce turns back; the next 0.15 seconds
  // cover the remaining 0.1.
  Pass(0.15);
  EXPECT_GT(window->LocalScale().x, 1.05f);
  Pass(0.15);
  EXPECT_EQ(told, "closed");
  CommonUtils::TweenClose(nullptr, Write(" at once"));
  EXPECT_EQ(told, "closed at once");
}

// Time scale 0 proves that the shield counts real time, not game time.
TEST_F(PlayTest, AShieldedButtonWakesAfterASecondOfRealTime) {
  auto* button = Node::Create()->Add<Button>();
  Pass(0.1);
  auto& shields = ShieldButtonManager::Instance();
  Clock::SetTimeScale(0);
  shields.RegisteredButton(button);
  EXPECT_FALSE(button->interactable);
  Pass(0.75);
  // Registering again restarts the second. At 1.5 seconds the button still sleeps, as only 0.75
  // have passed since, and the next 0.3 take it beyond the full second.
  shields.RegisteredButton(button);
  Pass(0.75);
  EXPECT_FALSE(button->interactable);
  Pass(0.3);
  Clock::SetTimeScale(1);
  EXPECT_TRUE(button->interactable);
  shields.RegisteredButton(button);
  // Destroying the manager wakes a shielded button without waiting for its time.
  shields.Destroy();
  EXPECT_TRUE(button->interactable);
}

TEST_F(PlayTest, ChildrenAreClearedAtOnceOrWithTheFrame) {
  auto* parent = Node::Create();
  for (int i = 0; i < 3; ++i) Node::Create("Item" + std::to_string(i), parent);
  // The search starts at "Item1" and skips children without the component, so bare nodes give
  // nothing.
  EXPECT_EQ(CommonUtils::FindChildren<Component>(parent, "Item", 1).size(), 0u);
  parent->Find("Item2")->Add<Animator>();
  EXPECT_EQ(CommonUtils::FindChildren<Animator>(parent, "Item", 1).size(), 1u);
  CommonUtils::DestroyAllChildren(parent);
  // DestroyAllChildren leaves the children in the list until the frame ends, whereas
  // ClearChildGameObject below empties it at once.
  EXPECT_EQ(parent->Children().size(), 3u);
  Engine::Step(0.1);
  Node::Create("Item", parent);
  CommonUtils::ClearChildGameObject(parent);
  EXPECT_EQ(parent->Children().size(), 0u);
}

// Thirty cells of 100 x 40 in content 600 wide make 6 columns and 5 rows, 200 high, seen through a
// view of 200 x 100.
TEST_F(PlayTest, AListScrollsToItsCell) {
  auto* view = Node::Create("View");
  view->SetSize({200, 100});
  auto* area = view->Add<ScrollArea>();
  area->horizontal = true;
  area->content = Node::Create("Content", view);
  area->content->SetLayout({{0, 1}, {0, 1}, {0, 1}, {}, {600, 0}});
  area->content->Add<GridGroup>()->cell = {100, 40};
  area->content->Add<FitContent>()->height = true;
  for (int i = 0; i < 30; ++i) Node::Create(std::to_string(i), area->content.get())->SetSize({100, 40});
  // The content's height comes from its layout, which has to be built before an offset can be
  // checked.
  Layout::RebuildNow(view);

  CommonUtils::ScrollVertically2Cell(area, 13, 30, 6, 0, 100);
  EXPECT_EQ(area->Offset().y, 80);
  // Six frames at 60 a second are 0.1 seconds, so the scrolling is over within the 0.2 that pass
  // next.
  CommonUtils::ScrollVertically2Cell(area, 29, 30, 6, 6, 100);
  Pass(0.2);
  EXPECT_EQ(area->Offset().y, 100) << "no further than the end";

  // The third cell has its centre at 250, and 250 less half the view is 150. The first, at 50,
  // would need -50 and is held at 0.
  CommonUtils::HorizontallyAlign(area, area->content->Find("2"), 0.5f);
  EXPECT_EQ(area->Offset().x, 150);
  CommonUtils::HorizontallyAlign(area, area->content->Find("0"), 0.5f);
  EXPECT_EQ(area->Offset().x, 0);
}

TEST_F(PlayTest, ANodeIsBroughtBackIntoTheScreen) {
  auto* canvas = Node::Create("Canvas");
  canvas->Add<Canvas>();
  auto* label = Node::Create("Label", canvas);
  label->SetSize({100, 50});
  // Centred on the right edge, the label has half its width, 50, outside. That makes 0.5 of the
  // move, and the margin adds 0.1.
  label->SetAnchoredPosition({Screen::LayoutSize().x / 2, 0});
  const auto move = XUtility::SetRectTransformInScreen(label, 0, 0, 0, 0.1f);
  EXPECT_NEAR(move.x, -0.6f, 1e-3);
  EXPECT_EQ(move.y, 0);
  // A second call finds the label in place and moves nothing.
  EXPECT_NEAR(XUtility::SetRectTransformInScreen(label, 0, 0, 0, 0.1f).Length(), 0, 1e-3);
  // Twice as high as the screen, the label can't be moved into it and is halved instead.
  label->SetSize({50, 2 * Screen::LayoutSize().y});
  XUtility::SetRectTransformInScreen(label, 0, 0, 0, 0);
  EXPECT_NEAR(label->LocalScale().y, 0.5f, 1e-3);
}

// Runs three shapes: a long phone with a notch of 132, a 9:16 phone without one, and a 3:4 tablet.
TEST_F(PlayTest, ScreensWithANotchAndTablets) {
  struct {
    Vec2 size;
    float notch;
    bool tablet, pad;
    float offset;
  } cases[] = {
      {{1125, 2436}, 132, false, false, 52}, {{1080, 1920}, 0, false, false, 0}, {{1536, 2048}, 0, true, true, 0}};
  const auto before = Screen::Size();
  for (auto& [size, notch, tablet, pad, offset] : cases) {
    Screen::SetSize(size);
    // The notch is modelled by a safe area that is shorter than the screen by its height.
    Screen::SetSafeArea({0, 0, size.x, size.y - notch});
    EXPECT_EQ(CommonUtils::IsLE_16_10(), tablet);
    EXPECT_EQ(CommonUtils::IsPad(), pad);
    EXPECT_EQ(CommonUtils::SafeAreaOffset(), offset);
  }
  Screen::SetSize(before);
}

TEST(Texts, TimesAndNumbersOfEvents) {
  using enum XUtility::ShowTimeStrLevel;
  struct {
    std::int64_t duration;
    XUtility::ShowTimeStrLevel level;
    // 3,723,000 milliseconds are 3723 seconds, or 62:03, or 01:02:03. A negative duration shows as
    // zero.
    std::string_view text;
  } cases[] = {{3'723'000, Second, "3723"},     {3'723'000, Minute, "62:03"}, {3'723'000, Hour, "01:02:03"},
               {3'723'000, Day, "0d 01:02:03"}, {-5, Second, "00"},           {-5, Day, "0d 00:00:00"}};
  for (auto& [duration, level, text] : cases) EXPECT_EQ(XUtility::FormatLongToTimeStr(duration, level), text);
  EXPECT_EQ(XUtility::GetTimeString(1'720'646'700'000), "2024-07-10 09:25:00 PM");
  EXPECT_EQ(XUtility::GetTimeString(0), "1970-01-01 12:00:00 AM");
  // The same moment as above, but this function takes seconds where GetTimeString takes
  // milliseconds.
  EXPECT_EQ(XUtility::GetTimeStampStr(1'720'646'700), "2024-07-10 21:25:00");
  EXPECT_EQ(XUtility::SplitNumberStr("1234567.89", ",", 3), "12,345,67.89");
  EXPECT_EQ(XUtility::SplitNumberStr("12", ",", 3), "12");
  using Parts = std::vector<XUtility::TextPart>;
  // A number loses its grouping commas, and a point belongs to it only when a digit follows.
  EXPECT_EQ(XUtility::GetNumParts("x1,234.5 y."), (Parts{{false, "x"}, {true, "1234.5"}, {false, " y."}}));
  EXPECT_EQ(XUtility::GetNumParts("5."), (Parts{{true, "5"}, {false, "."}}));
  EXPECT_EQ(XUtility::ListToString(std::vector{1, 2, 3}), "{1,2,3,}");
}

TEST(Places, PointsInAPolygon) {
  // An L-shaped outline: (1, 3) lies within its bounding box but in the corner cut out, so a mere
  // test of the bounds would fail here.
  const std::vector<Vec2> hook{{0, 0}, {4, 0}, {4, 4}, {2, 4}, {2, 2}, {0, 2}};
  EXPECT_TRUE(XUtility::IsPointInPolygon({1, 1}, hook));
  EXPECT_TRUE(XUtility::IsPointInPolygon({3, 3}, hook));
  EXPECT_FALSE(XUtility::IsPointInPolygon({1, 3}, hook));
  EXPECT_FALSE(XUtility::IsPointInPolygon({5, 1}, hook));
}

}  // namespace
