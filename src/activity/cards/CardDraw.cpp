/*
 * Turns a package into the cards that it will show. Draw goes through the items once, rolls a
 * level for each and then a card of that level, and hands on what is already drawn so that those
 * cards weigh nothing. It leaves the save alone; collecting the cards is up to the caller.
 */
#include "activity/cards/CardDraw.h"

#include "engine/core/Random.h"
#include "framework/helpers/CommonUtils.h"

// Each card goes in before an earlier one, so that of the first item ends last.
std::vector<CardBookItemState> CardDraw::Draw() const {
  std::vector<CardBookItemState> drawn;
  for (int item : package.ItemList) {
    const int level = GetRandomCardLevel(CardTables().CardPackageItem.Get(item));
    const auto card = GetRandomCardWithLevel(level, drawn);
    if (card) drawn.insert(drawn.begin() + Random::Range(0, static_cast<int>(drawn.size())), *card);
  }
  return drawn;
}

int CardDraw::GetRandomCardLevel(const Cards::CardCollectionCardPackageItem& item) {
  const int index = CommonUtils::RandomIndexByWeight(item.Weight);
  if (index < 0) Log::Error("未随出卡牌等级,weight={0}", WriteJson(item.Weight));  // no level has any weight
  // Index 0 stands for level 1, so weights of 0 and 1 give level 2. A roll without any weight
  // falls back to level 1.
  return std::max(index, 0) + 1;
}

std::optional<CardBookItemState> CardDraw::GetRandomCardWithLevel(int level,
                                                                  const std::vector<CardBookItemState>& drawn) const {
  auto pool = theme.CardItemStateList();
  std::erase_if(pool, [level](auto card) { return card.Config().Level != level; });
  if (pool.empty()) return std::nullopt;
  std::vector<int> weights;
  for (auto card : pool) weights.push_back(std::ranges::count(drawn, card) > 0 ? 0 : WeightOf(card.Config()));
  // When no card left has a weight the roll is negative, and the first of the pool is taken, even
  // if it was drawn before.
  const int index = std::max(0, CommonUtils::RandomIndexByWeight(weights));
  return pool[static_cast<std::size_t>(index)];
}

int CardDraw::WeightOf(const Cards::CardCollectionCardItem& card) const {
  // A limit of 0 turns this off, as card levels begin at 1.
  if (package.Level == 4 && card.Level <= theme.Config().Level4SameWeight) return 1;
  if (package.Level == 5 && card.Level <= theme.Config().Level5SameWeight) return 1;
  if (package.WeightType == CardPackageWeightType::Free)
    return takesSecondWeights ? card.FreeWeight2 : card.FreeWeight1;
  return takesSecondWeights ? card.PayWeight2 : card.PayWeight1;
}
