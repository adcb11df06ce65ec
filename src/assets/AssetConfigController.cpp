/*
 * Answers questions about the configured asset bundles: which ones come from outside, which belong
 * to the initial packet and at which address each is found. The lookups go through the list of one
 * group and compare lower-cased configured paths with the path as given, so callers must pass
 * lower case. Found bundles are returned as pointers into Paths, which hold only while that list
 * stays unchanged.
 */
#include "assets/AssetConfigController.h"

#include <set>

#include "engine/io/Assets.h"
#include "framework/SettingsAsset.h"

std::string BundleState::Address() const { return ToLower(PathAddress.empty() ? Path : PathAddress); }

std::vector<std::string> BundleGroup::GetBundlePaths(bool inside) const {
  std::vector<std::string> paths;
  // The two flags are opposites, so "not equal" picks the bundles from inside for true and those
  // from outside for false.
  for (auto& bundle : Paths)
    if (bundle.FromOutside != inside) paths.push_back(bundle.Path);
  return paths;
}

const BundleState* BundleGroup::Find(std::string_view path) const {
  // Cuts the last three characters without looking at them: "ui/shop.ab" becomes "ui/shop". The
  // min keeps a shorter path from wrapping below zero and leaves an empty name.
  const auto name = path.substr(0, path.size() - std::min<std::size_t>(path.size(), 3));  // without ".ab"
  const auto found = std::ranges::find_if(Paths, [&](auto& bundle) { return ToLower(bundle.Path) == name; });
  return found != Paths.end() ? &*found : nullptr;
}

std::string BundleGroup::GetPathAddress(std::string_view path) const {
  const auto* bundle = Find(path);
  return bundle ? bundle->Address() : "";
}

bool BundleGroup::IsInInitialPacket(std::string_view path) const {
  const auto* bundle = Find(path);
  return bundle && bundle->InInitialPacket;
}

// Maps the lower-case path to the address. emplace stands last in the condition, so only bundles
// that pass both filters are entered, and two of those whose paths differ just in case make it
// throw.
std::map<std::string, std::string> BundleGroup::GetInInitialPacketPaths(bool inside) const {
  std::map<std::string, std::string> paths;
  for (auto& bundle : Paths)
    if (bundle.InInitialPacket && bundle.FromOutside != inside &&
        !paths.emplace(ToLower(bundle.Path), bundle.Address()).second)
      throw std::invalid_argument("the bundle " + bundle.Path + " stands twice in group " + GroupName);
  return paths;
}

std::vector<BundleState> BundleGroup::GetOutsideBundles() const {
  std::vector<BundleState> bundles;
  std::ranges::copy_if(Paths, std::back_inserter(bundles), &BundleState::FromOutside);
  return bundles;
}

std::vector<BundleState> BundleGroup::GetInInitialPacketOutsideBundles() const {
  auto bundles = GetOutsideBundles();
  // Works on the copies from GetOutsideBundles, so the group itself keeps its bundles.
  std::erase_if(bundles, [](auto& bundle) { return !bundle.InInitialPacket; });
  return bundles;
}

const BundleState* BundleGroup::GetBundleByPathOutside(std::string_view path) const {
  // Here the ending is added to the configured path instead of being cut from the given one, so a
  // path without ".ab" finds nothing.
  const auto found =
      std::ranges::find_if(Paths, [&](auto& bundle) { return ToLower(bundle.PathOutside) + ".ab" == path; });
  return found != Paths.end() ? &*found : nullptr;
}

AssetConfigController& AssetConfigController::Instance() {
  return SettingsAsset<AssetConfigController>("Settings/AssetConfigController");
}

bool AssetConfigController::IsPathsNoRepetition() const {
  // One set serves all groups, so a path that stands in two groups counts as repeated too. The
  // views point into Groups, which outlives the set.
  std::set<std::string_view> paths;
  for (auto& group : Groups)
    for (auto& bundle : group.Paths)
      if (!paths.insert(bundle.Path).second) return false;
  return true;
}
