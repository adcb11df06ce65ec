#include "activity/Register.h"

#include "activity/ActivityManager.h"
#include "activity/battlepass/Register.h"
#include "activity/cards/Register.h"
#include "activity/catswimming/Register.h"
#include "activity/cityracing/Register.h"
#include "activity/coincollect/Register.h"
#include "activity/coincompetition/Register.h"
#include "activity/conchmusic/Register.h"
#include "activity/fishpond/Register.h"
#include "activity/gifts/Register.h"
#include "activity/kit/Register.h"
#include "activity/orderevents/Register.h"
#include "activity/piggybank/Register.h"
#include "activity/shootmouse/Register.h"
#include "activity/treasurehunt/Register.h"
#include "activity/watermelon/Register.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "framework/DebugRows.h"
#include "framework/events/EventBus.h"
#include "sdk/SDKEvents.h"

namespace {

struct Folder {
  void (*registerIt)();
  void (*listTables)(TableFamilies&);
};

// In the order in which the events hear the game. It matters in three places: the shop shows the cells of piggy bank,
// fish pond and passes in this order; the piggy bank hears of an order before conch music does; and cat swimming, which
// may take the tapped cell, hears of a paid tap last.
constexpr Folder kFolders[] = {
    {&RegisterPiggyBank, &ListPiggyBankTables},     {&RegisterFishPond, &ListFishPondTables},
    {&RegisterBattlePass, &ListBattlePassTables},   {&RegisterCardCollection, &ListCardCollectionTables},
    {&RegisterWatermelon, &ListWatermelonTables},   {&RegisterCityRacing, &ListCityRacingTables},
    {&RegisterCoinCollect, &ListCoinCollectTables}, {&RegisterCoinCompetition, &ListCoinCompetitionTables},
    {&RegisterShootMouse, &ListShootMouseTables},   {&RegisterTreasureHunt, &ListTreasureHuntTables},
    {&RegisterCatSwimming, &ListCatSwimmingTables}, {&RegisterConchMusic, &ListConchMusicTables},
    {&RegisterOrderEvents, &ListOrderEventsTables}, {&RegisterGifts, &ListGiftsTables},
};

}  // namespace

void RegisterActivities() {
  const Callback<void()> ask{&ActivityManager::Instance(), &ActivityManager::RequestActivityInfosFromServer};
  auto& scenes = SceneHooks::Instance();
  scenes.loading.onServices += ask;
  scenes.onReady += [ask](bool isLogin) {  // the server tells nothing to a player whom it doesn't know yet
    if (isLogin) ask();
  };
  EventBus::Register<LoginEvent>([ask](const LoginEvent&) {  // a login that comes by itself, once the network is back
    if (SceneFsm::Instance().ClientLogin) ask();
  });
  scenes.onArriveHome += ask;
  DebugRows::Category{"1_界面"}.Command("UpdateActivity", "拉取活动", [ask] {  // asks the server, whatever it said last
    ActivityManager::Instance().ForgetFetchTime();
    ask();
  });

  RegisterActivityKit();
  for (auto& folder : kFolders) folder.registerIt();
}

void ListActivityTables(TableFamilies& families) {
  for (auto& folder : kFolders) folder.listTables(families);
}
