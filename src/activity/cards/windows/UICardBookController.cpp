/*
 * Lays the books of one theme out as pages of tiles and answers taps, drags and card events on
 * them. Opening stores the theme, fills the pages through Refresh and only then counts them and
 * jumps to the book asked for, because the pager works on pages that Refresh has laid out. Later
 * card events run Refresh again, which hands the state down from window to page to tile. Each tile
 * keeps the card it was last given, and its taps and its effect go by that. The tiles share one
 * enlargement view, which closing the window must reset.
 */
#include "activity/cards/windows/UICardBookController.h"

#include "activity/cards/CardBookActivityModel.h"
#include "activity/cards/CardBookEvents.h"
#include "activity/cards/CardBookModel.h"
#include "activity/cards/CardUIName.h"
#include "activity/cards/windows/UICardRewardController.h"
#include "app/audio/AudioManager.h"
#include "app/localisation/LocalizationManager.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

constexpr float kPageWidth = 700, kTurnSeconds = 0.1f;
constexpr float kFlick = 1;  // pixels of the finger's last step
constexpr double kEffectSeconds = 3;
constexpr int kRevealSound = 29;

CardBookModel& Album() { return CardBookModel::Instance(); }

}  // namespace

// --- A tile ---

void CardTile::Show(CardBookItemState card, Ref<CardItemView> enlargement) {
  // Both are stored before the early return below, because OnTap and the event handler read them
  // later, for owned and missing cards alike.
  card_ = card;
  enlargement_ = enlargement;
  have->SetActive(card.IsOwned());
  notHave->SetActive(!card.IsOwned());
  if (card.IsOwned()) return have->GetOrAdd<CardFace>()->Show(card);

  outline->SetSprite(card.GetLockSprite());
  stars->SetSprite(StarsOf(card));
  name->SetText(TermOf(card.Config().Name));
  // Null when no wild card fits. The picture is then hidden, and a tap on the tile does nothing.
  auto* fitting = Album().GetChangeableWildCard(card);
  wildCard->GetNode()->SetActive(fitting != nullptr);
  if (fitting) wildCard->SetSprite(CardBookUtils::GetWildCardSprite(*fitting));
}

void CardTile::PrivateAwake() {
  Bind(button, &CardTile::OnTap);
  // The event can concern a card of another tile, hence the comparison with card_. The check of
  // the source keeps the effect to cards gained through a wild card.
  auto onNewCard = [this](const EventCollectNewCardItem* event) {
    if (event && event->CardItemState == card_ && event->Source == GetCardSource::WildCard) PlayNewCardEffect();
  };
  EventDispatcher::Instance().AddEvent<EventCollectNewCardItem>({this, onNewCard});
}

void CardTile::OnTap() {
  if (card_.IsOwned())
    enlargement_->ShowCardItemView(card_, have);
  else if (auto* fitting = Album().GetChangeableWildCard(card_))
    OfferWildCard(*fitting);
}

void CardTile::OfferWildCard(const Cards::CardCollectionWildCard& offered) const {
  auto& texts = LocalizationManager::Instance();
  NoticeUIData question;
  question.TitleString = texts.GetLocalizedString(card_.Config().Name);
  question.DescString = texts.GetLocalizedStringWithFormats("UI_cardcollection_wildcard_redeem",
                                                            {CardBookUtils::GetWildCardMaxLevel(offered)});
  question.OKButtonText = texts.GetLocalizedString("ui_cards_redeem");
  question.HasCancelButton = true;
  question.IsHighSortingOrder = true;
  // The card is copied, since Show may give this tile another one before the player answers. The
  // wild card is held by reference, so its row must outlive the question.
  question.OKCallback = [&offered, card = card_] {
    const bool isRedeemed = Album().RedeemWildCard(offered, card);
    // The card just gained may have completed a book or the theme, so the rewards that are due are
    // looked for at once. A failed redemption changes nothing and skips this.
    if (isRedeemed) UICardRewardController::DoAllUndoAction();
  };
  CommonUtils::OpenCommonConfirmWindow(question);
}

void CardTile::PlayNewCardEffect() {
  AudioManager::Instance().PlaySound(kRevealSound);
  effect->SetActive(true);
  Tweens::Delay(kEffectSeconds, {this, [this] { effect->SetActive(false); }});
}

// --- Pages ---

void CardBookPage::Show(CardBookCardBookState book, Ref<CardItemView> enlargement) {
  // Show runs again for the same page at each refresh, so the view is added the first time and
  // reused afterwards.
  const auto bookCover = cover->GetOrAdd<BookCover>();
  bookCover->Show(book);
  bookCover->HideMarks();
  prizes->GetOrAdd<CardPrizes>()->Show(book.CompletedReward(), book.IsCompleted());
  // The hint needs a prize still to be won: it is hidden for a completed book and for one that
  // pays nothing.
  prizeHint->SetActive(!book.IsCompleted() && !book.CompletedReward().empty());
  tiles.Show(book.CardItemStateList(), [&](CardTile& tile, CardBookItemState card) { tile.Show(card, enlargement); });
}

void CardBookPager::OnEndDrag(const PointerEvent& event) {
  int page = CaculateMinDistancePage();
  // A flick counts only while the nearest page is still the current one. A longer drag has already
  // changed the page, and the flick would turn a second one.
  if (page == CurrentPage()) {
    const float beyond = Lane(Get<ScrollArea>()).Scrolled() - static_cast<float>(page) * kPageWidth;
    // Position and finger must agree. With page 2 resting at 1400, a release at 1500 gives beyond
    // = 100; a last step of -5 goes on to page 3, while -0.5 or a step to the right returns to
    // page 2.
    if (beyond > 0 && event.delta.x < -kFlick) ++page;
    if (beyond < 0 && event.delta.x > kFlick) --page;
  }
  ScrollPage(page);
}

// --- The window ---

void UICardBookController::Open(CardBookCardBookState book) {
  const auto path = book.Theme().GetCardUIName(CardUIName::UICardBook);
  // The path depends on the theme, so the search is by path. If that window is already open, the
  // call does nothing and the book passed in is ignored.
  if (!UIManager::Instance().GetOpenedWindowByPath(path)) UIManager::Instance().OpenWindow(path, {book});
}

void UICardBookController::PrivateAwake() {
  pager_ = area->GetNode()->Add<CardBookPager>();
  pager_->moveTime = kTurnSeconds;
  // The arrows change with the page, whereas the number is worked out anew whenever the scroll
  // area changes, so it can follow a drag before the page has turned.
  pager_->onPageChange = {this, &UICardBookController::ShowArrows};
  area->onChanged += {this, &UICardBookController::ShowPageNumber};
  Bind(left, [this] { pager_->ScrollPage(pager_->CurrentPage() - 1); });
  Bind(right, [this] { pager_->ScrollPage(pager_->CurrentPage() + 1); });
  Bind(help, [] { CardBookActivityModel::Instance().Open(CardUIName::UICardHelp); });
  Bind(close, &UICardBookController::Close);
  // The enlargement views must be added here, because Refresh and OnCloseWindow fetch them with
  // Get.
  cardView->Add<CardItemView>();
  wildCards->Add<WildCardStrip>()->enlargement = wildCardView->Add<WildCardView>();
  OnCardEvents<EventCardCountChange, EventViewNewCard, EventWildCardCountChange, EventCardBookComplete>(
      {this, &UICardBookController::Refresh});
}

void UICardBookController::OnOpenWindow(const Args& args) {
  const auto book = args.Get<CardBookCardBookState>(0);
  theme_ = book.Theme();
  title->SetText(TermOf(theme_.Config().Name));
  Refresh();
  // Refresh doesn't fill the strip, and the window may still show what it held at an earlier
  // opening.
  wildCards->Get<WildCardStrip>()->Refresh();
  const auto books = theme_.CardBookStateList();
  pager_->UpdatePageCount();
  // The index of a book in the theme's list is also its page, since Refresh fills the pages from
  // the same list.
  pager_->ScrollPageImmediately(static_cast<int>(std::ranges::find(books, book) - books.begin()));
  ShowPageNumber();
  StartTutorial();
}

void UICardBookController::OnCloseWindow(bool) {
  // The window outlives its closing, so a card left enlarged would still be lifted out of its
  // place at the next opening.
  cardView->Get<CardItemView>()->Dismiss();
  wildCardView->Get<WildCardView>()->Dismiss();
}

void UICardBookController::Refresh() {
  // Card events also arrive while the kept window is closed. Nothing is lost by skipping them, as
  // OnOpenWindow refreshes anyway.
  if (!IsWindowOpened()) return;
  pages.Show(theme_.CardBookStateList(), [this](CardBookPage& page, CardBookCardBookState book) {
    page.Show(book, cardView->Get<CardItemView>());
  });
  constexpr float kArrowsAside = 178;
  WildCardStrip::MakeRoom(*arrows, kArrowsAside);
}

void UICardBookController::ShowArrows(int page) {
  left->GetNode()->SetActive(page > 0);
  // Pages count from 0: with 12 books the right arrow disappears on page 11, and with a single
  // book both arrows are hidden.
  right->GetNode()->SetActive(page < theme_.MaxCardBookCount() - 1);
}

void UICardBookController::ShowPageNumber() { pageNumber->SetText(pager_->CaculateMinDistancePage() + 1); }

void UICardBookController::StartTutorial() {
  if (Tutorial().isFinished(GuideTriggerPosition::CardCardBookReward)) return;
  // This takes the header of the current page, so the pager must have jumped to the opened book
  // before the tutorial starts.
  const auto header = pages[static_cast<std::size_t>(pager_->CurrentPage())].Header();
  Tutorial().RegisterTarget(GuideTargetType::CardCardBookReward, header, {.topLayers = {header}});
  const bool hasBegun = Tutorial().Trigger(GuideTriggerPosition::CardCardBookReward);
  // The close button becomes a target only if the guide has really begun with the header.
  if (hasBegun)
    Tutorial().RegisterTarget(GuideTargetType::CardReturnMain, close->GetNode(), {.topLayers = {close->GetNode()}});
}

void UICardBookController::Close() {
  Tutorial().FinishCurrent(GuideTargetType::CardReturnMain);
  AnimCloseWindow({}, /*destroy=*/false);
}
