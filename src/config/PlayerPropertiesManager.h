#pragma once
// PlayerPropertiesManager keeps what the server knows of the player up to date, in both directions, and estimates
// whether this is somebody who buys: by what was paid, by the campaign that brought them, or by the phone's
// predictions.

#include "framework/Singleton.h"
#include "protocol/Protocol.h"

namespace WrenlyU3DSDK::Network::API::Protocol {
class Personas;
}

enum class PlayerPurchaseType { UNKNOWN, PAID, HIGH_POSSIBILITY_TO_PAY, LOW_POSSIBILITY_TO_PAY, NO_POSSIBILITY_TO_PAY };

class PlayerPropertiesManager : public Manager<PlayerPropertiesManager> {
 public:
  void Init();                                // from then on it goes on by itself, every few minutes
  void Sync(Callback<void(bool)> done = {});  // fetches the server's record; false at once while it does already
  void Upload();

  // The last that came, also in an earlier run.
  const Protocol::Personas& PlayerProperties() const { return *personas_; }
  bool IsInitialized() const { return isInitialized_; }  // one has come in this run
  PlayerPurchaseType PurchaseType() const { return type_; }

 protected:
  void Awake() override;

 private:
  void Refresh();
  void FetchPlayerPurchaseType();
  void TakeMarketingOverride(const std::string& campaigns);

  std::shared_ptr<Protocol::Personas> personas_;
  PlayerPurchaseType type_ = PlayerPurchaseType::UNKNOWN;
  bool isSyncing_ = false, isInitialized_ = false;
};
