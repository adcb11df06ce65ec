#pragma once
// DownloadInfo is one wanted file: where it comes from, where it goes, and how far it has come.

#include "engine/core/Callback.h"

enum class DownloadResult { Unknown = -1, Success, Failed, TimeOut, ServerUnreachable, Md5Error, ForceAbort };

struct DownloadInfo {
  std::string fileName;
  std::string fileMd5;                                         // in lower case
  std::string url;                                             // empty when nobody knows where the file lies
  std::string savePath;                                        // empty for a name that leads out of the download folder
  std::string TempPath() const { return savePath + ".temp"; }  // what has come so far; it outlasts the game

  int downloadSize = 0;  // in bytes; 0 until the server has told
  int downloadedSize = 0;
  float currProgress = 0;  // 0 to 1
  int retry = 3;           // attempts that are left after this one
  bool isFinished = false;
  DownloadResult result = DownloadResult::Unknown;

  Event<DownloadInfo&> onComplete;   // once, however it ended
  Event<int, int> onProgressChange;  // bytes that are here, and all bytes
};
