/*
 * Books uncollected rewards as one count for each id: Enter sums repeated ids, Strike subtracts,
 * and Read lists the positive counts.
 */
#include "activity/ActivityOf.h"

namespace RewardBook {

void Enter(Book& book, const std::vector<ResData>& rewards) {
  for (auto& reward : rewards) book.Set(reward.id, CountedOn(book.Get(reward.id), reward.count));
}

void Strike(Book& book, const std::vector<ResData>& rewards) {
  for (auto& reward : rewards) {
    // Taking 7 from 5 removes the id; no debt is kept.
    if (const int left = book.Get(reward.id) - reward.count; left > 0)
      book.Set(reward.id, left);
    else
      book.Remove(reward.id);
  }
}

std::vector<ResData> Read(const Book& book) {
  std::vector<ResData> rewards;
  for (auto& [id, count] : book)
    if (count > 0) rewards.push_back({id, count});
  return rewards;
}

}  // namespace RewardBook
