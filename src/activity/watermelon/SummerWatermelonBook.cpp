// The melon book. Which items the player has had, and whose reward is claimed, lies in the boards' own collection.
#include "activity/watermelon/SummerWatermelonModel.h"

namespace {

SummerWatermelonThreeConfigManager& Tables() { return SummerWatermelonThreeConfigManager::Instance(); }
MergeManager& Boards() { return MergeManager::Instance(); }

// The constness of the record passes through to the result: Saved() gives a flag to read, Edit()
// one that can be set.
auto& ClaimOf(auto& record, MelonLine line) {
  return line == MelonLine::Main ? record.haveCliamMainReward : record.haveCliamSecondReward;
}

}  // namespace

Progress SummerWatermelonModel::GetLineUnLockProgress(MelonLine line) {
  auto& items = ItemsOf(line);
  const auto had = std::ranges::count_if(items, [](auto* item) { return Boards().IsUnLockMergeItem(item->Id); });
  return {.have = static_cast<int>(had), .need = static_cast<int>(items.size())};
}

Progress SummerWatermelonModel::GetIllustratedProgress() {
  const auto melons = GetLineUnLockProgress(MelonLine::Main), treats = GetLineUnLockProgress(MelonLine::Second);
  return {.have = melons.have + treats.have, .need = melons.need + treats.need};
}

bool SummerWatermelonModel::CanClaimItem(int item) {
  return Boards().IsUnLockMergeItem(item) && !Boards().IsItemGetGalleryAwards(item);
}

std::vector<ResData> SummerWatermelonModel::LineRewards(MelonLine line) {
  auto& row = Tables().Settings();
  if (line == MelonLine::Main) return RewardsOf(row.RewardIdMain, row.RewardNumMain);
  return RewardsOf(row.RewardIdSecond, row.RewardNumSecond);
}

std::vector<ResData> SummerWatermelonModel::BookRewards() {
  return RewardsOf(Tables().Settings().RewardIdAll, Tables().Settings().RewardNumAll);
}

bool SummerWatermelonModel::IsLineClaimed(MelonLine line) const { return ClaimOf(Saved(), line); }

// An item that has been had and can't be claimed has been claimed already, so this asks for a
// claim on each item of the line. The check for an empty line is needed because all_of is true for
// no items, which would pay out a line that isn't in the tables.
bool SummerWatermelonModel::CanClaimTargetLineReward(MelonLine line) const {
  auto isDone = [](auto* item) { return Boards().IsUnLockMergeItem(item->Id) && !CanClaimItem(item->Id); };
  return !IsLineClaimed(line) && !ItemsOf(line).empty() && std::ranges::all_of(ItemsOf(line), isDone);
}

// The book waits for the two line flags, not for the items, so it can't be paid before both lines
// are.
bool SummerWatermelonModel::CanClaimBookReward() const {
  return IsLineClaimed(MelonLine::Main) && IsLineClaimed(MelonLine::Second) && !Saved().haveCliamAllReward;
}

bool SummerWatermelonModel::ShowIllRed() const {
  for (auto line : kLines)
    if (CanClaimTargetLineReward(line) || std::ranges::any_of(ItemsOf(line), &CanClaimItem, &MergeItem::Id))
      return true;
  return CanClaimBookReward();
}

std::optional<ResData> SummerWatermelonModel::ClaimItem(int item) {
  if (!IsRunning() || !CanClaimItem(item)) return std::nullopt;
  // The claim is recorded before anything is paid, so a second call for the same item stops at
  // CanClaimItem. An item without a row in the table is recorded too, for otherwise its line could
  // never be finished; the caller then gets an empty reward instead of nullopt.
  Boards().RecordItemGalleryAwards(item);
  auto* row = Tables().SummerWatermelonThreeFirstTimeRewardConfigList.Find(item);
  const auto reward = row ? UserData::Instance().InPlaceOf({row->UnlockRewardId, row->UnlockRewardNum}) : ResData();
  ItemChangeReasonArgs reason(Info().owed.reason);
  reason.data1 = std::to_string(item);
  if (reward.count > 0) UserData::Instance().AddRes(reward, reason, /*isEvent=*/false);
  onChanged();
  return reward;
}

void SummerWatermelonModel::CheckFinishRewards() {
  // The flag is set even when the tables name no reward, since the book reward depends on the
  // flags of both lines.
  auto pay = [this](Stored<bool>& isClaimed, const std::vector<ResData>& rewards) {
    isClaimed = true;
    if (!rewards.empty()) CommonRewardManager::Instance().PopCommonReward(rewards, Info().owed.reason);
  };
  if (!HasRecord()) return;
  // The lines come before the book, because paying a line sets the flag that CanClaimBookReward
  // reads. The claim that completes the last open line thus brings that line's reward and the
  // book's in one call.
  for (auto line : kLines)
    if (CanClaimTargetLineReward(line)) pay(ClaimOf(Edit(), line), LineRewards(line));
  if (CanClaimBookReward()) pay(Edit().haveCliamAllReward, BookRewards());
  onChanged();
}

// The board goes with the book.
void SummerWatermelonModel::ResetIllustrated() {
  // The marks of what the player has had lie in MergeManager and not in the record of a run.
  // Without this a new run would begin with the progress of the last one.
  for (auto line : kLines)
    for (auto* item : ItemsOf(line)) Boards().RemoveUnLockMergeItem(item->Id);
  Boards().ResetBoard(BoardId());
}
