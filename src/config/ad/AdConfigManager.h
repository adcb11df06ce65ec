#pragma once
// AdConfigManager holds the rules of ads and offers: those that the server has for the player's group, or else the
// shipped ones. AdConfigHandle picks the player's rows.

#include "config/ad/AdConfigTables.h"
#include "config/hub/ConfigManagerBase.h"

class AdConfigManager : public ConfigManagerBase, public TableFamily, public Singleton<AdConfigManager> {
 public:
  AdConfigManager();
  ~AdConfigManager() override;

  Table<Ad::Common> CommonList{this, "common"};
  Table<Ad::Bonus> BonusList{this, "bonus"};
  Table<Ad::RVAd> RVAdList{this, "rvad"};
  Table<Ad::InterstitialAd> InterstitialAdList{this, "interstitialad"};
  Table<Ad::Global> GlobalList{this, "global"};

  std::string Guid() const override { return "config_ad"; }
  ::MetaData GetMetaDataDefault() const override { return {.VersionIOS = 27, .VersionAndroid = 27}; }
  bool HasGroup(int groupId) const override;
  void InitConfig(std::optional<::MetaData> metaData, const std::string& jsonData) override;
};
