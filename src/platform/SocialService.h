#pragma once
// SocialService is the social network's client: its sign-in, its questions about friends, its dialogs, its events.

#include <functional>

#include "engine/core/Json.h"

class SocialService {
 public:
  using Names = std::vector<std::string>;  // of permissions
  enum LoginKind { ReadPermissions, PublishPermissions, Limited };
  enum Method { Get, Post };

  struct Result {
    bool cancelled = false;
    std::string error;
    std::string raw;  // JSON; that of a login holds the token
  };
  using Done = std::function<void(const Result&)>;

  struct AccessToken {
    std::string text, userId;
    std::int64_t expiresAtMs = 0;
    Names permissions;
  };
  struct AuthenticationToken {  // of the limited login
    std::string text, nonce, userId;
  };
  struct Share {
    std::string address, title, description, photo;
  };

  virtual ~SocialService() = default;
  // `onShowGame` hears false while one of the service's screens covers the game.
  virtual void Initialize(std::function<void()> done, std::function<void(bool isGameShown)> onShowGame) = 0;
  virtual bool IsInitialized() const = 0;
  virtual void ActivateApp() = 0;
  virtual std::string AppId() const = 0;

  virtual bool IsLoggedIn() const = 0;
  virtual void LogIn(LoginKind kind, const Names& permissions, const std::string& nonce, Done done) = 0;
  virtual void LogOut() = 0;
  virtual std::optional<AccessToken> CurrentAccessToken() const = 0;
  virtual std::optional<AuthenticationToken> CurrentAuthenticationToken() const = 0;
  virtual void RefreshAccessToken(std::function<void()> done) = 0;

  virtual void Graph(Method method, const std::string& path, const engine::Json::Object& form, Done done) = 0;
  virtual void AppRequest(const std::string& message, Done done) = 0;
  virtual void ShareLink(const Share& share) = 0;

  virtual void LogAppEvent(const std::string& name, std::optional<double> valueToSum,
                           const engine::Json::Object& parameters) = 0;
  virtual void LogPurchase(double amount, const std::string& currency, const engine::Json::Object& parameters) = 0;
};
