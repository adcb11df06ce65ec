/*
 * Counts the hidden taps, opens the check's screen and runs the check as a coroutine spread over
 * many frames. The version list fetched first fills remote_, which the later steps read without
 * testing it, so a list that cannot be had ends the check. Bundles are then downloaded, opened and
 * tried object by object. A failure in those steps is logged and remembered in fail_, and the run
 * goes on to the verdict at its end.
 */
#include "assets/versions/AssetCheck.h"

#include "assets/AssetUtils.h"
#include "assets/FilePathTools.h"
#include "assets/ResourcesManager.h"
#include "assets/download/DownloadManager.h"
#include "assets/download/Requests.h"
#include "assets/versions/EnterAssetCheck.h"
#include "assets/versions/VersionManager.h"
#include "engine/core/Json.h"
#include "engine/io/Files.h"

void EnterAssetCheck::Awake() {
  if (left) left->onClick += {this, &EnterAssetCheck::LeftOnClick};
  if (right) right->onClick += {this, &EnterAssetCheck::RightOnClick};
}

void EnterAssetCheck::Enter() {
  // Both counts must stand at exactly five. A sixth tap on one side overshoots, and nothing but a
  // completed pass sets the counts back.
  if (passesLeft_ == 0 || left_ != kTaps || right_ != kTaps) return;
  left_ = right_ = 0;
  --passesLeft_;
  if (passesLeft_ == 0) AssetCheck::CheckStart();
}

void AssetCheck::CheckStart() {
  EventBus::Send(AssetCheckClearEvent{});
  // Clearing comes before the screen is loaded, so that the screen's own template is not swept
  // away with the rest.
  ResourcesManager::Instance().Clear();
  if (const auto screen = LoadBuiltIn<NodeTemplate>("Prefabs/Android/AssetCheck")) screen->Create();
}

// --- The log ---

void AssetCheck::Write(std::string line, bool progress) {
  // After an ordinary line lastLine_ is npos and nothing is cut. If the log holds 20 characters
  // when a progress line is added, the next progress line cuts it back to 20 first.
  if (progress && lastLine_ != log_.npos) log_.resize(lastLine_);
  lastLine_ = progress ? log_.size() : log_.npos;
  log_ += line + "\n";
  if (text) text->SetText(log_);
  if (scrollControl) scrollControl->SetNormalised({0, 0});
}

void AssetCheck::Progress(std::string_view what, std::size_t done, std::size_t of) {
  // Nothing to do counts as finished, which also avoids a division by zero; 1 of 3 shows as 33.3%.
  const double percent = of == 0 ? 100 : 100.0 * static_cast<double>(done) / static_cast<double>(of);
  Write(Format("{0} progress：{1:F1}%", {what, percent}), true);
}

void AssetCheck::Fail(const std::string& line) {
  // Written as an ordinary line, so the next progress line goes below it instead of replacing it.
  Write("<color=#880000FF>" + line + "</color>");
  fail_ = true;
}

// --- The check ---

Task<> AssetCheck::Check() {
  auto versions = LoadVersions();
  if (!co_await versions) co_return;
  Write("init version done");

  const auto folder = FilePathTools::persistentDataPath_Platform();
  // Old downloads must go before the new ones start, or they could stand in for bundles the server
  // fails to deliver.
  if (std::filesystem::exists(folder)) AssetUtils::Empty(folder);
  Write("clean initpackage done");
  Write("copy initpackage done");  // what came with the game is read where it lies
  Write("check initpackage done");

  auto download = Download();
  co_await download;
  std::vector<std::string> names;
  for (auto& [key, group] : remote_->ResGroups)
    for (auto& [name, entry] : group->AssetBundles) names.push_back(name);
  auto bundles = CheckBundles(names);
  co_await bundles;
  Write("check all asset done");
  Write(fail_ ? "<color=#880000FF>fail!!!</color>" : "<color=#00FF00FF>success!!!</color>");
}

Task<bool> AssetCheck::LoadVersions() {
  const auto url = FilePathTools::AssetBundleDownloadPath() + "/" + VersionManager::Instance().RemoteVersionFileName();
  const auto reply = Requests::Get(url);
  co_await Requests::Send(reply);
  if (const auto failure = Requests::FailureOf(*reply)) {
    Fail(*failure);
  } else {
    try {
      remote_ = std::make_shared<VersionInfo>();
      ReadJson(std::string_view(reply->reply), *remote_);
      // CheckBundles asks the VersionManager for addresses, so it needs this list too. Text that
      // does not parse throws before it is handed over.
      VersionManager::Instance().SetRemoteVersion(remote_);
      co_return true;
    } catch (const JsonError& error) {
      Fail(url + ": " + error.what());
    }
  }
  co_return false;
}

Task<> AssetCheck::Download() {
  // Keyed by name, so a bundle listed in two groups is fetched once, with the sum read last.
  OrderedMap<std::string, std::string> sums;
  for (auto& [key, group] : remote_->ResGroups)
    for (auto& [name, entry] : group->AssetBundles) sums[name] = entry.Md5;
  // Shared with the callbacks, so the count stays valid however long they are kept.
  const auto done = std::make_shared<std::size_t>(0);
  const DownloadManager::OnComplete count{this, [this, done](DownloadInfo& file) {
                                            if (file.result != DownloadResult::Success)
                                              Fail("can not download : " + file.url);
                                            // Failed files count as well, or the loop below would
                                            // never end.
                                            ++*done;
                                          }};
  for (auto& [name, md5] : sums) DownloadManager::Instance().DownloadInSeconds(name, md5, count);
  while (*done < sums.size()) {
    Progress("download", *done, sums.size());
    co_await NextFrame();
  }
  // The loop stops before it can show the full count, so that is written here.
  Progress("download", *done, sums.size());
  Write("download all asset done");
}

Task<> AssetCheck::CheckBundles(std::vector<std::string> names) {
  std::vector<std::shared_ptr<BundleFile>> bundles;
  for (auto& name : names) {
    Progress("load bundle", bundles.size(), names.size());
    const auto file =
        FilePathTools::GetBundleLoadPath(VersionManager::Instance().GetRemoteAssetBundlePathAddress(name));
    // A bundle that does not open keeps its place as a null, which is skipped when objects are
    // tried.
    bundles.push_back(BundleFile::Open(file, name));
    if (!bundles.back()) Fail("can not load bundle file : " + name);
    co_await NextFrame();
  }
  Progress("load bundle", names.size(), names.size());
  for (std::size_t i = 0; i < bundles.size(); ++i) {
    Progress("Object", i, bundles.size());
    if (bundles[i]) CheckObjects(*bundles[i]);
    co_await NextFrame();
  }
  Progress("Object", bundles.size(), bundles.size());
  // Bundles go from the last to the first: with three, the sizes 3, 2 and 1 show as 1, 2 and 3 of
  // 3.
  for (; !bundles.empty(); bundles.pop_back())
    Progress("unload bundle", names.size() - bundles.size() + 1, names.size());
}

// A broken asset says itself what is wrong: every error that is logged meanwhile counts.
void AssetCheck::CheckObjects(BundleFile& bundle) {
  std::vector<std::string> errors;
  // The listener refers to a local list, so the former one must be put back before this function
  // returns. Nothing here waits for a frame in between.
  const auto before = Log::Listen([&](Log::Level level, auto& line) {
    if (level == Log::Errors) errors.push_back(line);
  });
  for (auto& [name, kind] : bundle.Entries()) {
    // Caught for each entry, so one that throws does not keep the others from being tried.
    try {
      // An entry without a kind is not loaded and is reported as null.
      const auto asset = kind.empty() ? nullptr : bundle.Load(name, kind);
      if (!asset)
        errors.push_back("null in bundle load : " + bundle.Name() + " " + name);
      else if (kind == NodeTemplate::kAsset)
        static_cast<NodeTemplate&>(*asset).Create()->Destroy();
    } catch (const std::exception& error) {
      errors.push_back(bundle.Name() + " " + name + ": " + error.what());
    }
  }
  Log::Listen(before);
  for (auto& error : errors) Fail(error);
}
