/*
 * Drives each kind of list with a simulated pointer and clock, and checks what is seen, where it
 * stands and how many cells were made for it. The fixtures build a stage with one list in it;
 * cells are named after their entries, so Seen and CornerOf can read the result from the node
 * names alone. Distances are mostly in cells of 100, which makes offsets easy to turn into
 * entries: 3025 is a quarter into number 30. The last fixture puts seven kinds of list behind one
 * function that sets a count, and runs the same story on them all.
 */
#include "engine/testing/LogRecorder.h"
#include "library/lists/ListView.h"
#include "library/lists/ReuseScrollView.h"
#include "library/lists/ScrollRectTable.h"
#include "library/lists/UIKitTableView.h"
#include "library/lists/UIList.h"
#include "library/lists/UITableView.h"
#include "ui/StageFixture.h"

namespace {

using namespace Framework::UI::ScrollView;
using namespace Framework::UI::TableView;
using Framework::UI::UIElement;

// StageList builds the list under test and the checks read it through `area`, so a test that calls
// StageList again goes on with the new list.
class ListsTest : public StageTest {
 protected:
  // The names of the cells that are in view, from the left or the top.
  std::string Seen() const {
    const Lane lane(area);
    // Sorted by position, because recycled cells stand among the children in no useful order. The
    // multimap keeps two cells at the same spot, so that a doubled cell shows up in the names.
    std::multimap<float, std::string> seen;
    // A cell that is partly in view counts, and one that merely touches an edge doesn't.
    for (auto* cell : area->content->Children())
      if (const float start = lane.Along(Corner(cell));
          cell->Active() && start < lane.View() && start + lane.Along(cell->Size()) > 0)
        seen.emplace(start, cell->Name());
    std::string names;
    for (auto& [start, name] : seen) names += (names.empty() ? "" : " ") + name;
    return names;
  }
  Vec2 CornerOf(std::string_view name) const {
    for (auto* cell : area->content->Children())
      if (cell->Active() && cell->Name() == name) return Corner(cell);
    // Stands for a cell that isn't there, so the comparison fails instead of the test crashing. A
    // check that could be met by -1 needs a second one.
    return {-1, -1};
  }
};

// --- UIList ---

struct NumberItem : UIListItem<int> {
  void InitUI(const UIGameObjectWrapper&) override {}
  // An item that is put aside loses its number, so it can't pass for an entry.
  void OnDispose() override { GetGameObject()->SetName("idle"); }
  void OnBindData(const int& number) override { GetGameObject()->SetName(std::to_string(number)); }
  void OnSelected(bool selected) override { isSelected = selected; }
  bool isSelected = false;
};

std::vector<int> Numbers(int count) {
  std::vector<int> numbers;
  for (int number = 0; number < count; ++number) numbers.push_back(number);
  return numbers;
}

TEST_F(ListsTest, TenThousandEntriesNeedAHandfulOfItemsAndAFlickGlidesToRest) {
  StageList({400, 1000}, false, "", R"(<LineGroup vertical="true"/><Node name="Item" size="400 100"/>)");
  // The list is given a pointer to these and sees later changes to them, so they must outlive it.
  auto numbers = Numbers(10'000);
  UIList<NumberItem, int> list(stage, "Viewport/Content/Item", UIListLayout::Vertical);
  list.SetDatas(&numbers);
  // Ten items of 100 fill the view of 1000, and two more are kept ready: 0 to 11.
  EXPECT_TRUE(list.TryGetItem(11)) << "no frame is drawn without items";
  EXPECT_FALSE(list.TryGetItem(12));

  // Entry 503 has no item yet. The selection has to be remembered and applied when scrolling binds
  // one to it, at an offset of 50,000 / 100 = 500.
  list.Select(503);
  Scroll({0, 50'000}, 1);
  EXPECT_EQ(Seen(), "500 501 502 503 504 505 506 507 508 509");
  EXPECT_TRUE(list.TryGetItem(503)->isSelected);
  list.Select(504);
  EXPECT_FALSE(list.TryGetItem(503)->isSelected);
  EXPECT_EQ(*list.GetSelectedData(), 504);

  Pull({0, 600});
  Pointer::Up();
  const auto made = Made();
  // Twelve items did at rest; a fast drag may add a few, but the number must not grow with the
  // distance.
  EXPECT_LT(made, 18u);
  ASSERT_TRUE(PassUntil([&] { return area->Velocity() == Vec2(); }, 5));
  // The drag itself leads to about 50,600, so the rest of the way is the glide's.
  EXPECT_GT(area->Offset().y, 51'500);
  // Gliding on must get by with the items that the drag has made.
  EXPECT_EQ(Made(), made);

  list.ScrollTo(9'999, 0.1f);
  Pass(0.15);
  // The last entry can't reach the top. It ends at the bottom of the view, at 1000 - 100.
  EXPECT_EQ(CornerOf("9999").y, 900) << "it doesn't glide beyond its end";
  // The vector shrinks without a word to the list, and the selected 504 must then give no data
  // rather than a read beyond the end.
  numbers.resize(3);
  EXPECT_FALSE(list.GetSelectedData());
}

TEST_F(ListsTest, AnItemListTakesItsGridFromTheGroup) {
  StageList({1000, 300}, false, "",
            R"(<GridGroup cell="180 100" spacing="20" left="10" right="10" top="10"/><Node name="Item"/>)");
  auto numbers = Numbers(51);
  UIList<NumberItem, int> list(stage, "Viewport/Content/Item", UIListLayout::Grid);
  list.SetDatas(&numbers);
  // Five cells and four gaps take 5 * 180 + 4 * 20 = 980, just what the paddings leave of 1000. 51
  // entries make eleven rows of 100 + 20, below a padding of 10.
  EXPECT_EQ(list.GetContentSize(), 10 + 11 * 120) << "five in a row, and the last row counts";
  list.ScrollTo(15, 0.2f);
  Pass(0.3);
  // Entry 15 begins the fourth row, at 10 + 3 * 120 = 370, and 16 stands one column on, at 10 +
  // 200.
  EXPECT_EQ(CornerOf("16"), Vec2(210, 0));
  EXPECT_NEAR(list.GetScrollPos(), -370, 0.01);

  LogRecorder log;
  UIList<NumberItem, int> broken(stage, "Nowhere", UIListLayout::Grid);
  broken.SetDatas(&numbers);
  broken.Update();
  // A template that can't be found is reported once, and not again by SetDatas or Update.
  EXPECT_EQ(log.errors, 1);
}

// --- Ring lists ---

template <class Base> struct Squares : Base {
  // What follows the count goes to the base's constructor, so one template serves the three kinds
  // of data source.
  template <class... A> explicit Squares(int count, A... more) : Base(more...), count(count) {}
  int NumberOfCellsInTableView() override { return count; }
  Vec2 CellSizeForIndex(const OptimizeScrollView&, int) override { return {100, 100}; }
  void UpdateItemAtIndex(ScrollCell& cell, int index) override {
    cell.GetNode()->SetName(std::to_string(index));
    // The cell's own node takes the scaling, which is what the picker's test measures.
    cell.SetScaleTransform(cell.GetNode());
  }
  int count;
};

TEST_F(ListsTest, ARingGoesRoundUnlessItIsToldNotTo) {
  for (const auto& [wraps, seen, front] : {std::tuple{true, "4 0 1", 4}, {false, "0 1", 0}}) {
    auto ring = StageList({250, 100}, true, "<OptimizeScrollView/>")->Get<OptimizeScrollView>();
    if (!wraps) area->movement = ScrollArea::Unrestricted;  // a ring sees to that itself
    ring->SetDataSource(std::make_shared<Squares<ScrollDataSource>>(5));
    // Must be set before ReloadData, which closes the track to a ring or leaves it open.
    ring->GetDataSource().IsNeedCircle = wraps;
    ring->ReloadData(true);
    Scroll({80, 0});
    // Gives a list that still had an edge the time to spring back to it.
    if (wraps) Pass(1);
    // Moved by 80, cell 0 begins at 80, and in a ring the 20 visible units before it belong to
    // cell 4.
    EXPECT_EQ(Seen(), seen);
    EXPECT_EQ(ring->GetDataSource().currentFrontIndex, front);
    Scroll({-1300, 0});
    // The offset is now 1220, two rounds of 500 and 220 more, so cell 2 is cut by the left edge.
    // Without a ring the five cells have long gone by.
    EXPECT_EQ(Seen(), wraps ? "2 3 4" : "");
    // A view of 250 can touch four cells of 100 at most.
    EXPECT_LE(Made(), 4u);
  }
}

TEST_F(ListsTest, AListViewCanBeginWithItsLastEntry) {
  auto list = StageList({100, 250}, false, "<ListView/>")->Get<ListView>();
  list->SetDataSource(std::make_shared<Squares<ListViewDataSource>>(6));
  list->SetVerticalFill(ListView::BOTTOM_UP);
  // SetVerticalFill has loaded the list itself, as the fill order changed. Half of the third cell
  // fits into 250.
  EXPECT_EQ(Seen(), "5 4 3");
  Scroll({0, 340});
  // At 340 the fourth place, entry 2, still shows its last 60.
  EXPECT_EQ(Seen(), "2 1 0");
}

TEST_F(ListsTest, APickerRestsWithTheNearestCellOnItsMarker) {
  auto picker =
      StageList({500, 100}, true,
                R"(<CircleListView spacing="10" centerSelectTransform="Mark"/><Node name="Mark" size="100"/>)")
          ->Get<CircleListView>();
  std::string told;
  picker->SetSelectDelegate([&](int index, Ref<Node>) { told += std::to_string(index); });
  picker->SetDataSource(std::make_shared<Squares<CircleListDataSource>>(8, true));
  picker->ReloadData(true);
  picker->ScrollToIndex(7);
  Pass(0.1);
  auto scaleOf = [&](const char* name) { return area->content->Find(name)->LocalScale().x; };
  // Cell 7 is now 62.5 from the marker, halfway between full and small size. Cell 0 follows at 100
  // + 10 behind it, 47.5 away on the other side, and is the nearer one.
  Pull({-62.5f, 0});
  EXPECT_NEAR(scaleOf("7"), 0.75, 0.02);
  Pointer::Up();
  // The 7 comes from ScrollToIndex and the 0 from the release, before the glide has begun to move
  // anything.
  EXPECT_EQ(told, "70") << "at once";
  Pass(1);
  EXPECT_EQ(CornerOf("0").x, 200);
  EXPECT_EQ(scaleOf("0"), 1);
  // At rest cell 7 is 110 away, more than the 100 from which cells have their small size.
  EXPECT_EQ(scaleOf("7"), 0.5f);
  picker->RightScroll();
  Pass(1);
  // One step back from 0 crosses the seam of the ring and arrives at 7.
  EXPECT_EQ(told, "707");
  EXPECT_EQ(CornerOf("7").x, 200);

  picker->SetDataSource(std::make_shared<Squares<CircleListDataSource>>(3, false));
  // The position is kept, but it belongs to a place far beyond three cells, so the last of them is
  // the nearest.
  picker->ReloadData(false);
  Pass(1);
  EXPECT_EQ(CornerOf("2").x, 200) << "when the chosen one has gone, the nearest takes its place";
}

// --- ReuseScrollView ---

TEST_F(ListsTest, AFixedNumberOfItemsServesEveryDirection) {
  // Each case scrolls forward in its own direction. The finger's sign also tells whether the stage
  // lies sideways, and `seen` reads from the left or the top, so reversed lists count down.
  const struct {
    const char* fields;
    Vec2 finger;
    const char* seen;
  } cases[] = {
      {"", {0, 1}, "item_20 item_21 item_22"},
      {R"(verticalType="BottomToTop")", {0, -1}, "item_22 item_21 item_20"},
      {R"(type="Horizontal")", {-1, 0}, "item_20 item_21 item_22"},
      {R"(type="Horizontal" horizontalType="RigthToLeft")", {1, 0}, "item_22 item_21 item_20"},
  };
  for (auto& [fields, finger, seen] : cases) {
    SCOPED_TRACE(fields);
    StageList({300, 300}, finger.x != 0,
              Format(R"(<ReuseScrollView itemSize="100" itemGenerate="4" {0}/>
                        <ReuseItemBase name="Item" size="100" active="false"/>)",
                     {fields}));
    auto list = stage->Get<ReuseScrollView>();
    list->Setup(2, stage->Find("Item"));
    EXPECT_EQ(Made(), 2u) << "fewer entries than items";
    // The second Setup must add the items that the first had no use for, up to the four of
    // itemGenerate.
    list->Setup(50, stage->Find("Item"));
    Scroll(finger * 2000.2f);
    EXPECT_EQ(Seen(), seen);
    EXPECT_EQ(area->content->Find("item_21")->Get<ReuseItemBase>()->Index, 21);
    EXPECT_EQ(Made(), 4u);
  }
}

// --- The table of the elements ---

class RankingTest : public ListsTest {
 protected:
  struct Cell : ITableViewCell {
    Ref<Node> RectTrans() const override { return node; }
    void RemoveFromParent() override { node->Destroy(); }
    Ref<Node> node = Node::Create();
    int kind = 0;
  };

  // Every third cell is of a second kind.
  template <class Table> Ref<Table> Make(int count, bool sideways = false, bool centred = false) {
    names = Numbers(count);
    const auto table = UIElement::Create<Table>(StageList({500, 500}, sideways, ""));
    auto kindOf = [](int index) { return index % 3 == 0; };
    auto cellAt = [=, this](int index) -> ITableViewCell* {
      // Idle cells come first. A new one is made when the table has none of the kind that this
      // index asks for.
      if (auto* idle = table->DequeueReusabelCell(index)) return idle;
      cells.emplace_back().kind = kindOf(index);
      cells.back().node->SetSize({100, 100});
      return &cells.back();
    };
    auto fill = [=, this](ITableViewCell& cell, int index) {
      // Fails when the table hands out an idle cell of the wrong kind, which is what
      // identifierOfIndex is there to prevent.
      EXPECT_EQ(static_cast<Cell&>(cell).kind, kindOf(index));
      cell.RectTrans()->SetName(std::to_string(names.at(static_cast<std::size_t>(index))));
    };
    // Reads the vector at each call, so a test can change `names` and then reload.
    table->Init({.numberOfCells = [this] { return static_cast<int>(names.size()); },
                 .sizeOfIndex = [] { return 100.0f; },
                 .transformOfIndex = cellAt,
                 .onInitCell = fill,
                 .identifierOfIndex = [=](int index) { return std::to_string(kindOf(index)); }},
                centred);
    table->ReloadData(ReloadType::Keep);
    return table;
  }

  // The table holds pointers to these cells; a deque leaves them valid when it grows at the end,
  // where a vector would move them.
  std::deque<Cell> cells;
  std::vector<int> names;
};

TEST_F(RankingTest, AShortTableStandsInTheMiddleAndALongOneKeepsItsKindsApart) {
  Make<UITableView>(3, false, true);
  // Three cells leave 200 of the 500 free, half of it before the first.
  EXPECT_EQ(CornerOf("0"), Vec2(200, 100));
  EXPECT_EQ(CornerOf("2"), Vec2(200, 300));

  const auto table = Make<UITableView>(10'000);
  std::string told;
  table->SetCellFadingDelegate([&](int first, float firstPart, int last, float lastPart) {
    told = Format("{0} {1:F2} {2} {3:F2}", {first, firstPart, last, lastPart});
  });
  Scroll({0, 3025});
  // The view goes from 3025 to 3525: three quarters of cell 30 are left, and a quarter of cell 35
  // has come in.
  EXPECT_EQ(told, "30 0.75 35 0.25");
  // One cell beyond each edge is kept loaded.
  EXPECT_EQ(table->GetMinMaxVisibleIndex(), (IndexRange{29, 36}));
  // Eight cells are loaded, and one more is allowed because an idle cell of one kind can't stand
  // in for the other.
  EXPECT_LE(Made(), 9u);

  table->ReloadData(ReloadType::End);
  EXPECT_EQ(Seen(), "9995 9996 9997 9998 9999");
  table->OnPullDelegate = [&](bool atBottom) { told = atBottom ? "more" : "newer"; };
  // Both delegates write to `told`, so the fading one is taken off before the pull is checked.
  table->SetCellFadingDelegate({});
  Scroll({0, 50});
  EXPECT_EQ(told, "more");
  table->ReloadData(ReloadType::Start, 0, false, true);
  Pass(1.5);
  EXPECT_EQ(Seen(), "0 1 2 3 4");
}

TEST_F(RankingTest, APlayersRowClimbsTheRanksAndStaysAtTheEdgeWhenItIsOutOfSight) {
  const auto table = Make<UITableViewFloating>(50);
  Node *top = Node::Create("Top", stage.get()), *bottom = Node::Create("Bottom", stage.get());
  for (auto* copy : {top, bottom}) copy->SetSize({100, 100});
  int rank = 20, finished = 0;
  // The rank is asked for through a function, and the later change of `rank` reaches the table
  // that way.
  table->SetFloatingTransformAndIndex(top, bottom, [&] { return rank; });
  auto pinned = [&] { return std::string(top->Active() ? "top" : "") + (bottom->Active() ? "bottom" : ""); };
  Scroll({0, 100});
  // Row 20 lies far below the five that are seen, so its copy waits at the lower edge.
  EXPECT_EQ(pinned(), "bottom");
  table->ScrollToTargetIndex(
      10, 20, 0.02f, [&] { ++finished; }, Ease::Linear);
  EXPECT_EQ(pinned(), "");
  Pass(0.4);
  EXPECT_EQ(Seen(), "18 19 20 21 22");

  // The data changes first: the player's 20 moves to index 15, and 15 to 19 each go down by one.
  // The table then plays the move to that new order.
  std::rotate(names.begin() + 15, names.begin() + 20, names.begin() + 21);
  table->MoveCellToTargetIndex(20, rank = 15, [&] { ++finished; });
  Pass(1.1);
  // During the climb a floating copy stands for the row, whose own cell has to be hidden.
  EXPECT_FALSE(table->GetCell(15)->RectTrans()->Active()) << "the player is seen only once";
  EXPECT_EQ(finished, 1) << "five places take a second, and the lifting";
  Pass(0.2);
  EXPECT_EQ(finished, 2);
  // Index 15 has come to the middle and shows the player's name, 20.
  EXPECT_EQ(Seen(), "13 14 20 15 16");
  Scroll({0, 210});
  // With index 15 in the middle the offset was 1300. At 1510 the row has lost its upper 10, and
  // that is enough for the copy to appear.
  EXPECT_EQ(pinned(), "top");
}

TEST_F(RankingTest, AMoveTakesOverFromAFlickAndFromTheMoveBefore) {
  const auto table = Make<UITableView>(100);
  std::string told;
  // The pointer is let go in motion, so the table still has speed when the scroll is asked for.
  Pointer::Drag(Spot({}), Spot({0, 400}), 0.1);
  const float from = table->GetCurrentPos();
  table->ScrollToTargetIndex(
      0, 50, 0.01f, [&] { told += "scrolled "; }, Ease::Linear);
  Pass(0.08);
  // The flick must be stopped at once, while the scroll is still waiting to begin.
  EXPECT_EQ(table->GetCurrentPos(), from) << "or it would jump back when the glide begins";
  table->MoveCellToTargetIndex(6, 1, [&] { told += "moved"; });
  Pass(0.8);
  EXPECT_EQ(table->GetStatus(), UITableView::AutoMoving);
  Pass(0.5);
  // The scroll that was overtaken still calls back, and does so before the move.
  EXPECT_EQ(told, "scrolled moved");
  // Index 1 would be in the middle at an offset of -100, so the table stays at its start.
  EXPECT_EQ(Seen(), "0 1 2 3 4");
}

TEST_F(RankingTest, ARowBendsAwayFromItsMiddle) {
  const auto table = Make<UITableViewCircle>(20, true);
  table->ArcRadiusScale = 0.8f;
  table->ScrollToIndex(10, true);
  Pass(0.1);
  const auto middle = table->GetCell(10)->RectTrans(), left = table->GetCell(8)->RectTrans();
  EXPECT_EQ(Corner(middle), Vec2(200, 200));
  // The radius is 0.8 * 500 = 400 and cell 8 stands 200 from the middle. The angle has a sine of
  // 0.5, which is 30 degrees, and the cell drops by 400 * (1 - cos 30) = 53.6.
  EXPECT_NEAR(left->LocalRotation().Euler().z, 30, 0.01);
  EXPECT_NEAR(left->AnchoredPosition().y, -53.6, 0.1);
}

// --- The table that grows ---

class FeedTest : public ListsTest,
                 protected UIKit::IUIGridViewDataSource,
                 protected UIKit::IUITableViewMargin,
                 protected UIKit::IUITableViewReachable {
 protected:
  using Table = UIKit::UITableView;
  void Make(Vec2 size, bool sideways = false) {
    StageList(size, sideways, R"(<UITableView/><UITableViewCell name="Cell" active="false"/>)");
    table = stage->Get<Table>();
    // The sources are set before the table is first loaded, since loading asks them for counts,
    // sizes and cells.
    table->dataSource = this;
    table->marginDataSource = this;
    table->reachable = this;
    sideways ? table->SetDirection(UIKit::UITableViewDirection::RightToLeft) : table->ReloadData();
  }
  int NumberOfCellsInTableView(Table&) override { return count; }
  float ScalarForCellInTableView(Table&, int) override { return 100; }
  Ref<UIKit::UITableViewCell> CellAtIndexInTableView(Table&, int index) override {
    auto cell = table->ReuseOrCreateCell(stage->Find("Cell")->Get<UIKit::UITableViewCell>(), lifeCycle);
    // Names go by entry and not by index. When three come in front, `first` falls by 3 while the
    // indices rise by 3, so an entry keeps its name.
    cell->GetNode()->SetName(std::to_string(first + index));
    return cell;
  }
  int NumberOfCellsAtRowOrColumnInGrid(Table&) override { return perRow; }
  UIKit::UIGridViewAlignment AlignmentOfCellsAtRowOrColumnInGrid(Table&) override { return alignment; }
  float ScalarForUpperMarginInTableView(Table&, int) override { return margin; }
  float ScalarForLowerMarginInTableView(Table&, int) override { return margin * 2; }
  void TableViewLeftTopmostOrRightmost(Table&) override { told += "left "; }
  void TableViewReachedBottommostOrLeftmost(Table&) override { told += "end "; }

  Ref<Table> table;
  int count = 5, first = 0, perRow = 3;
  float margin = 0;
  UIKit::UIGridViewAlignment alignment = UIKit::UIGridViewAlignment::Center;
  UIKit::UITableViewCellLifeCycle lifeCycle{};
  std::string told;
};

TEST_F(FeedTest, WhatComesInFrontLeavesTheSeenCellsWhereTheyAreEvenUnderTheFinger) {
  Make({300, 150});
  // The last row holds two cells of 100, which leaves 50 on either side of them in 300.
  EXPECT_EQ(CornerOf("3"), Vec2(50, 100)) << "the last row is centred";
  Pull({0, 20});
  count += 3;
  first -= 3;
  table->PrependData();
  Pointer::MoveTo(Spot({0, 42}));
  // The new row of 100 in front must not show: the cell has moved by the finger alone, 30 up from
  // 100.
  EXPECT_EQ(CornerOf("3"), Vec2(50, 70));
  // Three entries came before it, so the cell that was index 3 is now 6, without having been made
  // anew.
  EXPECT_EQ(table->GetLoadedCell<UIKit::UITableViewCell>(6)->GetNode()->Name(), "3");
  Pointer::Up();

  ++count;
  table->AppendData();
  // The ninth entry fills the last row, and its cells move from the centre to the full width.
  EXPECT_EQ(CornerOf("3").x, 0);
  EXPECT_EQ(CornerOf("5").x, 200);
  --count;
  // One entry fewer than the table knows can't be an appending.
  EXPECT_THROW(table->AppendData(), std::logic_error);
  // Indices end at count - 1, so a reload can't begin at `count`.
  EXPECT_THROW(table->ReloadData(count), std::logic_error);
  alignment = UIKit::UIGridViewAlignment::RightOrTop;
  table->ReloadData(count - 1);
  // Eight entries leave two in the last row, moved to the right. The content of 300 ends with the
  // view of 150, which puts that row at 50.
  EXPECT_EQ(CornerOf("3"), Vec2(100, 50));
}

TEST_F(FeedTest, AFeedTellsOfItsEndsAndEachScrollEndsOnce) {
  count = 100;
  perRow = 1;
  margin = 10;
  Make({300, 100}, true);
  // Counted from the right: cell 0 takes 10 + 100 + 20 with its margins, and cell 1 follows after
  // its own 10, at 140.
  EXPECT_EQ(CornerOf("1").x, 300 - 140 - 100);
  table->ScrollToCellAtIndex(50, 1, false, [&] { told += "first "; });
  Pass(0.2);
  table->ScrollToCellAtIndex(99, 0.5f, false, [&] { told += "second "; });
  Pass(0.7);
  // The second scroll cuts the first one short, and the first calls back at that moment rather
  // than not at all.
  EXPECT_EQ(told, "left first second end ");
  EXPECT_EQ(Seen(), "99 98 97");
  EXPECT_LE(stage->AllBelow<UIKit::UITableViewCell>().size(), 5u);

  table->ScrollToCellAtIndex(0, 1, false, [&] { told = "cut short"; });
  count += 10;
  first -= 10;
  table->PrependData();
  Pass(0.05);
  // New entries in front end a running scroll too. Its callback has come, and the view is where it
  // was.
  EXPECT_EQ(told + Seen(), "cut short99 98 97");
}

TEST_F(FeedTest, CellsLiveAsLongAsTheyAskTo) {
  using enum UIKit::UITableViewCellLifeCycle;
  count = 10;
  perRow = 1;
  // The view of 90 is covered by one cell of 100. After the jump to 5, cell 0 is reused, stays
  // loaded or is destroyed, depending on the life cycle, and that decides how many are idle after
  // the unloading.
  for (const auto& [life, loaded, idle] :
       {std::tuple{RecycleWhenDisappeared, 1u, 1u}, {RecycleWhenReloaded, 2u, 2u}, {DestroyWhenDisappeared, 1u, 0u}}) {
    lifeCycle = life;
    Make({100, 90});
    table->ScrollToCellAtIndex(5);
    EXPECT_EQ(table->GetAllLoadedCells().size(), loaded);
    table->UnloadData();
    EXPECT_EQ(stage->Find("ReusableCells")->Children().size(), idle);
  }
}

// --- The table that measures ---

class MeasuredTest : public ListsTest {
 protected:
  // Odd items are twice as long as the template.
  void Make(const std::string& fields, int count) {
    StageList({300, 400}, false, R"(<Node name="Item" size="100" active="false"/><ScrollBar name="Bar"/>)",
              R"(<ScrollRectTable m_Item="Item" m_Axis="Vertical" scrollbar="Bar" )" + fields + "/>");
    table = area->content->Get<ScrollRectTable>();
    // The size is set while rendering, so the table can't know an item's length before it has
    // shown it once.
    table->onRender = [](int index, Node* item, const Value&) {
      item->SetName(std::to_string(index));
      item->SetSize({100, index % 2 ? 200.0f : 100.0f});
    };
    table->SetData(count);
  }
  Ref<ScrollRectTable> table;
};

TEST_F(MeasuredTest, ItemsOfUnknownLengthsScrollWithoutAJump) {
  Make("", 10'000);
  table->SetIndex(5001.5f);
  // Half of item 5001, which is 200 long, is above the upper edge.
  EXPECT_EQ(CornerOf("5001").y, -100);
  Scroll({0, -1000}, 0.5);
  // Going back 1000 from -100 puts 5001 at 900. The six items before it take three times 100 +
  // 200, so 4995 stands at 0.
  EXPECT_EQ(CornerOf("4995").y, 0) << "three pairs and half an item before";
  EXPECT_LE(Made(), 6u);

  const auto bar = stage->Find("Bar")->Get<ScrollBar>();
  EXPECT_NEAR(bar->value, 0.5, 0.001);
  bar->Set(0, bar->size);
  // The bar's 0 is the end of the list, where the last item of 200 fills the lower half of 400.
  EXPECT_EQ(CornerOf("9999").y, 200);
}

TEST_F(MeasuredTest, LinesBeginInTheirCornerAndAPullEndsAtItsLimit) {
  Make(R"(m_Unit="2" m_Corner="RightBottom" m_Align="0.5")", 20);
  EXPECT_EQ(CornerOf("0"), Vec2(200, 250));
  EXPECT_EQ(CornerOf("1"), Vec2(100, 200));
  std::string told;
  table->onDragFront = [&] { told += "pulled "; };
  table->onEndDragFront = [&] { told += "released"; };
  Pull({0, 600});
  // The finger goes 600, but the list gives way by no more than 80.
  EXPECT_EQ(CornerOf("1").y, 200 - 80);
  Pointer::Up();
  Pass(1);
  EXPECT_EQ(told, "pulled released");
  EXPECT_EQ(CornerOf("1").y, 200);

  Make(R"(m_Fixed="true" m_Unit="0")", 2);
  Pull({0, 100});
  // Two items of 100 and 200 fit into 400, so the pull moves nothing and the bar fills its whole
  // track.
  EXPECT_EQ(CornerOf("1"), Vec2(0, 100));
  EXPECT_EQ(stage->Find("Bar")->Get<ScrollBar>()->size, 1);
}

TEST_F(MeasuredTest, MoreThatIsLoadedAtThePullsEndComesInWithoutAJump) {
  Make("", 30);
  Scroll({0, 4000}, 1);
  // Loads from within the drag, so the table grows while the finger still holds it.
  table->onDragBack = [&] { table->SetData(60); };
  Pull({0, 400});
  const float before = CornerOf("29").y;
  Pointer::MoveTo(Spot({0, 422}));
  EXPECT_NEAR(CornerOf("29").y, before - 10, 1);
  // The item is also still in view; CornerOf would have given -1 for a missing one, and two
  // missing ones would look like no jump.
  EXPECT_GT(before, -1);
}

// --- All of them ---

// Each kind as a column of 300 with entries of 100.
class EveryListTest : public RankingTest, UIKit::IUITableViewDataSource {
 protected:
  using SetCount = Callback<void(int)>;
  // Must match the cases of MakeKind, whose default is the last kind, 6.
  static constexpr int kKinds = 7;
  SetCount MakeKind(int kind) {
    const std::string item = R"(<Node name="Item" size="100" active="false"/>)";
    auto name = [](int index, Node* node) { node->SetName(std::to_string(index)); };
    auto column = [&](const std::string& beside, const std::string& inside = {}) {
      return StageList({100, 300}, false, beside, inside);
    };
    switch (kind) {
      case 0: {
        column(item, R"(<LineGroup vertical="true"/><ScrollList cell="Item"/>)");
        const auto list = area->content->Get<ScrollList>();
        list->onItemRender = name;
        return {list.get(), &ScrollList::SetCount};
      }
      case 1: {
        column("", R"(<LineGroup vertical="true"/>)" + item);
        // Shared with the returned function, which keeps the list alive after MakeKind has
        // returned.
        auto list = std::make_shared<UIList<NumberItem, int>>(stage, "Viewport/Content/Item", UIListLayout::Vertical);
        // The numbers go into a member, because the list keeps the pointer it is given.
        return [=, this](int count) { list->SetDatas(&(names = Numbers(count))); };
      }
      case 2: {
        const auto list = column("<ListView/>")->Get<ListView>();
        const auto source = std::make_shared<Squares<ListViewDataSource>>(0);
        // A ring has no end that it could show after shrinking.
        source->IsNeedCircle = false;
        list->SetDataSource(source);
        return [=](int count) {
          source->count = count;
          // The position is kept, so that the list has to find its new end by itself.
          list->ReloadData(false);
        };
      }
      case 3: {
        column(R"(<ReuseScrollView itemSize="100" itemGenerate="4"/>)" + item);
        return [at = stage](int count) { at->Get<ReuseScrollView>()->Setup(count, at->Find("Item")); };
      }
      case 4: {
        const auto table = Make<UITableView>(0);
        // Make builds a stage of 500 by 500, and the other kinds are columns of 300.
        stage->SetSize({100, 300});
        return [=, this](int count) {
          names = Numbers(count);
          table->ReloadData(ReloadType::Keep);
        };
      }
      case 5: {
        const auto table = column(R"(<UITableView/><UITableViewCell name="Cell" active="false"/>)")->Get<Feed>();
        table->dataSource = this;
        return [=, this](int count) {
          names = Numbers(count);
          table->ReloadData();
        };
      }
      default: {
        column(item, R"(<ScrollRectTable m_Item="Item" m_Axis="Vertical"/>)");
        const auto table = area->content->Get<ScrollRectTable>();
        table->onRender = [=](int index, Node* node, const Value&) { name(index, node); };
        return [=](int count) { table->SetData(count); };
      }
    }
  }
  std::string SeenNumbers() const {
    auto seen = Seen();
    // Some kinds name their cells "item_7", others "7"; without the letters the same expectation
    // serves both.
    std::erase_if(seen, [](char letter) { return letter != ' ' && !std::isdigit(letter); });
    return seen;
  }

 private:
  using Feed = UIKit::UITableView;
  int NumberOfCellsInTableView(Feed&) override { return static_cast<int>(names.size()); }
  float ScalarForCellInTableView(Feed&, int) override { return 100; }
  Ref<UIKit::UITableViewCell> CellAtIndexInTableView(Feed& feed, int index) override {
    auto cell = feed.ReuseOrCreateCell(feed.Find("Cell")->Get<UIKit::UITableViewCell>());
    cell->GetNode()->SetName(std::to_string(index));
    return cell;
  }
};

TEST_F(EveryListTest, AListThatShrinksShowsItsEndAtOnceAndMayGoUnderTheFinger) {
  LogRecorder log;
  for (int kind = 0; kind < kKinds; ++kind) {
    SCOPED_TRACE(kind);
    const auto setCount = MakeKind(kind);
    setCount(1000);
    Pull({0, 20'000});
    setCount(10);
    // Ten entries are 1000 long, so the view of 300 can't stand beyond 700, although the finger is
    // at 20,000.
    EXPECT_EQ(SeenNumbers(), "7 8 9");
    Pointer::MoveTo(Spot({0, 19'812}));
    // The way back counts from the new end at 700 and not from the old offset: 200 less is 500,
    // where entry 5 begins.
    EXPECT_EQ(SeenNumbers(), "5 6 7") << "and the finger goes on from there";
    Pointer::Up();
    for (const auto& [count, seen] : {std::pair{1, "0"}, {0, ""}, {5, "0 1 2"}}) {
      setCount(count);
      Pointer::Drag(Spot({}), Spot({0, -100}));
      // Time to spring back, as these short lists have been dragged beyond their start.
      Pass(0.8);
      EXPECT_EQ(SeenNumbers(), seen);
    }
    Pull({0, 100});
    // The list goes while the pointer still holds it, and the release must find nothing left to
    // call.
    stage->Destroy();
    Pointer::Up();
  }
  // Counted over all the kinds, so an error in any step above fails the test even where the cells
  // looked right.
  EXPECT_EQ(log.errors, 0) << log.lines;
}

}  // namespace
