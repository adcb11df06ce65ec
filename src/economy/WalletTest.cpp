/*
 * Runs the wallet and the energy refill against a small configuration and checks both the stored
 * amounts and what is told about them. The fixture writes the configuration, starts the app and
 * then collects the listed events and the analytics calls as lines of text in one story. A test
 * changes amounts through UserData or EnergyModel and compares the story with what it expects.
 * Tests about saving restart in between and read the amounts again.
 */
#include "app/UserData.h"
#include "economy/energy/EnergyModel.h"
#include "economy/rewards/UIItemData.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"

namespace {

class Wallet : public NotStartedTest {
 protected:
  Wallet() {
    // Has to be written before Start(), so that the first resources and the refill are read from
    // it: a cap of 100, a start at 95, and one point each 120 seconds.
    Write("configs/global/globalconfig",
          R"({"globalconfignumber": [{"Id": 1, "Key": "MaxUserEnergy", "Value": "100"},
             {"Id": 2, "Key": "EnergyRefillTime", "Value": "120"}, {"Id": 3, "Key": "EnergyRefillAmount", "Value": "1"},
             {"Id": 4, "Key": "InitCoin", "Value": "30"}, {"Id": 5, "Key": "InitEnergy", "Value": "95"}]})");
    Start();
    auto& bus = EventDispatcher::Instance();
    for (auto name :
         {EventEnum::UserDataAddRes, EventEnum::UserDataConsumeRes, EventEnum::AddRes, EventEnum::ConsumeRes,
          EventEnum::AddCoin, EventEnum::UserDataUpdate, EventEnum::BATTLE_PASS_TASK_REFRESH,
          EventEnum::BATTLE_PASS_II_TASK_REFRESH, EventEnum::BATTLE_PASS_III_TASK_REFRESH,
          EventEnum::MERGE_REWARD_REFRESH, EventEnum::EnergyChanged})
      bus.AddEventListener(name, [this](const BaseEvent& event) {
        // The type comes first and each value follows after a space, so a value with empty text
        // leaves a space at the end, as in "AddCoin 5 ".
        story.push_back(event.type);
        for (auto& value : event.datas) story.back() += " " + ToText(value);
      });
    // Goes into the same story as the events, so the tests also fix the order between the two.
    GameBIManager::Instance().onItemChange +=
        [this](int id, std::int64_t amount, std::uint64_t current, const ItemChangeReasonArgs& reason) {
          story.push_back(Format("analytics {0} {1} {2} {3}", {id, amount, current, EnumName(reason.reason)}));
        };
  }
  using Story = std::vector<std::string>;
  // What has been told since the last time, at once and in the next frame.
  Story Told() {
    Engine::Step(0);
    return std::exchange(story, {});
  }
  auto& Purse() { return UserData::Instance(); }
  auto& Energy() { return EnergyModel::Instance(); }
  auto& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

  Story story;
};

TEST_F(Wallet, ANewPlayerGetsTheFirstResourcesOnce) {
  EXPECT_EQ(Purse().GetRes(ResourceId::Coin), 30);
  EXPECT_EQ(Energy().EnergyNumber(), 95);
  // A second gift on top of the first would show as 60 coins.
  Restart();
  EXPECT_EQ(Purse().GetRes(ResourceId::Coin), 30);
}

TEST_F(Wallet, SpendingTakesWhatIsThereAndTellsEverybody) {
  int missing = 0;
  EXPECT_FALSE(Purse().CanAfford(ResourceId::Coin, 50, missing));
  EXPECT_EQ(missing, 20);
  // The 30 coins are there, so it is the diamond that fails: every price in the list must be met.
  // An empty list costs nothing and passes.
  EXPECT_FALSE(Purse().CanAfford({{ResourceId::Coin, 30}, {ResourceId::Diamond, 1}}));
  EXPECT_TRUE(Purse().CanAfford(std::vector<ResData>{}));
  // Asking for more than there is empties the purse and goes no lower. Analytics get the 30 that
  // really left, the battle pass tasks and ConsumeRes the 50 that were asked for.
  Purse().ConsumeRes(ResourceId::Coin, 50, ItemChangeReason::BuyBag);
  EXPECT_EQ(Purse().GetRes(ResourceId::Coin), 0);
  EXPECT_EQ(Told(), (Story{"analytics 102 -30 0 BuyBag", "UserDataConsumeRes", "UserDataUpdate 102",
                           "BATTLE_PASS_TASK_REFRESH 3 102 50", "BATTLE_PASS_II_TASK_REFRESH 3 102 50",
                           "BATTLE_PASS_III_TASK_REFRESH 3 102 50", "ConsumeRes 102 50"}));
}

TEST_F(Wallet, CoinsThatWereNotEarnedAreOnlyStored) {
  // With both flags set the coins are stored and analytics hear of them, but AddCoin, AddRes and
  // the battle pass tasks stay silent.
  Purse().AddRes(ResourceId::Coin, 5, ItemChangeReason::Debug, true, true);
  EXPECT_EQ(Told(), (Story{"analytics 102 5 35 Debug", "UserDataAddRes"}));
  Purse().AddRes(ResourceId::Coin, 5, ItemChangeReason::Debug);
  EXPECT_EQ(Told(),
            (Story{"analytics 102 5 40 Debug", "AddCoin 5 ", "UserDataAddRes", "BATTLE_PASS_TASK_REFRESH 5 102 5",
                   "BATTLE_PASS_II_TASK_REFRESH 5 102 5", "BATTLE_PASS_III_TASK_REFRESH 5 102 5", "AddRes 102 5"}));
}

TEST_F(Wallet, EveryAmountFindsItsPlaceAndLasts) {
  Home().level = 999;  // where experience is no longer spent
  for (int id : {ResourceId::Diamond, ResourceId::Exp, ResourceId::BagToken, ResourceId::Fishpond_token}) {
    Purse().AddRes(id, 1234567, ItemChangeReason::Debug);
    Purse().AddRes(id, -300, ItemChangeReason::Debug);  // a slip in a table of rewards takes nothing away
    // Leaves 1234566 of each: 1234567 were added, the -300 changed nothing, and one is taken off
    // here.
    Purse().SetRes(id, Purse().GetRes(id) - 1, ItemChangeReason::Debug);
  }
  Restart();
  for (int id : {ResourceId::Diamond, ResourceId::Exp, ResourceId::BagToken, ResourceId::Fishpond_token}) {
    EXPECT_EQ(Purse().GetRes(id), 1234566) << id;
    Purse().SetRes(id, -5, ItemChangeReason::Debug);
    EXPECT_EQ(Purse().GetRes(id), 0) << id;
  }
  for (int id : {ResourceId::Diamond, ResourceId::Energy}) {
    // Energy starts at 95 and passes INT_MAX with the first addition, diamonds with the second.
    // The sum must stop there and not wrap to a negative number.
    for (int i = 0; i < 2; ++i) Purse().AddRes(id, INT_MAX, ItemChangeReason::Debug);
    EXPECT_EQ(Purse().GetRes(id), INT_MAX) << "a purse that is full stays full";
  }
}

TEST_F(Wallet, APriceTurnsRedWhileThePlayerCannotPayIt) {
  auto* node = Node::Create("Price");
  auto* number = Node::Create("Number", node)->Add<Text>();
  // Set before the UIItemData is made; a price that can be paid must get this green back after it
  // was red.
  number->color = {0, 1, 0};
  UIItemData price(node, "Icon", "", "Number");
  price.SetData({ResourceId::Coin, 1500}, UIItemData::PlusNumber, true, true);
  EXPECT_EQ(number->text, "+ 1,500");
  EXPECT_EQ(number->color, (Color{1, 0, 0}));
  // Exactly the 30 coins of a new player, so the price can just be paid.
  price.SetData({ResourceId::Coin, 30}, UIItemData::MultiNumber, true, true);
  EXPECT_EQ(number->text, "x 30");
  EXPECT_EQ(number->color, (Color{0, 1, 0}));
}

TEST_F(Wallet, MergeItemsGoToTheBoard) {
  std::vector<ResData> taken;
  Purse().addRewardItem = [&](int id, int count) { taken.push_back({id, count}); };
  Purse().AddRes({{10101, 2}}, ItemChangeReason::Debug);
  Purse().AddRes(10102, 1, ItemChangeReason::Debug, false);
  EXPECT_EQ(taken, (std::vector<ResData>{{10101, 2}, {10102, 1}}));
  // Two additions lead to a single refresh, and neither is told to analytics.
  EXPECT_EQ(Told(), Story{"MERGE_REWARD_REFRESH"});
}

// --- Energy ---

TEST_F(Wallet, EnergyComesBackWithTime) {
  struct Case {
    int energy, after;
    std::int64_t startMoves;
  };
  const std::int64_t minutes10 = 600'000;
  // EnergyModel refills nothing until its cap has been worked out, which this call does.
  Energy().MaxEnergyNum();
  for (auto [energy, after, startMoves] :
       {Case{90, 95, minutes10}, Case{95, 100, minutes10 + 5000}, Case{120, 120, 0}}) {
    // 605 seconds have passed, five intervals of 120 and 5 seconds more. From 90 the start moves
    // by 600 seconds and the rest counts on; from 95 the cap is reached and the start becomes now;
    // 120 is above the cap and nothing moves.
    Home().energy = energy;
    const auto start = Clock::ServerMs() - minutes10 - 5000;
    Home().lastAddEnergyTime = start;
    Engine::Step(0);
    EXPECT_EQ(Energy().EnergyNumber(), after);
    EXPECT_EQ(Home().lastAddEnergyTime - start, startMoves);
  }
  Restart();
  EXPECT_EQ(Energy().EnergyNumber(), 120);

  EXPECT_TRUE(Energy().CostEnergy(29, ItemChangeReason::UseBuilding));
  EXPECT_EQ(Home().lastAddEnergyTime, Clock::ServerMs()) << "the interval begins when energy drops below the cap";
  Pass(50);
  EXPECT_TRUE(Energy().CostEnergy(1, ItemChangeReason::UseBuilding)) << "and goes on while the player spends";
  // Now at 90 of 100: 50 of 120 seconds are over, so the next point comes in 70 seconds and nine
  // more take a full interval each.
  EXPECT_NEAR(static_cast<double>(Energy().MilisecondsBeforeEnergyFull()), 70'000 + 9 * 120'000, 50);
  EXPECT_FALSE(Energy().CostEnergy(91, ItemChangeReason::UseBuilding));

  Home().lastAddEnergyTime = Clock::ServerMs() + 24 * 3'600'000;
  // The first update pulls the start back to now, and the second to spare leaves room for one
  // whole interval after it.
  Pass(121);
  EXPECT_EQ(Energy().EnergyNumber(), 91) << "a clock that was a day ahead costs no day";
}

TEST_F(Wallet, UnlimitedEnergyCostsNothingAndEnds) {
  Clock::SetServerMs(1'000'500);
  for (int seconds : {20, 40}) Purse().AddRes(ResourceId::Infinity_Energy, seconds, ItemChangeReason::Debug);
  // The end is kept in whole seconds. At 1000.5 the first 20 seconds give 1020, which leaves 19.5;
  // with 40 more the end is 1060, so 59.5 seconds are left.
  EXPECT_EQ(Home().unlimitEnergyEndUTCTimeInSeconds, 1060);
  EXPECT_EQ(Purse().GetRes(ResourceId::Infinity_Energy), 59'500);
  Energy().MaxEnergyNum();
  Pass(0.1);
  Told();
  EXPECT_TRUE(Energy().CostEnergy(10, ItemChangeReason::UseBuilding));
  EXPECT_EQ(Told(), Story{});
  // Outlasts the unlimited time but not a refill of 120 seconds, so energy is still 95 and only
  // the end is told, with a change of 0.
  Pass(61);
  EXPECT_EQ(Told(), Story{"EnergyChanged 0 95 0"});
}

TEST_F(Wallet, ABattlePassRaisesTheCapUntilTheNextStart) {
  bool bought = true;
  Energy().isPassBought.push_back([&] { return bought; });
  EXPECT_EQ(Energy().MaxEnergyNum(), 150);
  // Above the usual cap of 100 but below 150, so it refills only because of the pass.
  Home().energy = 120;
  Pass(121);
  EXPECT_EQ(Energy().EnergyNumber(), 121);
  bought = false;
  EXPECT_EQ(Energy().MaxEnergyNum(), 150);
  Restart();
  EXPECT_EQ(Energy().MaxEnergyNum(), 100);
}

}  // namespace
