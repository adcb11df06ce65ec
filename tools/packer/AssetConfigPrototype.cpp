/*
 * Expands the groups of a prototype into bundles, one for each folder that a pattern matches, and
 * writes them over the groups in the settings. FoldersOf does the matching; Modify fills in paths
 * and addresses and gathers the bundles by folder, so that a folder appears once in a group.
 * Without includeOutside, the outside bundles already in the settings are carried over instead of
 * being made anew.
 */
#include "AssetConfigPrototype.h"

#include <algorithm>
#include <map>
#include <regex>
#include <set>
#include <stdexcept>

#include "assets/FilePathTools.h"
#include "engine/io/Assets.h"

namespace {

// The folders of the content that a pattern names, each with its path below the folder in which it was looked for.
std::map<std::string, std::string> FoldersOf(std::string pattern, const Content& content) {
  const auto mark = pattern.find("\\/");
  // A "\/" past the start lets the last part match across several folders: "Art\/.*" finds
  // "Art/a/b", which "Art/.*" does not.
  const bool deep = mark != pattern.npos && mark != 0;
  for (auto at = mark; at != pattern.npos; at = pattern.find("\\/")) pattern.erase(at, 1);
  const std::string searched(FilePathTools::GetDirectoryPath(pattern));
  const std::regex wanted(std::string(FilePathTools::GetFileName(pattern)), std::regex::icase);
  std::map<std::string, std::string> folders;
  for (auto& [folder, sources] : content.folders) {
    if (!folder.starts_with(searched)) continue;
    const auto below = folder.substr(searched.size());
    if ((deep || below.find('/') == below.npos) && std::regex_match(below, wanted)) folders[folder] = below;
  }
  return folders;
}

}  // namespace

void AssetConfigPrototype::Modify(AssetConfigController& settings, const Content& content, bool includeOutside) const {
  const std::set<std::string> activities(settings.ActivityResPaths.begin(), settings.ActivityResPaths.end());
  if (settings.Groups.size() < Groups.size()) settings.Groups.resize(Groups.size());
  for (std::size_t i = 0; i < Groups.size(); ++i) {
    auto made = Groups[i];
    made.Paths.clear();
    std::map<std::string, BundleState> bundles;
    std::set<std::string> addresses;
    // Has to be read before Groups[i] is overwritten at the end of the pass. A fresh bundle for
    // the same folder replaces the one kept.
    if (!includeOutside)
      for (auto& bundle : settings.Groups[i].GetOutsideBundles()) bundles[bundle.Path] = bundle;

    // What comes with the game stands last and so counts for a folder that several patterns name.
    auto patterns = Groups[i].Paths;
    std::stable_partition(patterns.begin(), patterns.end(), [](auto& pattern) { return !pattern.InInitialPacket; });
    for (auto& pattern : patterns) {
      if (pattern.FromOutside && !includeOutside) continue;
      for (auto& [folder, below] : FoldersOf(pattern.Path, content)) {
        if (activities.contains(folder)) continue;
        auto bundle = pattern;
        bundle.Path = folder;
        if (const auto place = bundle.PathOutside.find("{0}"); place != std::string::npos)
          bundle.PathOutside.replace(place, 3, ToLower(below));
        bundle.PathAddress = bundle.Path;
        // The rules run in order, each on what the one before has left.
        for (auto& rule : Replacements)
          bundle.PathAddress = std::regex_replace(bundle.PathAddress, std::regex(rule.original), rule.replacement);
        // A folder may come again from a later pattern with the same address; it is an error only
        // when the address belongs to another folder.
        if (!addresses.insert(bundle.PathAddress).second && !bundles.contains(bundle.Path))
          throw std::runtime_error("Duplicate PathAddress: " + bundle.PathAddress);
        bundles[bundle.Path] = bundle;
      }
    }
    for (auto& [path, bundle] : bundles) made.Paths.push_back(bundle);
    settings.Groups[i] = made;
  }
}
