#pragma once
// What the album tells. All of it is heard in the next frame, but for the two events that say "at once".

#include "activity/cards/CardBookStates.h"
#include "framework/events/EventDispatcher.h"

struct EventCardCountChange : BaseEvent {
  explicit EventCardCountChange(CardBookItemState card = {})
      : BaseEvent(EventEnum::CARD_COUNT_CHANGE), CardItem(card) {}
  CardBookItemState CardItem;
};

// The first copy of a card.
struct EventCollectNewCardItem : BaseEvent {
  explicit EventCollectNewCardItem(CardBookItemState card = {}, GetCardSource source = GetCardSource::Debug)
      : BaseEvent(EventEnum::COLLECT_NEW_CARD_ITEM), CardItemState(card), Source(source) {}
  CardBookItemState CardItemState;
  GetCardSource Source;
};

// At once.
struct EventViewNewCard : BaseEvent {
  explicit EventViewNewCard(CardBookItemState card = {}) : BaseEvent(EventEnum::VIEW_NEW_CARD), CardItemState(card) {}
  CardBookItemState CardItemState;
};

struct EventCardBookComplete : BaseEvent {
  explicit EventCardBookComplete(CardBookCardBookState book = {})
      : BaseEvent(EventEnum::CARD_BOOK_COMPLETE), CardBookState(book) {}
  CardBookCardBookState CardBookState;
};

struct EventCardThemeComplete : BaseEvent {
  explicit EventCardThemeComplete(CardBookThemeState theme = {})
      : BaseEvent(EventEnum::CARD_THEME_COMPLETE), CardThemeState(theme) {}
  CardBookThemeState CardThemeState;
};

// At once, for each single package.
struct EventGetCardPackage : BaseEvent {
  explicit EventGetCardPackage(const Cards::CardCollectionCardPackage* package = nullptr)
      : BaseEvent(EventEnum::GET_CARD_PACKAGE), CardPackage(package) {}
  const Cards::CardCollectionCardPackage* CardPackage;
};

struct EventWildCardCountChange : BaseEvent {
  explicit EventWildCardCountChange(const Cards::CardCollectionWildCard* wildCard = nullptr, int change = 0)
      : BaseEvent(EventEnum::WILD_CARD_COUNT_CHANGE), WildCard(wildCard), ChangeValue(change) {}
  const Cards::CardCollectionWildCard* WildCard;
  int ChangeValue;  // below 0 when spent
};

// Loose stars were added.
struct EventCardStarValueChange : BaseEvent {
  explicit EventCardStarValueChange(int change = 0)
      : BaseEvent(EventEnum::CARD_STAR_VALUE_CHANGE), ChangeValue(change) {}
  int ChangeValue;
};

// Has `refresh` called at each of these events, for as long as its object lives.
//   OnCardEvents<EventViewNewCard, EventCardCountChange>({this, &Shelf::Refresh});
template <class... Events> void OnCardEvents(const Callback<void()>& refresh) {
  struct Listener {
    Callback<void()> refresh;
    void operator()(const BaseEvent&) const { refresh(); }
    bool operator==(const Listener&) const = default;
    bool Alive() const { return refresh.Alive(); }
  };
  for (auto& type : {Events().type...}) EventDispatcher::Instance().AddEventListener(type, Listener{refresh});
}
