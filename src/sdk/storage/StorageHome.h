#pragma once
// The home record: the wallet, the level and whatever a feature keeps between starts.
#include "sdk/save/Stored.h"
#include "sdk/storage/StorageAvatar.h"
#include "sdk/storage/StorageBalloon.h"
#include "sdk/storage/StorageBattlePass.h"
#include "sdk/storage/StorageBuyResource.h"
#include "sdk/storage/StorageCardCollection.h"
#include "sdk/storage/StorageCardCollectionActivity.h"
#include "sdk/storage/StorageCatSwimming.h"
#include "sdk/storage/StorageCityRacing.h"
#include "sdk/storage/StorageCoinCollect.h"
#include "sdk/storage/StorageCoinCompetition.h"
#include "sdk/storage/StorageConchMusic.h"
#include "sdk/storage/StorageConsumeExtend.h"
#include "sdk/storage/StorageCoolTime.h"
#include "sdk/storage/StorageCrazeOrder.h"
#include "sdk/storage/StorageCurrency.h"
#include "sdk/storage/StorageDailyBonus.h"
#include "sdk/storage/StorageDailyPack.h"
#include "sdk/storage/StorageEnergyPackage.h"
#include "sdk/storage/StorageEnergyTorrent.h"
#include "sdk/storage/StorageFishPondCleanup.h"
#include "sdk/storage/StorageFlashSale.h"
#include "sdk/storage/StorageGiftBagLink.h"
#include "sdk/storage/StorageGiftBagSendOne.h"
#include "sdk/storage/StorageIceBreakPack.h"
#include "sdk/storage/StorageLimitOrderLine.h"
#include "sdk/storage/StorageLimitTimeOrder.h"
#include "sdk/storage/StorageLuckBallRecord.h"
#include "sdk/storage/StorageMultipleOrderReward.h"
#include "sdk/storage/StorageMysteryGift.h"
#include "sdk/storage/StorageNewbieGift.h"
#include "sdk/storage/StoragePayLevel.h"
#include "sdk/storage/StoragePayRebate.h"
#include "sdk/storage/StoragePigBank.h"
#include "sdk/storage/StoragePigSale.h"
#include "sdk/storage/StorageRateUsData.h"
#include "sdk/storage/StorageShootMouse.h"
#include "sdk/storage/StorageShop.h"
#include "sdk/storage/StorageStoreItem.h"
#include "sdk/storage/StorageStoryData.h"
#include "sdk/storage/StorageSummerWatermelonTwo.h"
#include "sdk/storage/StorageTaskAssistPack.h"
#include "sdk/storage/StorageThreeGift.h"
#include "sdk/storage/StorageTreasureHunt.h"

struct StorageHome {
  StorageDictionary<std::string, StorageCurrency> currency{SaveNow};  // key: "currency_" and the resource id
  Stored<int, SaveNow> exp;
  Stored<int, SaveNow> level;  // 0 until the first start is done
  Stored<int, SaveNow> decoCoin;
  Stored<int> energy;
  Stored<int> totalDecoCoin;    // all coins ever paid by orders
  Stored<bool> getAdaptReward;  // the welcome-back offer is settled
  Stored<int> bagToken;
  Stored<std::int64_t> lastAddEnergyTime;                          // server time of the last refill, in milliseconds
  Stored<std::int64_t, SaveNow> unlimitEnergyEndUTCTimeInSeconds;  // server time
  Stored<float, SaveNow> payMaxAmount;                             // price of the dearest purchase
  StorageDictionary<int, int> bag{SaveNow};                        // all other resources; key: their id
  Stored<bool> isFirstLoading;
  Stored<bool> rateUsFinish;  // closed or answered; never shown again
  Stored<bool> likeUsFinish;  // closed or answered; never shown again
  Stored<bool> privacy_agreed;
  Stored<bool> skipActivityPreheating;
  Stored<bool, SaveNow> removeAd;
  StorageDictionary<int, int> biEvents;         // sent already, of those sent once; key and value: their number
  Stored<std::int64_t> localFirstRunTimeStamp;  // device time in milliseconds
  StorageShop shopData;
  StorageConsumeExtend consumeExtendData;
  StorageFlashSale flashSale;
  Stored<std::int64_t> sendBiIndex;  // rewarded videos requested
  StorageIceBreakPack iceBreakPackData;
  StorageMysteryGift mysteryGift;
  StorageIceBreakPack secondIceBreakPackData;
  Stored<std::uint64_t> lastServerTime;  // milliseconds
  StorageDictionary<std::string, int> statisticsIntData;
  StorageDictionary<std::string, std::string> recordData;
  StorageDictionary<int, StorageStoreItem> storeItems;  // key: the shop item's id
  StorageLuckBallRecord luckBall;
  StorageBalloon balloon;          // the paid offer; luckBall counts the free ones
  Stored<bool> buildReward_Apple;  // for binding an Apple account; paid
  StorageCoolTime coolTimeData;
  Stored<bool> buildReward_FB;  // for binding a Facebook account; paid
  Stored<bool> isBackGame;      // the tutorial step shown leads back home
  StoragePigSale pigSale;
  StorageList<std::string> illegalTimeRecordList;  // jumps of the server time backwards, at most 100
  StoragePayRebate payRebateLocal;
  StorageRateUsData rateUsData;
  StorageTaskAssistPack taskAssistPackData;
  StorageEnergyTorrent energyTorrent;
  StorageStoryData storyMovieData;            // finished story movies
  StorageDictionary<int, int> guideFinished;  // key and value: the guide's id
  StorageBuyResource buyResource;
  StorageStoryData dialogData;  // finished dialogues
  StorageAvatar avatarData;
  StorageDailyPack dailyBundleData;
  StorageEnergyPackage energyPackage;
  StorageDictionary<std::string, StorageCoinCollect> coinCollect;          // key: "Activity_" and the event's id
  StorageDictionary<std::string, StorageCoinCompetition> coinCompetition;  // key: "Activity_" and the event's id
  StorageLimitOrderLine limitOrderLine;
  StorageGiftBagSendOne giftBagSendOne;
  StorageLimitTimeOrder limitTimeOrder;
  StorageDictionary<std::string, StorageFishPondCleanup> fishPondCleanup;  // key: "Activity_" and the event's id
  StoragePigBank pigBankData;
  StoragePayLevel payLevel;
  StorageThreeGift multipleGift;
  StorageDictionary<std::string, StorageBattlePass> battlePass;  // key: "Activity_" and the event's id
  StorageDictionary<std::string, StorageBattlePass> battlePassII;
  StorageDictionary<std::string, StorageBattlePass> battlePassIII;
  StorageDictionary<std::string, StorageCatSwimming> catSwimming;  // key: the event's id
  StorageNewbieGift newbieGift;
  StorageDictionary<std::string, std::string> abTestConfig{SaveNow};  // key: the test's name
  StorageCrazeOrder crazeOrder;
  StorageCardCollection cardCollection;
  StorageDictionary<std::string, StorageCardCollectionActivity> cardCollectionActivity;  // key: the event's id
  StorageDictionary<std::string, StorageCityRacing> cityRacing;                          // key: the event's id
  StorageDictionary<std::string, StorageConchMusic> conchMusic;                          // key: the event's id
  StorageDailyBonus dailyBonus;
  StorageGiftBagLink giftBagLink;
  StorageMultipleOrderReward multipleOrderReward;                // coupons
  StorageDictionary<std::string, StorageShootMouse> shootMouse;  // key: "Activity_" and the event's id
  StorageTreasureHunt treasureHunt;
  StorageDictionary<std::string, StorageSummerWatermelonTwo> summerWatermelon3;  // key: "Activity_" and the event's id
  FIELDS(StorageHome, currency, exp, level, decoCoin, energy, totalDecoCoin, getAdaptReward, bagToken,
         lastAddEnergyTime, unlimitEnergyEndUTCTimeInSeconds, payMaxAmount, bag, isFirstLoading, rateUsFinish,
         likeUsFinish, privacy_agreed, skipActivityPreheating, removeAd, biEvents, localFirstRunTimeStamp, shopData,
         consumeExtendData, flashSale, sendBiIndex, iceBreakPackData, mysteryGift, secondIceBreakPackData,
         lastServerTime, statisticsIntData, recordData, storeItems, luckBall, balloon, buildReward_Apple, coolTimeData,
         buildReward_FB, isBackGame, pigSale, illegalTimeRecordList, payRebateLocal, rateUsData, taskAssistPackData,
         energyTorrent, storyMovieData, guideFinished, buyResource, dialogData, avatarData, dailyBundleData,
         energyPackage, coinCollect, coinCompetition, limitOrderLine, giftBagSendOne, limitTimeOrder, fishPondCleanup,
         pigBankData, payLevel, multipleGift, battlePass, battlePassII, battlePassIII, catSwimming, newbieGift,
         abTestConfig, crazeOrder, cardCollection, cardCollectionActivity, cityRacing, conchMusic, dailyBonus,
         giftBagLink, multipleOrderReward, shootMouse, treasureHunt, summerWatermelon3)
};

extern template const Schema& engine::GetSchema<StorageHome>();
