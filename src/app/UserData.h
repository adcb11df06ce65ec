#pragma once
// UserData is the player's wallet: whoever pays, earns or asks for an amount does it here.
//   auto& wallet = UserData::Instance();
//   if (wallet.CanAfford(ResourceId::Diamond, 5)) wallet.ConsumeRes(ResourceId::Diamond, 5, ItemChangeReason::BuyBag);
//   wallet.AddRes(rewards, ItemChangeReason::LevelUp);
// An id that is no resource is a merge item: it goes to the main board's reward box.

#include "engine/io/Assets.h"
#include "framework/Hook.h"
#include "framework/ResData.h"
#include "framework/SubSystem.h"
#include "framework/events/EventDispatcher.h"
#include "net/GameBIManager.h"

struct StorageHome;

namespace ResourceId {
NAMED_ENUM(enum, Id, None = -1, Diamond = 101, Coin = 102, RareDecoCoin = 103, Exp = 104, BagToken = 105, Energy = 201,
           Infinity_Energy = 202, NoAds = 301, Fishpond_token = 501, Hammer = 601,
           ExtraOrderRewardCouponCoin1_5Free_30 = 851, ExtraOrderRewardCouponCoin1_5Free_60,
           ExtraOrderRewardCouponCoin1_5Pay_30, ExtraOrderRewardCouponCoin1_5Pay_60, ExtraOrderRewardCouponCoin2Free_30,
           ExtraOrderRewardCouponCoin2Free_60, ExtraOrderRewardCouponCoin2Pay_30, ExtraOrderRewardCouponCoin2Pay_60,
           CardPackageFreeLevel1 = 911, CardPackageFreeLevel2, CardPackageFreeLevel3, CardPackageFreeLevel4,
           CardPackageFreeLevel5, CardPackagePayLevel1, CardPackagePayLevel2, CardPackagePayLevel3,
           CardPackagePayLevel4, CardPackagePayLevel5, WildCard3 = 923, WildCard4, WildCard5)
}

enum class TaskType { Serve = 1, MergerItem, Consume, MergerNum, GetRes };  // what a battle pass counts

struct EventUserDataAddRes : BaseEvent {
  explicit EventUserDataAddRes(int id = 0, int count = 0)
      : BaseEvent(EventEnum::UserDataAddRes), ResId(id), Count(count) {}
  int ResId, Count;
};
struct EventUserDataConsumeRes : BaseEvent {
  explicit EventUserDataConsumeRes(int id = 0, int count = 0)
      : BaseEvent(EventEnum::UserDataConsumeRes), ResId(id), Count(count) {}
  int ResId, Count;
};

class UserData : public GlobalSystem<UserData> {
 public:
  using Reason = ItemChangeReasonArgs;

  int GetRes(int id) const;  // Infinity_Energy in milliseconds
  bool CanAfford(int id, int count) const { return GetRes(id) >= count; }
  bool CanAfford(int id, int count, int& needCount) const {  // and how much is missing
    needCount = std::max(0, count - GetRes(id));
    return needCount == 0;
  }
  bool CanAfford(const ResData& cost) const { return CanAfford(cost.id, cost.count); }
  bool CanAfford(const std::vector<ResData>& costs) const;

  // Takes what is there, at most `count`: ask CanAfford first.
  void ConsumeRes(int id, int count, const Reason& reason);
  void ConsumeRes(const ResData& cost, const Reason& reason) { ConsumeRes(cost.id, cost.count, reason); }
  void ConsumeRes(const std::vector<ResData>& costs, const Reason& reason);

  // Infinity_Energy in seconds. Without `isEvent` the reward box isn't told of new items; `isIgnore` keeps a grant from
  // counting as earned.
  void AddRes(int id, int count, const Reason& reason, bool isEvent = true, bool isIgnore = false);
  void AddRes(const ResData& reward, const Reason& reason, bool isEvent = true) {
    AddRes(reward.id, reward.count, reason, isEvent);
  }
  void AddRes(const std::vector<ResData>& rewards, const Reason& reason);
  // What the player would get of these rewards now: their owners exchange some for others.
  std::vector<ResData> AfterExchange(const std::vector<ResData>& rewards) const;
  // The same for a place that has room for one thing: the first that would come.
  ResData InPlaceOf(const ResData& reward) const;
  // That reward, or as much of it as is paid at once. Whoever pays or reports it piece by piece asks first.
  static ResData Payable(ResData reward);
  int Grants() const { return grants_; }  // counts each AddRes, so that a caller can tell whether anything was paid

  // Below 0 is 0. Energy is added to what is there.
  void SetRes(int id, int count, const Reason& reason);

  static bool IsResource(int id) { return EnumHas<ResourceId::Id>(id); }
  static std::string GetCurrencyKey(int id) { return "currency_" + std::to_string(id); }
  int GetTotalDecoCoin() const;  // all that finished orders have ever paid

  static std::string GetResourceName(int id);
  static std::string GetResourceDesc(int id);
  enum ResourceSubType { Normal, Small, Big, Reward };
  static std::string GetResourceIconName(int id, ResourceSubType size = Small);
  // Of a resource or a merge item; none, after a log line, when there is no such picture.
  static std::shared_ptr<Sprite> GetResourceIcon(int id, ResourceSubType size = Small);

  // Some amounts are kept by the feature that they belong to. What an owner leaves out is kept in the save's bag.
  struct Owner {
    Callback<int(int id)> get;
    Callback<void(int id, int count, const Reason& reason, bool isEvent)> add;
    Callback<void(int id, int count, const Reason& reason)> consume;  // tells the battle passes and analytics itself
    Callback<std::optional<std::vector<ResData>>(const ResData& reward)> exchange = {};  // what `add` gives instead
  };
  void RegisterOwner(int firstId, int lastId, Owner owner);
  // The board that takes merge items.
  Hook<void(int id, int count)> addRewardItem;

 private:
  StorageHome& Home() const;
  const Owner* OwnerOf(int id) const;

  struct Owned {
    int firstId, lastId;
    Owner owner;
  };
  std::vector<Owned> owners_;
  int grants_ = 0;
};

// Tells all battle passes that something was gained or spent.
void RefreshBattlePassTasks(TaskType type, int id, int count);
