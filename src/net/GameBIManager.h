#pragma once
// GameBIManager takes what features report to the game's analytics, and adds the player's amounts at that moment.
//   GameBIManager::Instance().SendGameEvent(GameEventType::GameEventShopOpen, "home");

#include "framework/Singleton.h"
#include "protocol/AnalyticsEnums.h"

struct ResData;

// Why an amount changed, as it is handed through the wallet.
struct ItemChangeReasonArgs {
  ItemChangeReasonArgs(ItemChangeReason reason = ItemChangeReason::Debug) : reason(reason) {}
  ItemChangeReason reason;
  std::string data1, data2, data3;
  std::uint32_t boostId = 0;
  std::uint64_t cardId = 0;
};

struct MergeEventArgs {
  MergeEventType type = MergeEventType::MergeEventMerge;
  int itemAId = 0, itemALevel = 0, itemBId = 0, itemBLevel = 0, itemCId = 0, itemCLevel = 0;
  bool isLock = false, isChange = false;
  std::string data1, data2, data3;
  std::map<std::string, std::string> extras;
};

class GameBIManager : public Manager<GameBIManager> {
 public:
  using Text = const std::string&;
  using Extras = std::map<std::string, std::string>;

  // An event with "Ftue" in its name is sent once per save.
  void SendGameEvent(GameEventType type, Text data1 = {}, Text data2 = {}, Text data3 = {}, const Extras& extras = {},
                     Text status = {}, bool isAuto = false);
  // Past the queue, and lost without a network.
  void SendGameEventImmediately(GameEventType type, Text data1 = {}, Text data2 = {}, Text data3 = {},
                                const Extras& extras = {}, Text status = {});

  void SendMergeEvent(const MergeEventArgs& event);
  void SendMergeEvent(const std::vector<ResData>& rewards, MergeEventType type);  // one for each merge item among them
  void SendItemChangeEvent(int resourceId, std::int64_t amount, std::uint64_t current,
                           const ItemChangeReasonArgs& reason);

  void SendDecoEvent_enter_room(int roomId);
  void SendDecoEvent_purchase_style(int roomId, int nodeId, int keyCost);
  void SendDecoEvent_ChangeItem(int roomId, int nodeId, Text itemId);
  void SendDecoEvent_complete_room(int roomId);

  // Between a type and its name in tables: "GAME_EVENT_FTUE_LOBBY". What is none of them is logged.
  static std::optional<GameEventType> TryParseGameEventType(std::string_view name);
  static std::optional<std::string> TryParseGameEventType(GameEventType type);

  // For outside trackers. Numbers that are no milestones send nothing.
  void SendThirdPartyEvent(Text name);
  void SendReachLevelThirdBI(int level);
  void SendAreaCompleteThirdBI(int areaId);
  void SendRvThirdBI(int videosWatched);
  void SendPurchaseCompleteThirdBI(float dollars);
  void SendIapDayBi();  // every amount that the purchases of the first week have reached

  // What has been sent.
  Event<GameEventType, Text, Text, Text> onGameEvent;
  Event<const MergeEventArgs&> onMergeEvent;
  Event<int, std::int64_t, std::uint64_t, const ItemChangeReasonArgs&> onItemChange;
};
extern template class Manager<GameBIManager>;
