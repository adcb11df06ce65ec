// The player's mail. A mail is a file that the staff has entered, for one player or for all; who has claimed which is
// kept in the database.

#include <filesystem>

#include "Service.h"
#include "protocol/mail.pb.h"

namespace {

// The mails that the player may read now, claimed or not. A mail's id is the name of its file.
std::vector<Mail> MailsOf(const Visit& visit) {
  std::vector<Mail> mails;
  for (auto& [name, mail] : visit.AllEntered<Mail>("mails")) {
    const bool isForThem = mail.player_id() == 0 || mail.player_id() == visit.player;
    const bool hasExpired = mail.expire() != 0 && std::cmp_greater_equal(visit.now, mail.expire());
    mail.set_mail_id(name);
    if (isForThem && !hasExpired) mails.push_back(mail);
  }
  return mails;
}

bool HasClaimed(Visit& visit, const std::string& mailId) {
  return static_cast<bool>(
      visit.db.Run("SELECT 1 FROM mail_claims WHERE player = ? AND mail = ?", {visit.player, mailId}));
}

void ListMail(Visit& visit, const CListMail&, SListMail& reply) {
  reply.set_server_time(visit.now);
  for (auto& mail : MailsOf(visit))
    if (!HasClaimed(visit, mail.mail_id())) *reply.add_mails() = mail;
}

void ClaimMail(Visit& visit, const CClaimMail& request, SClaimMail& reply) {
  auto& id = request.mail_id();
  if (HasClaimed(visit, id)) throw Refusal{HOME_ALREADY_CLAIMED_ERROR, "the mail has been claimed"};
  if (std::ranges::count(MailsOf(visit), id, &Mail::mail_id) == 0)
    throw Refusal{HOME_NO_MAIL_ERROR, "the player has no such mail"};
  visit.db.Run("INSERT INTO mail_claims VALUES (?, ?)", {visit.player, id});
  reply.set_mail_id(id);
}

void CheckClaimMail(Visit& visit, const CCheckClaimMail& request, SCheckClaimMail& reply) {
  reply.set_mail_id(request.mail_id());
  reply.set_is_claimed(HasClaimed(visit, request.mail_id()));
}

}  // namespace

void ServeMail(Service& service) {
  service.db.Run(
      "CREATE TABLE IF NOT EXISTS mail_claims (player INTEGER NOT NULL REFERENCES players ON DELETE CASCADE,"
      " mail TEXT NOT NULL, PRIMARY KEY (player, mail))");
  const Visit start{service.db, service.folder, service.secret, service.url};
  for (auto& [name, mail] : start.AllEntered<Mail>("mails")) PassOver(service.db, mail.player_id());
  service.On(&ListMail);
  service.On(&ClaimMail);
  service.On(&CheckClaimMail);
}

void ForgetMail(const Visit& visit) {
  for (auto& [name, mail] : visit.AllEntered<Mail>("mails"))
    if (mail.player_id() == visit.player) std::filesystem::remove(visit.folder + "/mails/" + name + ".json");
}
