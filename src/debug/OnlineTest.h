#pragma once
// OnlineTest plays the game against the real server. The test enters what the server should know, then starts.
//   TEST_F(OnlineTest, ARunningEventShowsItsEntry) {
//     server.Enter("activities/cards.json", ...);
//     Start();
//   }

#include "debug/GameTest.h"
#include "debug/TestServer.h"

class OnlineTest : public NotStartedTest {
 protected:
  explicit OnlineTest(Player player = Settled) : NotStartedTest(player) {
    Device::Get().reachability = Reachability::Local;
  }

  TestServer server;
};
