#pragma once
// The pig bank.
#include "sdk/save/Stored.h"

// The stage ids of one pig bank.
struct StoragePigBankId {
  StorageList<int> ids;  // stage ids of one pig bank, in order
  FIELDS(StoragePigBankId, ids)
};

struct StoragePigBank {
  StorageDictionary<std::string, StoragePigBankId> pigBankIds;  // stages of each pig bank
  StorageDictionary<std::string, int> indexs;                   // current stage of each pig bank; key as pigBankIds
  StorageDictionary<std::string, int> pigBankValue;             // value collected in each pig bank; key as pigBankIds
  StorageDictionary<std::string, bool> pigBankAutoPop;          // whether the bank already opened by itself
  StorageDictionary<std::string, StoragePigBankId> buyPigBankIds;
  FIELDS(StoragePigBank, pigBankIds, indexs, pigBankValue, pigBankAutoPop, buyPigBankIds)
};
