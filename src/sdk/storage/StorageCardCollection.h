#pragma once
// The whole card collection.
#include "sdk/save/Stored.h"

// A completed theme.
struct StorageCardCollectionCardTheme {
  Stored<int> id;                       // theme id
  Stored<std::uint64_t> completedTime;  // server time of completion
  FIELDS(StorageCardCollectionCardTheme, id, completedTime)
};

// A completed card book.
struct StorageCardCollectionCardBook {
  Stored<int> id;                       // card book id
  Stored<std::uint64_t> completedTime;  // server time of completion
  FIELDS(StorageCardCollectionCardBook, id, completedTime)
};

// One collected card.
struct StorageCardCollectionCardItem {
  Stored<int> id;                      // card id
  Stored<int> count;                   // copies collected, raised by one per copy
  StorageList<std::uint64_t> getTime;  // server time of each copy collected, in order
  Stored<bool> isViewed;               // true once the player has viewed the card
  Stored<int> consumeCount;            // copies spent
  FIELDS(StorageCardCollectionCardItem, id, count, getTime, isViewed, consumeCount)
};

// A group of extra cards.
struct StorageCardCollectionExtraCardGroup {
  StorageList<int> collectedCards;
  Stored<int> cardLevel;
  FIELDS(StorageCardCollectionExtraCardGroup, collectedCards, cardLevel)
};

// One unopened card package.
struct StorageCardCollectionCardPackage {
  Stored<int> id;                 // card package id
  Stored<std::uint64_t> getTime;  // server time at which the package was received
  Stored<std::string> source;     // analytics source text of the package
  FIELDS(StorageCardCollectionCardPackage, id, getTime, source)
};

struct StorageCardCollection {
  StorageDictionary<int, StorageCardCollectionCardTheme> completedCardThemes;  // key: theme id
  StorageDictionary<int, StorageCardCollectionCardBook> completedCardBooks;    // key: card book id
  StorageDictionary<int, StorageCardCollectionCardItem> collectedCards;        // key: card id
  StorageDictionary<int, StorageCardCollectionExtraCardGroup> extraCards;
  Stored<int> starCount;                                            // stars the player holds
  StorageList<StorageCardCollectionCardPackage> unOpenPackageList;  // in the order received
  StorageDictionary<int, int> wildCards;  // key: wild card id; value: number held, raised by the number received
  Stored<bool> isInit;                    // true once a card-collection activity has started the collection
  Stored<bool> isInit2;
  StorageList<int> openThemeList;  // ids of the themes that card-collection activities have opened
  FIELDS(StorageCardCollection, completedCardThemes, completedCardBooks, collectedCards, extraCards, starCount,
         unOpenPackageList, wildCards, isInit, isInit2, openThemeList)
};
