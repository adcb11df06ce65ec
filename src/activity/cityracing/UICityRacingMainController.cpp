/*
 * Plays the current round in the main window. Opening it starts Race, a task that moves the buses
 * about once a second until the round is full, and then has the model open the reward window. A
 * separate timer keeps the countdown and closes the window when the run ends. Race and its helpers
 * share isPerforming_: while it is set, both buttons are hidden and a tap on the mask does
 * nothing. The model may change rounds during a wait, so round_ is compared with the current one
 * again afterwards.
 */
#include "activity/cityracing/UICityRacingMainController.h"

#include "app/SceneFsm.h"
#include "economy/rewards/CommonRewardManager.h"
#include "economy/rewards/RewardWindows.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

using Position = GuideTriggerPosition;

namespace {

constexpr auto kGuideTarget = GuideTargetType::CityRacingMainUIDes;  // of both steps in this window
constexpr double kArrivalSeconds = 0.5;                              // that the player is seen on the box
constexpr float kTipAboveBox = 40;

// False also when no step is showing, so the loops that wait on it end whether the player goes on
// or the guide is closed.
bool IsGuideAt(Position position) {
  auto* step = Tutorial().CurrentConfig();
  return step && step->TriggerPosition == static_cast<int>(position);
}

}  // namespace

void UICityRacingMainController::ClickUIMask() {
  if (!isPerforming_ && canClickMask) Hide();
}

void UICityRacingMainController::PrivateAwake() {
  Bind(close, &UICityRacingMainController::Hide);
  Bind(start, &UICityRacingMainController::OnClickStartBtn);
  for (int rank = 1; rank <= CityRacingTrack::kBoxes; ++rank) {
    Bind(track->Box(rank)->Get<Button>(), [this, rank] { ShowTip(rank); });
    RewardTipController::RegisterTips(track->Box(rank));
  }
  Every(1, &UICityRacingMainController::UpdateTime, 1);
}

void UICityRacingMainController::OnOpenWindow(const Args&) {
  const auto round = model_.CurRound();
  if (!round) return Log::Error("主弹窗绑定round为null");  // there is no round to show
  // The scores must be brought up to date before the track and the first jump read them.
  if (round->isStart) CityRacingUtils::UpdateAll(*round);
  // Laying out the same round again would put the buses in place without their jumps.
  if (round != round_) track->Show(*round);
  round_ = round;
  title->SetTerm("ui_cityracing_round", {CityRacingUtils::GetRoundString(*round)});
  bubbleText->SetTerm("ui_cityracing_goal", {round->maxScore()});
  timeLeft->SetText(model_.CountDown());

  // Node and flag are reset together: with the flag left true, ShowBubble(true) would return early
  // and the bubble would stay hidden.
  bubble->GetNode()->SetActive(false);
  isBubbleShown_ = false;
  // A hidden window can be opened again while its old Race is waiting. Stopping that first keeps
  // two loops from moving the same buses.
  racing_.Stop();
  racing_ = Run(Race());
}

// A step whose target has gone would hold up every popup.
void UICityRacingMainController::OnCloseWindow(bool) {
  if (Tutorial().IsTargetTypeGuide(kGuideTarget)) Tutorial().CloseCurrent(true);
  UIManager::Instance().CloseWindow(UINameConst::UICommonNormalBox, true);
}

void UICityRacingMainController::UpdateTime() {
  timeLeft->SetText(model_.CountDown());
  if (!model_.IsRunning()) AnimCloseWindow();
}

void UICityRacingMainController::OnClickStartBtn() {
  auto play = [] {
    // Looked up once the window has closed, as the scene may have changed by then. Outside the
    // home scene the button merely closes.
    if (SceneFsm::Instance().IsInSceneHome()) SceneFsm::Instance().TransitionGame();
  };
  AnimCloseWindow(play, /*destroy=*/false);
}

void UICityRacingMainController::Hide() { AnimCloseWindow({}, /*destroy=*/false); }

// What is in the box of a place. None when that is nothing.
Ref<Node> UICityRacingMainController::ShowTip(int rank) {
  // round_ is null until a round has been shown, and the tip is then treated as empty.
  const auto rewards = round_ ? CityRacingUtils::GetRewardsByRank(*round_, rank) : std::vector<ResData>();
  if (rewards.empty()) return nullptr;
  CommonRewardManager::Instance().ShowNormalBoxReward(track->Box(rank)->ToWorld({0, kTipAboveBox}), rewards);
  return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UICommonNormalBox)->GetNode();
}

// --- What plays by itself ---

Task<> UICityRacingMainController::Race() {
  // A Race that was stopped halfway may have left the buttons hidden.
  SetPerforming(false);
  const bool isGuided = !Tutorial().IsShowingGuide() && Tutorial().Match(Position::CityRacingMainUIDes);
  if (isGuided)
    co_await Introduce();
  else
    Run(ShowBubbleSoon());

  while (round_ == model_.CurRound() && !round_->isFinish) {
    // Read before the jump. If the round fills up during it, this stays false, and one more pass
    // makes the last jump before the box is paid.
    const bool hasArrived = CityRacingUtils::IsFull(*round_);
    co_await PerformJumpPoint();
    if (!hasArrived) {
      co_await Seconds(1);
      continue;
    }
    // Needed when the buses stood at their goal already: PerformJumpPoint then returns without
    // setting it.
    SetPerforming(true);
    co_await Seconds(kArrivalSeconds);
    // Checked again after the wait, so that a round which was replaced meanwhile is not paid. The
    // window just closes.
    if (round_ != model_.CurRound() || !CityRacingUtils::IsFull(*round_)) break;
    model_.OpenRoundRewardPopup(*round_);
    co_return;  // the box's window closes this one
  }
  AnimCloseWindow();
}

// The tutorial points at the player's bus, and then at what the winner gets.
Task<> UICityRacingMainController::Introduce() {
  auto& tutorial = Tutorial();
  SetPerforming(true);
  tutorial.RegisterTarget(kGuideTarget, track->MyBus(), {.topLayers = {track->MyBus()}});
  tutorial.Trigger(Position::CityRacingMainUIDes);
  while (IsGuideAt(Position::CityRacingMainUIDes)) co_await NextFrame();

  // The second step is played only if the guide has moved on to it. A guide that was closed after
  // the first goes straight to the end.
  if (IsGuideAt(Position::CityRacingMainUIProgress)) {
    const auto tip = ShowTip(1);
    if (tip) tip->Get<RewardTipController>()->StayOpen();
    tutorial.RegisterTarget(kGuideTarget, track->Box(1), {.topLayers = {track->Box(1), tip}});
    while (IsGuideAt(Position::CityRacingMainUIProgress)) co_await NextFrame();
  }
  SetPerforming(false);
  ShowBubble(true);
}

Task<> UICityRacingMainController::PerformJumpPoint() {
  auto moves = track->MovesTo(*round_);
  if (moves.empty()) co_return;
  SetPerforming(true);
  co_await All(std::move(moves));
  // Leaves isPerforming_ set on a full round, so that the buttons don't flash up before the box
  // opens.
  if (CityRacingUtils::IsFull(*round_)) co_return;
  SetPerforming(false);
  ShowBubble(true);
}

Task<> UICityRacingMainController::ShowBubbleSoon() {
  co_await Seconds(1);
  // A jump may have begun during the second of waiting. It brings the bubble back itself when it
  // ends.
  if (!isPerforming_) ShowBubble(true);
}

void UICityRacingMainController::SetPerforming(bool isPerforming) {
  isPerforming_ = isPerforming;
  for (auto* button : {close->GetNode(), start->GetNode()}) button->SetActive(!isPerforming);
  if (isPerforming) ShowBubble(false);
}

void UICityRacingMainController::ShowBubble(bool isShown) {
  // Keeps a clip from playing twice, and a bubble that was never shown from playing its
  // disappearance.
  if (isShown == isBubbleShown_) return;
  isBubbleShown_ = isShown;
  bubble->GetNode()->SetActive(true);
  bubble->Play(isShown ? UIAnimationConst::Appear : UIAnimationConst::DisAppear);
}
