#pragma once
// EventBoard is the view of a merge board that belongs to a live event. While it is shown it is the current board, and
// the tutorial teaches its merges. Its node is an "Activity/Board" in the event's window.
//   class WellBoard : public EventBoard {
//     int InitBoardId() override { return MergeBoardEnum::Well; }
//     void OnNewItem(int index, int oldIndex, int id, int oldId, RefreshItemSource source) override;
//   };
//   board_ = GetItem("Root/Board")->GetOrAdd<WellBoard>();
// OnUseItem comes while the used item still lies on its cell; LiveFeature::OnItemUsed comes when it has gone.

#include "merge/MergeBoard.h"

class EventBoard : public MergeBoard {
 protected:
  int InitBoardId() override = 0;
  void OnEnable() override;
  void OnDisable() override;
};
