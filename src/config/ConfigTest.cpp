/*
 * Tests the settings that decide on offers, prices and switches, first with rules on the device,
 * then with replies from a scripted server and a scripted configuration service. CommonRow() and
 * AdDocument() write the ad rules, and the id of the row in force tells whose rules have won. The
 * server tests publish a reply, let the game ask, and often restart without a network to see what
 * was stored. Skip(), Pass() and Engine::Step() move the time, so days go by at once.
 */
#include <thread>

#include "config/ABTestManager.h"
#include "config/ChangeableConfig.h"
#include "config/FunctionsSwitchManager.h"
#include "config/PlayerPropertiesManager.h"
#include "config/ad/AdConfigHandle.h"
#include "config/ad/AdConfigManager.h"
#include "config/ad/ConsumeExtendManager.h"
#include "config/ad/UserGroupManager.h"
#include "config/hub/ConfigHubManager.h"
#include "config/tables/AdConfigExtendConfigManager.h"
#include "engine/io/Preferences.h"
#include "platform/RemoteConfigService.h"
#include "protocol/personas_api.pb.h"
#include "protocol/remote_config.pb.h"
#include "sdk/SDKEvents.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageHome.h"
#include "testing/OnlineTest.h"

namespace {

constexpr int kHour = 3600;

auto& Ads() { return AdConfigManager::Instance(); }
auto& Handle() { return AdConfigHandle::Instance(); }
auto& Groups() { return UserGroupManager::Instance(); }
auto& Account() { return StorageManager::Instance().GetStorage<StorageCommon>(); }
auto& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }

// The row fits many platform and purchase groups, so a test has to spell out only what it varies.
// By default the highest purchase sets no limit.
std::string CommonRow(int id, std::string_view more = R"("MaxpayGroup": [-1])") {
  return Format(
      R"({{"Id": {0}, "PlatformGroup": [11, 12, 21, 22], "SubUserGroup": [101, 201, 301, 304, 401], "UserGroup": [100], {1}}})",
      {id, more});
}
std::string AdDocument(std::string_view commons, std::string_view bonuses = "") {
  return Format(
      R"({{"common": [{0}], "bonus": [{1}], "rvad": [], "interstitialad": [], "global": [], "rules": [{{"GroupId": 7}}]}})",
      {commons, bonuses});
}

// --- Offers ---

TEST_F(GameTest, TheShippedRulesGiveEveryPlayerOffersThatExist) {
  // Goes through the groups by their names in the enum, so a new one without a row in the shipped
  // rules fails here.
  for (auto& [group, name] : NamesOf<CommercialUserType>()) {
    auto* common = Handle().GetCommon(group);
    ASSERT_TRUE(common) << name;
    EXPECT_TRUE(Handle().GetConsumeExtendID(common->LuckyBalloon));
    EXPECT_TRUE(Handle().GetRvAd(group, ADConstDefine::RV_BALLOON));
  }
  EXPECT_FALSE(Handle().GetBallPack().empty() || Handle().GetEnergyShops().empty() ||
               Handle().GetIceBreakPacks().empty());
  EXPECT_TRUE(Handle().GetPigSale() && Handle().GetRvShopPrice());
  // An id without a sale of its own, 99, must give the same as the sale in the player's common
  // row.
  EXPECT_EQ(Handle().GetFlashSales(99), Handle().GetFlashSales(Handle().GetCommon()->FlashSale));
  // A place has rewards exactly when its Bonus isn't 0. The false only looks and doesn't move the
  // turn on.
  for (auto& place : Ads().RVAdList)
    EXPECT_EQ(Handle().GetBonus(place.PlaceId, false).empty(), place.Bonus == 0) << place.PlaceId;
  EXPECT_EQ(Handle().GetDailyBonus(3)->Id, 3);
  // Seven claimed days lead into the second week, where day 3 is row 3 + 7 = 10.
  Home().dailyBonus.totalClaimDailyBonusDay = 7;
  EXPECT_EQ(Handle().GetDailyBonus(3)->Id, 10);
}

TEST_F(NotStartedTest, APlayersRowGoesByGroupCountryAndDearestPurchase) {
  // Row 9 stands first but is for user group 200. If it were chosen, the user group would have
  // been ignored.
  Write("Configs/UserGroup/ad",
        AdDocument(
            R"({"Id": 9, "PlatformGroup": [12, 22], "SubUserGroup": [101], "UserGroup": [200], "MaxpayGroup": [-1]},)" +
            CommonRow(1, R"("MaxpayGroup": [0])") + "," + CommonRow(2, R"("MaxpayGroup": [5, 10])") + "," +
            CommonRow(3, R"("MaxpayGroup": [5, -1])")));
  Start();
  // A single number in MaxpayGroup must be met exactly; of two, the lower counts and the upper
  // doesn't, with -1 for no upper end. So 2 fits no row and gives 0, while 5 and 7.5 fit rows 2
  // and 3 and get row 2. At 10 row 2 has ended, which leaves row 3.
  for (auto [paid, row] : {std::pair(0.f, 1), {2, 0}, {5, 2}, {7.5, 2}, {10, 3}}) {
    Home().payMaxAmount = paid;
    EXPECT_EQ(Handle().GetCommonID(), row) << paid;
  }
  Account().platform = 3;
  EXPECT_EQ(Handle().GetPlatformGroup(), 22);
  // The country may come in small letters; us turns 22 into 21.
  Account().country = "us";
  EXPECT_EQ(Handle().GetPlatformGroup(), 21);
}

TEST(CommercialGroups, FollowTheTimeOfTheFirstPurchase) {
  // The hours lie between the player's start and the first purchase. The row below has no place
  // for 302, and a purchase after 60 hours leaves the player in 101.
  for (auto [hours, before, after] : {std::tuple(10, 101, 401), {30, 101, 301}, {60, 101, 101}, {100, 201, 304}}) {
    // Each case needs a new player, since there is only one first purchase.
    Trial trial(Trial::Settled, Trial::NotStarted);
    trial.Write("Configs/UserGroup/ad", AdDocument(CommonRow(1)));  // which has no settings for 302
    trial.Start();
    trial.Skip(hours * kHour);
    trial.GoHome();
    EXPECT_EQ(Groups().SubUserGroup(), before) << hours;
    // One purchase now and one 100 hours later. Neither the second nor the restart may move the
    // player out of the group that the first one led to.
    for (const int later : {100, 0}) {
      ++Account().revenueCount;
      Account().revenueUSDCents += 199;
      Groups().OnRevenueCounted();
      trial.Skip(later * kHour);
    }
    trial.Restart();
    EXPECT_EQ(Groups().SubUserGroup(), after) << hours;
  }
}

TEST_F(NotStartedTest, RewardsComeInTurnAndBeginAnewEachDay) {
  Write("Configs/UserGroup/ad", AdDocument(CommonRow(1), R"(
      {"Id": 1, "RewardFormat": 1, "Rewardid": [101, 101, 101], "Num": [0, 1, 2]},
      {"Id": 2, "RewardFormat": 2, "Rewardid": [101, 101, 101], "Num": [0, 1, 2], "Weight": [0, 0, 5]},
      {"Id": 3, "RewardFormat": 3, "Rewardid": [101, 101, 101], "Num": [0, 1, 2], "Weight": [0, 5, 0]},
      {"Id": 4, "Rewardid": [101, 101, 101], "Num": [7, 8]})"));
  Start();
  // Writes the counts of the drawn rewards one after another. The rewards of a bonus differ only
  // in their count, so each digit tells which one came.
  auto draw = [](int id, int times, bool moves = true) {
    std::string counts;
    while (times-- > 0)
      for (auto& reward : Handle().GetBonus(id, moves)) counts += std::to_string(reward.count);
    return counts;
  };
  // Format 1 goes round: 0, 1, 2 and again 0, 1.
  EXPECT_EQ(draw(1, 5), "01201");
  // Without moving on, the last one drawn, 1, comes again and again.
  EXPECT_EQ(draw(1, 2, false), "11");
  // Format 2 draws by weight. Only the third reward has any, so chance plays no part here.
  EXPECT_EQ(draw(2, 3), "222");
  // Format 3 gives each reward once in turn, 0, 1, 2, and then draws by weight, where only the
  // second can come.
  EXPECT_EQ(draw(3, 5), "01211");
  // Without a format the rewards come together. There are three ids but two counts, and the third
  // reward is left out.
  EXPECT_EQ(draw(4, 1), "78");
  Skip(24 * kHour);
  EXPECT_EQ(draw(1, 2), "01");
  EXPECT_EQ(draw(3, 1), "0");
}

TEST_F(GameTest, AnOfferRestsAndIsCountedByTheDay) {
  auto& row = *Handle().GetConsumeExtendID(Handle().GetLuckBalloonData());
  auto& offers = ConsumeExtendManager::Instance();
  for (int taken = 0; taken < row.LimitPerDay; ++taken) {
    ASSERT_TRUE(offers.CanShowConsumeExtend(row.Id)) << taken;
    offers.ADConsumeRecord(row.Id);
    // One second before ShowInterval has passed, the offer still rests. The next second ends the
    // rest, so the next round can show it.
    Skip(row.ShowInterval - 1);
    EXPECT_TRUE(offers.IsFailedByCDOK(row.Id));
    Skip(1);
  }
  // The rest is over by now, so it is the limit of the day that refuses.
  EXPECT_FALSE(offers.CanShowConsumeExtend(row.Id));
  Skip(-24 * kHour);
  EXPECT_FALSE(offers.CanShowConsumeExtend(row.Id)) << "a clock that is set back brings no new day";
  // 24 hours back and 48 forward end one day after the offers were taken. The count begins anew,
  // and a single offer stays within the limit.
  Skip(48 * kHour);
  offers.ADConsumeRecord(row.Id);
  EXPECT_FALSE(offers.IsFailedWithinLimit(row.Id));
}

// --- With the server ---

class ServerConfigTest : public OnlineTest {
 protected:
  // The rules on the device have row 1, so an id of 1 in these tests means that none of the
  // server's rules are in force.
  ServerConfigTest() { Write("Configs/UserGroup/ad", AdDocument(CommonRow(1))); }
  // The document's one row has this id.
  void Publish(int group, int version, int rowId) {
    // Version 0 leaves the version out of the reply instead of sending a 0.
    const auto versions = version ? Format(R"("config_ad": {{"AndroidVersion": {0}}})", {version}) : "";
    server.Enter(
        "replies/SGetSegmentationConfig.json",
        Format(R"({{"ConfigData": {{"config_ad": {0}}}, "GroupIdData": {{"config_ad": {1}}}, "VersionCode": {{{2}}}}})",
               {AdDocument(CommonRow(rowId)), group, versions}));
  }
  // Asks as at the start of the game, but without a restart, so the rules in force stay until a
  // reply replaces them.
  void AskAgain() {
    ConfigHubManager::Instance().Init();
    Pass(0.3);
  }
};

TEST_F(ServerConfigTest, TheServersRulesAreKeptForAStartWithoutANetwork) {
  Publish(5, 28, 50);
  Start();
  Pass(0.5);
  EXPECT_EQ(Handle().GetCommonID(), 50);
  EXPECT_EQ(Groups().GetPlatformUserGroupString(), "5_101");
  // The document itself names group 7 in its rules. The 5 from the reply's GroupIdData is what
  // counts.
  EXPECT_EQ(Saved("StorageAd.adData.userGroup").Get<int>(), 5);
  EXPECT_EQ(Saved("StorageCommon.remoteGroupIdDatas.config_ad").Get<int>(), 5);
  // The rules aren't stored as plain JSON, in which the word common would be found.
  EXPECT_EQ(Preferences::GetText("ConfigHub_config_ad").find("common"), std::string::npos);

  int updates = 0;
  EventBus::Register<ConfigHubUpdatedEvent>([&] { ++updates; });
  // Neither a version older than 28 nor a reply without one replaces row 50. Version 28 once more
  // is accepted and brings row 51. Each reply is announced exactly once, whether it was taken or
  // not.
  for (auto [group, version, inForce] : {std::tuple(6, 26, 50), {6, 0, 50}, {5, 27, 50}, {5, 28, 51}}) {
    Publish(group, version, 51);
    AskAgain();
    EXPECT_EQ(Handle().GetCommonID(), inForce) << "group " << group << " in version " << version;
    EXPECT_EQ(std::exchange(updates, 0), 1);
  }

  // Without a network, row 51 can come only from what was stored.
  Device::Get().reachability = Reachability::None;
  Restart();
  EXPECT_EQ(Handle().GetCommonID(), 51);
  // When the stored rules can't be read, those on the device are back in force, with row 1.
  Preferences::SetText("ConfigHub_config_ad", "damaged");
  Restart();
  EXPECT_EQ(Handle().GetCommonID(), 1);
  EXPECT_FALSE(Ads().IsRemote);
}

TEST_F(ServerConfigTest, APinnedGroupIsFetchedBesideTheOneThatTheServerNames) {
  Start();
  Ads().MetaData->GroupId = 7;
  // The time is in milliseconds: 1000 * kHour is one hour, which the Skip() further down outlasts
  // by a second.
  Ads().ProcessCache(CacheOperate::UseCache, 1000 * kHour);
  Publish(9, 27, 90);
  server.Forget();
  std::vector<int> inForce;
  // The first reply belongs to group 9, which the server names. Its event changes what the server
  // sends, so that the second request, for the pinned group 7, gets that group's rules.
  EventBus::Register<ConfigHubUpdatedEvent>([&] {
    inForce.push_back(Handle().GetCommonID());
    Publish(7, 27, 70);
  });
  AskAgain();
  EXPECT_EQ(server.Heard("CGetSegmentationConfig")
                .at(1)
                .As<Protocol::CGetSegmentationConfig>()
                .config_group_id()
                .at("config_ad"),
            7u);
  // Row 90 is not in force after the first reply, since group 7 is pinned. Its own rules follow
  // with row 70.
  EXPECT_EQ(inForce, (std::vector{1, 70}));

  Skip(kHour + 1);
  // Chooses again among what is stored. Row 90 was kept although it wasn't in force, and now its
  // group counts.
  ConfigHubManager::Instance().LoadConfig("config_ad");
  EXPECT_EQ(Handle().GetCommonID(), 90) << "the pin has run out";
}

TEST_F(ServerConfigTest, TheRulesAreRefreshedEverMoreRarely) {
  Start();
  Pass(0.5);
  server.Forget();
  Publish(5, 27, 50);
  // 1300 seconds have room for the five pauses below, which make 19 minutes or 1140 seconds.
  for (int second = 0; second < 1300; ++second) Engine::Step(1);
  std::vector<int> minutes;
  double last = 0;
  for (auto& request : server.Heard("CGetSegmentationConfig"))
    minutes.push_back(static_cast<int>(std::round((request.at - std::exchange(last, request.at)) / 60)));
  // The first entry is the time before the first request and no pause between two.
  minutes.erase(minutes.begin());
  EXPECT_EQ(minutes, (std::vector{2, 3, 4, 5, 5}));
  EXPECT_EQ(Handle().GetCommonID(), 50);
}

TEST_F(ServerConfigTest, ATestChangesNumbersAndSwitchesUnlessTheSaveSaysOtherwise) {
  // The payloads come in different states: numbers written as such and as text, none at all,
  // broken JSON, and a switch.
  server.Enter("replies/SGetABTestConfig.json", R"({"AbtestConfig": {
      "ABTEST_MergeDiamond": {"Group": "b", "Payload": {"12": 30, "14": "7"}}, "ABTEST_InitDiamond": {"Group": "c"},
      "ABTEST_DecoNodePrice": {"Group": "d", "Payload": "{broken"}, "ABTEST_NewbieGift": {"Group": "a", "Payload": {"type": 1}}}})");
  Start();
  Pass(0.5);
  // After this restart the answers come from the save and the preferences.
  Device::Get().reachability = Reachability::None;
  Restart();
  auto& tests = ABTestManager::Instance();
  EXPECT_EQ(Saved("StorageCommon.abtests.ABTEST_InitDiamond").Get<std::string>(), "c");
  // 12 is sent as a number and 14 as text, and both count. 13 isn't listed, the price payload
  // can't be parsed, and the last test has no payload, so these give 0.
  EXPECT_EQ((std::vector{tests.GetMergeDiamondValue(12), tests.GetMergeDiamondValue(13), tests.GetMergeDiamondValue(14),
                         tests.GetDecoNodePriceValue(1), tests.GetNewbieInitValue("a")}),
            (std::vector{30, 0, 7, 0, 0}));
  EXPECT_TRUE(tests.IsOpenNewbieGift());
  EXPECT_FALSE(tests.IsABTestSummerWatermelon3Gift());
  // The entry in the save takes away the 30 and opens a gift of which the server has said nothing.
  for (auto* key : {"ABTEST_MergeDiamond", "AB_TEST_SUMMER_WATERMELON_3_GIFT"}) Home().abTestConfig.Set(key, "x");
  EXPECT_EQ(tests.GetMergeDiamondValue(12), 0);
  EXPECT_TRUE(tests.IsABTestSummerWatermelon3Gift());
}

TEST_F(ServerConfigTest, SwitchesCountForThoseWhoBeganWithThem) {
  Write("Configs/UserGroup/ad", AdDocument(CommonRow(1, R"("MaxpayGroup": [-1], "FunctionOpenType": ["RvGift"])")));
  Start();
  auto& switches = FunctionsSwitchManager::Instance();
  // Gives the names of the functions that are on, in a fixed order, after the server's new reply
  // has been read.
  auto on = [&](const char* reply) {
    server.Enter("config/function_v1_0_17.json", reply);
    switches.Init();
    Pass(0.3);
    std::string names;
    for (auto type : {FuncType::SignIn, FuncType::DailyTask, FuncType::RvShop, FuncType::RvGift})
      if (switches.FunctionOn(type)) names += std::string(EnumName(type)) + " ";
    return names;
  };
  EXPECT_EQ(on(R"({"installTime": "1", "android": {}})"), "SignIn DailyTask RvShop ")
      << "who was here before keeps all";
  StorageManager::Instance().GetStorage<StorageGlobal>().isFirstLogin = false;
  // Functions that the reply doesn't name are off. RvGift, which the row's FunctionOpenType lists,
  // stays off although the server sends a 1.
  EXPECT_EQ(on(R"({"installTime": "1", "android": {"SignIn": 1, "RvShop": 0, "RvGift": 1}})"), "SignIn ");
  // The switches may also come as JSON within a text. A "1" turns one on, but the word on doesn't.
  EXPECT_EQ(on(R"({"android": "{\"SignIn\": \"on\", \"RvShop\": \"1\"}"})"), "RvShop ");
  // This install time lies after the player's start, so the switches don't count and the functions
  // are back.
  EXPECT_EQ(on(R"({"installTime": 99999999999999})"), "SignIn DailyTask RvShop ");
}

// Its values are in force once they have been fetched.
struct ScriptedService : RemoteConfigService {
  // The object is the game's service for as long as it lives. The destructor takes the pointer
  // back, so that nothing calls a service that is gone.
  ScriptedService() { current = this; }
  ~ScriptedService() override { current = nullptr; }
  std::string GetString(const std::string& key) const override { return active.contains(key) ? active.at(key) : ""; }
  bool GetBool(const std::string& key) const override { return GetString(key) == "true"; }
  // The temporary thread is joined at the end of the statement. The callback has therefore run on
  // another thread, as with a real service, before Fetch() returns.
  void Fetch(int, std::function<void(FetchStatus)> done) override { std::jthread(done, status); }
  void Activate() override { active = fetched; }

  // Until a test sets Success, a fetch fails and the fetched values stay out of force.
  FetchStatus status = Throttled;
  std::map<std::string, std::string> fetched, active;
};

TEST_F(ServerConfigTest, RemoteValuesReplaceDefaultsAndNameAGroupThatTheServerConfirms) {
  ScriptedService service;
  service.fetched = {
      {"greeting", "Ahoy"}, {"group", "wanted"}, {"taichi_configs", R"({"FR": {"android": {"thresholds": [2]}}})"}};
  server.Enter("replies/SGetTestGroups.json", R"({"GroupIds": ["g1", "g9"]})");
  Start();
  auto& config = ChangeableConfig::Instance();
  // The service holds Ahoy but hasn't activated it, so the default still counts.
  EXPECT_EQ(config.AddChangeableConfig("greeting", "Hello"), "Hello");
  EXPECT_FALSE(config.HasNewRemoteData() || config.IsTargetPlayer());

  service.status = RemoteConfigService::Success;
  config.FetchDataAsync(false);
  Pass(0.3);
  EXPECT_EQ(config.GetRemoteStringValue("greeting"), "Ahoy");
  // The service named the group wanted. The server's answer replaces it with the first of its two
  // ids.
  EXPECT_EQ(config.GetGroups(), "g1");
  EXPECT_TRUE(config.HasNewRemoteData() && config.IsTargetPlayer());
  // g2 is added to the list, g1 is in it already, and the empty id only ends the membership.
  for (auto* group : {"g2", "g1", ""}) config.SetGroupId(group);
  EXPECT_EQ(config.GetGroupsAll(), "g1,g2");
  EXPECT_FALSE(config.IsTargetPlayer());

  // There is no entry for DE and none for OTHERS, so the five built-in thresholds apply.
  Account().country = "de";
  EXPECT_EQ(config.GetTaichiAC25Config().thresholds.size(), 5u);
  Account().country = "fr";
  EXPECT_EQ(config.GetTaichiAC25Config().thresholds, std::vector{2.f});
}

TEST_F(ServerConfigTest, WhoBuysIsGuessedFromPredictionThenCampaignThenRevenue) {
  ScriptedService service;
  // Put into active directly, the prediction is in force without a fetch.
  service.active = {{"purchase_probability_least_likely", "true"}};
  // Stored properties that can't be read must not keep the game from starting.
  Preferences::SetText("PlayerPropertiesPb", "damaged!");
  server.Enter("config/campaigns_group.json", R"({"winter": 2, "summersale": 0, "Sale": 3, "us": 2})");
  Start();
  Pass(0.5);
  auto& player = PlayerPropertiesManager::Instance();
  EXPECT_EQ(server.Heard("CUpdatePersonas").back().As<Protocol::CUpdatePersonas>().personas().player_id(),
            Account().playerId);
  EXPECT_EQ(player.PurchaseType(), PlayerPurchaseType::NO_POSSIBILITY_TO_PAY);

  // The campaign's name touches three entries, summersale, Sale and us, of which one has to win.
  Account().marketing.campaign = "Summer Sale US";
  // Two minutes later the guess is made anew, and the campaign now goes before the prediction.
  Engine::Step(120);
  Pass(0.5);
  EXPECT_EQ(player.PurchaseType(), PlayerPurchaseType::LOW_POSSIBILITY_TO_PAY);
  Restart();
  EXPECT_EQ(PlayerPropertiesManager::Instance().PurchaseType(), PlayerPurchaseType::LOW_POSSIBILITY_TO_PAY);
  // Less than a dollar of revenue is enough to count as a payer, whatever the campaign says.
  Account().revenueUSDCents = 99;
  Engine::Step(121);
  EXPECT_EQ(PlayerPropertiesManager::Instance().PurchaseType(), PlayerPurchaseType::PAID);
}

}  // namespace
