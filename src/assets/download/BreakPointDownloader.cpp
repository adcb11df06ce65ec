/*
 * Runs an attempt as a coroutine whose stages follow each other only on Success: a HEAD request
 * for the size, a GET for the missing bytes, then the check of the sum and the move. Its progress
 * lives in the shared DownloadInfo, which the queue and its listeners see too. While FetchRest
 * waits, TakeIn receives the fragments and leaves its verdict in isBroken_. That flag and
 * hasBegun_ are not reset, so each attempt needs a new object. Disk errors from the stages end up
 * in Download, those from TakeIn are handled there.
 */
#include "assets/download/BreakPointDownloader.h"

#include <cstdio>

#include "assets/AssetUtils.h"
#include "assets/FilePathTools.h"
#include "assets/download/Requests.h"
#include "engine/core/Worker.h"
#include "framework/text/StringUtils.h"
#include "sdk/SDKEvents.h"
#include "sdk/Utils.h"

namespace fs = std::filesystem;
using enum DownloadResult;
using Report = CommonGameEventType;

namespace {

// Throws std::system_error.
void WriteFile(const std::string& path, const char* mode, std::string_view bytes) {
  auto* file = std::fopen(path.c_str(), mode);
  if (!file) throw std::system_error(errno, std::generic_category());
  // fwrite may only fill a buffer; fflush makes a full disk show while the failure can still be
  // told.
  const bool isWritten = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size() && std::fflush(file) == 0;
  // Kept before fclose, which may overwrite errno.
  const int error = errno;
  std::fclose(file);
  if (!isWritten) throw std::system_error(error, std::generic_category());
}

}  // namespace

Task<DownloadResult> BreakPointDownloader::Download() {
  if (info_->url.empty() || info_->savePath.empty()) {
    Log::Error("{0} can't be downloaded: it has no address", info_->fileName);
    co_return Failed;
  }
  try {
    FilePathTools::CreateFolderByFilePath(info_->TempPath());
    // Appending nothing creates the partial file or leaves an existing one as it is. A place that
    // can't be written shows up before the server is asked, and an empty download still has a file
    // to check and move.
    WriteFile(info_->TempPath(), "ab", "");
    std::error_code noFile;
    const auto size = fs::file_size(info_->TempPath(), noFile);
    // On an error file_size gives the largest value of its type, which fits no int, so the count
    // becomes 0. The same happens to a partial file of 2 GB or more.
    info_->downloadedSize = std::in_range<int>(size) ? static_cast<int>(size) : 0;

    auto result = co_await AskForSize();
    if (result == Success) result = co_await FetchRest();
    if (result == Success) result = co_await CheckAndPlace();
    co_return result;
  } catch (const std::system_error& error) {
    // fs::filesystem_error is a system_error, so a failed remove or rename in a stage arrives here
    // as well.
    OnDiskError(error);
  }
  co_return Failed;
}

void BreakPointDownloader::CancelDownload() {
  ReportHead(Report::HeadFileAbort);
  // The coroutine isn't ended here. The stage that waits for the request goes on with a state
  // other than Finished, and DownloadManager turns its result into ForceAbort.
  Http::Abort(request_);
}

Task<DownloadResult> BreakPointDownloader::AskForSize() {
  request_ = std::make_shared<HttpRequest>("HEAD", info_->url);
  // A stale size from a cache would spoil both the range and the length check in TakeIn.
  request_->headers.emplace_back("Cache-Control", "no-cache");
  ReportHead(Report::HeadFileStart);
  co_await Requests::Send(request_);

  const auto state = request_->state;
  if (state != HttpRequest::Finished) {
    // A state that is neither Aborted nor Error is reported as a timeout.
    auto failure = Report::HeadFileTimeout;
    if (state == HttpRequest::Aborted) failure = Report::HeadFileAbort;
    if (state == HttpRequest::Error) failure = Report::HeadFileFailure;
    ReportHead(failure);
    Log::Warning("Download failed due to network for :{0}", info_->fileName);
    co_return ServerUnreachable;
  }
  const int status = request_->status;
  if (status < 200 || status >= 400) ReportHead(Report::HeadFileFailure);
  // A missing or unreadable length becomes -1 and fails the attempt, since TakeIn can't judge the
  // body without it. A length of 0 is allowed.
  const int size = StringUtils::ReadWhole<int>(request_->Header("content-length")).value_or(-1);
  if ((status != 200 && status != 206) || size < 0) {
    Log::Warning("statecode = {0}.Response is not ok! for: {1}", status, info_->url);
    co_return Failed;
  }
  info_->downloadSize = size;
  ReportHead(Report::HeadFileSuccess, size);
  co_return Success;
}

Task<DownloadResult> BreakPointDownloader::FetchRest() {
  request_ = Requests::Get(info_->url, 20);
  // With 4000 of 10000 bytes here, this asks for bytes=4000-10000. HTTP counts from 0, so the last
  // position lies just behind the file, and a server answers with what there is up to the end.
  if (info_->downloadSize > 0)  // an empty file has no range
    request_->headers.emplace_back("Range", Format("bytes={0}-{1}", {info_->downloadedSize, info_->downloadSize}));
  // Must be set before Send, as the fragments arrive during the wait.
  request_->onData = {this, &BreakPointDownloader::TakeIn};
  ReportBody(Report::DownloadFileStart);
  co_await Requests::Send(request_);

  // Comes before the look at the state: TakeIn has aborted the request itself and reported why,
  // which would otherwise pass for an unreachable server.
  if (isBroken_) co_return Failed;
  if (request_->state != HttpRequest::Finished) {
    SendCommonGameEvent(Report::DownloadFileFailure, {info_->fileName, "0", "rep=null"});
    co_return ServerUnreachable;
  }
  if (request_->status / 100 == 2) co_return Success;
  Log::Warning("Unexpected response from server: {0}, StatusCode = {1}", info_->url, request_->status);
  // A partial file that is already complete asks from its very end and can get this answer too.
  if (request_->status == 416) fs::remove(info_->TempPath());  // longer than the file: the next attempt begins anew
  ReportBody(Report::DownloadFileFailure, std::to_string(request_->status));
  co_return Failed;
}

void BreakPointDownloader::TakeIn(HttpRequest& request, std::string_view fragment) {
  // The body of an error page is passed over, so the bytes that are here already stay good for the
  // next attempt.
  if (isBroken_ || request.status / 100 != 2) return;
  // A server that knows no ranges sends the whole file.
  const bool beginsAnew = !hasBegun_ && request.status != 206;
  // Set only after beginsAnew is worked out: the first fragment of a whole reply empties the
  // partial file, and the later ones must append.
  hasBegun_ = true;
  // Goes before the length check. A whole file of 10000 bytes counted on top of 4000 old ones
  // would seem too long.
  if (beginsAnew) info_->downloadedSize = 0;
  isBroken_ = std::ssize(fragment) > info_->downloadSize - info_->downloadedSize;
  try {
    if (isBroken_) {
      ReportBody(Report::DownloadFileFailure, "more than the file's size");
      fs::remove(info_->TempPath());
    } else {
      WriteFile(info_->TempPath(), beginsAnew ? "wb" : "ab", fragment);
    }
  } catch (const std::system_error& error) {
    isBroken_ = true;
    OnDiskError(error);
  }
  // Leaves before the counters change, so downloadedSize doesn't count bytes that were refused or
  // not written.
  if (isBroken_) return Http::Abort(request_);
  info_->downloadedSize += static_cast<int>(fragment.size());
  // With a size of 0 a fragment that holds bytes has been refused above and doesn't reach this
  // division.
  info_->currProgress = static_cast<float>(info_->downloadedSize) / static_cast<float>(info_->downloadSize);
  info_->onProgressChange(info_->downloadedSize, info_->downloadSize);
}

Task<DownloadResult> BreakPointDownloader::CheckAndPlace() {
  const auto partial = info_->TempPath();
  // The path is captured by value, so the background work touches nothing of this object.
  auto summing = InBackground<std::string>([partial] { return AssetUtils::BuildFileMd5(partial).value_or(""); });
  const auto md5 = co_await summing;
  ReportBody(Report::DownloadFileSuccess);  // of the transfer, whatever it has brought
  if (md5 != StringUtils::Trim(info_->fileMd5)) {
    Log::Warning("md5 error, retry download:{0} =>{1} ## {2}", partial, md5, info_->fileMd5);
    info_->currProgress = 0;
    // Kept, a wrong file of full length would be taken up again by the next attempt, which would
    // find nothing left to fetch.
    fs::remove(partial);
    co_return Md5Error;
  }
  // On POSIX systems a rename replaces an older file in one step, so nobody finds half a file
  // under the final name.
  fs::rename(partial, info_->savePath);
  info_->currProgress = 1;
  EventBus::Send(DownloadFileEvent{info_->fileName, "finish", info_->downloadedSize});
  co_return Success;
}

void BreakPointDownloader::OnDiskError(const std::system_error& error) {
  const std::string stage = Utils::IsDiskFull(error) ? "DiskFullException" : "IOException";
  Log::Warning("An error occured while downloading {0} due to {1}.Cancelling!", info_->TempPath(), error.what());
  ReportBody(Report::DownloadFileFailure, stage);
  Guarded(stage, [&] { EventBus::Send(DownloadFileEvent{info_->fileName, stage, info_->downloadedSize}); });
}

void BreakPointDownloader::ReportHead(CommonGameEventType type, int size) const {
  SendCommonGameEvent(type, {info_->fileName, std::to_string(size), std::to_string(info_->retry)});
}

void BreakPointDownloader::ReportBody(CommonGameEventType type, std::string reason) const {
  // Listeners get two values, or a third when there is a reason.
  std::vector<std::string> values{info_->fileName, std::to_string(info_->downloadedSize)};
  if (!reason.empty()) values.push_back(std::move(reason));
  SendCommonGameEvent(type, values);
}
