/*
 * Hooks the network singletons into the SDK. The save storage gets a gateway that turns its
 * profile calls into protocol requests, and the config client gets a function that asks for one
 * route. Both go out through APIManager, and the outcome comes back through the caller's callback,
 * as a result or as an error with its name and message. RegisterNet does the wiring.
 */
#include "net/Register.h"

#include "engine/core/Json.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "net/BIManager.h"
#include "protocol/others.pb.h"
#include "protocol/profile.pb.h"
#include "sdk/ConfigServer.h"
#include "sdk/save/StorageManager.h"

namespace {

// Carries the save to the server and back.
class ProfileGateway : public ProfileServer, public Singleton<ProfileGateway> {
 public:
  bool HasNetwork() const override { return APIManager::Instance().HasNetwork(); }
  bool HasLogin() const override { return AccountManager::Instance().HasLogin(); }
  void OnTokenExpire() override { AccountManager::Instance().OnTokenExpire(); }

  void GetProfile(std::uint64_t oldVersion, Answer answer) override {
    Protocol::CGetProfile request;
    request.set_old_version(oldVersion);
    Send(request, std::move(answer));
  }
  void CreateProfile(const ServerProfile& profile, Answer answer) override {
    Send(With<Protocol::CCreateProfile>(profile), std::move(answer));
  }
  void UpdateProfile(const ServerProfile& profile, std::uint64_t oldVersion, Answer answer) override {
    auto request = With<Protocol::CUpdateProfile>(profile);
    request.set_old_version(oldVersion);
    Send(request, std::move(answer));
  }

 private:
  // Fills the profile fields that the create and update requests have in common. The force flag
  // isn't sent; it is only read from replies.
  template <class Request> static Request With(const ServerProfile& profile) {
    Request request;
    request.mutable_profile()->set_json(profile.json);
    request.mutable_profile()->set_version(profile.version);
    return request;
  }

  // The branch is chosen at compile time, so a reply type without a profile compiles too and
  // yields nothing. So do a null reply and one whose profile is unset.
  template <class Reply> static std::optional<ServerProfile> ProfileIn(const Reply* reply) {
    if constexpr (requires { reply->profile(); })
      if (reply && reply->has_profile())
        return ServerProfile{reply->profile().json(), reply->profile().version(), reply->profile().force()};
    return std::nullopt;
  }

  // Only a save that can be read, and whose version leaves room for many more, is one to choose. With any other the
  // request has simply failed.
  static std::optional<ServerProfile> IfReadable(std::optional<ServerProfile> profile) try {
    // A quarter of the 64-bit range, so a version counted up from here is far from wrapping round
    // to a small number.
    constexpr std::uint64_t kHighestVersion = std::uint64_t{1} << 62;
    const bool canCountOn = profile && profile->version <= kHighestVersion;
    // The version is checked first, so a missing profile is never dereferenced. Text that can't be
    // parsed throws and ends in the handler below.
    return canCountOn && Json::Parse(profile->json).IsObject() ? profile : std::nullopt;
  } catch (const JsonError&) {
    return std::nullopt;
  }

  template <class Request> static void Send(const Request& request, Answer answer) {
    using Reply = Protocol::ReplyOf<Request>;
    APIManager::Instance().Send(
        request, [answer](const Reply& reply) { answer({.profile = ProfileIn(&reply)}); },
        [answer](const APIError& error) {
          // The cast relies on the error carrying the reply type that belongs to this request. The
          // pointer may be null, which ProfileIn takes as no profile.
          auto* reply = static_cast<const Reply*>(error.reply.get());
          answer({error.code, error.Name(), error.message, IfReadable(ProfileIn(reply))});
        });
  }
};

void AskConfig(const std::string& route, ConfigServer::Answer answer) {
  Protocol::CGetConfig request;
  request.set_route(route);
  APIManager::Instance().Send(
      request, [answer](const Protocol::SGetConfig& reply) { answer({.json = reply.config().json()}); },
      [answer](const APIError& error) { answer({.error = error.Name(), .message = error.message}); });
}

}  // namespace

void RegisterNet() {
  APIManager::Instance();
  BIManager::Instance();
  AccountManager::Instance();
  StorageManager::Instance().SetServer(&ProfileGateway::Instance());
  ConfigServer::Instance().ask = &AskConfig;
}
