// The half of the StorageManager that keeps the save in step with the server's.

#include "engine/core/Json.h"
#include "framework/text/Sha1.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/SDKEvents.h"
#include "sdk/save/SafetyCopy.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"

namespace {

constexpr std::size_t kSavesRemembered = 8;

std::string BoolText(bool value) { return value ? "True" : "False"; }

// After damage the server may have what the device has lost. An upload right after the copy has the same time.
bool IsLaterThanTheCopy(const ServerProfile& profile, int level) try {
  if (!SafetyCopy::goneBackTo) return false;
  const auto save = Json::Parse(profile.json);
  return save["StorageCommon"]["updatedAt"].Get<std::uint64_t>() >= *SafetyCopy::goneBackTo &&
         save["StorageHome"]["level"].Get<int>() >= level;
} catch (const JsonError&) {
  return false;
}

}  // namespace

void StorageManager::SetServer(ProfileServer* server) {
  server_ = server;
  CheckOwner();
}

void StorageManager::KeepInStep(float seconds) {
  if (!requesting_)
    for (auto& done : std::exchange(waitingFetches_, {})) GetOrCreateProfile(done);
  remoteTick_ += seconds;
  bool due = remoteTick_ > remoteInterval_ || storageChanges.uploadNow;
  if (due && !requesting_ && !conflict_ && remoteVersionAck_ < LocalVersion() && server_ && server_->HasNetwork() &&
      server_->HasLogin()) {
    remoteTick_ = 0;
    storageChanges.uploadNow = false;
    UploadProfile();
  }
}

// A save without a player can't belong to the one who is logged in.
void StorageManager::CheckOwner() {
  if (GetStorage<StorageCommon>().playerId == 0 && server_ && server_->HasLogin()) server_->OnTokenExpire();
}

ProfileServer::Answer StorageManager::Answer(ProfileServer::Answer answer) {
  return [self = Ref<StorageManager>(this), asked = playerChanges_,
          answer = std::move(answer)](const ProfileReply& reply) {
    constexpr int kUnknownError = 1;
    if (!self) return;
    if (self->playerChanges_ == asked)
      answer(reply);
    else
      answer({.error = kUnknownError, .errorName = "UnknownError", .message = "another player has logged in"});
  };
}

void StorageManager::GetOrCreateProfile(const Done& done) {
  if (!server_ || !server_->HasLogin()) return done(false);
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
  if (reply.error == ProfileReply::kNotExists) return CreateProfile(done);

  requesting_ = false;
  if (reply.error == ProfileReply::kVersionConflict && reply.profile)
    return OnServerProfileConfict(*reply.profile, done);
  if (!reply.error) remoteVersionSyn_ = remoteVersionAck_;  // what else was sent has never arrived
  done(!reply.error);
  if (!reply.error) EventBus::Send(ProfileFetchedEvent{});
}

// If only the reply is lost, the next conflict finds this save and knows it. The game may die before the reply, so the
// disk hears of the save first.
ServerProfile StorageManager::ProfileToSend() {
  ServerProfile profile{.json = ToJson(), .version = remoteVersionSyn_ = LocalVersion()};
  const auto digest = Sha1::HashEx(profile.json);
  sentSaves_ = digest + sentSaves_.substr(0, (kSavesRemembered - 1) * digest.size());
  SaveToLocal();
  return profile;
}

void StorageManager::CreateProfile(const Done& done) {
  const auto profile = ProfileToSend();
  SendCommonGameEvent(CommonGameEventType::ProfileCreateStart);
  server_->CreateProfile(profile, Answer([this, done](auto& reply) { OnCreated(reply, done); }));
}

void StorageManager::OnCreated(const ProfileReply& reply, const Done& done) {
  requesting_ = false;
  if (reply.error) {
    SendCommonGameEvent(CommonGameEventType::ProfileCreateFailure, {reply.errorName, reply.message});
    Log::Error("create profile failed errno = {0} errmsg = {1}", reply.error, reply.message);
    return done(false);
  }
  SendCommonGameEvent(CommonGameEventType::ProfileCreateSuccess);
  Log::Note("create profile success");
  remoteVersionAck_ = remoteVersionSyn_;
  done(true);
  EventBus::Send(ProfileCreatedEvent{});
}

void StorageManager::UploadProfile() {
  // After an upload without a reply the server first tells what it holds. So at most one version is ever in doubt.
  if (remoteVersionAck_ < remoteVersionSyn_)
    return GetOrCreateProfile([](bool agreed) { storageChanges.uploadNow |= agreed; });
  requesting_ = true;
  const auto profile = ProfileToSend();
  Log::Note("start upload profile : version {0}, {1} bytes", profile.version, profile.json.size());
  server_->UpdateProfile(profile, remoteVersionAck_, Answer([this](auto& reply) { OnUploaded(reply); }));
}

void StorageManager::OnUploaded(const ProfileReply& reply) {
  if (reply.error) Log::Note("upload profile error {0}   {1}", reply.errorName, reply.message);
  if (reply.error == ProfileReply::kNotExists)
    return CreateProfile(
        [](bool created) { Log::Note("create profile when upload not exists result: {0}", BoolText(created)); });

  requesting_ = false;
  if (reply.error == ProfileReply::kVersionConflict && reply.profile) return OnServerProfileConfict(*reply.profile);
  // Another version than the one sent acknowledges nothing: above the device's own, it would stop all uploads.
  if (reply.error || !reply.profile || reply.profile->version != remoteVersionSyn_)
    return;  // the next upload tries again
  Log::Note("upload profile successs, version  = {0}", reply.profile->version);
  remoteVersionAck_ = remoteVersionSyn_;
}

void StorageManager::OnServerProfileConfict(const ServerProfile& profile, const Done& done) {
  Log::Warning(
      "profile conflict: remote_version={0} remote_version_ack={1} remote_version_local={2}, local_version={3} "
      "force={4}",
      profile.version, remoteVersionAck_, remoteVersionSyn_, LocalVersion(), BoolText(profile.force));
  if (done) std::exchange(resolved_, done)(false);  // who waited before waits for nothing
  if (profile.force) return ResolveProfileConfict(profile, true);

  // The server holds what this device sent it: a reply was lost, or an upload has arrived after its time. Its version
  // alone doesn't tell that, since another device may have counted as far.
  const bool isAgreed = profile.version == remoteVersionAck_;
  const bool isFromHere = sentSaves_.find(Sha1::HashEx(profile.json)) != std::string::npos;
  if (isAgreed || isFromHere) {
    if (isAgreed || profile.version == remoteVersionSyn_)
      remoteVersionAck_ = remoteVersionSyn_ = profile.version;
    else
      GetAheadOf(profile.version);
    conflict_.reset();
    return Resolved(true);
  }
  if (IsLaterThanTheCopy(profile, GetStorage<StorageHome>().level)) return ResolveProfileConfict(profile, true);
  conflict_ = profile;
  EventBus::Send(ProfileConflictEvent{profile});
  SendCommonGameEvent(CommonGameEventType::ProfileConflict,
                      {std::to_string(profile.version), std::to_string(remoteVersionAck_),
                       std::to_string(remoteVersionSyn_), std::to_string(LocalVersion()), BoolText(profile.force)});
}

void StorageManager::ResolveProfileConfict(const ServerProfile& profile, bool useServer) {
  if (useServer && !TakeSave(profile))
    return conflict_ ? EventBus::Send(ProfileConflictEvent{*conflict_}) : Resolved(false);  // the choice is still open
  if (!useServer) GetAheadOf(profile.version);
  conflict_.reset();
  SaveToLocal();
  if (useServer) {
    SafetyCopy::goneBackTo.reset();
    TellRebuild();
    bool clear = GetStorage<StorageCommon>().playerId == 0;
    EventBus::Send(ProfileReplacedEvent{clear});
    SendCommonGameEvent(CommonGameEventType::ProfileReplaced, {BoolText(clear)});
  }
  EventBus::Send(ProfileResolvedEvent{useServer});
  SendCommonGameEvent(CommonGameEventType::ProfileConflictResolved, {BoolText(useServer)});
  Resolved(true);
}

void StorageManager::ResolveProfileConfictWithServer() {
  if (auto profile = conflict_) ResolveProfileConfict(*profile, true);
}

void StorageManager::ForgetServerSave() {
  ++playerChanges_;
  remoteVersionAck_ = remoteVersionSyn_ = 0;
  sentSaves_.clear();
  conflict_.reset();
  Resolved(false);
}

// The next upload replaces the server's save.
void StorageManager::GetAheadOf(std::uint64_t serverVersion) {
  remoteVersionAck_ = remoteVersionSyn_ = serverVersion;
  storageChanges.localVersion = std::max(LocalVersion(), serverVersion + 1);
}

void StorageManager::Resolved(bool agreed) { std::exchange(resolved_, {})(agreed); }
