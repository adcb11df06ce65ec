#include "merge/Register.h"

#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "merge/MergeManager.h"

// What the merge boards add to the wallet and to the scenes.
void RegisterMerge() {
  auto boards = []() -> MergeManager& { return MergeManager::Instance(); };
  UserData::Instance().addRewardItem = [=](int id, int count) {
    boards().AddRewardItem(*boards().GetEmptyItem(id, MergeItemStatus::open), MergeBoardEnum::Main, count);
  };
  SceneHooks::Instance().board.Refresh = [=](int board) { boards().Refresh(board); };
}
