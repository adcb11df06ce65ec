#pragma once
// GameBIManager takes what features report to the game's analytics.
//   GameBIManager::Instance().SendGameEvent(GameEventType::GameEventShopOpen, "home");

#include "framework/Singleton.h"
#include "protocol/AnalyticsEnums.h"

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
  void SendGameEvent(GameEventType type, const std::string& data1 = {}, const std::string& data2 = {},
                     const std::string& data3 = {}) {
    onGameEvent(type, data1, data2, data3);
  }
  void SendMergeEvent(const MergeEventArgs& event) { onMergeEvent(event); }
  void SendItemChangeEvent(int resourceId, std::int64_t amount, std::uint64_t current,
                           const ItemChangeReasonArgs& reason) {
    onItemChange(resourceId, amount, current, reason);
  }

  Event<GameEventType, const std::string&, const std::string&, const std::string&> onGameEvent;
  Event<const MergeEventArgs&> onMergeEvent;
  Event<int, std::int64_t, std::uint64_t, const ItemChangeReasonArgs&> onItemChange;
};
