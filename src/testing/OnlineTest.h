#pragma once
// OnlineTest plays the game against the real server. The test enters what the server should know, then starts.
//   TEST_F(OnlineTest, ARunningEventShowsItsEntry) {
//     server.Enter("activities/cards.json", ...);
//     Start();
//   }

#include "net/APIManager.h"
#include "testing/GameTest.h"
#include "testing/TestServer.h"

class OnlineTest : public NotStartedTest {
 protected:
  explicit OnlineTest(Player player = Settled) : NotStartedTest(player) {
    Device::Get().reachability = Reachability::Local;
  }

  // A game that is online distrusts a calendar that jumps, until the server has said the same.
  void Skip(std::int64_t seconds) {
    Trial::Skip(seconds);
    APIManager::Instance().HeartBeat();
    Pass(0.2);
  }

  TestServer server;
};
