/*
 * Shows one theme with its prize, its progress and a tile for each book, and leads from a tile to
 * the window of that book. Opening sets the theme, fills the tiles, starts the delayed parts and
 * only then the tutorial, which needs the tiles in place. Card events repeat the filling. The star
 * store button and the time left have their own path: a coroutine shows them late, and a timer
 * hides them once no theme is in use.
 */
#include "activity/cards/windows/UICardMainController.h"

#include "activity/cards/CardBookActivityModel.h"
#include "activity/cards/CardBookEvents.h"
#include "activity/cards/CardBookModel.h"
#include "activity/cards/CardUIName.h"
#include "activity/cards/windows/UICardBookController.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr double kLateSeconds = 0.25;

bool HasCardOfOneStar(CardBookCardBookState book) {
  return std::ranges::any_of(book.CardItemStateList(),
                             [](auto card) { return card.IsOwned() && card.Config().Level == 1; });
}

}  // namespace

void UICardMainController::Open(CardBookThemeState theme) {
  UIManager::Instance().OpenWindow(theme.GetCardUIName(CardUIName::UICardMain), {theme});
}

void UICardMainController::PrivateAwake() {
  Bind(close, &UICardMainController::Close);
  Bind(help, [] { CardBookActivityModel::Instance().Open(CardUIName::UICardHelp); });
  exchange->Add<ExchangeButton>();
  wildCards->Add<WildCardStrip>()->enlargement = wildCardView->Add<WildCardView>();
  Every(1, &UICardMainController::ShowTimeLeft);
  OnCardEvents<EventCollectNewCardItem, EventViewNewCard, EventCardBookComplete, EventCardThemeComplete>(
      {this, &UICardMainController::Refresh});
}

void UICardMainController::OnOpenWindow(const Args& args) {
  // Opened without an argument, the window falls back to the first theme.
  theme_ = args.Get(0, CardBookThemeState(CardUIName::kFirstTheme));
  title->SetText(TermOf(theme_.Config().Name));
  cover->SetSprite(theme_.GetIconSprite());
  Refresh();
  Run(ShowLateParts());
  StartTutorial();
}

void UICardMainController::Refresh() {
  books.Show(theme_.CardBookStateList(), [this](BookCover& tile, CardBookCardBookState book) {
    tile.Show(book);
    // Bound anew at each refresh with its own copy of the book, so that the tap matches what the
    // tile shows now.
    Bind(tile.Get<Button>(), [this, book] { OpenBook(book); });
  });
  prizes->GetOrAdd<CardPrizes>()->Show(theme_.CompletedReward(), theme_.IsCompleted());
  prizeHint->SetText(theme_.IsCompleted() ? "&key.ui_cards_theme_done" : "&key.ui_cards_theme_prize");
  progress->GetNode()->SetActive(!theme_.IsCompleted());
  progress->SetRange(0, static_cast<float>(theme_.MaxCardBookCount()));
  // The bar counts books, not cards: 3 of 12 gives the text "3/12" and a quarter of the bar.
  progress->SetValue(static_cast<float>(theme_.CollectCardBookCount()));
  progressText->SetText(Format("{0}/{1}", {theme_.CollectCardBookCount(), theme_.MaxCardBookCount()}));
}

// After the event's end there is nothing to trade for.
void UICardMainController::ShowTimeLeft() {
  timeLeft->SetText(CardBookActivityModel::Instance().GetActivityLeftTimeString());
  if (!CardBookModel::Instance().ThemeInUse()) HideLateParts();
}

Task<> UICardMainController::ShowLateParts() {
  HideLateParts();
  co_await Seconds(kLateSeconds);
  // Asked only after the wait, since the event may end meanwhile.
  const auto inUse = CardBookModel::Instance().ThemeInUse();
  exchange->SetActive(inUse.has_value());
  // The store button needs just some theme in use, but the time is shown only if it is this one.
  // An empty value equals no theme, so the time then stays hidden.
  timeGroup->SetActive(inUse == theme_);
}

void UICardMainController::HideLateParts() {
  exchange->SetActive(false);
  timeGroup->SetActive(false);
}

void UICardMainController::StartTutorial() {
  if (Tutorial().isFinished(GuideTriggerPosition::CardClickCardBook)) return;
  // Kept in a variable because the search and the index below must refer to the same list. Its
  // order is that of the tiles that Refresh filled.
  const auto all = theme_.CardBookStateList();
  auto found = std::ranges::find_if(all, HasCardOfOneStar);
  // Second choice: the first book with at least one collected card, as a count of 0 reads as
  // false. If there is none either, no tile is registered.
  if (found == all.end()) found = std::ranges::find_if(all, &CardBookCardBookState::CollectCardItemCount);
  if (found != all.end()) {
    const Ref<Node> tile = books[static_cast<std::size_t>(found - all.begin())].GetNode();
    Tutorial().RegisterTarget(GuideTargetType::CardClickCardBook, tile, {.topLayers = {tile}});
  }
  Tutorial().Trigger(GuideTriggerPosition::CardClickCardBook);
  Tutorial().RegisterTarget(GuideTargetType::CardThemeReward, prizes,
                            {.topLayers = {prizeBoard, progress->GetNode(), prizes}});
}

void UICardMainController::OpenBook(CardBookCardBookState book) {
  // The guide's step ends before the next window opens, as that one may start a step of its own.
  Tutorial().FinishCurrent(GuideTargetType::CardClickCardBook);
  UICardBookController::Open(book);
}

void UICardMainController::Close() {
  // The late parts go at once instead of staying through the closing animation.
  HideLateParts();
  AnimCloseWindow();
}
