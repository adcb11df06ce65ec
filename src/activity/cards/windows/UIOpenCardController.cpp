/*
 * Stages a card package from its opening until its cards are in the album. CardBookModel opens the
 * package first, and the window replays the result that it gets as its argument. Play pops the
 * cards out and then sets enableClick_; the tap that this admits runs PutCardsAway, which flies
 * them to the album's tile, or to an album inside the window, and closes it. The closing starts
 * the reward windows, so a package that gets no window has to start them itself.
 */
#include "activity/cards/windows/UIOpenCardController.h"

#include "activity/cards/CardBookActivityModel.h"
#include "activity/cards/CardUIName.h"
#include "activity/cards/windows/UICardRewardController.h"
#include "app/audio/AudioManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "engine/animation/Tween.h"
#include "story/MergeGuideLogic.h"
#include "ui/UIManager.h"

namespace {

constexpr std::size_t kCardsInARow = 3;
constexpr double kSealSeconds = 1.2;  // from the window's opening
constexpr double kPushSeconds = 0.2, kFlightSeconds = 0.4, kSecondsApart = 0.3;
constexpr int kArrivalSound = 300, kSealSound = 301, kPaperSound = 40, kRevealSound = 29, kNewCardSound = 302;

// Each card sounds higher than the one before, and stays in the scale that all sounds share.
void PlayRevealSound(std::size_t index) {
  constexpr std::array<float, 6> kSemitones{-2, 0, 3, 5, 10, 12};
  // Twelve semitones double the pitch: the first card plays at 2^(-2/12), about 0.89, the sixth at
  // 2.0, and later ones stay there because the index is clamped.
  const float pitch = std::exp2(kSemitones[std::min(index, kSemitones.size() - 1)] / 12);
  const auto sound = GlobalConfigManager::Instance().GetSoundName(kRevealSound);
  AudioManager::Instance().PlaySound(sound, /*loop=*/false, /*volume=*/1, pitch);
}

// Brings the album's tile into view; none at home, or under the star store.
Ref<Node> AlbumTile() {
  constexpr auto kTile = CardBookActivityModel::kCollectionEntry;
  const auto tile = Entries().GetDynamicEntry(kTile);
  const bool isCovered = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMainCardGift) != nullptr;
  if (!tile || !tile->ActiveInScene() || isCovered) return nullptr;
  ActivityEntityBase::ScrollTo(kTile);
  return tile;
}

void Nod(Node* tile) {
  // Cards land about 0.08 s apart while a nod lasts 0.28 s. Completing the old nod first puts the
  // tile back at scale 1, so that overlapping nods don't add up.
  Tweens::Kill(tile, /*complete=*/true);
  Sequence(tile).Append(ScaleTo(tile, 1.14f, 0.08)).Append(ScaleTo(tile, 1, 0.2));
}

}  // namespace

// --- A card ---

void CardItemNode::Show(const OpenedCardPackage::Card& card) {
  face->GetOrAdd<CardFace>()->Show(card.state, card.isNew);
  shine->SetActive(card.isNew);
  moving->SetActive(false);
}

Task<> CardItemNode::PlayPopAnimation(Vec3 from) {
  moving->SetActive(true);
  moving->SetPosition(from);
  animator->Play("Open");
  const auto flight = MoveTo(moving.get(), {}, kFlightSeconds);
  co_await flight.Wait();
}

Task<> CardItemNode::PlayCollectAnimation(Vec3 to) {
  constexpr float kDegrees = 180 / std::numbers::pi_v<float>;
  const Vec3 away = moving->Position() - to;
  // With y at least 0 the turn stays within 90 degrees. For a goal 3 to the right and 3 below,
  // away is (-3, 3), atan2 gives -45 and the card turns by +45, so that its lower edge points at
  // the goal.
  const Vec3 upright = away.y < 0 ? to - moving->Position() : away;  // or a card that flies up would stand on its head
  moving->SetActive(true);
  animator->Play("RowFly");
  // One unit at most: away of (3, 4) gives 0.8 upwards. A card already at its goal has length 0,
  // which must not become a divisor.
  const Vec3 back{0, away.Length() > 0 ? away.y / away.Length() : 0, 0};  // to the side, it would leave the screen
  MoveToWorld(moving.get(), moving->Position() + back, 0.2);
  RotateTo(moving.get(), {0, 0, -std::atan2(upright.x, upright.y) * kDegrees}, 0.3);
  // Covers both the draw back and the turn, so that the dart doesn't compete with another tween
  // for the position.
  co_await Seconds(0.3);
  const auto dart = MoveToWorld(moving.get(), to, 0.25).SetEase(Ease::Linear);
  co_await dart.Wait();
  co_await NextFrame();
  moving->SetActive(false);
}

void CardBookCollectGroup::Show() {
  GetNode()->SetActive(true);
  redPoint->GetOrAdd<CardRedPoint>()->Show(CardBookModel::Instance().GetUnViewedCardCount());
  animator->Play(UIAnimationConst::Appear);
}

// --- The window ---

bool UIOpenCardController::TryOpenSingleCardPackage(int packageId) {
  if (IsOpening()) return false;
  const bool isExchanged = CardBookModel::Instance().ExchangeCardPackage(packageId);
  if (isExchanged) return true;
  const auto opened = CardBookModel::Instance().OpenCardPackage(packageId);
  if (!opened) return false;
  auto* window = UIManager::Instance().OpenWindow(opened->theme.GetCardUIName(CardUIName::UIOpenCard), {*opened});
  // The model has opened the package by now, and without a window there is no closing to start the
  // rewards.
  if (!window) UICardRewardController::DoAllUndoAction();
  return true;
}

bool UIOpenCardController::IsOpening() {
  auto* window = UIManager::Instance().GetUIWindow<UIOpenCardController>();
  return window && window->IsWindowOpened();
}

void UIOpenCardController::PrivateAwake() {
  isPlayDefaultAudio = false;
  Bind(close, &UIOpenCardController::OnClickCloseButton);
  tapText->GetNode()->SetActive(false);
}

void UIOpenCardController::OnOpenWindow(const Args& args) {
  opened_ = args.Get<OpenedCardPackage>(0);
  // Leaves before WhenClosed, so that closing a window without a package starts no rewards.
  if (!opened_.package) return CloseWindowWithinUIMgr(/*destroy=*/true);
  WhenClosed([] { UICardRewardController::DoAllUndoAction(); });
  LayOutCards();
  envelope->SetSkin(Format("Card{0}", {opened_.package->Level}));
  Run(Play());
}

void UIOpenCardController::LayOutCards() {
  const auto count = opened_.cards.size();
  // Rounds up: 7 cards give (7 + 2) / 3 = 3 rows, which hold 3, 3 and 1.
  rows.Resize((count + kCardsInARow - 1) / kCardsInARow);
  for (std::size_t row = 0; row < rows.size(); ++row)
    rows[row].cards.Resize(std::min(kCardsInARow, count - row * kCardsInARow));
  for (std::size_t i = 0; i < count; ++i) NodeOfCard(i).Show(opened_.cards[i]);
}

CardItemNode& UIOpenCardController::NodeOfCard(std::size_t index) const {
  return rows[index / kCardsInARow].cards[index % kCardsInARow];
}

Task<> UIOpenCardController::Play() {
  AudioManager::Instance().PlaySound(kArrivalSound);
  envelope->Set("Unseal", /*loop=*/false);
  Run(PopSeal());
  co_await CommonUtils::PlayAnimationAsync(animator, std::string(UIAnimationConst::Appear));

  TaskHandle lastCard;
  for (std::size_t i = 0; i < opened_.cards.size(); ++i) {
    lastCard = Run(PopCard(i));
    co_await Seconds(kSecondsApart);
  }
  // The cards all take equally long, so the last to start is the last to land.
  co_await lastCard;

  tapText->GetNode()->SetActive(true);
  animator->Play("Collect");
  enableClick_ = true;
  Tutorial().Trigger(GuideTriggerPosition::CardPackageClose);
}

Task<> UIOpenCardController::PopSeal() {
  co_await Seconds(kSealSeconds);
  AudioManager::Instance().PlaySound(kSealSound);
  AudioManager::Instance().PlaySound(kPaperSound);
}

Task<> UIOpenCardController::PopCard(std::size_t index) {
  envelope->Set("Open", /*loop=*/false);
  co_await Seconds(kPushSeconds);
  PlayRevealSound(index);
  co_await NodeOfCard(index).PlayPopAnimation(mouth->Position());
  if (opened_.cards[index].isNew) AudioManager::Instance().PlaySound(kNewCardSound);
}

void UIOpenCardController::OnClickCloseButton() {
  // Ignores taps while the cards still pop and, as the flag falls before the task starts, a second
  // tap during the flights.
  if (!enableClick_) return;
  enableClick_ = false;
  Run(PutCardsAway());
}

Task<> UIOpenCardController::PutCardsAway() {
  constexpr double kSecondsBetweenFlights = 0.08;
  tapText->GetNode()->SetActive(false);
  animator->Play("Leave");
  // Decided once for all the cards. Without a tile the group must be added here, before
  // PutCardAway and Hide fetch it with Get.
  const auto tile = AlbumTile();
  if (!tile) album->GetOrAdd<CardBookCollectGroup>()->Show();
  TaskHandle lastFlight;
  for (std::size_t i = 0; i < opened_.cards.size(); ++i) {
    lastFlight = Run(PutCardAway(i, tile));
    co_await Seconds(kSecondsBetweenFlights);
  }
  co_await lastFlight;
  if (!tile) co_await album->Get<CardBookCollectGroup>()->Hide();
  CloseWindowWithinUIMgr(/*destroy=*/true);
  MergeGuideLogic::CheckEntry(CardBookActivityModel::kCollectionEntry, GuideTriggerPosition::CardMergeEntrance);
}

// Without the tile it lands on the album that this window shows.
Task<> UIOpenCardController::PutCardAway(std::size_t index, Ref<Node> tile) {
  // Read as each card starts, so that a tile that has moved since the card before is still met.
  const auto goal = tile ? tile->Position() : album->Position();
  co_await NodeOfCard(index).PlayCollectAnimation(goal);
  FlyGameObjectManager::Instance().PlayHintStarsEffect(goal, static_cast<int>(index));
  if (tile)
    Nod(tile.get());
  else
    album->Get<CardBookCollectGroup>()->OnCardFlyIn();
}
