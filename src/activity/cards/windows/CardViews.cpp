/*
 * Fills the pieces that the album's windows share: faces, covers, prizes, enlarged cards, the
 * strip of wild cards and the button to the star store. Faces, covers and prizes show what they
 * are handed, while the strip and the button read the model and draw again on its events. Both
 * enlarged views run through CardEnlargement, which hides the small picture, moves the large one
 * out of its place and back, and finally shows the small one again.
 */
#include "activity/cards/windows/CardViews.h"

#include "activity/cards/CardBookEvents.h"
#include "activity/cards/CardBookModel.h"
#include "net/GameBIManager.h"
#include "ui/UIManager.h"

namespace {

constexpr double kMoveSeconds = 0.5;

CardBookModel& Album() { return CardBookModel::Instance(); }

std::string FrameOf(CardBookItemState card) { return Format("CardBookCommonAtlas/Frame_{0}", {card.Config().Level}); }

// Measured between two corners in the world, so the scales of all parents are included.
float WidthInWorld(const Node& node) {
  const auto corners = node.WorldCorners();
  return (corners[2] - corners[1]).Length();
}

}  // namespace

std::string StarsOf(CardBookItemState card) { return Format("CardBookCommonAtlas/Stars_{0}", {card.Config().Level}); }

void CardRedPoint::Show(int count) {
  GetNode()->SetActive(count > 0);
  label->SetText(count);
}

// --- Cards, books and prizes ---

void CardFace::Show(CardBookItemState card) {
  Show(card, card.IsUnViewed());
  // The flag for a new card and the number of spare copies exclude each other: three copies show
  // +2 only after the card has been viewed.
  spare->SetActive(card.SpareCount() > 0 && !card.IsUnViewed());
  spareCount->SetText(Format("+{0}", {card.SpareCount()}));
}

// Here the caller decides what counts as new, and the spare copies are left as they are.
void CardFace::Show(CardBookItemState card, bool isNew) {
  frame->SetSprite(FrameOf(card));
  icon->SetSprite(card.GetCardSprite());
  stars->SetSprite(StarsOf(card));
  name->SetText(TermOf(card.Config().Name));
  newFlag->SetActive(isNew);
}

void BookCover::Show(CardBookCardBookState book) {
  // Level 1 is Blue, 2 Purple and 3 Gold; with another level none of them shows.
  for (int level = 1; auto* color : {"Blue", "Purple", "Gold"}) {
    colors->Find(color)->SetActive(level == book.Config().Level);
    ++level;
  }
  icon->SetSprite(book.GetIconSprite());
  name->SetText(TermOf(book.Config().Name));
  progress->GetNode()->SetActive(!book.IsCompleted());
  progress->SetRange(0, static_cast<float>(book.MaxCardItemCount()));
  progress->SetValue(static_cast<float>(book.CollectCardItemCount()));
  progressText->SetText(Format("{0}/{1}", {book.CollectCardItemCount(), book.MaxCardItemCount()}));
  completed->SetActive(book.IsCompleted());
  newFlag->SetActive(book.GetCardBookUnViewedCardCount() > 0);
}

void BookCover::HideMarks() {
  completed->SetActive(false);
  newFlag->SetActive(false);
}

void CardPrizes::Show(const std::vector<ResData>& rewards, bool isCompleted) {
  // A completed prize gets an empty list, which clears the items shown before.
  items.Show(isCompleted ? std::vector<ResData>() : rewards,
             [](CommonRewardItem& item, const ResData& reward) { item.Init(reward); });
  completed->SetActive(isCompleted);
}

// --- Enlarging ---

void CardEnlargement::Dismiss() {
  // Works in the middle of a move too: with the tween gone, Pose isn't called again after the
  // small picture has been released.
  moving_.Kill();
  if (small_) small_->Get<CanvasGroup>()->alpha = 1;
  small_ = nullptr;
  GetNode()->SetActive(false);
}

void CardEnlargement::Enlarge(Ref<Node> small) {
  small_ = small;
  // Made transparent and not inactive, so it keeps its place in the layout, and Pose can still
  // measure it.
  small_->GetOrAdd<CanvasGroup>()->alpha = 0;
  GetNode()->SetActive(true);
  // GoBack switches it off, so each new enlargement has to bring it back.
  close->GetNode()->SetActive(true);
  Pose(0);
  moving_ = TweenFloat(this, 0, 1, kMoveSeconds, {this, &CardEnlargement::Pose});
}

void CardEnlargement::PrivateAwake() {
  // The resting pose as laid out in the template, taken before Pose changes it.
  restPosition_ = large->LocalPosition();
  restScale_ = large->LocalScale().x;
  Bind(close, &CardEnlargement::GoBack);
}

void CardEnlargement::GoBack() {
  close->GetNode()->SetActive(false);
  moving_.Kill();
  // Starts from the part reached so far: a tap at 0.4 goes back from 0.4, without a jump to full
  // size.
  moving_ = TweenFloat(this, part_, 0, kMoveSeconds, {this, &CardEnlargement::Pose});
  moving_.OnComplete({this, &CardEnlargement::Dismiss});
}

// The small one is asked each time, since it may move meanwhile.
void CardEnlargement::Pose(float part) {
  part_ = part;
  animator->Play("enlarge", part);
  if (!small_) return;
  // Set to 1 first, so that the width is measured without the scale of the last pose. A small card
  // of 150 and a large one of 600 give 0.25; with a resting scale of 1, half way is 0.625.
  large->SetLocalScale(1);
  const float smallScale = WidthInWorld(*small_) / WidthInWorld(*large);
  large->SetLocalScale(std::lerp(smallScale, restScale_, part));
  large->SetLocalPosition(Lerp(large->Parent()->ToLocal(small_->Position()), restPosition_, part));
}

void CardItemView::ShowCardItemView(CardBookItemState card, Ref<Node> small) {
  if (IsBusy()) return;
  // Marks the card as viewed before the face is drawn, so the large one already shows its spare
  // copies instead of the flag.
  card.View();
  face->GetOrAdd<CardFace>()->Show(card);
  back->SetSprite(FrameOf(card));
  words->SetText(TermOf(card.Config().Text));
  Enlarge(small);
}

void WildCardView::ShowCardItemView(const Cards::CardCollectionWildCard& wildCard, Ref<Node> small) {
  if (IsBusy()) return;
  icon->SetSprite(CardBookUtils::GetWildCardSprite(wildCard));
  count->SetText(Album().GetWildCardCount(wildCard.Id));
  Enlarge(small);
}

// --- Wild cards and stars ---

void WildCardStrip::Refresh() {
  items.Show(Album().HeldWildCards(), [this](Node& item, auto* wildCard) { ShowItem(item, *wildCard); });
}

void WildCardStrip::MakeRoom(Node& neighbour, float aside) {
  // Without wild cards the strip is empty, and the neighbour moves back to x = 0.
  const float x = Album().HeldWildCards().empty() ? 0 : aside;
  neighbour.SetAnchoredPosition({x, neighbour.AnchoredPosition().y});
}

void WildCardStrip::PrivateAwake() {
  OnCardEvents<EventWildCardCountChange>({this, &WildCardStrip::Refresh});
  Refresh();
}

void WildCardStrip::ShowItem(Node& item, const Cards::CardCollectionWildCard& wildCard) {
  item.Find("Icon")->Get<Image>()->SetSprite(CardBookUtils::GetWildCardSprite(wildCard));
  item.Find("RedPoint")->GetOrAdd<CardRedPoint>()->Show(Album().GetWildCardCount(wildCard.Id));
  // The handler keeps references, so the item and the table's row have to outlive it.
  Bind(item.Get<Button>(), [this, &item, &wildCard] { enlargement->ShowCardItemView(wildCard, &item); });
}

void ExchangeButton::PrivateAwake() {
  Bind(button, &ExchangeButton::OpenStarStore);
  // The dot depends on the stars, which change with the cards; the place depends on the wild
  // cards. Both are also set once below, as no event may come for a while.
  OnCardEvents<EventCardCountChange>({this, &ExchangeButton::Refresh});
  OnCardEvents<EventWildCardCountChange>({this, &ExchangeButton::MakeRoom});
  Refresh();
  MakeRoom();
}

void ExchangeButton::Refresh() {
  const auto theme = Album().ThemeInUse();
  // The price itself isn't enough: an offer for 10 lights the dot from 11 stars on.
  auto isWithinReach = [stars = Album().GetTotalStarCount()](auto* offer) { return offer->Cost < stars; };
  redPoint->SetActive(theme && std::ranges::any_of(theme->StarStoreOffers(), isWithinReach));
}

void ExchangeButton::MakeRoom() {
  constexpr float kAside = 172;
  WildCardStrip::MakeRoom(*GetNode(), kAside);
}

void ExchangeButton::OpenStarStore() {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventGalleryStarchestShow);
  UIManager::Instance().OpenWindow(UINameConst::UIMainCardGift);
}
