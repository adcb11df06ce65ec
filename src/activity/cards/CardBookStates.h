#pragma once
// A card, a book and a theme, as this player has them. Each state is only an id that asks its row and the save, so
// copy them freely: they stay true when either is replaced. Asking for one without a row throws MissingRow.
//   for (auto card : CardBookCardBookState(1).CardItemStateList()) Log::Note("{0} copies", card.CollectCount());

#include "activity/cards/CardBookTables.h"
#include "engine/io/Assets.h"
#include "framework/ResData.h"

struct StorageCardCollection;
class CardBookCardBookState;
class CardBookThemeState;

enum class GetCardSource { Debug, CardPackage, WildCard };

StorageCardCollection& CardCollection();  // the album in the save

class CardBookItemState {
 public:
  CardBookItemState() = default;
  explicit CardBookItemState(int id) : id_(id) {}
  bool operator==(const CardBookItemState&) const = default;
  int Id() const { return id_; }
  const Cards::CardCollectionCardItem& Config() const { return CardTables().CardItem.Get(id_); }

  int CollectCount() const;  // the copies that the player has
  bool IsOwned() const { return CollectCount() > 0; }
  int SpareCount() const { return std::max(0, CollectCount() - 1); }
  bool IsUnViewed() const;  // owned, and never looked at

  bool CollectOneCard(GetCardSource source, std::string_view biSource) const;  // true for the first copy
  bool ConsumeCard(int consumeCount) const;                                    // false unless one copy stays
  void View() const;

  std::shared_ptr<Sprite> GetCardSprite() const;
  std::shared_ptr<Sprite> GetLockSprite() const;  // its outline

 private:
  int id_ = 0;
};

class CardBookCardBookState {
 public:
  CardBookCardBookState() = default;
  explicit CardBookCardBookState(int id) : id_(id) {}
  bool operator==(const CardBookCardBookState&) const = default;
  int Id() const { return id_; }
  const Cards::CardCollectionCardBook& Config() const { return CardTables().CardBook.Get(id_); }
  CardBookThemeState Theme() const;
  std::vector<CardBookItemState> CardItemStateList() const;

  int CollectCardItemCount() const;
  int MaxCardItemCount() const { return static_cast<int>(Config().Cards.size()); }
  int GetCardBookUnViewedCardCount() const;

  bool IsCompleted() const;  // its reward was paid
  bool CanCollect() const { return !IsCompleted() && CollectCardItemCount() == MaxCardItemCount(); }
  std::vector<ResData> CompletedReward() const;
  void CollectCompleteReward() const;  // completes it and pays, if it can be collected

  std::shared_ptr<Sprite> GetIconSprite() const;

 private:
  int id_ = 0;
};

class CardBookThemeState {
 public:
  CardBookThemeState() = default;
  explicit CardBookThemeState(int id) : id_(id) {}
  bool operator==(const CardBookThemeState&) const = default;
  int Id() const { return id_; }
  const Cards::CardCollectionTheme& Config() const { return CardTables().CardTheme.Get(id_); }
  std::vector<CardBookCardBookState> CardBookStateList() const;
  std::vector<CardBookItemState> CardItemStateList() const;  // book after book

  int CollectCardBookCount() const;  // of those that are completed
  int MaxCardBookCount() const { return static_cast<int>(Config().CardBooks.size()); }
  int GetStarCount() const;                                                      // that its spare copies are worth
  std::vector<const Cards::CardCollectionCardPackage*> StarStoreOffers() const;  // its packages that have a price

  bool IsCompleted() const;
  bool CanCollect() const { return !IsCompleted() && CollectCardBookCount() == MaxCardBookCount(); }
  std::vector<ResData> CompletedReward() const;
  void CollectCompleteReward() const;

  std::string GetCardUIName(std::string_view window) const;  // its own copy of one of CardUIName
  std::shared_ptr<Sprite> GetIconSprite() const;

 private:
  int id_ = 0;
};

namespace CardBookUtils {

std::shared_ptr<Sprite> GetCardPackageSprite(const Cards::CardCollectionCardPackage& package);
std::shared_ptr<Sprite> GetWildCardSprite(const Cards::CardCollectionWildCard& wildCard);
int GetWildCardMaxLevel(const Cards::CardCollectionWildCard& wildCard);  // 0 when it has no range

}  // namespace CardBookUtils
