#pragma once
// AdConfigExtendConfigManager holds the offers, packs and daily rewards. Which rows a player sees depends on the group
// that the ad configuration puts the player in.

#include "config/tables/AdTables.h"

class AdConfigExtendConfigManager : public TableTrimSingleton<AdConfigExtendConfigManager> {
 public:
  AdConfigExtendConfigManager();
  ~AdConfigExtendConfigManager() override;

  Table<ConsumeExtend> ConsumeExtendList{this, "consumeextend"};
  Table<FlashSale> FlashSaleList{this, "flashsale"};
  Table<EnergyShop> EnergyShopList{this, "energyshop"};
  Table<PigSale> PigSaleList{this, "pigsale"};
  Table<IceBreakPack> IceBreakPackList{this, "icebreakpack"};
  Table<DailyBonus> DailyBonusList{this, "dailybonus"};
  Table<DailyBonusChest> DailyBonusChestList{this, "dailybonuschest"};
  Table<BalloonPack> BalloonPackList{this, "balloonpack"};
  Table<PigBank> PigBankList{this, "pigbank"};
  Table<BuyResource> BuyResourceList{this, "buyresource"};
  Table<RvShopPriceRules> RvShopPriceRulesList{this, "rvshoppricerules"};
  Table<RvShopPrice> RvShopPriceList{this, "rvshopprice"};
  Table<RVshopList> RVshopListList{this, "rvshoplist"};
  Table<RVshopResource> RVshopResourceList{this, "rvshopresource"};
};
