#include "config/ad/ConsumeExtendManager.h"

#include "config/ad/AdConfigHandle.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

auto* RowOf(int id) { return AdConfigHandle::Instance().GetConsumeExtendID(id); }
auto& Records() { return StorageManager::Instance().GetStorage<StorageHome>().consumeExtendData.consumeRecords; }

// A clock that is set back brings no new day.
int CountOfToday(const StorageConsumeExtendRecord* record) {
  if (!record) return 0;
  const auto then = Clock::Local(record->lastPlayTime), now = Clock::Local(Clock::UtcMs());
  return std::pair(then.year, then.dayOfYear) < std::pair(now.year, now.dayOfYear) ? 0 : record->playCount();
}

}  // namespace

bool ConsumeExtendManager::IsFailedByCDOK(int id) const {
  auto* row = RowOf(id);
  const auto record = row ? Records().Get(row->PlaceId) : nullptr;
  return record && std::abs(Clock::UtcMs() - record->lastPlayTime) < row->ShowInterval * std::int64_t{1000};
}

bool ConsumeExtendManager::IsFailedWithinLimit(int id) const {
  auto* row = RowOf(id);
  return row && CountOfToday(Records().Get(row->PlaceId).get()) >= row->LimitPerDay;
}

void ConsumeExtendManager::ADConsumeRecord(int id) {
  auto* row = RowOf(id);
  if (!row) return;
  auto& record = *Records().GetOrAdd(row->PlaceId);
  record.playCount = CountOfToday(&record) + 1;
  record.lastPlayTime = Clock::UtcMs();
}
