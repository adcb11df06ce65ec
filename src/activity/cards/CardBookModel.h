#pragma once
// CardBookModel is the album, which outlives every run of the card event: the packages that wait, the stars, the wild
// cards and the rewards that are due. It keeps nothing beside the save. Features pay packages and wild cards through
// the wallet, by their resource ids.
//   UserData::Instance().AddRes(ResourceId::CardPackageFreeLevel3, 1, reason);

#include <variant>

#include "activity/cards/CardBookStates.h"

struct ItemChangeReasonArgs;
struct StorageCardCollectionCardPackage;

struct OpenedCardPackage {
  struct Card {
    CardBookItemState state;
    bool isNew = false;
  };
  const Cards::CardCollectionCardPackage* package = nullptr;
  CardBookThemeState theme;
  std::vector<Card> cards;  // in the order of showing
};

class CardBookModel : public Singleton<CardBookModel> {
 public:
  using Package = Cards::CardCollectionCardPackage;
  using WildCard = Cards::CardCollectionWildCard;
  static constexpr int kGuideCardPackageId = 999999;  // the tutorial's, which belongs to whichever theme is in use

  // --- Themes ---
  std::vector<CardBookThemeState> Themes() const;
  std::optional<CardBookThemeState> ThemeInUse() const;  // that of the card event, while it is open
  CardBookThemeState ThemeInUseOrFirst() const;
  int GetUnViewedCardCount() const;  // of the theme in use; without one, of all

  // --- The wallet's part: resources 911 to 925 ---
  // A package that no theme takes is exchanged at once, and a wild card once no theme lacks a card.
  void AddRes(int resourceId, int count, const ItemChangeReasonArgs& reason);
  std::optional<std::vector<ResData>> ExchangeFor(const ResData& resource) const;  // none for what would be kept

  // --- Packages ---
  void AddCardPackage(int packageId, int count, std::string_view biSource);
  std::vector<const Package*> GetUnOpenCardPackages() const;  // of the theme in use, the oldest first
  // Takes the newest package of that id out of the save and puts its cards in. Nothing when there is none.
  std::optional<OpenedCardPackage> OpenCardPackage(int packageId);
  // The same for a package that came before its theme was complete: pays and shows what it is exchanged for. False, and
  // no change, while its theme lacks a card.
  bool ExchangeCardPackage(int packageId);
  static int ResourceOf(const Package& package);  // what pays it: 911 to 920

  // --- Stars: every spare copy is worth some, and the change of a payment is kept loose ---
  int GetTotalStarCount() const;
  bool TryCostStar(int costValue);  // false, and no change, when they are too few
  void CollectStar(int starCount);
  bool BuyCardPackage(const Package& offer);

  // --- Wild cards ---
  void AddWildCard(int wildCardId, int count, std::string_view biSource);
  int GetWildCardCount(int wildCardId) const;
  std::vector<const WildCard*> HeldWildCards() const;                   // in the order of their first coming
  const WildCard* GetChangeableWildCard(CardBookItemState card) const;  // the lowest that is held and fits; or none
  int WildCardToSpend() const;  // the resource of one that would fill a gap of the theme in use; 0 without one
  // False, and no change, unless the wild card is held and the card is missing.
  bool RedeemWildCard(const WildCard& wildCard, CardBookItemState card);
  // Pays and shows what those that are left are exchanged for. False, and no change, while a theme lacks a card.
  bool ExchangeHeldWildCards();

  // --- Rewards that are due ---
  using Completed = std::variant<CardBookThemeState, CardBookCardBookState>;
  std::optional<Completed> CollectNextReward();  // pays one, and tells for what; themes go before books

 private:
  const Package* GetCardPackageConfig(int resourceId) const;
  bool IsKept(int resourceId) const;
  std::shared_ptr<StorageCardCollectionCardPackage> NewestWaiting(int packageId) const;
  CardBookThemeState ThemeOf(const Package& package) const;
  void ChangeWildCards(const WildCard& wildCard, int by);
};
