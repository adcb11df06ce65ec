#pragma once
// NewDailyPackModel offers a few parcels a day, each once. Which ones is a matter of the pay level. A day is the
// device's, in UTC; its list is built by whoever calls RefreshPack first.

#include "economy/StoreHooks.h"
#include "framework/ResData.h"
#include "sdk/storage/StorageDailyPack.h"

class NewDailyPackModel : public Singleton<NewDailyPackModel> {
 public:
  static StorageDailyPack& packData();
  static std::vector<ResData> GoodsOf(const StorageDailyPackItem& package);

  // --- The day's list ---
  bool IsHaveConifg() const;
  bool IsOpen() const;  // something of it can still be bought
  bool IsCanBuyItem(int shopId) const { return !packData().gotShopItem.Contains(shopId); }
  int GetPackCoolTime() const { return IsOpen() ? GetShowPackCoolTime() : 0; }
  static int GetShowPackCoolTime();  // seconds until the next list
  void RefreshPack();                // when that is due
  void DebugRefresh(int levelId);    // at once, from that row
  void ClearPack();

  // --- Buying ---
  void Buy(const StorageDailyPackItem& package, const std::string& source) const;
  static std::vector<ResData> GoodsOf(int shopId);
  Delivery PurchaseSuccess(const Purchase& paid);

  // --- Its window ---
  bool CanShowUI();  // a few times a day, with a pause between
  bool CanShowUIWithOutOpenWindow();
  static bool ContinuePopupUI();

  // --- Nothing asks for these ---
  bool CanShowUIWithOpenWindow();
  bool CanShowUILevelUp();         // only builds the list at the level at which it opens
  int GetCurPackageLevel() const;  // of the player's price group; 0 without one

 private:
  bool IsCanRefreshPack() const;
  void Rebuild(int levelId);
  void RecordBuyItem(int shopId);
  static int GetPopTimes();
};
