#include "activity/coincompetition/UICoinCompetitionMainController.h"

#include "app/SceneFsm.h"
#include "ui/guide/Guide.h"

namespace {

constexpr float kLevelWidth = 140, kBarAndRewards = 576, kRewardWidth = 68;
constexpr float kWholePanel = 1050, kWithoutButton = 930, kWithoutBar = 850;
constexpr float kFirstFloor = 147, kFloorHeight = 29, kCrownAbove = 60, kCrownHeight = 65;  // from the tower's foot

}  // namespace

void UICoinCompetitionRewardItem::Show(const CoinCompetition::Reward& level, bool isCurrent, bool isLocked) {
  const bool isClaimed = CoinCompetitionModel::Instance().IsClaimed(level);
  finish->SetActive(isClaimed);
  tick->SetActive(isClaimed);
  current->SetActive(isCurrent && !isClaimed && !isLocked);
  normal->SetActive(!isClaimed && !current->Active());
  lock->SetActive(isLocked);
  number->SetText(level.Id);
  const auto rewards = RewardsOf(level);
  const bool hasRoom = rewards.size() == 1 && !isLocked;
  amount->SetText(hasRoom && rewards[0].count > 1 ? CommonRewardItem::CountText(rewards[0]) : "");
  icons.Show(rewards, [](auto& icon, auto& reward) { icon.Init2(reward, false); });
  gifts->SetActive(!isLocked);
  gifts->SetLocalScale(icons.size() == 1 ? 1.5f : 1);
}

void UICoinCompetitionMainController::PrivateAwake() {
  BindClose(close);
  Bind(button, &UICoinCompetitionMainController::OnButton);
  Tutorial().RegisterTarget(GuideTargetType::CoinCompetitionPreview, ladder->GetNode(),
                            {.topLayers = {ladder->viewport}});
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
  isClaiming_ = model_.IsCanClaim();
  if (isClaiming_) return model_.Claim({this, &UICoinCompetitionMainController::Arrive});
  AnimCloseWindow([] {
    if (SceneFsm::Instance().IsInSceneHome()) SceneFsm::Instance().TransitionGame();
  });
}

// At the level that is current now.
void UICoinCompetitionMainController::Arrive() {
  isClaiming_ = false;
  auto* level = model_.GetCurrentReward();
  const auto index = level ? static_cast<std::size_t>(level - model_.Levels().begin()) : 0;
  if (level && level->IsChallenge() && !model_.IsClaimed(*level) && Running() && model_.RevealChallenge())
    Run(RevealChallenge(index));
  Refresh();
  ScrollTo(index);
}

Task<> UICoinCompetitionMainController::RevealChallenge(std::size_t index) {
  isRevealing_ = true;
  co_await Seconds(1.5);
  levels[index].PlayAppearAnimation();
  co_await Seconds(0.5);
  isRevealing_ = false;
  Refresh();
}

void UICoinCompetitionMainController::Refresh() {
  const bool isOver = model_.GetPhase() == Phase::Over;
  timeLeft->SetText(model_.CountDown());
  timeLeft->GetNode()->Parent()->SetActive(!isOver);
  if (isClaiming_) return;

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
  levels.Show(model_.Levels(), [&](auto& cell, const Level& each) {
    cell.Show(each, &each == level, each.IsChallenge() && (!inChallenge || isRevealing_));
  });
  bar->GetNode()->SetActive(!isFinished);
  if (level) ShowBar(isRevealing_ && level != model_.Levels().begin() ? level[-1] : *level);
}

// It stays within its picture, however high it gets.
void UICoinCompetitionMainController::ShowTower(std::size_t height) {
  floors.Resize(height);
  float top = kFirstFloor - kFloorHeight;
  for (auto& floor : floors) floor->SetAnchoredPosition({0, top += kFloorHeight});
  crown->SetAnchoredPosition({0, top += kCrownAbove});
  tower->SetLocalScale(std::min(1.0f, tower->Size().y / (top + kCrownHeight)));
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

void UICoinCompetitionMainController::ScrollTo(std::size_t index) {
  const float width = kLevelWidth * static_cast<float>(levels.size());
  ladder->content->SetSize({width, ladder->content->Size().y});
  const float furthest = std::max(0.0f, width - ladder->Viewport()->Size().x);
  ladder->Stop();
  ladder->content->SetAnchoredPosition({-std::min(kLevelWidth * static_cast<float>(index), furthest), 0});
}
