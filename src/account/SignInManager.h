#pragma once
// SignInManager starts the operations of one sign-in plug-in, and hands each outcome to the one callback that waits.
// An operation that begins before the last has ended takes its place.

#include "ads/hub/ServiceProvider.h"

class SignInManager : public Object {
 public:
  using Result = Callback<void(const std::optional<UserInfo>&, const SDKError&)>;

  bool HasService() const { return service_ != nullptr; }
  bool IsLoggedIn() const { return service_ && service_->CheckLoggedIn(); }
  bool IsWaiting() const { return static_cast<bool>(callback_); }

  // For somebody who is signed in it gives the user, and the callback is never called. Otherwise the callback hears
  // the outcome, perhaps inside this call.
  std::optional<UserInfo> Login(Result callback);
  std::optional<UserInfo> GetUserInfo();  // begins a login when nobody is signed in
  void ReauthToken(Result callback);
  void LogOut(Result callback);

 protected:
  SignInManager(IUserLogin* service, UserLoginDispatcher& outcomes, IUserLogin::Permissions permissions);

 private:
  void Begin(Result callback, const Callback<void()>& operation);
  void OnOutcome(const std::string& pluginId, const std::optional<UserInfo>& user, const SDKError& error);

  IUserLogin* const service_;  // none where the device lacks it
  const IUserLogin::Permissions permissions_;
  Result callback_;
};

class AppleLoginManager : public SignInManager, public Singleton<AppleLoginManager> {
 public:
  AppleLoginManager();
  bool IsCurrentPlatformSupported() const { return HasService(); }
  bool CanShowAppleLogin() const;
};
