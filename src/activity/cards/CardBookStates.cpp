/*
 * Joins the rows of the album tables with the player's saved collection, anew at each call, and
 * makes the changes to that collection. Ownership climbs in steps: a book can be collected once
 * each of its cards is owned, and a theme once each of its books has been collected, so book
 * rewards have to be claimed before the theme's. A change goes into the save first and its event
 * is sent afterwards, so listeners that ask a state read the new numbers. The methods can be const
 * though they change things, because what they alter lies behind CardCollection() and not in the
 * state.
 */
#include "activity/cards/CardBookStates.h"

#include "activity/ActivityTables.h"
#include "activity/cards/CardBookEvents.h"
#include "activity/cards/CardUIName.h"
#include "app/UserData.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"

namespace {

std::uint64_t Now() { return static_cast<std::uint64_t>(Clock::ServerMs()); }

// Keeps the order and any repeats of the ids. No row is looked up here, so an id without one
// throws only when its Config() is asked for.
template <class State> std::vector<State> StatesOf(const std::vector<int>& ids) {
  std::vector<State> states;
  for (int id : ids) states.emplace_back(id);
  return states;
}

// The test may be a pointer to a member function, as count_if calls it through std::invoke; that
// is how the callers pass &CardBookItemState::IsOwned.
int CountIf(const auto& states, auto test) { return static_cast<int>(std::ranges::count_if(states, test)); }

// Of a book or a theme, in one step that a killed game doesn't repeat.
void CompleteAndPay(auto& completed, int id, const std::vector<ResData>& reward, GameEventType report) {
  // This entry is what IsCompleted looks for. Once it is there CanCollect turns false, so a second
  // call of CollectCompleteReward pays nothing.
  auto& entry = *completed.GetOrAdd(id);
  entry.id = id;
  entry.completedTime = Now();
  UserData::Instance().AddRes(reward, ItemChangeReason::GetGallery);
  // Comes after both the entry and the reward, so that a save made from here on holds the two
  // together.
  storageChanges.Count(SaveNow);
  GameBIManager::Instance().SendGameEvent(report, std::to_string(id));
}

// Theme 1 and the name "A" give "CardBook1Atlas/A".
std::shared_ptr<Sprite> ThemeSprite(int themeId, std::string_view name) {
  return LoadAsset<Sprite>(Format("CardBook{0}Atlas/{1}", {themeId, name}));
}

std::string LockOf(std::string icon) {
  constexpr std::string_view kIcon = "Icon";
  // Each search resumes where the last replacement began. That ends, since "Lock" doesn't contain
  // "Icon": "Icon_Icon" becomes "Lock_Icon" and then "Lock_Lock". A name without "Icon" comes back
  // unchanged, and its lock sprite is then the card's own.
  for (auto at = icon.find(kIcon); at != icon.npos; at = icon.find(kIcon, at)) icon.replace(at, kIcon.size(), "Lock");
  return icon;
}

}  // namespace

StorageCardCollection& CardCollection() { return StorageManager::Instance().GetStorage<StorageHome>().cardCollection; }

// --- A card ---

int CardBookItemState::CollectCount() const {
  const auto entry = CardCollection().collectedCards.Get(id_);
  // Spent copies are counted apart and never taken off count: 5 collected and 2 consumed leave 3.
  return entry ? entry->count - entry->consumeCount : 0;
}

bool CardBookItemState::IsUnViewed() const {
  const auto entry = CardCollection().collectedCards.Get(id_);
  return entry && entry->count > 0 && !entry->isViewed;
}

bool CardBookItemState::CollectOneCard(GetCardSource source, std::string_view biSource) const {
  auto& entry = *CardCollection().collectedCards.GetOrAdd(id_);
  // Has to be read before the increment below, after which no card would look new.
  const bool isNew = entry.count == 0;
  entry.id = id_;
  ++entry.count;
  // One time for each copy, so the list grows along with count.
  entry.getTime.Add(Now());
  storageChanges.Count(SaveNow);  // or a killed game could draw again
  EventDispatcher::SendEvent(EventCardCountChange(*this));
  if (isNew) EventDispatcher::SendEvent(EventCollectNewCardItem(*this, source));
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventGalleryCollectCards, std::to_string(id_),
                                          std::to_string(CollectCount()), std::string(biSource));
  return isNew;
}

bool CardBookItemState::ConsumeCard(int consumeCount) const {
  const auto entry = CardCollection().collectedCards.Get(id_);
  if (!entry) {
    Log::Error("消耗卡牌错误,找不到cardItem存档");  // the save lacks the card
    return false;
  }
  // SpareCount leaves one copy out, so of 3 copies 2 can go and a request for 3 is refused. The
  // check stands before the change, so a refusal leaves the save as it was.
  if (consumeCount > SpareCount()) {
    Log::Error("消耗卡牌错误,卡牌数量不足 存量={0} 消耗量={1}", SpareCount(), consumeCount);  // too few spare copies
    return false;
  }
  entry->consumeCount += consumeCount;
  EventDispatcher::SendEvent(EventCardCountChange(*this));
  return true;
}

void CardBookItemState::View() const {
  // Lets the event go out just once for a card, and makes sure that the lookup below finds an
  // entry.
  if (!IsUnViewed()) return;
  CardCollection().collectedCards[id_]->isViewed = true;
  EventDispatcher::Instance().SendEventImmediately(EventViewNewCard(*this));
}

std::shared_ptr<Sprite> CardBookItemState::GetCardSprite() const {
  return ThemeSprite(Config().ThemeId, Config().Sprite);
}

std::shared_ptr<Sprite> CardBookItemState::GetLockSprite() const {
  return ThemeSprite(Config().ThemeId, LockOf(Config().Sprite));
}

// --- A book ---

CardBookThemeState CardBookCardBookState::Theme() const { return CardBookThemeState(Config().ThemeId); }

std::vector<CardBookItemState> CardBookCardBookState::CardItemStateList() const {
  return StatesOf<CardBookItemState>(Config().Cards);
}

// Counts different cards and not copies: cards with 4, 1 and 0 copies make 2.
int CardBookCardBookState::CollectCardItemCount() const {
  return CountIf(CardItemStateList(), &CardBookItemState::IsOwned);
}

int CardBookCardBookState::GetCardBookUnViewedCardCount() const {
  return CountIf(CardItemStateList(), &CardBookItemState::IsUnViewed);
}

bool CardBookCardBookState::IsCompleted() const { return CardCollection().completedCardBooks.Contains(id_); }

std::vector<ResData> CardBookCardBookState::CompletedReward() const { return RewardsOf(Config()); }

void CardBookCardBookState::CollectCompleteReward() const {
  if (!CanCollect()) return;
  CompleteAndPay(CardCollection().completedCardBooks, id_, CompletedReward(),
                 GameEventType::GameEventGalleryCollectSet);
  EventDispatcher::SendEvent(EventCardBookComplete(*this));
}

std::shared_ptr<Sprite> CardBookCardBookState::GetIconSprite() const {
  return ThemeSprite(Config().ThemeId, Config().IconSprite);
}

// --- A theme ---

std::vector<CardBookCardBookState> CardBookThemeState::CardBookStateList() const {
  return StatesOf<CardBookCardBookState>(Config().CardBooks);
}

std::vector<CardBookItemState> CardBookThemeState::CardItemStateList() const {
  std::vector<CardBookItemState> cards;
  for (auto book : CardBookStateList()) std::ranges::copy(book.CardItemStateList(), std::back_inserter(cards));
  return cards;
}

int CardBookThemeState::CollectCardBookCount() const {
  return CountIf(CardBookStateList(), &CardBookCardBookState::IsCompleted);
}

int CardBookThemeState::GetStarCount() const {
  int stars = 0;
  // The first copy of a card is worth nothing: 4 copies at 5 stars and 2 at 3 stars make 15 + 3 =
  // 18. A negative star value counts as 0, so it can't eat into the sum of the others.
  for (auto card : CardItemStateList()) stars += std::max(0, card.Config().StarValue) * card.SpareCount();
  return stars;
}

std::vector<const Cards::CardCollectionCardPackage*> CardBookThemeState::StarStoreOffers() const {
  // The pointers lead to rows that the table owns, so callers must not delete them.
  std::vector<const Cards::CardCollectionCardPackage*> offers;
  for (int id : Config().CardPackages)
    if (auto& package = CardTables().CardPackage.Get(id); package.Cost >= 1) offers.push_back(&package);
  return offers;
}

bool CardBookThemeState::IsCompleted() const { return CardCollection().completedCardThemes.Contains(id_); }

std::vector<ResData> CardBookThemeState::CompletedReward() const { return RewardsOf(Config()); }

void CardBookThemeState::CollectCompleteReward() const {
  if (!CanCollect()) return;
  CompleteAndPay(CardCollection().completedCardThemes, id_, CompletedReward(),
                 GameEventType::GameEventGalleryCollectBook);
  EventDispatcher::SendEvent(EventCardThemeComplete(*this));
}

std::string CardBookThemeState::GetCardUIName(std::string_view window) const {
  return CardUIName::InTheme(id_, window);
}

std::shared_ptr<Sprite> CardBookThemeState::GetIconSprite() const {
  return LoadAsset<Sprite>("CardMainAtlas/" + Config().IconSprite);
}

// --- Packages and wild cards ---

namespace CardBookUtils {

std::shared_ptr<Sprite> GetCardPackageSprite(const Cards::CardCollectionCardPackage& package) {
  return ThemeSprite(package.ThemeId, package.IconSprite);
}

std::shared_ptr<Sprite> GetWildCardSprite(const Cards::CardCollectionWildCard& wildCard) {
  return LoadAsset<Sprite>("CardBookCommonAtlas/" + wildCard.IconSprite);
}

int GetWildCardMaxLevel(const Cards::CardCollectionWildCard& wildCard) {
  // The maximum of an empty range is undefined, hence the check before it. A range of 1, 2 and 3
  // gives 3.
  return wildCard.LevelRange.empty() ? 0 : std::ranges::max(wildCard.LevelRange);
}

}  // namespace CardBookUtils
