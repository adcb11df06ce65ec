/*
 * Drives the widgets through whole frames on a small stage written as markup, and checks what a
 * player or a tool would notice. Time moves on only through Pass, PassUntil, Engine::Step and the
 * Pointer calls, so their order and lengths are part of what each test says.
 */
#include "engine/draw/Pictures.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/io/Files.h"
#include "engine/testing/LogRecorder.h"
#include "library/widgets/Display.h"
#include "library/widgets/PhotoGraphBuilder.h"
#include "library/widgets/Touch.h"
#include "library/widgets/myHelp.h"
#include "ui/StageFixture.h"

namespace {

using WidgetsTest = StageTest;

TEST_F(WidgetsTest, MarksKeepTheirSizeWhileTheirParentGrowsFromNothing) {
  Stage(R"(<Node name="Card"><KeepScale name="Mark"/><KeepScaleAndPosition name="Arrow" position="10 0"/></Node>)");
  // At scale 0 a plain 1 / scale would be infinite, so each pass checks for a finite number. At 2
  // the marks need 1 / 2 = 0.5, and the arrow's 10 becomes 5.
  for (const float scale : {0.0f, 2.0f}) {
    stage->SetLocalScale({scale, scale, 1});
    Pass(0.05);
    EXPECT_TRUE(std::isfinite(stage->Find("Arrow")->LocalScale().x));
  }
  EXPECT_EQ(stage->Find("Mark")->LocalScale(), Vec3(0.5f, 0.5f, 1));
  EXPECT_EQ(stage->Find("Arrow")->LocalScale(), Vec3(0.5f, 0.5f, 1));
  EXPECT_EQ(stage->Find("Arrow")->LocalPosition(), Vec3(5, 0));
}

TEST_F(WidgetsTest, WhatIsOffTheScreenHidesAndGivesItsCellAway) {
  Stage(R"(<Node name="Map">
             <UIRenderVisible name="A" size="100"><UIReuseable/><Node name="RenderNode"/></UIRenderVisible>
             <UIReuseable name="B" size="60" position="900 0"/><Node name="Cell" active="false"/>
           </Node>)");
  std::vector<Ref<Node>> cells;
  for (auto* user : stage->AllBelow<UIReuseable>())
    user->Init(stage->Find("Cell"), {-1, -1, 2, 2}, [&](Ref<Node> cell) { cells.push_back(cell); });
  Pass(0.2);
  EXPECT_TRUE(stage->Find("A/RenderNode")->Active());
  stage->SetAnchoredPosition({-900, 0});
  Pass(0.2);
  // The callback ran once for A and once for B. Both entries equal B's cell because the single
  // Cell node has moved from one to the other.
  EXPECT_EQ(cells, std::vector(2, stage->Find("B/Cell")));
  EXPECT_FALSE(stage->Find("A/RenderNode")->Active());
  stage->Find("A")->Get<UIRenderVisible>()->ForceActive();
  // ForceActive outlasts 4.9 seconds off the screen, but not the 5.1 reached after the next Pass.
  EXPECT_FALSE(PassUntil([&] { return !stage->Find("A/RenderNode")->Active(); }, 4.9));
  Pass(0.2);
  EXPECT_FALSE(stage->Find("A/RenderNode")->Active());
}

TEST_F(WidgetsTest, LettersStandOnTheirArc) {
  Stage(R"(<Text name="Title" text="ÄBCDEF"><CircleText/></Text>)");
  Pass(0.05);
  stage->Get<Text>()->SetText("Ä<b>B </b>C");
  Pass(0.05);
  std::string letters;
  for (auto* letter : stage->Find("Letters")->AllBelow<Text>(false))
    letters += Format("{0}{1:F0} ", {letter->text, std::abs(letter->GetNode()->LocalPosition().x)});
  // The second text is shorter than the first, so left-over letters must not show up. The blank
  // gets no letter, the bold tag stays with its B, and 50, 35 and 0 are 50 times the cosine of 0,
  // 45 and 90 degrees.
  EXPECT_EQ(letters, "Ä50 <b>B35 C0 ");
}

TEST_F(WidgetsTest, TemplatesNameTheirPartsSortTheirSpritesAndMoveAlongCurves) {
  Stage(R"(<Canvas name="Top" order="10" ownOrder="true">
             <UIDataCtrl keys="spark, bee, spark" values="Spark, Bee, Bee"/><ParticalOrderInLayer/>
             <SpriteRenderer name="Spark" order="2" position="100 0"/>
             <AnimCurvePlayer name="Bee" targetTransform="Spark" TimeAnimationCurve="0 0, 0.5 0.8, 1 1.2"/>
           </Canvas>)");
  auto& parts = stage->Get<UIDataCtrl>()->uiComponentDict;
  // The key "spark" comes twice, and its first value wins.
  EXPECT_EQ(parts.at("spark"), stage->Find("Spark")->Get<SpriteRenderer>());
  const auto bee = parts.at("bee")->Get<AnimCurvePlayer>();
  stage->Get<Canvas>()->SetOrder(20);
  bee->isPlay = true;
  Engine::Step(0.25);
  // The canvas's 20 plus the sprite's own 2.
  EXPECT_EQ(parts.at("spark")->Get<Graphic>()->order, 22);
  // Halfway to the key at 0.5 the curve gives 0.4, which is 40 of the 100 pixels.
  EXPECT_NEAR(bee->GetNode()->LocalPosition().x, 40, 0.01);
  Pass(0.6);
  // The curve would give about 1.08 by now, yet the node must stop at its target.
  EXPECT_NEAR(bee->GetNode()->LocalPosition().x, 100, 0.01);
  EXPECT_FALSE(bee->isPlay);
}

TEST_F(WidgetsTest, ALongPressLastsUntilTheFingerLeaves) {
  int presses = 0;
  Stage(R"(<TouchArea name="Zoom" size="100"><ButtonLongPress/></TouchArea>)")->Get<ButtonLongPress>()->onPress +=
      [&] { ++presses; };
  Pointer::Down(Spot({}));
  Pointer::MoveTo(Spot({20, 0}), 9 * Pointer::kFrame);
  Pointer::MoveTo(Spot({200, 0}));
  Pointer::MoveTo(Spot({}), 0.2);
  // Nine frames of the short slide and one more. Coming back without a new Down adds none.
  EXPECT_EQ(presses, 10);
}

TEST_F(WidgetsTest, ATapThatSlipsStillClicksEveryButtonUnderIt) {
  Stage(R"(<CKScrollView name="Map" size="600" content="Content"><Node name="Content" size="900">
             <CKEmptyButton name="Low" size="600"/><CKEmptyButton name="High" size="600"/></Node></CKScrollView>)");
  int clicks = 0;
  for (auto* button : stage->AllBelow<CKEmptyButton>()) button->OnPointClick += [&] { ++clicks; };
  // The rows are too short, slipped within 120 pixels, slipped too far, and long but still: a tap
  // has no upper time limit. Two buttons overlap, hence 2.
  for (const auto& [seconds, pixels, wanted] :
       {std::tuple{0.01, 0.0f, 0}, {0.2, 100.0f, 2}, {0.2, 130.0f, 0}, {1.5, 0.0f, 2}}) {
    Pointer::Drag(Spot({}), Spot({}) + Vec2(0, pixels), seconds);
    EXPECT_EQ(std::exchange(clicks, 0), wanted) << seconds << " s, " << pixels << " pixels";
  }
}

TEST_F(WidgetsTest, APhotographShowsWhatAHiddenCameraSees) {
  auto* camera = Node::Create("Camera")->Add<Camera>();
  camera->GetNode()->SetActive(false);
  camera->GetNode()->SetPosition({5000, 0});
  camera->background = {1, 0, 0, 1};
  camera->target = std::make_shared<Texture>();
  camera->target->width = 3;
  camera->target->height = 2;
  PhotoGraphBuilder builder(camera, PhotoGraphBuilder::PNG);
  // Six pixels for 3 x 2, with red in the lowest byte and alpha in the highest.
  EXPECT_EQ(Pictures::Decode(builder.CamCapture())->pixels, std::vector<std::uint32_t>(6, 0xff0000ff));
  EXPECT_FALSE(camera->GetNode()->Active());
  builder.SetImageFormat(PhotoGraphBuilder::TGA);
  // Bytes 12 to 17 end the TGA header: width 3, height 2, 32 bits, and 8 alpha bits with the
  // origin at the top left. Then a red pixel starts, blue first. The length is given because the
  // text contains zeros.
  EXPECT_EQ(builder.CamCapture().substr(12, 10), std::string("\3\0\2\0\x20\x28\0\0\xff\xff", 10));
  LogRecorder log;
  camera->GetNode()->Destroy();
  EXPECT_EQ(builder.CamCapture(), "");
}

TEST_F(WidgetsTest, ToolsFindTheNearestFileAndWriteNoneOutsideTheirFolder) {
  LogRecorder log;
  const auto folder = Files::DataFolder() + "/tool";
  for (auto* name : {"a/Note.txt", "Note.txt", "note.txt.meta"}) EXPECT_TRUE(myHelp::CreateFile(folder, name, "hi"));
  EXPECT_FALSE(myHelp::CreateFile(folder, "../note.txt", "hi"));
  EXPECT_EQ(myHelp::GetAllFile(folder), (std::vector{folder + "/note.txt", folder + "/a/note.txt"}));
  EXPECT_EQ(Files::Read(myHelp::FindAndGetFilePath("note.txt", folder)), "hi\n");
  EXPECT_TRUE(myHelp::GetAllDirectory(folder + "/nowhere").empty());
  // One error from the path with "..", one from the missing folder.
  EXPECT_EQ(log.errors, 2);
}

}  // namespace
