// The half of the AccountManager that ties the player's account to a person, so that another device finds it.

#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "net/NetHooks.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "sdk/device/DeviceHelper.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

StorageCommon& Common() { return StorageManager::Instance().GetStorage<StorageCommon>(); }

// A reply never replaces an account that is bound.
template <class Member> void Fill(Member& member, const std::string& value) {
  // An empty value from the reply changes nothing either. Overwriting Facebook and email fields
  // that are already set is left to UpdateStorageAfterLogin, which writes a login's reply.
  if (member().empty()) member = value;
}

// The server gives the account to this device, so that its next login finds it without the binding.
template <class Request> void Unbind(Callback<void()> unbound, AccountManager::Done done) {
  Request request;
  request.set_device_id(DeviceHelper::GetDeviceId());
  // A failed request answers false and leaves `unbound` uncalled, so the save keeps its binding
  // for as long as the server does.
  APIManager::Instance().Send(request, std::move(unbound), [done] { done(false); });
}

// The id leaves the save only when the service reports that the person is signed out; with no
// service set, that counts as done at once. boundId is captured by reference and used when the
// service answers, which may be after this call has returned, so it must be a member of the save
// and not a local copy.
template <class Member> void SignOut(const NetHooks::SignOut& service, Member& boundId, AccountManager::Done done) {
  const AccountManager::Done signedOut = [&boundId, done](bool success) {
    if (success) boundId.Clear();
    done(success);
  };
  if (service)
    service(signedOut);
  else
    signedOut(true);
}

}  // namespace

void AccountManager::BindFacebook(Done done, Callback<void()> cancelled) {
  Log::Note("[facebook] 1");
  // This looks only at the id in the save. A bound account counts as success, with no dialog and
  // no request.
  if (HasBindFacebook()) return done(true);
  if (NetHooks::Instance().signIn.isAccountBeingDeleted()) return Fail("the account is being deleted", done);
  // HasLogin is asked when the dialog answers, not when it opens, because a login can come or go
  // in between.
  auto bind = [this, done](const SignInResult& user) {
    if (HasLogin())
      BindFacebookWithServer(user.token, user.facebookMode, done);
    else
      LoginWithFacebook(user.token, user.facebookMode, done);
  };
  GetToken(Provider::Facebook, bind, done, std::move(cancelled));
}

void AccountManager::BindApple(Done done, Callback<void()> cancelled) {
  // HasBindApple is false where the Apple service is missing, even with an id in the save.
  // GetToken then ends in Fail, so the caller still gets an answer.
  if (HasBindApple()) return done(true);
  if (NetHooks::Instance().signIn.isAccountBeingDeleted()) return Fail("the account is being deleted", done);
  auto bind = [this, done](const SignInResult& user) {
    if (HasLogin())
      BindAppleWithServer(user.token, user.authorizationCode, done);
    else
      LoginWithApple(user.token, user.authorizationCode, done);
  };
  GetToken(Provider::Apple, bind, done, std::move(cancelled));
}

void AccountManager::EmailAccountC2SSendAddress(const std::string& emailAddress, EmailDone done) {
  Protocol::CSendEmailVerify request;
  request.set_email(emailAddress);
  // Success with code 0 means that the server took the request, not that the mail has arrived. A
  // failure carries the error's own code.
  auto failed = [done](const APIError& error) {
    Log::Error(" [EmailAccount] send address failure, errorCode: {0}, errorMsg: {1}", error.Name(), error.message);
    done(false, error.code);
  };
  APIManager::Instance().Send(
      request, [done] { done(true, 0); }, failed);
}

void AccountManager::EmailAccountBindEmailVerify(const std::string& emailAddress, const std::string& verifyCode,
                                                 EmailDone done) {
  Protocol::CBindEmailVerify request;
  request.set_email(emailAddress);
  request.set_verify(verifyCode);
  auto bound = [done](const Protocol::SBindEmailVerify& reply) {
    // The address is stored before the profile is asked for. False with code 0 therefore means
    // that the address was bound but the save wasn't agreed on.
    Fill(Common().email, reply.email());
    StorageManager::Instance().GetOrCreateProfile([done](bool agreed) { done(agreed, 0); });
  };
  APIManager::Instance().Send(request, bound, [done](const APIError& error) { done(false, error.code); });
}

void AccountManager::LogoutWithFacebook(Done done) {
  // The order is fixed: the server lets go of the binding, the service signs the person out, and
  // then the id leaves the save. Hook and save are looked up when the server has answered.
  auto signOut = [done] { SignOut(NetHooks::Instance().signIn.SignOutFacebook, Common().facebookId, done); };
  Unbind<Protocol::CUnbindFacebook>(signOut, done);
}

void AccountManager::LogoutWithApple(Done done) {
  // Without the service nothing is sent, so the server keeps its binding.
  if (!NetHooks::Instance().signIn.Apple) return done(false);
  auto signOut = [done] { SignOut(NetHooks::Instance().signIn.SignOutApple, Common().appleAccountId, done); };
  Unbind<Protocol::CUnbindApple>(signOut, done);
}

void AccountManager::LogoutWithEmailAccount(Done done) {
  // An address has no service to sign out of, so clearing it is the whole local step.
  auto forget = [done] {
    Common().email.Clear();
    done(true);
  };
  Unbind<Protocol::CUnbindEmailVerify>(forget, done);
}

void AccountManager::BindFacebookWithServer(const std::string& facebookToken, int facebookMode, Done done) {
  Protocol::CBindFacebook request;
  request.set_facebook_token(facebookToken);
  request.set_is_facebook_limited_mode(facebookMode == 1);
  auto bound = [done](const Protocol::SBindFacebook& reply) {
    Log::Note("[facebook] 9");
    Fill(Common().facebookId, reply.facebook_id());
    Fill(Common().facebookName, reply.facebook_name());
    Fill(Common().facebookEmail, reply.facebook_email());
    StorageManager::Instance().GetOrCreateProfile(done);
  };
  // The token is copied into the callback, since the caller's string may be gone when the server
  // answers.
  auto failed = [=, this](const APIError& error) {
    Log::Error("bind facebook failure errno {0} errmsg {1}", error.Name(), error.message);
    // Only the error for a person who has another account leads to a switch; other errors leave
    // the present login and its tokens alone. The switch uses the same token again, so the player
    // sees no second dialog.
    if (error.code != Protocol::FACEBOOK_ALREADY_BINDED_ERROR) return Fail(error.message, done);
    SwitchAccount([&](Done loggedIn) { LoginWithFacebook(facebookToken, facebookMode, loggedIn); }, done);
  };
  APIManager::Instance().Send(request, bound, {this, failed});
}

void AccountManager::BindAppleWithServer(const std::string& appleToken, const std::string& code, Done done) {
  Protocol::CBindApple request;
  request.set_apple_identity_token(appleToken);
  request.set_apple_authorization_code(code);
  auto bound = [done](const Protocol::SBindApple& reply) {
    Fill(Common().appleAccountId, reply.apple_account_id());
    StorageManager::Instance().GetOrCreateProfile(done);
  };
  auto failed = [=, this](const APIError& error) {
    Log::Error("bind apple failure errno {0} errmsg {1}", error.Name(), error.message);
    // As with Facebook, one code alone moves the device over. Identity token and authorization
    // code both serve again for that login.
    if (error.code != Protocol::APPLE_ID_ALREADY_BINDED_ERROR) return Fail(error.message, done);
    SwitchAccount([&](Done loggedIn) { LoginWithApple(appleToken, code, loggedIn); }, done);
  };
  APIManager::Instance().Send(request, bound, {this, failed});
}

// The person has an account already, and this device goes over to it. The player then chooses between the two saves;
// the server's may be older than the binding, so the login's reply is written once more.
void AccountManager::SwitchAccount(const Callback<void(Done)>& login, Done done) {
  auto loggedIn = [this, done](bool success) {
    // HasLogin is tested and not `success`, because a login can stand although the saves weren't
    // agreed on. loginResult_ is set here: after Clear the status becomes LOGIN again only through
    // OnLoginSuccess, which stores the reply.
    if (HasLogin()) UpdateStorageAfterLogin(*loginResult_);
    done(success);
  };
  // The old tokens go before the new login starts, so a failure leaves the device logged out and
  // not on the old account. `login` has to run inside this call, because the callers' lambdas hold
  // references.
  Clear();
  login({this, loggedIn});
}
