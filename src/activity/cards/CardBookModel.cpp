/*
 * Moves packages, stars and wild cards in and out of the save and pays what they or finished sets
 * are worth. Resources enter through AddRes, which exchanges what the album can't use and stores
 * the rest. A stored package waits until OpenCardPackage draws its cards or ExchangeCardPackage
 * pays for it. Spare copies serve as stars, which buy further packages. Which theme counts is
 * asked of CardBookActivityModel, so the same resource can be kept in one run and exchanged in the
 * next.
 */
#include "activity/cards/CardBookModel.h"

#include "activity/ActivityTables.h"
#include "activity/cards/CardBookActivityModel.h"
#include "activity/cards/CardBookEvents.h"
#include "activity/cards/CardDraw.h"
#include "activity/cards/CardUIName.h"
#include "app/UserData.h"
#include "economy/Offered.h"
#include "economy/rewards/CommonRewardManager.h"
#include "sdk/storage/StorageCardCollection.h"

namespace {

// Free and paid packages each take five resource ids in a row, one for each level.
// GetCardPackageConfig and ResourceOf both rest on that layout.
constexpr int kPackageLevels = 5;
constexpr int kWildCardResourceOffset = 820;  // resource 923 is wild card 103

void Report(GameEventType event, int data1, int data2, std::string_view data3 = {}) {
  GameBIManager::Instance().SendGameEvent(event, std::to_string(data1), std::to_string(data2), std::string(data3));
}

enum class Fit { Under, Over };

// Spends a theme's spare copies on a price, the most valuable first, and answers with what is left of the price. Under
// takes only what fits into it; Over may pay too much, and the answer is then below 0.
int SpendSpareCopies(CardBookThemeState theme, int rest, Fit fit) {
  auto cards = theme.CardItemStateList();
  // Being stable, the sort leaves cards of equal value in the theme's order, so the same save pays
  // with the same copies.
  std::ranges::stable_sort(cards, std::greater(), [](auto card) { return card.Config().StarValue; });
  for (auto card : cards) {
    const int value = card.Config().StarValue;
    // Values fall from here on, so after a worthless card there is nothing left to find. The test
    // also keeps 0 out of the division below.
    if (rest <= 0 || value <= 0) break;
    // With 7 to pay and cards worth 3, Under wants 2 copies and leaves 1, while Over rounds up to
    // 3 and ends at -2. The card's spare count then limits either.
    const int needed = fit == Fit::Under ? rest / value : (rest + value - 1) / value;
    const int copies = std::min(needed, card.SpareCount());
    if (copies > 0) card.ConsumeCard(copies);
    rest -= copies * value;
  }
  return rest;
}

// What a package or a wild card is exchanged for; none when it has no such row.
std::optional<std::vector<ResData>> WorthOf(const ResData& resource) {
  auto* exchange = CardTables().CardPackageResourceExchange.Find(resource.id);
  if (!exchange) return std::nullopt;
  auto rewards = RewardsOf(*exchange);
  // The row tells what a single one is worth, so a count of 3 triples each reward.
  for (auto& reward : rewards) reward.count *= resource.count;
  return rewards;
}

// No flight brings what was exchanged to the currency bar, so the bar is told.
void PayExchange(const std::vector<ResData>& rewards, const ItemChangeReasonArgs& reason) {
  for (auto& reward : rewards) {
    UserData::Instance().AddRes(reward, reason);
    EventDispatcher::DispatchEvent(EventEnum::UserDataUpdate, {reward.id});
  }
}

// Of what had come before the album was full.
ItemChangeReasonArgs ExchangeReason(std::string what) {
  ItemChangeReasonArgs reason = ItemChangeReason::GetGallery;
  reason.data1 = std::move(what);
  return reason;
}

}  // namespace

// --- Themes ---

std::vector<CardBookThemeState> CardBookModel::Themes() const {
  // The table's order matters to callers: TryCostStar empties themes in it, and CollectNextReward
  // looks for rewards in it.
  std::vector<CardBookThemeState> themes;
  for (auto& row : CardTables().CardTheme) themes.emplace_back(row.Id);
  return themes;
}

std::optional<CardBookThemeState> CardBookModel::ThemeInUse() const {
  return CardBookActivityModel::Instance().GetThemeOnOpened();
}

CardBookThemeState CardBookModel::ThemeInUseOrFirst() const {
  return ThemeInUse().value_or(CardBookThemeState(CardUIName::kFirstTheme));
}

int CardBookModel::GetUnViewedCardCount() const {
  const auto inUse = ThemeInUse();
  int count = 0;
  for (auto theme : inUse ? std::vector{*inUse} : Themes())
    for (auto book : theme.CardBookStateList()) count += book.GetCardBookUnViewedCardCount();
  return count;
}

// --- The wallet's part ---

void CardBookModel::AddRes(int resourceId, int count, const ItemChangeReasonArgs& reason) {
  if (count < 1) return;
  const auto source = EnumName(reason.reason);
  // Exchange is tried first. No answer means either that the resource is kept or that it has no
  // exchange row, and the branches below then store it: 923 becomes wild card 103, while a package
  // needs a theme that takes it, or nothing is added.
  if (const auto rewards = ExchangeFor({resourceId, count}))
    PayExchange(*rewards, reason);
  else if (resourceId >= ResourceId::WildCard3)
    AddWildCard(resourceId - kWildCardResourceOffset, count, source);
  else if (auto* package = GetCardPackageConfig(resourceId))
    AddCardPackage(package->Id, count, source);
}

const CardBookModel::Package* CardBookModel::GetCardPackageConfig(int resourceId) const {
  const auto theme = CardBookActivityModel::Instance().ThemeOfNewPackages();
  if (!theme) return nullptr;
  // Resource 918 is 7 above 911, and 7 % 5 + 1 gives level 3. Lying past the free ids, it is a
  // paid package.
  const int level = (resourceId - ResourceId::CardPackageFreeLevel1) % kPackageLevels + 1;
  const auto type =
      resourceId < ResourceId::CardPackagePayLevel1 ? CardPackageWeightType::Free : CardPackageWeightType::Pay;
  // The first package of the theme with that level and type wins. Each id in the theme's list
  // needs a row, as Get is used here and not Find.
  for (int id : theme->Config().CardPackages)
    if (auto& package = CardTables().CardPackage.Get(id); package.Level == level && package.WeightType == type)
      return &package;
  return nullptr;
}

// Wild cards wait for the album, which never comes where no server brings it.
bool CardBookModel::IsKept(int resourceId) const {
  // The same lookup that AddRes stores by, so a package counted as kept is sure to find its row.
  if (resourceId < ResourceId::WildCard3) return GetCardPackageConfig(resourceId) != nullptr;
  if (!EditionHas(Service::Server) && !CardBookActivityModel::Instance().IsRunning()) return false;
  // One theme with a gap is enough to keep a wild card, even if it isn't the theme in use.
  return !std::ranges::all_of(Themes(), &CardBookThemeState::IsCompleted);
}

std::optional<std::vector<ResData>> CardBookModel::ExchangeFor(const ResData& resource) const {
  return IsKept(resource.id) ? std::nullopt : WorthOf(resource);
}

// --- Packages ---

void CardBookModel::AddCardPackage(int packageId, int count, std::string_view biSource) {
  auto& package = CardTables().CardPackage.Get(packageId);
  auto& waiting = CardCollection().unOpenPackageList;
  for (int i = 0; i < count; ++i) {
    auto& record = *waiting.AddNew();
    record.id = packageId;
    // The time of arrival decides the weights later on. A package that is left unopened past the
    // switch still draws by the weights of the time it came.
    record.getTime = static_cast<std::uint64_t>(Clock::ServerMs());
    record.source = std::string(biSource);
    // Listeners run inside this call and read the waiting list, so the record must be filled by
    // now.
    EventDispatcher::Instance().SendEventImmediately(EventGetCardPackage(&package));
  }
  storageChanges.Count(SaveNow);
  Report(GameEventType::GameEventGalleryCollectCardsObtain, packageId, static_cast<int>(waiting.size()), biSource);
}

std::vector<const CardBookModel::Package*> CardBookModel::GetUnOpenCardPackages() const {
  const auto theme = ThemeInUse();
  std::vector<const Package*> packages;
  // With no theme in use the comparison fails for each package and the list is empty, though the
  // save may hold some. Ids without a row are skipped.
  for (auto& record : CardCollection().unOpenPackageList)
    if (auto* package = CardTables().CardPackage.Find(record->id); package && ThemeOf(*package) == theme)
      packages.push_back(package);
  return packages;
}

std::shared_ptr<StorageCardCollectionCardPackage> CardBookModel::NewestWaiting(int packageId) const {
  auto& waiting = CardCollection().unOpenPackageList();
  // New records go to the end, so the search runs backwards. Packages of one id can differ in time
  // and source, which is why the record is needed and not just the id.
  const auto newest =
      std::find_if(waiting.rbegin(), waiting.rend(), [packageId](auto& record) { return record->id == packageId; });
  return newest == waiting.rend() ? nullptr : *newest;
}

// The draw comes before any change, so that a fault in the tables costs no package.
std::optional<OpenedCardPackage> CardBookModel::OpenCardPackage(int packageId) {
  const auto record = NewestWaiting(packageId);
  if (!record) return std::nullopt;
  auto& package = CardTables().CardPackage.Get(packageId);
  const CardDraw draw{.package = package,
                      .theme = ThemeOf(package),
                      .takesSecondWeights = CardBookActivityModel::Instance().TakesSecondWeights(record->getTime)};
  const auto cards = draw.Draw();

  // The shared pointer keeps the record alive after its removal; its source is still read below.
  CardCollection().unOpenPackageList.Remove(record);
  OpenedCardPackage opened{.package = &package, .theme = draw.theme, .cards = {}};
  const auto source = Format("CardPackage_{0}_{1}", {packageId, record->source});
  // Cards go in one by one, and isNew is taken as each arrives, so it depends on those before it.
  // The source joins both origins, as in CardPackage_12_StoreExchange for package 12 bought with
  // stars.
  for (auto card : cards) {
    const bool isNew = card.CollectOneCard(GetCardSource::CardPackage, source);
    opened.cards.push_back({.state = card, .isNew = isNew});
  }
  return opened;
}

bool CardBookModel::ExchangeCardPackage(int packageId) {
  const auto record = NewestWaiting(packageId);
  auto* package = CardTables().CardPackage.Find(packageId);
  if (!record || !package || !ThemeOf(*package).IsCompleted()) return false;
  // WorthOf is asked directly. ExchangeFor judges by the theme that takes new packages, which may
  // be another than this package's, and would answer none while that one lacks cards.
  const auto rewards = WorthOf({ResourceOf(*package), 1});
  if (!rewards) return false;
  CardCollection().unOpenPackageList.Remove(record);
  CommonRewardManager::Instance().PopCommonReward(*rewards, ExchangeReason(std::to_string(packageId)));
  storageChanges.Count(SaveNow);
  return true;
}

int CardBookModel::ResourceOf(const Package& package) {
  const bool isBought = package.WeightType == CardPackageWeightType::Pay;
  // The way back from GetCardPackageConfig: a paid package of level 3 is 916 + 3 - 1, resource
  // 918.
  return (isBought ? ResourceId::CardPackagePayLevel1 : ResourceId::CardPackageFreeLevel1) + package.Level - 1;
}

CardBookThemeState CardBookModel::ThemeOf(const Package& package) const {
  return package.Id == kGuideCardPackageId ? ThemeInUseOrFirst() : CardBookThemeState(package.ThemeId);
}

// --- Stars ---

int CardBookModel::GetTotalStarCount() const {
  int stars = CardCollection().starCount;
  for (auto theme : Themes()) stars += theme.GetStarCount();
  return stars;
}

// Loose stars go first, then one theme after the other. The total covers the price, so the copies never run short.
bool CardBookModel::TryCostStar(int costValue) {
  if (GetTotalStarCount() < costValue) return false;
  auto& loose = CardCollection().starCount;
  // Below 0 when the loose stars cover more than the price. No copy is touched then, and the
  // surplus returns as the new loose count: 12 loose against a price of 10 leaves 2.
  int rest = costValue - loose;
  for (auto theme : Themes()) {
    // Each theme first pays what fits, then overpays for the remainder if it still has copies.
    // Price 10 with 3 loose leaves 7; spares worth 5 and 3 pay 5, then 3 for the last 2, and 1
    // star comes back as change.
    rest = SpendSpareCopies(theme, rest, Fit::Under);
    rest = SpendSpareCopies(theme, rest, Fit::Over);
  }
  loose = -rest;
  return true;
}

void CardBookModel::CollectStar(int starCount) {
  CardCollection().starCount += starCount;
  EventDispatcher::SendEvent(EventCardStarValueChange(starCount));
}

bool CardBookModel::BuyCardPackage(const Package& offer) {
  // Paying comes first, so the report tells the stars that are left. The package then goes
  // straight to the waiting list, past the exchange in AddRes.
  const bool isPaid = TryCostStar(offer.Cost);
  if (!isPaid) return false;
  Report(GameEventType::GameEventGalleryStarchestExchange, GetTotalStarCount(), offer.Id);
  AddCardPackage(offer.Id, 1, "StoreExchange");
  return true;
}

// --- Wild cards ---

void CardBookModel::AddWildCard(int wildCardId, int count, std::string_view biSource) {
  ChangeWildCards(CardTables().CardWildCard.Get(wildCardId), count);
  Report(GameEventType::GameEventGalleryCollectWildCardsObtain, wildCardId, GetWildCardCount(wildCardId), biSource);
}

int CardBookModel::GetWildCardCount(int wildCardId) const { return CardCollection().wildCards.Get(wildCardId); }

std::vector<const CardBookModel::WildCard*> CardBookModel::HeldWildCards() const {
  std::vector<const WildCard*> held;
  // An entry may stand at 0 after its last wild card was spent, so being in the map doesn't mean
  // being held.
  for (auto& [id, count] : CardCollection().wildCards)
    if (auto* wildCard = CardTables().CardWildCard.Find(id); wildCard && count >= 1) held.push_back(wildCard);
  return held;
}

const CardBookModel::WildCard* CardBookModel::GetChangeableWildCard(CardBookItemState card) const {
  auto fitting = HeldWildCards();
  std::erase_if(fitting, [card](auto* wildCard) { return !wildCard->LevelRange.Has(card.Config().Level); });
  // The minimum of an empty range is undefined, hence the test before it.
  return fitting.empty() ? nullptr : std::ranges::min(fitting, {}, &WildCard::Id);
}

int CardBookModel::WildCardToSpend() const {
  const auto theme = ThemeInUse();
  if (!theme || HeldWildCards().empty()) return 0;
  // Stops at the first missing card that a held wild card fits. The answer is a resource id, 923
  // for wild card 103, which the collection tile shows as its reward.
  for (auto card : theme->CardItemStateList())
    if (auto* fitting = card.IsOwned() ? nullptr : GetChangeableWildCard(card))
      return fitting->Id + kWildCardResourceOffset;
  return 0;
}

bool CardBookModel::RedeemWildCard(const WildCard& wildCard, CardBookItemState card) {
  // Both conditions are tested before anything changes, so a wild card isn't spent on a card the
  // player already has.
  if (GetWildCardCount(wildCard.Id) < 1 || card.IsOwned()) return false;
  Report(GameEventType::GameEventGalleryCollectCardsExchange, wildCard.Id, card.Id());
  ChangeWildCards(wildCard, -1);
  card.CollectOneCard(GetCardSource::WildCard, Format("WildExchange{0}", {wildCard.Id}));
  return true;
}

bool CardBookModel::ExchangeHeldWildCards() {
  std::vector<ResData> spare;
  // HeldWildCards gives a list of its own, so counts can change while it is walked.
  for (auto* wildCard : HeldWildCards()) {
    const ResData resource{wildCard->Id + kWildCardResourceOffset, GetWildCardCount(wildCard->Id)};
    if (!ExchangeFor(resource)) continue;
    // The whole count leaves the save before the reward is shown. What is passed on are the wild
    // cards as resources, whereas ExchangeCardPackage passes the rewards already worked out.
    ChangeWildCards(*wildCard, -resource.count);
    spare.push_back(resource);
  }
  if (spare.empty()) return false;
  CommonRewardManager::Instance().PopCommonReward(spare, ExchangeReason("WildCard"));
  return true;
}

// Adding, redeeming and exchanging all change the count through here, which keeps the save request
// and the event together with it. A negative number spends; callers check first that enough are
// held.
void CardBookModel::ChangeWildCards(const WildCard& wildCard, int by) {
  CardCollection().wildCards.AddTo(wildCard.Id, by);
  storageChanges.Count(SaveNow);
  EventDispatcher::SendEvent(EventWildCardCountChange(&wildCard, by));
}

// --- Rewards that are due ---

std::optional<CardBookModel::Completed> CardBookModel::CollectNextReward() {
  const auto themes = Themes();
  // Goes through all themes before looking at any book, so a finished second theme is paid before
  // a book of the first. One reward is paid per call; call again until nothing comes back.
  for (auto theme : themes) {
    if (!theme.CanCollect()) continue;
    theme.CollectCompleteReward();
    return theme;
  }
  for (auto theme : themes) {
    for (auto book : theme.CardBookStateList()) {
      if (!book.CanCollect()) continue;
      book.CollectCompleteReward();
      return book;
    }
  }
  return std::nullopt;
}
