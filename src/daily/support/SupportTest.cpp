/*
 * Plays the support windows through taps and typing, and checks what the player sees, what the
 * server heard and what is left after a restart. ChatTest and DeletionTest run against a test
 * server whose requests or replies can be lost on purpose; QuestionTest runs without one. Most
 * checks depend on order, because a test first sets up server files or losses, then acts, then
 * looks. Restart, Kill and End with Launch tell apart what lives in memory from what was saved.
 */
#include "app/SceneFsm.h"
#include "app/localisation/LocalizationManager.h"
#include "daily/DailyFixture.h"
#include "daily/support/LinkImageText.h"
#include "daily/support/OpinionWindows.h"
#include "daily/support/ShortMessages.h"
#include "daily/support/UIPopupContactUsController.h"
#include "economy/level/FunctionUnlock.h"
#include "engine/io/Files.h"
#include "engine/io/Preferences.h"
#include "engine/testing/LogRecorder.h"
#include "net/AccountManager.h"
#include "net/NetHooks.h"
#include "platform/Notifications.h"
#include "protocol/TestToken.h"
#include "protocol/user_complain.pb.h"

namespace {

const std::string kWays = "Root/BGGroup/BG/MiddleButtonGroup/";
constexpr auto kNoticeOk = "Root/ButtonGroup/ButtonNew";

// --- The chat ---

const std::string kTalk = "Root/MidImage/CoinsEnough/Scroll View/Viewport/Content";
// The address field has the path "InputField" directly under the window, so Write needs it named;
// by default it writes the message.
constexpr auto kInput = "Root/Button/InputField", kSend = "Root/Button/UpgradeButton";

class ChatTest : public WithDailyHelpers<OnlineTest> {
 protected:
  ChatTest() { Start(); }
  void Write(const std::string& text, std::string_view field = kInput) {
    Press(field);
    Type(text);
  }
  // Both kinds of cell keep their text at the same path, so the talk can be read from top to
  // bottom without asking who spoke.
  std::vector<std::string> Talk() const {
    std::vector<std::string> lines;
    for (auto* cell : Find(kTalk)->Children()) lines.push_back(cell->Find("Image/Image/Text")->Get<Text>()->text);
    return lines;
  }
};

// The emoji lies above 0xffff and is refused by the field, while "<b>" stays as plain letters. The
// greeting, row 0, follows the first message alone, so "Thanks" gets no answer.
TEST_F(ChatTest, TheFirstMessageBringsQuestionsAndATappedOneItsAnswer) {
  using namespace ContactUsConfigManager;
  Open(UINameConst::UIPopupSet);
  Tap(kWays + "ChatButton");
  Write("Hello 🙂<b>");
  Tap(kSend);
  // Message0 is the player's "Hello <b>"; Message1 is the greeting, which carries the questions.
  Tap(kTalk + "/Message1/Image/Question0");
  Write("Thanks");
  Tap(kSend);
  EXPECT_EQ(Talk(), (std::vector<std::string>{"Hello <b>", GetAnswer(0), GetQuestion(1), GetAnswer(1), "Thanks"}));
  EXPECT_EQ(server.Heard("CAutoSendUserComplainMessage").at(0).As<Protocol::CAutoSendUserComplainMessage>().id(), 1);
  Tap("Root/Title/ButtonClose");
  EXPECT_TRUE(Shows(UINameConst::UIPopupSet));
}

// Row 0 greets and offers row 1. Its texts are keys that the i18n part turns into words, so "why"
// is shown as "Why?". Row 1 names row 2 as its successor, and "We've written it down." therefore
// follows "Because." without another tap.
TEST_F(ChatTest, TheServersQuestionsTakeThePlaceOfOursAndMayBringAFurtherAnswer) {
  server.Enter("config/config_faq.json", R"({
    "faq": [{"Id": 0, "AndroidQuestionList": [1], "Answer": "hello"},
            {"Id": 1, "Question": "why", "Answer": "so", "Successor": 2}, {"Id": 2, "Answer": "more"}],
    "i18n": [{"Id": 1, "Key": "hello", "En": "Hello"}, {"Id": 2, "Key": "why", "En": "Why?"},
             {"Id": 3, "Key": "so", "En": "Because."}, {"Id": 4, "Key": "more", "En": "We've written it down."}]})");
  // The configuration has to be fetched before the window opens, since the greeting is built from
  // it at the first message.
  ContactUsConfigManager::GetServerConfig();
  Open(UINameConst::UIContactUs);
  Write("Hm");
  Tap(kSend);
  Tap(kTalk + "/Message1/Image/Question0");
  EXPECT_EQ(Talk(), (std::vector<std::string>{"Hm", "Hello", "Why?", "Because.", "We've written it down."}));
}

TEST_F(ChatTest, OnlyWhereThereIsAStoreHelpAsksAboutPurchases) {
  const auto questions = [&] {
    Open(UINameConst::UIContactUs);
    Write("Hello");
    Tap(kSend);
    std::set<std::string> texts;
    // The last cell is the greeting that the message has just brought, so the set holds its answer
    // and the questions offered below it.
    for (auto* text : Find(kTalk)->Children().back()->AllBelow<Text>()) texts.insert(text->text);
    return texts;
  };
  constexpr int kPurchase = 9, kProgress = 10;
  // Without a store row 9 must be missing while row 10 is still offered, which shows that the list
  // has not simply stayed empty.
  const auto alone = questions();
  EXPECT_FALSE(alone.contains(ContactUsConfigManager::GetQuestion(kPurchase)));
  EXPECT_TRUE(alone.contains(ContactUsConfigManager::GetQuestion(kProgress)));
  UseStandIns();
  Restart();
  EXPECT_TRUE(questions().contains(ContactUsConfigManager::GetQuestion(kPurchase)));
}

// Two faulty attempts each end in a notice and never reach the server. The third is well formed
// but lost on the way, and the fourth repeats it without any new typing.
TEST_F(ChatTest, AnEmptyMessageOrABadAddressSendsNothingAndALostMessageStaysInItsField) {
  const LogRecorder log;
  Open(UINameConst::UIContactUs);
  Tap(kSend);
  Tap(kNoticeOk);
  Write("Hello");
  Write("wren@", "InputField");
  Tap(kSend);
  Tap(kNoticeOk);
  EXPECT_TRUE(server.Heard("CSendUserComplainMessage").empty());

  Write("dene.example", "InputField");
  server.LoseRequests("CSendUserComplainMessage");
  Tap(kSend);
  Tap(kNoticeOk);
  EXPECT_TRUE(Talk().empty());
  // The field is emptied only after a success, so a second tap sends the same "Hello".
  Tap(kSend);
  EXPECT_EQ(Talk().at(0), "Hello");
  // The two pieces typed into the address field have become one address, and it was saved along
  // the way.
  EXPECT_EQ(Common().email(), "wren@dene.example");
}

// The requests claim to be a reply and to come from player 2. What counts is the account that
// sends them, so "Mine" must turn up in player 1's talk as the player's own words.
TEST_F(ChatTest, TheServerKeepsEachPlayersTalkInTheOrderOfItsTimesAndLetsNobodySpeakForSupport) {
  Protocol::CSendUserComplainMessage forged;
  forged.mutable_message()->set_message_type(Protocol::UserComplainMessage::REPLY);
  forged.mutable_message()->set_player_id(2);
  // Of these three texts the first alone may be stored; the empty one and the one of 2001 letters
  // must not appear in the talk.
  for (const auto& text : {std::string("Mine"), std::string(), std::string(2001, 'a')}) {
    forged.mutable_message()->set_message(text);
    APIManager::Instance().Send(forged);
  }
  forged.mutable_message()->set_message("Heavy");
  // The text is short here, but the device model has 1,048,576 letters, so a check of the
  // message's length alone would let this request through.
  forged.mutable_message()->set_device_model(std::string(1 << 20, 'a'));
  APIManager::Instance().Send(forged);
  // The entry holds no time of its own. It is filed under 900 and must come out above "Mine",
  // which was sent just now.
  server.Enter("support/1/900.json", R"({"MessageType": 1, "Message": "Earlier"})");
  // A file that can't be parsed must be passed over without costing the player the rest of the
  // talk.
  server.Enter("support/1/901.json", "{");
  server.Enter("support/2/900.json", R"({"Message": "Theirs"})");
  Pass(0.2);
  Open(UINameConst::UIContactUs);
  EXPECT_EQ(Talk(), (std::vector<std::string>{"Earlier", "Mine"}));
  // Support's cells carry a LinkImageText and the player's don't, so its absence shows that the
  // claimed reply type was not believed.
  EXPECT_FALSE(Find(kTalk + "/Message1/Image/Image/Text")->Get<LinkImageText>());
}

TEST_F(ChatTest, EachAddressInAReplyOpensByATapOnItsOwnLetters) {
  server.Enter("support/1/1.json", R"({"MessageType": 1,
      "Message": "<size=99>See https://a.example/one\n\n\nplain words\n\n\nhttp://b.example"})");
  Open(UINameConst::UIContactUs);
  const auto text = Find(kTalk + "/Message0/Image/Image/Text")->Get<LinkImageText>();
  std::string opened;
  // The handlers already there are dropped first, so that a tap is recorded here and opens
  // nothing.
  text->onHrefClick.Clear();
  text->onHrefClick += [&](const std::string& address) { opened += address + " "; };
  // The places are counted from the end, which works however many of them the first paragraph
  // takes up.
  const auto lines = text->PlacesOf(0, 999);
  auto tap = [&](const Rect& line) {
    // Ten units left of the right edge lies on the last letters of the line. For the first line
    // that is the address and not the word "See".
    Pointer::Press(Input::PositionOf(text->GetNode(), {line.Max().x - 10, line.Center().y}));
  };
  tap(lines[lines.size() - 3]);
  tap(lines[lines.size() - 2]);
  tap(lines.back());
  EXPECT_EQ(opened, "https://a.example/one http://b.example ");
}

TEST(LinkImageText, MarksEveryWebAddressOnceAndNothingElse) {
  const std::pair<std::string, std::string> cases[] = {
      {"http://a.b, http://a.b.", "<a href=http://a.b>http://a.b</a>, <a href=http://a.b>http://a.b</a>."},
      {"(https://a-b.c/d?e=1&f)", "(<a href=https://a-b.c/d?e=1&f>https://a-b.c/d?e=1&f</a>)"},
      {"http://host ftp://a.b http://", "http://host ftp://a.b http://"},
      {"<a href=file:x>y</a>", "<\u200ba href=file:x>y<\u200b/a>"}};
  for (auto& [plain, marked] : cases) EXPECT_EQ(LinkImageText::MarkLinks(plain), marked);
}

// --- Deleting the account ---

constexpr auto kConfirm = "Root/ConfirmButton";

class DeletionTest : public WithDailyHelpers<OnlineTest> {
 protected:
  // Level 9 marks the old village: a level below it after a restart means that the save is gone.
  DeletionTest() {
    Start();
    Home().level = 9;
  }
  // Cuts the number to be typed out of the question: from the first digit between 1 and 9 it takes
  // four characters, so "type 4821 here" would give "4821".
  std::string Number() const {
    const auto question = TextAt("Root/Text");
    return question.substr(question.find_first_of("123456789"), 4);
  }
  // Opens the second window directly, which spares the tests the countdown of the first.
  void Confirm() {
    Open(UINameConst::UIPopupDeleteArchive2);
    Press("Root/InputField");
    Type(Number());
    Press(kConfirm);
  }
  // Returns the answer of the binding, or nothing if none came while waiting. The token is signed
  // with the server's own secret and is valid for a day; kDay is in seconds, hence the factor
  // 1000.
  std::optional<bool> BindAs(std::string_view person) {
    const auto token = TestToken::Make("facebook", person, Clock::UtcMs() + kDay * 1000, server.Secret());
    NetHooks::Instance().signIn.Facebook = [token](auto done) { done({.token = token}); };
    std::optional<bool> isBound;
    AccountManager::Instance().BindFacebook([&](bool success) { isBound = success; });
    PassUntil([&] { return isBound.has_value(); });
    return isBound;
  }
  // Looks twice: first at the memory and preferences of the game that is quitting, then, after
  // Kill, at what a new start finds on the disk. It needs a deletion already under way, and leaves
  // the test in the new game.
  void ExpectAFreshStart() {
    ASSERT_TRUE(PassUntil(&Engine::Quitting, 30));
    EXPECT_EQ(Home().level, 0);
    EXPECT_FALSE(Preferences::Has("RunOnce") || Preferences::Has("token") || Preferences::Has("refreshToken"));
    // The consent outlives the account, unlike the tokens and the mark of the first run.
    EXPECT_TRUE(Preferences::Has("GDPR"));
    KeepDisk();
    End();
    EXPECT_TRUE(Notifications::Service()->scheduled.empty()) << "nobody is called to the game";
    Kill();
    EXPECT_NE(Common().playerId, 1u);
    // The new start may have moved the level on already, so the check asks for less than 9 and not
    // for 0.
    EXPECT_LT(Home().level, 9);
    EXPECT_FALSE(StorageManager::Instance().InConflict() || Engine::Quitting());
  }
};

TEST_F(DeletionTest, TheAccountGoesOnlyAfterNineSecondsAndTheExactNumber) {
  server.Enter("mails/mine.json", R"({"PlayerId": 1})");
  server.Enter("mails/all.json", "{}");
  server.Enter("support/1/1.json", R"({"Message": "Hello"})");
  Open(UINameConst::UIPopupSet);
  Tap(kWays + "DeleteArchive");
  // After seven seconds the button still counts down, so the first tap does nothing and the second
  // one opens the next window.
  Pass(7);
  EXPECT_EQ(TextAt("Root/ConfirmButton/GrayText"), "Yes(1s)");
  Tap(kConfirm);
  EXPECT_FALSE(Shows(UINameConst::UIPopupDeleteArchive2));
  Tap(kConfirm);
  Press("Root/InputField");
  // One space too many has to be enough to refuse the number.
  Type(Number() + " ");
  Tap(kConfirm);
  EXPECT_TRUE(server.Heard("CDeleteAccount").empty());

  // SetValue replaces the wrong entry; typing would have added to it.
  Find("Root/InputField")->Get<InputField>()->SetValue(Number());
  Press(kConfirm);
  ExpectAFreshStart();
  EXPECT_FALSE(Files::Read(server.Folder() + "/mails/mine.json"));
  EXPECT_FALSE(Files::Read(server.Folder() + "/support/1/1.json"));
  // Mail that names no player belongs to everybody and has to survive.
  EXPECT_TRUE(Files::Read(server.Folder() + "/mails/all.json"));
}

TEST_F(DeletionTest, ALostReplyEndsInTheSameDeletionAndTheOldSaveIsNeverUploaded) {
  const LogRecorder log;
  server.LoseReplies("CDeleteAccount");
  Confirm();
  server.Forget();
  ASSERT_TRUE(PassUntil(&Engine::Quitting, 30));
  EXPECT_TRUE(server.Heard("CCreateProfile").empty());
  ExpectAFreshStart();
  EXPECT_EQ(Common().playerId, 2u) << "the account that the next login made is deleted in the old one's place";
}

// The request is lost, so the deletion is still pending. Binding must then fail on the device
// itself, before the server hears of it.
TEST_F(DeletionTest, NobodyChangesToAnotherAccountMeanwhile) {
  server.LoseRequests("CDeleteAccount");
  Confirm();
  EXPECT_EQ(BindAs("wren"), false);
  EXPECT_TRUE(server.Heard("CBindFacebook").empty());
}

TEST_F(DeletionTest, ALostReplyToABoundPlayerEndsInAnAccountThatIsBoundToNobody) {
  const LogRecorder log;
  EXPECT_EQ(BindAs("wren"), true);
  server.LoseReplies("CDeleteAccount");
  Confirm();
  ExpectAFreshStart();
  EXPECT_EQ(Common().facebookId, "");
}

// The player is told of the failure, yet the wish is remembered: after the next start the deletion
// runs to its end without another tap.
TEST_F(DeletionTest, ALostRequestIsSentAgainAfterTheNextStart) {
  server.LoseRequests("CDeleteAccount");
  Confirm();
  Pass(0.2);
  EXPECT_TRUE(Shows(UINameConst::UINotice));
  End();
  Launch();
  ExpectAFreshStart();
}

TEST_F(DeletionTest, WithoutNetworkNothingIsDeletedNowOrLater) {
  Device::Get().reachability = Reachability::None;
  // The game notices the lost connection with a delay, and confirming before that would test the
  // case of a lost request instead.
  PassUntil([] { return !APIManager::Instance().HasNetwork(); });
  Confirm();
  EXPECT_TRUE(Shows(UINameConst::UINotice));
  Device::Get().reachability = Reachability::Local;
  Restart();
  // Unlike a lost request, an attempt without network leaves nothing behind to be sent later.
  EXPECT_TRUE(server.Heard("CDeleteAccount").empty());
  EXPECT_EQ(Home().level, 9);
}

// --- Small questions ---

using QuestionTest = WithDailyHelpers<GameTest>;

TEST_F(QuestionTest, ANewLanguageLeadsToTheLoginAndLastsWhileTheOldOneLeadsBackToTheSettings) {
  const std::string sheet = "Root/UI/Middle/";
  Open(UINameConst::UIPopupSet);
  Tap(kWays + "LanguageButton");
  // Confirming the language in use just leads back to the settings, which is why LanguageButton
  // can be tapped again.
  Tap(sheet + "OKButton");
  Tap(kWays + "LanguageButton");
  EXPECT_EQ(TextAt(sheet + "Scroll View/Viewport/Content/Button1/Text"), "Deutsch");
  Tap(sheet + "Scroll View/Viewport/Content/Button1");
  // Tapping a language only marks it; the locale changes with the OK button.
  EXPECT_EQ(LocalizationManager::Instance().GetCurrentLocale(), "en");
  Press(sheet + "OKButton");
  EXPECT_TRUE(PassUntil([&] { return Shows(UINameConst::UILogin); }));
  Kill();
  EXPECT_EQ(LocalizationManager::Instance().GetCurrentLocale(), "de");
}

TEST_F(QuestionTest, WithoutAServerHelpBeginsWithTheQuestionsAndAsksForNoMessage) {
  Open(UINameConst::UIContactUs);
  EXPECT_FALSE(Find(kInput)->ActiveInScene() || Find("InputField")->ActiveInScene());
  // Message0 is the greeting for play without a server. The tap adds the question as Message1 and
  // its answer, row 101, as Message2.
  Tap(kTalk + "/Message0/Image/Question0");
  EXPECT_EQ(TextAt(kTalk + "/Message2/Image/Image/Text"), ContactUsConfigManager::GetAnswer(101));
}

TEST_F(QuestionTest, WithoutAServerTheVillageIsDeletedFromTheDevice) {
  Home().level = 9;
  Open(UINameConst::UIPopupDeleteArchive2);
  const auto question = TextAt("Root/Text");
  Find("Root/InputField")->Get<InputField>()->SetValue(question.substr(question.find_first_of("123456789"), 4));
  Press(kConfirm);
  ASSERT_TRUE(PassUntil(&Engine::Quitting));
  Kill();
  EXPECT_LT(Home().level, 9);
}

// A call of CanShowUI that returns true also opens the window and uses up the day, so the order of
// these calls matters. Going from the later button into the chat counts as an answer, and the next
// day brings no new request.
TEST_F(QuestionTest, AReviewIsAskedForOnceADayUntilAnAnswerAndWritingLeadsToTheChatAlone) {
  Home().level = FunctionUnlock::GetUnlockValue(FuncUnlockType::RateUs);
  EXPECT_FALSE(UIPopupRateUsController::CanShowUI()) << "no store would take the review";
  UseStandIns();
  Restart();
  --Home().level;
  EXPECT_FALSE(UIPopupRateUsController::CanShowUI());
  ++Home().level;
  EXPECT_TRUE(UIPopupRateUsController::CanShowUI());
  Restart();
  EXPECT_FALSE(UIPopupRateUsController::CanShowUI());
  Skip(kDay);
  EXPECT_TRUE(UIPopupRateUsController::CanShowUI());
  Pass(0.6);
  Tap("Root/LaterButton");
  Tap("Root/Title/ButtonClose");
  EXPECT_FALSE(Shows(UINameConst::UIContactUs) || Shows(UINameConst::UIPopupSet));
  Skip(kDay);
  EXPECT_FALSE(UIPopupRateUsController::CanShowUI());
}

TEST_F(QuestionTest, ATipTellsOfItsClosingOnceAndAHintGoesByItself) {
  int closings = 0;
  UICommonTpsController::OpenCommonTips("UI_mail_empty", [&] { ++closings; });
  // A tap on a bare position hits the mask beside the tip. The callback is taken out of its field
  // on closing, so it can't run a second time.
  Tap("40,40");
  EXPECT_EQ(closings, 1);
  EXPECT_FALSE(Shows(UINameConst::UICommonTps));
  Open(UINameConst::CommonHint, {"Hello"});
  EXPECT_TRUE(PassUntil([&] { return !Shows(UINameConst::CommonHint); }));
}

}  // namespace
