/*
 * Runs the login, the save, the server's clock and each kind of failure through the real managers
 * against a test server, and compares what the server heard with what callers were told. Outcome
 * gives the answer to one request as text, Spoil functions change replies on their way back, and
 * Phone switches between two devices. Sent() also forgets what the server has heard, so
 * Heard(...).at(0) counts from the last Sent() or Forget(), and lookups have to come before it.
 * Restart() runs its argument while the managers are down, so stored preferences are changed there
 * and not during play.
 */
#include <filesystem>

#include "engine/core/ServerClock.h"
#include "engine/testing/LogRecorder.h"
#include "framework/text/Sha1.h"
#include "net/NetFixture.h"
#include "net/NetHooks.h"
#include "protocol/Body.h"
#include "protocol/account.pb.h"
#include "protocol/activity.pb.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/mail.pb.h"
#include "protocol/others.pb.h"
#include "protocol/profile.pb.h"
#include "sdk/ConfigServer.h"
#include "sdk/ConfigurationController.h"
#include "sdk/SDKEvents.h"

namespace {

using namespace Protocol;
constexpr std::int64_t kHour = 3'600'000;

// Everything that the caller of a request hears within some seconds: "ok;" or "5 no network;".
template <class Request, class Reply = ReplyOf<Request>> std::string Outcome(const Request& request, int frames = 10) {
  // The callbacks share the text, because an answer may come after this function has returned, as
  // with a heartbeat that waits for a login while no frame is stepped. Two answers would read
  // "ok;ok;", so comparing the whole text also proves that there was just one.
  const auto heard = std::make_shared<std::string>();
  APIManager::Instance().Send<Request, Reply>(
      request, [heard] { *heard += "ok;"; },
      [heard](const APIError& error) {
        *heard += Format("{0} {1}{2};", {error.code, error.message, error.reply ? " +reply" : ""});
      });
  while (frames-- > 0) Engine::Step(0.1);
  return *heard;
}

using Spoil = std::function<void(HttpRequest&)>;

// Replaces a header of the reply, or takes it away. The error's text goes too.
Spoil Header(std::string name, std::string value) {
  // Both texts are captured by value, since the function runs only when a reply arrives. With
  // x-errmsg gone, ReadReply falls back to "Unknow", which is the text that the tests expect.
  return [=](HttpRequest& request) {
    std::erase_if(request.replyHeaders, [&](auto& known) { return known.first == name || known.first == "x-errmsg"; });
    if (!value.empty()) request.replyHeaders.emplace_back(name, value);
  };
}

// Opens the sealed reply, changes the message and seals it again with the same secret, so that the
// client meets a valid body with odd contents.
template <class Reply> Spoil Edit(void (*change)(Reply&)) {
  return [=](HttpRequest& request) {
    const auto secret = ConfigurationController::Instance().APIServerSecret();
    Reply reply;
    reply.ParseFromString(Body{request.reply, !request.Header("x-gzip").empty()}.Open(secret));
    change(reply);
    // The new body is sealed uncompressed, so x-gzip has to go as well, or the client would try to
    // unpack it.
    request.reply = Body::Seal(secret, Encode(reply), false).bytes;
    Header("x-gzip", "")(request);
  };
}

// All that one device keeps, to play on with another.
struct Phone {
  // Empty at first, so the first Swap leaves a device without these keys, and the second brings
  // the first device back.
  std::map<std::string, std::string> kept;
  void Swap() {
    for (std::string key : {"token", "refreshToken", "tokenExpire", "StorageData", "StorageVersion",
                            "RemoteStorageVersion", "RemoteVersionLocal", "SentSaves"}) {
      // The device's text goes into the map and the one kept before comes out. An empty text
      // stands for a missing key, which is deleted rather than stored empty.
      const auto other = std::exchange(kept[key], Preferences::GetText(key));
      other.empty() ? Preferences::Delete(key) : Preferences::SetText(key, other);
    }
  }
};

TEST_F(NetTest, AFreshDeviceLogsInOnceAndStaysSoAfterARestart) {
  LogRecorder log;
  Pass(1);
  EXPECT_EQ(Sent(), "");
  Home().level = 3;
  int refused = 0;
  Account().Login([&](bool success) { EXPECT_TRUE(success); });
  // The second call comes while the first login is still under way. It is refused within the call
  // itself, which is why the count is checked before any frame passes.
  Account().Login([&](bool success) { refused += !success; });
  EXPECT_EQ(refused, 1);
  Pass(1);

  const auto login = server_.Heard("CLogin").at(0);
  EXPECT_EQ(login.url, server_.Url() + "/api/account/login");
  // Joined together, the three headers also prove that x-token is missing: "POST" + "Google" + "".
  EXPECT_EQ(login.Header("x-method") + login.Header("x-platform") + login.Header("x-token"), "POSTGoogle");
  EXPECT_EQ(login.As<CLogin>().checksum(), Sha1::HashEx(Common().deviceId() + server_.Secret()));
  EXPECT_EQ(server_.Heard("CHeartBeat").at(0).Header("x-token"), Account().Token());
  EXPECT_EQ(server_.Heard("CCreateProfile").at(0).Header("x-gzip"), "1");
  EXPECT_EQ(Sent(), "CLogin CHeartBeat CGetProfile CCreateProfile");
  EXPECT_NE(Common().playerId, 0u);
  EXPECT_NE(Common().installedAt, 0u);
  for (auto& secret : {Account().Token(), Account().RefreshToken(), server_.Secret()})
    EXPECT_EQ(log.lines.find(secret), std::string::npos);

  // Both sides start again, and still the login succeeds without a request: the stored token is
  // enough.
  server_.Restart();
  Restart();
  EXPECT_EQ(Login(), true);
  EXPECT_EQ(Sent(), "");
  Home().level = 4;
  Pass(60);
  EXPECT_EQ(Sent(), "CUpdateProfile CHeartBeat");
  EXPECT_EQ(Save().RemoteVersionACK(), Save().LocalVersion());
  EXPECT_EQ(Common().activeData.totalActiveDays, 1u);
}

// The server's clock moves past the token's end. The request that finds this out is told of error
// 16 and isn't repeated, while the next one waits in Exchange and leaves with the new token.
TEST_F(NetTest, AnExpiredTokenIsRenewedWhileRequestsWait) {
  Login();
  const auto first = Account().Token();
  server_.aheadMs = 2 * kHour;
  Sent();
  EXPECT_EQ(Outcome(CHeartBeat(), 2), "16 the token has expired +reply;");
  EXPECT_EQ(Outcome(CGetResActivities()), "ok;");
  EXPECT_EQ(server_.Heard("CLogin").at(0).As<CLogin>().refresh_token(), Account().RefreshToken());
  EXPECT_EQ(server_.Heard("CGetResActivities").at(0).Header("x-token"), Account().Token());
  EXPECT_NE(Account().Token(), first);

  // At a start it is the device that knows. A renewal whose reply is lost is made again.
  Restart([] { Preferences::SetText("tokenExpire", "soon"); });
  server_.LoseReplies("CLogin");
  EXPECT_EQ(Account().Status(), LoginStatus::TOKEN_EXPIRED);
  // 160 frames are 16 seconds, enough for the heartbeat to give up waiting for a login whose reply
  // was lost.
  EXPECT_EQ(Outcome(CHeartBeat(), 160), "7 timeout wating for login lock;");
  EXPECT_EQ(Login(), true);
}

// Each heartbeat is answered with error 16, which asks for a renewal. In the 12 seconds that Login
// and Pass take, the server may hear the first login and three more, not one for each refusal.
TEST_F(NetTest, AServerThatRefusesEveryTokenIsNotFlooded) {
  LogRecorder log;
  server_.SpoilReplies("CHeartBeat", 1000, Header("x-errno", "16"));
  Login();
  Pass(11);
  EXPECT_EQ(server_.Heard("CLogin").size(), 4u);
}

TEST_F(NetTest, ASecondDeviceTakesTheAccountAndItsSaveOver) {
  Home().level = 9;
  Login();
  Phone other;
  // The other phone is still blank, so its login meets a save on the server that it doesn't know.
  Restart([&] { other.Swap(); });
  std::optional<bool> agreed;
  Account().Login([&](bool success) { agreed = success; });
  Pass(1);
  // The login's callback is held back while the choice between the saves is open. Resolving it
  // calls the callback at once, without another frame.
  EXPECT_TRUE(Save().InConflict() && !agreed);
  Save().ResolveProfileConfictWithServer();
  EXPECT_EQ(agreed, true);
  EXPECT_EQ(Home().level, 9);
  Home().level = 10;
  Pass(31);

  Restart([&] { other.Swap(); });
  int told = 0;
  EventBus::Register<AccountLoginOtherDeviceEvent>([&] { ++told; });
  Outcome(CHeartBeat());
  EXPECT_EQ(told, 1);
  // There is no "+reply" here: after the logout, Exchange answers by itself and sends nothing.
  EXPECT_EQ(Outcome(CHeartBeat()), "16 not login;");

  // Started again, it still has a token but nothing to renew it with: the device logs in anew, and finds the newer
  // save.
  Restart([] {
    Preferences::SetText("token", "old");
    Preferences::SetText("tokenExpire", "9000000000000");
  });
  EXPECT_EQ(Login(), true);
  Outcome(CHeartBeat(), 320);
  ASSERT_TRUE(Save().InConflict());
  Save().ResolveProfileConfictWithServer();
  EXPECT_EQ(Home().level, 10);
}

// Replies and requests are lost at the login, at the first upload and again at level 6. The
// handler fails the test as soon as the player would be asked to choose.
TEST_F(NetTest, WhateverIsLostOnTheWayTheSaveArrivesAndNobodyIsAsked) {
  EventBus::Register<ProfileConflictEvent>([] { ADD_FAILURE() << "a choice between two saves of one device"; });
  server_.LoseReplies("CLogin");
  server_.LoseReplies("CCreateProfile");
  server_.LoseRequests("CGetProfile");
  EXPECT_EQ(Login(), false);
  for (int level = 1; level < 12; ++level) {
    if (level == 6) server_.LoseReplies("CUpdateProfile", 2);
    Home().level = level;
    Pass(31);
  }
  EXPECT_EQ(Save().RemoteVersionACK(), Save().LocalVersion());
  // With everything on the device deleted, level 11, the last of the loop, can only come from the
  // server.
  Restart([] { Preferences::DeleteAll(); });
  Login();
  Save().ResolveProfileConfictWithServer();
  EXPECT_EQ(Home().level, 11);
}

TEST_F(NetTest, AfterWrongRepliesTheDeviceStillKnowsItsOwnSave) {
  LogRecorder log;
  // The server has already handled the request when this runs, so it may hold the new save while
  // the device sees nothing but a timeout.
  const Spoil lost = [](auto& request) { request.state = HttpRequest::TimedOut; };
  const struct {
    const char* what;
    // The first spoils the reply to CUpdateProfile, the second the reply to CGetProfile, once
    // each.
    Spoil upload, fetch;
  } cases[] = {
      {"a version that was never sent",
       Edit<SUpdateProfile>([](auto& reply) { reply.mutable_profile()->set_version(9000); }), [](auto&) {}},
      {"no save, though there is one", lost, Header("x-errno", "49")},
      {"the old save, as when the upload is still on its way", lost, Header("x-errno", "0")},
      {"our save under another version", lost,
       Edit<SGetProfile>([](auto& reply) { reply.mutable_profile()->set_version(9000); })},
      {"a version that can't be counted on", lost,
       Edit<SGetProfile>([](auto& reply) { reply.mutable_profile()->set_version(INT64_MAX); })},
      {"half a save", lost, Edit<SGetProfile>([](auto& reply) {
         reply.mutable_profile()->set_version(1);
         reply.mutable_profile()->mutable_json()->resize(100);
       })},
  };
  Login();
  for (auto& [what, upload, fetch] : cases) {
    server_.SpoilReplies("CUpdateProfile", 1, upload);
    server_.SpoilReplies("CGetProfile", 1, fetch);
    // Each round changes the save, gives it 35 seconds and restarts, so a wrong version that was
    // taken over and stored would show as a conflict in a later round.
    for (int round = 0; round < 4; ++round) {
      ++Home().level;
      for (int second = 0; second < 35; ++second) Engine::Step(1);
      ASSERT_FALSE(Save().InConflict()) << what;
      Restart();
    }
    Pass(31);
    EXPECT_EQ(Save().RemoteVersionACK(), Save().LocalVersion()) << what;
  }
}

// The proxy's port is meant to have no listener, so a client that heeded http_proxy would reach
// nothing. BuildRequest strips the line break from the token, the server then refuses "twolines",
// and a renewal brings a good one. The largest 64-bit time must leave the clock where it was.
TEST_F(NetTest, NeitherABrokenTokenNorAProxyNorAnImpossibleTimeKeepsThePlayerOut) {
  setenv("http_proxy", "http://127.0.0.1:1", 1);
  server_.SpoilReplies("CLogin", 1, Edit<SLogin>([](auto& reply) { reply.set_token("two\r\nlines"); }));
  server_.SpoilReplies("CHeartBeat", 9, Header("x-server-time", "9223372036854775807"));
  Login();
  EXPECT_EQ(Outcome(CHeartBeat()), "ok;");
  EXPECT_NEAR(Clock::ServerMs(), Clock::UtcMs(), 1000);
  // The environment belongs to the whole process, so the proxy would otherwise stay set for the
  // tests that follow.
  unsetenv("http_proxy");
}

TEST_F(NetTest, AfterAnHourWithoutNetworkTheGameCatchesUp) {
  SetNetwork(false);
  EXPECT_EQ(Outcome(CGetConfig()), "5 no network;");
  EXPECT_EQ(Login(), false);
  Home().level = 5;
  // 720 steps of 5 seconds make the hour.
  for (int second = 0; second < 3600; second += 5) Engine::Step(5);
  EXPECT_EQ(Sent(), "");
  SetNetwork(true);
  // Nobody calls Login again: the login follows by itself once the network is back.
  Pass(1);
  EXPECT_EQ(Sent(), "CLogin CHeartBeat CGetProfile CCreateProfile");
}

TEST_F(NetTest, TheServersTimeCountsAndStandsStillWhenTheDevicesClockJumps) {
  server_.aheadMs = 10'000;
  EXPECT_EQ(Clock::ServerMs(), Clock::UtcMs());
  Outcome(CGetConfig(), 1);
  const auto synchronised = Clock::UtcMs(), told = Clock::ServerMs();
  EXPECT_NEAR(told - synchronised, 10'000, 100);
  // Each move counts from the moment of the reply, not from the move before. The server's time
  // follows the device by 5 ms and by exactly two hours, but a step back of a minute or one
  // millisecond beyond two hours leaves it at what the reply told.
  for (auto [moved, passed] :
       {std::pair<std::int64_t, std::int64_t>(5, 5), {-60'000, 0}, {2 * kHour, 2 * kHour}, {2 * kHour + 1, 0}}) {
    Clock::SetUtcMs(synchronised + moved);
    EXPECT_EQ(Clock::ServerMs() - told, passed) << moved;
  }
}

TEST_F(NetTest, ALeapOfTheServersTimeCountsAtItsSecondReplyAndThePlayersOwnClockMakesNone) {
  // Makes one request and returns how far the server's time is then ahead of the device's, rounded
  // to hours.
  const auto ask = [this](std::int64_t serverAhead) {
    server_.aheadMs = serverAhead;
    Outcome(CGetConfig(), 1);
    return std::llround(static_cast<double>(Clock::ServerMs() - Clock::UtcMs()) / kHour);
  };
  // Nothing is known before the first reply, so even 5 hours count at once. Later a leap has to be
  // told twice in a row, unless it leads back to the device's own clock.
  EXPECT_EQ(ask(5 * kHour), 5);
  EXPECT_EQ(ask(0), 0) << "the first reply was wrong, and the device's clock tells which";
  EXPECT_EQ(ask(5 * kHour), 0);
  EXPECT_EQ(ask(0), 0);
  EXPECT_EQ(ask(5 * kHour), 0) << "not twice in a row";
  EXPECT_EQ(ask(5 * kHour), 5);
  // The server was 5 hours ahead. With the device moved on by 9, the same server time is 4 behind,
  // so for the server nothing has leapt and one reply is enough.
  Clock::SetUtcMs(Clock::UtcMs() + 9 * kHour);
  EXPECT_EQ(ask(-4 * kHour), -4);
}

TEST_F(NetTest, AfterALongSleepTheServersTimeIsBackWithinSeconds) {
  Login();
  Pass(31);
  Clock::SetUtcMs(Clock::UtcMs() + 10 * kHour);
  // Ten hours are more than the two that the server's time follows the device, so it waits for a
  // reply, which has to come within the next 11 seconds.
  EXPECT_TRUE(ServerClock::StandsStill());
  Pass(11);
  EXPECT_NEAR(Clock::ServerMs(), Clock::UtcMs(), 1000);
}

TEST_F(NetTest, AServerWithADamagedDatabaseBeginsAnewAndGetsTheSaveBack) {
  Login();
  Home().level = 9;
  Pass(31);
  // The file is overwritten with text that is no database, and the restart makes the server meet
  // it. The device still has level 9 and uploads it again.
  server_.Enter("server.db", "no database");
  server_.Restart();
  Restart();
  EXPECT_EQ(Login(), true);
  Pass(31);
  EXPECT_EQ(Home().level, 9);
  EXPECT_EQ(Save().RemoteVersionACK(), Save().LocalVersion());
}

TEST_F(NetTest, ANewDatabaseGivesNobodyTheNumberOfAPlayerWhoHasLettersOrTalksWithSupport) {
  // No number comes after the largest 64-bit one, so this letter must not count when the next
  // player's number is chosen.
  server_.Enter("mails/slip.json", R"({"PlayerId": 9223372036854775807})");
  const std::tuple<const char*, const char*, std::uint64_t> left[] = {{"mails/theirs.json", R"({"PlayerId": 7})", 7},
                                                                      {"support/9/1.json", "{}", 9}};
  // The highest number left in the folder decides: 7 from inside a letter gives 8, then 9 from the
  // name of a support folder gives 10, though the letter is still there.
  for (auto& [file, content, player] : left) {
    server_.Enter(file, content);
    server_.Enter("server.db", "no database");
    server_.Restart();
    Restart([] { Preferences::DeleteAll(); });
    Login();
    EXPECT_EQ(Common().playerId, player + 1) << file;
  }
}

TEST_F(NetTest, EveryWayToFailIsToldOnce) {
  LogRecorder log;
  // "+reply" shows only where the body could be decoded. A negative x-errno counts as success, a
  // missing or unreadable one as 1, and an unknown number such as 1000 is passed on as it is.
  const std::pair<Spoil, const char*> cases[] = {
      {[](auto& request) { request.status = 304; }, "ok;"},
      {Header("x-errno", "-3"), "ok;"},
      {Header("x-gzip", "1"), "ok;"},  // of an empty body
      {Header("x-errno", ""), "1 Unknow +reply;"},
      {Header("x-errno", "abc"), "1 Unknow +reply;"},
      {Header("x-errno", "1000"), "1000 Unknow +reply;"},
      {[](auto& request) { request.status = 500; }, "6 500;"},
      {[](auto& request) { request.reply = "nonsense"; }, "1 the bytes are no SGetConfig;"},
      {[](auto& request) { request.state = HttpRequest::Aborted; }, "6 http request aborted;"},
      {[](auto& request) { request.state = HttpRequest::ConnectionTimedOut; }, "7 http request timeout;"},
      {[](auto& request) { request.state = HttpRequest::Error; }, "1 http request error withou exception;"},
  };
  for (auto& [spoil, heard] : cases) {
    server_.SpoilReplies("CGetConfig", 1, spoil);
    EXPECT_EQ(Outcome(CGetConfig()), heard);
  }
  // Send itself answers these two, so they are heard without a single frame.
  EXPECT_EQ((Outcome<CGetConfig, SHeartBeat>({}, 0)), "2 request and response type not match;");
  EXPECT_EQ((Outcome<CListProfiles, SListProfiles>({}, 0)), "4 api mapping dosen't contain the CListProfiles;");
  // There is no login yet, so the heartbeat waits and its caller hears nothing so far.
  EXPECT_EQ(Outcome(CHeartBeat(), 0), "");
  Login();
  EXPECT_EQ(Outcome(CCheckClaimMails()), "4 this server doesn't answer that +reply;");
}

TEST_F(NetTest, OneReplyIsHandedOutEachFrameAndOneThatThrowsStopsNothing) {
  LogRecorder log;
  std::vector<std::int64_t> frames;
  for (int i = 0; i < 3; ++i)
    API().Send(CGetConfig(), [&] {
      // The frame is noted before the throw. Three answers in consecutive frames give a difference
      // of 2, even though each callback throws.
      frames.push_back(Clock::Frame());
      throw std::logic_error("a feature's fault");
    });
  Pass(1);
  ASSERT_EQ(frames.size(), 3u);
  EXPECT_EQ(frames[2] - frames[0], 2);
}

TEST_F(NetTest, APlayerWithAnAccountNeverFallsBackToTheDevice) {
  LogRecorder log;
  Common().facebookId = "77";
  EXPECT_EQ(Login(), false);  // nobody to sign in with
  SignInResult dialog{.cancelled = true};
  // The hook refers to the dialog itself, so each later assignment changes what the next sign-in
  // brings.
  NetHooks::Instance().signIn.Facebook = [&](auto done) { done(dialog); };
  int cancelled = 0;
  Account().Login([] { ADD_FAILURE(); }, [&] { ++cancelled; });
  EXPECT_EQ(cancelled, 1);
  EXPECT_EQ(Sent(), "");

  dialog = {.token = "signed", .facebookMode = 1};
  EXPECT_EQ(Login(), false);  // this server can't check it
  const auto login = server_.Heard("CLogin").at(0);
  // The sum is the token alone, so the checksum is empty: a login with an account doesn't also
  // vouch for the device.
  EXPECT_EQ(login.As<CLogin>().facebook_token() + login.As<CLogin>().checksum(), "signed");
  EXPECT_TRUE(login.As<CLogin>().is_facebook_limited_mode());

  Common().facebookId = "";
  Common().appleAccountId = "78";
  NetHooks::Instance().signIn.Apple = [&](auto done) { done(dialog); };
  EXPECT_EQ(Login(), false);  // Apple's token counts only with its code
  dialog.authorizationCode = " code";
  EXPECT_EQ(Login(), false);
  // Index 0 is Facebook's login. That Apple's is at 1 proves that the attempt without a code sent
  // nothing.
  const auto apple = server_.Heard("CLogin").at(1).As<CLogin>();
  EXPECT_EQ(apple.apple_identity_token() + apple.apple_authorization_code() + apple.checksum(), "signed code");
}

TEST_F(NetTest, FacebookIsAskedAgainUntilItHasRenewedItsToken) {
  LogRecorder log;
  Login();
  server_.Forget();
  Preferences::SetInt("FBAccessTokenReauth", 1);
  SignInResult dialog{.error = "declined"};
  NetHooks::Instance().signIn.ReauthFacebook = [&](auto done) { done(dialog); };
  EXPECT_EQ(Login(), false);
  // The failed renewal leaves the earlier login standing.
  EXPECT_TRUE(Account().HasLogin());
  EXPECT_EQ(Account().LastErrorMessage(), "declined");

  // The error still says "declined", but it counts only when there is no token.
  dialog.token = "renewed";
  Login();
  EXPECT_EQ(server_.Heard("CLogin").at(0).As<CLogin>().facebook_token(), "renewed");
  EXPECT_EQ(Preferences::GetInt("FBAccessTokenReauth"), 0);
}

TEST_F(NetTest, DaysOfPlayAreCountedWithTheirRun) {
  auto& days = Common().activeData;
  // Days since the step before, then the expected total and run. The same day changes nothing, the
  // next one gives 2 and 2, a skipped day gives 3 and a new run of 1, and a clock set back by 5
  // days counts nothing.
  for (auto [later, total, run] : {std::tuple(0, 1u, 1u), {0, 1, 1}, {1, 2, 2}, {2, 3, 1}, {-5, 3, 1}}) {
    Clock::SetUtcMs(Clock::UtcMs() + later * 24 * kHour);
    Account().RefreshActiveDays();
    EXPECT_EQ(std::pair(days.totalActiveDays(), days.continuousActiveDays()), std::pair(total, run)) << later;
  }
}

TEST_F(NetTest, TheServerTrustsNeitherAChecksumNorATokenNorAPath) {
  CLogin forged;
  forged.set_device_id("somebody");
  // A valid checksum hashes the device id together with the secret, and this one lacks the secret.
  forged.set_checksum(Sha1::HashEx("somebody"));
  EXPECT_EQ(Outcome(forged), "3 the checksum is wrong +reply;");

  Login();
  Restart([] {
    // Pasted into a query, this text would match each row. As a plain value it is merely a token
    // that the server doesn't know.
    Preferences::SetText("token", "' OR 1 = 1 --");
    Preferences::Delete("refreshToken");
  });
  EXPECT_EQ(Outcome(CGetProfile()), "16 the token has expired +reply;");

  server_.Enter("config/config_faq.json", R"({"a": 1})");
  server_.Enter("private.json", "{}");
  for (auto [route, json] : {std::pair("config_faq", R"({"a":1})"), {"../private", ""}, {"none", ""}}) {
    // The error set here stays if no answer comes, so the empty text expected for "../private" and
    // "none" means an answer with neither error nor contents.
    ConfigReply answer{.error = "no answer"};
    ConfigServer::Ask(route, [&](auto& reply) { answer = reply; });
    Pass(1);
    EXPECT_EQ(answer.error + answer.json, json);
  }
}

TEST_F(NetTest, TheServerKeepsNeitherFloodsNorWhatIsNoSave) {
  Login();
  auto upload = [](std::string json) {
    CUpdateProfile request;
    // The version is the one the server last confirmed, so only the contents can be the reason for
    // a refusal.
    request.set_old_version(Save().RemoteVersionACK());
    request.mutable_profile()->set_json(std::move(json));
    return Outcome(request);
  };
  EXPECT_EQ(upload("[]"), "2 that is no save +reply;");
  // Five megabytes of spaces shrink to very little, so the limit has to hold for the unpacked
  // size.
  EXPECT_EQ(upload("{" + std::string(5 << 20, ' ') + "}"), "2 the compressed body is damaged or too large +reply;");

  CSendEvents flood;
  while (flood.bi_events_size() < 129) flood.add_bi_events();
  EXPECT_EQ(Outcome(flood), "2 the batch has too many events +reply;");
  CGetConfig endless;
  endless.set_route(std::string(2 << 20, 'a'));
  EXPECT_TRUE(Outcome(endless).starts_with("1 "));  // hung up on
  EXPECT_EQ(Outcome(CGetProfile()), "50 the save here is another one +reply;");
}

TEST_F(NetTest, ADeletedAccountLeavesNoSaveBehind) {
  Home().level = 9;
  Login();
  // Noted before the deletion: the same device then logs in as a player with another number.
  const std::uint64_t player = Common().playerId;
  CDeleteAccount deletion;
  deletion.set_confirm(true);
  EXPECT_EQ(Outcome(deletion), "ok;");
  Restart([] { Preferences::DeleteAll(); });
  EXPECT_EQ(Login(), true);
  EXPECT_NE(Common().playerId, player);
}

TEST_F(NetTest, TheServerListsTheRunsOfItsFolderWhileTheyLast) {
  // Both times are hours from now. EndTime equals StartTime, so "running" has already ended and is
  // listed only because its rewards can still be collected.
  auto enter = [&](std::string id, int start, int rewardEnd) {
    server_.Enter("activities/" + id + ".json",
                  Format(R"({{"StartTime": {0}, "EndTime": {0}, "RewardEndTime": {1}, "Config": {{"n": 1}}}})",
                         {Clock::UtcMs() + start * kHour, Clock::UtcMs() + rewardEnd * kHour}));
  };
  enter("past", -2, -1);
  enter("running", -1, 1);
  enter("coming", 1, 2);
  Login();
  std::string listed;
  API().Send(CGetResActivities(), [&](const SGetResActivities& reply) {
    for (auto& run : reply.activities()) listed += run.activity_id() + run.config();
  });
  Pass(1);
  EXPECT_EQ(listed, R"(running{"n":1})");
}

}  // namespace
