#pragma once
// The draw of a package: for each of its items a level, and then a card of that level. What the player owns plays no
// part, and a card comes twice only when its level has no other left.

#include "activity/cards/CardBookStates.h"

struct CardDraw {
  const Cards::CardCollectionCardPackage& package;
  CardBookThemeState theme;
  bool takesSecondWeights = false;

  std::vector<CardBookItemState> Draw() const;  // in the order of showing; fewer when the theme lacks a level

 private:
  static int GetRandomCardLevel(const Cards::CardCollectionCardPackageItem& item);
  std::optional<CardBookItemState> GetRandomCardWithLevel(int level, const std::vector<CardBookItemState>& drawn) const;
  int WeightOf(const Cards::CardCollectionCardItem& card) const;
};
