#pragma once
// Packer turns the content into bundles, one a folder and one for each atlas, with the version file that lists them and
// the settings of the game.

#include <set>

#include "Content.h"
#include "assets/AssetConfigController.h"
#include "assets/AtlasConfigController.h"
#include "assets/versions/VersionInfo.h"
#include "engine/scene/Template.h"

class Packer {
 public:
  Packer(const std::string& content, Audience audience);

  // A bundle whose files have not changed stays as it is. Players get no notes on what was packed.
  void Pack(const std::string& shipped);
  // What a resource server offers: the packed bundles, all compressed, and their version file.
  void Publish(const std::string& shipped, const std::string& server);
  void Show(const std::string& atlas, const std::string& png) const;
  void Hear(const std::string& name, const std::string& target) const;

 private:
  struct Packed {
    std::string recipe;  // a sum over everything that it was made of
    AssetBundleInfo info;
    FIELDS(Packed, recipe, info)
  };
  using PackedBundles = std::map<std::string, Packed>;  // by folder

  template <class T> void TakeSettings(std::string_view name, T& value);
  void GiveEachAtlasAFolder();
  void FindAssets();
  std::set<std::string> DependenciesOf(const std::string& xml) const;
  void PackBundle(const BundleState& bundle, const std::string& shipped, Packed& packed) const;
  VersionInfo ListBundles() const;
  void PackResources(const std::string& shipped) const;
  void RemoveOldBundles(const std::string& shipped) const;

  const Audience audience_;
  Content content_;
  std::shared_ptr<Look> look_;
  AssetConfigController settings_;
  AtlasConfigController index_;
  std::map<std::string, std::string> places_;  // the bundles of assets, by their short paths
  PackedBundles packed_;
};
