#pragma once
// MailDataModel keeps the server's mail for this player, and claims it. The server grants a claim once and never
// repeats its reply, so each claim is noted in the save before it leaves: ../README.md tells how it is settled.
//   MailDataModel::Instance().ClaimMail(mail.id, {this, &UIPopupMail::OnAnswer});

#include <set>

#include "framework/ResData.h"
#include "framework/Singleton.h"
#include "protocol/Protocol.h"

struct SystemMail {
  struct Words {
    std::string title, message;
  };
  std::string id;
  Words words;  // for a language that it lacks, when it has no English either
  std::map<std::string, Words> translations;
  std::vector<ResData> rewards;

  const Words& InPlayersLanguage() const;
};

class MailDataModel : public Manager<MailDataModel> {
 public:
  static constexpr double REQUEST_MAIL_CD = 60;  // real seconds

  const std::vector<SystemMail>& Mails() const { return mails_; }  // in the server's order
  void RequestMailList();                                          // now, and from then on after every cool-down
  void Forget();                                                   // the list is another player's, or another save's

  // Pays the mail's rewards, shows them and removes it from the list. `ended` runs once, and hears whether the server
  // could be reached. Where it couldn't, the mail waits for another try.
  void ClaimMail(const std::string& mailId, Callback<void(bool wasReached)> ended = {});

  // A mail counts as unread until it is claimed, unless this device has marked it.
  bool HasNoReadMails() { return GetAnyNoReadMail() != nullptr; }
  const SystemMail* GetAnyNoReadMail();
  bool IsMailReaded(const std::string& id);
  void ReadMail(const std::string& id, bool isRead);

 private:
  Task<> Poll();
  void OnList(const Protocol::SListMail& reply);
  void CheckClaim(const std::string& mailId);
  Task<> SettleAtAQuietMoment(std::string mailId);
  void Settle(const std::string& mailId);
  const SystemMail* FindMail(const std::string& id) const;
  std::map<std::string, bool>& ReadFlags();

  std::vector<SystemMail> mails_;
  std::set<std::string> claiming_;  // ids whose request is on its way
  std::optional<std::map<std::string, bool>> readFlags_;
  TaskHandle polling_;
};
