#include <thread>

#include "ads/hub/SDK.h"
#include "ads/mediation/AdConfig.h"
#include "ads/mediation/AdsManager.h"
#include "ads/plugins/AdjustPlugin.h"
#include "ads/plugins/AppleSignInPlugin.h"
#include "ads/plugins/FacebookSDKPlugin.h"
#include "ads/plugins/FirebasePlugin.h"
#include "ads/pretend/PretendAds.h"
#include "ads/pretend/PretendServices.h"
#include "ads/pretend/PretendSignIn.h"
#include "ads/pretend/StandIns.h"
#include "assets/EncryptDecrypt.h"
#include "config/ChangeableConfig.h"
#include "engine/core/Bytes.h"
#include "engine/testing/LogRecorder.h"
#include "library/sdk/BridgeText.h"
#include "library/sdk/HubCollections.h"
#include "net/NetFixture.h"
#include "platform/DeepLinks.h"
#include "protocol/account.pb.h"
#include "sdk/SDKEvents.h"
#include "sdk/Utils.h"
#include "sdk/background/DelayActionManager.h"

namespace {

using Lines = std::vector<std::string>;

// The entries are chosen to tell cases apart. "both" names an event with the token e1 and a
// tracker with t1, so the token that is sent shows which list was searched. AppLovin has a floor
// that is no number and one of 1.5, while the MAX placements have no floor at all.
constexpr auto kEverything = R"({"m_Map": {"FireBase": {}, "AndroidPerformanceTuner": {}, "FaceBook": {"Nonce": "n"},
  "Adjust": {"appToken": "app-secret", "events": [{"key": "both", "value": "e1"}], "trackers": [{"key": "both", "value": "t1"}]},
  "AppLovin": {"adsWeight": 30, "AndroidInterstitialPlacementsWithEcpmFloor": [{"key": "a", "value": "x"}, {"key": "b", "value": "1.5"}]},
  "MAX": {"SDKKey": "max-secret", "AndroidRewardedPlacementsWithEcpmFloor": [{"key": "rv1"}],
          "AndroidInterstitialPlacementsWithEcpmFloor": [{"key": "in1"}], "AndroidBannerPlacementsWithEcpmFloor": [{"key": "ba1"}]}}})";

// The hub and its stand-ins, without a game around them.
class Hub : public NetTest {
 protected:
  Hub() { Install(); }

  static void Install() {
    QueueManager::InitAsyncObject();
    DelayActionManager::Instance();
    Services().Install();
  }
  static void Anew() {
    Restart();
    Install();
  }
  // LoadPluginConfig deciphers whatever it gets, so the plain text is enciphered first. The 0.3
  // seconds give reports that go through OnMainThread the frame they wait for.
  static void Begin(std::string_view config = kEverything) {
    Sdk().Initialize(false, EncryptDecrypt::Encrypt(config));
    Pass(0.3);
  }
  static SDK& Sdk() { return SDK::Instance(); }
  static StandIns& Services() { return StandIns::Instance(); }
  // Goes straight through firebasePlugin, so Begin must have run with a configuration that names
  // FireBase.
  static void Earn(double dollars) { Sdk().firebasePlugin->TrackAdRevenue({.revenue = dollars}); }
  bool Logged(std::string_view text) const { return log.lines.find(text) != std::string::npos; }

  LogRecorder log;
};

// --- The start ---

TEST_F(Hub, TheShippedConfigurationIsEncipheredAndStartsEveryPlugIn) {
  // The key "m_Map" would be readable in a plain file, so its absence shows that the text is
  // enciphered.
  EXPECT_EQ(PluginsInfoManager::ShippedText().value().find("m_Map"), std::string::npos);
  Sdk().Initialize(false);
  EXPECT_TRUE(Sdk().firebase && Sdk().dataProvider && Sdk().loginService && Sdk().AptPlugin);
  EXPECT_TRUE(AdsManager::Instance().HasService());
  EXPECT_EQ(log.errors, 0) << log.lines;
}

TEST_F(Hub, AMissingOrDamagedConfigurationLeavesOnlyTheLinks) {
  // In order: no text at all, a text that was never enciphered, an enciphered text that is no
  // complete JSON, and good JSON with a list where the key should be a text. The first gets past
  // LoadPluginConfig and fails at the first UsePlugin; the others already fail while loading.
  const std::optional<std::string> configs[] = {std::nullopt, kEverything, EncryptDecrypt::Encrypt("{"),
                                                EncryptDecrypt::Encrypt(R"({"m_Map": {"MAX": {"SDKKey": []}}})")};
  for (auto& config : configs) {
    Anew();
    log.lines.clear();
    Sdk().Initialize(false, config);
    EXPECT_TRUE(Logged("exceptions :"));
    Begin();  // a second start does nothing
    EXPECT_FALSE(Sdk().m_AdsManager || Sdk().firebasePlugin || Sdk().adjustPlugin || Sdk().loginService);
    // The text of the round before would hide a link that stores nothing. The first link stores
    // its query without the fragment, and the second, which has no query, must leave "a=1" in
    // place.
    Preferences::Delete("DeepLinkRawQueryString");
    DeepLinks::Instance().Open("game://open?a=1#b");
    DeepLinks::Instance().Open("game://open");
    EXPECT_EQ(Preferences::GetText("DeepLinkRawQueryString"), "a=1");
  }
}

// A broken Firebase leaves firebasePlugin set but firebase null, as the pointer is assigned after
// a good start. A broken Facebook leaves nothing, because its plug-in is handed over only once it
// has started.
TEST_F(Hub, APlugInThatThrowsCostsOnlyItself) {
  Services().analytics->isBroken = true;
  Services().signIn->isBroken = true;
  Begin();
  EXPECT_TRUE(Logged("Firebase初始化失败 原因：") && Logged("Facebook初始化失败 原因："));
  EXPECT_TRUE(Sdk().firebasePlugin && !Sdk().firebase && !Sdk().loginService);
  EXPECT_TRUE(Sdk().dataProvider && Sdk().AptPlugin && AdsManager::Instance().HasService());

  Anew();
  EXPECT_FALSE(AttributionPlugin::current);
  Begin(R"({"m_Map": {"Adjust": {}, "MAX": {}}})");
  EXPECT_TRUE(Sdk().dataProvider && Sdk().m_AdsManager && !Sdk().firebasePlugin && !Sdk().AptPlugin);
  EXPECT_FALSE(AdsManager::Instance().HasService()) << "it has no placements";
}

TEST_F(Hub, ServicesMayAnswerOnAnotherThreadAndNoSecretIsLogged) {
  auto& services = Services();
  for (auto* service : std::initializer_list<StandIn*>{services.analytics.get(), services.attribution.get(),
                                                       services.remoteConfig.get(), services.ads.get()})
    service->reports = {.times = 2, .fromWorker = true};
  services.remoteConfig->published["group"] = "b";
  services.attribution->attribution = {.TrackerName = "Invite", .Network = "post", .ClickLabel = "odette"};
  Begin();
  auto isDone = [] {
    return !Common().firebaseInstanceId().empty() && ChangeableConfig::Instance().HasNewRemoteData() &&
           AdsManager::Instance().IsRewardReady();
  };
  // The sleep gives the workers real time, and Pass runs the frame in which their reports are
  // heard. 3000 rounds of 2 ms end the wait after some six seconds if a report never comes.
  for (int wait = 0; wait < 3000 && !isDone(); ++wait) {
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    Pass(kFrame);
  }
  ASSERT_TRUE(isDone());
  Save().UpdateStorageCommon();
  EXPECT_EQ(Common().inviteCode() + " " + Common().marketing.network(), "odette post");
  EXPECT_EQ(Common().adjustId(), Sdk().adjustPlugin->GetTrackeeID());
  EXPECT_FALSE(Services().attribution->Calls("SetPushToken").empty());
  EXPECT_EQ(ChangeableConfig::Instance().GetGroups(), "b");
  EXPECT_FALSE(Logged(PretendAnalytics::PushToken()) || Logged("app-secret") || Logged("max-secret"));
}

// --- Mediation ---

TEST_F(Hub, AdsAreLoadedTwoSecondsAfterTheLastRequest) {
  // Counted from the first request, the three requests fall at 0, 0.5 and 1.0 s. Nothing is loaded
  // at 1.5 s, and at 2.1 s there is one load for all three.
  Begin();
  auto& ads = AdsManager::Instance();
  auto loads = [] { return Services().ads->Calls("Load "); };
  for (int request = 0; request < 3; ++request) {
    ads.HandleLoad(AD_Type::Interstitial);
    Pass(0.5);
  }
  EXPECT_EQ(loads(), Lines{});
  Pass(0.6);
  EXPECT_EQ(loads(), Lines{"Load rv1"});
  EXPECT_FALSE(ads.IsRewardReady());
  Pass(10);
  // The interstitial is loaded after the rewarded video, not beside it, which is why the list at
  // 2.1 s holds rv1 alone. The banner is no load: it shows up as a created view.
  EXPECT_EQ(loads(), (Lines{"Load rv1", "Load in1"}));
  EXPECT_TRUE(ads.IsRewardReady() && ads.IsInterstitialReady() && ads.IsBannerReady());
  EXPECT_EQ(ads.RewardVideoStatus(), "MAX | 0 | 0\n");
  EXPECT_EQ(Services().ads->Calls("CreateView"), Lines{"CreateView ba1"});

  EXPECT_EQ(Services().ads->Calls("SetUserId"), Lines{});
  Login();
  EXPECT_EQ(Services().ads->Calls("SetUserId"), Lines{Format("SetUserId {0}", {Common().playerId()})});
}

// The floor decides before the weight: of the pairs (1, 5), (3, 1) and (3, 9) the picks are 9, 1
// and then 5, although 5 outweighs 1. No unit is picked twice from the same list, so the fourth
// pick finds none.
TEST(AdDispatcher, PicksTheHighestFloorAndThenTheHighestWeight) {
  std::vector<AdsUnit> units;
  for (auto [floor, weight] : {std::pair{1.0f, 5}, {3.0f, 1}, {3.0f, 9}})
    units.push_back(std::make_shared<AdsUnitDefine>(AdsUnitDefine{.m_EcpmFloor = floor, .m_Weight = weight}));
  for (const int weight : {9, 1, 5}) EXPECT_EQ(AdDispatcher::PickAdsUnitDefine(units, true)->m_Weight, weight);
  EXPECT_EQ(AdDispatcher::PickAdsUnitDefine(units, true), nullptr);
}

// Without readable weights on the device, those of the configuration are stored: AppLovin with 30,
// but not MAX, whose weight stays 0. Readable weights replace them entirely, even when nothing is
// left after dropping entries of 0 or less. AppLovin is then out, and its placement "b" has the
// floor 0 instead of 1.5.
TEST_F(Hub, WeightsOnTheDeviceHideThoseOfTheConfigurationUnlessTheyAreDamaged) {
  const struct {
    const char* stored;
    const char* afterwards;
    float floor;
  } cases[] = {{nullptr, R"({"AppLovin":30})", 1.5f},
               {"no JSON", R"({"AppLovin":30})", 1.5f},
               {R"({"Admob":0})", "{}", 0},
               {R"({"Tapjoy":2,"Admob":-1})", R"({"Tapjoy":2})", 0}};
  for (auto& each : cases) {
    Anew();
    if (each.stored) Utils::SaveToLocal("ad/global", each.stored);
    Begin();
    EXPECT_EQ(Utils::ReadFromLocal("ad/global"), each.afterwards);
    EXPECT_EQ(AdConfig::Instance().GetEcpmFloorByAdPlacementID("b"), each.floor);
  }
}

// --- Trackers ---

TEST_F(Hub, EachCentOfAdRevenueIsReportedToBothTrackers) {
  Begin();
  auto events = [] { return Services().analytics->Calls("LogEvent Total_Ads_Revenue_001"); };
  // Two times 0.004 make 0.008, which is below a cent. The -1 adds nothing to the sum, and the
  // third 0.004 brings it to 0.012. The event carries that whole sum, not just one cent.
  Earn(0.004);
  Earn(0.004);
  Earn(-1);
  EXPECT_EQ(events(), Lines{});
  Earn(0.004);
  ASSERT_EQ(events().size(), 1u);
  EXPECT_NEAR(Json::Parse(events()[0].substr(events()[0].find('{')))["value"].Get<double>(), 0.012, 1e-6);
  EXPECT_EQ(
      Services().attribution->Calls("TrackEvent zdoc9i fb_content_type=ad_revenue fb_content_id=taichi_3.0").size(),
      1u);
  // The fallback of 1 tells a stored 0 from a missing value: the sum starts again after the
  // report. The single impressions are logged for all four calls, the negative one included.
  EXPECT_EQ(Preferences::GetReal("taichi_ac_30_ad_revenue", 1), 0);
  EXPECT_EQ(Services().analytics->Calls("LogEvent ad_impression").size(), 4u);
}

TEST_F(Hub, ADaysAdRevenueReportsEachThresholdThatItPasses) {
  // While the analytics is unavailable, revenue is added to the day's sum but no event goes out.
  Services().analytics->status = "UnavailableMissing";
  Begin();
  Earn(0.30);  // is only counted
  EXPECT_EQ(Services().analytics->Calls("LogEvent"), Lines{});
  Anew();
  Begin();
  auto passed = [](double dollars) {
    constexpr std::string_view kEvent = "LogEvent AdLTV_OneDay_Top";
    Services().analytics->calls.clear();
    Earn(dollars);
    std::string percents;
    for (auto& call : Services().analytics->Calls(kEvent)) percents += call.substr(kEvent.size(), 2) + " ";
    return percents;
  };
  // The 0.30 outlasts the restart, so the day now stands at 0.70. The threshold named 50 was
  // already passed by the 0.30 and isn't reported late; 40, 30 and 20 are passed now.
  EXPECT_EQ(passed(0.40), "20 30 40 ");
  // One day in milliseconds. The sum starts from zero again, and 0.30 alone passes just the
  // threshold named 50.
  Clock::SetUtcMs(Clock::UtcMs() + 86'400'000);
  EXPECT_EQ(passed(0.30), "50 ");
}

TEST_F(Hub, TheAttributionGetsTheRevenueOfRealAndCompletePurchasesOnly) {
  Begin();
  Common().playerId = 7;
  // A purchase that isn't a test sends its event and, after the comma, the revenue with its
  // transaction. With isTest true the event goes out alone. Price and isTest may be texts, but a
  // price that is no number, or missing fields, stop the event too. Any other name needs a token
  // from the configuration and an object as its info, hence nothing for "unknown" and "[]".
  const struct {
    const char *event, *info, *sent;
  } cases[] = {
      {"purchase", R"({"price":0.99,"currency":"USD","transactionId":"t1","isTest":false})",
       "TrackEvent f10epf price=0.99 currency=USD transactionId=t1 isTest=False playerId=7, 0.99 USD by t1"},
      {"purchase", R"({"price":"0.99","currency":"USD","transactionId":"t1","isTest":"True"})",
       "TrackEvent f10epf price=0.99 currency=USD transactionId=t1 isTest=True playerId=7"},
      {"purchase", R"({"price":"much","currency":"USD","transactionId":"t1","isTest":false})", ""},
      {"purchase", "{}", ""},
      {"both", "{}", "TrackEvent t1 playerId=7"},
      {"both", "[]", ""},
      {"unknown", "{}", ""},
  };
  for (auto& each : cases) {
    Services().attribution->calls.clear();
    Sdk().dataProvider->TrackEvent(each.event, 0, each.info);
    // Calls may find nothing, so the first line is read only when there is one, and an empty text
    // stands for nothing sent.
    const auto sent = Services().attribution->Calls("TrackEvent");
    EXPECT_EQ(sent.empty() ? "" : sent.front(), each.sent) << each.event << each.info;
  }
}

TEST_F(Hub, ThePushTokenReachesTheServerAfterTheLoginAndAgainAfterAFailure) {
  Begin();
  Pass(2);
  EXPECT_EQ(server_.Heard("CBindFirebase").size(), 0u);
  // Spoils one reply only. The token is sent again about 10 seconds later, and as that reply is
  // good, the rest of the 40 seconds must bring no third request.
  server_.SpoilReplies("CBindFirebase", 1, [](HttpRequest& request) { request.status = 500; });
  Login();
  Pass(40);
  const auto sent = server_.Heard("CBindFirebase");
  ASSERT_EQ(sent.size(), 2u);
  EXPECT_NEAR(sent[1].at - sent[0].at, 10, 0.6);
  EXPECT_EQ(sent[1].As<Protocol::CBindFirebase>().firebase_instance_id(), PretendAnalytics::PushToken());
  const auto player = std::to_string(Common().playerId());
  EXPECT_EQ(Services().analytics->Calls("Set"), (Lines{"SetUserId " + player, "SetCrashUserId " + player}));

  std::string route;
  EventBus::Register<DeepLinkEvent>([&](const DeepLinkEvent& link) { route = link.route; });
  // The link comes in through the listener that the plug-in gave to the analytics, and its handler
  // runs in the next frame, hence the Pass before the route is read.
  Services().analytics->listener.onDynamicLink({.query = "?route=coupon"});
  Pass(kFrame);
  EXPECT_EQ(route, "coupon");
}

// --- Sign-in ---

TEST_F(Hub, ALimitedTokenCountsOnlyWithItsNonceAndBeforeItsEnd) {
  Begin();
  auto& plugin = *Sdk().loginService;
  plugin.IsFacebookLimitedLoginMode = true;
  // Builds a token of three parts with dots between them, whose middle part holds the end in
  // seconds. The padding is erased because such tokens carry their base64 without it.
  auto ending = [](int seconds) {
    auto claims = ToBase64(Format(R"({{"exp": {0}}})", {Clock::UtcMs() / 1000 + seconds}));
    std::erase(claims, '=');
    return "head." + claims + ".sum";
  };
  // The expected nonce is the "n" of the FaceBook entry in kEverything. The first token ended a
  // second ago, the second fails by its nonce alone, and "head.sum" lacks the middle part. The
  // last one has the right nonce and a minute left.
  const struct {
    std::string text, nonce;
    bool counts;
  } cases[] = {{ending(-1), "n", false},       {ending(60), "other", false}, {"head.sum", "n", false},
               {"head.abcde.sum", "n", false}, {"head.e30.sum", "n", false}, {ending(60), "n", true}};
  Services().signIn->isBroken = true;  // so that asking for its dialog throws
  for (auto& each : cases) {
    Services().signIn->limitedToken = {.text = each.text, .nonce = each.nonce, .userId = "wren"};
    // A token that counts signs in without the dialog. For the others the plug-in turns to the
    // dialog, and the exception proves that it did.
    if (each.counts)
      plugin.Login({});
    else
      EXPECT_ANY_THROW(plugin.Login({})) << each.text;
    EXPECT_EQ(plugin.GetUserInfo().has_value(), each.counts) << each.text;
  }
  EXPECT_EQ(plugin.GetUserInfo().value().facebookMode, UserInfo::Limited);
}

// The plug-in is made here by hand, because GetiOSAddSignInWithAppleState returns false and the
// hub therefore starts none. Phone answers inside SignIn, so the outcome is known as soon as Login
// returns. Its first answer is a cancelled one.
TEST_F(Hub, TheAppleSignInLastsUntilItsConsentIsTakenBack) {
  struct Phone : AppleSignInService {
    void Update() override {}
    void SignIn(std::function<void(const Result&)> done) override { done(answer); }
    void GetCredentialState(const std::string&, std::function<void(bool)>) override {}
    void OnCredentialsRevoked(std::function<void()> handler) override { revoke = handler; }
    Result answer{.cancelled = true};
    // Empty until the plug-in registers its handler; calling it before that would throw.
    std::function<void()> revoke;
  };
  const auto phone = std::make_shared<Phone>();
  UserLoginDispatcher outcomes;
  std::vector<int> errors;
  outcomes.onLoginOver += [&](auto&, auto&, const SDKError& error) { errors.push_back(error.err); };
  AppleSignInPlugin plugin(phone, outcomes);
  plugin.Initialize();
  plugin.Login({});
  phone->answer = {.userId = "wren", .identityToken = "token", .authorizationCode = "code"};
  plugin.Login({});
  EXPECT_EQ(errors, (std::vector<int>{Constants::kErrorUserCanceled, Constants::kErrorSuccess}));
  EXPECT_EQ(Preferences::GetText("AppleUserId"), "wren");
  phone->revoke();
  EXPECT_FALSE(plugin.CheckLoggedIn() || Preferences::Has("AppleUserId"));
}

// --- Texts and pools ---

TEST_F(Hub, RecordsCrossTheBridgeAsText) {
  // An octal escape ends after three digits, so "\0012" is the separator followed by the type 2,
  // and "\00199" the separator followed by the price 99.
  const auto text = Util::EncodeStructString(ProductInfo{.productId = "gem", .price = 99}.Encode());
  EXPECT_EQ(text, "gem\0012\00199\001\001");
  // The "rest" at the end is too short for a third product and is dropped.
  const auto products = ProductInfo::DecodeMany(Util::DecodeStructString(text + "\001" + text + "\001rest"), 0);
  ASSERT_EQ(products.size(), 2u);
  EXPECT_EQ(products[1].ToString(), "[ProductInfo id:gem title: price:99 localePrice: type:2 description:]");
  EXPECT_THROW(ProductInfo::Decode({"gem", "x", "1", "", ""}, 0), std::invalid_argument);

  const auto user = Util::DecodeUserInfo({"7", "Ann", "tok", "", "2", "1,x,4"}, 0).value();
  // The "x" is skipped and costs one logged error, while the permissions around it are kept.
  EXPECT_EQ(user.userPermissions, (std::vector{1, 4}));
  EXPECT_EQ(log.errors, 1);
  EXPECT_EQ(Util::RemoveEmojiFromString("é😀!"), "é!");
  EXPECT_EQ(Util::Float01MapToInteger(0.01f, 10, 3), 4);
}

// Of five kept numbers, half rounded down remain, which are the two freed first. They come back in
// reverse order, 2 and then 1, and the third Alloc finds the pool empty and makes a new int of 0.
TEST_F(Hub, APoolShrinksToHalfOfWhatItKeeps) {
  for (int number = 1; number <= 5; ++number) ObjectPool::Instance().Get<int>().Free(std::make_unique<int>(number));
  ObjectPool::Instance().Shrink();
  for (const int number : {2, 1, 0}) EXPECT_EQ(*ObjectPool::Instance().Get<int>().Alloc(), number);
}

}  // namespace
