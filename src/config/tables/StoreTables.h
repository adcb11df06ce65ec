#pragma once
// What the store sells, the packs that it offers, and how much a player tends to pay.

#include "config/tables/Table.h"

enum class ShopProductType {
  Diamond = 0,
  IceBreakPack = 2,
  Bundle = 3,
  PigBank = 4,
  RvShop = 7,
  GiftBagLink = 8,
  FishPondCleanBundle = 12,
  BattlePass = 13,
  EnergyPack = 16,
  BallPack = 17,
  BattlePassII = 19,
  BattlePassIII = 20,
  BuildingBundle = 24,
  BuyResources = 25,
  NewbieGift = 37,
  NewDailyPack = 38,
  MultipleGift = 39,
  GiftBagSendOne = 44,
  TreasureHuntGift = 49,
  ShootMouse = 52,
  SummerWatermelonThree = 58,
};

namespace Global {

struct Shop : TableBase {
  int Id = 0;
  std::string Name;  // text key
  std::string Description;
  float Price = 0;         // US dollars
  std::string Product_id;  // in the phone's store; empty or "none": not sold there
  std::string Product_id_ios;
  std::string Image;  // sprite in CoomonAtlas
  std::string Background;
  int Amount = 0;  // how much it gives, such as diamonds
  int DiamondPrice = 0;
  float Discount = 0;
  int Area = 0;  // of the store
  bool OnSale = false;
  bool OnMainPage = false;
  int Best_deal = 0;  // 2 shows the badge
  ShopProductType ProductType{};
  int LmtNum = 0;
  float ShowDiscount = 0;
  int PurchaseType = 0;  // 0 consumable, 1 not consumable, else a subscription
  std::string Icon;
  FIELDS(Shop, Id, Name, Description, Price, Product_id, Product_id_ios, Image, Background, Amount, DiamondPrice,
         Discount, Area, OnSale, OnMainPage, Best_deal, ProductType, LmtNum, ShowDiscount, PurchaseType, Icon)
};

struct Bundle : TableBase {
  int Id = 0;
  int ShopItemId = 0;  // the product that delivers it
  std::string Name;    // text key
  std::string Description;
  std::string Icon;
  std::string Image;
  ListColumn<int> BundleItemList;       // resource or merge item ids
  ListColumn<int> BundleItemCountList;  // of each
  ListColumn<int> BundleItemType;       // of each: 1 a resource, 2 a merge item
  int LifeNum = 0;
  int ValidTime = 0;
  int NextID = 0;
  int CdTime = 0;
  int UnlockLevel = 0;
  FIELDS(Bundle, Id, ShopItemId, Name, Description, Icon, Image, BundleItemList, BundleItemCountList, BundleItemType,
         LifeNum, ValidTime, NextID, CdTime, UnlockLevel)
};

struct NewbieGift : TableBase {
  int Id = 0;
  std::string Name;
  std::string Description;  // text key
  int ShopItem = 0;         // the product
  int ShopIndex = 0;
  int Duration = 0;         // seconds
  int Discount = 0;         // percent
  ListColumn<int> Content;  // resource or merge item ids
  ListColumn<int> Count;    // of each
  FIELDS(NewbieGift, Id, Name, Description, ShopItem, ShopIndex, Duration, Discount, Content, Count)
};

struct NewDailyPackGroupConfig : TableBase {
  int Id = 0;                 // group id, chosen by the ad configuration's daily-pack price setting
  ListColumn<int> LevelList;  // pack level of each price step
  int StartPrice = 0;
  int EndPrice = 0;
  FIELDS(NewDailyPackGroupConfig, Id, LevelList, StartPrice, EndPrice)
};

struct NewDailyPackLevelConfig : TableBase {
  int Id = 0;                   // set id; the current pay level's NewDailyPackGroupId selects it
  ListColumn<int> PackageList;  // packs that are offered together, in their order
  FIELDS(NewDailyPackLevelConfig, Id, PackageList)
};

struct NewDailyPackPackageConfig : TableBase {
  int Id = 0;                    // pack id, stored with the offered pack
  int ShopId = 0;                // the product
  ListColumn<int> Contain;       // resource or merge item ids
  ListColumn<int> ContainCount;  // of each
  float LabelNum = 0;            // shown on its label
  std::string Name;              // text key
  int Best_deal = 0;             // 2 shows the badge
  FIELDS(NewDailyPackPackageConfig, Id, ShopId, Contain, ContainCount, LabelNum, Name, Best_deal)
};

struct NewDailyPackLevelChangeConfig : TableBase {
  int Id = 0;
  int Last_price_change = 0;
  int Is_pay_last_show = 0;
  int Pay_times = 0;
  int Unpay_show_days = 0;
  int Price_change = 0;
  FIELDS(NewDailyPackLevelChangeConfig, Id, Last_price_change, Is_pay_last_show, Pay_times, Unpay_show_days,
         Price_change)
};

struct PayLevelConfig : TableBase {
  int Id = 0;                          // the pay level
  int UpGradeContinuePayDays = 0;      // paying days in a row that raise the level; 0: none do
  int UpGradeSingleDayPayValue = 0;    // dollars in a day that raise the level; 0: none do
  int DownGradeContinueUnPayDays = 0;  // days in a row without paying that lower the level; 0: none do
  int NewDailyPackGroupId = 0;         // NewDailyPackLevelConfig id of its daily packs
  int DailyPackGroupId = 0;
  int ThreeGiftGroupId = 0;  // groups of the gift events
  ListColumn<int> PigBankIdList;
  int GiftBagSendOneGroupId = 0;
  int GiftBagBuyBetterGroupId = 0;
  int GiftBagLinkGroupId = 0;
  int OptionalGiftGroupId = 0;
  ListColumn<int> EnergyPackageGroupId;
  int GiftBagDoubleGroupId = 0;
  int TotalRechargeGroupId = 0;
  FIELDS(PayLevelConfig, Id, UpGradeContinuePayDays, UpGradeSingleDayPayValue, DownGradeContinueUnPayDays,
         NewDailyPackGroupId, DailyPackGroupId, ThreeGiftGroupId, PigBankIdList, GiftBagSendOneGroupId,
         GiftBagBuyBetterGroupId, GiftBagLinkGroupId, OptionalGiftGroupId, EnergyPackageGroupId, GiftBagDoubleGroupId,
         TotalRechargeGroupId)
};

struct PayLevelGlobalConfig : TableBase {
  int Id = 0;                // the player's pay-level group
  int StartLevel = 0;        // of a new player
  int MinLevelAfterPay = 0;  // a player who has paid never drops below
  ListColumn<int> NewDailyPackGroup;
  ListColumn<int> NewDailyPackPayLevel;
  ListColumn<int> DailyPackGroup;
  ListColumn<int> DailyPackPayLevel;
  FIELDS(PayLevelGlobalConfig, Id, StartLevel, MinLevelAfterPay, NewDailyPackGroup, NewDailyPackPayLevel,
         DailyPackGroup, DailyPackPayLevel)
};

struct EnergyPackage : TableBase {
  int Id = 0;               // the product
  int PackageCD = 0;        // minutes on offer
  int ShortCd = 0;          // minutes between two pop-ups
  int DayPop = 0;           // pop-ups before the long break
  int LongCd = 0;           // minutes of the long break
  int PayCd = 0;            // minutes of the break after a purchase
  ListColumn<int> ItemId;   // resource or merge item ids
  ListColumn<int> ItemNum;  // of each
  std::string Discount;     // label; empty: hidden
  std::string Name;
  std::string Itemname;  // shown with each entry
  FIELDS(EnergyPackage, Id, PackageCD, ShortCd, DayPop, LongCd, PayCd, ItemId, ItemNum, Discount, Name, Itemname)
};

}  // namespace Global
