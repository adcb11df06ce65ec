/*
 * Gathers the offer and reward tables in one manager, whose members callers read directly. It has
 * no lookup by group, so a caller filters the rows itself, and the column to filter by differs:
 * GroupId in FlashSale, RvGroup in EnergyShop, Groupid in BalloonPack, while DailyBonus has none.
 */
#pragma once
// AdConfigExtendConfigManager holds the offers, packs and daily rewards. Which rows a player sees depends on the group
// that the ad configuration puts the player in.

#include "config/tables/AdTables.h"

class AdConfigExtendConfigManager : public TableTrimSingleton<AdConfigExtendConfigManager> {
 public:
  AdConfigExtendConfigManager();
  ~AdConfigExtendConfigManager() override;

  // The base class is constructed before these members, which is why they can take this in their
  // initialisers.
  Table<AdConfigExtend::ConsumeExtend> ConsumeExtendList{this, "consumeextend"};
  Table<AdConfigExtend::FlashSale> FlashSaleList{this, "flashsale"};
  Table<AdConfigExtend::EnergyShop> EnergyShopList{this, "energyshop"};
  Table<AdConfigExtend::PigSale> PigSaleList{this, "pigsale"};
  Table<AdConfigExtend::IceBreakPack> IceBreakPackList{this, "icebreakpack"};
  Table<AdConfigExtend::DailyBonus> DailyBonusList{this, "dailybonus"};
  Table<AdConfigExtend::DailyBonusChest> DailyBonusChestList{this, "dailybonuschest"};
  Table<AdConfigExtend::BalloonPack> BalloonPackList{this, "balloonpack"};
  Table<AdConfigExtend::PigBank> PigBankList{this, "pigbank"};
  Table<AdConfigExtend::BuyResource> BuyResourceList{this, "buyresource"};
  Table<AdConfigExtend::RvShopPriceRules> RvShopPriceRulesList{this, "rvshoppricerules"};
  Table<AdConfigExtend::RvShopPrice> RvShopPriceList{this, "rvshopprice"};
  // A row's List is resolved through RVshopResourceList, so the two tables have to change
  // together.
  Table<AdConfigExtend::RVshopList> RVshopListList{this, "rvshoplist"};
  Table<AdConfigExtend::RVshopResource> RVshopResourceList{this, "rvshopresource"};
};
