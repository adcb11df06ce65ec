#pragma once
// The accounts of the Ledger: what each feature says, by its record and its tables, that the player has earned and is
// still owed. A feature that pays rewards adds its row to Accounts.cpp.

#include "framework/ResData.h"
#include "protocol/AnalyticsEnums.h"

struct Statement {
  // Under a key that no other prize of the account ever has. The ledger remembers it when the record has gone.
  struct Prize {
    std::string key;
    std::vector<ResData> goods;
  };
  std::vector<Prize> earned;
  std::vector<ResData> owed;
  bool owesTheRest = false;  // something is owed, but only the server knows what
  bool isUnknown = false;    // until the server has told the time and the tables of an event

  void Earn(std::string key, std::vector<ResData> goods, bool isOwed = false);
  void Owe(const std::vector<ResData>& goods) { owed.insert(owed.end(), goods.begin(), goods.end()); }
};

struct Account {
  std::string name;
  std::vector<ItemChangeReason> reasons;  // under which it is paid
  void (*state)(Statement&);
};

const std::vector<Account>& Accounts();

inline const std::vector<ResData> kGiftOfALetter{{101, 3}, {201, 10}};  // of all mail and coupons that it expects
