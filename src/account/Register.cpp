/*
 * Hooks accounts into the rest of the game at start-up: the network code gets callbacks for
 * signing in, signing out and binding, and deep links get their listeners. The hooks of a service
 * are filled only where the device has it, and are otherwise left alone. A login or renewal goes
 * through AwaitDialog, which looks after the spinner, and AsResult then makes one SignInResult of
 * the user and the error.
 */
#include "account/Register.h"

#include "account/AccountGifts.h"
#include "account/DeepLinkModel.h"
#include "account/FacebookManager.h"
#include "app/SceneHooks.h"
#include "framework/helpers/Global.h"
#include "net/AccountManager.h"
#include "net/NetHooks.h"
#include "sdk/SDKEvents.h"

namespace {

using SignedIn = Callback<void(const SignInResult&)>;

constexpr float kLoginSeconds = 10;

// Success without a user counts as a failure too. Apple's identity token goes before the plug-in's
// own. The error text stands even beside a good token, so by itself it doesn't mean failure.
SignInResult AsResult(const std::optional<UserInfo>& user, const SDKError& error) {
  if (error.err != Constants::kErrorSuccess || !user)
    return {.cancelled = error.err == Constants::kErrorUserCanceled, .error = error.errmsg};
  return {.error = "the sign-in has no token",
          .token = user->appleIdentityToken.empty() ? user->userToken : user->appleIdentityToken,
          .authorizationCode = user->appleAuthorizationCode,
          .facebookMode = user->facebookMode};
}

// A player may take their time over the dialog, so a spinner that would run out behind it is put away meanwhile.
void AwaitDialog(SignInManager& manager, const Callback<void(SignInManager::Result)>& begin, SignedIn done) {
  const bool wasSpinning = Global::IsUIWaiting();
  begin([wasSpinning, done](const std::optional<UserInfo>& user, const SDKError& error) {
    if (wasSpinning && !Global::IsUIWaiting()) Global::ShowUIWaiting(kLoginSeconds);
    done(AsResult(user, error));
  });
  // If nobody waits any more, the outcome came inside begin, and the spinner must stay for what
  // follows.
  if (wasSpinning && manager.IsWaiting()) Global::HideUIWaiting();
}

void Offer(SignInManager& manager, NetHooks::SignIn& signIn, NetHooks::SignOut& signOut) {
  signIn = [&manager](SignedIn done) {
    // Login never calls back for a player who is signed in, so without this line done would wait
    // for ever.
    if (manager.IsLoggedIn()) return done(AsResult(manager.GetUserInfo(), {}));
    AwaitDialog(manager, {&manager, &SignInManager::Login}, std::move(done));
  };
  signOut = [&manager](Callback<void(bool)> done) {
    manager.LogOut([done](auto&, const SDKError& error) { done(error.err == Constants::kErrorSuccess); });
  };
}

void OfferSignIn() {
  auto& hooks = NetHooks::Instance().signIn;
  auto* account = &AccountManager::Instance();
  if (auto& facebook = FacebookManager::Instance(); facebook.HasService()) {
    Offer(facebook, hooks.Facebook, hooks.SignOutFacebook);
    hooks.ReauthFacebook = [&facebook](SignedIn done) {
      AwaitDialog(facebook, {&facebook, &SignInManager::ReauthToken}, std::move(done));
    };
    hooks.BindFacebook = {account, &AccountManager::BindFacebook};
  }
  if (auto& apple = AppleLoginManager::Instance(); apple.IsCurrentPlatformSupported()) {
    Offer(apple, hooks.Apple, hooks.SignOutApple);
    hooks.BindApple = {account, &AccountManager::BindApple};
  }
}

}  // namespace

void RegisterAccount() {
  OfferSignIn();
  auto* links = &DeepLinkModel::Instance();
  EventBus::Register<DeepLinkEvent>({links, &DeepLinkModel::OnWorking});
  SceneHooks::Instance().loading.onServices += {links, &DeepLinkModel::OnLoading};
  // Called only so that the instance exists from now on.
  AccountGifts::Instance();
}
