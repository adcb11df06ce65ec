/*
 * Plays account binding, sign-in and coupon links from the outside: the tests press buttons, let
 * time pass, and then look at the save, the notice on screen and the requests the server has
 * heard. One fixture starts the game in its constructor and offers the steps of a binding on one
 * or two phones. The other only enters coupons at the server, so that a test can prepare more
 * before it starts the game itself. Kills, restarts and changes of phone come between the steps,
 * to show what is kept and what is not done twice.
 */
#include <thread>

#include "account/FaceBookSubSystem.h"
#include "account/FacebookManager.h"
#include "ads/AdsFixture.h"
#include "engine/io/Files.h"
#include "engine/testing/LogRecorder.h"
#include "framework/helpers/Global.h"
#include "net/AccountManager.h"
#include "platform/DeepLinks.h"
#include "platform/NativeBridge.h"
#include "protocol/account.pb.h"
#include "sdk/SDKEvents.h"

namespace {

// In diamonds. One test expects exactly this much on top, another takes it as the most that may be
// added.
constexpr int kGiftForBinding = 20;
constexpr auto kTakeTheServers = "ChooseProgress/Progress1/Button", kKeepThisOne = "ChooseProgress/Progress2/Button";
constexpr auto kBoxButton = "GeneralPopupContent/ButtonGroup/ButtonOK";

AccountManager& Account() { return AccountManager::Instance(); }
StorageManager& Save() { return StorageManager::Instance(); }

// --- Binding ---

class Binding : public StandInTest {
 protected:
  Binding() { Start(); }

  bool ShowsDialog() const { return Shows(PretendSignIn::kWindow); }
  // A failed assertion in here ends only this helper, and the test goes on after the call.
  void OpenDialog() {
    Open(UINameConst::UISaveProgress);
    Tap("Root/FBSignButton");
    ASSERT_TRUE(ShowsDialog());
  }
  void SignIn() {
    Tap("Root/ButtonSignIn");
    Pass(0.6);
  }
  // Raises the flag for an upload and then gives it half a second to go out, so a test can go on
  // as if the server has the save.
  void Upload() {
    storageChanges.uploadNow = true;
    Pass(0.5);
  }
  // Sets the total rather than adding to it, and uploads at once so that another phone can meet
  // this amount.
  void Own(int diamonds) {
    UserData::Instance().SetRes(ResourceId::Diamond, diamonds, {});
    Upload();
  }
  // The first phone has a bound save, and the tablet meets it.
  void BindOnTwoPhones() {
    // The second upload comes after the binding and before the change of phone, so the server's
    // save is the bound one when the tablet signs in as the same person.
    Own(5050);
    OpenDialog();
    SignIn();
    Upload();
    SwitchPhone("tablet");
    OpenDialog();
    SignIn();
  }
  void Choose(const char* card) {
    ASSERT_TRUE(Shows(UINameConst::UIPopupChooseProgress));
    Tap(card);
    Tap(card);
  }
};

// The player id is taken before anything is bound. Finding it again on the tablet, after the
// server's save is chosen, shows that the old player came back and no new one was made.
TEST_F(Binding, APlayerGetsTheirVillageBackOnAnotherPhone) {
  const std::uint64_t player = Common().playerId;
  const LogRecorder log;
  BindOnTwoPhones();
  Choose(kTakeTheServers);
  ConfirmNotice();
  GoIn();
  EXPECT_EQ(Common().playerId, player);
  EXPECT_EQ(Common().facebookId, "wren");
  // At least, not exactly, which leaves room for gifts on top.
  EXPECT_GE(Diamonds(), 5050);
  EXPECT_EQ(log.lines.find("test.facebook"), std::string::npos) << "no token is logged";

  // The first phone has lost its login. It says so, and leaves the tablet alone until the player presses Play.
  Own(7);
  End();
  server.Forget();
  // The first phone comes up without a network, and so on its own save. Only when the network is
  // back can it learn that the login has gone to the tablet.
  Device::Get().reachability = Reachability::None;
  SwitchPhone("");
  Device::Get().reachability = Reachability::Local;
  ASSERT_TRUE(PassUntil([] { return Notice() == "&key.UI_errmsg_duplicate_login_native"; }, 70));
  // Empties the list of heard requests, so that the zero below counts just the 70 seconds in which
  // the notice stays open.
  server.Forget();
  Pass(70);
  EXPECT_EQ(server.Heard("CLogin").size(), 0u);
  ConfirmNotice();
  Tap("PlayButton");
  EXPECT_EQ(server.Heard("CLogin").size(), 1u);
  EXPECT_TRUE(Shows(UINameConst::UIPopupChooseProgress));
}

TEST_F(Binding, TheChoiceOfSavesOutlastsAKillAndMayKeepThisPhonesSave) {
  const LogRecorder log;
  BindOnTwoPhones();
  const int diamonds = Diamonds();
  // The game dies with the question still open. The conflict has to come back by itself after the
  // start, before a card can be chosen.
  Kill();
  ASSERT_TRUE(PassUntil([] { return Save().InConflict(); }, 40));
  Pass(0.6);
  Choose(kKeepThisOne);
  Upload();
  // Equal versions mean that the server has acknowledged the last save it was sent, so keeping
  // this phone's save has ended the conflict there too.
  EXPECT_EQ(Save().RemoteVersionACK(), Save().RemoteVersionSYN());
  EXPECT_LE(Diamonds(), diamonds + kGiftForBinding);
}

TEST_F(Binding, ThePopupsGiftIsPaidOnceAndAtHome) {
  const int before = Diamonds();
  OpenDialog();
  SignIn();
  Pass(2);
  // The sign-in has closed both the popup and the spinner, but the amount is unchanged until the
  // player is at home.
  EXPECT_FALSE(Shows(UINameConst::UISaveProgress) || Global::IsUIWaiting());
  EXPECT_EQ(Diamonds(), before);
  GoHome();
  Pass(2);
  EXPECT_EQ(Diamonds(), before + kGiftForBinding);
  // The second visit home follows a kill, so the gift must have been noted in what was saved and
  // not just in memory.
  Kill();
  GoHome();
  Pass(2);
  EXPECT_EQ(Diamonds(), before + kGiftForBinding);
}

TEST_F(Binding, TheDialogMayTakeItsTimeAndClosingItIsNoFailure) {
  OpenDialog();
  EXPECT_FALSE(Find("Root/AppleSignButton")->Active());
  EXPECT_FALSE(Global::IsUIWaiting());
  // Forty seconds is well beyond the ten that FaceBookSubSystem gives its spinner, so a dialog
  // left open must not run into a time limit.
  Pass(40);
  Tap("Root/ButtonCancel");
  EXPECT_FALSE(ShowsDialog() || Global::IsUIWaiting() || Account().HasBindFacebook());
  EXPECT_EQ(Notice(), "");
  // Closing the dialog yields no token, so nothing may be sent to the server either.
  EXPECT_EQ(server.Heard("CBindFacebook").size(), 0u);
}

TEST_F(Binding, ADialogAtTheStartThatIsClosedWaitsForPlay) {
  OpenDialog();
  SignIn();
  // Both the network's sign-in and the account's login are dropped before the game ends, so the
  // next launch has to ask for a sign-in by itself.
  Services().signIn->LogOut();
  Account().Clear();
  End();
  Launch();
  ASSERT_TRUE(PassUntil([this] { return ShowsDialog(); }));
  Pass(40);
  // Still one call after forty seconds: the start waits for the open dialog and does not ask
  // again.
  EXPECT_EQ(Services().signIn->Calls("LogIn").size(), 1u);
  Tap("Root/ButtonCancel");
  // Over a minute without a dialog shows that no retry brings it back. Only the press on Play
  // below does.
  Pass(70);
  EXPECT_FALSE(ShowsDialog());
  Tap("PlayButton");
  SignIn();
  EXPECT_TRUE(PassUntil([] { return SceneFsm::Instance().IsInSceneHome(); }));
  EXPECT_TRUE(Account().HasLogin());
}

TEST_F(Binding, ASignInFromAnotherThreadThatAnswersTwiceBindsOnce) {
  Services().signIn->reports = {.delay = 1, .times = 2, .fromWorker = true};
  OpenDialog();
  SignIn();
  EXPECT_TRUE(PassUntil(
      [] {
        // The answer comes from another thread, so each check gives up two real milliseconds to
        // let that one run.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        return Account().HasBindFacebook();
      },
      30));
  // Leaves time for the second answer, which would otherwise arrive after the count and go unseen.
  Pass(1);
  EXPECT_EQ(server.Heard("CBindFacebook").size(), 1u);
}

TEST_F(Binding, AFailureOffersToTryAgainAndUnbindingEndsAtTheLogin) {
  const LogRecorder log;
  auto& system = FaceBookSubSystem::Instance();
  std::vector<bool> outcomes;
  system.onLogin += [&](bool success) { outcomes.push_back(success); };
  system.onLogout += [&](bool success) { outcomes.push_back(success); };
  system.Login(FaceBookSubSystem::PositionSetting);
  Pass(0.6);
  Tap("Root/ButtonCancel");
  Tap(kBoxButton);
  SignIn();
  // The cancelled dialog gives false, and the box's button runs the binding again, which gives
  // true. The exchange also empties the list for the rounds below.
  EXPECT_EQ(std::exchange(outcomes, {}), (std::vector{false, true}));

  // Only the first unbinding gets status 500, so the loop sees a failure and then a success.
  server.SpoilReplies("CUnbindFacebook", 1, [](HttpRequest& request) { request.status = 500; });
  for (const bool works : {false, true}) {
    system.Logout();
    Pass(0.6);
    Tap(kBoxButton);
    Pass(0.6);
    EXPECT_TRUE(Shows(UINameConst::UILogin));
    EXPECT_EQ(std::exchange(outcomes, {}), std::vector{works});
    // A failed unbinding leaves both the binding and the network's login in place, though the
    // player ends at the login window either way.
    EXPECT_EQ(Account().HasBindFacebook(), !works);
    EXPECT_EQ(FacebookManager::Instance().IsLoggedIn(), !works);
    // Only the failure puts up a box at the login, and it has to go before the player can enter
    // for the second round.
    if (!works) Tap(kBoxButton);
    GoIn();
  }
}

// --- The social network ---

TEST_F(Binding, AGoodTokenSparesTheDialogUnlessAPermissionIsMissing) {
  auto& network = *Services().signIn;
  auto& facebook = FacebookManager::Instance();
  std::vector<int> errors;
  auto login = [&] { facebook.Login([&](auto&, const SDKError& error) { errors.push_back(error.err); }); };
  login();
  Pass(0.6);
  Tap("Root/ButtonCancel");
  EXPECT_EQ(std::exchange(errors, {}), std::vector<int>{Constants::kErrorUserCanceled});

  network.SignInAs("wren");
  // The token is good but one permission is missing, so the dialog opens and asks for the whole
  // list again. Cancelling it then still counts as a success.
  network.withheld = {"user_friends"};
  login();
  Pass(0.6);
  EXPECT_EQ(network.Calls("LogIn").back(), "LogIn read public_profile email user_friends");
  Tap("Root/ButtonCancel");
  EXPECT_EQ(std::exchange(errors, {}), std::vector<int>{Constants::kErrorSuccess}) << "the token is good all the same";
  EXPECT_EQ(facebook.GetUserInfo().value().userPermissions, (std::vector{3, 2}));

  Restart();
  // The instance is fetched anew, because the lambda above holds a reference from before the
  // restart. No time passes before the check, so the answer must come within the call.
  FacebookManager::Instance().Login([&](auto&, const SDKError& error) { errors.push_back(error.err); });
  EXPECT_EQ(errors, std::vector<int>{Constants::kErrorSuccess});
  EXPECT_FALSE(ShowsDialog());
}

TEST_F(Binding, FriendsComeFromTheNetworkAndAChangedPasswordAsksForANewSignIn) {
  auto& phone = NativeBridge::Get().answers;
  // The phone's answers outlive this test, so they are copied here and put back at the end.
  const auto before = phone;
  phone["isFaceBookAccessTokenActive"] = true;
  // Sets the binding directly, without a dialog. GetFBFriendInGame answers with an empty list
  // unless the account is bound.
  Common().facebookId = "wren";
  int newSignIns = 0;
  EventBus::Register<ReauthFacebookAccessTokenComfirmEvent>([&] { ++newSignIns; });
  // The last two replies differ only in the subcode: 463 asks for no new sign-in, while 460 counts
  // as a changed password and asks for one. The friends are written as name, picture address and
  // height.
  const struct {
    SocialService::Result reply;
    const char* friends;
    int newSignIns;
  } cases[] = {
      {{.raw = R"({"data": [{"id": "1", "name": "Otto", "picture": {"data": {"url": "o.png", "height": 50}}}]})"},
       "Otto o.png 50",
       0},
      {{.raw = "{}"}, "", 0},
      {{.error = "400", .raw = "no JSON"}, "", 0},
      {{.error = "400", .raw = R"({"error": {"type": "OAuthException", "code": 190, "error_subcode": 463}})"}, "", 0},
      {{.error = "400", .raw = R"({"error": {"type": "OAuthException", "code": 190, "error_subcode": 460}})"}, "", 1},
  };
  for (auto& each : cases) {
    Services().signIn->graphResult = each.reply;
    // Stays without a value if the callback is not called, which differs from the empty text of an
    // empty list.
    std::optional<std::string> heard;
    FacebookManager::Instance().GetFBFriendInGame([&](const FacebookManager::Friends& friends) {
      heard = "";
      for (auto& one : friends) *heard += Format("{0} {1} {2}", {one.Name, one.AvatarUrl, one.AvatarHeight});
    });
    Pass(0.1);
    EXPECT_EQ(heard, each.friends) << each.reply.raw;
    EXPECT_EQ(std::exchange(newSignIns, 0), each.newSignIns) << each.reply.raw;
  }
  phone = before;
}

// --- Coupons ---

class Coupons : public StandInTest {
 protected:
  // C1 can be claimed, OLD has expired and GONE has none left.
  Coupons() {
    Enter("C1", R"("Title": "Tea")");
    Enter("OLD", R"("Expire": 1000)");
    Enter("GONE", R"("Limit": 0)");
  }

  // Each gives 7 diamonds.
  void Enter(const std::string& id, const std::string& more) {
    // Type 101 comes twice and the later amount replaces the earlier, so 3 and then 7 gives 7 and
    // not 10. The type "tea" is no number and is skipped.
    server.Enter("coupons/" + id + ".json", R"({"Rewards": [{"RewardType": "101", "RewardValue": 3},
        {"RewardType": "tea", "RewardValue": 1}, {"RewardType": "101", "RewardValue": 7}], )" +
                                                more + "}");
  }
  static void OpenLink(const std::string& id) {
    DeepLinks::Instance().Open("quillbarrow://open?route=coupon&couponId=" + id);
  }
  // Counts the requests and not the payments, so it also shows a claim that was sent once too
  // often.
  std::size_t Claims() const { return server.Heard("CClaimCoupon").size(); }
};

TEST_F(Coupons, ALinkAtTheFirstStartPaysOnce) {
  // Takes the staff's own file, so the test also fails if that coupon cannot be read or paid.
  server.Enter("coupons/WELCOME.json", Files::Read(SOURCE_FOLDER "/../server/staff/coupons/WELCOME.json").value());
  Launch();
  // The link comes before the login, so the claim has to wait until the player has gone in.
  OpenLink("WELCOME");
  GoIn();
  Pass(1.5);
  EXPECT_EQ(Claims(), 1u);
  const int diamonds = Diamonds();
  Kill();
  Pass(3);
  EXPECT_EQ(Diamonds(), diamonds);
  EXPECT_EQ(Claims(), 1u);
  SwitchPhone("tablet");
  EXPECT_LT(Diamonds(), diamonds) << "a new player without the link has fewer";
}

TEST_F(Coupons, OneThatIsWrongUsedOrOverSaysSoAndPaysNothing) {
  Start();
  OpenLink("C1");
  TakeReward();
  const int diamonds = Diamonds();
  // C1 is refused from the "paid" note in the save, without a request. "./C1" must be unknown, or
  // a path to the same coupon would pay it a second time.
  for (auto [id, notice] :
       {std::pair{"C1", "used"}, {"./C1", "unknown"}, {"NONE", "unknown"}, {"OLD", "expired"}, {"GONE", "none_left"}}) {
    OpenLink(id);
    Pass(1.7);
    EXPECT_EQ(Notice(), std::string("&key.UI_coupon_") + notice) << id;
    ConfirmNotice();
  }
  EXPECT_EQ(Diamonds(), diamonds);

  // Only the one that had run out is asked for again, in silence, until the staff has more.
  Restart();
  Pass(2);
  EXPECT_EQ(Notice(), "");
  Enter("GONE", R"("Limit": 1)");
  Restart();
  Pass(2);
  EXPECT_EQ(Diamonds(), diamonds + 7);
}

// The next link takes the first one's place on the device, so only the save knows of it.
TEST_F(Coupons, AClaimWhoseReplyIsLostIsPaidOnceAfterTheNextStart) {
  Start();
  const int diamonds = Diamonds();
  // The server hears the claim but the game gets no answer, so the save keeps the note "asked" and
  // no diamonds are paid.
  server.LoseReplies("CClaimCoupon");
  OpenLink("C1");
  Pass(1.5);
  EXPECT_EQ(Claims(), 1u);
  OpenLink("OLD");
  Pass(1.5);
  ConfirmNotice();
  EXPECT_EQ(Diamonds(), diamonds);
  for (int start = 0; start < 2; ++start) {
    Kill();
    Pass(3);
    EXPECT_EQ(Diamonds(), diamonds + 7);
  }
  // C1, OLD, and C1 once more after the first kill. At the second start the note says "paid", so
  // nothing is asked.
  EXPECT_EQ(Claims(), 3u);
}

TEST_F(Coupons, ALinkWaitsUntilTheServerHasAcceptedTheSave) {
  const LogRecorder log;
  // While the server has not taken the new player's save, the save is not settled and the claim is
  // held back.
  server.LoseRequests("CCreateProfile", 2);
  Start();
  OpenLink("C1");
  Pass(3);
  EXPECT_EQ(Claims(), 0u);
  EXPECT_TRUE(PassUntil([this] { return Claims() == 1; }, 90));
}

TEST_F(Coupons, ADamagedOneWaitsForItsRepair) {
  // Its only reward has a type that is no number, so nothing can be paid. The note stays at
  // "asked", and the next start claims the repaired coupon.
  server.Enter("coupons/SOON.json", R"({"Rewards": [{"RewardType": "tea", "RewardValue": 1}]})");
  Start();
  const int diamonds = Diamonds();
  OpenLink("SOON");
  Pass(1.5);
  Enter("SOON", R"("Title": "Tea")");
  Restart();
  Pass(3);
  EXPECT_EQ(Diamonds(), diamonds + 7);
}

TEST_F(Coupons, ALinkWaitsForTheNetworkAndForTheChoiceOfSaves) {
  Start();
  const int diamonds = Diamonds();
  Device::Get().reachability = Reachability::None;
  Pass(1.1);
  OpenLink("C1");
  Pass(3);
  Kill();
  const LogRecorder log;
  // Makes a conflict by hand, from a copy of this save under a far higher version. The network
  // returns next, so only the open choice can still hold the claim back.
  Save().OnServerProfileConfict({Save().ToJson(), 1'000'000});
  Device::Get().reachability = Reachability::Local;
  Pass(3);
  EXPECT_EQ(Claims(), 0u);
  Tap(kKeepThisOne);
  Tap(kKeepThisOne);
  Pass(1.5);
  EXPECT_EQ(Diamonds(), diamonds + 7);
}

}  // namespace
