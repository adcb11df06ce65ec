/*
 * Builds scenes from XML held in strings and checks the nodes, the log and the animation that come
 * of them. The fixture is itself the source of assets: a test fills `files` before it calls
 * Create, and what a template names comes back through Load. Mistakes are read from the recorded
 * log, and time moves on when a test calls Engine::Step.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Template.h"
#include "engine/testing/LogRecorder.h"
#include "engine/ui/Canvas.h"

namespace engine {
namespace {

// Its fields cover the kinds of value that attributes are read into: a colour, an enum by its
// word, a list, and references to a node and to a component.
struct Lamp : Component {
  enum Shape { Round, Long };
  Color color;
  Shape shape = Round;
  std::vector<int> hours;
  Ref<Node> post;
  Ref<CanvasGroup> shade;
  FIELDS(Lamp, color, shape, hours, post, shade)
};

// A small game's content: templates and a look, by name.
class TemplateTest : public testing::Test, AssetSource {
 protected:
  // Lamp has to be registered before a template names it, or its element is reported as an unknown
  // component.
  TemplateTest() {
    RegisterEngineComponents();
    Components::Register<Lamp>();
    SetAssetSource(this);
  }
  // This body runs before the members are destroyed, so the source is unset while the `files` that
  // Load reads still exist.
  ~TemplateTest() override {
    SetAssetSource(nullptr);
    Engine::Shutdown();
  }
  // A name that isn't in `files` gives null, which the test of a missing template relies on. The
  // path is also the file name in reports, hence "Loop:1" there.
  std::shared_ptr<Asset> Load(std::string_view path, std::string_view kind) override {
    const auto xml = files.find(path);
    if (xml == files.end()) return nullptr;
    if (kind == Look::kAsset) return ParseLook(xml->second, path);
    return ParseTemplate(xml->second, path);
  }
  // The result is used without a check for null, so broken XML must give a template too.
  Node* Create(std::string_view xml) { return ParseTemplate(xml, "Test.xml")->Create(); }

  std::map<std::string, std::string, std::less<>> files;
  LogRecorder log;
};

TEST_F(TemplateTest, ANodeIsWhatItsElementSays) {
  // Tall takes the colour from Warm but replaces its size, so the height is 90 and not 40.
  files["Look"] = R"(<Look><Color name="honey" value="#ffcc00"/>
      <Style name="Warm" color="@honey" size="30 40"/><Style name="Tall" style="Warm" size="30 90"/></Look>)";
  auto* street = Create(R"(
      <Node name="Street" size="400 200">
        <Lamp name="Lamp" anchors="top wide" position="3 -5" rotation="90" style="Tall"
              shape="Long" hours="7, 22" post="Lamp/Post" shade="Lamp/Shade">
          <CanvasGroup alpha="0.5"/>
          <Node name="Post" active="false"/>
          <CanvasGroup name="Shade"/>
        </Lamp>
      </Node>)");
  EXPECT_EQ(log.lines, "");
  const auto lamp = street->Find("Lamp")->Get<Lamp>();
  EXPECT_EQ(lamp->color.Print(), "#ffcc00ff");
  EXPECT_EQ(lamp->shape, Lamp::Long);
  EXPECT_EQ(lamp->hours, (std::vector{7, 22}));
  EXPECT_EQ(lamp->post, street->Find("Lamp/Post"));
  EXPECT_EQ(lamp->shade->GetNode()->Name(), "Shade");
  EXPECT_EQ(lamp->Get<CanvasGroup>()->alpha, 0.5f);
  EXPECT_FALSE(lamp->post->Active());
  // The anchors stretch the lamp over the street's 400, and the style's width of 30 is added to
  // that.
  EXPECT_EQ(lamp->GetNode()->Size(), Vec2(430, 90)) << "as wide as the street and 30 more";
  EXPECT_EQ(lamp->GetNode()->AnchoredPosition(), Vec2(3, -5));
}

TEST_F(TemplateTest, ACopyOfATemplateCanBeChanged) {
  files["Look"] = R"(<Look><Style name="Hot" hours="1"/></Look>)";
  files["Lantern"] = R"(<Lamp name="Lantern" size="10"><Lamp name="Bulb" shape="Long" post="Bulb"/></Lamp>)";
  auto* gate = Create(R"(
      <Use template="Lantern" name="Gate" Bulb.color="#ff0000">
        <Use template="Lantern" name="Left" shape="Long" Bulb.name="Flame" Bulb.style="Hot"/>
        <Lamp name="Bulb" hours="9"><Node name="Wire"/></Lamp>
      </Use>)");
  EXPECT_EQ(log.lines, "");
  ASSERT_EQ(gate->Children().size(), 2u) << "the bulb went on, Left is new";
  const auto bulb = gate->Find("Bulb")->Get<Lamp>();
  EXPECT_EQ(bulb->color.Print(), "#ff0000ff");
  EXPECT_EQ(bulb->shape, Lamp::Long);
  EXPECT_EQ(bulb->hours, std::vector{9});
  // The reference was written as "Bulb" in Lantern. It is found from the copy's root, whatever
  // name that root has been given.
  EXPECT_EQ(bulb->post, gate->Find("Bulb"));
  EXPECT_TRUE(gate->Find("Bulb/Wire"));
  EXPECT_EQ(gate->Find("Left")->Get<Lamp>()->shape, Lamp::Long);
  EXPECT_EQ(gate->Find("Left/Flame")->Get<Lamp>()->hours, std::vector{1});
}

TEST_F(TemplateTest, MistakesAreReportedWithTheirLineAndTheRestLoads) {
  files["Loop"] = R"(<Node name="Loop"><Use template="Loop" name="Again"/></Node>)";
  auto* street = Create(R"(<Node name="Street" sise="4">
      <Lamp name="A" shape="Square" hours="x" color="@none" style="Fancy"/>
      <Lantern name="B" post="C"/>
      <Lamp name="C" post="Nowhere" shade="A"/>
      <Lamp><Node name="Lost"/></Lamp>
      <Use template="Missing" name="D" position="1 x"/>
      <Use template="Loop" name="E"/>
      </Node>)");
  // A to E each leave a node, even with an unknown component or template. The nameless Lamp leaves
  // none, and Lost goes with it.
  EXPECT_EQ(street->Children().size(), 5u);
  for (auto* mistake :
       {"Test.xml:1: Street has no field 'sise'",
        "Test.xml:2: shape=\"Square\" can't be read: it is one of Round, Long", "Test.xml:2: hours=\"x\" can't be read",
        "Test.xml:2: there is no colour '@none'", "Test.xml:2: there is no style 'Fancy'",
        "Test.xml:3: there is no component 'Lantern'", "Test.xml:4: there is no node 'Nowhere'",
        "Test.xml:4: 'A' has no such component", "Test.xml:5: <Lamp> needs a name to have children",
        "Test.xml:6: there is no template 'Missing'", "Test.xml:6: position=\"1 x\" can't be read",
        "Loop:1: 'Loop' uses itself"})
    EXPECT_NE(log.lines.find(mistake), std::string::npos) << mistake << "\nis missing in\n" << log.lines;
  // Without this, lines from the first template would stay among those searched next.
  log.lines.clear();
  Create("<Node name='Half'>\n<Node name='Whole'/>\n<Nod");
  EXPECT_NE(log.lines.find("Test.xml:3: this is no XML"), std::string::npos) << log.lines;
}

TEST_F(TemplateTest, AnimatorsPlayTheirClips) {
  auto* box = Create(R"(
      <Node name="Box">
        <Animator>
          <Clip name="open">
            <position node="Lid" keys="0 0 0, 1 0 40 Linear"/>
            <active node="Gift" keys="0 false, 0.5 true"/>
            <Mark time="0.5" name="gift"/>
          </Clip>
          <Clip name="shake" loop="true"><rotation keys="0 0, 1 90 Linear"/><Mark time="0.5" name="knock"/></Clip>
        </Animator>
        <Node name="Lid"/><Node name="Gift"/>
      </Node>)");
  const auto animator = box->Get<Animator>();
  std::string heard;
  animator->onEvent += [&](auto& mark) { heard += mark + " "; };
  EXPECT_FALSE(box->Find("Gift")->Active()) << "the first state begins with its node";
  EXPECT_EQ(animator->Length("open"), 1);
  EXPECT_EQ(animator->Length("close"), 1) << "a missing clip counts as a second";

  Engine::Step(0.25);
  // A quarter of the linear way from 0 to 40.
  EXPECT_EQ(box->Find("Lid")->LocalPosition().y, 10);
  Engine::Step(0.25);
  EXPECT_TRUE(box->Find("Gift")->Active());
  // Runs far past the end of a clip that doesn't loop: progress stays at 1 and the mark isn't
  // heard again.
  Engine::Step(2);
  EXPECT_EQ(animator->Progress(), 1);
  EXPECT_EQ(heard, "gift ");

  animator->Play("shake");
  // Nine steps make 2.25 seconds: the mark at 0.5 is passed in the first two rounds, and a quarter
  // of the third turns the box by 22.5 of 90 degrees.
  for (int i = 0; i < 9; ++i) Engine::Step(0.25);
  EXPECT_EQ(heard, "gift knock knock ");
  EXPECT_NEAR(box->LocalRotation().Euler().z, 22.5f, 0.01f);
  // No clip has this name, so the one that plays goes on.
  animator->Play("sing");
  EXPECT_EQ(animator->Current(), "shake");

  box->SetActive(false);
  Engine::Step(0.25);
  box->SetActive(true);
  EXPECT_EQ(animator->Current(), "open") << "showing begins anew";
  // The second argument starts the clip at its end, so the lid is at 40 without a step.
  animator->Play("open", 1);
  EXPECT_EQ(box->Find("Lid")->LocalPosition().y, 40);
}

}  // namespace
}  // namespace engine
