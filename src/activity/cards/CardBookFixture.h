/*
 * Gives the album's tests short calls that set up a run, collect cards and read the result, going
 * through the same states and save as the game.
 */
#pragma once
// What the tests of the card album do and look at.

#include "activity/ActivityFixture.h"
#include "activity/cards/CardBookActivityModel.h"
#include "activity/cards/CardBookModel.h"

template <class Test> class WithAlbum : public Playing<Test> {
 protected:
  static CardBookModel& Album() { return CardBookModel::Instance(); }
  static CardBookActivityModel& CardEvent() { return CardBookActivityModel::Instance(); }
  // RunOfTheme(1) gives one row with ThemeId 1 and WeightTime1 24. The doubled braces come out as
  // single ones.
  static std::string RunOfTheme(int theme, int weightHours = 24) {
    return Format(R"({{"cardcollectionthemeconfig": [{{"Id": 1, "ThemeId": {0}, "WeightTime1": {1}}}]}})",
                  {theme, weightHours});
  }
  static int Copies(int card) { return CardBookItemState(card).CollectCount(); }
  static void Collect(int card, int copies = 1) {
    for (int i = 0; i < copies; ++i) CardBookItemState(card).CollectOneCard(GetCardSource::Debug, "Debug");
  }
  // The default 0 leaves no card out as long as no card has that id.
  static void CollectBook(int book, int butCard = 0) {
    for (auto card : CardBookCardBookState(book).CardItemStateList())
      if (card.Id() != butCard) Collect(card.Id());
  }
  // Fills theme 1 alone; other themes keep their gaps.
  static void CollectAll() {
    for (auto card : CardBookThemeState(1).CardItemStateList()) Collect(card.Id());
  }
  // "5/9", as the windows tell how many of a book's or a theme's cards the player has.
  static std::string Of(int collected, const auto& bookOrTheme) {
    return Format("{0}/{1}", {collected, bookOrTheme.CardItemStateList().size()});
  }
  // Lists the save as it stands, other themes' packages included, unlike GetUnOpenCardPackages.
  static std::vector<int> Waiting() {
    std::vector<int> ids;
    for (auto& package : CardCollection().unOpenPackageList) ids.push_back(package->id);
    return ids;
  }
};
