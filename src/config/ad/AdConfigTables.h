#pragma once
// The rules of ads and offers. Rows name the players whom they are for.

#include "config/tables/Table.h"

namespace Ad {

struct Segmented : TableBase {
  int Id = 0;
  ListColumn<int> PlatformGroup;  // 11 iOS in the US, 12 iOS elsewhere, 21 others in the US, 22 others elsewhere
  ListColumn<int> SubUserGroup;   // CommercialUserTypes
  ListColumn<int> UserGroup;      // of the server
  ListColumn<int> MaxpayGroup;    // the dearest purchase: [at most], or [at least, below]; below 0 is no bound
  ListColumn<int> ActiveGroup;
  FIELDS(Segmented, Id, PlatformGroup, SubUserGroup, UserGroup, MaxpayGroup, ActiveGroup)
};

// The settings of one group of players.
struct Common : Segmented {
  int RvshopOpenType = 0;  // 1 opens the video shop
  int RvUnlock = 0;        // the level from which videos are offered
  int RvshopParameter = 0;
  int RvshopCD = 0;  // seconds between two popups of the video shop
  int RvshopRefreshCD = 0;
  int RvshopList = 0;  // a row of RvShopPrice
  int Production = 0;
  int IntTotalPerDay = 0;      // interstitials
  int AdsMinInterval = 0;      // seconds between two of them
  int AdOpenTime = 0;          // seconds after the first login before the first
  int InterstitialUnlock = 0;  // a level
  int RvSpeedUpFactor = 0;     // of the speed-up that a video buys
  int GiftBagSendOneId = 0;
  int GiftBagLinkId = 0;
  int FlashSale = 0;        // the group of FlashSale and PigSale
  int DilayShop = 0;        // the group of EnergyShop
  int DailyRewardType = 0;  // other than 0: the daily reward offers only a video that is loaded
  int PackData = 0;         // the group of IceBreakPack
  int BuyResource = 0;
  int DailyPackTimes = 0;                    // popups of the daily pack
  int LuckyBalloon = 0;                      // a row of ConsumeExtend
  ListColumn<int> LuckyBalloonValue1;        // the least and the most that an item for an order is worth
  ListColumn<int> LuckyBalloonValue2;        // the same for several cheap ones
  int LuckyBalloonPrice = 0;                 // what those are worth together
  int BalloonPack = 0;                       // the group of BalloonPack
  int NewDailyPackPrice = 0;                 // a row of NewDailyPackGroupConfig; below 0 there is no daily pack
  int NewDailyPackInterval = 0;              // minutes between two of its popups
  int FirstDayPack = 0;                      // the pay level of a player who has none
  ListColumn<std::string> FunctionOpenType;  // functions that are switched off
  int LuckBalloonResRatio = 0;               // percent for one of the following, when no order wants anything
  ListColumn<int> LuckBalloonResIds;
  int LuckyBalloonLimit = 0;  // balloons a day
  FIELDS_MORE(Common, Segmented, RvshopOpenType, RvUnlock, RvshopParameter, RvshopCD, RvshopRefreshCD, RvshopList,
              Production, IntTotalPerDay, AdsMinInterval, AdOpenTime, InterstitialUnlock, RvSpeedUpFactor,
              GiftBagSendOneId, GiftBagLinkId, FlashSale, DilayShop, DailyRewardType, PackData, BuyResource,
              DailyPackTimes, LuckyBalloon, LuckyBalloonValue1, LuckyBalloonValue2, LuckyBalloonPrice, BalloonPack,
              NewDailyPackPrice, NewDailyPackInterval, FirstDayPack, FunctionOpenType, LuckBalloonResRatio,
              LuckBalloonResIds, LuckyBalloonLimit)
};

// A place where a video may be watched for a reward.
struct RVAd : Segmented {
  std::string PlaceId;
  int IfOpen = 0;
  int ShowInterval = 0;  // seconds
  int LimitPerDay = 0;
  int Bonus = 0;  // what it pays
  int SkipCD = 0;
  ListColumn<int> LimitPerDayCoeffect;
  int WatchTimes = 0;
  ListColumn<int> Price_idex;  // videos for the first reward, the second ...; the last entry goes on
  FIELDS_MORE(RVAd, Segmented, PlaceId, IfOpen, ShowInterval, LimitPerDay, Bonus, SkipCD, LimitPerDayCoeffect,
              WatchTimes, Price_idex)
};

struct InterstitialAd : Segmented {
  std::string PlaceId;
  int IfOpen = 0;
  int Interval = 0;  // seconds
  int LimitPerDay = 0;
  FIELDS_MORE(InterstitialAd, Segmented, PlaceId, IfOpen, Interval, LimitPerDay)
};

struct Bonus : TableBase {
  enum Format { All, InTurn, ByWeight, InTurnThenByWeight };  // turns begin anew each day

  int Id = 0;
  int RewardFormat = All;
  int RewardType = 0;
  ListColumn<int> Rewardid;
  ListColumn<int> Num;     // of each
  ListColumn<int> Weight;  // of each
  FIELDS(Bonus, Id, RewardFormat, RewardType, Rewardid, Num, Weight)
};

struct Global : TableBase {
  int Product_MinNum = 0, Product_MaxNum = 0;
  FIELDS(Global, Product_MinNum, Product_MaxNum)
};

}  // namespace Ad
