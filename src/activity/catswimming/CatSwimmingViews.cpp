/*
 * Draws one level's raft, the poster's row of levels and the button to the leaderboard. A raft
 * shows just the step it is given, while the other two read the model's singleton. The button also
 * listens to the model's change event, so a new score or rank appears without a call from the
 * window. Init has to lay a raft before PerformCollectReward can play its gifts.
 */
#include "activity/catswimming/CatSwimmingViews.h"

#include "activity/catswimming/CatSwimmingModel.h"
#include "app/SettingManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "engine/animation/Tween.h"
#include "ui/UIWindow.h"
#include "ui/guide/Guide.h"

namespace {

constexpr float kAside = 100;  // of a raft from the middle of the lane, and of the cat on the other side
constexpr double kHopSeconds = 0.5, kTipSeconds = 2;
constexpr int kHomeEntranceStep = 734, kTileEntranceStep = 735;

CatSwimmingModel& Model() { return CatSwimmingModel::Instance(); }

}  // namespace

// --- A raft ---

void CatSwimmingRewardItem::Init(const Step& step) {
  Show(step);
  gifts->SetActive(step.state != State::Done);
  // Odd levels put the raft at x 100 and the cat's point at -100, even levels the reverse, so the
  // cat crosses the lane from one level to the next. The parts keep their own heights.
  const bool isOdd = step.level % 2 == 1;
  const float raft = isOdd ? kAside : -kAside;
  lane->SetSprite(isOdd ? "EventCatSwimming/cat_swimming_lane_1" : "EventCatSwimming/cat_swimming_lane_2");
  for (auto part : {"Normal", "Current", "Finish", "Reward", "Number"}) {
    const auto node = GetItem(part);
    node->SetAnchoredPosition({raft, node->AnchoredPosition().y});
  }
  point->SetAnchoredPosition({-raft, point->AnchoredPosition().y});
}

Task<> CatSwimmingRewardItem::PerformCollectReward() {
  const auto place = gifts->LocalPosition();
  const float scale = gifts->LocalScale().x;
  Sequence hop(gifts.get());
  // The swell takes half a second, then the shrink and the move share the next half, one second in
  // all. Both factors apply to the scale at the start: from 1 the gifts go to 1.3, then to 0.3.
  hop.Append(ScaleTo(gifts.get(), scale * 1.3f, kHopSeconds).SetEase(Ease::Linear))
      .Append(ScaleTo(gifts.get(), scale * 0.3f, kHopSeconds).SetEase(Ease::Linear))
      .Join(MoveTo(gifts.get(), point->LocalPosition(), kHopSeconds).SetEase(Ease::Linear));
  co_await hop.Wait();
  gifts->SetActive(false);
  // Init sets x but keeps y, so gifts left at the point would stand at the cat's height when the
  // raft is laid again.
  gifts->SetLocalPosition(place);
  FlyGameObjectManager::Instance().PlayHintStarsEffect(point->Position());
  ShakeManager::Instance().ShakeLight();
}

// --- The poster's row ---

void CatSwimmingLevels::Start() { ladder->Show(Ladder::StepsOf(Model().Levels(), Model().CurLevel())); }

// --- The way to the leaderboard ---

void LeaderBoardEntrance::CheckGuide() {
  auto& tutorial = Tutorial();
  if (!Model().IsOnLeaderboard() || tutorial.IsShowingGuide()) return;
  tutorial.RegisterTarget(GuideTargetType::CatSwimmingLeaderBoardMainEntrance, GetNode(), {.topLayers = {GetNode()}});
  const bool hasBegun = tutorial.Trigger(GuideTriggerPosition::CatSwimmingLeaderBoardMainEntrance);
  if (!hasBegun) return;
  tutorial.ForceFinished(kHomeEntranceStep);
  tutorial.ForceFinished(kTileEntranceStep);
}

void LeaderBoardEntrance::PrivateAwake() {
  Bind(button, &LeaderBoardEntrance::OnClickRankBtn);
  Model().onChanged += {this, &LeaderBoardEntrance::UpdateUI};
  UpdateUI();
}

void LeaderBoardEntrance::UpdateUI() {
  const auto myRank = Model().MyRank();
  lock->SetActive(!Model().IsOnLeaderboard());
  rank->GetNode()->SetActive(Model().IsOnLeaderboard());
  rank->SetText(myRank ? std::to_string(*myRank) : "?");
  if (Model().IsOnLeaderboard()) tip->SetActive(false);
  stars->SetText(Model().TotalScore());
}

void LeaderBoardEntrance::OnClickRankBtn() {
  Tutorial().FinishCurrent(GuideTargetType::CatSwimmingLeaderBoardMainEntrance);
  if (Model().IsOnLeaderboard()) return Model().OpenLeaderboard();
  Model().TryEnter();
  // An earlier tip still waiting would hide the new one too soon: after taps at 0 and 1.5 seconds,
  // the second tip would last half a second.
  showingTip_.Stop();
  showingTip_ = Run(ShowTip());
}

// One who has the score and isn't on the board has lacked the network.
Task<> LeaderBoardEntrance::ShowTip() {
  const int least = Model().LeastEnterBoardScore();
  tipText->SetTerm(Model().TotalScore() < least ? "ui_monkey_rank_req" : "ui_event_ranks_offline", {least});
  tip->SetActive(true);
  tip->Get<Animator>()->Play(UIAnimationConst::Appear);
  co_await Seconds(kTipSeconds);
  tip->SetActive(false);
}
