/*
 * Moves an event's items from the main board into a saved note and back to the reward box. The
 * note is kept by event type and stamped with the run's id, which decides whether the items return
 * or are dropped.
 */
#include "activity/EventItems.h"

#include "framework/events/EventDispatcher.h"
#include "merge/MergeManager.h"
#include "sdk/save/StorageManager.h"

namespace {

struct StorageClearedItems {
  Stored<std::string> activityId;       // of the run that went on last
  StorageDictionary<int, int> cleared;  // a count for each item
  FIELDS(StorageClearedItems, activityId, cleared)
};

struct StorageEventItems {
  StorageDictionary<std::string, StorageClearedItems> events;  // by their types
  FIELDS(StorageEventItems, events)
};

StorageClearedItems& NoteOf(std::string_view event) {
  return *StorageManager::Instance().OwnRecord<StorageEventItems>().events.GetOrAdd(std::string(event));
}

}  // namespace

void EventItems::ClearAway(std::string_view event, MergeItemType type) {
  // Counts add up over several calls: 3 noted and 2 more cleared make 5.
  for (auto& [item, count] : MergeManager::Instance().RemoveAllItemByType(type, MergeBoardEnum::Main))
    NoteOf(event).cleared.AddTo(item, count);
}

void EventItems::BringBack(std::string_view event, const std::string& activityId) {
  auto& note = NoteOf(event);
  const bool isSameRun = note.activityId == activityId;
  // Stored even when nothing was cleared, so that a later ClearAway counts for this run.
  note.activityId = activityId;
  if (note.cleared.empty()) return;
  const auto items = note.cleared();
  // Emptied before the run is compared, so leftovers of an earlier run are dropped too.
  note.cleared.Clear();
  if (!isSameRun) return;
  auto& boards = MergeManager::Instance();
  for (auto& [item, count] : items)
    boards.AddRewardItem(*boards.GetEmptyItem(item, MergeItemStatus::open), MergeBoardEnum::Main, count);
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_REWARD_REFRESH);
}
