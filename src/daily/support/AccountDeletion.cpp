#include "daily/support/AccountDeletion.h"

#include "engine/io/PreferenceFile.h"
#include "engine/io/Preferences.h"
#include "framework/events/EventBus.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "net/NetHooks.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "sdk/SDKEvents.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

constexpr std::string_view kWish = "DeleteAccountOf";  // the id of that player
constexpr std::string_view kRunOnce = "RunOnce", kDamagedSave = "StorageDataDamaged";
constexpr double kRetrySeconds = 10;

bool WishStands() { return Preferences::Has(kWish); }
std::string PlayerId() { return std::to_string(StorageManager::Instance().GetStorage<StorageCommon>().playerId); }

}  // namespace

bool AccountDeletion::CanAsk() { return APIManager::Instance().HasNetwork() && AccountManager::Instance().HasLogin(); }

void AccountDeletion::Delete(Callback<void(bool)> failed) {
  failed_ = std::move(failed);
  Preferences::SetText(kWish, PlayerId());
  Preferences::FlushToDisk();
  if (!isAsking_) Send();
}

void AccountDeletion::DeleteHere() { Run(Wipe()); }

void AccountDeletion::InitImmediately() {
  NetHooks::Instance().groups.onLogin += {this, &AccountDeletion::Pursue};
  NetHooks::Instance().signIn.isAccountBeingDeleted = &WishStands;
  Every(kRetrySeconds, &AccountDeletion::Pursue);
  // The server has forgotten the login, as it does with a deleted account. The next login tells whether that is so.
  EventBus::Register<AccountLoginOtherDeviceEvent>({this, [] {
                                                      if (WishStands()) AccountManager::Instance().Login();
                                                    }});
}

void AccountDeletion::Pursue() {
  if (!WishStands() || !CanAsk()) return;
  // Nobody can change to another account now. So a login that yields one shows that the old one has gone, and the new
  // one is never deleted in its place.
  if (PlayerId() != Preferences::GetText(kWish))
    LeaveNewAccount();
  else if (!isAsking_)
    Send();
}

// The login has bound the new account to the same person as the old one, and the fresh start would be bound again.
// Without an answer the next login tries once more.
void AccountDeletion::LeaveNewAccount() {
  auto& account = AccountManager::Instance();
  const AccountManager::Done unbound = {this, [this](bool isUnbound) {
                                          if (isUnbound) Run(Wipe());
                                        }};
  if (account.HasBindFacebook())
    account.LogoutWithFacebook(unbound);
  else if (account.HasBindApple())
    account.LogoutWithApple(unbound);
  else
    return unbound(true);
  account.Clear();  // the request has left with the login; from here on nothing is uploaded
}

void AccountDeletion::Send() {
  isAsking_ = true;
  Protocol::CDeleteAccount request;
  request.set_confirm(true);
  APIManager::Instance().Send(request, {this, [this] { Run(Wipe()); }}, {this, &AccountDeletion::OnError});
}

void AccountDeletion::OnError(const APIError& error) {
  isAsking_ = false;
  const bool isRefused =
      error.reply && error.code != Protocol::TOKEN_EXPIRE_ERROR && error.code != Protocol::UNKNOWN_ERROR;
  if (isRefused) {
    Preferences::Delete(kWish);
    Preferences::Flush();
  }
  std::exchange(failed_, {})(!isRefused);
}

Task<> AccountDeletion::Wipe() {
  AccountManager::Instance().Clear();  // from here on nothing is uploaded
  co_await EndOfFrame();               // and after this no feature writes into the save
  auto& save = StorageManager::Instance();
  save.Clear();
  for (auto key : {kRunOnce, kWish, kDamagedSave}) Preferences::Delete(key);
  PreferenceFile::RemoveCopies();
  save.SaveToLocal(true);
  Engine::Quit();
}
