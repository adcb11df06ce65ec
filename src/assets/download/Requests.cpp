/*
 * Builds a GET request, sends it and turns its outcome into an error text; the same request object
 * goes through all three steps.
 */
#include "assets/download/Requests.h"

std::shared_ptr<HttpRequest> Requests::Get(std::string url, double totalSeconds) {
  auto request = std::make_shared<HttpRequest>("GET", std::move(url));
  request->headers = {{"Cache-Control", "no-cache"}};
  request->connectSeconds = 5;
  request->totalSeconds = totalSeconds;
  return request;
}

Signal Requests::Send(const std::shared_ptr<HttpRequest>& request) {
  Signal ended;
  // Attached before sending, so that even a request that ends at once completes the signal.
  request->onDone += [ended] { ended.Complete(); };
  Http::Send(request);
  return ended;
}

std::optional<std::string> Requests::FailureOf(const HttpRequest& request) {
  if (request.state != HttpRequest::Finished)
    return "Response null. Server unreachable? Try again later. " + request.url;
  // Whole-number division: 204 gives 2 and passes, 304 gives 3 and counts as a failure.
  if (request.status / 100 == 2) return std::nullopt;
  return Format("Unexpected response from server: {0}, StatusCode = {1}", {request.url, request.status});
}
