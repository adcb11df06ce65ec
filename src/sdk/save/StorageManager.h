#pragma once
// StorageManager keeps the player's save game, on the device and in step with the server. Features take their record
// from it, read it and change it:
//   auto& home = StorageManager::Instance().GetStorage<StorageHome>();
//   home.level = 5;
// A change is on disk after the local interval, one that is to be saved now after the next frame, and every one after
// SaveToLocal. The save is read when the manager is first used.

#include "framework/Singleton.h"
#include "sdk/save/ProfileServer.h"
#include "sdk/save/Stored.h"

class StorageManager : public Manager<StorageManager> {
 public:
  StorageManager();

  // A root record. It stays in its place; another save refills it. An unknown one throws std::out_of_range.
  template <class T> T& GetStorage() { return *static_cast<T*>(Root(T::kName)); }
  // A record that a later feature keeps beside the roots, under the name of its type. Only the feature knows of it. A
  // name that another record has throws std::logic_error.
  template <class T> T& OwnRecord() {
    auto make = [] { return std::shared_ptr<void>(std::make_shared<T>()); };
    return *static_cast<T*>(OwnRecord(T::kName, engine::GetSchema<T>(), make));
  }

  struct Record {
    void* value;
    const engine::Schema& schema;
  };
  std::vector<Record> Records();  // the roots, and the features' own that have been asked for

  std::string ToJson() const;
  void FromJson(std::string_view json);  // leaves what the text lacks, and counts nothing
  void Clear();                          // every root record
  // False when the device can't write, which DiskFullEvent tells once until it can again. Waiting for the disk takes
  // longer than a frame: it is for what a power cut must not take, such as goods that were paid for.
  bool SaveToLocal(bool waitForDisk = false);
  bool RunOnce(const std::function<void()>& action);  // true if this was the first time on this device
  void ClearAll();                                    // the save and everything else that the device keeps

  // In seconds, above 0.
  float LocalInterval() const { return localInterval_; }
  float RemoteInterval() const { return remoteInterval_; }
  void SetLocalInterval(float seconds);

  // The three counters of changes. The save is ahead of the server's while RemoteVersionACK is below LocalVersion.
  std::uint64_t LocalVersion() const { return storageChanges.localVersion; }
  std::uint64_t RemoteVersionACK() const { return remoteVersionAck_; }  // what the server is known to hold
  std::uint64_t RemoteVersionSYN() const { return remoteVersionSyn_; }  // what it holds if only the reply was lost

  // The server's side. Everything with a result tells it once: true when the device and the server agree.
  using Done = Callback<void(bool)>;
  void SetServer(ProfileServer* server);
  void GetOrCreateProfile(const Done& done);  // after the request that is under way
  void OnServerProfileConfict(const ServerProfile& profile, const Done& done = {});
  void ResolveProfileConfict(const ServerProfile& profile, bool useServer);
  void ResolveProfileConfictWithServer();
  bool InConflict() const { return conflict_.has_value(); }
  // For a login as another player: nothing is known of that one's save, so it is never replaced without asking.
  void ForgetServerSave();

  // What becomes known of the device only some time after the start. Runs by itself, ever more rarely.
  void UpdateStorageCommon();

  Event<> onRebuild;  // another save was read

 protected:
  void InitImmediately() override;
  void Update() override;
  void OnPause(bool paused) override;
  void OnQuit() override;
  void OnDestroy() override;

 private:
  void* Root(std::string_view name);
  void* OwnRecord(std::string_view name, const engine::Schema& schema, std::shared_ptr<void> (*make)());
  void ReadFromLocal();
  void TellRebuild();
  void SetVersions(std::uint64_t local, std::uint64_t ack, std::uint64_t syn);  // of another save than before
  bool TakeSave(const ServerProfile& profile);

  // In ProfileSync.cpp.
  void KeepInStep(float seconds);
  ProfileServer::Answer Answer(ProfileServer::Answer answer);  // that counts while this object lives
  void CheckOwner();
  void OnFetched(const ProfileReply& reply, const Done& done);
  ServerProfile ProfileToSend();
  void CreateProfile(const Done& done);
  void OnCreated(const ProfileReply& reply, const Done& done);
  void UploadProfile();
  void OnUploaded(const ProfileReply& reply);
  void GetAheadOf(std::uint64_t serverVersion);
  void Resolved(bool agreed);

  struct Save;
  Save& save_;  // stays for the whole run, so that records may be kept by reference
  float localInterval_ = 1, remoteInterval_ = 30, refreshInterval_ = 1;
  float localTick_ = 0, remoteTick_ = 0, refreshTick_ = 0;
  std::uint64_t savedVersion_ = 0, remoteVersionAck_ = 0, remoteVersionSyn_ = 0;
  bool writeFailed_ = false, diskFullTold_ = false;

  ProfileServer* server_ = nullptr;
  bool requesting_ = false;
  int playerChanges_ = 0;  // a reply to what was asked before the last of them is about another player's save
  std::string sentSaves_;  // the digests of the last few, which this save has grown from
  std::vector<Done> waitingFetches_;
  std::optional<ServerProfile> conflict_;  // waits for the player's choice
  Done resolved_;
};
extern template class Manager<StorageManager>;
