/*
 * Exchanges the player's record with the server on two timers and works out the purchase type
 * beside it. Awake restores the last record from the preferences, so PlayerProperties has
 * something to return before the first answer; Sync replaces that record, stores it and announces
 * it. Refresh runs after each sync interval and may ask for the campaign table, whose match is
 * written to the save, where FetchPlayerPurchaseType finds it again on later runs.
 */
#include "config/PlayerPropertiesManager.h"

#include "config/ChangeableConfig.h"
#include "engine/core/Bytes.h"
#include "engine/core/Json.h"
#include "engine/io/Assets.h"
#include "engine/io/Preferences.h"
#include "net/APIManager.h"
#include "protocol/personas_api.pb.h"
#include "sdk/ConfigServer.h"
#include "sdk/SDKEvents.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

using enum PlayerPurchaseType;

namespace {

constexpr auto* kKept = "PlayerPropertiesPb";
constexpr double kSyncInterval = 120, kUploadInterval = 300;  // seconds

auto& Account() { return StorageManager::Instance().GetStorage<StorageCommon>(); }

// Lower case without blanks, so that "Summer Sale" and "summersale" compare as equal.
std::string Squeezed(std::string_view name) {
  auto text = ToLower(name);
  std::erase_if(text, [](unsigned char letter) { return std::isspace(letter); });
  return text;
}

}  // namespace

void PlayerPropertiesManager::Awake() {
  personas_ = std::make_shared<Protocol::Personas>();
  bool isRead = false;
  Guarded(kKept, [&] { isRead = personas_->ParseFromString(FromBase64(Preferences::GetText(kKept))); });
  // A parse that fails halfway can leave some fields filled; clearing makes the record plainly
  // empty instead.
  if (!isRead) personas_->Clear();
  Every(kSyncInterval, {this, &PlayerPropertiesManager::Refresh}, kSyncInterval);
  Every(kUploadInterval, {this, &PlayerPropertiesManager::Upload}, kUploadInterval);
}

void PlayerPropertiesManager::Init() {
  Sync();
  Upload();
  FetchPlayerPurchaseType();
}

// Upload isn't called from here, as it has a timer of its own.
void PlayerPropertiesManager::Refresh() {
  Sync();
  FetchPlayerPurchaseType();
  // This test has to follow FetchPlayerPurchaseType, which may just have set PAID; a payer's type
  // is never replaced by a campaign's.
  if (type_ == PAID || Account().marketing.campaign().empty()) return;
  const Callback<void(const ConfigReply&)> take{
      this, [this](const ConfigReply& reply) { TakeMarketingOverride(reply.json); }};
  ConfigServer::Ask("campaigns_group", take);
}

void PlayerPropertiesManager::Sync(Callback<void(bool)> done) {
  // The flag is set and tested in one step. A second caller is told false and starts no request,
  // while the first one's goes on.
  if (std::exchange(isSyncing_, true)) return done(false);
  ChangeableConfig::Instance().FetchDataAsync(false);
  auto take = [this, done](const Protocol::SGetPersonas& reply) {
    isSyncing_ = false;
    // An answer without a record keeps the old one, in memory and in the preferences.
    if (!reply.has_personas()) return done(false);
    *personas_ = reply.personas();
    // Stored and flagged before done and the event go out, so whoever reacts to them already finds
    // the new record and IsInitialized true.
    Preferences::SetText(kKept, ToBase64(Protocol::Encode(*personas_)));
    isInitialized_ = true;
    done(true);
    EventBus::Send(SyncPersonasSuccessEvent{*personas_});
  };
  // A failed request goes through take with an empty reply: that lowers isSyncing_, without which
  // no later Sync could start, and reports false.
  APIManager::Instance().Send(Protocol::CGetPersonas(), {this, take}, {this, [take] { take({}); }});
}

void PlayerPropertiesManager::Upload() {
  auto& account = Account();
  Protocol::CUpdatePersonas request;
  auto& facts = *request.mutable_personas();
  facts.set_player_id(account.playerId);
  // True once the account has a Facebook id.
  facts.set_player_type(!account.facebookId().empty());
  facts.set_platform("android");
  facts.set_installed_at(account.installedAt);
  facts.set_device_memory(std::to_string(DeviceHelper::GetTotalMemory()));
  facts.set_device_model(DeviceHelper::GetDeviceModel());
  facts.set_device_type(DeviceHelper::GetDeviceType());
  facts.set_device_os_version(DeviceHelper::GetOSVersion());
  facts.set_device_language(DeviceHelper::GetLanguage());
  facts.set_network_type(DeviceHelper::GetNetworkName());
  facts.set_client_version(account.naviveVersion());
  facts.set_country(account.country());
  facts.set_res_version(account.resVersion());
  facts.set_device_id(account.deviceId());
  facts.set_email(account.email());
  facts.set_facebook_email(account.facebookEmail());
  facts.set_facebook_name(account.facebookName());
  facts.set_facebook_id(account.facebookId());
  APIManager::Instance().Send(request);
}

void PlayerPropertiesManager::FetchPlayerPurchaseType() {
  const auto saved = static_cast<PlayerPurchaseType>(Account().adsPredictUserGroup());
  auto& remote = ChangeableConfig::Instance();
  // The first rule that holds wins: revenue, then a campaign's type kept in the save, then the
  // remote flags from most to least likely. If none holds, a type already found in this run stays,
  // and only UNKNOWN falls back to the saved one.
  if (Account().revenueUSDCents != 0u)
    type_ = PAID;
  else if (Account().adsUserGroupMarketingOverride && saved > UNKNOWN)
    type_ = saved;
  else if (remote.GetRemoteBool("purchase_probability_most_likely"))
    type_ = HIGH_POSSIBILITY_TO_PAY;
  else if (remote.GetRemoteBool("purchase_probability_middle"))
    type_ = LOW_POSSIBILITY_TO_PAY;
  else if (remote.GetRemoteBool("purchase_probability_least_likely"))
    type_ = NO_POSSIBILITY_TO_PAY;
  else if (type_ == UNKNOWN)
    type_ = saved;
}

// {"summer sale": 2}: a part of a campaign's name, and the type of those whom it brings.
void PlayerPropertiesManager::TakeMarketingOverride(const std::string& campaigns) {
  if (campaigns.empty() || type_ == PAID) return;
  const auto table = Json::Parse(campaigns);
  const auto mine = Squeezed(Account().marketing.campaign());
  for (auto& [name, value] : table.Members()) {
    const int type = value.Get<int>();
    // A campaign "US_Summer Sale_01" becomes "us_summersale_01" and contains "summersale", so the
    // 2 in the example gives HIGH_POSSIBILITY_TO_PAY. Types below 1 are passed over, and the first
    // match ends the search.
    if (type < 1 || mine.find(Squeezed(name)) == mine.npos) continue;
    type_ = static_cast<PlayerPurchaseType>(type);
    Account().adsPredictUserGroup = type;
    // FetchPlayerPurchaseType honours the saved type ahead of the remote flags only while this is
    // set.
    Account().adsUserGroupMarketingOverride = true;
    return;
  }
}
