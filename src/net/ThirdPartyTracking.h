#pragma once
// ThirdPartyTracking tells outside services of the few events that its settings name. Names match whatever their case
// and underscores: "GAME_EVENT_PASS_LV5" is "GameEventPassLv5".
//   ThirdPartyTracking::Instance().ThirdPartyTrack("purchase");

#include "engine/core/Json.h"
#include "framework/Singleton.h"

struct ThirdPartyTrackingConfig {
  std::string eventName;
  bool enableAdjust = false, enableFirebase = false, enableFacebook = false;
  std::string adjustEventToken;
  FIELDS(ThirdPartyTrackingConfig, eventName, enableAdjust, enableFirebase, enableFacebook, adjustEventToken)
};

class ThirdPartyTracking : public Singleton<ThirdPartyTracking> {
 public:
  ThirdPartyTracking();

  const ThirdPartyTrackingConfig* GetThirdPartyTrackingConfig(std::string_view event) const;
  void ThirdPartyTrack(const std::string& event, const Json& parameters = {}) const;
  // Reports a purchase of the first days, once all that the player has paid has reached the threshold. In US cents; the
  // save counts this purchase already.
  void TrackIAPLTV(const std::string& event, std::uint64_t revenue, std::uint64_t threshold, int days) const;

 private:
  std::unordered_map<std::string, ThirdPartyTrackingConfig> rows_;
};
