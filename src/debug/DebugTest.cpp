/*
 * Tests the debug panel, the option rows and the data inspector by playing them with touches,
 * typed text and keys. SheetTest looks widgets up by the names that a sheet gave them in its last
 * frame, and serves both the panel's and the inspector's tests. The row tests reach a row by its
 * category and name instead, and check the game's state, the save or the log afterwards. Time has
 * to pass between steps, because a sheet takes in input and renews its widgets only when it
 * updates.
 */
#include "activity/ActivityManager.h"
#include "app/UserData.h"
#include "config/tables/MergeConfigManager.h"
#include "debug/DebugPanel.h"
#include "debug/Inspector.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Input.h"
#include "engine/testing/LogRecorder.h"
#include "engine/ui/Text.h"
#include "framework/DebugRows.h"
#include "merge/MergeManager.h"
#include "orders/BaseOrderController.h"
#include "orders/BaseOrderManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

constexpr auto kGeneral = "1_界面";

// Plays the widgets of a sheet with finger and keys.
class SheetTest : public GameTest {
 protected:
  bool Offers(std::string_view widget) { return sheet->PlaceOf(widget).has_value(); }
  // The first pass lets the sheet draw what the step before has changed. A name that wasn't drawn
  // in the last frame makes value() throw, which fails the test.
  void Tap(std::string_view widget) {
    Pass(0.1);
    Pointer::Press(sheet->PlaceOf(widget).value());
    Pass(0.1);
  }
  // The tap puts the field in focus, the text needs a frame to arrive, and Return needs two, as a
  // sheet presses a key in one frame and releases it in a later one.
  void Enter(std::string_view field, std::string_view text) {
    Tap(field);
    Input::FeedText(text);
    Pass(0.1);
    Input::FeedKey("Return");
    Pass(0.2);
  }

  Ref<ImGuiSheet> sheet;
};

class DebugPanelTest : public SheetTest {
 protected:
  DebugPanelTest() { sheet = &DebugPanel::Install(); }
  static int Coins() { return UserData::Instance().GetRes(ResourceId::Coin); }
};

// Ordinary input is blocked and scaled time stands still here. The sheet goes on because it reads
// the touches itself and takes its frame time from the unscaled clock.
TEST_F(DebugPanelTest, ThePanelWorksWhileTheGameIsStuck) {
  const InputBlock stuck;
  Clock::SetTimeScale(0);
  Tap("Trigger");
  Tap(kGeneral);
  Enter("coin", "500");
  EXPECT_EQ(Coins(), 500);
  // Text that is no number leaves the 500 coins as they were.
  Enter("coin", "abc");
  EXPECT_EQ(Coins(), 500);
  Tap("CloseDebug");
  EXPECT_FALSE(Offers("coin"));
  Clock::SetTimeScale(1);
}

// ClearMergeBoard would quit the game if it were pressed, so Quitting shows whether the drag was
// taken for a tap. The drag is 300 long but only 200 are asked for, since the way before the drag
// is recognised doesn't scroll.
TEST_F(DebugPanelTest, ADragScrollsAndPressesNothing) {
  Tap("Trigger");
  Tap(kGeneral);
  const auto from = sheet->PlaceOf("ClearMergeBoard").value();
  Pointer::Drag(from, from + Vec2{0, 300});
  Pass(0.1);
  EXPECT_GT(sheet->PlaceOf("ClearMergeBoard").value().y, from.y + 200);
  EXPECT_FALSE(Engine::Quitting());
}

// No page is tapped first, so this relies on FeedPointer moving the pointer to the middle when the
// wheel turns. Places count upwards from the bottom, so content that scrolls up gets a larger y.
TEST_F(DebugPanelTest, TheWheelScrollsAPageThatWasNotPressedYet) {
  Tap("Trigger");
  const float before = sheet->PlaceOf(kGeneral).value().y;
  Input::FeedWheel(-1, Screen::Size() / 2);
  Pass(0.1);
  EXPECT_GT(sheet->PlaceOf(kGeneral).value().y, before);
}

TEST_F(DebugPanelTest, WhatACommandTellsIsShownWithoutAConsole) {
  Tap("Trigger");
  Tap("3_Merge");
  Tap("CheckMergeId");
  Pass(0.5);
  EXPECT_TRUE(Find("Root/BaseBoard/Viewport/Content/TestText")->Get<Text>()->text.find("检测结束") !=
              std::string::npos);
  // The row closes the panel, so its own button is gone while the text is shown.
  EXPECT_FALSE(Offers("CheckMergeId"));
  Press("Root/CloseButton");
  Pass(0.5);
  EXPECT_FALSE(Shows(UINameConst::DebugTmpPanel));
}

// A record that only this test registers, so that the inspector must find it among the root
// records and not within StorageHome.
struct StorageAttic {
  Stored<int> boxes;
  FIELDS(StorageAttic, boxes)
};

TEST_F(DebugPanelTest, WhatTheInspectorWritesIsSavedAlsoInAFeaturesOwnRecord) {
  StorageManager::Instance().OwnRecord<StorageAttic>();
  Input::FeedKey("F1");
  Tap("Inspector");
  Tap("StorageAttic");
  Enter("StorageAttic.boxes", "3");
  Tap("StorageHome");
  Enter("StorageHome.level", "17");
  Kill();
  EXPECT_EQ(Saved("StorageHome.level").Get<int>(), 17);
  EXPECT_EQ(Saved("StorageAttic.boxes").Get<int>(), 3);
  EXPECT_FALSE(Engine::Find("DebugPanel")) << "a player's start has no panel";
}

// Holding Right for one second moves the camera by about 1. The last comparison is exact: leaving
// the page must bring back the old position itself, not one that is merely near.
TEST_F(DebugPanelTest, TheCameraGoesBackWhenItsPageIsLeft) {
  GoHome();
  const auto* camera = Camera::Main()->GetNode();
  const float x = camera->Position().x;
  Tap("Trigger");
  Tap("Camera");
  Pointer::Press(sheet->PlaceOf("Right").value(), 1);
  EXPECT_NEAR(camera->Position().x, x + 1, 0.1);
  Tap("Close");
  EXPECT_EQ(camera->Position().x, x);
}

// --- Rows ---

using DebugRowTest = GameTest;

// Energy is set through a model of its own and the others through the wallet, so both ways must
// turn -5 into 0 and keep 500 over a restart.
TEST_F(DebugRowTest, TheWalletsRowsAreSavedAndNeverGoBelowZero) {
  const std::pair<const char*, int> rows[] = {
      {"coin", ResourceId::Coin}, {"DiamondNum", ResourceId::Diamond}, {"EnergyNum", ResourceId::Energy}};
  for (auto [row, id] : rows) {
    Option(kGeneral, row, "-5");
    EXPECT_EQ(UserData::Instance().GetRes(id), 0) << row;
    Option(kGeneral, row, "500");
  }
  Restart();
  for (auto [row, id] : rows) EXPECT_EQ(UserData::Instance().GetRes(id), 500) << row;
}

TEST_F(DebugRowTest, DeletingTheSaveBeginsANewPlayer) {
  Option(kGeneral, "UserLevel", "9");
  Pass(2);
  Option(kGeneral, "DeleteAllStorage");
  EXPECT_TRUE(Engine::Quitting());
  Restart();
  EXPECT_LE(Saved("StorageHome.level").Get<int>(), 1);
}

TEST_F(DebugRowTest, MarkedOrdersAreCompleteWithoutTheirItems) {
  Option("2_订单", "FinishAllOrder");
  auto& orders = BaseOrderManager::Instance();
  // Without an order the loop below would pass having checked nothing.
  ASSERT_FALSE(orders.CurrentOrders().empty());
  for (auto& order : orders.CurrentOrders()) EXPECT_TRUE(orders.IsDebugFinishOrder(order->id));
}

// The pause is running when the row is set to true, so the tester's choice must outweigh it. Fifty
// equal answers in a row show that chance has no part in it either.
TEST_F(DebugRowTest, ATesterDecidesWhetherBubblesCome) {
  auto& items = MergeConfigManager::Instance().MergeItemList;
  const int item = std::ranges::find_if(items, [](auto& row) { return !row.Bubble_rate.empty(); })->Id;
  auto& boards = MergeManager::Instance();
  boards.RecordBubbleInfo(item);  // begins the pause
  for (bool bubblesCome : {true, false}) {
    Option("A_气泡", "DebugBubblRate", bubblesCome ? "true" : "false");
    for (int draw = 0; draw < 50; ++draw) EXPECT_EQ(boards.IsCanOccurBubble(item), bubblesCome);
    EXPECT_EQ(boards.TodayIsCanProductBubble(item), bubblesCome);
  }
}

// The report takes 12 error lines even when the tables are sound, so one broken row must make
// exactly 13.
TEST_F(DebugRowTest, TheCheckOfTheMergeTablesNamesTheBrokenRowAlone) {
  constexpr int kFrameLines = 12;
  const LogRecorder log;
  Option("3_Merge", "CheckMergeId");
  EXPECT_EQ(log.errors, kFrameLines) << log.lines;

  auto& tables = MergeConfigManager::Instance();
  auto document = Json::Parse(LoadAsset<TextAsset>(tables.Path())->text);
  auto items = document["mergeitem"].Elements();
  // Of the two outputs only 98765 may be reported; 0 must pass, or there would be a second line.
  items.push_back(Json::Object{{"Id", 77}, {"Output", Json::List{0, 98765}}});
  document.Set("mergeitem", items);
  tables.InitConfig(document.Write());
  const LogRecorder second;
  Option("3_Merge", "CheckMergeId");
  EXPECT_EQ(second.errors, kFrameLines + 1);
  EXPECT_NE(second.lines.find("tableId 77 error 98765"), std::string::npos);
}

// With and without the events that they serve.
class EveryDebugRowTest : public GameTest, public testing::WithParamInterface<bool> {};

// Each row that can be read gets its own value written back, and each command runs once, except
// those that quit the game. The second round starts the events first, since rows may meet other
// data then.
TEST_P(EveryDebugRowTest, ReadsAndRuns) {
  const std::set<std::string> quitting{"DeleteAllStorage", "ClearMergeBoard"};
  if (GetParam())
    for (auto* event : ActivityManager::Instance().Models())
      StartEvent(event->Guid().substr(std::string_view("OPS_EVENT_TYPE_").size()));
  const LogRecorder log;
  for (auto& row : DebugRows::Instance().All()) {
    SCOPED_TRACE(row.category + " " + row.name);
    if (row.get) {
      const auto value = row.get();
      // A text is passed as it is, because Write would give it as JSON; other values are passed in
      // their JSON form.
      const auto written = value.IsText() ? value.Get<std::string>() : value.Write();
      EXPECT_TRUE(!row.set || row.set(written));
    }
    if (!row.run || quitting.contains(row.name)) continue;
    EXPECT_NO_THROW(row.run());
    Pass(0.05);
  }
  // The game must still start from the state that all these rows have left behind.
  Restart();
}
INSTANTIATE_TEST_SUITE_P(, EveryDebugRowTest, testing::Bool());

// --- Inspector ---

struct Flower {
  int petals = 5;
  FIELDS(Flower, petals)
};
struct Garden {
  std::vector<int> seeds;
  std::vector<std::shared_ptr<Flower>> flowers;
  FIELDS(Garden, seeds, flowers)
};

// Draws a single inspector over the garden and adds up what Inspect returns in each frame, so that
// a test can tell how many changes were reported.
class GardenSheet : public ImGuiSheet {
 public:
  Garden garden;
  int changes = 0;

 private:
  void Compose() override {
    BeginWindow("Garden", Rect::Between({}, Screen::LayoutSize()));
    changes += inspector_.Inspect("garden", "garden", {&garden, GetSchema<Garden>()});
    EndWindow();
  }
  DataInspector::Inspector inspector_;
};

class InspectorTest : public SheetTest {
 protected:
  // The page is a member with an initialiser and so exists before this body runs. The tap unfolds
  // the root, without which no field is drawn.
  InspectorTest() {
    sheet = &page;
    Tap("garden");
  }
  GardenSheet& page = *Node::Create()->Add<GardenSheet>();
};

// Nine entries have no search and ten have one. A page holds 30, so 31 entries give 0~29 and
// 30~30. The search goes by index, since the values are alike: "3" finds 13 but not 14, and takes
// effect between 0.4 and 0.6 seconds after typing.
TEST_F(InspectorTest, ALongListHasPagesAndASearch) {
  page.garden.seeds.resize(9);
  Tap("garden.seeds");
  EXPECT_FALSE(Offers("garden.seeds.Search"));
  Enter("garden.seeds.Size", "10");
  EXPECT_TRUE(Offers("garden.seeds.Search"));
  Enter("garden.seeds.Size", "31");
  EXPECT_TRUE(Offers("garden.seeds[0~29]") && Offers("garden.seeds[30~30]"));

  Tap("garden.seeds.Search");
  Input::FeedText("3");
  Pass(0.4);
  EXPECT_FALSE(Offers("garden.seeds.13"));
  Pass(0.2);
  EXPECT_TRUE(Offers("garden.seeds.13"));
  EXPECT_FALSE(Offers("garden.seeds.14"));
}

TEST_F(InspectorTest, ARecordInAListIsAddedChangedAndRemoved) {
  Tap("garden.flowers");
  Enter("garden.flowers.Size", "2");
  Tap("garden.flowers.1");
  // Resizing the list counts as a change too, so the count starts again here.
  page.changes = 0;
  Enter("garden.flowers.1.petals", "8");
  // "many" is no number: it neither alters the 8 nor counts as a change.
  Enter("garden.flowers.1.petals", "many");
  EXPECT_EQ(page.changes, 1);
  Tap("garden.flowers.0-");
  EXPECT_EQ(WriteJson(page.garden.flowers), R"([{"petals":8}])");
}

}  // namespace
