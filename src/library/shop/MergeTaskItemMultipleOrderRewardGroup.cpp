/*
 * Each refresh finds the order's basic amount for one kind of reward and passes it to ShowExtra,
 * which asks the model for the factor and writes the line, or removes it when there is nothing to
 * add. lines_ keeps one node for each kind, so repeated refreshes rewrite a line instead of adding
 * another. Init must have set the order before.
 */
#include "library/shop/MergeTaskItemMultipleOrderRewardGroup.h"

#include "app/UserData.h"
#include "engine/ui/Text.h"
#include "ui/Entries.h"

void MergeTaskItemMultipleOrderRewardGroup::RefreshCoin() {
  constexpr std::size_t kRewardsOnACard = 2;
  int coins = 0;
  // The bound keeps the index inside both lists, whose lengths may differ. Coin amounts aren't
  // summed: with 10 and 20 coins the later 20 counts.
  for (std::size_t i = 0; i < std::min({order_->rewardIds.size(), order_->rewardNums.size(), kRewardsOnACard}); ++i)
    if (order_->rewardIds[i] == ResourceId::Coin && order_->rewardNums[i] > 0) coins = order_->rewardNums[i];
  if (coins == 0) return RemoveItem(MultipleOrderRewardType::Coin);
  ShowExtra(MultipleOrderRewardType::Coin, coins, UserData::GetResourceIcon(ResourceId::Coin, UserData::Big));
}

void MergeTaskItemMultipleOrderRewardGroup::RefreshDogHope() {
  const auto tile = Entries().GetDynamicEntry("Dc_GameConchMusic");
  if (!tile || !tile->Active()) return RemoveItem(MultipleOrderRewardType::DogHope);
  ShowExtra(MultipleOrderRewardType::DogHope, order_->dogCookiesNum, tile->Find("Person/Icon")->Get<Image>()->sprite);
}

void MergeTaskItemMultipleOrderRewardGroup::ShowExtra(MultipleOrderRewardType type, int amount,
                                                      std::shared_ptr<Sprite> icon) {
  const float factor = MultipleOrderRewardModel::Instance().GetMultiValue(type);
  if (factor <= 1) return RemoveItem(type);
  auto& line = lines_[type];
  // The template was hidden by PrivateAwake, so the line is switched on after cloning.
  if (!line) line = pattern->Clone(GetNode());
  line->SetActive(true);
  line->Find("Icon")->Get<Image>()->SetSprite(std::move(icon));
  // Only the addition is shown, cut to a whole number: a factor of 1.5 on 15 coins gives 7.5 and
  // reads "+7".
  line->Find("Text")->Get<Text>()->SetText(Format("+{0}", {static_cast<int>((factor - 1.0) * amount)}));
}

void MergeTaskItemMultipleOrderRewardGroup::RemoveItem(MultipleOrderRewardType type) {
  // Emptying the entry makes the next ShowExtra clone a new line. A kind without a line is left at
  // that.
  if (const auto line = std::exchange(lines_[type], nullptr)) line->Destroy();
}
