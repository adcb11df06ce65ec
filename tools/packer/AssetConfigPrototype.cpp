#include "AssetConfigPrototype.h"

#include <algorithm>
#include <map>
#include <regex>
#include <set>
#include <stdexcept>

#include "assets/FilePathTools.h"
#include "engine/Assets.h"

namespace {

// The folders below the content that a pattern names, and the folder in which they were looked for.
std::vector<std::string> FoldersOf(const std::string& pattern, const std::string& content, std::string& searched) {
  const auto mark = pattern.find("\\/");
  if (mark == pattern.npos || mark == 0) {
    searched = FilePathTools::NormalizeDirectory(content + "/" + std::string(FilePathTools::GetDirectoryName(pattern)));
    if (!std::filesystem::exists(searched)) return {};
    return FilePathTools::GetDirectories(searched, "^" + std::string(FilePathTools::GetFileName(pattern)) + "$");
  }
  auto plain = pattern.substr(0, pattern.rfind('/'));
  for (auto at = plain.find("\\/"); at != plain.npos; at = plain.find("\\/")) plain.erase(at, 1);
  if (plain.ends_with('\\')) plain.pop_back();
  searched = FilePathTools::NormalizeDirectory(content + "/" + plain);
  if (!std::filesystem::exists(searched)) return {};
  return FilePathTools::GetDirectoriesEx(searched, "/" + pattern + "$", true);
}

bool HoldsFiles(const std::string& folder) { return !FilePathTools::GetFiles(folder, "^[^.]").empty(); }

}  // namespace

void AssetConfigPrototype::Modify(AssetConfigController& settings, const std::string& content,
                                  bool includeOutside) const {
  const std::set<std::string> activities(settings.ActivityResPaths.begin(), settings.ActivityResPaths.end());
  if (settings.Groups.size() < Groups.size()) settings.Groups.resize(Groups.size());
  for (std::size_t i = 0; i < Groups.size(); ++i) {
    auto made = Groups[i];
    made.Paths.clear();
    std::map<std::string, BundleState> bundles;
    std::set<std::string> addresses;
    if (!includeOutside)
      for (auto& bundle : settings.Groups[i].GetOutsideBundles()) bundles[bundle.Path] = bundle;

    // What comes with the game stands last and so counts for a folder that several patterns name.
    auto patterns = Groups[i].Paths;
    std::ranges::stable_partition(patterns, [](auto& pattern) { return !pattern.InInitialPacket; });
    for (auto& pattern : patterns) {
      if (pattern.FromOutside && !includeOutside) continue;
      std::string searched;
      for (auto& folder : FoldersOf(pattern.Path, content, searched)) {
        auto bundle = pattern;
        bundle.Path = folder.substr(content.size() + 1);
        if (activities.contains(bundle.Path) || !HoldsFiles(folder)) continue;
        if (const auto place = bundle.PathOutside.find("{0}"); place != std::string::npos)
          bundle.PathOutside.replace(place, 3, ToLower(folder.substr(searched.size())));
        bundle.PathAddress = bundle.Path;
        for (auto& rule : Replacements)
          bundle.PathAddress = std::regex_replace(bundle.PathAddress, std::regex(rule.original), rule.replacement);
        if (!addresses.insert(bundle.PathAddress).second && !bundles.contains(bundle.Path))
          throw std::runtime_error("Duplicate PathAddress: " + bundle.PathAddress);
        bundles[bundle.Path] = bundle;
      }
    }
    for (auto& [path, bundle] : bundles) made.Paths.push_back(bundle);
    settings.Groups[i] = made;
  }
}
