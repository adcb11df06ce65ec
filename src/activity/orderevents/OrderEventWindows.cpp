/*
 * Fills the three windows from the saved state of their models. The express window is drawn once
 * and just closes. The two series windows first draw what the player saw last, then Play runs
 * CatchUp, which moves them on to the orders handed in since. Until it ends, closing is locked for
 * the buttons and the mask alike. A finished line leads on to the reward window after closing.
 */
#include "activity/orderevents/OrderEventWindows.h"

#include "activity/orderevents/LimitTimeOrderModel.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/animation/Tween.h"

namespace {
constexpr double kFirstLookSeconds = 0.5;  // before anything moves
}

// --- Express Order ---

void UIPopupLimitedTimeOrderController::PrivateAwake() {
  BindClose(close);
  BindClose(play);
}

// Shows the whole time from start to end of the join, not what is left of it. Without an order the
// pictures stay as they are. The gift is the first extra reward or, if there is none, the first
// plain one, which the order must then have.
void UIPopupLimitedTimeOrderController::OnOpenWindow(const Args&) {
  auto& model = LimitTimeOrderModel::Instance();
  time->SetText(CommonUtils::FormatLongToTimeStr(model.Saved().joinEndTime - model.Saved().joinStartTime));
  const auto order = model.Order();
  if (!order) return;
  if (!order->needItemIds.empty()) need->SetSprite(UserData::GetResourceIcon(order->needItemIds[0]));
  const bool hasGift = !order->extraRewardIds.empty();
  const ResData first = hasGift ? ResData{order->extraRewardIds[0], order->extraRewardNums[0]}
                                : ResData{order->rewardIds[0], order->rewardNums[0]};
  // Picture and count both come from this answer, so that they still match if another reward takes
  // the place of the first.
  const auto comes = UserData::Instance().InPlaceOf(first);
  gift->SetSprite(UserData::GetResourceIcon(comes.id));
  giftCount->SetText(comes.count);
}

// --- What both series have ---

void UIOrderSeriesWindow::ClickUIMask() {
  if (canClickMask) Close();
}

// An override has to call this, or the buttons do nothing and the time stands still.
void UIOrderSeriesWindow::PrivateAwake() {
  Bind(close, &UIOrderSeriesWindow::Close);
  Bind(play, &UIOrderSeriesWindow::Close);
  Every(1, &UIOrderSeriesWindow::ShowTime, 1);
}

void UIOrderSeriesWindow::Play() {
  ShowTime();
  Run(CatchUpLocked());
}

// The exchange lets one call through. A second tap during the closing animation finds false and
// can't run AfterClosing again.
void UIOrderSeriesWindow::Close() {
  const bool couldClose = std::exchange(canClose_, false);
  if (couldClose) AnimCloseWindow(AfterClosing());
}

void UIOrderSeriesWindow::ShowEnd(std::string_view words, std::string_view deed) {
  text->SetTerm(std::string(words));
  playText->SetTerm(std::string(deed));
}

// With nothing new CatchUp returns at once, and the window can be closed right away.
Task<> UIOrderSeriesWindow::CatchUpLocked() {
  SetCanClose(false);
  co_await GuardedTask(CatchUp());
  SetCanClose(true);
}

// The flag is needed beside the buttons, because a tap on the mask goes straight to Close.
void UIOrderSeriesWindow::SetCanClose(bool canClose) {
  canClose_ = canClose;
  close->interactable = canClose;
  play->interactable = canClose;
}

// An empty text hides the whole group around the time, not just the words.
void UIOrderSeriesWindow::ShowTime() {
  const auto left = TimeLeft();
  time->GetNode()->Parent()->SetActive(!left.empty());
  time->SetText(left);
}

// --- Bottle Post ---

void UIPopupLimitOrderLineController::PrivateAwake() {
  UIOrderSeriesWindow::PrivateAwake();
  Bind(anywhere, [this] { Close(); });
  Bind(help, [this] {  // its clip begins anew
    tip->SetActive(false);
    tip->SetActive(true);
  });
}

// The same exchanged prizes are shown, held back from the bar and later handed to the reward
// window. With 3 orders, 2 handed in and 1 seen, bottles 1 to 3 are visible; the first is "idle",
// and the second stays "normal" until CatchUp moves it.
void UIPopupLimitOrderLineController::OnOpenWindow(const Args& args) {
  auto* line = model_.GetGroupConfig();
  const auto prizes = line ? UserData::Instance().AfterExchange(OrderEvents::GiftsOf(*line)) : std::vector<ResData>();
  rewards.Show(prizes, [](CommonRewardItem& cell, const ResData& reward) { cell.Init2(reward, /*isShowNum=*/true); });
  if (args.size() > 0) won_ = CurrencyGroupManager::Instance().HoldBack(prizes);

  const auto progress = model_.GetProgress();
  for (int i = 0; const auto bottle = Bottle(i); ++i) {
    bottle->GetNode()->SetActive(i < std::max(progress.have, progress.need));
    bottle->Play(i < model_.Saved().animNum ? "idle" : "normal");
  }
  Play();
}

std::string UIPopupLimitOrderLineController::TimeLeft() const {
  return model_.IsTimeEnd() ? "" : model_.GetJoinEndTimeString();
}

// Bottles move one after another. They are marked as shown at the end, so a window that is cut
// short plays them again next time.
Task<> UIPopupLimitOrderLineController::CatchUp() {
  const int shown = model_.Saved().animNum, done = model_.Saved().completeNum;
  if (shown == done) co_return;
  co_await Seconds(kFirstLookSeconds);
  for (int i = shown; i < done && Bottle(i); ++i) {
    AudioManager::Instance().PlaySound("sfx_bottle_answered");
    co_await CommonUtils::PlayAnimationAsync(Bottle(i), "move");
  }
  model_.MarkShown();
  if (won_ && model_.GetGroupConfig() && model_.GetProgress().IsFull()) ShowFinish();
}

// The callback runs once the window is closed, so it carries its own copy of the rewards.
Callback<void()> UIPopupLimitOrderLineController::AfterClosing() const {
  if (!won_ || won_->empty()) return {};
  return [rewards = *won_] { CommonRewardManager::Instance().PopReward({.rewards = rewards}); };
}

// Bottles are named from "1" on, while the index starts at 0.
Ref<Animator> UIPopupLimitOrderLineController::Bottle(int index) const {
  const auto bottle = bottles->Find(std::to_string(index + 1));
  return bottle ? bottle->Get<Animator>() : nullptr;
}

void UIPopupLimitOrderLineController::ShowFinish() {
  AudioManager::Instance().PlaySound("sfx_reward");
  ShowEnd("ui_bottle_post_done", "UI_button_claim");
  for (auto& reward : rewards) reward->Find("fxParent")->SetActive(true);
  anywhere->GetNode()->SetActive(true);
}

// --- Order Craze ---

namespace {

// Where on the bar each stage ends, however many orders it has. The template stands the dishes there.
constexpr std::array<float, 5> kStageEnds{5, 13, 20, 26, 30};

auto& StageRows() { return CrazeOrderConfigManager::Instance().CrazeStageConfigList; }

// Stretches each stage over its fixed piece of the bar. With stage totals of 2 and 6, 4 orders
// fill the first stage and 2 of 4 in the second: halfway from 5 to 13, so 9. Beyond the last stage
// the value stays at its end; without stages it is 0.
float BarValueOf(int orders) {
  float from = 0;
  int before = 0;
  for (std::size_t i = 0; i < std::min(kStageEnds.size(), StageRows().size()); ++i) {
    const Progress inStage{.have = orders - before, .need = StageRows()[i].OrderNum - before};
    if (!inStage.IsFull()) return std::lerp(from, kStageEnds[i], inStage.Part());
    from = kStageEnds[i];
    before = StageRows()[i].OrderNum;
  }
  return from;
}

}  // namespace

void CrazeRewardItem::Init(const OrderEvents::CrazeStageConfig& stage) {
  total->SetText(stage.OrderNum);
  rewards.Show(OrderEvents::GiftsOf(stage), [](CommonRewardItem& cell, const ResData& reward) { cell.Init(reward); });
}

// The active "Finish" node is itself the state that IsFinish reads.
void CrazeRewardItem::SetFinish(bool isFinish) {
  normal->SetActive(!isFinish);
  finish->SetActive(isFinish);
  for (auto& reward : rewards) reward->Find("Tick")->SetActive(isFinish);
}

void UICrazeOrderMainController::OnOpenWindow(const Args&) {
  for (std::size_t i = 0; i < kStageEnds.size(); ++i) {
    Dish(i).GetNode()->SetActive(i < StageRows().size());
    if (i < StageRows().size()) Dish(i).Init(StageRows()[i]);
  }
  // Must come before Play: the move starts from this value, and dishes finished here aren't
  // counted or heard as new.
  ShowBar(BarValueOf(model_.Saved().animStage));
  Play();
}

std::string UICrazeOrderMainController::TimeLeft() const {
  return model_.IsTimeEnd() ? "" : model_.GetJoinEndTimeString();
}

// Marked as shown before the move, unlike the bottles. From 3 to 7 orders takes 0.8 seconds. The
// end words appear just after a move, not when a full craze is opened again.
Task<> UICrazeOrderMainController::CatchUp() {
  constexpr double kSecondsAnOrder = 0.2;
  const int shown = model_.Saved().animStage, done = model_.Saved().completeNum;
  if (shown == done) co_return;
  co_await Seconds(kFirstLookSeconds);
  model_.MarkShown();
  auto step = [this](float value) {
    const int served = ShowBar(value);
    if (served > 0) AudioManager::Instance().PlaySound("sfx_dish_served");
  };
  auto move = TweenFloat(this, bar->value, BarValueOf(done), std::max(0, done - shown) * kSecondsAnOrder, step);
  co_await move.SetEase(Ease::OutSine).Wait();
  if (done >= CrazeOrderConfigManager::Instance().TotalOrderNum()) ShowEnd("ui_order_craze_done", "UI_button_continue");
}

// Adds the view at first use. The template needs a node for each of the five ends, even if the
// table has fewer stages.
CrazeRewardItem& UICrazeOrderMainController::Dish(std::size_t index) const {
  return *stages->Find(std::to_string(index + 1))->GetOrAdd<CrazeRewardItem>();
}

int UICrazeOrderMainController::ShowBar(float value) {
  bar->SetValue(value);
  int served = 0;
  for (std::size_t i = 0; i < kStageEnds.size(); ++i) {
    // BarValueOf returns this very number for a full stage, so the comparison holds without a
    // tolerance.
    const bool isReached = value >= kStageEnds[i];
    // Has to be asked before SetFinish overwrites the answer.
    if (isReached && !Dish(i).IsFinish()) ++served;
    Dish(i).SetFinish(isReached);
  }
  return served;
}
