#pragma once
// The tables of the card album, which come with the game, and the one that a run of the card event may bring.

#include "config/tables/Table.h"

enum class CardPackageWeightType { Free = 1, Pay };

namespace Cards {

// Every card stands in exactly one book, and every book in exactly one theme. Names and texts are text keys.

struct CardCollectionTheme : TableBase {
  int Id = 0;  // also the number in the theme's folder and atlas, "CardBook1" and "CardBook1Atlas"
  std::string Name;
  ListColumn<int> CardBooks, CardPackages;
  ListColumn<int> RewardId, RewardNum;
  // A package of that level draws the cards up to this level with equal chances, whatever their weights say.
  int Level4SameWeight = 0, Level5SameWeight = 0;
  std::string IconSprite;  // in CardMainAtlas
  FIELDS(CardCollectionTheme, Id, Name, CardBooks, CardPackages, RewardId, RewardNum, Level4SameWeight,
         Level5SameWeight, IconSprite)
};

struct CardCollectionCardBook : TableBase {
  int Id = 0;
  int ThemeId = 0;
  std::string IconSprite;  // in the theme's atlas
  std::string Name;
  ListColumn<int> Cards;
  ListColumn<int> RewardId, RewardNum;
  int Level = 0;  // 1 blue, 2 purple, 3 gold
  FIELDS(CardCollectionCardBook, Id, ThemeId, IconSprite, Name, Cards, RewardId, RewardNum, Level)
};

struct CardCollectionCardItem : TableBase {
  int Id = 0;
  int ThemeId = 0;
  int Level = 0;       // its stars, 1 to 5
  int StarValue = 0;   // what a spare copy is worth in the star store
  std::string Sprite;  // in the theme's atlas
  // Among the cards of its level. The second weights hold for packages that came after the run's "WeightTime1".
  int FreeWeight1 = 0, FreeWeight2 = 0, PayWeight1 = 0, PayWeight2 = 0;
  std::string Name, Text;
  FIELDS(CardCollectionCardItem, Id, ThemeId, Level, StarValue, Sprite, FreeWeight1, FreeWeight2, PayWeight1,
         PayWeight2, Name, Text)
};

struct CardCollectionCardPackage : TableBase {
  int Id = 0;
  int ThemeId = 0;
  ListColumn<int> ItemList;  // a package item for each card; the card of the first is shown last
  int Level = 0;             // 1 to 5
  bool Instore = false;      // a remark: the star store goes by "Cost"
  int Cost = 0;              // stars; below 1 it isn't sold
  std::string IconSprite;    // in the theme's atlas
  CardPackageWeightType WeightType = CardPackageWeightType::Free;
  FIELDS(CardCollectionCardPackage, Id, ThemeId, ItemList, Level, Instore, Cost, IconSprite, WeightType)
};

struct CardCollectionCardPackageItem : TableBase {
  int Id = 0;
  ListColumn<int> Weight;  // of the card levels, from 1 on
  FIELDS(CardCollectionCardPackageItem, Id, Weight)
};

struct CardCollectionWildCard : TableBase {
  int Id = 0;
  ListColumn<int> LevelRange;  // of the cards that it can become
  ListColumn<int> ThemeRange;  // a remark: it serves every theme
  std::string IconSprite;      // in CardBookCommonAtlas
  FIELDS(CardCollectionWildCard, Id, LevelRange, ThemeRange, IconSprite)
};

// What the player gets for a package that no theme in use takes, or for a wild card once no theme lacks a card.
struct CardCollectionCardPackageExchange : TableBase {
  int Id = 0;  // the resource
  ListColumn<int> RewardId, RewardNum;
  FIELDS(CardCollectionCardPackageExchange, Id, RewardId, RewardNum)
};

// The first row counts.
struct CardCollectionThemeConfig : TableBase {
  int Id = 0;
  int ThemeId = 0;
  int WeightTime1 = 0;  // hours from the run's start
  FIELDS(CardCollectionThemeConfig, Id, ThemeId, WeightTime1)
};

}  // namespace Cards

class CardBookConfigManager : public TableTrimSingleton<CardBookConfigManager> {
 public:
  CardBookConfigManager();

  Table<Cards::CardCollectionTheme> CardTheme;
  Table<Cards::CardCollectionCardBook> CardBook;
  Table<Cards::CardCollectionCardItem> CardItem;
  Table<Cards::CardCollectionCardPackage> CardPackage;
  Table<Cards::CardCollectionCardPackageItem> CardPackageItem;
  Table<Cards::CardCollectionWildCard> CardWildCard;
  Table<Cards::CardCollectionCardPackageExchange> CardPackageResourceExchange;
};

class CardBookActivityConfigManager : public TableTrimSingleton<CardBookActivityConfigManager> {
 public:
  CardBookActivityConfigManager();

  Table<Cards::CardCollectionThemeConfig> CardCollectionThemeConfigList;
};

inline const CardBookConfigManager& CardTables() { return CardBookConfigManager::Instance(); }
