/*
 * Draws the main window from the model and acts on its button. Refresh sets everything anew from
 * the current state, so it can follow each change of the model, the tick of every second and
 * Arrive alike. Arrive runs on opening and again when the rewards of a claim have been shown, and
 * may start the reveal of a challenge. During the reveal isRevealing_ keeps IsLocked true, and
 * both the ladder and the bar go by that.
 */
#include "activity/coincompetition/UICoinCompetitionMainController.h"

#include "app/SceneFsm.h"
#include "ui/guide/Guide.h"

namespace {

constexpr float kFirstFloor = 147, kFloorHeight = 29;  // from the tower's foot
constexpr float kCrownAbove = 31, kCrownHeight = 65;   // the place of the next floor

// What the window has to tell. The panel is lower without the button, and lower still without the bar.
struct Look {
  const char* words;
  float panelHeight = 1050;
};
constexpr Look kTower{"ui_goldmatch_desc3"}, kChallenge{"ui_goldmatch_desc4"}, kTimeUp{"ui_goldmatch_desc6", 930},
    kComplete{"ui_goldmatch_desc5", 870};

const Look& CurrentLook(const CoinCompetitionModel& model) {
  // Asked before the phase: a player who has claimed all sees the words of completion even after
  // the end.
  if (model.IsExchangeAll()) return kComplete;
  if (model.GetPhase() == Phase::Over) return kTimeUp;
  auto* level = model.GetCurrentReward();
  return level && level->IsChallenge() ? kChallenge : kTower;
}

}  // namespace

void UICoinCompetitionMainController::PrivateAwake() {
  BindClose(close);
  Bind(button, &UICoinCompetitionMainController::OnButton);
  Tutorial().RegisterTarget(GuideTargetType::CoinCompetitionPreview, ladder->GetNode());
  Tutorial().RegisterTarget(GuideTargetType::CoinCompetitionPlay, button->GetNode(),
                            {.topLayers = {button->GetNode()}});
  model_.onChanged += {this, &UICoinCompetitionMainController::Refresh};
  // The countdown goes on without any change being announced by the model.
  Every(1, &UICoinCompetitionMainController::Refresh, 1);
}

void UICoinCompetitionMainController::OnOpenWindow(const Args&) {
  Arrive();
  // Arrive has just refreshed the button; when it is hidden there is nothing to guide to.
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
    // The claim has already moved the current level on, so the row scrolls to the next one while
    // the rewards are shown. Arrive follows when they are done.
    ScrollToCurrent();
    return;
  }
  AnimCloseWindow([] {
    // In other scenes, such as the board itself, closing is all that happens.
    if (SceneFsm::Instance().IsInSceneHome()) SceneFsm::Instance().TransitionGame();
  });
}

// Nothing covers the window now: a challenge that has been reached may shake off its lock.
void UICoinCompetitionMainController::Arrive() {
  auto* level = model_.GetCurrentReward();
  // The last level stays current after its claim, so a claimed challenge has to be ruled out.
  const bool isChallenge = level && level->IsChallenge() && !model_.IsClaimed(*level);
  if (isChallenge && Running()) {
    // Goes before Refresh: the model now has the challenge saved as revealed, and only
    // isRevealing_ still keeps the lock in the picture.
    const bool isNew = model_.RevealChallenge();
    if (isNew) Run(RevealChallenge(model_.NumberOf(*level)));
  }
  Refresh();
  ScrollToCurrent();
}

// The lock stays for 1.5 seconds, and half a second is left for shaking it off. Only then does
// Refresh draw the challenge as open and hand the bar over to it.
Task<> UICoinCompetitionMainController::RevealChallenge(int level) {
  isRevealing_ = true;
  co_await Seconds(1.5);
  ladder->StepOf(level).ShakeOffLock();
  co_await Seconds(0.5);
  isRevealing_ = false;
  Refresh();
}

void UICoinCompetitionMainController::Refresh() {
  const bool isOver = model_.GetPhase() == Phase::Over, isComplete = model_.IsExchangeAll();
  const bool isPlaying = !isOver && !isComplete;
  timeLeft->SetText(model_.CountDown());
  timeLeft->GetNode()->Parent()->SetActive(!isOver);

  auto& look = CurrentLook(model_);
  description->SetTerm(look.words);
  panel->SetSize({panel->Size().x, look.panelHeight});
  button->GetNode()->SetActive(isPlaying);
  label->SetTerm(model_.IsCanClaim() ? "UI_button_claim" : "ui_goldmatch_button1");
  // Refresh comes every second, so the animation is set only if it isn't the current one.
  if (isComplete && baroness->Current()->name != "happy") baroness->Set("happy", true);
  // Keeps OnPhase from opening the window again for a player who has seen the end here.
  if (!isPlaying) model_.SeeEnd();

  ShowTower(model_.Saved().reward.size());
  ShowLadder();
  bar->GetNode()->SetActive(!isComplete);
  ShowBar();
}

// It stays within its picture, however high it gets.
void UICoinCompetitionMainController::ShowTower(std::size_t height) {
  floors.Resize(height);
  float next = kFirstFloor;
  for (auto& floor : floors) {
    floor->SetAnchoredPosition({0, next});
    next += kFloorHeight;
  }
  crown->SetAnchoredPosition({0, next + kCrownAbove});
  // Eleven floors end at 147 + 11 * 29 = 466, and the crown brings that to 562. In a picture of
  // 281 the tower would be drawn at half its size; one with room enough leaves it at 1.
  tower->SetLocalScale(std::min(1.0f, tower->Size().y / (next + kCrownAbove + kCrownHeight)));
}

void UICoinCompetitionMainController::ShowLadder() {
  const ScoreLadder levels(model_.Levels());
  auto* current = model_.GetCurrentReward();
  // An empty table counts as all claimed, so the current level isn't read when it is null.
  const int claimed = model_.IsExchangeAll() ? levels.Top() : model_.NumberOf(*current) - 1;
  auto steps = Ladder::StepsOf(levels, claimed);
  for (auto& step : steps)
    if (IsLocked(levels[step.level])) step.state = LadderStep::State::Locked;
  ladder->Show(steps);
}

// A challenge that is still locked leaves the bar to the level before it.
void UICoinCompetitionMainController::ShowBar() {
  auto* level = model_.GetCurrentReward();
  if (!level) return;
  // Steps back one row in the table; a challenge in the first row has none before it and keeps the
  // bar.
  if (IsLocked(*level) && level != model_.Levels().begin()) --level;
  bar->Show(model_.ProgressIn(*level), RewardsOf(*level));
}

bool UICoinCompetitionMainController::IsLocked(const Level& level) const {
  if (!level.IsChallenge() || model_.IsClaimed(level)) return false;
  // The saved flag is set when the reveal begins, so isRevealing_ has to hold the lock until it
  // ends.
  return isRevealing_ || !model_.Saved().isPlayEntendAppear;
}

void UICoinCompetitionMainController::ScrollToCurrent() {
  if (auto* level = model_.GetCurrentReward()) ladder->ScrollTo(model_.NumberOf(*level));
}
