/*
 * Checks the shared pieces of the live events: the arithmetic of ScoreLadder, the life of a
 * message window, and the room that event tiles leave for orders. The first test needs no game,
 * while the other two run in a played one, where Pass lets time go by between a deed and its
 * check.
 */
#include "activity/ActivityFixture.h"
#include "activity/ActivityManager.h"
#include "activity/kit/ScoreLadder.h"
#include "activity/kit/UIActivityMessageController.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Template.h"
#include "orders/BaseOrderController.h"
#include "ui/ServeWindow.h"

namespace {

TEST(ScoreLadder, TellsTheLevelOfAScoreAndTheWayToTheNext) {
  struct Row {
    int Score;
  };
  const Row rows[] = {{10}, {30}, {60}};
  const ScoreLadder<Row> ladder(rows);
  // The way to level 2 runs from 10 to 30, so its need is always 20. A score of 9 gives max(0, 9 -
  // 10) = 0, 29 gives 19, and 99 gives 89, since In doesn't stop at the level.
  const struct {
    int score, level;
    const char* inSecond;
  } cases[] = {{0, 0, "0/20"}, {9, 0, "0/20"}, {10, 1, "0/20"}, {29, 1, "19/20"}, {30, 2, "20/20"}, {99, 3, "89/20"}};
  for (auto& [score, level, inSecond] : cases) {
    EXPECT_EQ(ladder.LevelAt(score), level) << score;
    EXPECT_EQ(ladder.In(2, score).Text(), inSecond) << score;
  }
  EXPECT_EQ(ladder.In(1, 4).Text(), "4/10");
  // With three rows, level 3 is still found as the start of the way; reading level 4 itself
  // throws.
  EXPECT_THROW(ladder.In(4, 99), std::out_of_range);
}

using KitTest = Playing<GameTest>;

TEST_F(KitTest, AMessageKeepsItsValueFreshAndActsOnceWhenItHasClosed) {
  constexpr std::string_view kPath = "Activity/Well/UIWellIsDry";
  Provide(kPath, ParseTemplate(R"(<Use template="Activity/Message" name="UIWellIsDry"/>)", kPath));
  ServeWindow<UIActivityMessageController>(kPath);
  int buckets = 3;
  std::string done;
  const ActivityMessage message{.value = [&] { return std::to_string(buckets); },
                                .onButton = [&] { done += Shows(kPath) ? "too early" : "play"; },
                                .onSecond = [&] { done += "buy"; }};
  UIActivityMessageController::Show(kPath, message);
  EXPECT_EQ(TextAt("Root/Value/Text"), "3");
  // The message holds a function that reads buckets by reference, so the window's next tick,
  // within 1.1 seconds, has to show the new number.
  buckets = 2;
  Pass(1.1);
  EXPECT_EQ(TextAt("Root/Value/Text"), "2");
  Press("Root/Buttons/Button");
  // The window is already closing from the first button, so this tap must not add "buy".
  Tap("Root/Buttons/Second");
  EXPECT_EQ(done, "play");

  UIActivityMessageController::Show(kPath, message);
  UIActivityMessageController::Show(kPath);
  Pass(0.5);
  // The second message has neither value nor onSecond, so the parts that the first one showed must
  // be hidden again.
  EXPECT_FALSE(Find("Root/Value")->Active() || Find("Root/Buttons/Second")->Active());
  Tap("Root/Buttons/Button");
  EXPECT_FALSE(Shows(kPath));
  EXPECT_EQ(done, "play") << "the message that gave way does nothing";
}

TEST_F(KitTest, AlbumPassAndThreeEventsInTheStripLeaveTwoWholeOrdersInView) {
  // Five events and the envelope.
  constexpr std::size_t kTiles = 6;  // an envelope waits beside the album
  auto& strip = *BaseOrderController::Instance();
  for (const std::string type :
       {"CARD_COLLECTION", "BATTLE_PASS", "TREASURE_HUNT", "COIN_COMPETITION", "COIN_COLLECT"}) {
    StartEvent(type);
    ActivityManager::Instance().Find("OPS_EVENT_TYPE_" + type)->Join();
  }
  Gain(ResourceId::CardPackageFreeLevel1, 1);
  for (int item : {101102, 101103})
    BaseOrderManager::Instance().GenerateOrder({.needs = {item}, .slot = SlotType::Special, .rewards = {{Coin, 5}}});
  Pass(3);

  auto onScreen = [](const Node* node) {
    const auto corners = node->WorldCorners();
    return Rect::Between(Screen::FromWorld(corners[0]), Screen::FromWorld(corners[2]));
  };
  std::vector<Rect> tiles;
  for (auto& entry : Entries().GetDynamicEntries(EntryPlace::Strip)) {
    const auto tile = onScreen(entry.get());
    // A tile may touch or slightly overlap an earlier one, but its centre must not lie inside it.
    for (auto& other : tiles) EXPECT_FALSE(other.Contains(tile.Min() + tile.Size() / 2));
    tiles.push_back(tile);
  }
  // Has to stop the test on failure, as front and back below need at least one tile.
  ASSERT_EQ(tiles.size(), kTiles);
  EXPECT_GE(tiles.front().x, 0);
  EXPECT_GE(onScreen(strip.GetOrderAreaByIndex(0)->GetNode()).x, tiles.back().Max().x);
  EXPECT_LE(onScreen(strip.GetOrderAreaByIndex(1)->GetNode()).Max().x, Screen::Size().x);
}

}  // namespace
