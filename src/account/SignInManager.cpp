/*
 * Takes login, renewal and logout through one path: Begin keeps the callback and starts the
 * operation, and OnOutcome, which listens to all three kinds of outcome, hands the result on. A
 * missing service and an exception end there too, so the callback hears of them like any other
 * failure.
 */
#include "account/SignInManager.h"

#include "ads/hub/SDK.h"
#include "ads/plugins/AppleSignInPlugin.h"
#include "net/AccountManager.h"

std::optional<UserInfo> SignInManager::Login(Result callback) {
  if (IsLoggedIn()) return service_->GetUserInfo();
  Begin(std::move(callback), [this] { service_->Login(permissions_); });
  return std::nullopt;
}

std::optional<UserInfo> SignInManager::GetUserInfo() {
  if (!service_) return std::nullopt;
  // Begin keeps only a callback that is set, so this empty one doesn't push out one that already
  // waits.
  Login({});
  return service_->GetUserInfo();
}

void SignInManager::ReauthToken(Result callback) {
  Begin(std::move(callback), [this] { service_->ReauthToken(permissions_); });
}

void SignInManager::LogOut(Result callback) {
  Begin(std::move(callback), [this] { service_->Logout(); });
}

SignInManager::SignInManager(IUserLogin* service, UserLoginDispatcher& outcomes, IUserLogin::Permissions permissions)
    : service_(service), permissions_(std::move(permissions)) {
  for (auto* outcome : {&outcomes.onLoginOver, &outcomes.onLogoutOver, &outcomes.onReauthAccessTokenOver})
    *outcome += {this, &SignInManager::OnOutcome};
}

void SignInManager::Begin(Result callback, const Callback<void()>& operation) {
  if (callback) callback_ = std::move(callback);
  if (!service_)
    return OnOutcome("", std::nullopt, {.err = Constants::kErrorNotSupported, .errmsg = "no sign-in service"});
  try {
    operation();
  } catch (const std::exception& error) {
    OnOutcome("", std::nullopt, {.err = Constants::kErrorPluginMalformed, .errmsg = error.what()});
  }
}

void SignInManager::OnOutcome(const std::string& pluginId, const std::optional<UserInfo>& user, const SDKError& error) {
  Log::Note("sign-in {0}: {1}", pluginId, error.ToString());
  // The slot is emptied before the call, so the callback may begin another operation, whose own
  // callback then stays in place.
  Guarded("outcome of a sign-in", [&] { std::exchange(callback_, {})(user, error); });
}

AppleLoginManager::AppleLoginManager()
    : SignInManager(SDK::Instance().AppleLoginService.get(), SDK::Instance().AppleLoginDispatcher, {}) {}

bool AppleLoginManager::CanShowAppleLogin() const {
  return IsCurrentPlatformSupported() && !AccountManager::Instance().HasBindApple();
}
