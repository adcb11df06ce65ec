#pragma once
// CoolingTimeManager remembers in the save when something last happened, by a key that its feature chooses, and tells
// whether it has to wait before it happens again.
//   auto& cooling = CoolingTimeManager::Instance();
//   if (cooling.IsCooling(CoolingTimeManager::OtherDay, "CityRacing")) return;
//   cooling.UpdateCoolTime(CoolingTimeManager::OtherDay, "CityRacing", CommonUtils::GetTimeStamp());

#include "framework/Singleton.h"
#include "sdk/storage/StorageCoolTime.h"

class CoolingTimeManager : public Singleton<CoolingTimeManager> {
 public:
  enum CDType {
    OtherDay,  // until the player's calendar shows another day
    LossTime,  // until the key's interval has passed
  };

  // Stamps and intervals are milliseconds. The interval counts for LossTime alone.
  void UpdateCoolTime(CDType type, const std::string& key, std::int64_t time, std::int64_t interval = 0);
  bool IsCooling(CDType type, const std::string& key) const;
  std::int64_t GetIntervalTime(const std::string& key) const;  // 0 for an unknown key
  void RemoveCooling(CDType type, const std::string& key);
  void ClearCoolTime();
  // The stamps of a type; none for a number that is no type.
  StorageDictionary<std::string, std::int64_t>* GetDictionary(CDType type) const;

 private:
  static StorageCoolTime& Record();
};
