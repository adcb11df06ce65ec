/*
 * Gathers the patch names from a text list, one to a line, and logs each as not run.
 */
#include "assets/versions/IFixManager.h"

#include "assets/ResourcesManager.h"
#include "assets/versions/VersionManager.h"
#include "framework/text/StringUtils.h"

std::vector<std::string> IFixManager::Init() {
  std::vector<std::string> names;
  // Without the bundle or its list, the result is empty.
  if (!VersionManager::Instance().GetAssetBundleInfo("patches.ab").AssetBundleName.empty())
    if (const auto list = ResourcesManager::Instance().LoadResource<TextAsset>("Patches/patchlist"))
      for (auto name : StringUtils::Split(list->text, '\n'))
        if (!name.empty()) names.emplace_back(name);
  for (auto& name : names) Log::Warning("The patch {0} is not run", name);
  return names;
}
