/*
 * Runs the player's login as a small state machine over status_. The ways of logging in differ
 * only in the CLogin they build; SendLogin sends it, one at a time, and hands the reply to
 * OnLoginSuccess or the error to OnLoginFailure. After a success the caller is answered once the
 * profile has been dealt with. Tokens and their expiry are kept in Preferences, from which
 * InitImmediately takes up the login of an earlier run. Update then renews an expired token, and
 * repeats a failed login while logsInByItself_ allows it. Facebook and Apple first need a token
 * from their sign-in service.
 */
#include "net/AccountManager.h"

#include "engine/io/Preferences.h"
#include "framework/text/Sha1.h"
#include "framework/text/StringUtils.h"
#include "net/APIManager.h"
#include "net/NetHooks.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "sdk/CommonGameEvent.h"
#include "sdk/ConfigurationController.h"
#include "sdk/SDKEvents.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/device/SystemInfomation.h"
#include "sdk/device/WrenlyNativeBridge.h"
#include "sdk/save/SafetyCopy.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

constexpr std::string_view kToken = "token", kRefreshToken = "refreshToken", kTokenExpire = "tokenExpire",
                           kFacebookReauth = "FBAccessTokenReauth";
constexpr float kAutoLoginInterval = 30, kActiveDaysInterval = 20;
constexpr float kRenewalPause = 5;  // or a server that refuses every new token would be asked in each frame

StorageCommon& Common() { return StorageManager::Instance().GetStorage<StorageCommon>(); }

// SendLogin adds these fields to each request, so the methods that build one set only what shows
// who the player is.
void DescribeDevice(Protocol::CLogin& request) {
  const auto& common = Common();
  request.set_adjust_id(common.adjustId());
  request.set_invite_code(common.inviteCode());
  request.set_idfa(common.idfa());
  request.set_idfv(common.idfv());
  request.set_gps_adid(common.gaid());
  request.set_firebase_instance_id(common.firebaseInstanceId());
  request.set_group_id(NetHooks::Instance().groups.GetGroups());
  request.set_device_id(DeviceHelper::GetDeviceId());
  request.set_platform(static_cast<Protocol::Platform>(DeviceHelper::GetPlatform()));
}

// These tell of goods that were paid for with this save, and stay with it when it gets another player.
constexpr std::string_view kNotesOfSave[] = {"payments:", "gift:"};

// The key must begin with the whole text, colon included: "gift:12" is kept, "gift" and
// "mygift:12" are not.
bool IsNoteOfSave(const std::string& key) {
  return std::ranges::any_of(kNotesOfSave, [&key](auto begin) { return key.starts_with(begin); });
}

void ForgetNotesOfPlayer(StorageDictionary<std::string, std::string>& notes) {
  // Keys are erased from a copy, because erasing from the dictionary while the loop walks it would
  // invalidate the loop's position.
  auto kept = notes();
  for (auto& [key, note] : notes())
    if (!IsNoteOfSave(key)) kept.erase(key);
  notes = std::move(kept);
}

// Without the service the sign-in fails.
void SignIn(const NetHooks::SignIn& service, Callback<void(const SignInResult&)> done) {
  service ? service(std::move(done)) : done({});
}

}  // namespace

void AccountManager::Login(Done done, Callback<void()> cancelled) {
  auto& hooks = NetHooks::Instance();
  // From here on Update repeats a failed login. LoginAsPerson takes this back while its dialog is
  // open.
  logsInByItself_ = true;
  Log::Note("account login loginStatus : {0}", EnumName(status_));
  const Done answered = [done](bool success) {
    done(success);
    NetHooks::Instance().groups.onLoginAnswered();
  };

  // The order of the branches matters. A refresh token spares the player the sign-in dialog, and
  // the device comes last, so that a save with a usable binding isn't logged in as whichever
  // player the device belongs to.
  if (HasLogin()) {
    if (Preferences::GetInt(kFacebookReauth) == 1)
      ReauthFacebook(answered);
    else if (SafetyCopy::goneBackTo)
      StorageManager::Instance().GetOrCreateProfile(answered);
    else
      answered(true);
    hooks.groups.onLogin();
  } else if (!refreshToken_.empty()) {
    Relogin(refreshToken_, done);
  } else if (HasBindFacebook()) {
    LoginAsPerson(Provider::Facebook, answered, std::move(cancelled));
  } else if (HasBindApple()) {
    LoginAsPerson(Provider::Apple, answered, std::move(cancelled));
  } else {
    LoginWithDeviceId(DeviceHelper::GetDeviceId(), answered);
  }
}

void AccountManager::Relogin(const std::string& refreshToken, Done done) {
  Protocol::CLogin request;
  request.set_refresh_token(refreshToken);
  SendLogin(std::move(request), std::move(done));
}

void AccountManager::LoginWithDeviceId(const std::string& deviceId, Done done) {
  Protocol::CLogin request;
  // deviceId goes into the checksum alone, while DescribeDevice sets the request's device_id from
  // DeviceHelper. Pass that same id, as Login does, or the two will speak of different devices.
  request.set_checksum(Sha1::HashEx(deviceId + ConfigurationController::Instance().APIServerSecret()));
  request.set_old_device_id(WrenlyNativeBridge::getDeivceId());
  SendLogin(std::move(request), std::move(done));
}

void AccountManager::LoginWithFacebook(const std::string& facebookToken, int facebookMode, Done done) {
  Protocol::CLogin request;
  request.set_facebook_token(facebookToken);
  request.set_is_facebook_limited_mode(facebookMode == 1);
  SendLogin(std::move(request), std::move(done));
}

void AccountManager::LoginWithApple(const std::string& identityToken, const std::string& authorizationCode, Done done) {
  Protocol::CLogin request;
  request.set_apple_identity_token(identityToken);
  request.set_apple_authorization_code(authorizationCode);
  SendLogin(std::move(request), std::move(done));
}

void AccountManager::LoginWithEmailAndPassword(const std::string& email, const std::string& password, Done done) {
  Protocol::CLogin request;
  request.set_email(email);
  request.set_password(password);
  SendLogin(std::move(request), std::move(done));
}

void AccountManager::LoginWithEmailAndVerifyCode(const std::string& email, const std::string& verifyCode, Done done) {
  Protocol::CLogin request;
  request.set_email(email);
  request.set_verify(verifyCode);
  SendLogin(std::move(request), std::move(done));
}

bool AccountManager::HasBindFacebook() const { return !Common().facebookId().empty(); }
bool AccountManager::HasBindApple() const {
  // An Apple id in the save doesn't count on a device without the service, since nobody could sign
  // in there. Login then goes on to the device.
  return NetHooks::Instance().signIn.Apple && !Common().appleAccountId().empty();
}
bool AccountManager::HasBindEmail() const { return !Common().email().empty(); }

void AccountManager::OnTokenExpire() {
  token_.clear();
  Preferences::Delete(kToken);
  Preferences::Delete(kTokenExpire);
  // With a refresh token, Update renews the login; without one the player is logged out. The
  // status is left alone while a login is under way, or LOGIN_LOCKING would be lifted and a second
  // request could start beside the first.
  if (HasLogin()) status_ = refreshToken_.empty() ? LoginStatus::LOGOUT : LoginStatus::TOKEN_EXPIRED;
}

void AccountManager::OnRefreshTokenExpire() {
  Log::Note("[异地登录] OnRefreshTokenExpire");  // "Login from elsewhere"
  refreshToken_.clear();
  Preferences::Delete(kRefreshToken);
  Preferences::Flush();
  // The status changes before the events go out, so a listener that asks HasLogin finds it false.
  status_ = LoginStatus::LOGOUT;
  // A save with neither binding goes on by itself, and as the refresh token is gone, it logs in
  // with the device. A bound one waits until the game calls Login.
  if (HasBindFacebook() || HasBindApple())
    logsInByItself_ = false;  // or two devices would throw each other out in turn
  SendCommonGameEvent(CommonGameEventType::AccountLoginOtherDevice);
  EventBus::Send(AccountLoginOtherDeviceEvent{});
}

// Only the login is forgotten. The bindings and playerId stay in the save, and logsInByItself_
// keeps its value, so Update may log in again after its interval.
void AccountManager::Clear() {
  token_.clear();
  refreshToken_.clear();
  status_ = LoginStatus::LOGOUT;
  for (auto key : {kToken, kTokenExpire, kRefreshToken}) Preferences::Delete(key);
  Preferences::Flush();
}

void AccountManager::RefreshActiveDays() {
  constexpr std::uint64_t kDay = 86'400;
  auto& days = Common().activeData;
  // Days are whole multiples of 86,400 seconds, not spans of 24 hours: 172,700 lies in day 1 and
  // 172,900 in day 2, so these 200 seconds make two days in a row. A clock that was set back gives
  // today <= last and changes nothing.
  const std::uint64_t now = DeviceHelper::CurrentTimeMillis() / 1000, today = now / kDay,
                      last = days.lastActiveTime / kDay;
  if (today <= last) return;
  ++days.totalActiveDays;
  days.lastActiveTime = now;
  // `last` was worked out before lastActiveTime changed, so it still names the earlier day. A gap
  // of one day or more starts the row again at 1.
  days.continuousActiveDays = today == last + 1 ? days.continuousActiveDays + 1 : 1;
}

void AccountManager::InitImmediately() {
  token_ = Preferences::GetText(kToken);
  refreshToken_ = Preferences::GetText(kRefreshToken);
  // The expiry is in milliseconds. A missing or unreadable one becomes 0 and so counts as past,
  // which leads to a renewal if there is a refresh token. With neither token usable, the status
  // stays LOGOUT.
  const auto expiry = StringUtils::ReadWhole<std::uint64_t>(Preferences::GetText(kTokenExpire)).value_or(0);
  if (!token_.empty() && DeviceHelper::CurrentTimeMillis() < expiry)
    status_ = LoginStatus::LOGIN;
  else if (!refreshToken_.empty())
    status_ = LoginStatus::TOKEN_EXPIRED;
}

void AccountManager::Update() {
  const bool mayLogIn = logsInByItself_ && status_ == LoginStatus::LOGOUT;
  // The timer isn't reset while the network is missing, so once it has passed 30 the login starts
  // as soon as the network is back.
  if (mayLogIn) autoLoginTimer_ += Clock::Delta();
  if (mayLogIn && autoLoginTimer_ > kAutoLoginInterval && APIManager::Instance().HasNetwork()) {
    autoLoginTimer_ = 0;
    Login([](bool success) { Log::Note("AutoLogin result = {0}", success); });
  }
  if (status_ == LoginStatus::TOKEN_EXPIRED && Clock::UnscaledTime() >= nextRenewal_) {
    // The pause is set before the request goes out, so it also holds when the new token is refused
    // at once. If the renewal itself fails, the status becomes LOGOUT and the slower login above
    // takes over, provided that the game has called Login.
    nextRenewal_ = Clock::UnscaledTime() + kRenewalPause;
    Relogin(refreshToken_, [](bool success) { Log::Note("relogin result = {0}", success); });
  }
  refreshActiveTimer_ += Clock::Delta();
  if (refreshActiveTimer_ > kActiveDaysInterval) {
    refreshActiveTimer_ = 0;
    RefreshActiveDays();
  }
}

// A sign-in that has failed is never followed by a login with the device, which may be another player's. A dialog that
// is open, or that the player has closed, doesn't come again by itself.
void AccountManager::LoginAsPerson(Provider provider, Done done, Callback<void()> cancelled) {
  // Update must not start a second login, and with it a second dialog, while this one is open.
  logsInByItself_ = false;
  auto login = [this, provider, done](const SignInResult& user) {
    // The dialog is over, so a request that fails from here on may be repeated by Update.
    logsInByItself_ = true;
    if (provider == Provider::Facebook)
      LoginWithFacebook(user.token, user.facebookMode, done);
    else
      LoginWithApple(user.token, user.authorizationCode, done);
  };
  auto failed = [this, done] {
    logsInByItself_ = true;
    done(false);
  };
  // Without this, GetToken would report a closed dialog to `failed`, which allows automatic logins
  // again, and the dialog would be back half a minute later.
  if (!cancelled) cancelled = [done] { done(false); };
  GetToken(provider, login, failed, std::move(cancelled));
}

void AccountManager::ReauthFacebook(Done done) {
  SendCommonGameEvent(CommonGameEventType::ReauthFacebookAccessTokenPop);
  EventBus::Send(ReauthFacebookAccessTokenPopEvent{});
  auto answered = [this, done](const SignInResult& user) {
    // The login that stands is kept, and so is the flag in Preferences, so the next Login asks for
    // the token again.
    if (user.token.empty()) {
      lastErrorMessage_ = user.error;
      SendCommonGameEvent(CommonGameEventType::ReauthFacebookAccessTokenFailure);
      EventBus::Send(ReauthFacebookAccessTokenFailureEvent{});
      return done(false);
    }
    SendCommonGameEvent(CommonGameEventType::ReauthFacebookAccessTokenSuccess);
    EventBus::Send(ReauthFacebookAccessTokenSuccessEvent{});
    // The flag is cleared as soon as there is a token, whether or not the login that follows
    // succeeds.
    Preferences::SetInt(kFacebookReauth, 0);
    LoginWithFacebook(user.token, user.facebookMode, done);
  };
  SignIn(NetHooks::Instance().signIn.ReauthFacebook, {this, answered});
}

// Exactly one of the three callbacks hears of it.
void AccountManager::GetToken(Provider provider, Callback<void(const SignInResult&)> use, Done done,
                              Callback<void()> cancelled) {
  const bool isApple = provider == Provider::Apple;
  auto answered = [=, this](const SignInResult& user) {
    // Apple's login needs the authorization code too, so a token alone counts as a failure there.
    // A complete answer wins over its `cancelled` mark.
    const bool isComplete = !user.token.empty() && (!isApple || !user.authorizationCode.empty());
    if (isComplete)
      use(user);
    else if (user.cancelled && cancelled)
      cancelled();
    else
      Fail(user.error, done);
  };
  auto& services = NetHooks::Instance().signIn;
  SignIn(isApple ? services.Apple : services.Facebook, {this, answered});
}

void AccountManager::Fail(const std::string& message, const Done& done) {
  // The message is stored first, so that `done` can already read it through LastErrorMessage.
  lastErrorMessage_ = message;
  done(false);
}

void AccountManager::SendLogin(Protocol::CLogin request, Done done) {
  // A second login is turned away inside the call and leaves the first one's callbacks alone.
  // OnLoginSuccess and OnLoginFailure both end the lock.
  if (status_ == LoginStatus::LOGIN_LOCKING) {
    Log::Note("LOGIN_LOCKING");
    return done(false);
  }
  status_ = LoginStatus::LOGIN_LOCKING;
  DescribeDevice(request);
  SendCommonGameEvent(CommonGameEventType::LoginStart);
  auto failed = [this, done](const APIError& error) {
    OnLoginFailure(error);
    done(false);
  };
  auto answered = [this, done, failed](const Protocol::SLogin& reply) {
    // Such a reply goes the way of an error. Taken as a success, it would store an empty token or
    // write player 0, which stands for no player, into the save.
    if (reply.token().empty() || reply.player_id() == 0)
      return failed({Protocol::UNKNOWN_ERROR, "the reply names no player"});
    OnLoginSuccess(reply);
    // The status is LOGIN by now, so `done` may hear false from the profile while HasLogin is
    // true.
    StorageManager::Instance().GetOrCreateProfile(done);
  };
  APIManager::Instance().Send(request, {this, answered}, {this, failed});
}

void AccountManager::OnLoginSuccess(const Protocol::SLogin& reply) {
  SendCommonGameEvent(CommonGameEventType::LoginSuccess);
  token_ = reply.token();
  refreshToken_ = reply.refresh_token();
  status_ = LoginStatus::LOGIN;
  loginResult_ = std::make_shared<Protocol::SLogin>(reply);
  Preferences::SetText(kToken, token_);
  Preferences::SetText(kRefreshToken, refreshToken_);
  // expire() is a span in milliseconds, stored as a point in time: at 1,000,000 with a span of
  // 3,600,000 the text is "4600000", which InitImmediately compares with the clock.
  Preferences::SetText(kTokenExpire, std::to_string(DeviceHelper::CurrentTimeMillis() + reply.expire()));
  // This must come before UpdateStorageAfterLogin, which overwrites playerId and would make the
  // two look equal. A save with player 0 has had no player yet, so there is nothing to forget.
  if (Common().playerId != 0u && Common().playerId != reply.player_id()) StorageManager::Instance().ForgetServerSave();
  UpdateStorageAfterLogin(reply);
  StorageManager::Instance().SaveToLocal();  // the tokens and their player in one step

  Guarded("LoginEvent", [] { EventBus::Send(LoginEvent{}); });
  APIManager::Instance().HeartBeat();
  APIManager::Instance().CloseWebsockets();
  NetHooks::Instance().groups.onGroupId(reply.group_id());
  NetHooks::Instance().groups.onLogin();
}

void AccountManager::OnLoginFailure(const APIError& error) {
  SendCommonGameEvent(CommonGameEventType::LoginFailure, {error.Name(), error.message});
  // The refresh token stays, so the next Login tries it again before any dialog.
  status_ = LoginStatus::LOGOUT;
  if (APIManager::Instance().HasServer())
    Log::Error("login failed errno = {0} errmsg = {1}", error.Name(), error.message);
}

void AccountManager::UpdateStorageAfterLogin(const Protocol::SLogin& reply) {
  auto& common = Common();
  // The comparison needs the old playerId, so it stands before the assignment. When SwitchAccount
  // calls this again for the same player, the notes are left alone.
  if (common.playerId != reply.player_id()) ForgetNotesOfPlayer(common.extensions);
  common.playerId = reply.player_id();

  // For these fields the server's value wins, but an empty one means no news and doesn't erase
  // what the save holds.
  auto replace = [](auto& member, const std::string& value) {
    if (!value.empty()) member = value;
  };
  replace(common.facebookId, reply.facebook_id());
  replace(common.facebookName, reply.facebook_name());
  replace(common.facebookEmail, reply.facebook_email());
  replace(common.email, reply.email());

  // These describe the install or the player's first known place, so a later login from another
  // country doesn't change them.
  auto fill = [](auto& member, const std::string& value) {
    if (member().empty()) member = value;
  };
  if (common.installedAt == 0) common.installedAt = reply.timestamp();
  fill(common.adid, SystemInfomation::GetADID());
  fill(common.country, reply.region().country_code());
  fill(common.region, reply.region().region_code());
  fill(common.timeZone, reply.region().time_zone());
  fill(common.appleAccountId, reply.apple_account_id());
}
