/*
 * Fills the strip from DaysManager: Refresh makes one cell for each step of the day and gives it
 * its index, from 0. A cell compares that index with the step reached so far, so it has no state
 * of its own to keep up to date.
 */
#include "decoration/views/DayStrip.h"

#include "app/UserData.h"
#include "decoration/DaysManager.h"

void UITask_DayItem::UpdateUI(const Decoration::Days& day, int step) {
  const int done = DaysManager::Instance().DayStep();
  // With step 1 reached, cells 0 and 1 are finished, 2 is in progress and later ones show neither
  // mark.
  progress->GetNode()->SetActive(step == done + 1);
  finish->GetNode()->SetActive(step <= done);
  const auto rewards = DaysManager::GetDayStepRewardByIndex(day, step);
  reward->SetActive(!rewards.empty() && step > done);
  if (rewards.empty()) return;
  const auto first = UserData::Instance().InPlaceOf(rewards.front());
  rewardIcon->SetSprite(UserData::GetResourceIcon(first.id, UserData::Big));
}

void DayStrip::Refresh() {
  auto* day = DaysManager::Instance().GetDayConfig();
  GetNode()->SetActive(day != nullptr);
  if (!day) return;
  number->SetTerm("UI_task_day", {DaysManager::Instance().DayNum() + 1});
  steps.Resize(static_cast<std::size_t>(std::max(0, day->NodeNumber)));
  int step = 0;
  for (auto& cell : steps) cell->UpdateUI(*day, step++);
}
