/*
 * Turns requests for files into DownloadInfo objects and works through them. The DownloadInSeconds
 * overloads differ in how they find the name, sum, address and place; Queue then joins a request
 * to an equal one or lets it wait. Update starts attempts while there are places, and Attempt
 * either finishes a download or puts it back at the end of pending_. Finish answers all who asked.
 * The last two functions stand apart from the queue and deal with files on the device.
 */
#include "assets/download/DownloadManager.h"

#include "assets/AssetUtils.h"
#include "assets/FilePathTools.h"
#include "assets/download/BreakPointDownloader.h"
#include "assets/versions/VersionManager.h"
#include "engine/io/Files.h"
#include "framework/text/StringUtils.h"

namespace fs = std::filesystem;

namespace {

std::string SavePath(std::string_view address) {
  // A name such as ../x, which leads out of the folder, gives an empty path, and the download then
  // fails before it asks the server.
  return address.empty() ? "" : Files::Below(FilePathTools::persistentDataPath_Platform(), address).value_or("");
}

std::string ServerPath(std::string_view directory, std::string_view file) {
  return Format("{0}/{1}/{2}", {FilePathTools::AssetBundleDownloadPath(), directory, file});
}

}  // namespace

// --- Asking ---

auto DownloadManager::DownloadInSeconds(std::string_view fileName, std::string md5, OnComplete onComplete) -> Download {
  // The normalized name is the key in the queue and the base of the address and the place, so all
  // three have to use this one.
  const auto name = FilePathTools::NormalizePath(fileName);
  auto& versions = VersionManager::Instance();
  // An unlisted bundle has an empty address and is queued all the same, so its caller is answered
  // through onComplete like everybody else.
  return Queue({.fileName = name,
                .fileMd5 = std::move(md5),
                .url = versions.GetRemoteAssetBundleUrl(name),
                .savePath = SavePath(versions.GetRemoteAssetBundlePathAddress(name))},
               std::move(onComplete));
}

auto DownloadManager::DownloadInSeconds(std::string_view directory, std::string_view fileName, std::string md5,
                                        OnComplete onComplete, Callback<void(int, int)> onProgressChange) -> Download {
  const auto name = FilePathTools::NormalizePath(fileName);
  auto download = Queue({.fileName = name,
                         .fileMd5 = std::move(md5),
                         .url = ServerPath(directory, name),
                         .savePath = SavePath(VersionManager::Instance().GetRemoteAssetBundlePathAddress(name))},
                        std::move(onComplete));
  // On a shared download this adds a listener beside those of the earlier callers.
  download->onProgressChange += std::move(onProgressChange);
  return download;
}

auto DownloadManager::DownloadInSeconds(std::string_view directory, std::string_view fileNameWithMd5,
                                        ActivityResType type, OnComplete onComplete) -> Download {
  const auto given = FilePathTools::NormalizePath(fileNameWithMd5);
  DownloadInfo wanted{.fileName = given};
  // Searched from the end, because the path may hold underscores too. In prefabs_race_7_SUM.ab the
  // sum follows position 14 and the version position 12, which leaves prefabs_race. A sum at 0 is
  // ruled out first, as sum - 1 would wrap round and search the whole name.
  const auto sum = given.rfind('_');
  const auto version = sum == given.npos || sum == 0 ? given.npos : given.rfind('_', sum - 1);
  if (type == ActivityResType::Non || version == given.npos || !given.ends_with(".ab")) {
    Log::Error("DownloadInfo Error:{0}", given);
    // Has no address, so the attempt fails and the caller hears of it in the usual way.
    return Queue(std::move(wanted), std::move(onComplete));
  }
  wanted.fileName = given.substr(0, version) + ".ab";
  std::ranges::replace(wanted.fileName, '_', '/');
  // The stem is the sum without its .ab ending.
  wanted.fileMd5 = fs::path(given.substr(sum + 1)).stem();
  // The server knows the file by its full name with version and sum, while it is saved under the
  // plain one.
  wanted.url =
      ServerPath((type == ActivityResType::Bundle ? "bundles/" : "activities/") + std::string(directory), given);
  wanted.savePath = SavePath(wanted.fileName);
  return Queue(std::move(wanted), std::move(onComplete));
}

auto DownloadManager::Queue(DownloadInfo wanted, OnComplete onComplete) -> Download {
  auto isSame = [&](const Download& other) {
    // A different sum makes it another download, which Update holds back while the first one runs.
    // An aborted download is already marked finished while its attempt winds down; joining it
    // would bring the new caller a ForceAbort.
    return !other->isFinished && other->fileName == wanted.fileName && other->fileMd5 == wanted.fileMd5;
  };
  Download download;
  if (const auto running = running_.find(wanted.fileName); running != running_.end() && isSame(running->second->Info()))
    download = running->second->Info();
  else if (const auto waiting = std::ranges::find_if(pending_, isSame); waiting != pending_.end())
    download = *waiting;
  else
    download = pending_.emplace_back(std::make_shared<DownloadInfo>(std::move(wanted)));
  download->onComplete += std::move(onComplete);
  return download;
}

// --- The queue ---

void DownloadManager::Update() {
  // The list is emptied before callbacks run, so whatever they abort lands in a fresh list for the
  // next frame.
  for (auto& download : std::exchange(dropped_, {})) Finish(*download);
  // Negative after the limit has been lowered below what runs; then nothing starts until enough
  // attempts have ended.
  for (auto places = maxDownloads_ - std::ssize(running_); places > 0; --places) {
    // Two versions of one file would write into the same place.
    const auto next = std::ranges::find_if(pending_, [&](auto& each) { return !running_.contains(each->fileName); });
    if (next == pending_.end()) return;
    // Copied, because the erase destroys the element.
    const auto download = *next;
    pending_.erase(next);
    Run(Attempt(download));
  }
}

Task<> DownloadManager::Attempt(Download download) {
  // The entry keeps another version of the same file waiting and lets an abort find this attempt.
  // The local pointer holds the downloader after the entry is gone.
  const auto downloader = running_[download->fileName] = std::make_shared<BreakPointDownloader>(download);
  const auto result = co_await downloader->Download();
  // Goes before Finish, so a callback finds the name free.
  running_.erase(download->fileName);
  // Finish hasn't run yet, so the flag can only come from AbortDownloadTask. An abort that came
  // too late to stop a success doesn't spoil it.
  const bool isAborted = download->isFinished && result != DownloadResult::Success;
  download->result = isAborted ? DownloadResult::ForceAbort : result;
  if (result == DownloadResult::Success || isAborted || download->retry < 1) {
    Finish(*download);
  } else {
    // A retry of 3 allows four attempts: 3, 2, 1 and 0 are left after them.
    --download->retry;
    pending_.push_back(download);
  }
}

void DownloadManager::Finish(DownloadInfo& download) {
  // Set before the callbacks, so one that asks for the file again gets a new download. Taking
  // onComplete out first makes sure that nobody is told twice.
  download.isFinished = true;
  Guarded(download.fileName, [&] { std::exchange(download.onComplete, {})(download); });
}

void DownloadManager::AbortDownloadTask(std::string_view fileName) {
  const auto running = running_.find(fileName);
  if (running == running_.end() || running->second->Info()->isFinished) return;
  running->second->CancelDownload();
  // Marks the abort for Attempt, which then gives up the remaining retries. The entry stays in
  // running_ until the attempt has ended.
  running->second->Info()->isFinished = true;
}

void DownloadManager::AbortAllDownloadTask() {
  // No callback runs inside this call; the next Update answers them.
  for (auto& download : std::exchange(pending_, {})) {
    download->result = DownloadResult::ForceAbort;
    dropped_.push_back(download);
  }
  // Only marks and cancels, and removes nothing from the map, so the loop stays valid.
  for (auto& [fileName, downloader] : running_) AbortDownloadTask(fileName);
}

// --- Files on this device ---

FileSums DownloadManager::FiterUpdateFiles(const FileSums& files) {
  FileSums wanted;
  // A file that can't be read has no sum and differs from whatever is expected, so it is wanted.
  for (auto& [name, md5] : files)
    if (AssetUtils::BuildFileMd5(SavePath(name)) != StringUtils::Trim(md5)) wanted[name] = md5;
  return wanted;
}

Task<std::vector<std::error_code>> DownloadManager::CopyBundleToDownloadFolder(std::string from,
                                                                               std::vector<std::string> addresses) {
  // 8 MiB of copying before a frame is given up, and 16 MiB that must stay free.
  constexpr std::uintmax_t kBytesAFrame = 8 << 20, kRoomForTheSave = 16 << 20;
  std::vector<std::error_code> errors;
  std::uintmax_t bytes = 0;
  for (auto& address : addresses) {
    const auto target = FilePathTools::GetBundleLoadPath(address), fresh = target + ".new";
    try {
      FilePathTools::CreateFolderByFilePath(target);
      // A bundle of 5 MiB needs 21 MiB free. The error is thrown in the form that the file
      // functions use, so a lack of room is handled and returned like other failures, and the loop
      // goes on with the next address.
      if (fs::space(fs::path(target).parent_path()).available < fs::file_size(from + "/" + address) + kRoomForTheSave)
        throw fs::filesystem_error(target, std::make_error_code(std::errc::no_space_on_device));
      FilePathTools::CopyFile(from + "/" + address, fresh);
      fs::rename(fresh, target);  // never half a bundle under its name
      bytes += fs::file_size(target);
    } catch (const fs::filesystem_error& error) {
      Log::Note("{0} copy error:{1}", address, error.code().message());
      errors.push_back(error.code());
      std::error_code gone;
      // Takes an error code, so that cleaning up can't throw out of the handler.
      fs::remove(fresh, gone);
    }
    // Only whole bundles are counted: one of 20 MiB is copied in one go, and the pause comes after
    // it.
    if (bytes < kBytesAFrame) continue;
    bytes = 0;
    co_await NextFrame();
  }
  co_return errors;
}
