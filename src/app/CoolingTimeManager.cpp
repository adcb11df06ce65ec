/*
 * Keeps waits by key in the saved home storage, in two kinds: OtherDay lasts until the day of its
 * stamp is over, LossTime until an interval has passed. UpdateCoolTime starts a wait and IsCooling
 * asks about it. Intervals lie in a dictionary of their own, under the same key.
 */
#include "app/CoolingTimeManager.h"

#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

StorageCoolTime& CoolingTimeManager::Record() {
  return StorageManager::Instance().GetStorage<StorageHome>().coolTimeData;
}

StorageDictionary<std::string, std::int64_t>* CoolingTimeManager::GetDictionary(CDType type) const {
  switch (type) {
    case OtherDay: return &Record().otherDay;
    case LossTime: return &Record().lossTime;
  }
  return nullptr;
}

void CoolingTimeManager::UpdateCoolTime(CDType type, const std::string& key, std::int64_t time, std::int64_t interval) {
  auto* stamps = GetDictionary(type);
  if (!stamps) return;
  stamps->Set(key, time);
  // Only LossTime uses an interval; for OtherDay the argument is ignored.
  if (type == LossTime) Record().intervalTime.Set(key, interval);
}

bool CoolingTimeManager::IsCooling(CDType type, const std::string& key) const {
  auto* stamps = GetDictionary(type);
  if (!stamps || !stamps->Contains(key)) return false;
  // A wait that began in the future, by a clock that was wrong, begins now.
  if (type == LossTime && (*stamps)[key] > CommonUtils::GetTimeStamp()) stamps->Set(key, CommonUtils::GetTimeStamp());
  const auto stamp = (*stamps)[key];
  // The end is exclusive: with a stamp of 1000 and an interval of 300, 1299 is still cooling and
  // 1300 isn't.
  return type == OtherDay ? CommonUtils::IsSameDayWithToday(stamp)
                          : CommonUtils::GetTimeStamp() - stamp < GetIntervalTime(key);
}

std::int64_t CoolingTimeManager::GetIntervalTime(const std::string& key) const {
  return Record().intervalTime.Get(key);
}

void CoolingTimeManager::RemoveCooling(CDType type, const std::string& key) {
  // A LossTime interval stays behind, without effect, since IsCooling answers false once the stamp
  // is gone.
  if (auto* stamps = GetDictionary(type)) stamps->Remove(key);
}

void CoolingTimeManager::ClearCoolTime() { ClearStorage(Record()); }
