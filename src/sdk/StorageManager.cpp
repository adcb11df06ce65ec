/*
 * Holds the player's save, writes it to the device and brings it into line with the server. Four
 * versions steer this: the local one rises with changes, savedVersion_ is on the device,
 * remoteVersionAck_ is known to be on the server and remoteVersionSyn_ was sent last. Update saves
 * and uploads when the local version is ahead, with requesting_ keeping requests apart. A server
 * version that this device doesn't know becomes a conflict, which holds back uploads until
 * ResolveProfileConfict settles it.
 */
#include "sdk/StorageManager.h"

#include "engine/Json.h"
#include "engine/Preferences.h"
#include "platform/AttributionPlugin.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/DeviceHelper.h"
#include "sdk/SDKEvents.h"
#include "sdk/Utils.h"
#include "sdk/WrenlyNativeBridge.h"
#include "sdk/storage/StorageASMR.h"
#include "sdk/storage/StorageAd.h"
#include "sdk/storage/StorageBaseAsmr.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageDecoration.h"
#include "sdk/storage/StorageGlobal.h"
#include "sdk/storage/StorageHome.h"
#include "sdk/storage/StorageMerge.h"
#include "sdk/storage/StorageMiniGameVersion.h"
#include "sdk/storage/StorageOrder.h"
#include "sdk/storage/StoragePlot.h"

// The root records, which the save names by their classes, in this order.
struct StorageManager::Save {
  StorageCommon common;
  StorageHome home;
  StorageMerge merge;
  StorageOrder order;
  StorageAd ad;
  StorageDecoration decoration;
  StorageGlobal global;
  StorageASMR asmr;
  StorageMiniGameVersion miniGameVersion;
  StoragePlot plot;
  StorageBaseAsmr baseAsmr;

  static Save& Only() {
    // Never destroyed, so it can still be used while the program ends.
    static auto* save = new Save;
    return *save;
  }
  static constexpr std::string_view kName = "save";
  static std::span<const Field> Fields() {
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Winvalid-offsetof"
// Pairs a member's name with its offset and its schema. Root searches this table, so a new root
// record needs an entry here besides its member.
#define ROOT(member) \
  { decltype(member)::kName, offsetof(Save, member), &GetSchema<decltype(member)> }
    static constexpr Field fields[] = {ROOT(common),     ROOT(home),   ROOT(merge), ROOT(order),           ROOT(ad),
                                       ROOT(decoration), ROOT(global), ROOT(asmr),  ROOT(miniGameVersion), ROOT(plot),
                                       ROOT(baseAsmr)};
#undef ROOT
#pragma GCC diagnostic pop
    return fields;
  }
};

namespace {

// Devices already hold saves under these keys. With another kStorage an existing save would not be
// found and the player would start afresh.
constexpr std::string_view kStorage = "StorageData", kDamagedStorage = "StorageDataDamaged",
                           kLocalVersion = "StorageVersion", kRemoteVersionAck = "RemoteStorageVersion",
                           kRemoteVersionSyn = "RemoteVersionLocal", kRunOnce = "RunOnce";

// A missing key counts as 0. If there is no number to get, value() throws, and ReadFromLocal then
// treats the save as damaged.
std::uint64_t ReadVersion(std::string_view key) {
  return Json(Utils::ReadFromLocal(key, "0")).TryGet<std::uint64_t>().value();
}

std::string BoolText(bool value) { return value ? "True" : "False"; }

}  // namespace

StorageManager::StorageManager() : save_(Save::Only()) {}

void StorageManager::InitImmediately() { ReadFromLocal(); }

// The pointer leads into save_ itself and has lost its type, so the caller must cast it to the
// very class that the name stands for.
void* StorageManager::Root(std::string_view name) {
  for (auto& field : Save::Fields())
    if (field.name == name) return reinterpret_cast<char*>(&save_) + field.offset;
  throw std::out_of_range("no root record is called " + std::string(name));
}

std::string StorageManager::ToJson() const { return WriteJson(save_); }

void StorageManager::FromJson(std::string_view json) {
  ReadJson(json, save_);
  TellRebuild();
}

void StorageManager::TellRebuild() {
  CheckOwner();
  onRebuild();
}

void StorageManager::Clear() { ClearStorage(save_); }

bool StorageManager::SaveToLocal(bool waitForDisk) {
  // Both are reset before the write, so a failed one isn't repeated each frame. While the local
  // version is ahead of savedVersion_, Update tries again after the next interval.
  storageChanges.saveNow = false;
  localTick_ = 0;
  // Read before updatedAt is set and put back afterwards. Otherwise saving version 12 would make
  // it 13, and the save would never catch up with itself.
  auto version = LocalVersion();
  save_.common.updatedAt = Clock::UtcMs();
  storageChanges.localVersion = version;  // the stamp is no change of its own

  Utils::SaveToLocal(kStorage, WriteJson(save_, {.nullMembers = false}));
  Utils::SaveToLocal(kLocalVersion, std::to_string(version));
  Utils::SaveToLocal(kRemoteVersionAck, std::to_string(remoteVersionAck_));
  Utils::SaveToLocal(kRemoteVersionSyn, std::to_string(remoteVersionSyn_));
  writeFailed_ = !(waitForDisk ? Preferences::FlushToDisk() : Preferences::Flush());
  if (writeFailed_) return false;
  // Moves only after a successful write, which also lets the next failure be told to the player
  // again.
  savedVersion_ = version;
  diskFullTold_ = false;
  return true;
}

void StorageManager::ReadFromLocal() {
  Clear();
  if (Preferences::Has(kStorage)) {
    try {
      ReadJson(Utils::ReadFromLocal(kStorage), save_);
      return SetVersions(ReadVersion(kLocalVersion), ReadVersion(kRemoteVersionAck), ReadVersion(kRemoteVersionSyn));
    } catch (const std::exception& error) {
      Log::Error("The save can't be read and is kept aside: {0}", error.what());
      // The next SaveToLocal overwrites kStorage, so the unreadable text has to move to a key of
      // its own first.
      Preferences::SetText(kDamagedStorage, Preferences::GetText(kStorage));
      // Reading may have filled some records before it failed.
      Clear();
    }
  }
  // A fresh save gets what a new player gets, and never counts as newer than the one that the server may have.
  Preferences::Delete(kRunOnce);
  // With all versions equal no upload is due until something changes.
  SetVersions(0, 0, 0);
}

void StorageManager::SetVersions(std::uint64_t local, std::uint64_t ack, std::uint64_t syn) {
  // The other members go back to their defaults, so wishes that concerned the former save don't
  // carry over.
  storageChanges = {.localVersion = local};
  savedVersion_ = local;
  remoteVersionAck_ = ack;
  remoteVersionSyn_ = syn;
}

bool StorageManager::RunOnce(const std::function<void()>& action) {
  if (Preferences::Has(kRunOnce)) return false;
  action();
  // Set after the action: if that throws, the next call tries again.
  Preferences::SetText(kRunOnce, "True");
  SaveToLocal();  // together with what the action did
  return true;
}

void StorageManager::ClearAll() {
  Preferences::DeleteAll();
  Clear();
  // Sends the emptied save down the path of a forced server save, so that listeners get the same
  // rebuild and events as for any other replacement.
  OnServerProfileConfict({.json = ToJson(), .force = true});
}

void StorageManager::SetLocalInterval(float seconds) {
  if (seconds > 0) localInterval_ = seconds;
}
void StorageManager::SetRemoteInterval(float seconds) {
  if (seconds > 0) remoteInterval_ = seconds;
}

void StorageManager::Update() {
  // Real time: a game that stands still is saved too.
  auto seconds = Clock::UnscaledDelta();
  localTick_ += seconds;
  if (storageChanges.saveNow || (localTick_ > localInterval_ && LocalVersion() > savedVersion_)) SaveToLocal();
  // The exchange sets the mark as it reads it, so a row of failed writes sends one event. A
  // successful write clears the mark.
  if (writeFailed_ && !std::exchange(diskFullTold_, true)) EventBus::Send(DiskFullEvent{});

  // The list is emptied before the loop, because the first fetch may occupy the line and the
  // others then put themselves back into it.
  if (!requesting_)
    for (auto& done : std::exchange(waitingFetches_, {})) GetOrCreateProfile(done);
  remoteTick_ += seconds;
  bool due = remoteTick_ > remoteInterval_ || storageChanges.uploadNow;
  // With 5 acknowledged and 7 local an upload is due, with 7 and 7 it isn't. The tick and
  // uploadNow are reset only when one starts, so an upload held up by a missing network goes out
  // as soon as it can.
  if (due && !requesting_ && !conflict_ && remoteVersionAck_ < LocalVersion() && server_ && server_->HasNetwork() &&
      server_->HasLogin()) {
    remoteTick_ = 0;
    storageChanges.uploadNow = false;
    UploadProfile();
  }

  refreshTick_ += seconds;
  if (refreshTick_ > refreshInterval_) {
    refreshTick_ = 0;
    // The waits grow because values such as the plugin's may arrive some time after the start. A
    // wait of 32 becomes 64 and then stays.
    if (refreshInterval_ < 64) refreshInterval_ *= 2;
    UpdateStorageCommon();
  }
}

void StorageManager::OnPause(bool paused) {
  if (paused) SaveToLocal();
}
void StorageManager::OnQuit() { SaveToLocal(); }
void StorageManager::OnDestroy() {
  if (LocalVersion() > savedVersion_) SaveToLocal();  // what others have changed while they ended
}

void StorageManager::SetServer(ProfileServer* server) {
  server_ = server;
  CheckOwner();
}

// A save without a player can't belong to the one who is logged in.
void StorageManager::CheckOwner() {
  if (save_.common.playerId == 0 && server_ && server_->HasLogin()) server_->OnTokenExpire();
}

// The handlers use this, so a reply that comes after the manager is gone must not reach them.
ProfileServer::Answer StorageManager::Answer(ProfileServer::Answer answer) {
  return [self = Ref<StorageManager>(this), answer = std::move(answer)](const ProfileReply& reply) {
    if (self) answer(reply);
  };
}

void StorageManager::GetOrCreateProfile(const Done& done) {
  if (!server_ || !server_->HasLogin()) return done(false);
  // Update starts the waiting ones once the running request has ended.
  if (requesting_) return waitingFetches_.push_back(done);  // or two versions would be in doubt at once
  requesting_ = true;
  SendCommonGameEvent(CommonGameEventType::ProfileGetStart);
  server_->GetProfile(remoteVersionAck_, Answer([this, done](auto& reply) { OnFetched(reply, done); }));
}

void StorageManager::OnFetched(const ProfileReply& reply, const Done& done) {
  if (reply.error)
    SendCommonGameEvent(CommonGameEventType::ProfileGetFailure, {reply.errorName, reply.message});
  else
    SendCommonGameEvent(CommonGameEventType::ProfileGetSucess);
  // requesting_ stays set, since the creation follows as part of the same exchange; OnCreated
  // clears it.
  if (reply.error == ProfileReply::kNotExists) return CreateProfile(done);

  // Cleared before done is called, which may itself start a request.
  requesting_ = false;
  if (reply.error == ProfileReply::kVersionConflict && reply.profile)
    return OnServerProfileConfict(*reply.profile, done);
  // With 5 acknowledged and 8 sent, an agreeing reply means that the server still has 5. Setting
  // both to 5 lets UploadProfile send again.
  if (!reply.error) remoteVersionSyn_ = remoteVersionAck_;  // what else was sent has never arrived
  done(!reply.error);
  if (!reply.error) EventBus::Send(ProfileFetchedEvent{});
}

void StorageManager::CreateProfile(const Done& done) {
  // If only the reply is lost, the next conflict finds this version and knows it.
  auto version = remoteVersionSyn_ = LocalVersion();
  SendCommonGameEvent(CommonGameEventType::ProfileCreateStart);
  server_->CreateProfile({.json = ToJson(), .version = version},
                         Answer([this, version, done](auto& reply) { OnCreated(reply, version, done); }));
  // Also stores remoteVersionSyn_, so that even after a restart a version whose reply was lost is
  // recognised as this device's own.
  SaveToLocal();
}

void StorageManager::OnCreated(const ProfileReply& reply, std::uint64_t version, const Done& done) {
  requesting_ = false;
  if (reply.error) {
    SendCommonGameEvent(CommonGameEventType::ProfileCreateFailure, {reply.errorName, reply.message});
    Log::Error("create profile failed errno = {0} errmsg = {1}", reply.error, reply.message);
    return done(false);
  }
  SendCommonGameEvent(CommonGameEventType::ProfileCreateSuccess);
  Log::Note("create profile success");
  // The version that was sent, not the local one, which may have risen meanwhile; those changes
  // still have to be uploaded.
  remoteVersionAck_ = version;
  done(true);
  EventBus::Send(ProfileCreatedEvent{});
}

void StorageManager::UploadProfile() {
  // After an upload without a reply the server first tells what it holds. So at most one version is ever in doubt.
  if (remoteVersionAck_ < remoteVersionSyn_)
    return GetOrCreateProfile([](bool agreed) { storageChanges.uploadNow |= agreed; });
  requesting_ = true;
  ServerProfile profile{.json = ToJson(), .version = remoteVersionSyn_ = LocalVersion()};
  Log::Note("start upload profile : version {0}, {1} bytes", profile.version, profile.json.size());
  server_->UpdateProfile(profile, remoteVersionAck_, Answer([this](auto& reply) { OnUploaded(reply); }));
  SaveToLocal();
}

void StorageManager::OnUploaded(const ProfileReply& reply) {
  if (reply.error) Log::Note("upload profile error {0}   {1}", reply.errorName, reply.message);
  if (reply.error == ProfileReply::kNotExists)
    return CreateProfile(
        [](bool created) { Log::Note("create profile when upload not exists result: {0}", BoolText(created)); });

  requesting_ = false;
  if (reply.error == ProfileReply::kVersionConflict && reply.profile) return OnServerProfileConfict(*reply.profile);
  // remoteVersionSyn_ stays ahead of the acknowledged version, which is how UploadProfile knows
  // that it must ask first.
  if (reply.error || !reply.profile) return;  // the next upload tries again
  Log::Note("upload profile successs, version  = {0}", reply.profile->version);
  remoteVersionAck_ = std::max(remoteVersionAck_, reply.profile->version);
}

void StorageManager::OnServerProfileConfict(const ServerProfile& profile, const Done& done) {
  Log::Warning(
      "profile conflict: remote_version={0} remote_version_ack={1} remote_version_local={2}, local_version={3} "
      "force={4}",
      profile.version, remoteVersionAck_, remoteVersionSyn_, LocalVersion(), BoolText(profile.force));
  // The new callback waits in resolved_ until Resolved is called, which for an open conflict may
  // be much later.
  if (done) std::exchange(resolved_, done)(false);  // who waited before waits for nothing
  if (profile.force) return ResolveProfileConfict(profile, true);

  // With 5 acknowledged and 8 sent, a server at 8 has received the upload and one at 5 has not.
  // Either way its version becomes the common ground.
  if (profile.version == remoteVersionAck_ || profile.version == remoteVersionSyn_) {
    // The server holds what this device sent it; at most a reply was lost.
    remoteVersionAck_ = remoteVersionSyn_ = profile.version;
    conflict_.reset();
    return Resolved(true);
  }
  // Stored before the event goes out, since a listener may answer at once through
  // ResolveProfileConfictWithServer.
  conflict_ = profile;
  EventBus::Send(ProfileConflictEvent{profile});
  SendCommonGameEvent(CommonGameEventType::ProfileConflict,
                      {std::to_string(profile.version), std::to_string(remoteVersionAck_),
                       std::to_string(remoteVersionSyn_), std::to_string(LocalVersion()), BoolText(profile.force)});
}

void StorageManager::ResolveProfileConfict(const ServerProfile& profile, bool useServer) {
  if (useServer && !TakeSave(profile))
    return conflict_ ? EventBus::Send(ProfileConflictEvent{*conflict_}) : Resolved(false);  // the choice is still open
  if (!useServer) {
    // The device's save wins, but the server's version becomes the acknowledged one, which
    // UploadProfile passes along as the base of the next upload.
    remoteVersionAck_ = remoteVersionSyn_ = profile.version;
    // Uploads need a local version above the acknowledged one. With the server at 12 and the
    // device at 9, the local version becomes 13; one of 20 would stay.
    if (profile.version >= LocalVersion()) storageChanges.localVersion = profile.version + 1;
  }
  conflict_.reset();
  SaveToLocal();
  if (useServer) {
    TellRebuild();
    bool clear = save_.common.playerId == 0;
    EventBus::Send(ProfileReplacedEvent{clear});
    SendCommonGameEvent(CommonGameEventType::ProfileReplaced, {BoolText(clear)});
  }
  EventBus::Send(ProfileResolvedEvent{useServer});
  SendCommonGameEvent(CommonGameEventType::ProfileConflictResolved, {BoolText(useServer)});
  Resolved(true);
}

void StorageManager::ResolveProfileConfictWithServer() {
  // Works on a copy, because ResolveProfileConfict resets conflict_ while it still holds a
  // reference to its argument. Without a conflict nothing happens.
  if (auto profile = conflict_) ResolveProfileConfict(*profile, true);
}

bool StorageManager::TakeSave(const ServerProfile& profile) {
  Json json;
  try {
    json = Json::Parse(profile.json);
    if (!json.IsObject()) throw JsonError("it is no record");
    // A trial run into a throwaway save: a member that can't be read must show before Clear wipes
    // the real one.
    ReadJson(json, *std::make_unique<Save>());
  } catch (const JsonError& error) {
    Log::Error("The server's save can't be read, so this device's stays: {0}", error.what());
    return false;
  }
  // The token belongs to this device, while the server's save may come from another. If this
  // device has none, the server's value stays.
  auto pushToken = save_.common.firebaseInstanceId;
  Clear();
  ReadJson(json, save_);
  if (!pushToken().empty()) save_.common.firebaseInstanceId = pushToken;
  // Comes last, because the assignment above can raise the local version. With all versions equal,
  // the save just taken isn't uploaded again.
  SetVersions(profile.version, profile.version, profile.version);
  return true;
}

// Emptied before the call, so that a callback stored during it isn't lost.
void StorageManager::Resolved(bool agreed) { std::exchange(resolved_, {})(agreed); }

void StorageManager::UpdateStorageCommon() {
  auto& common = save_.common;
  // Fills gaps only: the first value known stays, and a refresh doesn't count as a change to the
  // save.
  auto fill = [](Stored<std::string>& member, const std::string& value) {
    if (member().empty()) member = value;
  };
  common.platform = DeviceHelper::GetPlatform();
  if (auto* plugin = AttributionPlugin::current) {
    if (common.adjustId().empty()) common.adjustId = plugin->GetTrackeeID();
    fill(common.inviteCode, plugin->GetInviteCode());
    fill(common.idfa, plugin->GetIdfa());
    if (common.playerId != 0) plugin->SetSessionParameter("playerId", std::to_string(common.playerId));
    if (!common.firebaseInstanceId().empty()) plugin->SetPushToken(common.firebaseInstanceId);
    if (auto attribution = plugin->GetAdjustAttribution()) {
      fill(common.marketing.tracker, attribution->TrackerName);
      fill(common.marketing.network, attribution->Network);
      fill(common.marketing.campaign, attribution->Campaign);
      fill(common.marketing.adGroup, attribution->Adgroup);
      fill(common.marketing.creative, attribution->Creative);
      fill(common.marketing.clickLabel, attribution->ClickLabel);
    }
  }
  fill(common.deviceType, DeviceHelper::GetDeviceType());
  fill(common.deviceModel, DeviceHelper::GetDeviceModel());
  fill(common.deviceMemory, std::to_string(DeviceHelper::GetTotalMemory()));

  auto version = std::to_string(WrenlyNativeBridge::GetVersionCode());
  // A save without a version is new and reports nothing. With "41" stored and "42" running, both
  // are sent before the new one replaces the old.
  if (!common.naviveVersion().empty() && common.naviveVersion != version) {
    EventBus::Send(NativeVersionChanged{common.naviveVersion, version});
    SendCommonGameEvent(CommonGameEventType::NativeVersionChanged, {common.naviveVersion, version});
  }
  common.naviveVersion = version;
}
