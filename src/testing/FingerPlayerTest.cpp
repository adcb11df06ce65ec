/*
 * Lets a FingerPlayer act N times in a newcomer's game whose clock has skipped D days, and prints
 * which windows stood in his way, with his level and energy as he goes.
 */
#include <filesystem>

#include "economy/energy/EnergyModel.h"
#include "economy/level/ExperenceModel.h"
#include "engine/io/Files.h"
#include "testing/FingerPlayer.h"
#include "testing/GameTest.h"
#include "testing/OnlineTest.h"
#include "ui/UIWindow.h"
struct Probe : OnlineTest {
  Probe() : OnlineTest(Newcomer) {}
};
TEST_F(Probe, Plays) {
  std::filesystem::copy("server/staff", server.Folder(), std::filesystem::copy_options::recursive);
  Trial::Skip(atoi(getenv("D")) * 86400);
  UseStandIns();
  Start();
  FingerPlayer player;
  std::string last;
  int n = 0;
  for (int i = 0; i < atoi(getenv("N")); ++i) {
    auto o = player.Act();
    auto* w = FingerPlayer::WindowInTheWay();
    std::string now = w ? w->WindowName().substr(w->WindowName().rfind('/') + 1) : "-";
    ++n;
    if (now != last) {
      printf("%s*%d ", last.c_str(), n);
      n = 0;
      last = now;
    }
    if (i % 500 == 0 || o == FingerPlayer::Idle)
      printf("\n[%d o%d L%d E%d]", i, o, ExperenceModel::Instance().GetLevel(), EnergyModel::Instance().EnergyNumber());
    // An idle player has found nothing to do, so six hours go by at once instead of in steps of
    // 0.3 seconds.
    if (o == FingerPlayer::Idle) Skip(6 * 3600);
    Pass(0.3);
  }
  Screenshot("/tmp/ledger/end.png");
}
