#pragma once
// AdConfigHandle picks the rows of ads and offers that are meant for this player.
//   if (auto* common = AdConfigHandle::Instance().GetCommon()) limit = common->LuckyBalloonLimit;
//   auto rewards = AdConfigHandle::Instance().GetBonus(ADConstDefine::RV_GET_ENERGY, true);
// A player whom no Common row fits gets no offers: what hangs on that row is then none or empty.

#include "config/ad/ADConstDefine.h"
#include "config/ad/AdConfigTables.h"
#include "config/tables/AdTables.h"
#include "framework/ResData.h"

class AdConfigHandle : public Singleton<AdConfigHandle> {
 public:
  template <class Row> using Rows = std::vector<const Row*>;

  // --- The player's settings ---
  const Ad::Common* GetCommon();
  const Ad::Common* GetCommon(int subUserGroup);
  int GetCommonID() { return CommonValue(&Ad::Common::Id, 0); }
  int GetRvSpeedUpFactor() { return CommonValue(&Ad::Common::RvSpeedUpFactor, 1); }
  int GetDailyRewardType() { return CommonValue(&Ad::Common::DailyRewardType, 0); }
  int GetLuckBalloonData() { return CommonValue(&Ad::Common::LuckyBalloon, -1); }
  std::vector<int> GetLuckBalloonResIds();
  bool CanCloseFunction(std::string_view funcType);
  static int GetPlatformGroup();

  // --- Placements ---
  const Ad::RVAd* GetRvAd(int subUserGroup, std::string_view placeId);
  const Ad::InterstitialAd* GetInterstitialAd(int subUserGroup, std::string_view placeId);
  // What a video pays. Of rewards that come in turn, `isUpdateIndex` takes the next one.
  std::vector<ResData> GetBonus(std::string_view placeId, bool isUpdateIndex);
  static std::vector<ResData> GetBonus(int id, bool isUpdateIndex);

  // --- Offers ---
  const AdConfigExtend::ConsumeExtend* GetConsumeExtendID(int id);
  Rows<AdConfigExtend::BalloonPack> GetBallPack();
  static const AdConfigExtend::BalloonPack* GetBallPack(int id);
  Rows<AdConfigExtend::EnergyShop> GetEnergyShops();
  Rows<AdConfigExtend::FlashSale> GetFlashSales(int flashSaleGroup);  // the player's own for a group without rows
  const AdConfigExtend::PigSale* GetPigSale();
  Rows<AdConfigExtend::IceBreakPack> GetIceBreakPacks();  // a player keeps the first group while it has rows
  const AdConfigExtend::IceBreakPack* GetIceBreakPackByShopID(int shopId);
  const AdConfigExtend::RvShopPrice* GetRvShopPrice();
  Rows<AdConfigExtend::RVshopList> GetRvShopListByGroup(int group);
  const AdConfigExtend::RVshopList* GetRvShopListByID(int shopId);
  static const AdConfigExtend::RVshopResource* GetRVshopResource(int id);
  static const Table<AdConfigExtend::RvShopPriceRules>& GetRvShopPriceRules();
  static const AdConfigExtend::BuyResource* GetBuyResource(int id);
  static const AdConfigExtend::PigBank* GetPigBank(int id);
  static const Table<AdConfigExtend::DailyBonusChest>& GetDailyBonusChest();
  static const AdConfigExtend::DailyBonus* GetDailyBonus(int day);  // after the first week, that of the second

 private:
  int CommonValue(int Ad::Common::*column, int fallback);
  template <class Row> Rows<Row> GroupOf(const Table<Row>& table, int Row::*column, int Ad::Common::*group);

  // The shipped rows of the player's group, once there are some.
  Rows<Ad::Common> commons_;
  Rows<Ad::RVAd> rvAds_;
  Rows<Ad::InterstitialAd> interstitialAds_;
};
