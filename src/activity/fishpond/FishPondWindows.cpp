/*
 * Shows the pond, its cells and the question that comes before a cell is cleared, and passes the
 * player's taps on to the model. A tap on a cell opens the question, its button calls TurnIn, and
 * the event sent by the model comes back to the pond, which plays the clips and lets the rewards
 * fly. Otherwise the pond redraws itself from the model on each change and each second. While it
 * tells of a reveal or a finished board, isTelling_ holds that redrawing back, so the model may be
 * ahead of what is on screen.
 */
#include "activity/fishpond/FishPondWindows.h"

#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/Offered.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/shortage/BuyResourceManager.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/time/CoroutineManager.h"
#include "ui/UIHooks.h"
#include "ui/UIManager.h"

namespace {

using Model = FishPondCleanupModel;

constexpr int kRevealSound = 380, kSplashSound = 381, kLineSound = 382, kCleanSound = 383;
constexpr std::array kDwellers{"fish", "lily", "duck", "fish", "frog", "lily", "duck"};  // seven, so that rows differ
constexpr int kPonds = 3;                                                                // pictures

// It goes on when the window has closed. The bar waits for each reward until that has landed.
Task<> FlyRewards(std::vector<ResData> rewards, Vec3 from) {
  constexpr double kApart = 0.15;
  constexpr Flight kOfAnItem{.seconds = 1.2, .fromScale = 2};
  // Each round starts one flight and holds back what is still in the list until the next round.
  // With three rewards, the second and third are held during the first wait, and only the third
  // during the second. The reward is copied before it is erased from the list.
  while (!rewards.empty()) {
    const auto reward = rewards.front();
    rewards.erase(rewards.begin());
    auto& flights = FlyGameObjectManager::Instance();
    if (UserData::IsResource(reward.id))
      flights.FlyCurrency(reward.id, reward.count, from, [] { CurrencyGroupManager::Instance().CheckLevelUp(); });
    else
      flights.FlyToRewardBox(reward.id, from, kOfAnItem);
    const auto rest = CurrencyGroupManager::Instance().HoldBack(rewards);
    co_await Seconds(kApart);
  }
}

}  // namespace

// --- A cell ---

void FishPondCleanupBoardItem::SetData(int level, int index) {
  // While a clip plays, only the numbers are stored, since a redraw would spoil it. PlayAni
  // catches up with UpdateStatus when the clip is over.
  level_ = level;
  index_ = index;
  if (!playing_.Running()) UpdateStatus();
}

// What the cell asks for is switched on at once, so that it shows from under the fading question
// mark; the full update comes only after the clip.
void FishPondCleanupBoardItem::Uncover() {
  Play("QuestionMark_disappear");
  asked->SetActive(true);
}

// There is no update first, or the icon would be gone before it could fade. The caller gets the
// handle to wait for the end of the clip.
TaskHandle FishPondCleanupBoardItem::Clear() {
  Play("Icon_disappear");
  return playing_;
}

// The update comes before the clip, because the finished picture must be active to be animated.
void FishPondCleanupBoardItem::Cheer() {
  UpdateStatus();
  Play("Finish_appear");
}

void FishPondCleanupBoardItem::PrivateAwake() { Bind(button, &FishPondCleanupBoardItem::OnItemClick); }

void FishPondCleanupBoardItem::UpdateStatus() {
  auto& board = model_.GetBoard(level_);
  const int item = Model::ItemOf(board, index_);
  const bool isCleared = Model::IsCleared(board, index_), isAtHand = model_.IsHave(item);
  leaf->SetActive(!board.isReveal);
  asked->SetActive(board.isReveal && !isCleared);
  icon->SetSprite(UserData::GetResourceIcon(item));
  green->SetActive(isAtHand);
  possess->SetActive(isAtHand);
  coupons->SetActive(!isAtHand);
  price->SetText(model_.GetFishTokenCount(index_));
  finish->GetNode()->SetActive(isCleared);
  // The pictures follow the index and shift by one with each level: cell 0 shows a fish on level 0
  // and a lily on level 1. Cell 5, below cell 0, shows a lily on level 0.
  const auto dweller = kDwellers[static_cast<std::size_t>(index_ + level_) % kDwellers.size()];
  if (isCleared) finish->SetSprite(Format("EventFishPond/fish_pond_{0}", {dweller}));
}

void FishPondCleanupBoardItem::OnItemClick() {
  // After the last cell of a board the model can be a level ahead while the old board is still
  // shown. A tap on such a cell must not count for the cell with the same index on the next board.
  if (level_ != model_.GetCleanupLevel() || !model_.IsPlayable(index_)) return;
  const int item = Model::ItemOf(model_.GetBoard(), index_);
  // The item goes first and tokens are used only where it is missing. With the item at hand the
  // price is 0, so the check below lets the question open whatever the number of tokens.
  const bool isUseToken = !model_.IsHave(item);
  const int price = isUseToken ? model_.GetFishTokenCount(index_) : 0;
  if (UserData::Instance().CanAfford(ResourceId::Fishpond_token, price))
    model_.Open(UINameConst::UIPopupFishPondCleanupSubmit, {index_, isUseToken});
  else if (EditionHas(Service::Store))
    StoreHooks::Instance().open(ShowArea::Gem, "");
  else
    UIHooks::Instance().openItemInfo(item);
}

void FishPondCleanupBoardItem::Play(std::string_view clip) {
  playing_.Stop();
  playing_ = Run(PlayAni(std::string(clip)));
}

// The name is taken as a string of its own, because the task outlives the call that started it and
// a view might not.
Task<> FishPondCleanupBoardItem::PlayAni(std::string clip) {
  animator->Play("idle");  // undoes a clip that was cut short
  co_await CommonUtils::PlayAnimationAsync(animator, clip);
  animator->Play("idle");
  UpdateStatus();
}

// --- The pond ---

void UIFishPondCleanupMainController::PrivateAwake() {
  BindClose(close);
  Bind(help, [this] { model_.Open(UINameConst::UIPopupFishPondCleanupHelp); });
  Bind(reveal, [this] { Run(Reveal()); });
  Bind(unlock, &UIFishPondCleanupMainController::OnBtnStart);
  Bind(play, &UIFishPondCleanupMainController::OnBtnPlay);
  // The cells have to exist before the first Refresh, which reaches for all 25.
  cells.Resize(Model::kCells);
  auto& events = EventDispatcher::Instance();
  events.AddEventListener(EventEnum::FishPond_CLEANUP_TURNIN, {this, &UIFishPondCleanupMainController::OnTurnIn});
  events.AddEventListener(EventEnum::FishPond_CLEANUP_LevelFinish, {this, [this] { Run(Celebrate()); }});
  model_.onChanged += {this, &UIFishPondCleanupMainController::Refresh};
  Every(1, &UIFishPondCleanupMainController::Refresh, 1);
}

void UIFishPondCleanupMainController::Refresh() {
  timeLeft->SetText(model_.CountDown());
  tokens->SetText(UserData::Instance().GetRes(ResourceId::Fishpond_token));
  // The countdown and the tokens above stay current, but the board is left as it is until the
  // telling ends, which then calls Refresh itself.
  if (isTelling_) return;
  if (model_.IsRunning())
    ShowBoard();
  else
    CloseAtEnd();
}

void UIFishPondCleanupMainController::CloseAtEnd() {
  // The question goes first, as it would otherwise stay open over an event that no longer takes
  // anything.
  UIManager::Instance().CloseWindow(UINameConst::UIPopupFishPondCleanupSubmit, /*destroy=*/true);
  AnimCloseWindow();
}

void UIFishPondCleanupMainController::ShowBoard() {
  // The level is kept, because clearing the last cell can move the model on before the progress of
  // that board has been shown.
  level_ = model_.GetCleanupLevel();
  number->SetText(Format("{0}/{1}", {level_ + 1, model_.BoardCount()}));
  lastLabel->SetActive(model_.IsEndSoon());
  pond->SetSprite(Format("EventFishPond/fish_pond_{0}", {level_ % kPonds + 1}));
  // The cells and the three panels are set before ShowHand, which reads both. Just one of the
  // panels is active: hidden, then locked, then playable.
  for (int i = 0; i < Model::kCells; ++i) CellAt(i).SetData(level_, i);

  auto& board = model_.GetBoard();
  hidden->SetActive(!board.isReveal);
  locked->SetActive(board.isReveal && !board.isStart);
  playable->SetActive(board.isReveal && board.isStart);
  unlockPrice->SetText(model_.UnlockPrice());

  auto& row = model_.GetFishPondCleanupConfigByLevel();
  ShowReward("Root/Playable/RewardGroup/1", RewardsOf(row.RowReward, row.RowRewardCount));
  ShowReward("Root/Playable/RewardGroup/2", RewardsOf(row.DiagonalsReward, row.DiagonalsRewardCount));
  for (auto path : {"Root/Playable/RewardGroup/3", "Root/Playable/Slider/Reward"})
    ShowReward(path, RewardsOf(row.FullReward, row.FullRewardCount));
  ShowProgress();
  ShowHand();
}

void UIFishPondCleanupMainController::ShowReward(std::string_view path, const std::vector<ResData>& rewards) {
  const auto view = GetItem(path);
  view->SetActive(!rewards.empty());
  // Only the first reward has room here; an empty list hides the view, so front is never called on
  // one.
  if (!rewards.empty()) view->GetOrAdd<CommonRewardItem>()->Init(rewards.front());
}

void UIFishPondCleanupMainController::ShowProgress() {
  const int cleared = Model::ClearedCount(model_.GetBoard(level_));
  // Multiplying first keeps the whole-number division useful: 100 * 7 / 25 is 28, while 7 / 25
  // would be 0. The bar is left alone while it grows, or a redraw would make it jump to the end.
  barText->SetText(Format("{0}%", {100 * cleared / Model::kCells}));
  if (!growing_.Running()) bar->SetValue(static_cast<float>(cleared) / Model::kCells);
}

// Until the first cell of a run is cleared, a hand points at one whose item is there.
void UIFishPondCleanupMainController::ShowHand() {
  const auto first = std::ranges::find_if(cells, [](auto& cell) { return cell->IsAtHand(); });
  const bool isNew = level_ == 0 && Model::ClearedCount(model_.GetBoard()) == 0;
  const bool points = isNew && playable->Active() && first != cells.end();
  hand->SetActive(points);
  if (!points) return;
  const auto index = static_cast<int>(first - cells.begin());
  // Steps from the middle cell, with up as positive: index 7 is in column 2 of row 1, which gives
  // 0 and 1, one cell above the middle. The width of a cell serves as the step in both directions.
  const Vec2 fromMiddle{static_cast<float>(index % Model::kSide - Model::kSide / 2),
                        static_cast<float>(Model::kSide / 2 - index / Model::kSide)};
  hand->SetAnchoredPosition(pond->GetNode()->AnchoredPosition() + fromMiddle * (*first)->GetNode()->Size().x);
}

// The leaves go in five steps, from the upper left corner outwards.
Task<> UIFishPondCleanupMainController::Reveal() {
  // Set before the model is told, so that no redraw can take all the leaves away at once.
  isTelling_ = true;
  model_.RevealBoard();
  hidden->SetActive(false);
  AudioManager::Instance().PlaySound(kRevealSound);
  for (int step = 0; step < Model::kSide; ++step) {
    // A cell goes at the step that equals the larger of its row and column: first cell 0, then 1,
    // 5 and 6, and nine cells in the last step.
    for (int i = 0; i < Model::kCells; ++i)
      if (std::max(i / Model::kSide, i % Model::kSide) == step) CellAt(i).Uncover();
    co_await Seconds(0.1);
  }
  isTelling_ = false;
  Refresh();
}

void UIFishPondCleanupMainController::OnBtnStart() {
  const bool isUnlocked = model_.UnlockLevel();
  if (!isUnlocked) BuyResourceManager::Instance().TryShowBuyResource(ResourceId::Diamond, model_.UnlockPrice(), "");
}

void UIFishPondCleanupMainController::OnBtnPlay() {
  AnimCloseWindow();
  if (SceneFsm::Instance().IsInSceneHome()) SceneFsm::Instance().TransitionGame();
}

void UIFishPondCleanupMainController::OnTurnIn(const BaseEvent& event) {
  const int index = event.datas.Get<int>(1);
  const auto rewards = UserData::Instance().AfterExchange(event.datas.Get<std::vector<ResData>>(2));
  // The flight is started on the manager and not on this window, so that it survives the window's
  // closing.
  CoroutineManager::Instance().StartCoroutine(FlyRewards(rewards, CellAt(index).GetNode()->Position()));
  Run(ShowCleared(index, event.datas.Get<std::vector<Model::Line>>(3)));

  const auto cleared = static_cast<float>(Model::ClearedCount(model_.GetBoard(level_)));
  // A second cell may be cleared while the bar still grows. The old movement is stopped and the
  // new one starts from where the bar stands. ShowProgress comes last, so that it finds the bar
  // moving and changes only the text.
  growing_.Kill();
  growing_ = TweenFloat(this, bar->value, cleared / Model::kCells, 0.3, [this](float part) { bar->SetValue(part); });
  ShowProgress();
}

Task<> UIFishPondCleanupMainController::ShowCleared(int index, std::vector<Model::Line> lines) {
  AudioManager::Instance().PlaySound(kSplashSound);
  const auto clearing = CellAt(index).Clear();
  co_await clearing;
  CellAt(index).Cheer();
  if (!lines.empty()) AudioManager::Instance().PlaySound(kLineSound);
  // A cell where two lines cross cheers for each of them, but Play stops the earlier clip, so just
  // one is seen.
  for (auto& line : lines)
    for (int cell : line) CellAt(cell).Cheer();
}

Task<> UIFishPondCleanupMainController::Celebrate() {
  isTelling_ = true;
  // This leaves time for the last cell and its lines. The old board stays for 5.5 seconds in all,
  // and then Refresh shows the next one or closes the window when the event is over.
  co_await Seconds(1.5);
  banner->SetActive(true);
  AudioManager::Instance().PlaySound(kCleanSound);
  co_await Seconds(4);
  banner->SetActive(false);
  isTelling_ = false;
  Refresh();
}

// --- The question ---

void UIPopupFishPondCleanupSubmitController::OnOpenWindow(const Args& args) {
  constexpr std::size_t kInARow = 4;
  constexpr float kWithoutRewards = 564, kRowHeight = 166;
  if (args.empty()) return;
  const int index = args.Get<int>(0);
  const bool isUseToken = args.Get<bool>(1);
  auto& model = Model::Instance();

  auto card = item->GetOrAdd<CommonRewardItem>();
  if (isUseToken)
    card->Show({ResourceId::Fishpond_token, model.GetFishTokenCount(index)});
  else
    card->Show({Model::ItemOf(model.GetBoard(), index), 1});
  label->SetTerm(isUseToken ? "ui_cleanup_swap" : "ui_cleanup_hand_in");

  const auto paid = UserData::Instance().AfterExchange(model.GetTurnInReward(index));
  rewards.Show(paid);
  // Rounds up to whole rows of four: 4 rewards take one row and 5 take two, which makes the panel
  // 564 + 2 * 166 = 896 high. Without rewards it stays at 564.
  const auto rows = (rewards.size() + kInARow - 1) / kInARow;
  panel->SetSize({panel->Size().x, kWithoutRewards + kRowHeight * static_cast<float>(rows)});
  // The cell is turned in only after this window has closed, so that its clips and flights can be
  // seen on the pond. The values are copied, since the arguments and the window may be gone by
  // then.
  Bind(turnIn, [=, this] { AnimCloseWindow([=] { Model::Instance().TurnIn(index, isUseToken); }); });
}
