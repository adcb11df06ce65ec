/*
 * Plays balloons through on the merge screen: when one may come, what it carries, and how it is
 * paid for by video, diamonds or money. The fixture feeds the neighbour's orders from `needs`,
 * which tests rewrite as they go. Next() moves the clock past the wait and asks LuckyBalloon
 * directly, and OpenNext() goes on to the tapped balloon and its window. Videos, shop and settings
 * have to be in place before the balloon that is to depend on them.
 */
#include "config/ad/AdConfigHandle.h"
#include "config/tables/GlobalConfigManager.h"
#include "merge/MergeNeighbours.h"
#include "merge/MergeScreenFixture.h"
#include "merge/balloon/MergeMainBalloon.h"

namespace {

constexpr int kFlower = 101106, kPiece = 101102, kBread = 111106, kRoll = 111102, kEnergy = 20202;
constexpr auto kBalloon = "BoxWithBalloon/ButtonTargetGraphic", kVideo = "Root/ButtonGroup/PlayButton",
               kDiamonds = "Root/ButtonGroup/ButtonBuy", kMoney = "Root/ButtonGroup/ButtonBuyNew";

// A neighbour wants a flower, and the player holds one piece of its chain.
struct BalloonTest : MergeScreenTest {
  // The hook reads `needs` at the time of the call, so a test may change the orders after this.
  BalloonTest() {
    MergeNeighbours::Instance().orderNeeds = [this] { return needs; };
    Put(31, kPiece);
  }
  static Ad::Common& Settings() { return const_cast<Ad::Common&>(*AdConfigHandle::Instance().GetCommon()); }
  static int Rest() { return GlobalConfigManager::Instance().GetNumValue("ballon_cd"); }
  static int Rewards() { return Boards().GetRewardCount(kMain); }
  // One second beyond the wait, so that a refusal has another cause than the wait.
  std::optional<BalloonOffer> Next() {
    Skip(Rest() + 1);
    return LuckyBalloon::Instance().Check();
  }
  // The balloon starts above the screen; 15 seconds of flight bring it to where a tap can reach
  // it.
  void OpenNext() {
    MergeMainController::Instance()->Balloon().TryShow(Next().value());
    Pass(15);
    Tap(kBalloon);
  }
  void HaveShop() {
    StoreHooks::Instance().price = [] { return std::string("1.99"); };
    StoreHooks::Instance().purchase = [this](int id, Origin) { return ordered = id; };
  }

  std::vector<ResData> needs{{kFlower, 1}};
  int ordered = 0;
};

// The screen asks once a minute: nothing is there after 55 seconds, while after 75 a balloon has
// been under way long enough to be tapped.
TEST_F(BalloonTest, BringsTheMissingTwinForDiamonds) {
  HaveVideos();
  Pass(55);
  EXPECT_FALSE(IsSeen(kBalloon));
  Pass(20);
  std::vector<std::string> told;
  GameBIManager::Instance().onGameEvent += [&](GameEventType type, auto& kind, auto& how, auto&) {
    told.push_back(Format("{0} {1} {2}", {static_cast<int>(type), kind, how}));
  };
  Tap(kBalloon);
  // The price has to be read before paying, since there is none once the next wait has begun.
  const int left = Diamonds() - LuckyBalloon::Instance().DiamondPrice().value();
  Press(kDiamonds);
  EXPECT_EQ(Diamonds(), left);
  EXPECT_FALSE(LuckyBalloon::Instance().DiamondPrice()) << "the next one has to wait";
  EXPECT_EQ(told, (std::vector<std::string>{"85 dia&rv ", "86 dia&rv diamond", "87 dia&rv diamond"}));
  GameBIManager::Instance().onGameEvent.Clear();
  ASSERT_EQ(Rewards(), 1);
  EXPECT_EQ(Boards().GetRewardItem(0, kMain)->id, kPiece);
  EXPECT_FALSE(Shows(UINameConst::UIPopupLuckyBalloon));
  EXPECT_FALSE(IsSeen(kBalloon));
  Skip(Rest() - 30);
  EXPECT_FALSE(LuckyBalloon::Instance().Check());
  EXPECT_TRUE(Next());
}

// Goes down the order of preference by filling each gap in turn: the twin for the flower, then the
// roll, then a twin for the lone energy item, and seeds when that is a pair too. Without orders
// nothing comes.
TEST_F(BalloonTest, WhatItCarries) {
  using Gifts = std::vector<ResData>;
  Settings().LuckBalloonResRatio = 100;
  static_cast<std::vector<int>&>(Settings().LuckBalloonResIds) = {kEnergy};
  needs = {{kBread, 1}, {kFlower, 1}};
  Put(10, kBread);
  PutInBag(kRoll);
  for (int i = 0; i < 10; ++i) EXPECT_EQ(Next()->rewards, (Gifts{{kPiece, 1}})) << "the bread is there already";
  UserData::Instance().AddRes(kPiece, 1, {});
  EXPECT_EQ(Next()->rewards, (Gifts{{kRoll, 1}})) << "the flowers are a pair now";

  needs = {{kFlower, 1}};
  Put(11, kEnergy);
  EXPECT_EQ(Next()->rewards, (Gifts{{kEnergy, 1}}));
  Put(12, kEnergy);
  const auto cheap = Next()->rewards.at(0);
  EXPECT_EQ(Row(cheap.id).In_line, kSeeds);
  // Whole division: a budget of 100 and a price of 30 would give 3 seeds.
  EXPECT_EQ(cheap.count, Settings().LuckyBalloonPrice / Row(cheap.id).Price);
  needs.clear();
  EXPECT_FALSE(Next());
}

TEST_F(BalloonTest, ComesOnlyWhenItCanBeTaken) {
  AdHooks::Instance().isLoading = [] { return true; };
  EXPECT_FALSE(Next());
  HaveVideos();
  Settings().LuckyBalloonLimit = 1;
  LuckyBalloon::Instance().Take(Next().value());
  EXPECT_FALSE(Next());
  Skip(86400);
  EXPECT_TRUE(Next());
  // The first Check after the clock went back is refused but starts a new wait from the present
  // time, which Next() then sits out.
  Skip(-30 * 86400);
  EXPECT_FALSE(LuckyBalloon::Instance().Check());
  EXPECT_TRUE(Next()) << "a clock that was ahead costs one wait, not a month";
  Home().level = 1;
  EXPECT_FALSE(Next());
}

// Without a video the diamond button shows even to a player who has none, and tapping it pays
// nothing out.
TEST_F(BalloonTest, WaitsWhileThePlayerDecidesAndFloatsOn) {
  SetDiamonds(0);
  OpenNext();
  EXPECT_FALSE(IsSeen(kVideo));
  const auto held = Find(kBalloon)->Parent()->Position();
  Tap(kDiamonds);
  EXPECT_EQ(Rewards(), 0);
  EXPECT_EQ(Find(kBalloon)->Parent()->Position(), held);
  UIManager::Instance().CloseWindow(UINameConst::UIPopupLuckyBalloon, true);
  Pass(1);
  EXPECT_LT(Find(kBalloon)->Parent()->Position().y, held.y);
}

TEST_F(BalloonTest, CatchesNoItemThatIsDroppedOnTheBagBehindIt) {
  auto& screen = *MergeMainController::Instance();
  screen.Balloon().DebugShowPay(0);
  // 60 seconds is the whole flight, so the balloon must cover the bag at some point within it.
  ASSERT_TRUE(PassUntil([&] { return !Pointer::Reaches(screen.bagTrans().get()); }, 60));
  Drop(31, "Root/BottomGroup/BagBtn");
  EXPECT_EQ(Boards().GetBagCount(kMain), 1);
}

TEST_F(BalloonTest, AVideoPaysWhenItWasWatchedToItsEnd) {
  HaveVideos();
  SetDiamonds(0);
  OpenNext();
  EXPECT_FALSE(IsSeen(kDiamonds));
  // The unwatched video comes first: the window has to stay open for the second tap.
  for (bool isWatched : {false, true}) {
    Tap(kVideo);
    endVideo(isWatched);
    EXPECT_EQ(Rewards(), isWatched);
    EXPECT_EQ(IsSeen(kBalloon), !isWatched);
  }
}

TEST_F(BalloonTest, NowAndThenItIsAParcelForMoney) {
  HaveVideos();
  EXPECT_FALSE(Next()->pack) << "not without a shop";
  HaveShop();
  auto& pack = *AdConfigHandle::Instance().GetBallPack().at(0);
  // With an Interval of 3, say, three free balloons pass and the fourth, from OpenNext(), is the
  // parcel.
  for (int shown = 1; shown <= pack.Interval; ++shown) EXPECT_FALSE(Next()->pack) << shown;
  OpenNext();
  EXPECT_FALSE(IsSeen(kVideo) || IsSeen(kDiamonds));
  EXPECT_EQ(TextOf(Format("{0}/Text", {kMoney})), "1.99");
  Tap(kMoney);
  EXPECT_EQ(ordered, pack.ShopItem);
  EXPECT_EQ(Rewards(), 0);

  const int items = pack.Count[0];
  Kill();
  // Clears what the save remembers of the order, so the delivery has nothing but the product to go
  // by.
  Home().balloon.shopID = 0;
  auto product = *GlobalConfigManager::Instance().GetTableShopByID(ordered);
  EXPECT_EQ(StoreHooks::Instance().Deliver({product}), Delivery::Done) << "the product alone names the parcel";
  EXPECT_EQ(Rewards(), items);
  product.Id = 424242;
  EXPECT_EQ(StoreHooks::Instance().Deliver({product}), Delivery::Pending);
}

}  // namespace
