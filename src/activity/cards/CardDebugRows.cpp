/*
 * Adds the debug commands that hand out parts of the album. Cards, wild cards and packages go
 * through the calls that do the bookkeeping, while the star row writes its number straight into
 * the save. An input is shared with the command that uses it and read when the command runs, so it
 * may be edited in between.
 */
#include "activity/cards/CardDebugRows.h"

#include "activity/cards/CardBookActivityModel.h"
#include "activity/cards/CardBookModel.h"
#include "activity/cards/windows/UICardRewardController.h"
#include "sdk/storage/StorageCardCollection.h"

namespace {

constexpr std::string_view kSource = "Debug";

void GiveCard(int id) {
  // CollectOneCard doesn't look at the card's row itself, so an unknown id has to be stopped here
  // before it gets an entry in the save.
  if (!CardTables().CardItem.Find(id)) return Log::Error("卡牌ID错误");  // no such card
  const bool isNew = CardBookItemState(id).CollectOneCard(GetCardSource::Debug, kSource);
  if (isNew) UICardRewardController::DoAllUndoAction();
}

void GiveAllCards() {
  // Without a current theme no card is given.
  const auto theme = CardBookActivityModel::Instance().CurrentTheme();
  for (auto& card : CardTables().CardItem)
    if (theme && card.ThemeId == theme->Id()) GiveCard(card.Id);
}

void GiveWildCard(int id) {
  if (!CardTables().CardWildCard.Find(id)) return Log::Error("万能牌ID错误");  // no such wild card
  CardBookModel::Instance().AddWildCard(id, 1, kSource);
}

void GivePackage(int id) {
  if (!CardTables().CardPackage.Find(id)) return Log::Error("卡包ID错误");  // no such package
  CardBookModel::Instance().AddCardPackage(id, 1, kSource);
}

}  // namespace

// The ids begin as some that the shipped tables have.
void AddCardDebugRows(const DebugRows::Category& page) {
  const auto card = page.Input<int>("CardItemId", "卡牌ID", 101);
  // The lambda copies the handle and not the number, so the step also moves the input. From 101, a
  // count of 3 gives 101, 102 and 103 and leaves 104. An id without a card is logged and stepped
  // over.
  auto giveNextCard = [card] {
    GiveCard(*card);
    ++*card;
  };
  page.Command("GetCardCollection", "获得卡牌", giveNextCard);
  const auto count = page.Input<int>("GetCardCount", "连续获得数量");
  page.Command("GetMultiCard", "连续获得卡牌", [count, giveNextCard] {
    for (int i = 0; i < *count; ++i) giveNextCard();
  });
  const auto wildCard = page.Input<int>("WildCardItemId", "万能牌ID", 103);
  page.Command("GetWildCardCollection", "获得万能牌", [wildCard] { GiveWildCard(*wildCard); });
  const auto package = page.Input<int>("CardPackageId", "卡包ID", 101);
  page.Command("GetPackageCardCollection", "获得卡包", [package] { GivePackage(*package); });
  page.Value<int>(
      "CardBlueStarCount", "蓝星星", [] { return CardCollection().starCount(); },
      [](int stars) { CardCollection().starCount = stars; });
  page.Command("GetAllCard", "全部获取", &GiveAllCards);
}
