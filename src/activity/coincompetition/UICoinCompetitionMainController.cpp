#include "activity/coincompetition/UICoinCompetitionMainController.h"

#include "app/SceneFsm.h"
#include "ui/guide/Guide.h"

namespace {

constexpr float kBarAndRewards = 576, kRewardWidth = 68;
constexpr float kWholePanel = 1050, kWithoutButton = 930, kWithoutBar = 870;
constexpr float kFirstFloor = 147, kFloorHeight = 29, kCrownAbove = 60, kCrownHeight = 65;  // from the tower's foot

}  // namespace

void UICoinCompetitionMainController::PrivateAwake() {
  BindClose(close);
  Bind(button, &UICoinCompetitionMainController::OnButton);
  Tutorial().RegisterTarget(GuideTargetType::CoinCompetitionPreview, ladder->GetNode(),
                            {.topLayers = {ladder->Viewport()}});
  Tutorial().RegisterTarget(GuideTargetType::CoinCompetitionPlay, button->GetNode(),
                            {.topLayers = {button->GetNode()}});
  model_.onChanged += {this, &UICoinCompetitionMainController::Refresh};
  Every(1, &UICoinCompetitionMainController::Refresh, 1);
}

void UICoinCompetitionMainController::OnOpenWindow(const Args&) {
  Arrive();
  if (!button->GetNode()->Active()) return;
  Tutorial().Trigger(GuideTriggerPosition::CoinCompetitionPreview);
  Tutorial().Trigger(GuideTriggerPosition::CoinCompetitionPlay);
}

// A step whose target has gone would hold up every popup.
void UICoinCompetitionMainController::OnCloseWindow(bool) {
  for (auto target : {GuideTargetType::CoinCompetitionPreview, GuideTargetType::CoinCompetitionPlay})
    if (Tutorial().IsTargetTypeGuide(target)) Tutorial().CloseCurrent(true);
}

void UICoinCompetitionMainController::OnButton() {
  Tutorial().FinishCurrent(GuideTargetType::CoinCompetitionPlay);
  if (model_.IsCanClaim()) {
    model_.Claim({this, &UICoinCompetitionMainController::Arrive});
    ScrollToCurrent();
    return;
  }
  AnimCloseWindow([] {
    if (SceneFsm::Instance().IsInSceneHome()) SceneFsm::Instance().TransitionGame();
  });
}

// Nothing covers the window now: a challenge that has been reached may shake off its lock.
void UICoinCompetitionMainController::Arrive() {
  auto* level = model_.GetCurrentReward();
  const bool isChallenge = level && level->IsChallenge() && !model_.IsClaimed(*level);
  if (isChallenge && Running()) {
    const bool isNew = model_.RevealChallenge();
    if (isNew) Run(RevealChallenge(model_.NumberOf(*level)));
  }
  Refresh();
  ScrollToCurrent();
}

Task<> UICoinCompetitionMainController::RevealChallenge(int level) {
  isRevealing_ = true;
  co_await Seconds(1.5);
  ladder->StepOf(level).ShakeOffLock();
  co_await Seconds(0.5);
  isRevealing_ = false;
  Refresh();
}

void UICoinCompetitionMainController::Refresh() {
  const bool isOver = model_.GetPhase() == Phase::Over;
  timeLeft->SetText(model_.CountDown());
  timeLeft->GetNode()->Parent()->SetActive(!isOver);

  auto* level = model_.GetCurrentReward();
  const bool isFinished = model_.IsExchangeAll(), inChallenge = level && level->IsChallenge();
  if (isOver || isFinished) model_.SeeEnd();
  description->SetTerm(isFinished    ? "ui_goldmatch_desc5"
                       : isOver      ? "ui_goldmatch_desc6"
                       : inChallenge ? "ui_goldmatch_desc4"
                                     : "ui_goldmatch_desc3");
  if (isFinished && baroness->Current()->name != "happy") baroness->Set("happy", true);
  button->GetNode()->SetActive(!isOver && !isFinished);
  panel->SetSize({panel->Size().x, isFinished ? kWithoutBar : isOver ? kWithoutButton : kWholePanel});
  label->SetTerm(model_.IsCanClaim() ? "UI_button_claim" : "ui_goldmatch_button1");

  ShowTower(model_.Saved().reward.size());
  ShowLadder();
  bar->GetNode()->SetActive(!isFinished);
  if (level) ShowBar(IsLocked(*level) && level != model_.Levels().begin() ? level[-1] : *level);
}

// It stays within its picture, however high it gets.
void UICoinCompetitionMainController::ShowTower(std::size_t height) {
  floors.Resize(height);
  float top = kFirstFloor - kFloorHeight;
  for (auto& floor : floors) floor->SetAnchoredPosition({0, top += kFloorHeight});
  crown->SetAnchoredPosition({0, top += kCrownAbove});
  tower->SetLocalScale(std::min(1.0f, tower->Size().y / (top + kCrownHeight)));
}

void UICoinCompetitionMainController::ShowLadder() {
  const ScoreLadder levels(model_.Levels());
  auto* current = model_.GetCurrentReward();
  const int claimed = model_.IsExchangeAll() ? levels.Top() : model_.NumberOf(*current) - 1;
  auto steps = Ladder::StepsOf(levels, claimed);
  for (auto& step : steps)
    if (IsLocked(levels[step.level])) step.state = LadderStep::State::Locked;
  ladder->Show(steps);
}

void UICoinCompetitionMainController::ShowBar(const Level& level) {
  const auto progress = model_.ProgressIn(level);
  bar->SetValue(progress.Part());
  barText->SetText(progress.Text());
  auto rewards = RewardsOf(level);
  rewards.resize(std::min<std::size_t>(rewards.size(), 3));
  bar->GetNode()->SetSize(
      {kBarAndRewards - kRewardWidth * static_cast<float>(rewards.size()), bar->GetNode()->Size().y});
  barRewards.Show(rewards, [](auto& icon, auto& reward) { icon.Init2(reward, false); });
}

bool UICoinCompetitionMainController::IsLocked(const Level& level) const {
  if (!level.IsChallenge() || model_.IsClaimed(level)) return false;
  return isRevealing_ || !model_.Saved().isPlayEntendAppear;
}

void UICoinCompetitionMainController::ScrollToCurrent() {
  if (auto* level = model_.GetCurrentReward()) ladder->ScrollTo(model_.NumberOf(*level));
}
