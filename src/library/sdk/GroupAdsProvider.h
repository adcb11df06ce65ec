#pragma once
// GroupAdsProvider asks several ad networks one after the other. The game has one, and asks it itself.
//   GroupAdsProvider networks;
//   networks.AddService(provider);
//   networks.PlayAds(unit);

#include "ads/mediation/IAdsProvider.h"

class GroupAdsProvider : public GroupServiceProvider<IAdsProvider> {
 public:
  // With the first member that can.
  bool PlayAds(const AdsUnitDefine& unit) const {
    for (auto& member : allService_) {
      const bool hasBegun = member->PlayAds(unit, "");
      if (hasBegun) return true;
    }
    return false;
  }
  bool IsAdsReady(AD_Type type) const {
    return std::ranges::any_of(allService_, [type](auto& member) { return member->IsAdsReady(type); });
  }
  void PreloadAds() const {
    for (auto& member : allService_) member->PreloadAds();
  }
};
