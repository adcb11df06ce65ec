/*
 * Runs the socket channel against the fixture's server and counts connects, drops and failures
 * from the event bus. Pass moves the game's time, while Soon waits in real time with the game's
 * time standing still. That is how the tests tell a connection made again at once from one that
 * waits for the timer.
 */
#include <unistd.h>

#include "engine/testing/LogRecorder.h"
#include "net/NetFixture.h"
#include "protocol/others.pb.h"
#include "sdk/ConfigurationController.h"
#include "sdk/SDKEvents.h"

namespace {

class SocketTest : public NetTest {
 protected:
  SocketTest() {
    Restart([] { ConfigurationController::Instance().Server_Notification_Enabled = true; });
    EventBus::Register<SocketIOConnected>([this] { ++connected_; });
    EventBus::Register<SocketIODisconnected>([this] { ++dropped_; });
    EventBus::Register<SocketIOError>([this] { ++failed_; });
    Login();
    Pass(7.1);
  }

  // The game's time stands still while the socket's thread does its work.
  static bool Soon(const std::function<bool()>& done, int milliseconds = 20'000) {
    // Sleeps a millisecond per round, so the default gives up after 20 seconds or somewhat more.
    for (int i = 0; i < milliseconds && !done(); ++i) {
      Engine::Step(0);
      usleep(1000);
    }
    return done();
  }

  LogRecorder log_;
  int connected_ = 0, dropped_ = 0, failed_ = 0;
};

TEST_F(SocketTest, WhatTheServerPushesReachesItsReceiverAlsoAfterANewLogin) {
  // The first message has no receiver and must only be logged. The second must reach the receiver
  // registered last.
  server_.Enter("channels/news.json", R"({"SGetConfig": {}, "SHeartBeat": {"Timestamp": 5}})");
  std::vector<std::uint64_t> pushed;
  API().RegisterNotification<Protocol::SHeartBeat>([] { ADD_FAILURE() << "replaced"; });
  API().RegisterNotification<Protocol::SHeartBeat>([&](auto& beat) { pushed.push_back(beat.timestamp()); });
  ASSERT_TRUE(Soon([&] { return connected_ == 1; }));

  Account().OnTokenExpire();  // the old token would be refused from here on
  ASSERT_TRUE(Soon([&] { return connected_ == 2; }));
  API().JoinNotificationChannel("news");
  ASSERT_TRUE(Soon([&] { return !pushed.empty(); }));
  EXPECT_EQ(pushed, std::vector<std::uint64_t>{5});
  EXPECT_NE(log_.lines.find("joined channel news"), std::string::npos);
  EXPECT_NE(log_.lines.find("notification callback for SGetConfig not found"), std::string::npos);

  Pass(16);  // its time-out comes to nothing
  EXPECT_EQ(log_.errors, 0) << log_.lines;
  // The token is part of the socket's address and must not show up in the log.
  EXPECT_EQ(log_.lines.find(Account().Token()), std::string::npos);
}

TEST_F(SocketTest, AServerThatHangsUpAgainAndAgainIsNotCalledWithoutAPause) {
  ASSERT_TRUE(Soon([&] { return connected_ == 1; }));
  // 2 << 20 is 2,097,152 characters.
  const std::string tooLong(2 << 20, 'x');  // the server hangs up on it
  API().JoinNotificationChannel(tooLong);
  ASSERT_TRUE(Soon([&] { return connected_ == 2; }));
  API().JoinNotificationChannel(tooLong);
  // No game time has passed between the two drops, so the second falls within the 8 seconds in
  // which OnEnd leaves the retry to the timer.
  ASSERT_TRUE(Soon([&] { return dropped_ == 2; }));
  EXPECT_FALSE(Soon([&] { return connected_ == 3; }, 300));
  Pass(8.1);
  EXPECT_TRUE(Soon([&] { return connected_ == 3; }));
}

TEST_F(SocketTest, AServerThatIsGoneIsTriedEverMoreRarely) {
  ASSERT_TRUE(Soon([&] { return connected_ == 1; }));
  server_.Restart();  // elsewhere
  API().JoinNotificationChannel("news");
  // The drop is followed by an attempt at once, and that one fails as well.
  ASSERT_TRUE(Soon([&] { return dropped_ == 1 && failed_ == 1; }));
  // Counting starts at 1 for that failed attempt. Each wait is probed from both sides: for 8,
  // nothing may happen by 7.7 seconds, and the next failure must follow once 8.1 have passed.
  for (int attempts = 1; int delay : {8, 16, 32}) {
    Pass(delay - 0.3);
    EXPECT_EQ(failed_, attempts);
    Pass(0.4);
    ++attempts;
    ASSERT_TRUE(Soon([&] { return failed_ == attempts; })) << delay;
  }
  EXPECT_NE(log_.lines.find("failed to join channel news"), std::string::npos);
}

}  // namespace
