/*
 * Describes the editions of the season pass as data, so that the same code can serve each of them.
 * Two functions derive the paths of windows from a folder and the names of events from a mark, and
 * a table lists what can't be derived: where the records are kept, which tables, products and
 * unlocks belong to an edition, and which reasons and sources are reported. What the table names
 * must exist under exactly that name.
 */
#include "activity/battlepass/BattlePassEdition.h"

#include "framework/pool/GamePool.h"

// Every edition's folder has to hold windows with the same names, as only the folder differs.
// "Activity/BattlePassII" gives "Activity/BattlePassII/UIBattlePassMain" for the main window and
// "Activity/BattlePassII/UIPopupBattlePassStart" for the start.
auto BattlePassEdition::WindowsIn(const std::string& folder) -> Windows {
  const auto window = folder + "/UIBattlePass", popup = folder + "/UIPopupBattlePass";
  return {.start = popup + "Start",
          .main = window + "Main",
          .taskList = popup + "Refresh",
          .score = window + "Reward",
          .tiers = popup + "BuyNew1",
          .upgrade = popup + "BuyNew2",
          .addDay = popup + "AddDay",
          .end = popup + "End",
          .endBuy = popup + "EndBuy"};
}

// The mark keeps the editions apart, so that a deed told to one isn't heard by another.
auto BattlePassEdition::EventsOf(const std::string& mark) -> Events {
  // Without a mark the second pattern would leave two underscores in a row. An empty mark gives
  // "BATTLE_PASS_TASK_REFRESH" for a deed, and "II" gives "BATTLE_PASS_II_TASK_REFRESH".
  const auto pass = mark.empty() ? std::string("BATTLE_PASS_") : Format("BATTLE_PASS_{0}_", {mark});
  // Two names are easily mixed up: "TASK_REFRESH" reports a deed, while plain "REFRESH" tells of
  // new tasks.
  return {.deed = pass + "TASK_REFRESH",
          .progress = pass + "TASK_COMPLETE",
          .newTasks = pass + "REFRESH",
          .score = pass + "STORE_REFRESH",
          .purchase = pass + "PURCHASE",
          .box = pass + "COLLECT_LOOP"};
}

// Built at the first call and kept until the program ends, so references to an edition and views
// of its texts stay valid. The first edition has no mark and its names follow a pattern of their
// own, so names are written out and not put together from the mark. Each edition points to records
// of its own in the save; two that shared them would share their progress.
const std::array<BattlePassEdition, 3>& BattlePassEditions() {
  static const std::array<BattlePassEdition, 3> editions{{
      {.name = "BattlePass_1",
       .mark = "",
       .folder = "Activity/BattlePassOne",
       .guid = "OPS_EVENT_TYPE_BATTLE_PASS",
       .unlock = FuncUnlockType::BattlePass,
       .product = ShopProductType::BattlePass,
       .records = &StorageHome::battlePass,
       .document = "Configs/Activity/BattlePass_1/battlePass",
       .endBuyKey = "battlepassend_buy",
       .upgradeCooling = "battlepassbuypurchase",
       .shopCell = ObjectPoolName::ShopItemBattlePass,
       .debugPage = "战令一期",  // season pass 1
       .reasons = {.wallet = ItemChangeReason::Bp1, .items = MergeEventType::MergeChangeReasonBp1},
       .sources = {.tier = "battlePass", .upgrade = "ultimatebattlePass", .endBuy = "battlePass"}},
      {.name = "BattlePassII",
       .mark = "II",
       .folder = "Activity/BattlePassII",
       .guid = "OPS_EVENT_TYPE_BATTLE_PASS_II",
       .unlock = FuncUnlockType::BattlePassII,
       .product = ShopProductType::BattlePassII,
       .records = &StorageHome::battlePassII,
       .document = "Configs/Activity/BattlePassII/battlepassii",
       .endBuyKey = "battlepassiiend_buy",
       .upgradeCooling = "battlepassiibuypurchase",
       .shopCell = ObjectPoolName::ShopItemBattlePassII,
       .debugPage = "战令二期",  // season pass 2
       .reasons = {.wallet = ItemChangeReason::Bp2, .items = MergeEventType::MergeChangeReasonBp2},
       .sources = {.tier = "battlePassii", .upgrade = "ultimatebattlePassii", .endBuy = "battlePassII"}},
      {.name = "BattlePassIII",
       .mark = "III",
       .folder = "Activity/BattlePassIII",
       .guid = "OPS_EVENT_TYPE_BATTLE_PASS_III",
       .unlock = FuncUnlockType::BattlePassIII,
       .product = ShopProductType::BattlePassIII,
       .records = &StorageHome::battlePassIII,
       .document = "Configs/Activity/BattlePassIII/battlepassiii",
       .endBuyKey = "battlepassiiiend_buy",
       .upgradeCooling = "battlepassiiibuypurchase",
       .shopCell = ObjectPoolName::ShopItemBattlePassIII,
       .debugPage = "战令III期",  // season pass 3
       .reasons = {.wallet = ItemChangeReason::Bp2, .items = MergeEventType::MergeChangeReasonBp2},
       .sources = {.tier = "battlePassiii", .upgrade = "ultimatebattlePassiii", .endBuy = "battlePassIII"}},
  }};
  return editions;
}
