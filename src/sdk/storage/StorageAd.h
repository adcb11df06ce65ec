#pragma once
// Advertising.
#include "sdk/save/Stored.h"

// Counters of one ad placement.
struct StorageAdPlayRecord {
  Stored<int> playCount;              // plays on the local day of lastPlayTime
  Stored<std::int64_t> lastPlayTime;  // time of the last play in milliseconds
  Stored<int> currentPlayCount;       // rewarded plays since the last reward was granted
  Stored<int> successGetRewardCount;  // rewards granted for this placement on the current day
  FIELDS(StorageAdPlayRecord, playCount, lastPlayTime, currentPlayCount, successGetRewardCount)
};

// The ad state.
struct StorageAdData {
  Stored<int, SaveNow> userGroup;     // ad user group of the player
  Stored<int, SaveNow> subUserGroup;  // commercial user type; 0 is read as 101
  Stored<double> costAmount;
  Stored<std::string> costCurrency;
  Stored<std::string> costType;
  Stored<std::int64_t> noADEndTime;  // end of an ad-free period in milliseconds
  Stored<std::int64_t> loginTime;    // time at which the ad rules first initialised on the current local day
  StorageDictionary<std::string, StorageAdPlayRecord> adPlayRecords;           // rewarded-video play records
  StorageDictionary<std::string, StorageAdPlayRecord> interstitalPlayRecords;  // interstitial play records
  Stored<std::int64_t> interstitalDayTimestamp;                                // start of the current interstitial day
  Stored<int> playedInterstitalToday;  // interstitials shown in the current interstitial day
  Stored<int> misteryGiftCount;
  StorageDictionary<std::string, int> adVideoWatchCount;
  StorageDictionary<std::string, std::int64_t> adVideoWatchTime;
  Stored<std::int64_t> adResetTime;
  Stored<int> adSettingWatchCount;
  StorageDictionary<int, int> rvTotalWatchCount;
  StorageDictionary<int, int> interstitialTotalWatchCount;
  Stored<std::int64_t> rVShopOpenTime;  // time the current rewarded-video shop list was opened
  StorageList<int> curRVShopGotRecord;  // items taken from the current shop list; cleared when the list is refreshed
  Stored<std::int64_t> lastRVShopPopupTime;  // time the shop popup was last shown automatically; 0 after a refresh
  Stored<int> curRVShopListIndex;            // index of the next element of the current shop list; 0 after a refresh
  Stored<int> curRVShopListID;  // id of the current shop list (0 when none); set to the chosen list's id on refresh
  StorageDictionary<std::string, int> adRewardIndex;  // reward rotation of the ad bonuses
  StorageList<int> gotShopItem;                       // indices of the shop list's items taken since the last refresh
  Stored<int> lastPriceChange;                        // price change of the price rule applied at the last refresh
  Stored<std::int64_t> lastPayTime;
  Stored<int> payTime;       // number of consecutive refreshes at which items had been taken
  Stored<int> currentPrice;  // index into the shop price configuration's list of price groups
  Stored<int> currentType;
  Stored<int> unPayDays;  // number of consecutive refreshes at which no item had been taken
  Stored<bool> isInit;    // the shop's price index has its configured start
  FIELDS(StorageAdData, userGroup, subUserGroup, costAmount, costCurrency, costType, noADEndTime, loginTime,
         adPlayRecords, interstitalPlayRecords, interstitalDayTimestamp, playedInterstitalToday, misteryGiftCount,
         adVideoWatchCount, adVideoWatchTime, adResetTime, adSettingWatchCount, rvTotalWatchCount,
         interstitialTotalWatchCount, rVShopOpenTime, curRVShopGotRecord, lastRVShopPopupTime, curRVShopListIndex,
         curRVShopListID, adRewardIndex, gotShopItem, lastPriceChange, lastPayTime, payTime, currentPrice, currentType,
         unPayDays, isInit)
};

struct StorageAd {
  StorageAdData adData;
  Stored<int> rvRewardId;  // id of the reward offered in the rewarded-video reward popup
  Stored<bool> manualTouchRv;
  FIELDS(StorageAd, adData, rvRewardId, manualTouchRv)
};

extern template const Schema& engine::GetSchema<StorageAd>();
