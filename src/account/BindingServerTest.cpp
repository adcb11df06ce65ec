// Binding against the local server, without a game around it.
#include "engine/io/Files.h"
#include "engine/testing/LogRecorder.h"
#include "net/NetFixture.h"
#include "net/NetHooks.h"
#include "protocol/TestToken.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"

namespace {

// The sign-in of both providers is replaced by a hook that hands out the member token, so a test
// decides what the server is shown. The player changes phone by a new install that logs in under
// another device id.
class BindingServer : public NetTest {
 protected:
  BindingServer() { UsePhone("first"); }

  // A fresh install that has logged in.
  void UsePhone(const std::string& id) {
    // The restart has to come first: the device id belongs to the new save, and Login needs it and
    // the hooks in place.
    Restart([] { Preferences::Open(""); });
    Common().deviceId = id;
    // Reads the member when a sign-in is asked for, not when the phone is set up, so a test can
    // change the token between two calls.
    auto answer = [this](auto done) { done({.token = token, .authorizationCode = "code"}); };
    NetHooks::Instance().signIn.Facebook = answer;
    NetHooks::Instance().signIn.Apple = answer;
    Login();
  }
  // A negative duration makes a token that has already expired, with a signature that is still
  // right.
  std::string Token(std::string_view provider, std::string_view name, std::int64_t lastsMs = 60'000) const {
    return TestToken::Make(provider, name, Clock::UtcMs() + lastsMs, server_.Secret());
  }
  // How it has ended a second later, if it has.
  static std::optional<bool> Outcome(const std::function<void(AccountManager::Done)>& operation) {
    // Shared with the callback, which may still be called after this function has returned. No
    // value means no answer within the second, which is not the same as false.
    const auto result = std::make_shared<std::optional<bool>>();
    operation([result](bool success) { *result = success; });
    Pass(1);
    return *result;
  }
  std::optional<bool> BindFacebook(std::string given) {
    token = std::move(given);
    return Outcome([](auto done) { Account().BindFacebook(done); });
  }
  static void UploadAsVersion(std::uint64_t version) {
    // Forces the version number, so that two phones can hold different saves under the same one.
    // The acknowledgement proves that the server took it.
    storageChanges.localVersion = version;
    storageChanges.uploadNow = true;
    Pass(0.5);
    ASSERT_EQ(Save().RemoteVersionACK(), version);
  }
  static std::uint64_t Player() { return Common().playerId; }

  std::string token;
  LogRecorder log;
};

TEST_F(BindingServer, ASwitchAsksBeforeItReplacesASaveOfTheSameVersion) {
  const auto first = Player();
  Home().level = 50;
  EXPECT_EQ(BindFacebook(Token("facebook", "wren")), true);
  UploadAsVersion(1000);

  UsePhone("second");
  Common().extensions.Set("mail:1", "paid");
  UploadAsVersion(1000);
  // No outcome yet: the person already has the first phone's player, so the operation stays open
  // until a save is chosen.
  EXPECT_EQ(BindFacebook(Token("facebook", "wren")), std::nullopt);
  EXPECT_EQ(Player(), first);
  // The second phone's note of a paid mail must not pass to the first player, who was not paid.
  EXPECT_TRUE(Common().extensions.empty());
  // A minute does not settle the question by itself. Only the explicit choice below brings level
  // 50 back.
  Pass(60);
  ASSERT_TRUE(Save().InConflict());
  Save().ResolveProfileConfictWithServer();
  EXPECT_EQ(Home().level, 50);
}

TEST_F(BindingServer, AForgedExpiredOrForeignTokenGainsNothing) {
  const auto first = Player();
  BindFacebook(Token("facebook", "wren"));
  UsePhone("second");
  const auto second = Player();
  auto renamed = Token("facebook", "otto");
  // The name is changed after signing and keeps its length, so only the signature can give it
  // away.
  renamed.replace(renamed.find("otto"), 4, "wren");
  const std::string tokens[] = {renamed,
                                Token("facebook", "wren", -1),
                                Token("apple", "wren"),
                                TestToken::Make("facebook", "wren", Clock::UtcMs() + 60'000, "another secret"),
                                "test.facebook.wren.99999999999999.",
                                "wren"};
  for (auto& bad : tokens) {
    EXPECT_EQ(BindFacebook(bad), false) << bad;
    EXPECT_EQ(Outcome([&](auto done) { Account().LoginWithFacebook(bad, 0, done); }), false) << bad;
    // A fresh login shows that the refused token has not moved this device to another player.
    Login();
    EXPECT_EQ(Player(), second) << bad;
    EXPECT_FALSE(Account().HasBindFacebook());
  }
  // A good token works on the same phone, so the refusals above were due to the tokens.
  BindFacebook(Token("facebook", "wren"));
  EXPECT_EQ(Player(), first);
}

TEST_F(BindingServer, AnUnknownPersonGetsTheDevicesPlayerUnlessThatIsBound) {
  const auto first = Player();
  // wren is new and gets the device's player. otto is new too, but that player is now bound, so he
  // gets another. wren then comes back to the first.
  for (const auto* name : {"wren", "otto", "wren"}) {
    Outcome([&](auto done) { Account().LoginWithFacebook(Token("facebook", name), 0, done); });
    EXPECT_EQ(Common().facebookId, name);
    EXPECT_EQ(Player() == first, Common().facebookId == "wren");
  }
}

TEST_F(BindingServer, UnbindingLeavesTheAccountWithTheDeviceThatAsks) {
  const auto first = Player();
  token = Token("apple", "wren");
  EXPECT_EQ(Outcome([](auto done) { Account().BindApple(done); }), true);
  UsePhone("second");
  // The outcome is not looked at, as the choice of saves is still open here. The next line settles
  // it in favour of the server.
  Outcome([](auto done) { Account().BindApple(done); });
  Save().ResolveProfileConfictWithServer();
  EXPECT_EQ(Common().appleAccountId, "wren");
  // The server's save brought the first phone's device id along. It is set back, so that the
  // unbinding comes from the second phone.
  Common().deviceId = "second";
  EXPECT_EQ(Outcome([](auto done) { Account().LogoutWithApple(done); }), true);
  Account().Clear();
  // After Clear only the device is left to go by, and it must lead to the first player, now
  // without a binding.
  Login();
  EXPECT_FALSE(server_.Heard("CLogin").back().As<Protocol::CLogin>().checksum().empty());
  EXPECT_EQ(Player(), first);
  EXPECT_FALSE(Account().HasBindApple());
}

TEST_F(BindingServer, AnAddressIsBoundByTheCodeThatWasSentToIt) {
  // Starts at a value that is not 0, so a first request without an answer cannot pass for a
  // success.
  int error = -1;
  const AccountManager::EmailDone keep = [&](bool, int code) { error = code; };
  auto send = [&](const std::string& address) {
    Account().EmailAccountC2SSendAddress(address, keep);
    Pass(0.5);
    return error;
  };
  auto bind = [&](const std::string& code) {
    Account().EmailAccountBindEmailVerify("wren@dene.example", code, keep);
    Pass(0.5);
    return error;
  };
  // Read from the server's outbox at each call, so it gives the code that was sent last.
  auto mailed = [this] { return Files::Read(server_.Folder() + "/outbox/wren@dene.example.txt").value(); };
  const auto first = Player();
  for (auto* wrong : {"wren", "../wren@dene.example", "@dene.example", "wren@dene."})
    EXPECT_EQ(send(wrong), Protocol::EMAIL_FORMAT_ERROR) << wrong;
  // A capital letter makes no other address: the code is then found, and the binding stored, under
  // the small one.
  EXPECT_EQ(send("Wren@dene.example"), 0);
  EXPECT_EQ(bind("123456"), Protocol::EMAIL_VERIFY_ERROR);
  EXPECT_EQ(bind(mailed()), 0);
  EXPECT_EQ(Common().email, "wren@dene.example");

  UsePhone("second");
  EXPECT_EQ(bind(mailed()), Protocol::EMAIL_VERIFY_ERROR) << "a code counts once";
  // The sixth request from this phone, just below, is the one that must be refused for their
  // number.
  for (int code = 0; code < 5; ++code) send("wren@dene.example");
  EXPECT_EQ(send("wren@dene.example"), Protocol::EMAIL_COUNT_ERROR);
  EXPECT_EQ(bind(mailed()), Protocol::EMAIL_ALREADY_BINDED_ERROR);
  // The refused binding has not used the code up, so the same one still logs in and leads to the
  // first player.
  Outcome([&](auto done) { Account().LoginWithEmailAndVerifyCode("wren@dene.example", mailed(), done); });
  EXPECT_EQ(Player(), first);
  EXPECT_EQ(Outcome([](auto done) { Account().LogoutWithEmailAccount(done); }), true);
  EXPECT_FALSE(Account().HasBindEmail());
}

}  // namespace
