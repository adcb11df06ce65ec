/*
 * Plays simulated fingers, keys, wheel turns and frames to toggles, sliders, bars, input fields,
 * carousels, layout groups and scroll areas, and checks the values and places that come out. The
 * fixtures build a canvas with plain panels, centred unless a test moves them, so the expected
 * numbers can be worked out from the panel sizes alone. A test that feeds input steps the engine
 * before it reads the result, and motion that takes time is given whole frames to end. The engine
 * is shut down after each test, so the next one begins with a new canvas.
 */
#include <gtest/gtest.h>

#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Pointer.h"
#include "engine/ui/Carousel.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Scroll.h"

namespace engine {
namespace {

struct ControlsTest : testing::Test {
  Node* canvas = Node::Create("Canvas");
  ControlsTest() { canvas->Add<Canvas>(); }
  ~ControlsTest() override { Engine::Shutdown(); }

  static Node* Panel(const char* name, Node* parent, Vec2 size) {
    auto* node = Node::Create(name, parent);
    node->SetSize(size);
    node->Add<TouchArea>();
    return node;
  }
  // Layout units from the middle of the screen, which has one pixel for each.
  static Vec2 At(float x, float y) { return Screen::Size() / 2 + Vec2(x, y); }
  // Runs whole frames, so a time that is no multiple of a frame is rounded up: the last step is a
  // full one even if only a part of it was left.
  static void Pass(double seconds) {
    for (; seconds > 0; seconds -= Pointer::kFrame) Engine::Step(Pointer::kFrame);
  }
};

TEST_F(ControlsTest, OneToggleOfAGroupIsOn) {
  std::vector<Toggle*> toggles;
  for (int i = 0; i < 3; ++i) {
    auto* node = Panel("Toggle", canvas, {50, 50});
    // At 60 units apart and 50 wide the toggles don't overlap, so each press reaches just one of
    // them.
    node->SetAnchoredPosition({static_cast<float>(i) * 60, 0});
    toggles.push_back(node->Add<Toggle>());
    toggles[static_cast<std::size_t>(i)]->mark = Node::Create("Mark", node);
  }
  // The third toggle stays without a group. It is the counterpart: it switches on beside a tab,
  // and a second press switches it off again.
  toggles[0]->group = toggles[1]->group = "tabs";
  // Gives one digit for each toggle in the order of creation, so "010" means that only the second
  // is on. On the way it checks that a toggle which is on shows its mark.
  auto state = [&] {
    std::string on;
    for (auto* toggle : toggles) {
      EXPECT_TRUE(!toggle->on || toggle->mark->Active());
      on += toggle->on ? '1' : '0';
    }
    return on;
  };
  auto press = [&](std::size_t i) {
    Pointer::Press(toggles[i]->GetNode());
    return state();
  };
  EXPECT_EQ(press(0), "100");
  EXPECT_EQ(press(1), "010");
  EXPECT_EQ(press(1), "010") << "a tab is never left without a page";
  EXPECT_EQ(press(2), "011");
  EXPECT_EQ(press(2), "010");
}

TEST_F(ControlsTest, ASliderFollowsTheFingerAndKeepsItsRange) {
  auto* node = Panel("Slider", canvas, {200, 20});
  auto* slider = node->Add<Slider>();
  slider->fill = node->Add<Image>();
  slider->handle = Panel("Handle", node, {20, 20});
  slider->SetRange(0, 10);
  std::string told;
  slider->onChanged += [&](float value) { told += std::to_string(static_cast<int>(value)) + " "; };
  // This press lands in the middle, which would be 5, yet nothing is told because a slider starts
  // out not interactable.
  Pointer::Press(At(0, 0));
  EXPECT_EQ(slider->value, 0) << "it only shows a progress";
  slider->interactable = slider->whole = true;
  // The slider reaches from -100 to 100, so -62 is 38 / 200 = 0.19 of the way, or 1.9 of 10, which
  // becomes 2 as a whole number. The drag then gives 5 in the middle and stops at 10 although the
  // finger goes on beyond the end, and -5 is raised to 0.
  Pointer::Press(At(-62, 0));
  Pointer::Drag(At(0, 0), At(300, 0), 0);
  slider->SetValue(-5);
  EXPECT_EQ(told, "2 5 10 0 ");
  slider->SetValue(3);
  EXPECT_FLOAT_EQ(slider->fill->amount, 0.3f);
  // 3 of 10 is 0.3 of the width of 200, counted from the left end: -100 + 60 = -40.
  EXPECT_FLOAT_EQ(slider->handle->LocalPosition().x, -40);
}

TEST_F(ControlsTest, AScrollBarMovesItsHandle) {
  auto* node = Panel("Bar", canvas, {20, 400});
  auto* bar = node->Add<ScrollBar>();
  bar->vertical = true;
  bar->handle = Panel("Handle", node, {});
  bar->Set(0.5f, 0.25f);
  // A quarter of the bar's 400 is 100. That leaves the handle 300 to travel, so the 75 units of
  // the next drag add 75 / 300 = 0.25 to the value of 0.5.
  EXPECT_EQ(bar->handle->Size(), Vec2(20, 100));
  Pointer::Drag(At(0, 0), At(0, 75));
  EXPECT_FLOAT_EQ(bar->value, 0.75f);
  Pointer::Drag(At(0, 0), At(0, -500));
  EXPECT_EQ(bar->value, 0);
}

struct FieldTest : ControlsTest {
  // The order of these two matters: members are made as they are declared, and the field is added
  // to the node above it.
  Node* node = Panel("Name", canvas, {300, 50});
  InputField* field = node->Add<InputField>();
  FieldTest() { field->text = Panel("Text", node, {300, 50})->Add<Text>(); }
};

TEST_F(FieldTest, AFieldTakesWhatIsTypedWhileItHasTheFocus) {
  field->limit = 5;
  // Refuses letters beyond the 16-bit range, such as the cat below, while é and ë pass.
  field->accepts = [](char32_t letter) { return letter < 0x10000; };
  std::string sent;
  field->onSubmit += [&](const std::string& value) { sent = value; };
  auto type = [&](const char* text) {
    Input::FeedText(text);
    Engine::Step(0.01);
    return field->Value();
  };
  // Nothing has pressed the field yet, so what is typed goes past it.
  EXPECT_EQ(type("ab"), "");
  Pointer::Press(node);
  EXPECT_EQ(type("zoé🐱\n"), "zoé");
  Input::FeedKey("Backspace");
  // Backspace takes the é before the new letters arrive, which leaves "zo" and room for three of
  // the five. The limit counts letters and not bytes: ë is one letter, though it takes two bytes
  // in UTF-8.
  EXPECT_EQ(type("ëland"), "zoëla");
  Input::FeedKey("Return");
  EXPECT_EQ(type("x"), "zoëla");
  EXPECT_EQ(sent, "zoëla");
  Pointer::Press(node);
  // This point lies outside the field, which reaches only 150 to the side and 25 up, so the press
  // takes the focus away. The text shown must then be the bare value, without a trace of the
  // caret.
  Pointer::Press(At(300, 300));
  EXPECT_FALSE(field->Focused());
  EXPECT_EQ(field->text->text, "zoëla");
}

TEST_F(FieldTest, ASyllableCountsBeforeItIsDecidedAndIsWrittenOnce) {
  Pointer::Press(node);
  Input::FeedText("!");
  Input::FeedKey("Home");
  // Plays one turn of an input method: the open syllable is withdrawn, what has been decided comes
  // as ordinary text, and a new syllable is opened. The order matters, since the decided letters
  // take the place of the open ones.
  auto compose = [&](const char* decided, const char* open) {
    Input::FeedComposition("");
    Input::FeedText(decided);
    Input::FeedComposition(open);
    Engine::Step(0.01);
    return field->text->text;
  };
  EXPECT_EQ(compose("", "하"), "하!");
  // The open syllable is replaced and not added to: 한 takes the place of 하, before the "!" that
  // stands behind the caret.
  EXPECT_EQ(compose("", "한"), "한!");
  EXPECT_EQ(compose("한", "그"), "한그!");
  // The space arrives while 그 is still open, and only afterwards is 그 handed over as decided. It
  // already stands in the text, so it must be neither written a second time nor put behind the
  // space.
  for (auto* key : {"Left Shift", "Space"}) Input::FeedKey(key);
  Input::FeedText(" ");
  EXPECT_EQ(compose("그", "글"), "한그 글!") << "the space comes first";
  Input::FeedKey("Return");
  // The same again with Return: the last syllable is handed over after the key, and the value must
  // still hold it once.
  Input::FeedText("글");
  Engine::Step(0.01);
  EXPECT_EQ(field->Value(), "한그 글!");
}

TEST_F(FieldTest, KeysMoveTheCaretWhichStaysInSight) {
  Pointer::Press(node);
  // Each key is followed by the next digit, which shows where the caret has gone. After Home the 1
  // leads to "1ab"; Delete then takes the a behind the caret and 2 makes "12b"; Right steps over
  // the b, so 3 comes last.
  const std::pair<const char*, const char*> steps[] = {{"Home", "1ab"},   {"Delete", "12b"},      {"Right", "12b3"},
                                                       {"Left", "12b43"}, {"Backspace", "12b53"}, {"End", "12b536"}};
  Input::FeedText("ab");
  char digit = '1';
  for (auto& [key, value] : steps) {
    Input::FeedKey(key);
    Input::FeedText({&digit, 1});
    Engine::Step(0.01);
    EXPECT_EQ(field->Value(), value) << key;
    ++digit;
  }
  // Adds 280 letters, far more than a field of 300 by 50 can show at once. The caret's place is
  // turned into the field's own coordinates and must lie within its rectangle at both ends of the
  // text.
  for (int i = 0; i < 20; ++i) Input::FeedText("several lines ");
  for (auto* key : {"Home", "End"}) {
    Input::FeedKey(key);
    Engine::Step(0.01);
    EXPECT_TRUE(node->LocalRect().Contains(node->ToLocal(field->text->Find("Caret")->Position()))) << key;
  }
}

TEST_F(ControlsTest, ACarouselComesToRestOnAChild) {
  auto* node = Panel("Carousel", canvas, {600, 300});
  for (int i = 0; i < 4; ++i) Panel("Child", node, {100, 100});
  auto* carousel = node->Add<Carousel>();
  // The pull to the left brings on the next child. After a second it rests exactly in the middle,
  // and the one before it lies lower.
  Pointer::Drag(At(0, 0), At(-260, 0));
  EXPECT_EQ(carousel->Selected(), 1);
  Pass(1);
  EXPECT_EQ(node->Children()[1]->AnchoredPosition(), Vec2());
  EXPECT_LT(node->Children()[0]->AnchoredPosition().y, 0);
  // An index beyond the last child selects the last one, here 3.
  carousel->Select(9);
  Pass(1);
  EXPECT_EQ(node->Children()[3]->AnchoredPosition(), Vec2());
}

// --- Layout ---

TEST_F(ControlsTest, LinesShareTheirRoom) {
  // The row is 400 wide with 10 at each side and 10 between two children, so they share 370.
  // Stretched, 60 and 120 leave 190 over, 95 for each: 155 and 215. With one flexible child that
  // one gets the whole 190: 250 and 120. Two that want 370 each are 370 too wide together and
  // shrink by half, to 185.
  struct {
    const char* what;
    Corner align;
    bool control, expand;
    std::vector<float> preferred, flexible;
    std::vector<float> lefts, widths;
  } cases[] = {
      {"as they are", Corner::UpperLeft, false, false, {}, {}, {10, 120}, {100, 100}},
      {"in the middle", Corner::UpperCenter, false, false, {}, {}, {95, 205}, {100, 100}},
      {"spread", Corner::UpperLeft, false, true, {}, {}, {10, 205}, {100, 100}},
      {"spread, each in the middle", Corner::UpperCenter, false, true, {}, {}, {52.5f, 247.5f}, {100, 100}},
      {"stretched", Corner::UpperLeft, true, true, {60, 120}, {}, {10, 175}, {155, 215}},
      {"one flexible", Corner::UpperRight, true, false, {60, 120}, {1, 0}, {10, 270}, {250, 120}},
      {"too wide", Corner::UpperLeft, true, false, {370, 370}, {}, {10, 205}, {185, 185}},
  };
  for (auto& test : cases) {
    SCOPED_TRACE(test.what);
    auto* row = Panel("Row", canvas, {400, 100});
    auto* line = row->Add<LineGroup>();
    line->left = line->right = line->spacing = 10;
    line->align = test.align;
    line->controlWidth = test.control;
    line->expandWidth = test.expand;
    for (std::size_t i = 0; i < 2; ++i) {
      auto* child = Panel("Child", row, {100, 50});
      // A hidden child follows each visible one and must take neither room nor spacing. That is
      // why the checks below read every second child.
      Panel("Hidden", row, {100, 50})->SetActive(false);
      auto* element = child->Add<LayoutElement>();
      if (!test.preferred.empty()) element->preferredWidth = test.preferred[i];
      if (!test.flexible.empty()) element->flexibleWidth = test.flexible[i];
    }
    Engine::Step(0.01);
    for (std::size_t i = 0; i < 2; ++i) {
      auto* child = row->Children()[i * 2];
      // Turns the child's middle, counted from the middle of the row, into its left edge counted
      // from the row's left edge: minus half its own width, plus half of the row's 400.
      EXPECT_FLOAT_EQ(child->LocalPosition().x - child->Size().x / 2 + 200, test.lefts[i]);
      EXPECT_FLOAT_EQ(child->Size().x, test.widths[i]);
    }
    row->Destroy();
  }
}

TEST_F(ControlsTest, AListGrowsWithItsRowsAndTheirTexts) {
  auto* list = Panel("List", canvas, {300, 0});
  auto* column = list->Add<LineGroup>();
  column->vertical = column->controlWidth = column->expandWidth = true;
  column->spacing = 5;
  list->Add<FitContent>()->height = true;
  auto addRow = [&] {
    // The rows start with no width and get their 300 from the column. Widths must be settled
    // before heights: at width 0 the grid would have one column and want 10 + 4 * 40 = 170 instead
    // of 10 + 2 * 40 = 90.
    auto* row = Panel("Row", list, {0, 0});
    row->Add<FitContent>()->height = true;
    auto* grid = row->Add<GridGroup>();
    grid->cell = {100, 40};
    grid->top = 10;
    for (int i = 0; i < 4; ++i) Panel("Cell", row, {0, 0});
    return row;
  };
  addRow();
  auto* second = addRow();
  Engine::Step(0.01);
  // Two rows of 90 and the spacing of 5 make 185. The second row begins at 95, and its middle lies
  // 45 further down, at -140.
  EXPECT_EQ(list->Size(), Vec2(300, 185)) << "three cells fit into a row of the grid";
  EXPECT_EQ(second->Size(), Vec2(300, 90));
  EXPECT_EQ(second->AnchoredPosition(), Vec2(150, -140));
  EXPECT_EQ(second->Children()[3]->AnchoredPosition(), Vec2(50, -70));

  canvas->SetActive(false);
  addRow();
  Layout::RebuildNow(list);
  // Three rows of 90 and two gaps of 5, without an engine step in between.
  EXPECT_EQ(list->Size().y, 280) << "at once, and while it is hidden";
}

TEST_F(ControlsTest, TheLastRowOfAGridMayBeAlignedByItself) {
  auto* node = Panel("Grid", canvas, {300, 100});
  auto* grid = node->Add<GridGroup>();
  grid->align = Corner::Middle;
  grid->cell = {100, 40};
  for (int i = 0; i < 4; ++i) Panel("Cell", node, {0, 0});
  for (bool alignsRows : {false, true}) {
    grid->alignsRows = alignsRows;
    Layout::RebuildNow(node);
    EXPECT_EQ(node->Children()[0]->AnchoredPosition().x, 50);
    // Three cells fill the first row, and the fourth is alone in the second. Aligned with the
    // whole block it stays under the first cell, at 50; aligned by itself it moves to the middle
    // of the 300, at 150.
    EXPECT_EQ(node->Children()[3]->AnchoredPosition().x, alignsRows ? 150 : 50);
  }
}

// --- Scrolling ---

struct ScrollTest : ControlsTest {
  Node* view = Panel("View", canvas, {300, 400});
  Node* content = Panel("Content", view, {300, 1000});
  ScrollArea* area = view->Add<ScrollArea>();
  ScrollTest() {
    // Ties the top of the content to the top of the view, so an offset of 0 shows its beginning
    // and 1000 - 400 = 600 its end.
    content->SetLayout({{0.5f, 1}, {0.5f, 1}, {0.5f, 1}, {}, {300, 1000}});
    area->content = content;
  }
};

TEST_F(ScrollTest, ContentFollowsTheFingerRollsOnAndComesBack) {
  int pressed = 0;
  content->Add<Button>()->sinks = false;
  content->Get<Button>()->onClick += [&] { ++pressed; };
  Pointer::Down(At(0, 0));
  // The first 20 units only turn the press into a drag. The offset counts from there, so 120 gives
  // 100, and the 50 sideways are ignored.
  Pointer::MoveTo(At(0, 20));
  Pointer::MoveTo(At(50, 120), 0.1);
  EXPECT_EQ(area->Offset(), Vec2(0, 100)) << "from where the drag began, and only upwards";
  Pointer::Up();
  Pass(0.1);
  EXPECT_GT(area->Offset().y, 120) << "it rolls on";
  Pointer::Down(At(0, 0));
  const float caught = area->Offset().y;
  Pass(0.1);
  EXPECT_EQ(area->Offset().y, caught) << "until it is touched";
  Pointer::Up();
  EXPECT_EQ(pressed, 0) << "which presses nothing";
  Pointer::Press(At(0, 0));
  EXPECT_EQ(pressed, 1);

  // A normalised 1 is the top and 0 the bottom. The pull that follows goes 200 beyond the top, of
  // which the content takes only a part.
  area->SetNormalised({0, 1});
  EXPECT_EQ(area->Offset().y, 0);
  Pointer::Down(At(0, 100));
  Pointer::MoveTo(At(0, 80));
  Pointer::MoveTo(At(0, -120), 0.2);
  EXPECT_LT(area->Offset().y, -50);
  EXPECT_GT(area->Offset().y, -150) << "the pull grows harder beyond the end";
  Pointer::Up();
  Pass(1);
  EXPECT_NEAR(area->Offset().y, 0, 0.01);

  area->movement = ScrollArea::Clamped;
  // The finger travels 890, more than the 600 there are, and a clamped area stops at the end.
  Pointer::Drag(At(0, -190), At(0, 700));
  Pass(1);
  EXPECT_FLOAT_EQ(area->Normalised().y, 0);
  auto turnWheel = [] {
    Input::FeedWheel(1, At(0, 0));
    Engine::Step(0.01);
  };
  turnWheel();
  EXPECT_GT(area->Normalised().y, 0);
  area->vertical = false;
  const Vec2 held = area->Offset();
  turnWheel();
  EXPECT_EQ(area->Offset(), held) << "neither up nor sideways";
}

TEST_F(ScrollTest, ASecondFingerNeitherShakesNorEndsADrag) {
  Input::SetMultiTouch(true);
  Pointer::Down(At(0, 0));
  Pointer::MoveTo(At(0, 20));
  // The second finger moves 50 while the first holds still. Only the first counts: from 20 to 70
  // makes 50, and from 20 to 120 makes 100, also after the second has gone.
  Pointer::Down(At(50, -150), 1);
  Pointer::MoveTo(At(50, -100), 0.1, 1);
  Pointer::MoveTo(At(0, 70));
  EXPECT_NEAR(area->Offset().y, 50, 0.01);
  Pointer::Up(1);
  Pointer::MoveTo(At(0, 120));
  EXPECT_NEAR(area->Offset().y, 100, 0.01);
}

TEST_F(ScrollTest, APulledContentNeverJumpsUnderTheFinger) {
  // The content ends at 600, so this asks for a place 150 beyond it, and the finger catches the
  // content out there.
  area->SetOffset({0, 750});
  Pointer::Down(At(0, 0));
  float before = area->Offset().y;
  Pointer::MoveTo(At(0, 20));
  EXPECT_NEAR(area->Offset().y, before, 0.01) << "when it is caught on its way back";
  Pointer::MoveTo(At(0, 190), 0.1);
  before = area->Offset().y;
  // The end moves from 600 to 1600, so the pulled content is suddenly within its range. One more
  // unit of the finger must move it by one, without giving back what the pull had held back
  // before.
  content->SetSize({300, 2000});
  Pointer::MoveTo(At(0, 191));
  EXPECT_NEAR(area->Offset().y, before + 1, 0.01) << "when more has come in";
}

TEST_F(ScrollTest, ARowInsideAColumnScrollsSidewaysOnly) {
  auto* row = Panel("Row", content, {300, 900});
  auto* strip = Panel("Strip", row, {900, 900});
  auto* inner = row->Add<ScrollArea>();
  inner->content = strip;
  inner->horizontal = true;
  inner->vertical = false;
  Pointer::Drag(At(0, 0), At(0, 100));
  EXPECT_GT(area->Offset().y, 0);
  Pointer::Press(At(0, 0));  // on the row, and the column stops
  const float before = area->Offset().y, left = inner->Offset().x;
  // Mostly sideways with a little upwards: the inner area takes the whole drag, and the 20 upwards
  // must not reach the column.
  Pointer::Drag(At(0, 0), At(-100, 20));
  EXPECT_EQ(area->Offset().y, before);
  EXPECT_GT(inner->Offset().x, left);
}

TEST_F(ScrollTest, AListMakesOnlyTheCellsThatAreSeen) {
  auto* cell = Panel("Cell", content, {140, 90});
  auto* box = Panel("Box", content, {100, 100});
  auto* list = content->Add<ScrollList>();
  list->cell = cell;
  list->columns = 2;
  list->spacing = {10, 10};
  list->before = 50;
  int rendered = 0;
  list->onItemRender = [&](int index, Node* node) {
    node->SetName(std::to_string(index));
    ++rendered;
  };
  list->SetCount(101);
  // 101 cells in two columns make 51 rows, each 90 high with 10 of spacing, except that none
  // follows the last. The view of 400 shows the rows that begin at 50, 150, 250 and 350, hence
  // eight cells.
  EXPECT_EQ(content->Size().y, 50 + 51 * 100 - 10);
  EXPECT_EQ(rendered, 8);
  // Cell 3 is the second in the second row. Its top is at 50 + 100 and its middle 45 lower; 75 is
  // half a cell and half a gap to the right of the middle.
  EXPECT_EQ(Vec2(list->CellAt(3)->AnchoredPosition()), Vec2(75, -195));
  EXPECT_FALSE(cell->Active());
  EXPECT_TRUE(box->Active());

  Engine::Step(0.01);
  list->ScrollTo(40, 0.5);
  Pass(0.6);
  // Cell 40 begins row 20, and 20 * 100 = 2000. The 50 before the list aren't added, so that much
  // room stays above the cell.
  EXPECT_EQ(area->Offset().y, 2000);
  EXPECT_EQ(list->CellAt(40)->Name(), "40");
  EXPECT_FALSE(list->CellAt(0));
  // The two are the pattern cell and the box. The view can touch five rows at once, which is ten
  // cells, so twelve leaves one row to spare.
  EXPECT_LE(content->Children().size(), 2u + 12u) << "cells are used again";

  // Two rows need only 240 of the view's 400, so the area has to come back to its beginning.
  list->SetCount(3);
  Pass(1);
  EXPECT_EQ(area->Offset().y, 0) << "the end has come closer";
  EXPECT_EQ(list->CellAt(2)->Name(), "2");
  // An index beyond the end, and then an empty list before the next frame, must leave no cell
  // behind.
  list->ScrollTo(100, 0);
  list->SetCount(0);
  Engine::Step(0.01);
  EXPECT_FALSE(list->CellAt(0));
}

}  // namespace
}  // namespace engine
