/*
 * Gathers analytics events from the game and its services, keeps them in a bounded queue and
 * delivers them in batches. The typed senders fill a message and pass it through SendCommonEvent
 * to SendEvent, which encodes it and queues it under queueLock_. Update drives three timers: one
 * ticks the session, one copies the queue to the preferences, and one takes a batch, stamps it and
 * starts SendWithRetry. InitImmediately has to come first, as it brings back the events of the
 * last run.
 */
#include "net/BIManager.h"

#include <cxxabi.h>

#include "engine/core/Bytes.h"
#include "engine/core/ClassName.h"
#include "engine/io/Preferences.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "net/NetHooks.h"
#include "protocol/bi.pb.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

using Events = Protocol::BiEventCommon;
using Stamp = Protocol::BiEvent::Common;

constexpr std::string_view kBackup = "local_bi";
constexpr std::size_t kLongestQueue = 4096;
constexpr int kBatchSize = 128, kMostRetries = 5, kErrorsPerWindow = 11, kErrorWindowMs = 10'000, kDeepestError = 4;
constexpr float kSessionInterval = 30, kBackupInterval = 2, kSendInterval = 16;

// In hours and without daylight saving: "5.5".
std::string StandardZoneOffset() {
  // The LL keeps the product in 64 bits: 182 days are 15,724,800,000 ms, too many for a 32-bit
  // int.
  constexpr std::int64_t kHalfYear = 182LL * 86'400'000;
  const auto now = Clock::UtcMs();
  // Summer time adds to the offset, so of two moments half a year apart the smaller offset is the
  // standard one, in either hemisphere. New York in July gives min(-240, -300) / 60.0 = -5; India
  // gives 330 / 60.0 = 5.5, which an integer division would cut to 5.
  return ToText(std::min(Clock::ZoneOffsetMinutes(now), Clock::ZoneOffsetMinutes(now + kHalfYear)) / 60.0);
}

void DescribePlayer(Stamp& stamp) {
  const auto& common = StorageManager::Instance().GetStorage<StorageCommon>();
  const auto& account = AccountManager::Instance();
  stamp.set_player_id(common.playerId);
  // Guest is the starting point and each binding found overwrites it, so a player with both email
  // and Facebook counts as Facebook. The order of the two checks decides that.
  stamp.set_player_type(Protocol::PLAYER_TYPE_GUEST);
  if (account.HasBindEmail()) stamp.set_player_type(Protocol::PLAYER_TYPE_EMAIL);
  if (account.HasBindFacebook()) stamp.set_player_type(Protocol::PLAYER_TYPE_FACEBOOK);
  stamp.set_player_name(common.name());
  stamp.set_player_email(common.email());
  stamp.set_facebook_id(common.facebookId());
  stamp.set_facebook_email(common.facebookEmail());
  stamp.set_facebook_name(common.facebookName());
  stamp.set_revenue_usd_cents(common.revenueUSDCents);
  stamp.set_installed_at(common.installedAt);
  stamp.set_resource_version(common.resVersion());
  stamp.set_adjust_id(common.adjustId());
  stamp.set_adid(common.adid());
  stamp.set_idfa(common.idfa());
  stamp.set_device_country(common.country());
  stamp.set_has_login(account.HasLogin());
  stamp.set_user_group_ad(static_cast<std::uint32_t>(common.adsPredictUserGroup));
  stamp.set_campaign_type_code(common.campaignTypeCode);
  stamp.mutable_abtest_map()->insert(common.abtests.begin(), common.abtests.end());
  if (auto& groups = NetHooks::Instance().groups; groups.IsTargetPlayer()) stamp.set_abtests(groups.GetGroups());
}

void DescribeDevice(Stamp& stamp) {
  using namespace DeviceHelper;
  stamp.set_platform(static_cast<Protocol::Platform>(GetPlatform()));
  stamp.set_environment("prod");
  stamp.set_client_version(std::to_string(WrenlyNativeBridge::GetVersionCode()));
  stamp.set_client_version_name(WrenlyNativeBridge::GetVersionName());
  stamp.set_device_id(GetDeviceId());
  stamp.set_device_os_name(GetOSName());
  stamp.set_device_os_version(GetOSVersion());
  stamp.set_device_screen_resolution(GetResolution());
  stamp.set_device_language(GetLanguage());
  stamp.set_device_memory(std::to_string(GetTotalMemory()));
  stamp.set_device_model(GetDeviceModel());
  stamp.set_device_timezone(StandardZoneOffset());
  stamp.set_device_type(GetDeviceType());
  stamp.set_network_type(GetNetworkName());
  stamp.set_ip(GetLocalIp());
  stamp.set_has_network(APIManager::Instance().HasNetwork());
}

Stamp MakeStamp(const std::optional<BIManager::Texts>& userGroups,
                const Callback<void(BIManager::Texts&)>& fillExtras) {
  Stamp stamp;
  const auto& save = StorageManager::Instance();
  // This is the moment of stamping, not of the SendEvent call, and all events of one batch share
  // it.
  stamp.set_created_at(Clock::ServerMs());
  stamp.set_local_version(save.LocalVersion());
  stamp.set_remote_version_ack(save.RemoteVersionACK());
  stamp.set_remote_version_local(save.RemoteVersionSYN());
  DescribeDevice(stamp);
  DescribePlayer(stamp);
  // An empty map still counts as set and sends no groups; only an unset optional falls back to
  // GetStatusInfo().
  const auto groups = userGroups ? *userGroups : NetHooks::Instance().groups.GetStatusInfo();
  stamp.mutable_user_groups()->insert(groups.begin(), groups.end());
  BIManager::Texts extras;
  Guarded("common extras", [&] { fillExtras(extras); });
  stamp.mutable_common_extras()->insert(extras.begin(), extras.end());
  return stamp;
}

// In protobuf, concatenated encodings of one message type parse as a single message, with repeated
// fields such as bi_events appended. LocalBackupImmediately and TakeBatch both rely on this, so
// even a lone event is wrapped in a CSendEvents.
Protocol::CSendEvents BatchOf(const std::string& payloadType, const std::string& payload) {
  Protocol::CSendEvents batch;
  auto& event = *batch.add_bi_events();
  event.set_payload_type(payloadType);
  event.set_payload(payload);
  return batch;
}

// Call it only inside a catch handler: with no exception being handled the ABI function returns
// null, which would be dereferenced here.
std::string TypeOfCurrentError() { return ClassName(*abi::__cxa_current_exception_type()); }

}  // namespace

void BIManager::SendEvent(const std::string& payloadType, const std::string& payload) {
  // Encoding comes before the lock, so that other threads wait only for the queue work.
  auto encoded = BatchOf(payloadType, payload).SerializeAsString();
  // A std::mutex is not recursive, so nothing called while it is held may queue an event.
  std::lock_guard lock(queueLock_);
  // The oldest events make room: at 4096 one is popped and the push below brings the queue back to
  // 4096. The flag limits the warning to one until TakeBatch clears it.
  for (; queue_.size() >= kLongestQueue; queue_.pop_front())
    if (!overflowing_) {
      overflowing_ = true;
      // Where the settings name no server, nobody misses them.
      if (APIManager::Instance().HasServer()) Log::Warning("local bi queue full, removing old events");
    }
  queue_.push_back(std::move(encoded));
  dirty_ = true;
}

void BIManager::SendEvent(const Protocol::Message& payload) {
  SendEvent(Protocol::NameOf(payload), Protocol::Encode(payload));
}

// Hands the event to APIManager with no callbacks, so this path has no retry and no backup. The
// stamp is made on the spot without userGroups_ and extraFiller_, and no sequence number is spent.
void BIManager::SendEventImmediately(const Protocol::Message& payload) {
  auto batch = BatchOf(Protocol::NameOf(payload), Protocol::Encode(payload));
  *batch.mutable_bi_events(0)->mutable_common() = MakeStamp({}, {});
  batch.set_sent_at(Clock::UtcMs());
  APIManager::Instance().Send(batch);
}

// The event becomes the payload of a BiEventCommon record, and it is the record's type name that
// SendEvent puts in the queue.
void BIManager::SendCommonEvent(const Protocol::Message& event) {
  Events record;
  Protocol::SetPayload(record, event);
  SendEvent(record);
}

void BIManager::SendCommonGameEvent(CommonGameEventType type, const Params& params) {
  Events::CommonGameEvent event;
  event.set_common_game_event_type(static_cast<Events::CommonGameEventType>(type));
  // Params are stored by position, so a caller without a value in the middle must pass an empty
  // text to keep the later ones in place.
  event.mutable_params()->Add(params.begin(), params.end());
  SendCommonEvent(event);
}

void BIManager::SendCommonOpsEvent(const std::string& eventType, const std::string& eventId, int action,
                                   const Params& params) {
  Events::CommonOpsEvent event;
  event.set_event_type(eventType);
  event.set_event_id(eventId);
  event.set_event_action(static_cast<Events::CommonOpsEventAction>(action));
  event.mutable_params()->Add(params.begin(), params.end());
  SendCommonEvent(event);
}

void BIManager::SendCommonMonetizationAdEvent(int type, const std::string& placement, int reason,
                                              const Params& params) {
  Events::CommonMonetizationAdEvent event;
  event.set_monetization_event_type(static_cast<Events::CommonMonetizationAdEventType>(type));
  event.set_placement(placement);
  event.set_reason(static_cast<Events::CommonMonetizationAdEventFailedReason>(reason));
  event.mutable_params()->Add(params.begin(), params.end());
  SendCommonEvent(event);
}

void BIManager::SendCommonMonetizationIAPEvent(int type, const std::string& placement, int reason,
                                               const std::string& productId, const std::string& transactionId,
                                               const Params& params) {
  Events::CommonMonetizationIAPEvent event;
  event.set_monetization_event_type(static_cast<Events::CommonMonetizationIAPEventType>(type));
  event.set_placement(placement);
  event.set_reason(static_cast<Events::CommonMonetizationIAPEventFailedReason>(reason));
  event.set_product_id(productId);
  event.set_transction_id(transactionId);
  event.mutable_params()->Add(params.begin(), params.end());
  SendCommonEvent(event);
}

void BIManager::SendDebugEvent(const Texts& infos) {
  Events::DebugEvent event;
  event.mutable_infos()->insert(infos.begin(), infos.end());
  SendCommonEvent(event);
}

void BIManager::SendErrorEvent(const Protocol::Message& errorEvent) {
  // Windows are fixed slices of the UTC clock: 29,999 ms lies in window 2, and 30,000 ms opens
  // window 3 with a fresh count.
  const auto window = Clock::UtcMs() / kErrorWindowMs;
  if (errorWindow_ != window) {
    errorWindow_ = window;
    errorsInWindow_ = 0;
  }
  ++errorsInWindow_;
  if (errorsInWindow_ <= kErrorsPerWindow) SendCommonEvent(errorEvent);
}

// The error must not be null, since std::rethrow_exception requires a real exception. Rethrowing
// is the way to get at the type and text behind an exception_ptr.
void BIManager::SendException(std::exception_ptr error, std::string_view protocol, int depth) {
  if (protocol == "CSendEvents") return;  // or the queue would fill with its own failures
  Events::ErrorEvent event;
  std::exception_ptr inner;
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& known) {
    event.set_err_no(TypeOfCurrentError());
    event.set_errmsg(known.what());
    // std::throw_with_nested mixes std::nested_exception into the thrown type, hence the cross
    // cast. Holding the pointer in inner keeps the nested error alive after this handler ends.
    if (auto* nested = dynamic_cast<const std::nested_exception*>(&known)) inner = nested->nested_ptr();
  } catch (...) {
    event.set_err_no(TypeOfCurrentError());
  }
  event.set_log_type("Exception");
  event.set_protocol(std::string(protocol));
  Log::Error("Error Type: {0} , Msg : {1}", event.err_no(), event.errmsg());
  SendErrorEvent(event);
  NetHooks::Instance().trackers.RecordException(event.err_no(), event.errmsg());
  // Depths 0 to 3 go one deeper, so one call reports five errors at most: the outer one and four
  // nested. Each of them counts towards the limit in SendErrorEvent.
  if (inner && depth < kDeepestError) SendException(inner, protocol, depth + 1);
}

void BIManager::LocalBackupImmediately() {
  backupTimer_ = 0;
  std::string backup;
  {
    std::lock_guard lock(queueLock_);
    // Cleared under the same lock that guards the copy, so an event queued afterwards sets it
    // again and isn't missed by the next backup.
    dirty_ = false;
    if (!APIManager::Instance().HasServer()) return;  // nobody would ever read it
    for (auto& event : queue_) backup += event;
  }
  // An empty queue must delete the old text, or the next start would load events that have already
  // been taken for sending.
  if (backup.empty())
    Preferences::Delete(kBackup);
  else
    Preferences::SetText(kBackup, ToBase64(backup));
  Preferences::Flush();
}

void BIManager::SetCommonExtraFiller(Callback<void(Texts&)> filler) {
  // An empty filler is ignored and the present one stays.
  if (filler) extraFiller_ = std::move(filler);
}

void BIManager::InitImmediately() {
  // The saved events go in first, so they stand in the queue ahead of a session event that
  // TickSession may add. The session has to be loaded before its first tick.
  LoadFromLocal();
  session_.Load();
  TickSession();
  SdkHooks::Instance().onCommonGameEvent += {this, &BIManager::SendCommonGameEvent};
}

void BIManager::Update() {
  sessionTimer_ += Clock::Delta();
  backupTimer_ += Clock::Delta();
  sendTimer_ += Clock::Delta();
  if (sessionTimer_ >= kSessionInterval) TickSession();
  if (backupTimer_ > kBackupInterval && dirty_) LocalBackupImmediately();
  // The timer restarts only when a batch was taken, so after a quiet spell the first event leaves
  // on the next Update. A full queue of 4096 makes 32 batches, more than 16 seconds apart.
  if (sendTimer_ > kSendInterval && APIManager::Instance().HasNetwork())
    if (auto batch = TakeBatch()) {
      sendTimer_ = 0;
      Run(SendWithRetry(std::move(batch), 0));
    }
}

void BIManager::OnFocus(bool focused) { SendFlag(CommonGameEventType::ApplicationFocus, "focus", focused); }
void BIManager::OnPause(bool paused) { SendFlag(CommonGameEventType::ApplicationPause, "pause", paused); }

void BIManager::SendFlag(CommonGameEventType type, const std::string& name, bool value) {
  Events::CommonGameEvent event;
  event.set_common_game_event_type(static_cast<Events::CommonGameEventType>(type));
  (*event.mutable_extras())[name] = value ? "True" : "False";
  SendCommonEvent(event);
}

void BIManager::TickSession() {
  sessionTimer_ = 0;
  // Most of the work is in the result: without an ended session nothing is sent, and the end time
  // reported is that session's last tick.
  const auto ended = session_.Tick();
  if (!ended) return;
  Events::SessionEvent event;
  event.set_session_start_time(ended->sessionStartTime);
  event.set_session_end_time(ended->lastTickTime);
  SendCommonEvent(event);
}

void BIManager::LoadFromLocal() {
  if (!Preferences::Has(kBackup)) return;
  try {
    // The backup is a run of one-event batches and decodes as one CSendEvents. Its events then go
    // through SendEvent, which encodes them singly again and applies the queue limit.
    const auto backup = Protocol::Decode("CSendEvents", FromBase64(Preferences::GetText(kBackup)));
    for (auto& event : static_cast<Protocol::CSendEvents&>(*backup).bi_events())
      SendEvent(event.payload_type(), event.payload());
  } catch (const std::exception& error) {
    Log::Error("{0} can't be read and is dropped: {1}", kBackup, error.what());
    Preferences::Delete(kBackup);
  }
}

BIManager::Batch BIManager::TakeBatch() {
  Batch batch;
  {
    std::lock_guard lock(queueLock_);
    if (queue_.empty()) return nullptr;
    batch = std::make_shared<Protocol::CSendEvents>();
    for (; !queue_.empty() && batch->bi_events_size() < kBatchSize; queue_.pop_front())
      batch->MergeFromString(queue_.front());
    // The saved backup still holds the events just taken, so it has to be written anew.
    dirty_ = true;
    overflowing_ = false;
  }
  // Stamping happens outside the lock because it runs the extra filler, which could deadlock here
  // if it queued an event.
  auto stamp = MakeStamp(userGroups_, extraFiller_);
  for (auto& event : *batch->mutable_bi_events()) {
    // The events of a batch differ only in this number, which counts on from batch to batch and
    // starts at 0 for each manager.
    stamp.set_sequence(sequence_++);
    *event.mutable_common() = stamp;
  }
  return batch;
}

// Time without a network uses up no attempt.
Task<> BIManager::SendWithRetry(Batch batch, int retries) {
  // Retries 1 to 5 wait 2, 4, 8, 16 and 32 seconds, 62 in all.
  if (retries > 0) co_await Seconds(1 << retries);
  while (!APIManager::Instance().HasNetwork()) co_await Seconds(1 << std::max(retries, 1));
  // Renewed on each attempt, while the stamps and sequence numbers stay as TakeBatch set them.
  batch->set_sent_at(Clock::UtcMs());
  // The lambda holds its own shared pointer, so the batch outlives this coroutine until the answer
  // comes.
  auto retry = [this, batch, retries] {
    // After the first attempt and five retries nothing is started any more, and the batch is let
    // go.
    if (retries < kMostRetries) Run(SendWithRetry(batch, retries + 1));
  };
  APIManager::Instance().Send(*batch, {this, &BIManager::LocalBackupImmediately}, {this, retry});
}
