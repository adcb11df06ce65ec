#pragma once
// AccountManager logs the player in and keeps it so: it renews a token that has expired, and once the game has asked
// for a login it tries again every half minute. It also counts the days on which the player has played.
//   AccountManager::Instance().Login([](bool success) { ... });

#include "framework/Singleton.h"
#include "framework/text/Enum.h"
#include "protocol/Protocol.h"

struct APIError;
struct SignInResult;

NAMED_ENUM(enum class, LoginStatus, LOGOUT, LOGIN_LOCKING, LOGIN, TOKEN_EXPIRED)

class AccountManager : public Manager<AccountManager> {
 public:
  // True when the player is logged in and the save agrees with the server's; a conflict is the player's to settle
  // first.
  using Done = Callback<void(bool)>;

  // By the first of these that the player has: the login that stands, the refresh token, Facebook, Apple, the device.
  // A login that stands, or one that is under way, is told inside this call: true for the one and false for the other.
  void Login(Done done = {}, Callback<void()> cancelled = {});

  void Relogin(const std::string& refreshToken, Done done);
  void LoginWithDeviceId(const std::string& deviceId, Done done);
  void LoginWithFacebook(const std::string& facebookToken, int facebookMode, Done done);
  void LoginWithApple(const std::string& identityToken, const std::string& authorizationCode, Done done);
  void LoginWithEmailAndPassword(const std::string& email, const std::string& password, Done done);
  void LoginWithEmailAndVerifyCode(const std::string& email, const std::string& verifyCode, Done done);

  LoginStatus Status() const { return status_; }
  bool HasLogin() const { return status_ == LoginStatus::LOGIN; }
  const std::string& Token() const { return token_; }
  const std::string& RefreshToken() const { return refreshToken_; }
  const Protocol::SLogin* LoginResult() const { return loginResult_.get(); }  // the last of this run, if there was one
  const std::string& LastErrorMessage() const { return lastErrorMessage_; }   // of a sign-in service

  bool HasBindFacebook() const;
  bool HasBindApple() const;
  bool HasBindEmail() const;

  void OnTokenExpire();
  void OnRefreshTokenExpire();  // the account has logged in on another device
  void Clear();                 // forgets the login

  void RefreshActiveDays();

 protected:
  void InitImmediately() override;
  void Update() override;

 private:
  void ReauthFacebook(Done done);
  bool GoesOn(const SignInResult& result, bool complete, const Done& done, const Callback<void()>& cancelled);
  void SendLogin(Protocol::CLogin request, Done done);
  void OnLoginSuccess(const Protocol::SLogin& reply);
  void OnLoginFailure(const APIError& error);

  LoginStatus status_ = LoginStatus::LOGOUT;
  std::string token_, refreshToken_, lastErrorMessage_;
  std::shared_ptr<const Protocol::SLogin> loginResult_;
  bool loginCalled_ = false;
  float autoLoginTimer_ = 0, refreshActiveTimer_ = 0;
  double nextRenewal_ = 0;  // Clock::UnscaledTime
};
