#pragma once
// DownloadManager is the queue of all files that the game fetches from its resource server. A file that was interrupted
// goes on where it stopped, also after a restart, and reaches its place only when its sum is right.
//   auto download = DownloadManager::Instance().DownloadInSeconds("prefabs/home.ab", md5, {this, &Area::OnDownloaded});
//   bar->SetValue(download->currProgress);
// Every request is answered once, in a later frame. Whoever asks for a file that is on its way shares that download.

#include <deque>

#include "assets/download/DownloadInfo.h"
#include "framework/OrderedMap.h"
#include "framework/Singleton.h"

class BreakPointDownloader;

enum class ActivityResType { Non = -1, Activity, Bundle };

using FileSums = OrderedMap<std::string, std::string>;  // the MD5 of each file, by its name

class DownloadManager : public Manager<DownloadManager> {
 public:
  using Download = std::shared_ptr<DownloadInfo>;
  using OnComplete = Callback<void(DownloadInfo&)>;

  // A bundle of the server's version file.
  Download DownloadInSeconds(std::string_view fileName, std::string md5, OnComplete onComplete);
  // A file in a folder of the server.
  Download DownloadInSeconds(std::string_view directory, std::string_view fileName, std::string md5,
                             OnComplete onComplete, Callback<void(int, int)> onProgressChange = {});
  // A bundle of a live event: "prefabs_race_7_SUM.ab" is version 7 of "prefabs/race.ab".
  Download DownloadInSeconds(std::string_view directory, std::string_view fileNameWithMd5, ActivityResType type,
                             OnComplete onComplete);

  void SetMaxDownloadsCount(int count) { maxDownloads_ = count; }
  void AbortDownloadTask(std::string_view fileName);  // one that still waits is left alone
  void AbortAllDownloadTask();

  // Those that don't lie in the download folder with their sum.
  static FileSums FiterUpdateFiles(const FileSums& files);
  // Copies bundles, named by their addresses, over some frames, and leaves the save some room. Gives the errors of
  // those that could not be copied.
  static Task<std::vector<std::error_code>> CopyBundleToDownloadFolder(std::string from,
                                                                       std::vector<std::string> addresses);

 protected:
  void Update() override;

 private:
  Download Queue(DownloadInfo wanted, OnComplete onComplete);
  Task<> Attempt(Download download);
  static void Finish(DownloadInfo& download);

  int maxDownloads_ = 4;
  std::deque<Download> pending_;
  std::vector<Download> dropped_;  // aborted while they waited; told in the next frame
  std::map<std::string, std::shared_ptr<BreakPointDownloader>, std::less<>> running_;  // by file name
};
