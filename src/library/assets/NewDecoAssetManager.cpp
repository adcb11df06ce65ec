/*
 * Turns a key into a loaded asset in three steps: the path file gives the key's file, the file is
 * downloaded if the disk lacks it, and the asset is read from it and kept in loaded_. DownPathFile
 * has to succeed first, as keys are unknown until then. A repeating task drops assets that nobody
 * else holds, except the most recently used.
 */
#include "library/assets/NewDecoAssetManager.h"

#include "assets/FilePathTools.h"
#include "assets/download/CustomDownloadSubsystem.h"
#include "assets/download/DownloadManager.h"
#include "assets/download/OnlineImgManager.h"
#include "engine/core/Json.h"
#include "engine/io/BundleFile.h"
#include "engine/io/Files.h"

namespace fs = std::filesystem;

namespace {

constexpr auto* kServerFolder = "DynRes";
constexpr auto* kPathFile = "pathfile.json";

std::shared_ptr<Asset> ReadAsset(const std::string& path, std::string_view kind) {
  const auto file = FilePathTools::GetBundleLoadPath(path);
  // Anything but a bundle is read as a picture and wrapped in a sprite, whatever kind was asked
  // for.
  if (!path.ends_with(".ab")) return OnlineImgManager::CreateSprite(OnlineImgManager::ReadPicture(file));
  const auto bundle = BundleFile::Open(file, path);
  // The asset is sought by the file's name in lower case without its extension: "deco/Bench.ab"
  // holds "bench".
  return bundle ? bundle->Load(ToLower(fs::path(path).stem().string()), kind) : nullptr;
}

}  // namespace

void NewDecoAssetManager::Awake() {
  Every(3, {this, [this] { CleanUnusedAsset(3); }}, 3);
}

void NewDecoAssetManager::DownPathFile(Callback<void(bool)> callback) {
  BringUpToDate(kPathFile, {this, [=, this](bool isHere) { callback(isHere && ReadPathFile()); }});
}

bool NewDecoAssetManager::ReadPathFile() {
  try {
    ReadJson(Files::Read(FilePathTools::GetBundleLoadPath(kPathFile)).value_or(""), paths_);
  } catch (const JsonError& error) {
    Log::Error("{0}: {1}", kPathFile, error.what());
    return false;
  }
  // Entries without a path, or with one that Files::Below refuses, are dropped here, since later
  // steps use the path to find and write files.
  std::erase_if(paths_, [](auto& entry) { return entry.second.path.empty() || !Files::Below("", entry.second.path); });
  return true;
}

// The sum of each file lies beside it on the server.
void NewDecoAssetManager::BringUpToDate(const std::string& path, Callback<void(bool)> callback) {
  // Only the extension differs from the file's own address: the sum of "pathfile.json" is
  // "pathfile.txt" in the same folder.
  const auto url = Format("{0}/{1}/{2}", {FilePathTools::AssetBundleDownloadPath(), kServerFolder,
                                          fs::path(path).replace_extension(".txt").string()});
  CustomDownloadSubsystem::Instance().Download(url, [=](bool success, const std::string& md5) {
    // Ends early in two cases: without the sum the answer is false, and with a file that needs no
    // update it is true.
    if (!success || DownloadManager::FiterUpdateFiles({{path, md5}}).empty()) return callback(success);
    DownloadManager::Instance().DownloadInSeconds(
        kServerFolder, path, md5, [=](DownloadInfo& file) { callback(file.result == DownloadResult::Success); });
  });
}

void NewDecoAssetManager::Download(std::string_view resKey, Callback<void(bool)> callback) {
  const auto found = paths_.find(ToLower(resKey));
  if (found == paths_.end()) {
    Log::Warning("缺少资源: {0}", resKey);  // "Asset missing"
    return callback(false);
  }
  // A file already on the disk is taken as it is, without asking the server for its sum.
  if (FilePathTools::IsFileExists(found->second.path)) return callback(true);
  BringUpToDate(found->second.path, std::move(callback));
}

void NewDecoAssetManager::Load(const std::string& key, std::string_view kind,
                               Callback<void(std::shared_ptr<Asset>)> callback) {
  Download(key, {this, [=, this](bool isHere) {
                   // Looked up only after the download, as another Load of the same key may have
                   // finished meanwhile. A loaded asset is handed out even if the download failed.
                   auto asset = loaded_.contains(key) ? loaded_[key].asset : nullptr;
                   if (!asset && isHere) Guarded(key, [&] { asset = ReadAsset(paths_.at(key).path, kind); });
                   if (asset) loaded_[key] = {asset, Clock::Time()};
                   callback(asset);
                 }});
}

void NewDecoAssetManager::CleanUnusedAsset(std::size_t saveCount) {
  std::multimap<double, std::string> unused;
  for (auto& [key, data] : loaded_) {
    // One reference is the map's own, so more than one means that somebody holds the asset. The
    // time is renewed on each pass, and thus marks roughly when the asset was last held.
    if (data.asset.use_count() > 1)
      data.lastUsingTime = Clock::Time();
    else
      unused.emplace(data.lastUsingTime, key);
  }
  // The map is sorted by time, oldest first. With five unused assets and a saveCount of 3, the
  // first two go. It is a multimap because assets may share a time.
  for (; unused.size() > saveCount; unused.erase(unused.begin())) loaded_.erase(unused.begin()->second);
}
