#pragma once
// What the boards tell of their cells, inside the write.
//   bus.AddEvent<EventMergeBoardRefresh>({this, &OrderStrip::OnCell});     void OnCell(const CellChange* change);

#include "framework/events/EventDispatcher.h"
#include "merge/MergeManager.h"

struct CellChange {
  int boardId = MergeBoardEnum::Main;
  int index = -1;
  int oldIndex = -1;  // the cell that the item came from
  RefreshItemSource source = RefreshItemSource::none;
  int id = -1;     // what the cell holds now; -1 for nothing
  int oldId = -1;  // what was merged into it, or taken from it
};

// A cell was written or emptied.
struct EventMergeBoardRefresh : BaseEvent, CellChange {
  explicit EventMergeBoardRefresh(const CellChange& change = {})
      : BaseEvent(EventEnum::MERGE_BOARD_REFRESH), CellChange(change) {}
};

// After that, when the item is a new one.
struct EventMergeBoardNewItem : BaseEvent, CellChange {
  explicit EventMergeBoardNewItem(const CellChange& change = {})
      : BaseEvent(EventEnum::MERGE_BOARD_NEW_ITEM), CellChange(change) {}
};
