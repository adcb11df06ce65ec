#pragma once
// PackOffer is a single parcel that is offered once: it begins when it is first shown, and ends for good when it is
// bought or its time is up. The ice-breaking pack and the newbie gift are its two kinds. Times are the device's.

#include "economy/StoreHooks.h"
#include "framework/ResData.h"
#include "protocol/AnalyticsEnums.h"
#include "sdk/save/Stored.h"

class PackOffer {
 public:
  // What the tables say of it.
  struct Terms {
    int id = 0, shopId = 0;
    int seconds = 0;
    int discount = 0;  // percent
    std::string title;
    std::vector<ResData> goods;
  };
  struct Kind {
    std::string coolTimeKey;
    std::string name;  // for the analytics
    std::string_view window;
    std::size_t slots = 0;  // goods that its window shows
    std::string_view onBegin, onRefresh, onFinish;
    MergeEventType itemsEvent;
    ItemChangeReason reason;
  };

  const Kind kind;
  virtual std::optional<Terms> Current() const = 0;

  // Whoever is about to show or sell the offer calls this first.
  void EndWhenTimeIsUp();
  bool IsOpen() const { return HasBegun() && !HasEnded(); }
  bool HasEnded() const { return record_.isFinish; }
  int GetPackCoolTime() const;  // seconds left
  bool IsCanBuyItem(int shopId) const { return !record_.gotShopItem.Contains(shopId); }
  void Buy() const;
  std::vector<ResData> GoodsOf(int shopId) const;
  Delivery PurchaseSuccess(const Purchase& paid);  // also after its end
  void ClearPack();

 protected:
  // The two kinds have records of their own, with these members in common.
  struct Record {
    template <class Storage> explicit Record(Storage& storage)
        : popTimes(storage.popTimes),
          lastPopUpTime(storage.lastPopUpTime),
          startTime(storage.startTime),
          finishTime(storage.finishTime),
          isFinish(storage.isFinish),
          gotShopItem(storage.gotShopItem),
          clear([&storage] { ClearStorage(storage); }) {}

    Stored<int>& popTimes;
    Stored<std::int64_t>& lastPopUpTime;
    Stored<std::int64_t>& startTime;
    Stored<std::int64_t>& finishTime;
    Stored<bool>& isFinish;
    StorageList<int>& gotShopItem;
    Callback<void()> clear;
  };

  PackOffer(Kind kind, Record record) : kind(std::move(kind)), record_(std::move(record)) {}
  ~PackOffer() = default;
  virtual std::optional<Terms> TermsOf(int shopId) const = 0;  // from the whole table
  virtual void ReportSuccess(const Terms& bought) const = 0;

  bool CanBeSold() const;  // there is a store that takes money, a row, and no end yet
  bool HasBegun() const { return record_.startTime > 0; }
  bool WasShownToday() const;
  void PopUp();  // the first time, its clock starts
  void OpenWindow() const;

 private:
  void RecordOpenState();
  void RecordBuyItem(int shopId);
  void Finish();

  Record record_;
};

// Comes by itself from its level on, once a day.
class IcebreakingPackModel final : public PackOffer, public Singleton<IcebreakingPackModel> {
 public:
  IcebreakingPackModel();
  std::optional<Terms> Current() const override;

  bool CanShowUI();
  bool CanShowUIWithOutOpenWindow() const;
  void ResetPack();  // and every cool-down of the game

  // --- No popup asks for these ---
  bool CanShowUILevelUp();         // only at the very level at which it opens
  bool CanShowUIWithOpenWindow();  // doesn't count as a showing

 private:
  std::optional<Terms> TermsOf(int shopId) const override;
  void ReportSuccess(const Terms& bought) const override;
};

// Begins when a newcomer has run out of energy.
class NewbieGiftkModel final : public PackOffer, public Singleton<NewbieGiftkModel> {
 public:
  NewbieGiftkModel();
  std::optional<Terms> Current() const override;

  bool CanShowUI();
  bool CanShowUIBackHome();  // repeats a gift that has begun, once a day

 private:
  std::optional<Terms> TermsOf(int shopId) const override;
  void ReportSuccess(const Terms& bought) const override;
};
