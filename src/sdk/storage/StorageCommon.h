#pragma once
// The player's identity, accounts and device, and what the services say of them: attribution, revenue, groups.
#include "sdk/save/Stored.h"

// Where the install came from. The first attribution seen stays.
struct StorageMarketing {
  Stored<std::string> tracker;     // tracker name
  Stored<std::string> network;     // ad network
  Stored<std::string> campaign;    // campaign
  Stored<std::string> adGroup;     // ad group
  Stored<std::string> creative;    // creative
  Stored<std::string> clickLabel;  // click label
  FIELDS(StorageMarketing, tracker, network, campaign, adGroup, creative, clickLabel)
};

// The days on which the player played.
struct StorageActiveData {
  Stored<std::uint64_t> lastActiveTime;         // device time in seconds since the epoch of the last day counted
  Stored<std::uint32_t> totalActiveDays;        // number of distinct days with play
  Stored<std::uint32_t> continuousActiveDays;   // length of the current run of consecutive days
  Stored<std::uint64_t> activeRevenueUSDCents;  // like StorageCommon.revenueUSDCents
  FIELDS(StorageActiveData, lastActiveTime, totalActiveDays, continuousActiveDays, activeRevenueUSDCents)
};

// One module that the configuration hub keeps in the save.
struct StorageConfigHub {
  Stored<std::string> module;       // the module's guid (also the map key)
  Stored<int> versionIOS;           // cached configuration version for iOS
  Stored<int> versionAndroid;       // cached configuration version for Android
  Stored<int> userGroup;            // user group the cached configuration belongs to
  Stored<std::int64_t> createTime;  // time the entry was made, milliseconds since the epoch
  Stored<std::int64_t> duration;    // lifetime in milliseconds; less than 1 means the entry never expires
  FIELDS(StorageConfigHub, module, versionIOS, versionAndroid, userGroup, createTime, duration)
};

struct StorageCommon {
  Stored<std::uint64_t, SaveNow> playerId;         // the server's player id, taken from the login reply
  Stored<std::string, SaveNow> deviceId;           // the SDK's device id
  Stored<std::string, SaveNow> email;              // e-mail address bound to the account
  Stored<std::string, SaveNow> facebookId;         // bound social-network account id
  Stored<std::string> facebookName;                // that account's display name
  Stored<std::string> facebookEmail;               // that account's e-mail address
  Stored<std::string> name;                        // player name; read by analytics, set by no feature
  Stored<std::uint32_t, SaveNow> revenueCount;     // number of completed purchases
  Stored<std::uint64_t, SaveNow> revenueUSDCents;  // total purchase revenue in US cents
  Stored<std::uint64_t, SaveNow> lastRevenueTime;  // device time in milliseconds since the epoch of the last purchase
  Stored<std::uint64_t> installedAt;               // install time
  Stored<std::uint64_t> updatedAt;        // device time in milliseconds since the epoch of the latest local write
  Stored<std::string, SaveNow> adjustId;  // the attribution service's id of this install
  Stored<std::string> adid;               // the device's advertising id, set after login while empty
  Stored<std::string> idfa;               // the advertising identifier reported by the attribution plug-in
  Stored<std::string> idfv;               // vendor identifier; set by no feature
  Stored<std::string> gaid;               // set by no feature
  Stored<int> platform;                   // the protocol's platform value of the device, 3 on Android
  Stored<std::string> locale;             // the game's current language locale (localisation)
  Stored<std::string> origLocale;         // the device's own locale, recorded by the localisation code
  Stored<std::string> country;            // country code from the login reply's region (set while empty)
  Stored<std::string> region;             // region code from the login reply's region (set while empty)
  Stored<std::string> timeZone;           // time zone from the login reply's region (set while empty)
  Stored<std::string> resVersion;         // version of the downloaded resources (asset version check)
  Stored<std::string> naviveVersion;      // the native app's version code as decimal text (device-data refresh)
  Stored<std::string> deviceModel;        // device model (device-data refresh, set while empty)
  Stored<std::string> deviceType;         // device type (device-data refresh, set while empty)
  Stored<std::string> deviceMemory;       // total device memory in megabytes as decimal text
  Stored<std::string> inviteCode;         // invite code reported by the attribution plug-in
  StorageDictionary<std::string, std::string> abtests;  // groups; key: the test's name
  Stored<std::string> firebaseInstanceId;               // the messaging service's push token of this device
  Stored<std::string> appleAccountId;          // bound Apple account id (login reply while empty, binding, unbinding)
  Stored<int> adsPredictUserGroup;             // predicted ad user group from the player-property service
  StorageMarketing marketing;                  // attribution of the install
  Stored<bool> adsUserGroupMarketingOverride;  // set to true together with adsPredictUserGroup
  StorageActiveData activeData;                // active days and their revenue
  Stored<std::int64_t> adCountResetTime;       // seconds; the daily count of rewarded videos restarts then
  Stored<int> adCountStageState;               // bits 1, 16, 256, 4096: 15, 20, 30, 50 videos are reported
  Stored<int> adRewardWatchedCount;            // rewarded videos watched since the last daily restart
  StorageDictionary<std::string, std::uint32_t> remoteGroupIdDatas;  // user groups; key: their kind
  StorageDictionary<std::string, StorageConfigHub> configHub;        // key: the module's guid
  Stored<int> campaignTypeCode;                                      // campaign type code from the segmentation service
  StorageDictionary<std::string, std::string> extensions{SaveAndUploadNow};  // free key/value data
  FIELDS(StorageCommon, playerId, deviceId, email, facebookId, facebookName, facebookEmail, name, revenueCount,
         revenueUSDCents, lastRevenueTime, installedAt, updatedAt, adjustId, adid, idfa, idfv, gaid, platform, locale,
         origLocale, country, region, timeZone, resVersion, naviveVersion, deviceModel, deviceType, deviceMemory,
         inviteCode, abtests, firebaseInstanceId, appleAccountId, adsPredictUserGroup, marketing,
         adsUserGroupMarketingOverride, activeData, adCountResetTime, adCountStageState, adRewardWatchedCount,
         remoteGroupIdDatas, configHub, campaignTypeCode, extensions)
};

extern template const Schema& engine::GetSchema<StorageCommon>();
