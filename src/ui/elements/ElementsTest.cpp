/*
 * Tests the views and elements that lie on top of the window manager: when they react, how they
 * close, and how steps, timelines and frame updates reach them. The fixture serves two popups
 * whose clips take 0.5 s to appear and 0.3 s to disappear, and the waiting times in the tests are
 * chosen around these lengths. What the elements hear or do is appended to one shared string,
 * which is compared at the end of a stage.
 */
#include "engine/testing/LogRecorder.h"
#include "library/elements/TransformHolder.h"
#include "library/elements/UpdateScheduler.h"
#include "library/elements/Utils.h"
#include "ui/StageFixture.h"
#include "ui/elements/UIView.h"

namespace {

using namespace Framework::UI;
using Views = Framework::UI::UIManager;

// Two negative halves are the hard case: the sign of the lower one must not spill into the upper
// one.
static_assert(Framework::UI::Utils::SplitLong(Framework::UI::Utils::CombineInts(-1, -2)) == std::pair(-1, -2));

std::string told;

struct Ping {};

struct Card : UIElement {
  void OnCreate() override {
    UIElement::OnCreate();
    // The event goes up to the view that owns the card; Prize writes its name down in
    // CheckNeedPopEvent.
    BindButtonEvent([this] { PopEvent("card "); });
    // Both registrations lead to OnPing, so one Ping is heard twice while the popup is open. Once
    // it is closing only one of them still answers.
    EventBus::Register<Ping>({this, &Card::OnPing});
    Register<Ping>({this, &Card::OnPing});
  }
  void OnPing() { told += "ping "; }
  void OnRemove() override {
    told += "removed ";
    UIElement::OnRemove();
  }
};

struct Prize : UIPopupView {
  void OnCreate() override {
    UIPopupView::OnCreate();
    BindButtonEvent("Root/Take", [] { told += "take "; });
    card = BindElement<Card>("Root/Card");
  }
  bool CheckNeedPopEvent(std::string_view name, const Args&) override {
    told += name;
    return false;
  }
  void OnReloadWindow() override { told += "again "; }
  Ref<Card> card;
};

struct BigPrize : Prize {};

class ElementsTest : public StageTest {
 protected:
  ElementsTest() {
    told.clear();
    Provide("Test/Clips", ParseClips(R"(<Clips><Clip name="Appear" length="0.5"/><Clip name="Disappear" length="0.3"/>
                                        </Clips>)",
                                     "Clips"));
    for (auto* path : {"Test/Prize", "Test/BigPrize"})
      Provide(path, ParseTemplate(R"(
        <Node name="Prize" anchors="fill">
          <Animator clips="Test/Clips"/>
          <Node name="Root" anchors="fill">
            <Node name="CommonPopupItem" anchors="fill">
              <TouchArea name="ImgMask" anchors="fill"><Button/></TouchArea>
              <Node name="CommonGroup"><TouchArea name="ButtonClose" size="80"><Button/></TouchArea></Node>
            </Node>
            <TouchArea name="Take" size="80" position="0 100"><Button/></TouchArea>
            <TouchArea name="Card" size="80" position="0 200"><Button/></TouchArea>
          </Node>
        </Node>)",
                                  path));
  }
  Views& views = Views::Instance();
};

TEST_F(ElementsTest, APopupActsOnlyBetweenItsAppearingAndItsDisappearing) {
  LogRecorder log;
  // Lies below the other popup for the whole test and writes "again " when that one has gone.
  views.Open<BigPrize>("Test/BigPrize");
  const auto prize = views.Open<Prize>("Test/Prize");
  Pass(0.2);
  Press("Root/Take");
  Press("Root/Card");
  EXPECT_EQ(told, "") << "nor does what it owns";
  Pass(0.3);
  Press("Root/Take");
  Press("Root/Take");
  Press("Root/Card");
  EventBus::Send(Ping{});
  EXPECT_EQ(std::exchange(told, ""), "take card ping ping ") << "a double tap acts once";

  Press("Root/CommonPopupItem/CommonGroup/ButtonClose");
  // The popup is closing from the press before, so this one adds no "take ".
  Press("Root/Take");
  EventBus::Send(Ping{});
  Pass(0.1);
  // 0.1 s into the 0.3 s of the clip, the popup and its card must both still exist.
  EXPECT_TRUE(prize && prize->card);
  Pass(0.3);
  EXPECT_EQ(told, "ping removed again ");
  EXPECT_FALSE(prize || Shows("Test/Prize"));
  EXPECT_EQ(log.errors, 0) << log.lines;
}

TEST_F(ElementsTest, ViewsAreKnownByTheirExactClassAndOpenOnce) {
  const auto prize = views.Open<Prize>("Test/Prize");
  EXPECT_EQ(views.Open<Prize>("Test/Prize"), prize);
  const auto big = views.Open<BigPrize>("Test/BigPrize");
  // BigPrize derives from Prize but must not be taken for one, either when closing or when asking
  // for a view.
  views.Close<Prize>();
  Pass(0.4);
  EXPECT_FALSE(views.GetView<Prize>());
  EXPECT_EQ(views.GetView<BigPrize>(), big);
  EXPECT_EQ(UIPopupView::PopupCount(), 2);

  EventBus::Send(EVENT_UI_CLOSE_ALL_VIEW{});
  // The view of this class is still disappearing. It is removed at once, and a new one opens in
  // its place instead of the old one being returned.
  const auto next = views.Open<BigPrize>("Test/BigPrize");
  EXPECT_FALSE(big) << "one that is closing makes way";
  Pass(0.6);
  EXPECT_TRUE(next->IsNormalState());
  ::UIManager::Instance().ClearAllWindows();
  EXPECT_FALSE(views.HasView());
  EXPECT_EQ(UIPopupView::PopupCount(), 0);
  LogRecorder log;
  EXPECT_FALSE(views.Open<Prize>("Test/Nowhere"));
}

TEST_F(ElementsTest, AViewThatIsHiddenWhileItClosesStillGoes) {
  const auto prize = views.Open<Prize>("Test/Prize");
  views.Close<Prize>();
  // The closing must end although the node that plays the clip is switched off.
  prize->GetNode()->SetActive(false);
  Pass(0.5);
  EXPECT_FALSE(prize || views.HasView());
}

TEST_F(ElementsTest, ControlsAreHeardAtOnceAndActOnceTheElementIsOpen) {
  struct Panel : UIElement {
    void OnCreate() override {
      BindToggleEvent("Switch", [](bool on) { told += on ? "on " : "off "; });
      BindTriggerEvent(
          "Pad", [] { told += "down "; }, PointerEvent::Down);
    }
  };
  UIElement::Create<Panel>(Stage(R"(<Animator name="Panel" clips="Test/Clips">
      <TouchArea name="Switch" size="80"><Toggle/></TouchArea>
      <TouchArea name="Pad" size="80" position="0 100"><EventTrigger/></TouchArea></Animator>)"));
  // The first round comes before the panel is open: the switch goes on with a sound but without
  // its action. A second later it goes off, silently, and now the action runs. The pad likewise
  // acts in the second round only.
  for (const bool heard : {true, false}) {
    Pointer::Press(stage->Find("Switch"));
    EXPECT_EQ(Sounds().ends_with("sound_common_click"), heard) << "only when it is switched on";
    Pointer::Press(stage->Find("Pad"));
    Pass(1);
  }
  EXPECT_EQ(told, "off down ");
}

TEST_F(ElementsTest, AViewsTopEdgeGivesWayToANotch) {
  struct Fitted : Prize {
    Fitted() { fitIphoneX = true; }
  };
  SetScreen({1125, 2436});
  SetNotch(88);
  const auto* plain = Views::Instance().Open<BigPrize>("Test/BigPrize")->GetNode();
  const auto* fitted = Views::Instance().Open<Fitted>("Test/Prize")->GetNode();
  EXPECT_NEAR(fitted->Size().y, plain->Size().y - 29, 0.01);
  // The lower corner stays where it is, so the height that is lost comes off the top.
  EXPECT_NEAR(fitted->WorldCorners()[0].y, plain->WorldCorners()[0].y, 0.001);
}

struct Steps : UIStateStep {
  // The span points into the state's own array, which must live as long as the state. The times
  // count from the start of the state and not from the step before: as gaps they would add up to
  // 1.7 s, and the last step would miss the 1.6 s that the test waits.
  std::span<const float> TimeSnaps() const override { return snaps; }
  void OnStep(int index) override { told += std::to_string(index); }
  void TickUpdate() override { told += "t"; }
  std::array<float, 3> snaps{0.1f, 0.1f, 1.5f};
};

TEST_F(ElementsTest, AHiddenElementGoesThroughItsStepsAndIsRemovedOnce) {
  const auto card = views.Open<Prize>("Test/Prize")->card;
  card->GetNode()->SetActive(false);
  card->ChangeState<Steps>();
  Pass(1.6);
  card->RemoveFromParent();
  card->RemoveFromParent();
  Pass(0.1);
  // Steps 0 and 1 share one time and both run, in their order. One tick comes before them and one
  // more before the step at 1.5 s. The second removal adds nothing.
  EXPECT_EQ(told, "t01t2removed ");
}

TEST_F(ElementsTest, ATimelineDecidesHowLongAnElementOpens) {
  const auto element = UIElement::Create<UIElement>(Stage(R"(<TimelineDirector name="Film" timeline="Common/Window">
                                                              <Node name="Root"/></TimelineDirector>)"));
  Pass(0.1);
  EXPECT_FALSE(element->IsNormalState());
  EXPECT_NE(stage->Find("Root")->LocalScale().x, 1);
  Pass(0.3);
  EXPECT_TRUE(element->IsNormalState());
  EXPECT_EQ(stage->Find("Root")->LocalScale().x, 1);
  EXPECT_EQ(element->DirectorPlay("Test/Clips"), 0.5f);
  element->OnClose();
  EXPECT_FALSE(stage) << "without an animator it goes at once";
}

TEST_F(ElementsTest, AHolderHearsOfFramesWhileItIsShownAndOfItsNodesEnd) {
  struct Row : TransformHolder {
    using TransformHolder::TransformHolder;
    void Update() override { told += "u"; }
    void OnDestroy() override { told += "d"; }
  };
  Row row(Stage(R"(<Node name="Row"/>)"));
  // A temporary holder on the same node, which ends with this statement. Its update must end with
  // it, or the first frame would write a second "u".
  Row(stage).EnableUpdate();  // which is gone before the first frame
  row.EnableUpdate();
  row.DisableUpdate();
  row.EnableUpdate();
  // Enabled twice in a row, the holder still hears of a frame once.
  row.EnableUpdate();
  row.EnableDestroy();
  Engine::Step(0.01);
  row.Hide();
  Engine::Step(0.01);
  stage->Destroy();
  Engine::Step(0.01);
  EXPECT_EQ(told, "ud");
}

TEST_F(ElementsTest, TheSchedulerSkipsNobodyAndKeepsItsBeats) {
  struct Beat : IUpdateable {
    void Update() override { told += "b"; }
  } beat;
  // Hooked twice, the beat still comes once each time.
  for (int twice = 0; twice < 2; ++twice) UpdateScheduler::Instance().HookSecondUpdate(&beat);
  for (int frame = 0; frame < 7; ++frame) {
    told += ".";
    Engine::Step(0.3);
  }
  // The first beat comes in the first frame. The next is due after one second, which is reached
  // four frames later, at 4 * 0.3 = 1.2 s.
  EXPECT_EQ(std::exchange(told, ""), ".b....b..");
  // Taken out before the next part, where a beat would mix its "b" into the text.
  UpdateScheduler::Instance().UnhookUpdate(&beat);

  SimpleUpdater first, second;
  std::optional<SimpleUpdater> third;
  // Changes the list while it is being gone through: the first updater leaves and a third one
  // joins.
  first.BindingUpdateAction([&] {
    first.StopUpdater();
    third.emplace().BindingUpdateAction([](SimpleUpdater& own) { told += ToText(own.GetAccumulateTime()); });
  });
  second.BindingUpdateAction([] { told += "second "; });
  Engine::Step(0.25);
  // The third has already run in the frame in which it was added, after the second and with 0.25 s
  // on its count. Destroyed here, it must not be called in the next frame.
  third.reset();
  Engine::Step(0.25);
  EXPECT_EQ(told, "second 0.25second ");
}

}  // namespace
