#pragma once
// BreakPointDownloader is one attempt at a download: it asks the server for the file's size, appends what is missing to
// the partial file as it streams in, checks the sum and moves the file to its place.

#include "assets/download/DownloadInfo.h"
#include "engine/core/Task.h"
#include "engine/io/Http.h"
#include "sdk/CommonGameEvent.h"

class BreakPointDownloader : public Object {
 public:
  explicit BreakPointDownloader(std::shared_ptr<DownloadInfo> info) : info_(std::move(info)) {}
  const std::shared_ptr<DownloadInfo>& Info() const { return info_; }

  Task<DownloadResult> Download();
  void CancelDownload();  // the attempt ends in a later frame

 private:
  // Each stage gives Success when the next one may begin.
  Task<DownloadResult> AskForSize();
  Task<DownloadResult> FetchRest();
  Task<DownloadResult> CheckAndPlace();
  void TakeIn(HttpRequest& request, std::string_view fragment);
  void OnDiskError(const std::system_error& error);

  void ReportHead(CommonGameEventType type, int size = 0) const;
  void ReportBody(CommonGameEventType type, std::string reason = {}) const;

  std::shared_ptr<DownloadInfo> info_;
  std::shared_ptr<HttpRequest> request_;  // of the stage that runs
  bool hasBegun_ = false;                 // a part of this attempt's body is written
  bool isBroken_ = false;                 // the body can't be taken
};
