// The album as a player meets it: tiles, envelopes, books, stars and the tutorial.
#include <thread>

#include "activity/cards/CardBookFixture.h"
#include "activity/cards/CardUIName.h"
#include "activity/cards/windows/UICardBookController.h"
#include "activity/cards/windows/UICardController.h"
#include "activity/cards/windows/UICardMainController.h"
#include "activity/cards/windows/UIOpenCardController.h"
#include "app/SceneFsm.h"
#include "assets/FilePathTools.h"
#include "assets/testing/FolderServer.h"
#include "assets/versions/VersionManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/testing/LogRecorder.h"
#include "orders/BaseOrderController.h"
#include "sdk/ConfigurationController.h"
#include "testing/OnlineTest.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

using namespace CardUIName;
using Ids = std::vector<int>;
constexpr auto kAlbumTile = CardBookActivityModel::kCollectionEntry,
               kEnvelopeTile = CardBookActivityModel::kPackageEntry;
constexpr auto kStore = UINameConst::UIMainCardGift;
// The answers to the question that comes before a blank card is spent.
constexpr std::string_view kYes = "Root/ButtonGroup/ButtonNew", kNo = "Root/ButtonGroup/ButtonReturn";

// Tiles and pages count from zero, books from one: book 1 is BookTile(0) and Page(0).
std::string BookTile(int index) { return Format("Root/Scroll View/Viewport/Content/CardBook{0}", {index}); }
std::string Page(int index) { return Format("Root/Scroll View/Viewport/Content/Page{0}", {index}); }
// A card's id is its book times 100 plus its place, both from one. So 207 is Card6 on Page1.
std::string Tile(int card) { return Format("{0}/Cards/Card{1}", {Page(card / 100 - 1), card % 100 - 1}); }

// Starts the event before each test and holds the steps that several tests share.
class CardWindowsTest : public WithAlbum<GameTest> {
 protected:
  CardWindowsTest() { StartEvent("CARD_COLLECTION"); }

  bool Sees(const std::string& path) const { return Find(path)->ActiveInScene(); }
  // Takes the id of a book, not the index of its tile.
  void OpenBook(int book) {
    UICardBookController::Open(CardBookCardBookState(book));
    Pass(0.6);
  }
  // The text on the close button is the sign that all cards have landed; an earlier press is
  // ignored. A failed ASSERT leaves only this helper, so the test that called it goes on.
  void WatchAndCloseEnvelope() {
    ASSERT_TRUE(Shows(UIOpenCard));
    ASSERT_TRUE(PassUntil([this] { return Sees("Root/CloseButton/Text"); }));
    Press("Root/CloseButton");
    ASSERT_TRUE(PassUntil([this] { return !Shows(UIOpenCard); }, 2));
  }
  // The wait has to be longer than the time in which the window refuses taps: after 1.4 seconds it
  // still does, after 1.7 it closes. The rewards then fly, and input stays blocked until they
  // land.
  void Claim(std::string_view window) {
    ASSERT_TRUE(Shows(window));
    Pass(1.7);
    Press("Root/ButtonClose");
    Pass(0.5);
    ASSERT_TRUE(PassUntil([] { return !InputBlock::Any(); })) << "the rewards have landed";
  }
  // Counts spare copies too, so a card that was owned already still raises the sum.
  static int AllCopies() {
    int copies = 0;
    for (auto card : CardBookThemeState(1).CardItemStateList()) copies += card.CollectCount();
    return copies;
  }
  // Works only where the reward contains energy, because the entry that was found is read
  // directly.
  static int EnergyOf(const auto& bookOrTheme) {
    const auto rewards = bookOrTheme.CompletedReward();
    return std::ranges::find(rewards, int{Energy}, &ResData::id)->count;
  }
};

TEST_F(CardWindowsTest, TheTileLeadsToTheBooksAndADragOrAnArrowTurnsThem) {
  // With 109 missing, book 1 stays incomplete.
  CollectBook(1, /*butCard=*/109);
  for (int card : {201, 202, 203, 204, 205}) Collect(card);
  Pass(0.1);
  EXPECT_EQ(TextOf(OnEntry(kAlbumTile, "Slider/Text")), Of(AllCopies(), CardBookThemeState(1)));
  Tap(OnEntry(kAlbumTile));
  EXPECT_EQ(TextAt(BookTile(1) + "/Labels/Slider/Text"), Of(5, CardBookCardBookState(2)));
  // The third book has no card at all, so nothing in it can be new.
  EXPECT_FALSE(Sees(BookTile(2) + "/New"));
  Tap(BookTile(1));
  EXPECT_EQ(TextAt("Root/Pager/PageNum"), "2");
  EXPECT_TRUE(Sees("Root/Pager/LeftButton") && Sees("Root/Pager/RightButton"));

  // The path is centred on x = 384. The finger then rests for 0.1 seconds, so `lastStep` is the
  // only motion right before it lifts.
  const auto drag = [this](float way, float lastStep) {  // in pixels
    const Vec2 from{384 - way / 2, 600}, to = from + Vec2{way, 0};
    Pointer::Down(from);
    Pointer::MoveTo(to, 0.3);
    Pass(0.1);
    Pointer::MoveTo(to + Vec2{lastStep, 0});
    Pointer::Up();
    Pass(0.3);
  };
  struct Case {
    float way, lastStep;
    const char* page;
  };
  // Each case starts on the page where the one before it ended, the first on page 2. A drag of 300
  // pixels that ends at rest turns nothing. One of 60 turns the page if the last step goes the
  // same way, but not if it goes back. One of 420 turns it even against the last step.
  for (auto [way, lastStep, page] :
       {Case{-300, 0, "2"}, Case{-60, 5, "2"}, Case{-60, -5, "3"}, Case{420, -5, "2"}, Case{60, 5, "1"}}) {
    drag(way, lastStep);
    EXPECT_EQ(TextAt("Root/Pager/PageNum"), page) << way << ", " << lastStep;
    // The page must have come to rest in the middle, not merely be the one that the pager names.
    EXPECT_NEAR(At(Page(std::stoi(page) - 1)).position.x, 384, 1);
  }
  EXPECT_FALSE(Sees("Root/Pager/LeftButton"));
  const auto books = CardBookThemeState(1).CardBookStateList().size();
  // From page 1 the last page is books - 1 turns away: this press and books - 2 taps.
  Press("Root/Pager/RightButton");
  for (std::size_t page = 2; page < books; ++page) Tap("Root/Pager/RightButton");
  EXPECT_FALSE(Sees("Root/Pager/RightButton"));
  // There is nothing behind the last page, so the drag must spring back.
  drag(-400, -5);
  EXPECT_EQ(TextAt("Root/Pager/PageNum"), std::to_string(books));

  Tap("Root/ButtonClose");
  Press(BookTile(0));
  EXPECT_EQ(TextAt("Root/Pager/PageNum"), "1") << "the kept window jumps to the new book";
}

TEST_F(CardWindowsTest, AnEnvelopeShowsItsCardsOneByOneAndTakesNoTapBeforeTheLastHasLanded) {
  // Only cards of four stars are left out, so no other card in the envelope can be new.
  for (auto card : CardBookThemeState(1).CardItemStateList())
    if (card.Config().Level != 4) Collect(card.Id());
  Gain(911, 1);
  Gain(914, 1);
  Pass(0.5);
  EXPECT_EQ(TextOf(OnEntry(kEnvelopeTile, "RedPoint/Label")), "2");
  const int before = AllCopies(), unviewed = Album().GetUnViewedCardCount();
  // The five cards belong to the album as soon as the envelope is pressed, before one of them is
  // seen.
  Pointer::Press(OnEntry(kEnvelopeTile));
  EXPECT_EQ(AllCopies(), before + 5);
  // The envelope from 914 was opened first. The one from 911, with the id 101, can't be opened
  // while the window shows, and must not be lost by the attempt.
  EXPECT_FALSE(UIOpenCardController::TryOpenSingleCardPackage(101));
  EXPECT_EQ(Waiting(), Ids{101});
  EXPECT_EQ(Find("Root/cardholdeSpine")->Get<Skeleton>()->skin, "Card4");

  // A face runs only once its card has appeared, so this counts the cards shown so far.
  auto seenIn = [this](const char* row) {
    return std::ranges::count_if(Find(row)->AllBelow<CardFace>(), &Component::Running);
  };
  Pass(2.15);
  EXPECT_EQ(seenIn("Root/RewardGroup"), 1);
  Pass(1.3);
  // All five cards are out by now, but the press comes before the last has landed and must do
  // nothing.
  Press("Root/CloseButton");
  ASSERT_TRUE(Shows(UIOpenCard)) << "the last card is still flying";
  EXPECT_EQ(seenIn("Root/RewardGroup/Row0"), 3);
  EXPECT_EQ(seenIn("Root/RewardGroup/Row1"), 2);
  const auto faces = Find("Root/RewardGroup")->AllBelow<CardFace>(/*inactiveToo=*/false);
  // The flags must agree with the album: as many new faces as the count of unviewed cards has
  // grown since the press.
  EXPECT_EQ(std::ranges::count_if(faces, [](auto* face) { return face->Find("New")->Active(); }),
            Album().GetUnViewedCardCount() - unviewed);
  EXPECT_TRUE(faces.back()->Find("New")->Active()) << "the sure card of four stars comes last";
  WatchAndCloseEnvelope();
  EXPECT_FALSE(Shows(UIOpenCard));
  EXPECT_EQ(TextOf(OnEntry(kEnvelopeTile, "RedPoint/Label")), "1");
}

TEST_F(CardWindowsTest, TheCardsFlyIntoTheAlbumsTileAndAtHomeIntoAnAlbumOfTheWindow) {
  // Where the first card is when it goes out of sight.
  auto landing = [this] {
    EXPECT_TRUE(PassUntil([this] { return Sees("Root/CloseButton/Text"); }));
    // Closing sends the cards off; the first is switched off on arrival, and its position then is
    // the place where it landed.
    Press("Root/CloseButton");
    const auto card = Find("Root/RewardGroup/Row0/Container0/Card");
    EXPECT_TRUE(PassUntil([&] { return !card->Active(); }, 1));
    return card->Position();
  };
  // One envelope is for the board, the other for the home screen.
  Gain(911, 2);
  Pass(0.5);
  Tap(OnEntry(kEnvelopeTile));
  EXPECT_NEAR((landing() - OnEntry(kAlbumTile)->Position()).Length(), 0, 0.001);
  ASSERT_TRUE(PassUntil([this] { return !Shows(UIOpenCard); }, 1));

  CardEvent().RecordOf({})->isStart = true;
  ComeHome();
  UIOpenCardController::TryOpenSingleCardPackage(101);
  // At home the cards have to fly to the album inside the window, whose label counts the unviewed
  // cards.
  EXPECT_NEAR((landing() - Find("Root/CollectGroup")->Position()).Length(), 0, 0.001);
  EXPECT_EQ(TextAt("Root/CollectGroup/RedPoint/Label"), std::to_string(Album().GetUnViewedCardCount()));
}

TEST_F(CardWindowsTest, AFullAlbumHasNoPosterAndItsLastEnvelopeBringsEnergy) {
  // Gained while cards are still missing, so it is kept as an envelope. Once the album is full, an
  // envelope among the rewards is paid as energy at once, as the next test shows.
  Gain(913, 1);
  CollectAll();
  while (Album().CollectNextReward()) continue;
  ComeHome();
  EXPECT_FALSE(Shows(UIPopupCardStart));
  GoToBoard();
  Pass(0.5);
  // Read after all rewards of the album have been taken, so that the difference below comes from
  // the envelope alone.
  const int energy = Has(Energy);
  Tap(OnEntry(kEnvelopeTile));
  EXPECT_EQ(Has(Energy), energy + CardTables().CardPackageResourceExchange.Get(913).RewardNum[0]);
  EXPECT_FALSE(Shows(UIOpenCard) || OnEntry(kEnvelopeTile));
}

TEST_F(CardWindowsTest, WhereAnEnvelopeWasPromisedAFullAlbumPromisesItsEnergy) {
  // Energy that stands next to the envelope in the same list, to show that the two amounts become
  // one entry.
  constexpr int kEnvelope = 912, kEnergyBeside = 45;
  const int worth = CardTables().CardPackageResourceExchange.Get(kEnvelope).RewardNum[0];
  auto& orders = BaseOrderManager::Instance();
  // The order is made while the album still has gaps, so its reward is stored as an envelope.
  // Everything below is about this same order.
  const auto order = orders.GenerateOrder({.needs = {101102}, .slot = 100, .rewards = {{Coin, 5}, {kEnvelope, 1}}});
  orders.Announce({order});
  Pass(0.7);
  // What the customer on the board promises: the second gift, after the coins, with its icon's id
  // and its number.
  auto onOrder = [&] {
    const auto gift = BaseOrderController::Instance()->GetTaskItem(order->id())->Find("StartGroup/Start1");
    return ResData{gift->Get<OrderRewardInfo>()->id(), std::stoi(TextOf(&*gift->Find("Text")))};
  };
  // What a reward window lists for the same envelope, found through the arrow that lies beside its
  // cells.
  auto inList = [&] {
    CommonRewardManager::Instance().ShowNormalBoxReward({}, {{Energy, kEnergyBeside}, {kEnvelope, 1}});
    std::vector<ResData> shown;
    for (auto* cell : Find("Root/Arrow")->Parent()->AllBelow<CommonRewardItem>(false)) shown.push_back(cell->Reward());
    return shown;
  };
  EXPECT_EQ(onOrder(), (ResData{kEnvelope, 1}));
  EXPECT_EQ(inList(), (std::vector<ResData>{{Energy, kEnergyBeside}, {kEnvelope, 1}}));

  CollectAll();
  while (Album().CollectNextReward()) continue;
  Pass(1.1);
  EXPECT_EQ(onOrder(), (ResData{Energy, worth}));
  // One entry, not two: the 45 and the worth of the envelope are added up.
  EXPECT_EQ(inList(), (std::vector<ResData>{{Energy, kEnergyBeside + worth}}));
  orders.DebugFinishOrderIds.insert(order->id);
  // What is paid must be what the board promised, although the order was made with an envelope in
  // it.
  EXPECT_EQ(orders.FinishOrder(order)->rewards, (std::vector<ResData>{{Coin, 5}, {Energy, worth}}));
  Open(kStore);
  // The star store, too, shows the energy in place of the number of envelopes.
  const int envelope = CardBookModel::ResourceOf(*CardBookThemeState(1).StarStoreOffers().front());
  EXPECT_EQ(TextAt("Root/GiftGroup1/1/Count"),
            std::to_string(CardTables().CardPackageResourceExchange.Get(envelope).RewardNum[0]));
}

TEST_F(CardWindowsTest, AKilledGameNeitherLosesAnEnvelopeNorOpensItTwiceAndPaysItsBookOnce) {
  ComeHome();
  Tap("Root/Start/Button");  // of the poster, which comes before any reward
  Gain(913, 1);
  Pass(0.1);
  // Ends the game a tenth of a second after the gain; the envelope must have been stored by then.
  Kill();
  ASSERT_EQ(Waiting(), Ids{103});
  Pass(2);
  // Completes the book without paying its reward yet, so the energy read next is the amount before
  // it.
  CollectBook(1);
  const int energy = Has(Energy);
  Pointer::Press(OnEntry(kEnvelopeTile));
  ASSERT_TRUE(Shows(UIOpenCard));
  Pass(0.05);
  // Ends the game when the envelope has hardly begun to open. By then it must be used up and its
  // cards stored.
  Kill();
  EXPECT_EQ(Waiting(), Ids{});
  // One copy of each card of book 1 and the four from the envelope: neither lost nor given twice.
  EXPECT_EQ(AllCopies(), std::ssize(CardBookCardBookState(1).CardItemStateList()) + 4);
  ASSERT_TRUE(Shows(UICardRewardBook)) << "at the start";
  // Ends the game during the celebration. The reward counts as paid from the moment the window
  // shows, so the window must not come back.
  Kill();
  ComeHome();
  EXPECT_FALSE(Shows(UICardRewardBook));
  EXPECT_EQ(Has(Energy), energy + EnergyOf(CardBookCardBookState(1)));
}

TEST_F(CardWindowsTest, BooksThatAnEnvelopeLeavesCompleteAreCelebratedOneByOneAndThenTheTheme) {
  // Two blank cards are held from the beginning; with no gap left at the end they have to be paid
  // out.
  Gain(924, 2);
  CollectAll();
  // All cards are there, but no reward has been taken yet, and so this is still an envelope that
  // can be opened.
  Gain(911, 1);
  Pass(0.5);
  int energy = Has(Energy);
  Tap(OnEntry(kEnvelopeTile));
  // Opening pays nothing by itself; each book pays when its own celebration appears.
  EXPECT_EQ(Has(Energy), energy);
  WatchAndCloseEnvelope();
  Pass(1.4);
  // Clicked directly instead of through the pointer, so it can't be a blocked pointer that holds
  // the click back.
  Find("Root/ButtonClose")->Get<Button>()->Click();
  EXPECT_TRUE(Sees("Root/ButtonClose")) << "it is too early for a tap";
  for (auto book : CardBookThemeState(1).CardBookStateList()) {
    // Added before the window is closed, since the energy is in the wallet as soon as the
    // celebration shows.
    energy += EnergyOf(book);
    EXPECT_EQ(Has(Energy), energy) << book.Id();
    Claim(UICardRewardBook);
  }
  Claim(UICardRewardTheme);
  energy += EnergyOf(CardBookThemeState(1)) + 2 * CardTables().CardPackageResourceExchange.Get(924).RewardNum[0];
  EXPECT_EQ(Has(Energy), energy) << "the blank cards that are left bring energy too";
  EXPECT_FALSE(Shows(UICardRewardBook) || Shows(UICardRewardTheme));
  TakeRewards();

  Tap(OnEntry(kAlbumTile));
  EXPECT_TRUE(Sees("Root/RewardGroup/Completed") && Sees(BookTile(2) + "/Completed"));
  // The bar with the progress gives way to the mark for a complete theme.
  EXPECT_FALSE(Sees("Root/Slider"));
}

TEST_F(CardWindowsTest, APostcardIsNewUntilItHasBeenReadAndThenCountsItsSpareCopies) {
  // Three copies: one for the album and two to spare, hence the +2 at the end.
  Collect(108, 3);
  Tap(OnEntry(kAlbumTile));
  Tap(BookTile(0));
  EXPECT_TRUE(Sees(Tile(108) + "/Have/New"));
  // The number of spare copies has to wait until the card is no longer new.
  EXPECT_FALSE(Sees(Tile(108) + "/Have/Num"));
  // Card 107 is missing, so the tap brings neither the large view nor a notice.
  Tap(Tile(107));
  EXPECT_FALSE(Sees("UICardView") || Shows(UINameConst::UINotice));

  Tap(Tile(108));
  EXPECT_EQ(TextAt("UICardView/Root/Have/Back/Text"), "Dear Odette,\nI ordered two by mistake.\nT.");
  // It was the only unread card, so the flag of its book and the red dot on the board go out
  // together.
  EXPECT_FALSE(Sees(BookTile(0) + "/New"));
  EXPECT_EQ(OnEntry(kAlbumTile, "RedPoint"), nullptr);
  Press("384,100");
  // The way back takes 0.5 seconds. At 0.48 the large card must lie almost exactly on the small
  // one, or a jump would be seen at the end.
  Pass(0.48);
  EXPECT_NEAR((At("UICardView/Root/Have").position - At(Tile(108)).position).Length(), 0, 3);
  Pass(0.1);
  EXPECT_FALSE(Sees("UICardView") || Sees(Tile(108) + "/Have/New"));
  // The small card was hidden through its alpha while the large one showed, and must be visible
  // again.
  EXPECT_EQ(Find(Tile(108) + "/Have")->Get<CanvasGroup>()->alpha, 1);
  EXPECT_EQ(TextAt(Tile(108) + "/Have/Num/Text"), "+2");
}

TEST_F(CardWindowsTest, EveryPostcardCanBeReadInEveryLanguage) {
  CollectAll();
  for (auto book : CardBookThemeState(1).CardBookStateList())
    EXPECT_LE(book.CardItemStateList().size(), 9u) << "more don't fit on the page of book " << book.Id();
  for (auto locale : {"en", "de", "fr", "es", "pt", "ru", "tr", "jp", "kr", "zh"}) {
    SetLanguage(locale);
    // A recorder for each language, so an error is reported with the language that caused it.
    const LogRecorder log;
    OpenBook(1);
    const auto view = Find("UICardView")->Get<CardItemView>();
    for (auto card : CardBookThemeState(1).CardItemStateList()) {
      // Book 1 was opened, yet tiles of all books are found, because one window holds all the
      // pages.
      view->ShowCardItemView(card, Find(Tile(card.Id()) + "/Have"));
      for (auto* text : view->GetNode()->AllBelow<Text>(/*inactiveToo=*/false))
        EXPECT_FALSE(text->CutOff() || text->text.find("card_") != std::string::npos) << text->text;
      // The view ignores a further card while it is busy, so each one is dismissed at once.
      view->Dismiss();
      EXPECT_TRUE(card.GetCardSprite() && card.GetLockSprite()) << card.Id();
    }
    EXPECT_EQ(log.errors, 0) << log.lines;
  }
}

TEST_F(CardWindowsTest, ABlankCardFillsTheChosenGapAfterAQuestionAndMayFinishTheBook) {
  // Book 1 lacks only 107, so the second of the two blank cards will complete it.
  CollectBook(1, /*butCard=*/107);
  Gain(923, 2);
  OpenBook(2);
  EXPECT_TRUE(Sees(Tile(207) + "/NotHave/UniversalCard"));
  EXPECT_FALSE(Sees(Tile(208) + "/NotHave/UniversalCard")) << "it has four stars";
  Tap(Tile(207));
  // After a no the card is still missing, and both blank cards are still there for the steps
  // below.
  Tap(kNo);
  EXPECT_EQ(Copies(207), 0);
  const auto heard = Hear("Gallery");
  Tap(Tile(207));
  Tap(kYes);
  // The exchange is reported first, with the blank card's id 103 and the chosen card, then the
  // card as collected.
  EXPECT_EQ(*heard, "GalleryCollectCardsExchange 103 207\nGalleryCollectCards 207 1\n");
  // The tile's Root node shows only for a while after the gap is filled, and is gone 2.5 seconds
  // later.
  EXPECT_TRUE(Sees(Tile(207) + "/Have") && Sees(Tile(207) + "/Root"));
  EXPECT_EQ(TextAt("Root/UniversalCardGroup/UniversalCard0/RedPoint/Label"), "1");
  EXPECT_EQ(TextAt(Page(1) + "/TopGroup/CardBook/Labels/Slider/Text"), Of(1, CardBookCardBookState(2)));
  Pass(2.5);
  EXPECT_FALSE(Sees(Tile(207) + "/Root"));

  Tap("Root/Pager/LeftButton");
  Tap(Tile(107));
  Tap(kYes);
  Claim(UICardRewardBook);
  EXPECT_TRUE(Sees(Page(0) + "/TopGroup/RewardGroup/Completed"));
  // The last blank card is spent, so its icon goes, and the remaining gaps lose their marks.
  EXPECT_FALSE(Sees("Root/UniversalCardGroup/UniversalCard0") || Sees(Tile(201) + "/NotHave/UniversalCard"));
}

TEST_F(CardWindowsTest, TheAlbumsTileShowsABlankCardForAsLongAsItFillsAGap) {
  auto isReminded = [&] { return OnEntry(kAlbumTile, "Reward") != nullptr; };
  EXPECT_FALSE(isReminded());
  Gain(923, 1);
  Pass(0.1);
  EXPECT_TRUE(isReminded());
  // Fills each gap that the blank card could fill. The card itself is still held, so the reminder
  // must depend on the gaps and not on the number of blank cards.
  for (auto card : CardBookThemeState(1).CardItemStateList())
    if (Album().GetChangeableWildCard(card)) Collect(card.Id());
  Pass(0.1);
  EXPECT_FALSE(isReminded()) << "it fits none of the missing ones";
}

TEST_F(CardWindowsTest, TheStarStoreSellsWhatTheStarsReachOpensItAndClosesWithTheEvent) {
  auto& offer = *CardBookThemeState(1).StarStoreOffers().front();
  // One copy stays in the album and the others count as stars, which brings the player exactly to
  // the price. The red dot wants more than that.
  Collect(101, 1 + offer.Cost);
  Tap(OnEntry(kAlbumTile));
  EXPECT_FALSE(Sees("Root/ExchangeButton/RedPoint")) << "it wants more than the price";
  Collect(101, 10);
  Pass(0.1);
  EXPECT_TRUE(Sees("Root/ExchangeButton/RedPoint"));
  Tap("Root/ExchangeButton");
  // The third offer costs more than the player has: a tip appears and nothing opens.
  Tap("Root/GiftGroup1/3/Button");
  EXPECT_TRUE(!Shows(UIOpenCard) && Sees("Root/TextTip")) << "the stars are too few";

  const auto heard = Hear("Gallery");
  Press("Root/GiftGroup1/1/Button");
  // A second click right after the first must not buy again: the report goes on with the collected
  // cards, and no envelope is left waiting afterwards.
  Find("Root/GiftGroup1/1/Button")->Get<Button>()->Click();
  EXPECT_TRUE(heard->starts_with(
      Format("GalleryStarchestExchange 10 {0}\nGalleryCollectCardsObtain {0} 1\nGalleryCollectCards ", {offer.Id})))
      << *heard;
  WatchAndCloseEnvelope();
  EXPECT_EQ(Waiting(), Ids{});
  EXPECT_EQ(TextAt("Root/StarNum/Num"), std::to_string(Album().GetTotalStarCount()));
  // Gained just before the event is ended, to see what becomes of an envelope that nobody opened.
  Gain(911, 1);
  Option("卡牌", "CardCollectionSetEnd");
  Pass(11.5);
  EXPECT_FALSE(Shows(kStore) || Sees("Root/ExchangeButton"));
  EXPECT_FALSE(OnEntry(kAlbumTile) || OnEntry(kEnvelopeTile));
  EXPECT_EQ(Waiting(), Ids{101}) << "it waits for the next run";
}

TEST_F(CardWindowsTest, TheFirstPosterBringsAnEnvelopeAndTheTutorialLeadsFromItIntoTheBook) {
  TurnOnTutorial({});  // the reset brings the album's steps back
  // A card for the reset to take away.
  Collect(309);
  Option("卡牌", "ResetCardCollection");
  EXPECT_EQ(Copies(309), 0);
  EXPECT_EQ(CardCollection().openThemeList(), Ids{1});
  ComeHome();
  ASSERT_EQ(GuideStep(), 701);
  Pass(2.1);
  // The envelope is there while the poster still shows, before its button has been tapped.
  EXPECT_EQ(Waiting(), Ids{CardBookModel::kGuideCardPackageId});
  Tap("Root/Start/Button");
  ASSERT_EQ(GuideStep(), 702);
  // The poster's button leads from the home screen to the board, where the envelope lies.
  EXPECT_EQ(SceneFsm::Instance().GetCurrSceneType(), StatusType::Game);
  Tap(OnEntry(kEnvelopeTile));
  WatchAndCloseEnvelope();
  ASSERT_EQ(GuideStep(), 704);
  Tap(OnEntry(kAlbumTile));
  ASSERT_EQ(GuideStep(), 705);
  // The tutorial names the tile itself, since the book it points to depends on the cards in the
  // album.
  Tap(Tutorial().GetTarget(GuideTargetType::CardClickCardBook).get());
  ASSERT_EQ(GuideStep(), 706);
  Press("384,300");
  Pass(1);
  EXPECT_FALSE(Shows(UINameConst::UIGuidePortrait)) << "the player may read in peace";
  Tap("Root/ButtonClose");
  ASSERT_EQ(GuideStep(), 708);
  Press("384,300");
  Pass(1);
  Tap("Root/ButtonClose");
  ComeHome();
  // The second visit to the home screen brings neither the poster nor a further step.
  EXPECT_FALSE(Shows(UIPopupCardStart) || Tutorial().CurrentConfig());
}

TEST_F(CardWindowsTest, TheTutorialLeadsIntoABookAlsoWithoutAPostcardOfOneStar) {
  TurnOnTutorial({705});
  // Card 208 has four stars and lies in book 2. The tutorial must therefore open page 2, though no
  // card of one star is there to point to.
  Collect(208);
  Tap(OnEntry(kAlbumTile));
  ASSERT_EQ(GuideStep(), 705);
  Tap(Tutorial().GetTarget(GuideTargetType::CardClickCardBook).get());
  EXPECT_EQ(TextAt("Root/Pager/PageNum"), "2");
}

TEST_F(CardWindowsTest, ASecondThemeBringsItsOwnWindowsAndStandsFirstInTheList) {
  auto tables = LoadAsset<TextAsset>("Configs/CardBook/cardbook")->text;
  // Placed right behind the opening bracket, with a comma of its own, so that the new theme
  // precedes the first in the array.
  tables.insert(tables.find('[') + 1,
                R"({"Id": 2, "Name": "ui_cards_albums", "CardBooks": [1], "IconSprite": "Icon_DearOdette"},)");
  Write("Configs/CardBook/cardbook", tables);
  for (auto path : {UICardMain, UIPopupCardStart, std::string_view("CardBook1/DynamicGame_CardCollection")})
    Provide(InTheme(2, path), LoadAsset<NodeTemplate>(path));
  Skip(1);
  const LogRecorder noSuchBundles;
  StartEvent("CARD_COLLECTION", 1, 72, RunOfTheme(2));
  // The restart loads the tables anew, and with them the windows of the second theme are
  // registered.
  Restart();
  ComeHome();
  ASSERT_TRUE(Shows("CardBook2/UIPopupCardStart"));
  Tap("Root/CloseButton");

  Open(UINameConst::UIMainCard);
  Pass(0.5);
  constexpr std::string_view kCards = "Root/Scroll View/Viewport/Content/Card";
  EXPECT_TRUE(Sees(Format("{0}0/New", {kCards})));
  // Card1 is now the first theme. Its album can still be opened, but without a clock.
  Tap(Format("{0}1", {kCards}));
  EXPECT_TRUE(Shows(UICardMain));
  EXPECT_FALSE(Sees("Root/TimeGroup")) << "the first theme isn't running";
  Tap("Root/ButtonClose");
  Tap(Format("{0}0", {kCards}));
  EXPECT_TRUE(Shows("CardBook2/UICardMain") && Sees("Root/TimeGroup"));
}

TEST_F(CardWindowsTest, TheButtonForTheHomeScreenCountsNewCardsAndHidesAtTheEnd) {
  // Built by hand under Root, so the button is tested without the home screen around it.
  auto* button = LoadAsset<NodeTemplate>("CardBook1/DynamicHome_CardCollection")->Create(Find("Root"));
  Collect(101);
  button->Add<Home_CardBook>();
  EXPECT_EQ(TextOf(button->Find("RedPoint/Label").get()), "1");
  Tap(button);
  EXPECT_TRUE(Shows(UICardMain));
  // By then the event is over, and the button has to notice it by itself within about a second.
  Skip(4 * kDay);
  Pass(1.1);
  EXPECT_FALSE(button->Active());
}

// The album with an event that comes from a server instead of from the test.
class CardsOnline : public WithAlbum<OnlineTest> {
 protected:
  CardsOnline() {
    // End minus start is 2,419,200,000 milliseconds, exactly the 28 days after which it repeats,
    // so the runs follow each other without a gap. It must be on the server before the game
    // starts.
    server.Enter("activities/album.json", R"({"ActivityType": "OPS_EVENT_TYPE_CARD_COLLECTION", "RepeatDays": 28,
                                              "StartTime": 1767744000000, "EndTime": 1770163200000})");
    Start();
    Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::CardCollection);
  }
  // Makes the game ask the server, waits for the answer and returns the id of the run it now has.
  std::string FetchRun() {
    Option("1_界面", "UpdateActivity");
    Pass(2.1);
    return CardEvent().ActivityId();
  }
};

TEST_F(CardsOnline, TheServersNextRunGoesOnWithTheSameAlbumAndItsEnvelopes) {
  const auto first = FetchRun();
  Collect(101);
  Gain(912, 1);
  // One full period on, the time lies in the next run, which has a new id but must show the same
  // album.
  Skip(28 * kDay);
  EXPECT_NE(FetchRun(), first);
  EXPECT_EQ(TextOf(OnEntry(kAlbumTile, "Slider/Text")), Of(1, CardBookThemeState(1)));
  EXPECT_TRUE(OnEntry(kEnvelopeTile));
}

TEST_F(CardsOnline, TheNextRunIsThereSomeSecondsAfterTheEndOfTheLast) {
  FetchRun();
  // The time left is in milliseconds; this stops about 20 seconds before the end, so the fetch
  // still finds the old run.
  Skip(CardEvent().GetActivityLeftTime() / 1000 - 20);
  const auto last = FetchRun();
  ASSERT_TRUE(CardEvent().IsRunning());
  // Some 18 seconds of the old run are left after the fetch, so the next has about 17 to appear.
  EXPECT_TRUE(PassUntil([&] { return CardEvent().IsRunning() && CardEvent().ActivityId() != last; }, 35));
}

TEST_F(CardsOnline, AnEnvelopeThatComesAfterAStartWithoutANetworkWaitsForTheAlbum) {
  FetchRun();
  Device::Get().reachability = Reachability::None;
  // Started without a network, the game doesn't know of the event when the envelope comes.
  Restart();
  const int energy = Has(Energy);
  CommonRewardManager::Instance().PopCommonReward({{ResourceId::CardPackagePayLevel5, 1}}, ItemChangeReason::BpEnd);
  Pass(1.5);
  TakeRewards();
  // An album that isn't there yet must not be taken for a full one, whose envelopes turn into
  // energy.
  EXPECT_EQ(Has(Energy), energy);
  EXPECT_FALSE(OnEntry(kEnvelopeTile));

  Device::Get().reachability = Reachability::Local;
  // The network alone is enough: the tile has to appear without another restart.
  EXPECT_TRUE(PassUntil([] { return OnEntry(kEnvelopeTile) != nullptr; }, 60));
}

class CardThemeFilesTest : public WithAlbum<GameTest> {
 protected:
  // For what another thread does, however busy the machine is.
  void Await(const Callback<bool()>& condition) {
    // Each turn steps the game by 0.01 seconds and sleeps 2 real milliseconds, which gives the
    // other thread time to work. All turns together last at least a minute.
    for (int i = 0; i < 30'000 && !condition(); ++i) {
      Engine::Step(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    ASSERT_TRUE(condition());
  }
};

TEST_F(CardThemeFilesTest, TheEventStaysClosedUntilItsThemeHasComeAndAFailedDownloadIsTriedAgain) {
  auto& versions = VersionManager::Instance();
  const auto folder = Files::DataFolder() + "/server";
  // Nothing lies in the folder yet, so the first download has to fail.
  FolderServer server(folder);
  Device::Get().reachability = Reachability::Local;
  Pass(3.1);  // the game notices, and reads its version file again
  ConfigurationController::Instance().Res_Server_URL_Beta = server.url;
  const auto newer = versions.GetLocalVersion()->Clone();
  // The group is copied before its hashes change. The local version must keep the old ones, for it
  // is the difference that makes the two bundles count as outdated.
  const auto group = std::make_shared<VersionItemInfo>(*newer->ResGroups["CardBook"]);
  newer->ResGroups["CardBook"] = group;
  ASSERT_EQ(group->AssetBundles.size(), 2u);
  for (auto& [name, bundle] : group->AssetBundles) bundle.HashString = "new";
  versions.SetRemoteVersion(newer);

  const LogRecorder failures;
  StartEvent("CARD_COLLECTION");
  ASSERT_FALSE(CardEvent().IsRunning());
  Await([&] { return !server.Heard().empty(); });  // the event asks by itself
  Open(UINameConst::UIMainCard);
  const auto tile = Find("Root/Scroll View/Viewport/Content/Card0");
  EXPECT_EQ(TextOf(tile->Find("DownLoad/ProgressSlider/Text").get()), "0%");
  // The bar disappears once the download has ended, here because it failed.
  Await([&] { return !tile->Find("DownLoad/ProgressSlider")->Active(); });
  EXPECT_FALSE(CardEvent().IsRunning());

  // Puts the bundles where the game asks for them: under the platform, the version and the name.
  for (auto& [name, bundle] : group->AssetBundles)
    FilePathTools::CopyFile(versions.GetBundleFile(name), folder + "/android/" + newer->Version + "/" + name);
  Pass(0.5);
  // A tap on the tile starts the second attempt.
  Tap(tile);
  Await([&] { return !tile->Find("DownLoad")->Active(); });
  EXPECT_TRUE(CardEvent().IsRunning());
  Tap(tile);
  EXPECT_TRUE(Shows(UICardMain));
}

}  // namespace
