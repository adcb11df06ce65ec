/*
 * Fetches the player's mail from the server once a minute, and pays the rewards of a claimed mail
 * once, also when a reply is lost or the game is killed. ClaimMail writes a note into the save and
 * sends the claim; when the grant arrives, Settle turns the note into "paid" and hands out the
 * rewards. A note that stayed open is taken up by OnList: if its mail is no longer listed,
 * CheckClaim asks the server whether it was granted. The note must be on the disk before the
 * request leaves. Read marks are kept apart from all this, in Preferences.
 */
#include "daily/mail/MailDataModel.h"

#include "ads/Interruption.h"
#include "app/UserData.h"
#include "app/localisation/LocalizationManager.h"
#include "config/tables/MergeConfigManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/core/Json.h"
#include "engine/io/Preferences.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/mail.pb.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"

namespace {

constexpr std::string_view kReadState = "MAIL_READ_STATE";

// --- The notes of claims in the save: under "mail:ID" the rewards, "101,5;201,30", and later "paid" ---

const std::string kNotePrefix = "mail:", kPaid = "paid";

auto& Notes() { return StorageManager::Instance().GetStorage<StorageCommon>().extensions; }
bool IsPaid(const std::string& mailId) { return Notes().Get(kNotePrefix + mailId) == kPaid; }
// An open note means that a claim was begun and that its end isn't known here yet.
bool IsOpen(const std::string& mailId) { return Notes().Contains(kNotePrefix + mailId) && !IsPaid(mailId); }

// The rewards go into the note because the mail may have left the list by the time they are paid.
// False means that the note didn't reach the disk.
bool NoteClaim(const SystemMail& mail) {
  std::string rewards;
  for (auto& reward : mail.rewards)
    rewards += Format("{0}{1},{2}", {rewards.empty() ? "" : ";", reward.id, reward.count});
  Notes().Set(kNotePrefix + mail.id, rewards);
  return StorageManager::Instance().SaveToLocal(true);
}

void DropNote(const std::string& mailId) {
  // A "paid" note stays, since it keeps the mail from being listed or paid again.
  if (IsOpen(mailId)) Notes().Remove(kNotePrefix + mailId);
}

std::vector<std::string> OpenClaims() {
  // The ids are copied out, so notes may change while the caller goes through them.
  std::vector<std::string> ids;
  for (auto& [key, note] : Notes())
    if (key.starts_with(kNotePrefix) && note != kPaid) ids.push_back(key.substr(kNotePrefix.size()));
  return ids;
}

// --- The server's words ---

SystemMail Read(const Protocol::Mail& sent) {
  // The server's numbers are unsigned, and a plain cast would make 3000000000 negative. Here it
  // becomes 2147483647.
  auto toInt = [](std::uint32_t number) { return static_cast<int>(std::min<std::uint32_t>(number, INT_MAX)); };
  SystemMail mail{.id = sent.mail_id(), .words = {sent.mail_info().title(), sent.mail_info().message()}};
  for (auto& [locale, info] : sent.locale_mail_infos()) mail.translations[locale] = {info.title(), info.message()};
  for (auto& reward : sent.rewards()) mail.rewards.push_back({toInt(reward.reward_id()), toInt(reward.reward_value())});
  return mail;
}

bool IsRefusal(const APIError& error) {
  return error.code == Protocol::HOME_NO_MAIL_ERROR || error.code == Protocol::HOME_ALREADY_CLAIMED_ERROR;
}

void ReportItems(const std::vector<ResData>& rewards) {
  for (auto& reward : rewards) {
    // Resources, and ids without an item's configuration, are passed over.
    const auto* item =
        UserData::IsResource(reward.id) ? nullptr : MergeConfigManager::Instance().GetItemConfig(reward.id);
    if (!item) continue;
    GameBIManager::Instance().SendMergeEvent({.type = MergeEventType::MergeChangeReasonEmailRead,
                                              .itemAId = item->Id,
                                              .itemALevel = item->Level,
                                              .isChange = true,
                                              .extras = {{"count", std::to_string(reward.count)}}});
  }
}

void TellChange() { EventDispatcher::DispatchEvent(EventEnum::GLOBAL_MAIL_UPDATED); }

}  // namespace

const SystemMail::Words& SystemMail::InPlayersLanguage() const {
  // The result refers into this mail, so it mustn't be kept longer than the mail.
  for (const std::string& locale : {LocalizationManager::Instance().GetCurrentLocale(), std::string("en")})
    if (const auto found = translations.find(locale); found != translations.end()) return found->second;
  return words;
}

// --- The list ---

void MailDataModel::RequestMailList() {
  // Without the stop, each call would add another loop that asks every minute.
  polling_.Stop();
  polling_ = Run(Poll());
}

void MailDataModel::Forget() {
  StopTasks();
  mails_.clear();
  TellChange();
}

// --- Claiming ---

void MailDataModel::ClaimMail(const std::string& mailId, Callback<void(bool)> ended) {
  const auto* mail = FindMail(mailId);
  const bool canAsk = APIManager::Instance().HasNetwork() && AccountManager::Instance().Status() != LoginStatus::LOGOUT;
  if (!canAsk) return ended(false);
  if (!mail || !IsSaveSettled() || IsPaid(mailId) || claiming_.contains(mailId)) return ended(true);
  // This has to be read before NoteClaim, which itself leaves an open note.
  const bool wasInDoubt = IsOpen(mailId);
  if (!NoteClaim(*mail)) return ended(true);  // the disk is full: the mail waits

  // If the save isn't settled when the grant arrives, Settle does nothing. The note stays open,
  // and a later list without the mail leads to CheckClaim.
  auto granted = [this, mailId, ended] {
    claiming_.erase(mailId);
    Settle(mailId);
    ended(true);
  };
  // After an error that is no refusal, both the note and the mail stay, so the player can try
  // again.
  auto failed = [this, mailId, ended, wasInDoubt](const APIError& error) {
    claiming_.erase(mailId);
    Log::Note("OnClaimError Error {0}  {1}", error.Name(), error.message);
    if (IsRefusal(error)) {
      // It may have been granted to an earlier claim whose reply was lost. That is checked after the new list.
      if (!wasInDoubt) DropNote(mailId);
      RequestMailList();
    }
    ended(error.reply != nullptr);
  };
  Protocol::CClaimMail request;
  request.set_mail_id(mailId);
  claiming_.insert(mailId);
  APIManager::Instance().Send(request, {this, granted}, {this, failed});
  Log::Note("Claim mail Id : {0}", mailId);
}

// --- Read marks ---

const SystemMail* MailDataModel::GetAnyNoReadMail() {
  // The pointer leads into mails_, and is good only until the list next changes.
  for (auto& mail : mails_)
    if (!IsMailReaded(mail.id)) return &mail;
  return nullptr;
}

bool MailDataModel::IsMailReaded(const std::string& id) { return ReadFlags().contains(id) && ReadFlags().at(id); }

void MailDataModel::ReadMail(const std::string& id, bool isRead) {
  ReadFlags()[id] = isRead;
  Preferences::SetText(kReadState, Json(Json::Object(ReadFlags().begin(), ReadFlags().end())).Write());
}

// --- Inside ---

Task<> MailDataModel::Poll() {
  // A failure is only logged, for the loop asks again after the pause whatever came of this
  // request.
  const APIManager::OnError failed = [](const APIError& error) {
    Log::Note("CListMail Error {0}  {1}", error.Name(), error.message);
  };
  for (;;) {
    Log::Note("Start RequestMailList ");
    APIManager::Instance().Send(Protocol::CListMail(), {this, &MailDataModel::OnList}, failed);
    co_await RealSeconds(REQUEST_MAIL_CD);
  }
}

void MailDataModel::OnList(const Protocol::SListMail& reply) {
  if (!polling_.Running()) return;  // asked for a player who has left
  mails_.clear();
  // FindMail sees the mails added so far, so an id that is sent twice is listed once. Paid mails
  // are left out even if the server still sends them.
  for (auto& sent : reply.mails())
    if (!FindMail(sent.mail_id()) && !IsPaid(sent.mail_id())) mails_.push_back(Read(sent));
  Log::Note("OnResponseMailList success , mails count : {0}", mails_.size());
  TellChange();
  // An open claim whose mail is still listed needs no check, as the player can claim it again.
  for (auto& id : OpenClaims())
    if (!FindMail(id) && !claiming_.contains(id)) CheckClaim(id);
}

// The mail is no longer to be had: either it has been granted, or it has expired.
void MailDataModel::CheckClaim(const std::string& mailId) {
  // If no answer comes, the note stays open and the next list starts the check again.
  auto answered = [this, mailId](const Protocol::SCheckClaimMail& reply) {
    if (!reply.is_claimed()) return DropNote(mailId);
    Run(SettleAtAQuietMoment(mailId));
  };
  Protocol::CCheckClaimMail request;
  request.set_mail_id(mailId);
  APIManager::Instance().Send(request, {this, answered});
}

// The id is taken by value because the task outlives the call that started it. Several lists may
// each start such a wait for one mail: the first to settle marks it as paid, and the others then
// find nothing open.
Task<> MailDataModel::SettleAtAQuietMoment(std::string mailId) {
  while (!MayInterruptPlayer()) co_await NextFrame();
  Settle(mailId);
}

// Pays from the note, not from the list. The note is marked before the rewards are handed out, so
// a second call stops at IsOpen. A note that can't be parsed pays nothing, but its mail is closed
// all the same. The id mustn't refer into mails_, because its entry is erased here.
void MailDataModel::Settle(const std::string& mailId) {
  if (!IsOpen(mailId) || !IsSaveSettled()) return;
  const auto rewards = ResData::ParseList(Notes().Get(kNotePrefix + mailId));
  Notes().Set(kNotePrefix + mailId, kPaid);
  if (rewards) {
    ItemChangeReasonArgs reason = ItemChangeReason::EmailRead;
    reason.data1 = mailId;
    ReportItems(*rewards);
    CommonRewardManager::Instance().PopCommonReward(*rewards, reason);
  }
  StorageManager::Instance().SaveToLocal();
  std::erase_if(mails_, [&](const SystemMail& mail) { return mail.id == mailId; });
  TellChange();
}

const SystemMail* MailDataModel::FindMail(const std::string& id) const {
  const auto found = std::ranges::find(mails_, id, &SystemMail::id);
  return found == mails_.end() ? nullptr : &*found;
}

std::map<std::string, bool>& MailDataModel::ReadFlags() {
  if (readFlags_) return *readFlags_;
  // The empty map is in place before the parsing, so damaged text is met once and later calls
  // return the map at once.
  auto& flags = readFlags_.emplace();
  try {
    const auto stored = Json::Parse(Preferences::GetText(kReadState, "{}"));
    for (auto& [id, isRead] : stored.Members()) flags[id] = isRead.Get(false);
  } catch (const JsonError& error) {
    Log::Warning("The read marks of the mail are damaged, and begin anew: {0}", error.what());
  }
  return flags;
}
