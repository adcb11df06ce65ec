#pragma once
// AccountManager logs the player in and keeps it so: it renews a token that has expired, and once the game has asked
// for a login it tries again every half minute. It binds the account to a person, and counts the days on which the
// player has played.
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
  // Only after damage to the save the server is asked first for a later one.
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
  const std::string& LastErrorMessage() const { return lastErrorMessage_; }   // of a sign-in or a binding

  bool HasBindFacebook() const;
  bool HasBindApple() const;
  bool HasBindEmail() const;

  // Binding. Logged out, it is a login as that person. A person who has another account takes this device over to it,
  // and the player chooses between the two saves. Without `cancelled` a closed dialog is a failure.
  void BindFacebook(Done done, Callback<void()> cancelled = {});
  void BindApple(Done done, Callback<void()> cancelled = {});
  using EmailDone = Callback<void(bool success, int errorCode)>;
  void EmailAccountC2SSendAddress(const std::string& emailAddress, EmailDone done);  // the server mails a code
  void EmailAccountBindEmailVerify(const std::string& emailAddress, const std::string& verifyCode, EmailDone done);

  // Unbinding. The player stays logged in.
  void LogoutWithFacebook(Done done);
  void LogoutWithApple(Done done);
  void LogoutWithEmailAccount(Done done);

  void OnTokenExpire();
  void OnRefreshTokenExpire();  // the account has logged in on another device
  void Clear();                 // forgets the login

  void RefreshActiveDays();

 protected:
  void InitImmediately() override;
  void Update() override;

 private:
  enum class Provider { Facebook, Apple };

  void LoginAsPerson(Provider provider, Done done, Callback<void()> cancelled);
  void ReauthFacebook(Done done);
  void GetToken(Provider provider, Callback<void(const SignInResult&)> use, Done done, Callback<void()> cancelled);
  void Fail(const std::string& message, const Done& done);
  void SendLogin(Protocol::CLogin request, Done done);
  void OnLoginSuccess(const Protocol::SLogin& reply);
  void OnLoginFailure(const APIError& error);
  static void UpdateStorageAfterLogin(const Protocol::SLogin& reply);

  // In AccountBinding.cpp.
  void BindFacebookWithServer(const std::string& facebookToken, int facebookMode, Done done);
  void BindAppleWithServer(const std::string& appleToken, const std::string& code, Done done);
  void SwitchAccount(const Callback<void(Done)>& login, Done done);

  LoginStatus status_ = LoginStatus::LOGOUT;
  std::string token_, refreshToken_, lastErrorMessage_;
  std::shared_ptr<const Protocol::SLogin> loginResult_;
  bool logsInByItself_ = false;
  float autoLoginTimer_ = 0, refreshActiveTimer_ = 0;
  double nextRenewal_ = 0;  // Clock::UnscaledTime
};
