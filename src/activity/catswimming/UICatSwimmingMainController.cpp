/*
 * Lays the lane as the player last saw it, then plays what has happened since. LayLane draws the
 * rafts, the cat and the bar at the seen level; Arrive then runs as a coroutine, in which CatchUp
 * swims to the current level, grows the score stop by stop and plays the level-ups, before the
 * guides get their turn. The flag isPerforming_ spans these scenes and holds back closing,
 * reopening and scrolling, as the scenes move the same nodes.
 */
#include "activity/catswimming/UICatSwimmingMainController.h"

#include "app/SceneFsm.h"
#include "app/audio/AudioManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "net/GameBIManager.h"
#include "ui/guide/Guide.h"

using Position = GuideTriggerPosition;
using Target = GuideTargetType;

namespace {

constexpr float kUnitHeight = 212, kGoalHeight = 260;    // of a level and of the quay; of the lane's end
constexpr double kGrowSeconds = 2;                       // for the score of a whole level
constexpr double kJoySeconds = 0.4, kSwimSeconds = 0.5;  // as the clip "happy" has them

}  // namespace

void UICatSwimmingMainController::ClickUIMask() {
  if (!isPerforming_) UIWindowController::ClickUIMask();
}

void UICatSwimmingMainController::PrivateAwake() {
  BindClose(close);
  Bind(start, &UICatSwimmingMainController::OnStartBtn);
  Tutorial().RegisterTarget(Target::CatSwimmingPreview, area->GetNode());
  Tutorial().RegisterTarget(Target::CatSwimmingDes, area->GetNode(), {.topLayers = {area->GetNode()}});
  Tutorial().RegisterTarget(Target::CatSwimmingPlay, start->GetNode(), {.topLayers = {start->GetNode()}});
  Every(1, &UICatSwimmingMainController::UpdateTime, 1);
}

void UICatSwimmingMainController::OnOpenWindow(const Args&) {
  // A second Arrive beside the one in progress would move the cat and the content against it.
  if (isPerforming_) return;
  isFirstOpening_ = model_.IsRunning() && !model_.IsJoined();
  if (isFirstOpening_) model_.ShowStartView();
  timeLeft->SetText(model_.CountDown());
  LayLane();
  Run(Arrive());
}

// A step whose target has gone would hold up every popup.
void UICatSwimmingMainController::OnCloseWindow(bool) {
  for (auto target : {Target::CatSwimmingPreview, Target::CatSwimmingDes, Target::CatSwimmingPlay,
                      Target::CatSwimmingLeaderBoardMainEntrance})
    if (Tutorial().IsTargetTypeGuide(target)) Tutorial().CloseCurrent(true);
}

void UICatSwimmingMainController::OnStartBtn() {
  if (isFirstOpening_) GameBIManager::Instance().SendGameEvent(GameEventType::GameEventMonkeyOn);
  // Cleared after the event is sent, so that a second tap doesn't report the start again.
  isFirstOpening_ = false;
  Tutorial().FinishCurrent(Target::CatSwimmingPlay);
  AnimCloseWindow([] {
    if (SceneFsm::Instance().IsInSceneHome()) SceneFsm::Instance().TransitionGame();
    Tutorial().CheckBoard();
  });
}

void UICatSwimmingMainController::UpdateTime() {
  timeLeft->SetText(model_.CountDown());
  timeLeft->GetNode()->Parent()->SetActive(model_.IsRunning());
  // A run that ends during a scene leaves the window open; a later tick closes it once the scene
  // is over.
  if (!model_.IsRunning() && !isPerforming_) AnimCloseWindow();
}

// --- The lane ---

void UICatSwimmingMainController::LayLane() {
  const int level = model_.SeenLevel();
  ShowRafts(level);
  float height = kUnitHeight;
  for (auto& raft : rafts) {
    raft->GetNode()->SetAnchoredPosition({0, height});
    height += kUnitHeight;
  }
  // Three rafts stand at 212, 424 and 636, which leaves height at 848 and makes the content 1108
  // high. The size comes before the position, because GetContentPosition reads it.
  area->content->SetSize({area->content->Size().x, height + kGoalHeight});
  area->content->SetAnchoredPosition(GetContentPosition(level));
  swimmer->SetLocalPosition(CatPlace(level));
  ShowScore(model_.CurScore());
  // The bar would show the score of the current level while the cat is still at an earlier raft.
  // SwimOn brings it back on arrival.
  if (level < model_.CurLevel()) bar->GetNode()->SetActive(false);
}

void UICatSwimmingMainController::ShowRafts(int level) {
  rafts.Show(Ladder::StepsOf(model_.Levels(), level), [](auto& raft, auto& step) { raft.Init(step); });
}

void UICatSwimmingMainController::ShowScore(int score) {
  const auto progress = model_.ProgressAt(score);
  bar->GetNode()->SetActive(!model_.IsMaxLevel());
  bar->SetValue(progress.Part());
  barText->SetText(progress.Text());
}

// Within the lane. The cat begins at the quay.
Vec3 UICatSwimmingMainController::CatPlace(int level) const {
  return area->content->ToLocal(level > 0 ? rafts[static_cast<std::size_t>(level - 1)].CatPlace()
                                          : quayPoint->Position());
}

Vec2 UICatSwimmingMainController::GetContentPosition(int level) const {
  constexpr float kBelowTheFirstView = 36;  // of the quay, so that the third raft's prize is seen whole
  const float lowest = std::min(0.0f, area->Viewport()->Size().y - area->content->Size().y);
  const float below = level > 0 ? kUnitHeight * static_cast<float>(level) : kBelowTheFirstView;
  // Scrolls down by one unit a level, but not past the content's top. With a viewport of 800 and a
  // content of 1108 the limit is -308: level 1 gives -212, level 2 would give -424 and stops at
  // -308. A content shorter than the viewport stays at 0.
  return {0, std::max(lowest, -below)};
}

// --- What plays by itself ---

Task<> UICatSwimmingMainController::Arrive() {
  co_await CatchUp();
  auto& tutorial = Tutorial();
  const bool isPreview = model_.IsRunning() && tutorial.Trigger(Position::CatSwimmingPreview);
  if (isPreview) {
    co_await ShowWholeLane();
    tutorial.FinishCurrent(Target::CatSwimmingPreview);
  } else {
    tutorial.Trigger(Position::CatSwimmingDes);
    tutorial.Trigger(Position::CatSwimmingPlay);
  }
  // Comes last, since CheckGuide gives way to a guide that is already showing.
  leaderboard->CheckGuide();
}

Task<> UICatSwimmingMainController::CatchUp() {
  if (model_.IsMaxLevel()) model_.SwimTo(model_.TotalScore());
  // With nothing to play, the buttons stay visible and no time is lost.
  if (model_.CurScore() >= model_.TotalScore() && model_.SeenLevel() == model_.CurLevel()) co_return;
  SetPerforming(true);
  co_await Seconds(0.3);
  co_await SwimOn();
  while (model_.IsRunning() && model_.CurScore() < model_.TotalScore()) {
    const int level = model_.CurLevel(), stop = model_.NextStop();
    // The bar grows before SwimTo, because the animation takes the model's current score as its
    // start. The level is noted beforehand too, so that a rise can be told afterwards.
    co_await PerformGrowProgress(stop);
    const auto paid = model_.SwimTo(stop);
    if (model_.CurLevel() > level) co_await PerformLevelUp(paid);
  }
  model_.MarkSeen();
  SetPerforming(false);
}

Task<> UICatSwimmingMainController::SwimOn() {
  constexpr double kLongest = 2;
  const int from = model_.SeenLevel(), to = model_.CurLevel();
  if (from == to) co_return;
  // Up to four levels take half a second each; beyond that they share two seconds, so eight levels
  // take a quarter of a second each.
  const double seconds = std::min(kSwimSeconds, kLongest / (to - from));
  cat->Set("swim", true);
  for (int level = from + 1; level <= to; ++level) {
    AudioManager::Instance().PlaySound("sfx_cat_swims");
    MoveTo(swimmer.get(), CatPlace(level), seconds);
    MoveToAnchored(area->content.get(), GetContentPosition(level), seconds);
    co_await Seconds(seconds);
    ShowRafts(level);
    FlyGameObjectManager::Instance().PlayHintStarsEffect(swimmer->Position(), level - from - 1);
  }
  cat->Set("idle", true);
  ShowScore(model_.CurScore());
}

Task<> UICatSwimmingMainController::PerformGrowProgress(int score) {
  if (model_.IsMaxLevel()) co_return;
  const int from = model_.CurScore();
  // The time is in proportion to the level's need: from 10 to 35 of 50 is half of it and takes one
  // second. Halfway through, the bar shows 22, as fractions are cut off.
  const double seconds = kGrowSeconds * (score - from) / model_.ProgressAt(from).need;
  auto growing = Tween::Run(this, seconds, [this, from, score](float part) {
    ShowScore(from + static_cast<int>(static_cast<double>(part) * (score - from)));
  });
  co_await growing.SetEase(Ease::Linear).Wait();
}

// The list is taken by value, so that the coroutine's own frame keeps it through the waits. SwimTo
// has already run, so CurLevel is the level just reached.
Task<> UICatSwimmingMainController::PerformLevelUp(std::vector<ResData> paid) {
  const int level = model_.CurLevel();
  cat->Set("happy", false);
  AudioManager::Instance().PlaySound("sfx_cat_cheers");
  co_await Seconds(kJoySeconds);

  AudioManager::Instance().PlaySound("sfx_cat_swims");
  ShowScore(model_.CurScore());
  MoveTo(swimmer.get(), CatPlace(level), kSwimSeconds);
  MoveToAnchored(area->content.get(), GetContentPosition(level), kSwimSeconds);
  // Neither move is awaited by itself; both last as long as this one wait.
  co_await Seconds(kSwimSeconds);

  // The gifts hop before the rafts are redrawn, because Init hides the gifts of a step that is
  // done.
  co_await rafts[static_cast<std::size_t>(level - 1)].PerformCollectReward();
  ShowRafts(level);
  cat->Set("idle", true);
  for (auto& reward : paid)
    FlyGameObjectManager::Instance().FlyCurrency(reward.id, reward.count, swimmer->Position(), {.apart = 0.06});
}

// For the tutorial: from the goal down to the cat.
Task<> UICatSwimmingMainController::ShowWholeLane() {
  SetPerforming(true);
  area->content->SetAnchoredPosition(GetContentPosition(model_.Levels().Top()));
  co_await Seconds(1);
  auto gliding = MoveToAnchored(area->content.get(), GetContentPosition(model_.CurLevel()), 4);
  co_await gliding.SetEase(Ease::Linear).Wait();
  co_await Seconds(0.5);
  SetPerforming(false);
}

void UICatSwimmingMainController::SetPerforming(bool isPerforming) {
  // Each scene that sets this must clear it at its end, or the buttons stay hidden and the lane
  // can't be scrolled.
  isPerforming_ = isPerforming;
  for (auto* button : {close->GetNode(), start->GetNode(), leaderboard->GetNode()}) button->SetActive(!isPerforming);
  area->SetEnabled(!isPerforming);
}
