#pragma once
// AppleSignInPlugin adapts the sign-in of an iPhone. It knows no permissions, and remembers who has signed in until
// they sign out or take their consent back.

#include "ads/hub/ServiceProvider.h"
#include "platform/AppleSignInService.h"

class AppleSignInPlugin : public IUserLogin {
 public:
  // The service is none where the device doesn't have it.
  AppleSignInPlugin(std::shared_ptr<AppleSignInService> service, UserLoginDispatcher& outcomes)
      : service_(std::move(service)), outcomes_(outcomes) {}

  void Initialize();
  void Login(const Permissions&) override { SignIn(outcomes_.onLoginOver); }
  void ReauthToken(const Permissions&) override { SignIn(outcomes_.onReauthAccessTokenOver); }
  bool CheckLoggedIn() const override { return userInfo_.has_value(); }
  void RefreshUserInfo() override { Refuse(outcomes_.onRefreshUserInfoOver); }
  void ChangePermission(const Permissions&) override { Refuse(outcomes_.onChangePermissionOver); }
  void Logout() override;

 private:
  void SignIn(const UserLoginDispatcher::Outcome& outcome);
  SDKError Take(const AppleSignInService::Result& result);
  void Refuse(const UserLoginDispatcher::Outcome& outcome) const;
  void Forget();

  const std::shared_ptr<AppleSignInService> service_;
  UserLoginDispatcher& outcomes_;
};
