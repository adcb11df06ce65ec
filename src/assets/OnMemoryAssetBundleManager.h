#pragma once
// OnMemoryAssetBundleManager keeps the open bundles. Each counts the loads that found it here; when a release brings
// the count below 1 the bundle is closed, and what was loaded from it lives on.

#include <memory>
#include <string>
#include <string_view>

#include "assets/versions/VersionInfo.h"
#include "engine/io/BundleFile.h"

class OnMemoryAssetBundleManager {
 public:
  void AddAssetBundle(std::shared_ptr<BundleFile> bundle, const AssetBundleInfo& info);
  std::shared_ptr<BundleFile> GetAssetBundle(std::string_view name);  // counts one more
  std::shared_ptr<BundleFile> Peek(std::string_view name) const;      // counts nothing
  bool CheckAssetBundleExists(std::string_view name) const { return Peek(name) != nullptr; }
  void Unload(std::string_view name, bool force);
  void Clear() { bundles_.clear(); }

 private:
  struct Open {
    std::shared_ptr<BundleFile> bundle;
    int references = 0;
  };
  std::map<std::string, Open, std::less<>> bundles_;
};
