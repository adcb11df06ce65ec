#pragma once
// Offers, packs and daily rewards, each for a group of players.

#include "config/tables/Table.h"

namespace AdConfigExtend {

struct ConsumeExtend : TableBase {
  int Id = 0;
  int ConsumeType = 0;   // kind of the consumption
  int ConsumeValue = 0;  // amount
  std::string PlaceId;   // the ad placement that it limits
  int ShowInterval = 0;  // seconds between two uses
  int LimitPerDay = 0;   // uses per calendar day
  FIELDS(ConsumeExtend, Id, ConsumeType, ConsumeValue, PlaceId, ShowInterval, LimitPerDay)
};

struct FlashSale : TableBase {
  int Id = 0;
  int GroupId = 0;  // of players
  int Type = 0;
  int StarNum = 0;
  ListColumn<int> GemItem;      // merge items for diamonds
  ListColumn<int> GmeWighht;    // weight of each
  ListColumn<int> GemPrice;     // of each, in diamonds
  ListColumn<int> GemIncrease;  // steps by which every price rises
  int GemTimes = 0;
  ListColumn<int> GemLocality;  // an entry for each diamond slot
  ListColumn<int> BuildingMergeline;
  int MaxLocality = 0;
  int MaxTimes = 0;
  ListColumn<int> HardItem;
  ListColumn<int> HardPrice;  // of each HardItem
  FIELDS(FlashSale, Id, GroupId, Type, StarNum, GemItem, GmeWighht, GemPrice, GemIncrease, GemTimes, GemLocality,
         BuildingMergeline, MaxLocality, MaxTimes, HardItem, HardPrice)
};

struct EnergyShop : TableBase {
  int Id = 0;
  int RvGroup = 0;  // of players
  int Type = 0;
  int ItemId = 0;
  int ItemCount = 0;
  std::string Name;
  int Amount = 0;
  ListColumn<int> Price;
  ListColumn<int> Price_idex;
  int Sold = 0;
  ListColumn<int> Price_original;
  FIELDS(EnergyShop, Id, RvGroup, Type, ItemId, ItemCount, Name, Amount, Price, Price_idex, Sold, Price_original)
};

struct PigSale : TableBase {
  int Id = 0;
  int GroupId = 0;  // of players, as in FlashSale
  int StarNum = 0;
  int Item = 0;
  int CostType = 0;
  int Price = 0;
  ListColumn<int> Increase;
  int Times = 0;
  FIELDS(PigSale, Id, GroupId, StarNum, Item, CostType, Price, Increase, Times)
};

struct IceBreakPack : TableBase {
  int Id = 0;
  int RvGroup = 0;  // of players
  std::string Name;
  std::string Description;
  int OpenLevel = 0;
  int Type = 0;
  int ShopItem = 0;  // the product
  int ShopIndex = 0;
  int Duration = 0;  // seconds on offer
  int Discount = 0;
  ListColumn<int> Content;  // resource or merge item ids
  ListColumn<int> Count;    // of each
  ListColumn<int> Consume;
  std::string Day1;
  std::string Day2;
  std::string Day3;
  std::string Day4;
  std::string Day5;
  std::string Day6;
  std::string Day7;
  FIELDS(IceBreakPack, Id, RvGroup, Name, Description, OpenLevel, Type, ShopItem, ShopIndex, Duration, Discount,
         Content, Count, Consume, Day1, Day2, Day3, Day4, Day5, Day6, Day7)
};

struct DailyBonus : TableBase {
  int Id = 0;  // the day
  ListColumn<int> ItemId;
  ListColumn<int> ItemNum;  // of each
  FIELDS(DailyBonus, Id, ItemId, ItemNum)
};

struct DailyBonusChest : TableBase {
  int Id = 0;
  ListColumn<int> ItemId;
  ListColumn<int> ItemNum;  // of each
  int Day = 0;              // on which it opens
  FIELDS(DailyBonusChest, Id, ItemId, ItemNum, Day)
};

struct BalloonPack : TableBase {
  int Id = 0;
  int Groupid = 0;  // of players
  std::string Name;
  std::string Description;
  int ShopItem = 0;  // the product
  int Interval = 0;
  int Max_times = 0;
  int Pay_times = 0;
  int Discount = 0;
  ListColumn<int> Content;  // resource or merge item ids
  ListColumn<int> Count;    // of each
  int Merge_line = 0;
  FIELDS(BalloonPack, Id, Groupid, Name, Description, ShopItem, Interval, Max_times, Pay_times, Discount, Content,
         Count, Merge_line)
};

struct PigBank : TableBase {
  int Id = 0;
  int Stage_1 = 0;
  int Stage_2 = 0;
  int Value = 0;
  int ShopId = 0;  // the product
  FIELDS(PigBank, Id, Stage_1, Stage_2, Value, ShopId)
};

struct BuyResource : TableBase {
  int Id = 0;
  ListColumn<int> CoinGroup;
  ListColumn<int> CoinReward;
  ListColumn<std::string> CoinIcons;
  ListColumn<int> DiamondGroup;
  ListColumn<int> DiamondRward;
  ListColumn<std::string> DiamondIcons;
  ListColumn<int> EnergyGroup;
  ListColumn<int> EnergyReward;
  ListColumn<std::string> EnergyIcons;
  FIELDS(BuyResource, Id, CoinGroup, CoinReward, CoinIcons, DiamondGroup, DiamondRward, DiamondIcons, EnergyGroup,
         EnergyReward, EnergyIcons)
};

struct RvShopPriceRules : TableBase {
  int Id = 0;
  int Last_price_change = 0;
  int Is_pay_last_show = 0;
  int Pay_times = 0;
  int Unpay_show_days = 0;
  int Price_change = 0;
  FIELDS(RvShopPriceRules, Id, Last_price_change, Is_pay_last_show, Pay_times, Unpay_show_days, Price_change)
};

struct RvShopPrice : TableBase {
  int Id = 0;
  ListColumn<int> Groupid;
  int Start_price = 0;
  FIELDS(RvShopPrice, Id, Groupid, Start_price)
};

struct RVshopList : TableBase {
  int Id = 0;
  int Group = 0;
  int Level = 0;
  ListColumn<int> List;  // RVshopResource ids
  FIELDS(RVshopList, Id, Group, Level, List)
};

struct RVshopResource : TableBase {
  int Id = 0;
  int RewardType = 0;
  ListColumn<int> RewardID;  // resource or merge item ids
  ListColumn<int> Amount;    // of each
  int ConsumeType = 0;
  int ConsumeAmount = 0;
  std::string Icon;
  FIELDS(RVshopResource, Id, RewardType, RewardID, Amount, ConsumeType, ConsumeAmount, Icon)
};

}  // namespace AdConfigExtend
