#include "activity/conchmusic/ConchMusicModel.h"
#include "activity/kit/Ladder.h"
#include "activity/leaderboard/WeeklyFixture.h"
#include "engine/ui/Canvas.h"
#include "orders/OrderHooks.h"

namespace {

constexpr std::string_view kStart = UINameConst::UIConchMusicStart, kMain = UINameConst::UIConchMusicMain;
constexpr std::string_view kAtHome = "Dc_HomeConchMusic", kTile = "Dc_GameConchMusic";
constexpr int kBiscuit = ConchMusicModel::kDogCookie;  // worth 5

class ConchMusicTest : public PlayingWeekly<GameTest> {
 protected:
  static ConchMusicModel& Model() { return ConchMusicModel::Instance(); }
  // The stages pay 1, 10 and 100 diamonds.
  void Begin(std::array<int, 3> scores = {4, 19, 60}) {
    StartEvent("DOG_HOPE", 1, 48,
               Format(R"({{"conchmusicreward": [{{"Id": 1, "Score": {0}, "RewardId": [101], "RewardNum": [1]}},
                                                {{"Id": 2, "Score": {1}, "RewardId": [101], "RewardNum": [10]}},
                                                {{"Id": 3, "Score": {2}, "RewardId": [101], "RewardNum": [100]}}],
                 "conchmusicexchange": [{{"Id": 1, "Max_value": 50, "Output": 1}}, {{"Id": 2, "Max_value": 100, "Output": 2}},
                                        {{"Id": 3, "Max_value": 200, "Output": 3}}],
                 "conchmusicglobalconfig": [{{"LeastEnterBoardScore": 60}}], "conchmusicleaderboardrewardconfig": []}})",
                      {scores[0], scores[1], scores[2]}));
  }
  int Won() const { return Has(Diamond) - diamonds; }
  static std::string Bar() { return TextOf(OnEntry(kTile, "Slider/Text")); }

  const int diamonds = Has(Diamond);
};

TEST_F(ConchMusicTest, AnOrdersPriceDecidesItsBiscuits) {
  EXPECT_EQ(Model().GetDogCoin(50), 0) << "without tables";
  Begin();
  for (auto [price, biscuits] : {std::pair(0, 1), {50, 1}, {51, 2}, {150, 3}, {1000, 3}})
    EXPECT_EQ(Model().GetDogCoin(price), biscuits) << price;
}

TEST_F(ConchMusicTest, OrdersShowAndBringBiscuitsOnlyWhileItRuns) {
  auto marks = [] {
    OrderCardInfo card;
    OrderHooks::Instance().fillCard(*BaseOrderManager::Instance().CurrentOrders()[0], card);
    return card.marks;
  };
  const auto older = BaseOrderManager::Instance().CurrentOrders()[0];
  older->rewardNums.Set(0, 51);
  EXPECT_TRUE(marks().empty());
  Begin();
  EXPECT_EQ(marks(), (std::vector<ResData>{{kBiscuit, 2}})) << "an order from before the event goes by its coins";
  BaseOrderManager::Instance().DebugFinishOrderIds.insert(older->id);
  BaseOrderManager::Instance().FinishOrder(older);
  EXPECT_EQ(InRewardBox(kBiscuit), 2);
  Serve(500);
  EXPECT_EQ(InRewardBox(kBiscuit), 3) << "a new order goes by the price of its items";

  PutItem(kCell, kBiscuit);
  Skip(48 * kHour);
  Serve(500);
  EXPECT_EQ(Count(kBiscuit), 4);
  Pass(1.1);
  EXPECT_EQ(Count(kBiscuit), 0);
  EXPECT_FALSE(OnEntry(kTile));
  ComeHome();
  EXPECT_FALSE(OnEntry(kAtHome));
  Begin();
  EXPECT_EQ(Home().conchMusic.size(), 1u);
}

TEST_F(ConchMusicTest, AStageIsPaidAtTheTapAndTheTileFillsBeforeItMovesOn) {
  Begin();
  Use(kBiscuit);
  EXPECT_EQ(Won(), 1);
  EXPECT_EQ(Bar(), "0/4");
  Pass(1.3);
  EXPECT_EQ(Bar(), "4/4");
  Pass(2);
  EXPECT_EQ(Bar(), "1/15");
  EXPECT_EQ(TextOf(OnEntry(kTile, "Mark")), "5/60");

  Use(kBiscuit);
  Restart();
  Tap("Root/CloseButton");  // of the poster
  EXPECT_EQ(Bar(), "6/15");
  EXPECT_EQ(Won(), 1);
  Tap(OnEntry(kTile));
  EXPECT_TRUE(Shows(kMain) && !Find("Root/Button")->Active());
}

TEST_F(ConchMusicTest, AnEnvelopeThatNoAlbumTakesIsShownAndFliesAsItsEnergy) {
  StartEvent("DOG_HOPE", 1, 48,
             R"({"conchmusicreward": [{"Id": 1, "Score": 4, "RewardId": [911], "RewardNum": [1]},
                                      {"Id": 2, "Score": 99, "RewardId": [201, 911], "RewardNum": [1, 1]}],
                 "conchmusicexchange": [], "conchmusicglobalconfig": [], "conchmusicleaderboardrewardconfig": []})");
  Pass(1.1);
  EXPECT_EQ(OnEntry(kTile, "Reward")->Get<Image>()->sprite, UserData::GetResourceIcon(Energy));
  auto onBar = [this] { return std::stoi(TextAt("Root/ResourcesGroup/CurrencyBarGroup1/Text")); };
  const int energy = Has(Energy);
  Use(kBiscuit);
  const int paid = Has(Energy) - energy;
  EXPECT_GT(paid, 0);
  Pass(1.5);
  EXPECT_EQ(onBar(), energy) << "it is still on its way";
  for (int frame = 0, before = energy; frame < 240; ++frame) {
    Pass(Pointer::kFrame);
    ASSERT_GE(onBar(), std::exchange(before, onBar())) << frame;
  }
  EXPECT_EQ(onBar(), energy + paid);
  Open(UINameConst::UIConchMusicStart);
  EXPECT_TRUE(Find("Root/Prizes/2")->Active()) << "no place on the poster stays empty";
  EXPECT_EQ(Find("Root/Prizes/2")->Get<CommonRewardItem>()->Reward().id, Energy);
}

TEST_F(ConchMusicTest, AStageLooksMissedOnlyWhenTheTimeIsUpBeforeItIsReached) {
  Begin();
  Use(kBiscuit);
  Pass(4);
  auto missed = [this](DogMainShowType shown) {
    Model().Open(kMain, {shown});
    std::string stages;
    for (auto* stage : Find("Root/ScrollView")->AllBelow<LadderStep>(false))
      if (stage->Find("Reward")->Get<GrayEffect>()->Enabled()) stages += TextOf(&*stage->Find("Number"));
    return stages;
  };
  EXPECT_EQ(missed(DogMainShowType::Open), "");
  Pass(0.6);
  Tap("Root/ButtonClose");
  EXPECT_EQ(missed(DogMainShowType::Failed), "23");
}

TEST_F(ConchMusicTest, ABiscuitPaysOneStageButTheLastStagePaysAllAndIsCelebratedOnce) {
  Begin({1, 2, 10});
  Use(kBiscuit);
  EXPECT_EQ(Won(), 1);
  Use(kBiscuit);
  EXPECT_EQ(Won(), 111);
  EXPECT_FALSE(Shows(kMain));
  ASSERT_TRUE(PassUntil([this] { return Shows(kMain); }));
  Pass(0.6);
  Tap("Root/ButtonClose");
  Use(kBiscuit);
  Pass(4);
  EXPECT_FALSE(Shows(kMain));
  EXPECT_EQ(Bar(), "15");
  EXPECT_EQ(Won(), 111);
}

TEST_F(ConchMusicTest, AStageThatTheLastBiscuitJumpedOverIsPaidAfterTheEnd) {
  Begin({1, 2, 10});
  Use(kBiscuit);
  Pass(3);
  Tap(OnEntry(kTile));
  Skip(48 * kHour);
  ASSERT_TRUE(PassUntil([this] { return Shows(kOwed); }, 3));
  EXPECT_FALSE(Shows(kMain));
  Pass(0.6);
  Tap("Root/Button");
  TakeRewards();
  ComeHome();
  EXPECT_FALSE(Shows(kOwed));
  EXPECT_EQ(Won(), 11);
}

// Once the server has forgotten a week, its record can't tell what a stage that was jumped over would have paid.
TEST_F(ConchMusicTest, NoShippedStageIsSoShortThatABiscuitJumpsOverIt) {
  StartEvent("DOG_HOPE");
  const auto* biscuit = MergeConfigManager::Instance().GetItemConfig(kBiscuit);
  ASSERT_LT(biscuit->Next_level, 0);
  const auto stages = Model().Stages();
  for (int stage = 1; stage <= stages.Top(); ++stage) EXPECT_GE(stages.In(stage, 0).need, biscuit->Value) << stage;
}

TEST_F(ConchMusicTest, ThePosterComesOnceAWeekAndTheMainWindowOnceADay) {
  Begin();
  ComeHome();
  ASSERT_TRUE(Shows(kStart));
  Tap("Root/CloseButton");
  ComeHome();
  EXPECT_FALSE(Shows(kStart) || Shows(kMain));
  Skip(kDay);
  ComeHome();
  ASSERT_TRUE(Shows(kMain));
  Tap("Root/ButtonClose");
  ComeHome();
  EXPECT_FALSE(Shows(kMain));

  Begin();
  ComeHome();
  ASSERT_TRUE(Shows(kStart)) << "another week on the same day";
  Tap("Root/Start/Button");
  EXPECT_TRUE(Shows(kMain));
}

}  // namespace
