/*
 * Signs the player in through the service and keeps the user id in the preferences, so that a
 * later start can ask whether the consent still holds. Login and ReauthToken share SignIn and
 * differ only in the outcome they report to. Take turns the service's answer into userInfo_ or an
 * error, and Forget undoes both the user and the stored id.
 */
#include "ads/plugins/AppleSignInPlugin.h"

#include "engine/io/Preferences.h"
#include "sdk/background/TimerManager.h"

namespace {
constexpr std::string_view kAppleUserIdKey = "AppleUserId";
}

void AppleSignInPlugin::Initialize() {
  m_PluginDefine = {.m_PluginName = Constants::Apple, .m_PluginVersion = "1.0"};
  if (!service_) return;
  // Shared by the two ways to learn of a lost consent: a revocation while the game runs, and the
  // check of the stored id below.
  const Callback<void()> forget{this, &AppleSignInPlugin::Forget};
  service_->OnCredentialsRevoked(forget);
  if (Preferences::Has(kAppleUserIdKey))
    service_->GetCredentialState(Preferences::GetText(kAppleUserIdKey), [forget](bool isAuthorized) {
      if (!isAuthorized) forget();
    });
  TimerManager::Instance().AddDelegate({this, [this] { service_->Update(); }});
}

void AppleSignInPlugin::Logout() {
  // Comes first, so that the logout is reported without a user.
  Forget();
  outcomes_.onLogoutOver(Constants::Apple, userInfo_, {});
}

void AppleSignInPlugin::SignIn(const UserLoginDispatcher::Outcome& outcome) {
  if (!service_) return Refuse(outcome);
  // The outcome is held by reference until the answer comes. Both callers pass a member of the
  // dispatcher, which therefore has to outlive the sign-in.
  auto report = [this, &outcome](const AppleSignInService::Result& result) {
    const auto error = Take(result);
    outcome(Constants::Apple, userInfo_, error);
  };
  service_->SignIn(Callback<void(const AppleSignInService::Result&)>(this, report));
}

// On an error userInfo_ and the stored id stay as they were, so a cancelled dialog doesn't sign
// out an earlier user.
SDKError AppleSignInPlugin::Take(const AppleSignInService::Result& result) {
  if (result.cancelled) return {.err = Constants::kErrorUserCanceled, .errmsg = "user canceled"};
  if (result.identityToken.empty())
    return {.err = Constants::kErrorChannelError, .channelErrno = -1, .errmsg = result.error};
  userInfo_ = UserInfo{.userId = result.userId,
                       .status = Constants::kLoginStatusUserLogin,
                       .appleIdentityToken = result.identityToken,
                       .appleAuthorizationCode = result.authorizationCode};
  Preferences::SetText(kAppleUserIdKey, result.userId);
  return {};
}

void AppleSignInPlugin::Refuse(const UserLoginDispatcher::Outcome& outcome) const {
  outcome(Constants::Apple, userInfo_, {.err = Constants::kErrorNotSupported, .errmsg = "not supported"});
}

void AppleSignInPlugin::Forget() {
  userInfo_.reset();
  Preferences::Delete(kAppleUserIdKey);
}
