#pragma once
// BIManager is where every event for the analytics ends up. Events wait in a queue that outlasts a restart and go to
// the server in batches, each stamped with player and device as they are then. The game's own events come through
// GameBIManager, those of the services below through SendCommonGameEvent.
//   BIManager::Instance().SendException(std::current_exception(), "CClaimMail");

#include <atomic>
#include <deque>
#include <exception>
#include <mutex>

#include "framework/Singleton.h"
#include "net/SessionState.h"
#include "protocol/Protocol.h"
#include "sdk/CommonGameEvent.h"

class BIManager : public Manager<BIManager> {
 public:
  using Params = std::vector<std::string>;
  using Texts = std::map<std::string, std::string>;

  void SendEvent(const std::string& payloadType, const std::string& payload);  // from any thread
  void SendEvent(const Protocol::Message& payload);
  void SendEventImmediately(const Protocol::Message& payload);  // past the queue; dropped when that fails

  // The services' events. Their numbers are those of BiEventCommon in protocol/bi.proto.
  void SendCommonEvent(const Protocol::Message& event);
  void SendCommonGameEvent(CommonGameEventType type, const Params& params = {});
  void SendCommonOpsEvent(const std::string& eventType, const std::string& eventId, int action,
                          const Params& params = {});
  void SendCommonMonetizationAdEvent(int type, const std::string& placement, int reason, const Params& params = {});
  void SendCommonMonetizationIAPEvent(int type, const std::string& placement, int reason, const std::string& productId,
                                      const std::string& transactionId, const Params& params = {});
  void SendDebugEvent(const Texts& infos);
  void SendErrorEvent(const Protocol::Message& errorEvent);  // eleven in ten seconds at most
  // With up to four errors nested in it. The protocol is the request that was being handled.
  void SendException(std::exception_ptr error, std::string_view protocol = {}, int depth = 0);

  void LocalBackupImmediately();
  void SetUserGroupDic(Texts groups) { userGroups_ = std::move(groups); }  // in place of the configuration's
  void SetCommonExtraFiller(Callback<void(Texts&)> filler);

 protected:
  void InitImmediately() override;
  void Update() override;
  void OnFocus(bool focused) override;
  void OnPause(bool paused) override;

 private:
  using Batch = std::shared_ptr<Protocol::CSendEvents>;

  void SendFlag(CommonGameEventType type, const std::string& name, bool value);
  void TickSession();
  void LoadFromLocal();
  Batch TakeBatch();
  Task<> SendWithRetry(Batch batch, int retries);

  std::mutex queueLock_;
  std::deque<std::string> queue_;    // each an encoded batch of one event, so that any run of them is a batch too
  bool overflowing_ = false;         // and the log has been told
  std::atomic<bool> dirty_ = false;  // the backup is behind

  SessionState session_;
  float sessionTimer_ = 0, backupTimer_ = 0, sendTimer_ = 0;
  std::uint64_t sequence_ = 0;
  std::int64_t errorWindow_ = 0, errorsInWindow_ = 0;
  std::optional<Texts> userGroups_;
  Callback<void(Texts&)> extraFiller_;
};
