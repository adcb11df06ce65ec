/*
 * Runs the social network's sign-in and reports each result through the dispatcher. Login first
 * looks for a usable token, and otherwise OpenDialog shows the dialog and routes its answer to the
 * callback of the calling method. The callbacks check the token again, build userInfo_ from it
 * with CurrentUser and hand it to Report. In limited mode an authentication token with a nonce
 * takes the place of the access token, so the mode decides which token is checked and read.
 * Purchases and app events pass straight to the service once it is initialized.
 */
#include "ads/plugins/FacebookSDKPlugin.h"

#include "ads/hub/PluginsInfoManager.h"
#include "engine/core/Bytes.h"
#include "framework/text/StringUtils.h"
#include "sdk/device/WrenlyNativeBridge.h"

namespace {

using namespace Constants;

// With this name in the list, OpenDialog asks for publish permissions instead of read permissions.
constexpr auto* kPublish = "publish_actions";

template <class List, class T> bool Has(const List& list, const T& entry) {
  return std::ranges::count(list, entry) > 0;
}
SDKError Cancelled(std::string message) { return {.err = kErrorUserCanceled, .errmsg = std::move(message)}; }
SDKError Failed(const SocialService::Result& result) {
  return {.err = kErrorChannelError, .channelErrno = -1, .errmsg = result.error};
}
const SDKError kNotLoggedIn{.err = kErrorNotLogin, .errmsg = "should login first"};

}  // namespace

// The bridge's callback calls into this plugin, so it must not outlast it.
FacebookSDKPlugin::~FacebookSDKPlugin() { WrenlyNativeBridge::refreshAccessToken = nullptr; }

void FacebookSDKPlugin::Initialize() {
  m_PluginDefine = {.m_PluginName = FaceBook, .m_PluginVersion = "1.0"};
  // The nonce goes out with a limited login and is compared when its token is checked, so it has
  // to be read before either happens.
  if (auto* config = PluginsInfoManager::Instance().GetPluginConfig<FacebookConfigInfo>(FaceBook))
    nonce_ = config->Nonce;
  auto refresh = [this](std::function<void()> done) { service_->RefreshAccessToken(OnMainThread<>(done)); };
  WrenlyNativeBridge::refreshAccessToken = {this, refresh};
  // A service that already runs gets no second Initialize, only the activation that InitCallback
  // would otherwise do.
  if (service_->IsInitialized()) return service_->ActivateApp();
  auto showGame = [this](bool isGameShown) { cover_.OnHideTessary(isGameShown); };
  service_->Initialize(OnMainThread<>({this, &FacebookSDKPlugin::InitCallback}), OnMainThread<bool>({this, showGame}));
}

void FacebookSDKPlugin::Login(const Permissions& permissions) {
  Log::Note("FacebookSDKPlugin.Login");
  const auto names = decodePermission(permissions);
  if (IsTokenExists()) {
    Log::Note("FacebookSDKPlugin.Login {0}----> there is a existing token",
              IsFacebookLimitedLoginMode ? "LIMITED " : "");
    // Nothing is shown here. AuthCallback finds the good token and reports success, so the empty
    // result is never looked at. A limited token is accepted without comparing permissions.
    if (IsFacebookLimitedLoginMode || HasPermissions(names)) return AuthCallback({});
    Log::Note("FacebookSDKPlugin.Login ----> because permission not satisfy, we still will login.");
  }
  OpenDialog(names, &FacebookSDKPlugin::AuthCallback);
}

void FacebookSDKPlugin::ReauthToken(const Permissions& permissions) {
  Log::Note("facebooksdk ReauthToken 1");
  OpenDialog(decodePermission(permissions), &FacebookSDKPlugin::ReAuthCallback);
}

void FacebookSDKPlugin::RefreshUserInfo() {
  Log::Note("FacebookSDKPlugin.Refreshing UserInfo");
  service_->Graph(SocialService::Get, "/me?fields=name,id,email,picture", {},
                  OnMainThread<const Result&>({this, &FacebookSDKPlugin::UserInfoCallback}));
}

void FacebookSDKPlugin::ChangePermission(const Permissions& permissions) {
  Log::Note("FacebookSDKPlugin.ChangePermission");
  OpenDialog(decodePermission(permissions), &FacebookSDKPlugin::PermissionCallback);
}

void FacebookSDKPlugin::Logout() {
  service_->LogOut();
  // Reset before the report, which sends userInfo_ along.
  userInfo_.reset();
  Report(outcomes_.onLogoutOver);
}

void FacebookSDKPlugin::LogAdEvent(AD_Type type, AD_Event_Type event) {
  if (type != AD_Type::Interstitial && type != AD_Type::RewardVideo) return Log::Warning("Ad Type Not Supported");
  if (!service_->IsInitialized()) return;
  // An event other than Impression is counted as a click.
  service_->LogAppEvent(event == AD_Event_Type::Impression ? "AdImpression" : "AdClick", 1.0,
                        {{"ad_type", type == AD_Type::Interstitial ? "Interstitial" : "Rewarded"}});
}

void FacebookSDKPlugin::LogPurchaseEvent(double price, const std::string& currency, const std::string& productID) {
  LogPurchase(price, currency, {{"product_id", productID}});
}

void FacebookSDKPlugin::LogPurchase(double price, const std::string& currency, const Json::Object& parameters) {
  if (service_->IsInitialized()) service_->LogPurchase(price, currency, parameters);
}

void FacebookSDKPlugin::LogAppEvent(const std::string& name, const Json::Object& parameters) {
  // An event without parameters has no value to sum, while one with parameters gets 0.
  const auto valueToSum = parameters.empty() ? std::nullopt : std::optional(0.0);
  if (service_->IsInitialized()) service_->LogAppEvent(name, valueToSum, parameters);
}

FacebookSDKPlugin::Names FacebookSDKPlugin::decodePermission(const Permissions& codes) {
  Names names;
  // This assigns the whole list, so it has to stay ahead of the lines that append. Codes for basic
  // info and the friend list give public_profile, email and user_friends, whatever order the codes
  // came in.
  if (Has(codes, kUserPermissionBasicInfo)) names = {"public_profile", "email"};
  if (Has(codes, kUserPermissionPublish)) names.emplace_back(kPublish);
  if (Has(codes, kUserPermissionFriendList)) names.emplace_back("user_friends");
  return names;
}

// The list always begins with the code of publishing, granted or not.
FacebookSDKPlugin::Permissions FacebookSDKPlugin::encodePermission(const Names& names) {
  Permissions codes{kUserPermissionPublish};
  if (Has(names, "public_profile")) codes.push_back(kUserPermissionBasicInfo);
  if (Has(names, "publish")) codes.push_back(kUserPermissionPublish);
  if (Has(names, "user_friends")) codes.push_back(kUserPermissionFriendList);
  return codes;
}

// Turns the URL alphabet back into the standard one and restores the padding that base64url leaves
// out. A text of 6 characters gets two "=", one of 7 gets one. A remainder of 1 can't come from
// whole bytes and throws, which IsLimitedTokenExists catches.
std::string FacebookSDKPlugin::Base64UrlDecode(std::string text) {
  if (text.size() % 4 == 1) throw std::invalid_argument("Illegal base64url string!");
  std::ranges::replace(text, '-', '+');
  std::ranges::replace(text, '_', '/');
  while (text.size() % 4 != 0) text += '=';
  return FromBase64(text);
}

void FacebookSDKPlugin::InitCallback() {
  if (service_->IsInitialized())
    service_->ActivateApp();
  else
    Log::Warning("FacebookSDKPlugin ----> Failed to Initialize Facebook SDK");
}

bool FacebookSDKPlugin::IsTokenExists() const {
  if (IsFacebookLimitedLoginMode) return IsLimitedTokenExists();
  const auto token = service_->CurrentAccessToken();
  // The expiry is in milliseconds here, unlike the seconds in a limited token.
  return token && token->expiresAtMs > Clock::UtcMs();
}

// Only whether it is worth sending. The server checks its signature.
bool FacebookSDKPlugin::IsLimitedTokenExists() const {
  const auto token = service_->CurrentAuthenticationToken();
  if (!token) return false;
  // A token made for another nonce doesn't belong to this configuration's logins and leads to a
  // new dialog.
  if (token->nonce != nonce_) {
    Log::Note("facebook token nonce check error!");
    return false;
  }
  // A JWT is a header, a payload and a signature joined by dots. The expiry sits in the payload,
  // the middle part.
  const auto parts = StringUtils::Split(token->text, '.');
  if (parts.size() != 3) {
    Log::Note("facebook Token is not valid JWT");
    return false;
  }
  try {
    const auto expiry = Json::Parse(Base64UrlDecode(std::string(parts[1])))["exp"].TryGet<std::int64_t>();
    if (!expiry) return false;
    // The "exp" claim counts seconds, so the clock is cut down to seconds as well. At
    // 1700000000500 ms now is 1700000000, and a token with exactly that expiry no longer counts.
    const auto now = Clock::UtcMs() / 1000;
    Log::Note("facebook limited token, Expiration: {0}, UtcNow: {1}, isE={2}", *expiry, now, *expiry > now);
    return *expiry > now;
  } catch (const std::exception& error) {
    // Bad base64 and bad JSON both end here and count as no token, so Login falls back to the
    // dialog.
    Log::Note("facebook token error format = {0}", error.what());
    return false;
  }
}

bool FacebookSDKPlugin::HasPermissions(const Names& names) const {
  // Throws if there is no access token, so call it only after IsTokenExists and outside limited
  // mode, as Login does.
  const auto granted = service_->CurrentAccessToken().value().permissions;
  // Works on a copy and strikes out what is granted. What remains is logged by name, and an empty
  // request counts as satisfied.
  auto missing = names;
  std::erase_if(missing, [&](auto& name) { return Has(granted, name); });
  for (auto& name : missing) Log::Note("FacebookSDKPlugin.Login ----> permission {0} requested is not exists", name);
  return missing.empty();
}

// Needs a token of the current mode, since value() throws without one. The callbacks call
// IsTokenExists first. The result has no name or email, which come only with UserInfoCallback.
UserInfo FacebookSDKPlugin::CurrentUser() const {
  if (IsFacebookLimitedLoginMode) {
    const auto token = service_->CurrentAuthenticationToken().value();
    return {.userId = token.userId,
            .userToken = token.text,
            .status = kLoginStatusUserLogin,
            .facebookMode = UserInfo::Limited};
  }
  const auto token = service_->CurrentAccessToken().value();
  return {.userId = token.userId,
          .userToken = token.text,
          .status = kLoginStatusUserLogin,
          .userPermissions = encodePermission(token.permissions)};
}

// The handler is a member pointer, so login, renewed login and permission change can share one
// dialog and still report to their own outcomes.
void FacebookSDKPlugin::OpenDialog(const Names& names, Handler handler) {
  // A second report of this dialog could be taken for the answer to a later one.
  auto once = [this, handler, isAnswered = false](const Result& result) mutable {
    if (isAnswered) return;
    isAnswered = true;
    (this->*handler)(result);
  };
  const auto done = OnMainThread<const Result&>({this, once});
  if (IsFacebookLimitedLoginMode) return service_->LogIn(SocialService::Limited, names, nonce_, done);
  // A single publish name turns the whole request into one for publish permissions, even if read
  // permissions are in the list.
  const auto kind = Has(names, kPublish) ? SocialService::PublishPermissions : SocialService::ReadPermissions;
  service_->LogIn(kind, names, "", done);
}

// A good token counts whatever the dialog says.
void FacebookSDKPlugin::AuthCallback(const Result& result) {
  if (IsTokenExists()) {
    userInfo_ = CurrentUser();
    return Report(outcomes_.onLoginOver);
  }
  if (result.cancelled) return Report(outcomes_.onLoginOver, Cancelled("user canceled"));
  Log::Note("FacebookSDKPlugin.AuthCallback ----> login error {0}", result.error);
  Report(outcomes_.onLoginOver, Failed(result));
}

void FacebookSDKPlugin::ReAuthCallback(const Result& result) {
  auto& outcome = outcomes_.onReauthAccessTokenOver;
  // Unlike in AuthCallback, cancelling wins here even over a token that is still good, since the
  // player was asked to confirm anew.
  if (result.cancelled) return Report(outcome, Cancelled("ReAuthCallback user canceled"));
  if (!IsTokenExists()) return Report(outcome, Failed(result));
  userInfo_ = CurrentUser();
  Report(outcome);
}

void FacebookSDKPlugin::PermissionCallback(const Result& result) {
  auto& outcome = outcomes_.onChangePermissionOver;
  if (result.cancelled) return Report(outcome, Cancelled("user canceled"));
  if (!result.error.empty()) return Report(outcome, Failed(result));
  // The player may have logged out while the dialog was open. The check also guards the reads of
  // userInfo_ and the call of CurrentUser below.
  if (!userInfo_ || !IsTokenExists()) return Report(outcome, kNotLoggedIn);
  auto user = CurrentUser();
  // CurrentUser knows only what the token holds, so the name and email fetched earlier are carried
  // over by hand.
  user.userName = userInfo_->userName;
  user.email = userInfo_->email;
  userInfo_ = std::move(user);
  Report(outcome);
}

void FacebookSDKPlugin::UserInfoCallback(const Result& result) {
  auto& outcome = outcomes_.onRefreshUserInfoOver;
  if (result.cancelled) return Report(outcome, Cancelled("canceled"));
  if (!result.error.empty()) return Report(outcome, Failed(result));
  // A logout during the request leaves no user to fill in.
  if (!userInfo_) return Report(outcome, kNotLoggedIn);
  Json person;
  try {
    person = Json::Parse(result.raw);
  } catch (const JsonError& error) {
    return Report(outcome, Failed({.error = error.what()}));
  }
  // A member that isn't text, such as an email the player didn't share, becomes empty and replaces
  // the earlier value.
  auto text = [&](std::string_view member) { return person[member].IsText() ? person[member].Get<std::string>() : ""; };
  userInfo_->userName = text("name");
  userInfo_->email = text("email");
  Report(outcome);
}

// Sends userInfo_ as it stands, so callers have to update or reset it first. After a failed login
// it may still hold the earlier user.
void FacebookSDKPlugin::Report(const UserLoginDispatcher::Outcome& outcome, const SDKError& error) const {
  outcome(m_PluginDefine.m_PluginName, userInfo_, error);
}
