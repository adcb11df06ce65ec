/*
 * Plays mail and announcements through against a test server, partly by tapping the real windows
 * and partly by calling the models. Mails and announcements are entered as JSON files, and the
 * name of a mail's file becomes its id. The claim tests lose a request or a reply, kill the game
 * or open a save conflict, and then compare the diamonds with the number held before. Replies take
 * time, so a step that sends something must be followed by a pass of time before its result is
 * checked.
 */
#include "app/SceneFsm.h"
#include "app/localisation/LocalizationManager.h"
#include "daily/DailyFixture.h"
#include "daily/mail/MailDataModel.h"
#include "daily/mail/NewEventModel.h"
#include "engine/draw/Pictures.h"
#include "engine/io/Files.h"
#include "engine/testing/LogRecorder.h"
#include "framework/helpers/Global.h"
#include "merge/MergeManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/mail.pb.h"
#include "sdk/device/WrenlyNativeBridge.h"

namespace {

// The title looks like a text key with markup in it, to show that the windows print a server's
// words as they are.
constexpr auto kGift = R"({"MailInfo": {"Title": "&key.<b>Gift"}, "Rewards": [{"RewardId": 101, "RewardValue": 50}]})";
// The number of the cell is appended to kCell, as in "Item0/Button".
const std::string kLetter = "Root/envelope/WindowsGroup/", kCell = "Root/MiddleGroup/Viewport/Content/Item";

class MailTest : public WithDailyHelpers<OnlineTest> {
 protected:
  static MailDataModel& Mail() { return MailDataModel::Instance(); }
  static std::string Listed() {
    std::string ids;
    for (auto& mail : Mail().Mails()) ids += mail.id + " ";
    return ids;
  }
  void StartWithGift() {
    // The mail is entered before the start, so the first list already brings it. The diamonds are
    // counted after the start, and the tests expect 50 more than that.
    server.Enter("mails/gift.json", kGift);
    Start();
    before = Has(Diamond);
  }
  void Claim(const std::string& id) {
    Mail().ClaimMail(id);
    Pass(0.2);
  }
  void ListAgain() {
    Mail().RequestMailList();
    Pass(0.3);
  }
  // Behind the model's back, as another device of the player's would.
  Protocol::ErrorCode ClaimAtTheServer(const std::string& id) {
    // Only an error changes the code, so the wait below must be long enough for the answer. No
    // note is written, and so the model knows nothing of this claim.
    auto code = Protocol::SUCCESS;
    Protocol::CClaimMail request;
    request.set_mail_id(id);
    APIManager::Instance().Send(request, {}, [&](const APIError& error) { code = error.code; });
    Pass(0.2);
    return code;
  }
  int before = 0;
};

TEST_F(MailTest, ClosingALetterClaimsItAndTheListClosesWithTheLast) {
  // The shoe has no rewards, and its English title must win over the "?" that is meant for other
  // languages.
  server.Enter("mails/shoe.json", R"({"MailInfo": {"Title": "?"}, "LocaleMailInfos": {"en": {"Title": "One shoe"}}})");
  StartWithGift();
  GoHome();
  Tap("Root/Views/MainGroup/TopGroup/ButtonMail");
  EXPECT_EQ(TextAt(kCell + "0/MidGroup/TitleText"), "&key.<b>Gift");
  Tap(kCell + "0/Button");
  // The close button claims as well, and so it pays the 50.
  Tap(kLetter + "CloseButton");
  EXPECT_EQ(Has(Diamond), before + 50);
  EXPECT_EQ(TakeRewards(), 1);

  // The paid gift has left the list, and the shoe has moved up into cell 0.
  EXPECT_EQ(TextAt(kCell + "0/MidGroup/TitleText"), "One shoe");
  Tap(kCell + "0/Button");
  Tap(kLetter + "ButtonsGroup/ReplayButton");
  // Without rewards no reward window opens. With no unread mail left, the list closes too.
  EXPECT_FALSE(Shows(UINameConst::UIPopupReward) || Shows(UINameConst::UIPopupMail));
  EXPECT_FALSE(Shows(UINameConst::UIPopupMailList));
}

TEST_F(MailTest, WithoutANetworkAGiftSaysSoAndWaitsInTheList) {
  StartWithGift();
  GoHome();
  Tap("Root/Views/MainGroup/TopGroup/ButtonMail");
  Tap(kCell + "0/Button");
  // The network goes while the letter is open, so ClaimMail answers false at once and writes no
  // note.
  Device::Get().reachability = Reachability::None;
  PassUntil([] { return !APIManager::Instance().HasNetwork(); });
  Tap(kLetter + "ButtonsGroup/ReplayButton");
  EXPECT_TRUE(Shows(UINameConst::UINotice));
  Tap("Root/ButtonGroup/ButtonNew");
  EXPECT_EQ(Has(Diamond), before);

  Device::Get().reachability = Reachability::Local;
  PassUntil([] { return APIManager::Instance().HasNetwork(); });
  // The gift can be opened again because the failed try left it in the list.
  Tap(kCell + "0/Button");
  Tap(kLetter + "ButtonsGroup/ReplayButton");
  EXPECT_EQ(Has(Diamond), before + 50);
  EXPECT_FALSE(Shows(UINameConst::UINotice));
}

TEST_F(MailTest, TheListIsAskedForOnceAMinuteHoweverOftenThePlayerHasComeHome) {
  Start();
  GoHome();
  GoToBoard();
  GoHome();
  server.Forget();
  server.Enter("mails/gift.json", kGift);
  // One loop with a pause of 60 seconds asks once within these 61. A second loop, started by
  // coming home again, would raise the count.
  Pass(MailDataModel::REQUEST_MAIL_CD + 1);
  EXPECT_EQ(server.Heard("CListMail").size(), 1);
  EXPECT_TRUE(Mail().HasNoReadMails());
  Mail().ReadMail("gift", true);
  // The mark is read back from the device after the restart, while the unclaimed mail is still
  // listed.
  Restart();
  EXPECT_EQ(Listed(), "gift ");
  EXPECT_FALSE(Mail().HasNoReadMails());
}

TEST_F(MailTest, AMistakenNumberStopsNeitherTheGameNorItsNextStart) {
  LogRecorder log;
  // 2000000000 is below INT_MAX, so Read leaves it as it is. The limit of 1000 that is expected
  // below must come from a later step.
  server.Enter("mails/gift.json", R"({"Rewards": [{"RewardId": 101101, "RewardValue": 2000000000},
      {"RewardId": 851, "RewardValue": 2000000000}, {"RewardId": 911, "RewardValue": 2000000000}]})");
  Start();
  const int items = MergeManager::Instance().GetRewardCount(MergeBoardEnum::Main);
  // With the reply lost, the rewards are paid after the kill, from the note. The large numbers
  // thus pass through the save as well.
  server.LoseReplies("CClaimMail");
  Claim("gift");
  Kill();
  EXPECT_EQ(MergeManager::Instance().GetRewardCount(MergeBoardEnum::Main), items + 1000);
  EXPECT_LE(Has(ResourceId::ExtraOrderRewardCouponCoin1_5Free_30), 1000);
}

TEST_F(MailTest, AGiftWhoseReplyIsLostIsPaidOnceAlsoAfterAKill) {
  StartWithGift();
  server.LoseReplies("CClaimMail");
  Claim("gift");
  // The server has granted the gift, but here there is only an open note.
  EXPECT_EQ(Has(Diamond), before);
  // The next start gets a list without the gift, CheckClaim hears that it was claimed, and Settle
  // pays.
  Kill();
  EXPECT_EQ(Has(Diamond), before + 50);
  // Now the note says "paid", so neither another start nor another list pays again.
  Kill();
  ListAgain();
  EXPECT_EQ(Has(Diamond), before + 50);
}

TEST_F(MailTest, ASecondTryPaysOnceWhetherTheRequestOrItsReplyWasLost) {
  server.Enter("mails/other.json", kGift);
  StartWithGift();
  // The server never hears this claim and goes on listing the gift. The open note therefore starts
  // no check, and the second try is granted in the usual way.
  server.LoseRequests("CClaimMail");
  Claim("gift");
  ListAgain();
  EXPECT_EQ(Has(Diamond), before);
  Claim("gift");
  EXPECT_EQ(Has(Diamond), before + 50);

  // Here the first claim was granted, so the second is refused as already claimed. As the note was
  // open before, it is kept, and the new list leads to CheckClaim and the payment.
  server.LoseReplies("CClaimMail");
  Claim("other");
  Claim("other");
  EXPECT_EQ(Has(Diamond), before + 100);
  ListAgain();
  EXPECT_EQ(Has(Diamond), before + 100);
}

TEST_F(MailTest, AGiftThatAnotherDeviceHasClaimedIsNotPaidHere) {
  StartWithGift();
  // The list here is older than this claim and still shows the gift. The refusal meets a note that
  // was only just written, so the note is dropped.
  ClaimAtTheServer("gift");
  Claim("gift");
  EXPECT_EQ(Listed(), "");
  EXPECT_EQ(Has(Diamond), before);
}

TEST_F(MailTest, AGiftThatExpiresBeforeItsClaimArrivesIsNotPaid) {
  StartWithGift();
  server.LoseRequests("CClaimMail");
  Claim("gift");
  // The claim never arrived, and now the mail is gone from the list. The server answers that it
  // wasn't claimed, and the note is removed.
  server.Enter("mails/gift.json", R"({"Expire": 1})");
  ListAgain();
  EXPECT_EQ(Has(Diamond), before);
  EXPECT_TRUE(Common().extensions.empty());
}

TEST_F(MailTest, AGiftWaitsWhileTheChoiceBetweenTwoSavesIsOpen) {
  StartWithGift();
  auto& saves = StorageManager::Instance();
  const ServerProfile other{.json = "{}", .version = 999'999};
  Mail().ClaimMail("gift");
  // The conflict begins before the reply arrives, so Settle finds the save unsettled and leaves
  // the note open.
  saves.OnServerProfileConfict(other);
  Pass(0.3);
  EXPECT_EQ(Has(Diamond), before);
  saves.ResolveProfileConfict(other, false);
  // With the choice made, the new list lacks the gift, and the check that follows pays it.
  ListAgain();
  EXPECT_EQ(Has(Diamond), before + 50);
}

TEST_F(MailTest, TheServerKeepsOtherPlayersMailsAndDamagedOnesToItself) {
  server.Enter("mails/broken.json", R"({"Rewards": [)");
  server.Enter("mails/expired.json", R"({"Expire": 1})");
  server.Enter("mails/mine.json", R"({"PlayerId": 1})");
  server.Enter("mails/theirs.json", R"({"PlayerId": 2})");
  StartWithGift();
  ASSERT_EQ(Common().playerId, 1u);
  EXPECT_EQ(Listed(), "gift mine ");
  // The last two ids spell a path to the gift's file, and must not be taken for the gift.
  for (auto* id : {"broken", "expired", "theirs", "./gift", "../mails/gift"})
    EXPECT_EQ(ClaimAtTheServer(id), Protocol::HOME_NO_MAIL_ERROR) << id;
  EXPECT_EQ(ClaimAtTheServer("mine"), Protocol::SUCCESS);
  EXPECT_EQ(ClaimAtTheServer("mine"), Protocol::HOME_ALREADY_CLAIMED_ERROR);
}

TEST_F(MailTest, TheShippedWelcomeSpeaksEveryLanguage) {
  server.Enter("mails/welcome.json", Files::Read(SOURCE_FOLDER "/../server/staff/mails/welcome.json").value());
  Start();
  ASSERT_EQ(Listed(), "welcome ");
  EXPECT_FALSE(Mail().Mails()[0].rewards.empty());
  // A language that is added to the game without a translation of the welcome fails here.
  for (auto locale : LocalizationManager::supportedLocale)
    EXPECT_TRUE(Mail().Mails()[0].translations.contains(std::string(locale))) << locale;
}

// --- Announcements ---

class AnnouncementTest : public WithDailyHelpers<OnlineTest> {
 protected:
  AnnouncementTest() {
    Texture picture;
    picture.width = picture.height = 300;
    // 300 by 300 gives 90000 pixels. The width is recognised again in the window.
    picture.pixels.assign(300 * 300, 0xff336699);
    server.Enter("files/bus.png", Pictures::EncodePng(picture));
  }
  // Whether the window opens when the player has come through the login.
  bool ShowsAtHome() {
    PassUntil([] { return SceneFsm::Instance().IsInSceneHome(); });
    // Three seconds are more than the two for which ShowWhenDue waits for a picture.
    return PassUntil([&] { return Shows(UINameConst::UIPopupNewEvent); }, 3);
  }
};

TEST_F(AnnouncementTest, TheFirstThatFitsShowsWithItsPictureAndNotAgainWithinItsCoolDown) {
  // Number 0 is damaged, 1 is over and 2 is for payers, so 3 is the first that fits. Number 4
  // comes too late in the order to be used.
  server.Enter("announcements/0.json", "[");
  server.Enter("announcements/1.json", R"({"MsgText": "Over", "ImgUrl": "bus.png", "EndTime": 1})");
  server.Enter("announcements/2.json",
               R"({"MsgText": "Payers", "ImgUrl": "bus.png", "PlayerCondition": {"isPaid": true}})");
  server.Enter("announcements/3.json",
               R"({"LocaleMsgInfos": {"en": "MORNING!"}, "ImgUrl": "bus.png", "CdSeconds": 3600})");
  server.Enter("announcements/4.json",
               R"({"MsgText": "Later", "ImgUrl": "bus.png", "PlayerCondition": {"platform": 0}})");
  Launch();
  ASSERT_TRUE(ShowsAtHome());
  EXPECT_EQ(TextAt("Root/MiddleGroup/TextGroup/Text1"), "MORNING!");
  EXPECT_EQ(TextAt("Root/ButtonGroup/ButtonUpdate/Text"), Global::HasStorePage() ? "Update" : "OK");
  EXPECT_EQ(Find("Root/MiddleGroup/Mask/Icon")->Get<Image>()->sprite->width, 300);
  Pass(0.6);
  Tap("Root/BgPopupBoandBig/ButtonClose");
  // The cool-down of 3600 seconds runs from the closing of the window, and 3601 seconds later it
  // is over.
  EXPECT_FALSE(NewEventModel::Instance().GetOpenState());
  Skip(3601);
  EXPECT_TRUE(NewEventModel::Instance().GetOpenState());
}

TEST_F(AnnouncementTest, OneWithoutAPictureNeverShowsAndTheServerServesNothingBeyondItsFiles) {
  const LogRecorder log;
  server.Enter("secret.png", "private");
  // The path leads out of the folder of files, so no picture arrives and the window stays away.
  server.Enter("announcements/1.json", R"({"MsgText": "Hello", "ImgUrl": "%2e%2e/secret.png"})");
  Launch();
  EXPECT_FALSE(ShowsAtHome());
  EXPECT_NE(log.lines.find("picture of the announcement"), std::string::npos);
  for (auto* path : {"/files/%2e%2e/secret.png", "/files/..%2fserver.db", "/files/", "/files//etc/passwd"}) {
    const auto request = std::make_shared<HttpRequest>("GET", server.Url() + path);
    Http::Send(request);
    Pass(0.1);
    EXPECT_TRUE(request->status == 404 || request->status == 403 || request->Header("x-errno") == "4") << path;
  }
}

TEST_F(GameTest, AnAnnouncementFitsUnlessOneOfItsConditionsFails) {
  const LogRecorder log;
  // Both ends of the range count: 500 lies within [500, 500], but not within [501, 900].
  StorageManager::Instance().GetStorage<StorageCommon>().installedAt = 500;
  const int version = WrenlyNativeBridge::GetVersionCode();
  // The highest version itself no longer fits, and a list without this platform sets no limit. In
  // the faulty case the range lacks its end, and the error ends the check before isPaid, which
  // would have failed, has its turn.
  const std::pair<std::string, bool> cases[] = {
      {R"({"createdTimeRange": [500, 500], "isFacebook": false, "isPaid": false, "platform": 3})", true},
      {R"({"createdTimeRange": [501, 900]})", false},
      {R"({"isFacebook": true})", false},
      {Format(R"({{"maxNativeVersion": {{"0": "1", "3": "{0}"}}}})", {version + 1}), true},
      {Format(R"({{"maxNativeVersion": {{"3": "{0}"}}}})", {version}), false},
      {R"({"maxNativeVersion": {"0": "1"}})", true},
      {R"({"createdTimeRange": [900], "isPaid": true})", true},  // faulty
      {"no JSON", true}};
  for (auto& [condition, fits] : cases) EXPECT_EQ(NewEventModel::Fits(condition), fits) << condition;
}

}  // namespace
