#pragma once
// FacebookSDKPlugin adapts the social network: its sign-in, where a token that is still good spares the player the
// dialog, and its count of ads and purchases. No token is ever logged.

#include "ads/hub/ServiceProvider.h"
#include "platform/SocialService.h"

class FacebookSDKPlugin : public IUserLogin {
 public:
  using Names = SocialService::Names;

  FacebookSDKPlugin(std::shared_ptr<SocialService> service, UserLoginDispatcher& outcomes)
      : service_(std::move(service)), outcomes_(outcomes) {}
  ~FacebookSDKPlugin() override;

  void Initialize();
  SocialService& Service() const { return *service_; }
  bool IsFacebookLimitedLoginMode = false;  // an iPhone's, for a player who doesn't want to be tracked

  void Login(const Permissions& permissions) override;
  void ReauthToken(const Permissions& permissions) override;
  bool CheckLoggedIn() const override { return service_->IsLoggedIn() && userInfo_; }
  void RefreshUserInfo() override;
  void ChangePermission(const Permissions& permissions) override;
  void Logout() override;

  // Dropped until the service has started.
  void LogAdEvent(AD_Type type, AD_Event_Type event) override;
  void LogPurchaseEvent(double price, const std::string& currency, const std::string& productID) override;
  void LogPurchase(double price, const std::string& currency, const Json::Object& parameters);
  void LogAppEvent(const std::string& name, const Json::Object& parameters);

  static Names decodePermission(const Permissions& codes);
  static Permissions encodePermission(const Names& names);
  static std::string Base64UrlDecode(std::string text);  // throws std::invalid_argument

 private:
  using Result = SocialService::Result;
  using Handler = void (FacebookSDKPlugin::*)(const Result&);

  void InitCallback();
  bool IsTokenExists() const;
  bool IsLimitedTokenExists() const;
  bool HasPermissions(const Names& names) const;
  UserInfo CurrentUser() const;
  void OpenDialog(const Names& names, Handler handler);

  void AuthCallback(const Result& result);
  void ReAuthCallback(const Result& result);
  void PermissionCallback(const Result& result);
  void UserInfoCallback(const Result& result);
  void Report(const UserLoginDispatcher::Outcome& outcome, const SDKError& error = {}) const;

  const std::shared_ptr<SocialService> service_;
  UserLoginDispatcher& outcomes_;
  std::string nonce_;
  GameCover cover_;
};
