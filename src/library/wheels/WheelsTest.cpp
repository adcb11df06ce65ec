/*
 * Plays wheels, reels and page views on a small stage, frame by frame, and compares where they
 * rest with numbers worked out from their settings. The fixtures stand in for the game:
 * EightPrizes supplies a wheel's sectors and result, ReelTest is itself the provider of its reel,
 * and PagesTest builds scrolled pages and flicks them. Callbacks write into a string, so one
 * comparison checks both which calls came and in what order.
 */
#include "library/wheels/Pages.h"
#include "library/wheels/Roller.h"
#include "library/wheels/SingleColumnWheel.h"
#include "ui/StageFixture.h"

namespace {

using WheelsTest = StageTest;

struct EightPrizes : RollerView {
  using RollerView::RollerView;
  // Eight entries that share one config: the 8 can't become a pointer, so the braces choose the
  // vector's count constructor.
  ElementConfigs BuildRollerElementConfigList() override { return {8, std::make_shared<RollerElementConfig>()}; }
  Ref<Node> GetWheelElementTransform(int) override { return transform; }
  Ref<Node> GetWheelContentTransform() override { return transform; }
  Task<> GetDataReceiveTask() override { co_await result; }
  // Two of eight sectors are 90 degrees clockwise, which reads as 270 in the counter-clockwise z.
  int GetStopIndex() override { return 2; }
  Signal result;
};

TEST_F(WheelsTest, AWheelTurnsUntilItsResultComesAndRestsOnItAtAnyFrameRate) {
  for (const int frames : {10, 60}) {
    EightPrizes wheel(Stage(R"(<Node name="Wheel"/>)"));
    wheel.Init();
    const auto play = Tasks::Start(&wheel, wheel.PerformRoller());
    auto pass = [&](double seconds) {
      // Rounded, since a product such as 0.6 * 60 may fall just below the whole number and lose a
      // frame.
      for (int frame = 0; frame < std::lround(seconds * frames); ++frame) Engine::Step(1.0 / frames);
      return stage->LocalRotation().Euler().z;
    };
    // Speeding up evenly to 1000 in 1.5 seconds covers 750 degrees, and -750 is 330 within a turn.
    // With 1500 more, -2250 is 270.
    EXPECT_NEAR(pass(1.5), 330, 0.1) << "750 degrees of speeding up";
    EXPECT_NEAR(pass(1.5), 270, 0.1) << "and 1500 at full speed";
    wheel.result.Complete();
    // Slowing down takes 4 seconds and the way back 0.3, so the play can't be over yet at 4.2. The
    // 4.8 seconds in all leave 0.5 for the loop to line up, more than the 0.36 of a full turn.
    pass(4.2);
    EXPECT_TRUE(play.Running());
    EXPECT_NEAR(pass(0.6), 270, 0.01);
    EXPECT_FALSE(play.Running());
    EXPECT_FALSE(stage->Active());
  }
}

TEST_F(WheelsTest, AWheelOvershootsAndItsSpinEndsWithItsNode) {
  RollerController spin(Stage(R"(<Node name="Wheel" rotation="40"/>)"), {.loopSpeed = 500, .reduceSpeedTime = 1});
  float furthest = 0, slowest = 1;
  spin.BindUpdateSpeedProgress([&](float speed) { slowest = std::min(slowest, speed); });
  // The way back starts at the furthest point: 350 + 15 = 365 degrees clockwise, which is 355 as
  // z.
  spin.GetState(RollerState::BounceBack)->startCallback = [&] { furthest = stage->LocalRotation().Euler().z; };
  // States are counted from 0, so number 1 would be a second loop, and there is none.
  EXPECT_FALSE(spin.ReplaceState(RollerState::Loop, {}, 1));
  auto stopped = spin.StartRolling();
  spin.SetResult(350);
  ASSERT_TRUE(PassUntil([&] { return stopped.Completed(); }));
  EXPECT_NEAR(furthest, 355, 0.1);
  EXPECT_NEAR(stage->LocalRotation().Euler().z, 10, 0.01);
  // 15 degrees back in 0.3 seconds are 50 a second, a tenth of the loop speed of 500.
  EXPECT_NEAR(slowest, -0.1, 0.001);

  stopped = spin.StartRolling();
  // Whoever waits for the signal must be let go even though the wheel can no longer come to rest.
  stage->Destroy();
  Pass(0.1);
  EXPECT_TRUE(stopped.Completed());
}

class ReelTest : public StageTest, protected IElementProvider {
 protected:
  int GetReelMaxLength() override { return 10; }
  int GetElementMaxHeight() override { return 1; }
  Ref<Node> GetElement(int index) override { return Node::Create(std::to_string(index)); }
  int ComputeReelStopIndex(int, int) override { return stop; }
  int OnReelStopAtIndex(int) override { return 8; }

  void StartReel(const SimpleRollUpdaterEasingConfig& config = {}) {
    reel.StartSpinning(
        config, [&] { told += "end"; }, reel.GetCurrentIndex(), [&] { told += "bounce "; }, [&] { told += "slow "; });
  }
  void Spin(double seconds) {
    // The condition never holds, so the full time passes, with the reel updated whenever it is
    // asked.
    PassUntil(
        [&] {
          reel.Update();
          return false;
        },
        seconds);
  }
  // The three rows, where each stands exactly in its place.
  std::string Rows() const {
    // A row that is off its place by any amount is left out, so a reel that hasn't settled gives a
    // shorter string.
    std::string rows;
    for (int row = 0; row < 3; ++row)
      if (Corner(reel.GetElement(row)).y == static_cast<float>(50 + 100 * row)) rows += reel.GetElement(row)->Name();
    return rows;
  }

  int stop = -1;
  std::string told;
  // The reel's constructor already asks for elements. The bases are built by then, so the
  // overrides above answer it.
  SingleColumnWheel reel{
      Stage(R"(<Node name="Reel" size="100 300"><Node name="Roll"><Node name="Container"/></Node></Node>)"), 300, 3,
      *this, 0};
};

TEST_F(ReelTest, AReelWaitsForItsStopAndRestsThere) {
  EXPECT_EQ(Rows(), "123");
  StartReel();
  reel.OnSpinResultReceived();
  // Longer than leastSpinDuration, yet a stop below 0 keeps the reel running.
  Spin(3);
  EXPECT_EQ(told, "");
  stop = 4;
  // A turn of 10 entries at 25 rows a second takes 0.4 seconds and slowing down 0.5. Stop 4 is the
  // entry before the first row, hence 5, 6 and 7.
  Spin(1.2);
  EXPECT_EQ(Rows(), "567");
  EXPECT_EQ(told, "slow bounce end");

  // An overshoot of 4 peaks about 38% beyond the way, nearly 4 of the 10 rows, so the ring has to
  // turn backwards as well.
  StartReel({.slowDownStepCount = 10, .leastSpinDuration = 0, .overShootAmount = 4});
  reel.OnSpinResultReceived();
  Spin(2);
  EXPECT_EQ(Rows(), "567") << "after a whole turn of slowing down, and whole rows back";
}

TEST_F(ReelTest, AQuickStopNeedsTheResult) {
  StartReel();
  Spin(0.2);
  reel.OnQuickStopped();
  EXPECT_EQ(reel.SpinState(), SingleColumnWheel::STATE_SPEED_UP);
  reel.OnSpinResultReceived();
  reel.OnQuickStopped();
  // The 1.3 seconds in all are less than leastSpinDuration, and ComputeReelStopIndex would still
  // give -1: only the quick stop can bring the reel to 8.
  Spin(1.1);
  EXPECT_EQ(Rows(), "901");
}

class PagesTest : public StageTest {
 protected:
  // Pages of 250 units: five of them can be scrolled by 1000.
  Node* Pages(int count, bool sideways = true, const std::string& beside = {}) {
    std::string pages;
    for (int page = 0; page < count; ++page) pages += Format(R"(<Node name="Page{0}"/>)", {page});
    StageList({250, 250}, sideways, beside, pages);
    Lane(area).SetLength(250 * static_cast<float>(count));
    return stage.get();
  }
  float PageAfterFlick(Vec2 by) {
    Pull(by, 0.05);
    Pointer::Up();
    Pass(0.6);
    // In pages: a view stuck between two of them gives a fraction and fails the comparison.
    return std::round(Lane(area).Scrolled()) / 250;
  }
  std::string told;
};

TEST_F(PagesTest, APageTurnsWhenTheDragIsLongEnough) {
  auto* pages = Pages(5)->Add<UIPageable>();
  pages->DelegatePageChanged = [&](int page) { told += std::to_string(page); };
  pages->Init(area, 5, 0);
  EXPECT_EQ(PageAfterFlick({-50, 0}), 0);
  EXPECT_EQ(PageAfterFlick({-70, 0}), 1);
  // Page 9 is held to the last one, 4, at 1000. From 250 that is 750 to go, and a fifth of it
  // leads to 400.
  pages->GotoPage(9);
  Engine::Step(1);
  EXPECT_NEAR(Lane(area).Scrolled(), 400, 0.01) << "a fifth of the way, however long the frame";
  Pass(0.1);
  EXPECT_EQ(PageAfterFlick({-200, 0}), 4);
  EXPECT_EQ(told, "14");

  Pages(1)->Add<UIPageable>()->Init(area, 1, 0);
  EXPECT_EQ(PageAfterFlick({-200, 0}), 0);
}

TEST_F(PagesTest, APageViewGoesAsFarAsItWasDragged) {
  const auto pages = Framework::UI::UIElement::Create<Framework::UI::UIPageView>(Pages(5));
  pages->Init([&](int page, bool fromDrag) { told += std::to_string(page) + (fromDrag ? "d " : " "); });
  pages->PageTo(0);
  // Beyond the last page: neither a move nor a call comes of it.
  pages->PageTo(5);
  EXPECT_EQ(PageAfterFlick({-10, 0}), 0);
  // 300 units are 1.2 pages, and the begun second page is completed.
  EXPECT_EQ(PageAfterFlick({-300, 0}), 2);
  pages->SetScrollAble(false);
  EXPECT_EQ(PageAfterFlick({-300, 0}), 2);
  EXPECT_EQ(told, "0 2d ");
}

TEST_F(PagesTest, OffersLeafForwardsAndBackByThemselves) {
  Pages(3, false, R"(<PageScrollView pageScrollType="Vertical" IsAutoScroll="true" AutoScrollTime="1"/>)");
  stage->Get<PageScrollView>()->onPageChange = [&](int page) { told += std::to_string(page); };
  Pass(4.5);
  EXPECT_EQ(told, "1210");
  // The next turn was due at 5 seconds and the flick lasts until 5.15, so without a new wait
  // another page would be told.
  EXPECT_EQ(PageAfterFlick({0, 20}), 1) << "and a drag begins the wait anew";
  EXPECT_EQ(told, "12101");
}

TEST_F(PagesTest, PagesThatAGroupHasYetToPlaceOpenOnTheWantedOne) {
  StageList({250, 250}, true, "", R"(<LineGroup/><FitContent width="true"/>)");
  for (int page = 0; page < 4; ++page) Node::Create("Page", area->content.get())->SetSize({250, 250});
  stage->Add<UIPageable>()->Init(area, 4, 2);
  Pass(0.1);
  EXPECT_EQ(Lane(area).Scrolled(), 500);
}

TEST_F(PagesTest, APageIsNeverLeftHalfTurned) {
  const auto pages = Pages(4, true, "<PageScrollView/>")->Get<PageScrollView>();
  Input::SetMultiTouch(true);
  Pull({-100, 0});
  Pointer::Down(Spot({}), 1);
  Pointer::MoveTo(Spot({-50, 0}), 0.1, 1);
  Pointer::Up(1);
  Pointer::Up();
  Pass(0.4);
  EXPECT_EQ(Lane(area).Scrolled(), 250) << "two fingers turn one page";

  Pull({-100, 0});
  // The finger is lifted while the view is inactive, yet the page must still be completed once it
  // shows again.
  stage->SetActive(false);
  Pointer::Up();
  stage->SetActive(true);
  Pass(0.4);
  EXPECT_NEAR(Lane(area).Scrolled(), 500, 0.01) << "hidden in the middle of a drag";

  for (auto* gone : {"Page2", "Page3"}) area->content->Find(gone)->SetActive(false);
  pages->UpdatePageCount();
  // Two pages are left, so the current page 2 has to fall back to the last, 1.
  EXPECT_EQ(pages->CurrentPage(), 1);
}

TEST_F(PagesTest, ACarouselsArrowsHideAtItsEnds) {
  Stage(R"(<LRGameObjectLogic name="Cards" leftObj="Left" rightObj="Right" carousel="Arc">
             <Node name="Left"/><Node name="Right"/><Carousel name="Arc"/></LRGameObjectLogic>)");
  const auto arrows = stage->Get<LRGameObjectLogic>();
  for (int card = 0; card < 6; ++card) Node::Create("Card", arrows->carousel->GetNode());
  for (const int card : {0, 2, 5}) {
    arrows->carousel->Select(card);
    arrows->But_Right();
    told += std::string(arrows->leftObj->Active() ? "<" : "") + (arrows->rightObj->Active() ? "> " : " ");
  }
  // One group for each selected card: only the right arrow at the first, both in between, only the
  // left at the last.
  EXPECT_EQ(told, "> <> < ");
}

}  // namespace
