#pragma once
// How the resource server is asked: past every cache, and not for long.
//   const auto request = Requests::Get(url);
//   co_await Requests::Send(request);
//   if (const auto failure = Requests::FailureOf(*request)) Log::Error(*failure);

#include "engine/core/Task.h"
#include "engine/io/Http.h"

namespace Requests {

std::shared_ptr<HttpRequest> Get(std::string url, double totalSeconds = 10);
Signal Send(const std::shared_ptr<HttpRequest>& request);          // completes when the request has ended
std::optional<std::string> FailureOf(const HttpRequest& request);  // none for a status of 200 to 299

}  // namespace Requests
