// What an event may add to the base: an end of its own, popups, posters, entries, products, orders and a board.
#include "activity/ActivityEntry.h"
#include "activity/ActivityFixture.h"
#include "activity/ActivityManager.h"
#include "activity/ActivityOf.h"
#include "activity/EventBoard.h"
#include "engine/scene/Template.h"
#include "orders/BaseOrderController.h"
#include "story/StoryFixture.h"
#include "ui/CommonRewardItem.h"
#include "ui/ServeWindow.h"

namespace {

using Poster = ActivityInfo::Poster;

constexpr std::string_view kStart = "Fair/UIFairStart", kHelp = "Fair/UIFairHelp", kEnd = "Fair/UIFairEnd";
constexpr std::string_view kStep = "ShootMouseModel.CanShowUI", kEndStep = "CityRacingModel.CanShowUnCollectRewardsUI";
constexpr auto kTicket = static_cast<ShopProductType>(777);

// The test fills in its row, and sets what it answers.
struct Fair : ActivityOf<StorageCityRacing> {
  explicit Fair(ActivityInfo row) : ActivityOf(records, Named(std::move(row))) {}
  // Overwrites the guid and the unlock of whatever row a test passes, so rows name just the parts
  // under test. It is static because it runs before the object exists. StartEvent("FAIR") finds
  // the event by the end of this guid.
  static ActivityInfo Named(ActivityInfo row) {
    row.guid = "OPS_EVENT_TYPE_FAIR";
    row.unlock = FuncUnlockType::CityRacing;
    return row;
  }
  void Register() { ActivityManager::Instance().Register(*this); }
  bool IsJoined() const override { return isJoined; }
  void Join() override { isJoined = true; }
  EntryState Entry(const ActivityInfo::Entry&) const override { return entry; }

  StorageDictionary<std::string, StorageCityRacing> records;
  bool isJoined = false;
  EntryState entry;
};

class ActivityParts : public Playing<GameTest> {
 protected:
  ActivityParts() {
    for (auto path : {kStart, kHelp, kEnd}) ProvidePoster(path);
  }
  void ProvidePoster(std::string_view path) {
    Provide(path, ParseTemplate(R"(<Use template="Activity/Poster" name="Fair"/>)", path));
  }
};

// --- Popups and posters ---

TEST_F(ActivityParts, AStartPosterReturnsUntilItsButtonIsPressedAndAHelpPosterOnlyTells) {
  Fair fair({.mainWindow = kHelp,
             .posters = {{.path = kHelp}, {.path = kStart, .joins = Poster::AtItsButton}},
             .popups = {{.step = kStep, .path = kStart}}});
  fair.Register();
  StartEvent("FAIR", 1, 1);
  Open(kHelp);
  Tap("Root/Start/Button");
  // The check at the top of a pass judges the press made before it, first that on the help poster.
  // The button comes last, so its effect is checked after the loop.
  for (auto* wayOut : {"Root/CloseButton", "20,20", "Root/Start/Button"}) {
    EXPECT_FALSE(fair.isJoined || Shows(kStart)) << wayOut;
    ComeHome();
    ASSERT_TRUE(Shows(kStart));
    Pass(0.5);
    Press(wayOut);
    Pass(1.1);
  }
  EXPECT_TRUE(fair.isJoined && Shows(kHelp));
  ComeHome();
  EXPECT_FALSE(Shows(kStart));

  // StartEvent's numbers are hours before and after now, so Skip(kHour) reaches the end of the run
  // with the start poster open. The poster then gives way to the main window.
  Open(kStart);
  Skip(kHour);
  Pass(1.3);
  EXPECT_TRUE(Shows(kHelp) && !Shows(kStart)) << "nothing is left to join";
}

TEST_F(ActivityParts, APopupComesOnlyWhereAndWhenItsRowAllows) {
  constexpr std::string_view kEverywhere = "UICatSwimmingStartController.CanShowUI";
  // Both rows hang on one step, so the step alone can't choose: the first is held back by the
  // place, the second by the phase.
  Fair fair({.posters = {{.path = kStart}, {.path = kEnd}},
             .popups = {{.step = kEverywhere, .path = kStart, .onlyAtHome = true},
                        {.step = kEverywhere, .path = kEnd, .phase = Phase::Over}}});
  fair.Register();
  StartEvent("FAIR", 1, 1);
  EXPECT_FALSE(fair.TryPopup(kEverywhere)) << "the player is on the board";
  ComeHome();
  ASSERT_TRUE(Shows(kStart));
  Tap("Root/CloseButton");
  Skip(kHour);
  ComeHome();
  // The run's time is up, so the start popup is out, and the row for the end poster shows nothing
  // either.
  EXPECT_FALSE(Shows(kStart) || Shows(kEnd));
}

TEST_F(ActivityParts, AnotherLookHasItsOwnWindowsAndTheQueueWaitsForThem) {
  constexpr std::string_view kWinterStart = "Winter/UIFairStart";
  struct WinterFair : Fair {
    using Fair::Fair;
    // Swaps the first four letters for "Winter": "Fair/UIFairStart" becomes "Winter/UIFairStart".
    // The path must have at least four characters, or substr throws.
    std::string PathOf(std::string_view path) const override { return "Winter" + std::string(path.substr(4)); }
    void AfterPoster(const Poster&, bool byButton) override { left += byButton ? "button " : "closed "; }
    std::string left;
  } fair({.posters = {{.path = kStart}}, .popups = {{.step = kStep, .path = kStart, .onceADay = "Fair"}}});
  ProvidePoster(kWinterStart);
  fair.Register();
  StartEvent("FAIR", 1, 1);
  // The answer lists the windows that the popup queue waits for. It must name the path after
  // PathOf, since the window of the row's own path doesn't open here.
  const auto waitedFor = fair.TryPopup(kStep);
  ASSERT_TRUE(waitedFor && Shows(kWinterStart));
  EXPECT_GT(std::ranges::count(*waitedFor, kWinterStart), 0);
  Pass(0.6);
  Tap("Root/Start/Button");
  EXPECT_EQ(fair.left, "button ");
  EXPECT_FALSE(fair.TryPopup(kStep)) << "once a day";
}

// --- The end ---

// It hands out medals on an end poster, and the next run waits for that.
struct Race : Fair {
  Race() : Fair({.posters = {{.path = kEnd, .isEnd = true}}, .owed = {.step = kEndStep}}) { Register(); }
  bool IsSettled(const StorageCityRacing& record) const override { return record.isFinish; }
  bool BlocksNext(const StorageCityRacing& record) const override { return !record.isFinish; }
  // Emptiness is tested first, because the record at 0 is read next. A finished record gives
  // false, so the end isn't shown again. Otherwise the answer is that of Open.
  bool ShowEnd() override { return !Ended().empty() && !Ended()[0]->isFinish && Open(kEnd); }
  std::optional<std::vector<ResData>> PrizesOf(const Poster&) const override { return {{{ResourceId::Diamond, 7}}}; }
  // This releases the next run, as BlocksNext turns false from here on. It needs an ended record,
  // which ShowEnd has checked before it opens the poster.
  void AfterPoster(const Poster&, bool) override { Ended()[0]->isFinish = true; }
  // One millisecond before the end is a mark that the test can recompute, to see that the hook ran
  // with the moved times.
  void OnTimesChanged(StorageCityRacing& record) override { record.preheatCompleteTime = record.endTime() - 1; }
  void OnPhase(Phase before, Phase now) override {
    if (before == Phase::Running && now == Phase::Over && tellsAtOnce) QueueEnd();
  }
  bool tellsAtOnce = false;
};

TEST_F(ActivityParts, AnEndedRecordHoldsUpTheNextRunUntilItsEndWasShownOnce) {
  Race race;
  StartEvent("FAIR", 1, 1);
  const auto first = race.ActivityId();
  EXPECT_EQ(race.Saved().activityId(), first);
  Skip(kDay);
  StartEvent("FAIR", 1, 1);
  // The second run has been announced, yet the race stays closed and gets no record for it, since
  // the first record isn't finished.
  EXPECT_EQ(race.GetPhase(), Phase::Closed);
  ASSERT_EQ(race.records.size(), 1u);
  EXPECT_EQ(race.IdOf(*race.Ended().at(0)), first);

  ComeHome();
  ASSERT_TRUE(Shows(kEnd));
  EXPECT_EQ(Find("Root/Prizes/1")->Get<CommonRewardItem>()->Reward().count, 7);
  EXPECT_FALSE(Find("Root/Prizes/2")->Active() || Find("Root/Start/TimeGroup")->Active());
  // The tap leads to AfterPoster, which finishes the first record. The waiting run then opens
  // without being announced again, and the old record is gone after the next homecoming.
  Tap("Root/Start/Button");
  EXPECT_TRUE(race.IsRunning());
  ComeHome();
  EXPECT_FALSE(Shows(kEnd) || race.RecordOf(first));
}

TEST_F(ActivityParts, AnEndThatIsBroughtForwardMovesTheRecordAndIsToldToWhoIsThere) {
  Race race;
  race.tellsAtOnce = true;
  StartEvent("FAIR", 1, 1);
  // The new end lies two seconds ahead. After 3.3 seconds the poster is up without a ComeHome,
  // because tellsAtOnce lets OnPhase queue it.
  const auto end = race.SetTempEndTime(false, 2);
  EXPECT_EQ(race.Saved().preheatCompleteTime(), end - 1);
  Pass(3.3);
  EXPECT_TRUE(Shows(kEnd));
}

TEST_F(ActivityParts, AnEventWithoutARecordBeginsEachRunOnceThePlayerHasItsLevel) {
  struct Stall : ActivityEntityBase {
    Stall() : ActivityEntityBase({.guid = "OPS_EVENT_TYPE_STALL", .unlock = FuncUnlockType::CityRacing}) {}
    void OnRunBegun() override { begun.push_back(ActivityId()); }
    bool IsReady() const override { return !begun.empty(); }
    std::vector<std::string> begun;
  } stall;
  ActivityManager::Instance().Register(stall);
  Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::CityRacing) - 1;
  ActivityManager::Instance().Apply({ActivityRun::Around(stall.Guid(), 1, 1)});
  EXPECT_TRUE(stall.IsOpened() && stall.begun.empty());
  // The level alone starts the run: within 2.1 seconds OnRunBegun is heard without another Apply.
  ++Home().level;
  Pass(2.1);
  EXPECT_TRUE(stall.IsRunning());
  StartEvent("STALL", 2, 2);
  ASSERT_EQ(stall.begun.size(), 2u);
  EXPECT_EQ(stall.begun[1], stall.ActivityId());
}

// --- Selling ---

struct Booth : Fair {
  Booth() : Fair({.owed = {.step = kEndStep}, .owns = {.products = {kTicket}}}) { Register(); }
  Delivery PurchaseSuccess(const Purchase& purchase) override {
    // The record is looked up by the run that sold the product, which may be over. Without such a
    // record nothing is marked, but the payment still counts as delivered.
    if (auto* record = RecordOf(purchase.origin.activityId)) record->isFinish = true;
    return Delivery::Done;
  }
  void PurchaseFailed(const Purchase&) override { ++failures; }
  int failures = 0;
};

TEST_F(ActivityParts, APaymentWaitsForTheServersListAndIsDeliveredAlsoWithoutARun) {
  Booth booth;
  Global::Shop ticket, other;
  ticket.ProductType = kTicket;
  auto& store = StoreHooks::Instance();
  // Before the first Apply the payment stays pending. An empty list is enough to release it: the
  // booth then delivers without a run or a record.
  EXPECT_EQ(store.Deliver({ticket}), Delivery::Pending);
  ActivityManager::Instance().Apply({});
  EXPECT_EQ(store.Deliver({ticket}), Delivery::Done);
  store.onFailed({other});
  store.onFailed({ticket});
  EXPECT_EQ(booth.failures, 1);
}

TEST_F(ActivityParts, ALatePaymentFindsTheRecordOfTheRunThatSoldIt) {
  Booth booth;
  Global::Shop ticket;
  ticket.ProductType = kTicket;
  Origin open;
  auto& store = StoreHooks::Instance();
  store.purchase = [&](int, Origin origin) {
    open = origin;
    return true;
  };
  store.hasOpenPayment = [&](std::string_view activityId) { return activityId == open.activityId; };
  StartEvent("FAIR", 1, 1);
  booth.Buy(1);
  Skip(kDay);
  StartEvent("FAIR", 1, 1);
  store.Deliver({ticket, open});
  // Emptying the stored id closes the payment, since hasOpenPayment no longer matches the run.
  // TryEnd can then drop the record, which the delivery has finished.
  const auto sold = std::exchange(open.activityId, {});
  ASSERT_TRUE(booth.RecordOf(sold));
  EXPECT_TRUE(booth.RecordOf(sold)->isFinish);
  EXPECT_FALSE(booth.Saved().isFinish);
  booth.TryEnd();
  EXPECT_FALSE(booth.RecordOf(sold));
  // Both hooks hold references to locals of this test, and the store outlives it. They must be
  // cleared before those locals go out of scope.
  store.purchase = nullptr;
  store.hasOpenPayment = nullptr;
}

// --- Entries and orders ---

TEST_F(ActivityParts, AnEntryShowsItsNumbersAndItsOwnTimeOrText) {
  constexpr std::string_view kKey = "Dc_HomeFair";
  Fair fair({.entries = {{.key = kKey, .place = EntryPlace::HomeLeft, .path = "Activity/SideEntry"}}});
  fair.Register();
  // endsAt is 50 hours ahead, which is 2 days and 2 hours. A moment later slightly less is left,
  // and the label cuts it to whole hours: "2d 1h".
  fair.entry = {.number = 3, .held = 12, .picture = "HomeAtlas/Tasks", .endsAt = Clock::ServerMs() + 50 * kHour * 1000};
  StartEvent("FAIR", 1, 1);
  ComeHome();
  EXPECT_EQ(TextOf(OnEntry(kKey, "RedPoint/Label")), "3");
  EXPECT_EQ(TextOf(OnEntry(kKey, "Number/Text")), "12");
  EXPECT_EQ(TextOf(OnEntry(kKey, "FreeTag/Text")), "2d 1h");
  EXPECT_EQ(OnEntry(kKey, "Person/Icon")->Get<Image>()->sprite, LoadAsset<Sprite>("HomeAtlas/Tasks"));
  EXPECT_EQ(OnEntry(kKey, "Person")->Get<Skeleton>()->Current()->name, "happy");

  // Assigning a fresh state also clears number and held, so their labels vanish. onChanged makes
  // the entry read the state again.
  fair.entry = {.text = "Full"};
  fair.onChanged();
  EXPECT_EQ(TextOf(OnEntry(kKey, "FreeTag/Text")), "Full");
  EXPECT_FALSE(OnEntry(kKey, "RedPoint") || OnEntry(kKey, "Number"));
}

struct FairPig : ActivityEntry {};

TEST_F(ActivityParts, EntriesOnTheBoardComeByThemselvesAndAFlightToOneAlwaysEnds) {
  constexpr std::string_view kTile = "Activity/StripEntry";
  Fair fair({.entries = {{.key = "Pig", .place = EntryPlace::Board, .path = kTile, .type = &TypeOf<FairPig>()}}});
  fair.Register();
  auto fly = [] { return Tasks::Start(nullptr, ActivityEntityBase::FlyTo("Pig", Diamond, {})); };
  // With no entry to fly to, the task ends at once instead of waiting for one to appear.
  EXPECT_FALSE(fly().Running()) << "there is no entry yet";
  StartEvent("FAIR", 1, 1);
  Pass(1.1);
  EXPECT_TRUE(Find("Root/PigBoxPoint/Pig")->Get<FairPig>());
  const auto flight = fly();
  Pass(0.4);
  EXPECT_TRUE(flight.Running());
  Pass(0.6);
  EXPECT_FALSE(flight.Running());
}

TEST_F(ActivityParts, AnEventsOrderHasACardOnlyWhileTheEventWouldHearOfIt) {
  Fair fair({.owns = {.orderSlot = SlotType::Special}});
  fair.isJoined = true;
  fair.Register();
  // The order is made once, before a run is known; just its card comes and goes with the run.
  BaseOrderManager::Instance().GenerateOrder({.needs = {101102}, .type = SlotType::Special, .slot = SlotType::Special});
  auto hasCard = [this] {
    Pass(1.1);
    return BaseOrderController::Instance()->GetTaskItemByType(SlotType::Special) != nullptr;
  };
  EXPECT_FALSE(hasCard()) << "no run is known";
  StartEvent("FAIR", 1, 1);
  EXPECT_TRUE(hasCard());
  Skip(kHour);
  EXPECT_FALSE(hasCard());
}

// --- A board of its own ---

constexpr int kOwn = MergeBoardEnum::ShootMouse, kEgg = 30301, kCaterpillar = 30302;

class FairBoard : public EventBoard {
  int InitBoardId() override { return kOwn; }
};

class UIFairBoardController : public UIWindowController {
  // "Board" is the name that OwnBoard's template gives the node; the two must agree for the board
  // to be found.
  void PrivateAwake() override { GetItem("Board")->GetOrAdd<FairBoard>(); }
};

class OwnBoard : public StoryFixture {
 protected:
  static constexpr std::string_view kWindow = "Fair/UIFairBoard";

  OwnBoard() {
    Begin({{"guide", R"({"Id": 1, "TriggerPosition": 4, "TriggerParam": "5", "TargetType": 2, "FinishParam": "30302",
                         "HandsGuide": 1, "RayCast": true, "SaveFlag": true})"}});
    Provide(kWindow,
            ParseTemplate(R"(<Node name="Fair" anchors="fill"><Use template="Activity/Board" name="Board"/></Node>)",
                          kWindow));
    ServeWindow<UIFairBoardController>(kWindow);
    Boards().ResetBoard(kOwn);
  }
  static MergeManager& Boards() { return MergeManager::Instance(); }
  static void Put(int cell, int item) {
    Boards().SetNewBoardItem(cell, item, MergeItemStatus::open, RefreshItemSource::rewards, kOwn);
  }
  FairBoard& Board() const { return *Find("Board")->Get<FairBoard>(); }
};

TEST_F(OwnBoard, TheTutorialTeachesItsMergeThereWhateverHappensOnTheMainBoard) {
  Put(1, kCaterpillar);
  Put(2, kCaterpillar);
  Tutorial().CheckBoard();
  Pass(0.7);
  EXPECT_EQ(Step(), 0) << "its board isn't shown";
  // Opened from the main board and then from home, the window shows step 1 both times, even after
  // an item lands on the main board. Closing it takes the step back to 0.
  for (const bool isAtHome : {false, true}) {
    if (isAtHome) GoHome();
    Open(kWindow);
    Pass(1);
    PutItem(31, 101101);
    Pass(0.2);
    EXPECT_EQ(ShownStep(), 1);
    UIManager::Instance().CloseWindow(kWindow, true);
    Pass(0.1);
    EXPECT_EQ(Step(), 0);
  }

  Open(kWindow);
  Pass(1);
  // The drag goes between the tutorial's own targets, so it proves that they point at two pieces
  // which merge.
  const auto from = Tutorial().GetTarget(GuideTargetType::MergeItem);
  const auto to = Tutorial().GetMoveTarget(GuideTargetType::MergeItem).at(0);
  Pointer::Drag(from.get(), to.get());
  Pass(0.5);
  EXPECT_TRUE(Tutorial().isFinished(1));
}

TEST_F(OwnBoard, ItIsCurrentWhileShownAndBeginsAnewUnderThePlayersEyes) {
  Open(kWindow);
  Put(3, kEgg);
  EXPECT_EQ(Boards().MergeBoardID1(), kOwn);
  EXPECT_FALSE(Boards().GetCodeCountMap({.ignoreOrder = true}).contains(kEgg)) << "orders look at the main board";
  // The reset comes while the window is open, so the shown grid must lose the egg along with the
  // data.
  Boards().ResetBoard(kOwn);
  EXPECT_EQ(Boards().GetLeftEmptyGridCount(kOwn), 10);
  EXPECT_FALSE(Board().GetGridByIndex(3)->board);
  UIManager::Instance().CloseWindow(kWindow, true);
  Pass(0.1);
  EXPECT_EQ(Boards().MergeBoardID1(), MergeBoardEnum::Main);
}

}  // namespace
