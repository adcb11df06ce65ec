/*
 * Keeps the open bundles under their names. Adding one starts its count at 0, GetAssetBundle
 * raises it and Unload lowers it, so a bundle that nobody asked for again closes at the first
 * Unload. A second bundle of the same name is dropped, and the first keeps its count.
 */
#include "assets/OnMemoryAssetBundleManager.h"

void OnMemoryAssetBundleManager::AddAssetBundle(std::shared_ptr<BundleFile> bundle, const AssetBundleInfo& info) {
  if (!bundle) return;
  const auto& key = info.AssetBundleName.empty() ? bundle->Name() : info.AssetBundleName;
  if (!bundles_.try_emplace(key, Open{std::move(bundle)}).second)
    Log::Warning("AssetBundle '{0}' already exists in memory cache. Skipping add.", key);
}

std::shared_ptr<BundleFile> OnMemoryAssetBundleManager::GetAssetBundle(std::string_view name) {
  const auto found = bundles_.find(name);
  if (found == bundles_.end()) return nullptr;
  ++found->second.references;
  return found->second.bundle;
}

std::shared_ptr<BundleFile> OnMemoryAssetBundleManager::Peek(std::string_view name) const {
  const auto found = bundles_.find(name);
  return found != bundles_.end() ? found->second.bundle : nullptr;
}

void OnMemoryAssetBundleManager::Unload(std::string_view name, bool force) {
  const auto found = bundles_.find(name);
  if (found == bundles_.end()) return;
  --found->second.references;
  // Added and then found twice, a bundle has the count 2 and closes at the second release. Whoever
  // holds the shared pointer keeps the object alive beyond that.
  if (found->second.references < 1 || force) bundles_.erase(found);
}
