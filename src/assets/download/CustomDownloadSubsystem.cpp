/*
 * Takes a waiting address from the queue when there is room, fetches it, and hands the callback
 * the reply or an empty text.
 */
#include "assets/download/CustomDownloadSubsystem.h"

#include "assets/download/Requests.h"

void CustomDownloadSubsystem::Update() {
  if (running_ >= MaxDownloadCount || pending_.empty()) return;
  const auto [url, callback] = pending_.front();
  pending_.pop_front();
  Run(Fetch(url, callback));
}

Task<> CustomDownloadSubsystem::Fetch(std::string url, OnDone callback) {
  const auto request = Requests::Get(url);
  ++running_;
  co_await Requests::Send(request);
  // Given back before the callback runs, so CurrentDownloadCount no longer includes this one
  // there.
  --running_;
  const auto failure = Requests::FailureOf(*request);
  if (failure) Log::Warning(*failure);
  callback(!failure, failure ? "" : request->reply);
}
