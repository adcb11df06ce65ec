// One request of the APIManager over HTTP, from waiting for the login to reading the reply.

#include "engine/core/ServerClock.h"
#include "engine/io/Http.h"
#include "framework/text/StringUtils.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "net/BIManager.h"
#include "protocol/Body.h"
#include "protocol/error_code.pb.h"

namespace {

// Names are compared exactly, in lower case, and the first of several counts. A header that is
// there but empty differs from a missing one, which matters for x-gzip.
std::optional<std::string> FirstHeader(const HttpRequest& request, std::string_view name) {
  for (auto& [known, value] : request.replyHeaders)
    if (known == name) return value;
  return std::nullopt;
}

}  // namespace

// The call is taken by value, because the coroutine goes on over many frames after its caller has
// returned.
Task<> APIManager::Exchange(Call call) {
  if (!HasNetwork()) co_return Answer(call, Protocol::NETWORK_ERROR, "no network");
  auto& account = AccountManager::Instance();
  if (!call->route->ignoreAuth) {
    if (account.Status() == LoginStatus::LOGOUT) co_return Answer(call, Protocol::TOKEN_EXPIRE_ERROR, "not login");
    // The wait has the call's whole timeout to itself, and BuildRequest gives the same span to the
    // transfer, so a call can take up to about twice that long.
    for (const double end = Clock::UnscaledTime() + call->Timeout(); !account.HasLogin();) {
      if (Clock::UnscaledTime() > end)
        co_return Answer(call, Protocol::HTTP_TIMEOUT_ERROR, "timeout wating for login lock");
      co_await NextFrame();
    }
  }

  // A copy, since the account's token may be renewed while the request is on its way.
  // HeedLoginError gets it to know which token the server's error is about.
  const auto token = account.Token();
  std::shared_ptr<HttpRequest> request;
  try {
    request = BuildRequest(*call);
  } catch (const std::exception& error) {
    co_return Answer(call, Protocol::UNKNOWN_ERROR, error.what());
  }
  Http::Send(request);
  while (request->state <= HttpRequest::Processing) co_await NextFrame();
  ReadResult(call, *request, token);
}

std::shared_ptr<HttpRequest> APIManager::BuildRequest(const APICall& call) const {
  auto request = std::make_shared<HttpRequest>("POST", host_ + std::string(call.route->uri));
  auto& headers = request->headers;
  headers = {{"x-type", "protobuf"},
             {"content-type", "application/octet-stream"},
             {"x-method", std::string(call.route->method)}};
  std::ranges::move(Identity(), std::back_inserter(headers));
  if (auto& token = AccountManager::Instance().Token(); !token.empty()) headers.emplace_back("x-token", token);
  // Token and device id are kept. A line break in one would fail every request, the login that replaces it too.
  for (auto& [name, value] : headers) std::erase_if(value, [](unsigned char letter) { return std::iscntrl(letter); });

  auto body = Body::Seal(secret_, call.encoded, call.route->gzip);
  // The header follows what Seal has done, not what the route asks for, as the server needs it to
  // read the body.
  if (body.gzip) headers.emplace_back("x-gzip", "1");
  request->body = std::move(body.bytes);
  request->totalSeconds = call.Timeout();
  request->followRedirects = false;  // the token is for our server alone
  return request;
}

// Judges from the outside in: the transfer, then the HTTP status, then the contents. Only
// ReadReply hands a message to the caller.
void APIManager::ReadResult(const Call& call, const HttpRequest& request, const std::string& sentToken) {
  switch (request.state) {
    case HttpRequest::Finished: break;
    case HttpRequest::Aborted: return Answer(call, Protocol::HTTP_ERROR, "http request aborted");
    case HttpRequest::ConnectionTimedOut:
    case HttpRequest::TimedOut: return Answer(call, Protocol::HTTP_TIMEOUT_ERROR, "http request timeout");
    default:
      return Answer(call, Protocol::UNKNOWN_ERROR,
                    request.error.empty() ? "http request error withou exception" : request.error);
  }
  if (request.status == 0) return Answer(call, Protocol::HTTP_ERROR, "empty response");
  if (!request.Succeeded()) return Answer(call, Protocol::HTTP_ERROR, std::to_string(request.status));
  try {
    ReadReply(call, request, sentToken);
  } catch (const std::exception& error) {
    Answer(call, Protocol::UNKNOWN_ERROR, error.what());
    BIManager::Instance().SendException(std::current_exception(), call->route->request);
  }
}

void APIManager::ReadReply(const Call& call, const HttpRequest& request, const std::string& sentToken) {
  const Body body{request.reply, FirstHeader(request, "x-gzip").has_value()};
  // Decoding comes before the headers are used. Bytes that are no such message throw here, and
  // neither the clock nor the login is touched.
  auto reply = Protocol::Decode(Protocol::ReplyName(call->route->request), body.Open(secret_));
  for (auto& [name, value] : request.replyHeaders) {
    const auto time = name == "x-server-time" ? StringUtils::ReadWhole<std::int64_t>(value) : std::nullopt;
    if (!time) continue;
    hasTimeInHeaders_ = true;
    // The clock is set before the answer, so a callback already sees the new time.
    ServerClock::Synchronise(*time);
  }

  const auto number = StringUtils::ReadWhole<int>(FirstHeader(request, "x-errno").value_or(""));
  // "-3" is raised to SUCCESS, while a missing or unreadable number such as "abc" becomes
  // UNKNOWN_ERROR.
  const int error = std::max<int>(number.value_or(Protocol::UNKNOWN_ERROR), Protocol::SUCCESS);
  // Goes before Answer, so a caller that hears of an expired token finds the login's state already
  // changed.
  HeedLoginError(error, sentToken);
  Answer(call, error, FirstHeader(request, "x-errmsg").value_or("Unknow"), std::move(reply));
}
