#include "activity/Register.h"

#include "activity/ActivityManager.h"
#include "activity/coincollect/Register.h"
#include "activity/coincompetition/Register.h"
#include "app/SceneHooks.h"
#include "framework/DebugRows.h"

void RegisterActivities() {
  const Callback<void()> ask{&ActivityManager::Instance(), &ActivityManager::RequestActivityInfosFromServer};
  auto& scenes = SceneHooks::Instance();
  scenes.loading.onServices += ask;
  scenes.onReady += [ask](bool isLogin) {  // the server tells nothing to a player whom it doesn't know yet
    if (isLogin) ask();
  };
  scenes.onArriveHome += ask;
  DebugRows::Instance().Add("Live events", "Ask the server", [ask] {
    ActivityManager::Instance().ForgetFetchTime();
    ask();
  });

  // In the order in which they hear the game.
  RegisterCoinCollect();
  RegisterCoinCompetition();
}
