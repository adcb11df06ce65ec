#pragma once
// AdRemoteConfigLogic refreshes the hub's configuration while the game runs: after a minute, then ever more rarely, in
// the end every five minutes.

#include "config/hub/ConfigHubManager.h"

class AdRemoteConfigLogic : public Manager<AdRemoteConfigLogic> {
 public:
  void Init() {  // begins anew
    requestIndex_ = 1;
    lastRequest_ = Clock::RealTime();
    timer_.Cancel();
    timer_ = Every(kRequestTime + 1, {this, &AdRemoteConfigLogic::Tick}, kRequestTime);
  }

 private:
  static constexpr int kRequestTime = 60, kRequestMaxIndex = 5;

  void Tick() {
    if (std::round(Clock::RealTime() - lastRequest_) < kRequestTime * requestIndex_) return;
    lastRequest_ = Clock::RealTime();
    requestIndex_ = std::min(requestIndex_ + 1, kRequestMaxIndex);
    ConfigHubManager::Instance().UpdateRemoteConfig(false);
  }

  RepeatHandle timer_;
  int requestIndex_ = 1;
  double lastRequest_ = 0;
};
