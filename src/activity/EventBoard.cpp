/*
 * Showing the board turns the merge manager and the tutorial to it; hiding it turns both back,
 * unless another board has taken over.
 */
#include "activity/EventBoard.h"

#include "story/MergeGuideLogic.h"

void EventBoard::OnEnable() {
  MergeManager::Instance().Refresh(boardID());
  MergeBoard::OnEnable();
  MergeGuideLogic::Instance().TeachOn(this);
}

void EventBoard::OnDisable() {
  MergeBoard::OnDisable();
  if (MergeGuideLogic::Instance().BoardOnShow() != this) return;  // another event's board has been shown since
  MergeManager::Instance().Refresh(MergeBoardEnum::Main);
  MergeGuideLogic::Instance().TeachOn(nullptr);
}
