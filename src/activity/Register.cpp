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
#include "activity/orderevents/Register.h"
#include "activity/piggybank/Register.h"
#include "activity/shootmouse/Register.h"
#include "activity/treasurehunt/Register.h"
#include "activity/watermelon/Register.h"
#include "app/SceneHooks.h"
#include "framework/DebugRows.h"

namespace {

struct Folder {
  void (*registerIt)();
  void (*listTables)(TableFamilies&);
};

// In the order in which the events hear the game.
constexpr Folder kFolders[] = {
    {&RegisterCardCollection, &ListCardCollectionTables},
    {&RegisterBattlePass, &ListBattlePassTables},
    {&RegisterWatermelon, &ListWatermelonTables},
    {&RegisterCityRacing, &ListCityRacingTables},
    {&RegisterCoinCollect, &ListCoinCollectTables},
    {&RegisterCoinCompetition, &ListCoinCompetitionTables},
    {&RegisterCatSwimming, &ListCatSwimmingTables},
    {&RegisterConchMusic, &ListConchMusicTables},
    {&RegisterShootMouse, &ListShootMouseTables},
    {&RegisterTreasureHunt, &ListTreasureHuntTables},
    {&RegisterFishPond, &ListFishPondTables},
    {&RegisterPiggyBank, &ListPiggyBankTables},
    {&RegisterOrderEvents, &ListOrderEventsTables},
    {&RegisterGifts, &ListGiftsTables},
};

}  // namespace

void RegisterActivities() {
  const Callback<void()> ask{&ActivityManager::Instance(), &ActivityManager::RequestActivityInfosFromServer};
  auto& scenes = SceneHooks::Instance();
  scenes.loading.onServices += ask;
  scenes.onReady += [ask](bool isLogin) {  // the server tells nothing to a player whom it doesn't know yet
    if (isLogin) ask();
  };
  scenes.onArriveHome += ask;
  DebugRows::Category{"Live events"}.Command("Ask", "Ask the server", [ask] {
    ActivityManager::Instance().ForgetFetchTime();
    ask();
  });

  for (auto& folder : kFolders) folder.registerIt();
}

void ListActivityTables(TableFamilies& families) {
  for (auto& folder : kFolders) folder.listTables(families);
}
