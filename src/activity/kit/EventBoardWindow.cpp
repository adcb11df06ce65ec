/*
 * Feeds an event's waiting items to its board one tap at a time, and plays the scenes that tell of
 * wins. ShowButtons derives the buttons from the queue, so whatever changes the queue only has to
 * lead to Refresh. Tell appends to scenes_ and one PlayScenes works them off; a scene stays at the
 * front until its popup has closed, which is what keeps IsTelling true. Closing early hands the
 * remaining rewards to ShowUntoldRewards.
 */
#include "activity/kit/EventBoardWindow.h"

#include "app/SceneFsm.h"
#include "app/SettingManager.h"
#include "app/audio/AudioManager.h"
#include "merge/MergeSounds.h"
#include "ui/guide/Guide.h"

namespace {
constexpr double kGivingWaySeconds = 0.6;  // one tap too many must not hit Play
constexpr float kPromptScale = 1.5f;
}  // namespace

void EventBoardWindow::PrivateAwake() {
  board_ = static_cast<EventBoard*>(boardNode->Add(setup_.board));
  Bind(newItem, &EventBoardWindow::OnNewItem);
  Bind(help, [this] { event_.Open(setup_.helpWindow); });
  Bind(play, [this] {
    if (!IsTelling()) OnPlay();
  });
  Bind(close, [this] {
    if (!IsTelling()) AnimCloseWindow();
  });
  Tutorial().RegisterTarget(setup_.newItemGuide, newItem->GetNode(), {.topLayers = {newItem->GetNode()}});
  WhenClosed({this, &EventBoardWindow::ShowUntoldRewards});
  event_.onChanged += {this, &EventBoardWindow::Refresh};
  Every(1, &EventBoardWindow::Refresh, 1);
}

// A step whose target has gone would hold up every popup.
void EventBoardWindow::OnCloseWindow(bool) {
  auto* step = Tutorial().CurrentConfig();
  if (step && std::ranges::count(event_.Info().guides, step->Id) > 0) Tutorial().CloseCurrent(true);
}

void EventBoardWindow::Refresh() {
  if (!IsWindowOpened()) return;
  timeLeft->SetText(event_.GetActivityLeftTimeString());
  ShowButtons();
  // The id was noted when the window was made, so a new run that has already begun doesn't keep
  // the window of the old one open.
  const bool isOver = !event_.IsRunning() || event_.ActivityId() != activityId_;
  if (!isOver) return;
  board_->RestoreInput();
  board_->LockBoard(true);
  AnimCloseWindow();
}

void EventBoardWindow::OnPlay() {
  AnimCloseWindow([] {
    if (SceneFsm::Instance().IsInSceneHome()) SceneFsm::Instance().TransitionGame();
  });
}

// --- Placing ---

void EventBoardWindow::ShowButtons() {
  const auto waiting = queue_.Waiting();
  const int count = static_cast<int>(waiting.size()) - itemsOnTheirWay;
  if (count > 0) {
    nextIcon->SetSprite(UserData::GetResourceIcon(waiting.front()));
    waitingCount->SetText(count);
    // The fade of the last item leaves the button in DisAppear; without this, the next item to
    // arrive would wait on a button nobody sees.
    if (newItemMotion->Current() == UIAnimationConst::DisAppear) newItemMotion->Play(UIAnimationConst::Appear);
  }
  waitingCount->GetNode()->Parent()->SetActive(count > 0);
  newItem->GetNode()->SetActive(count > 0 || isGivingWay_);
  play->GetNode()->SetActive(!newItem->GetNode()->Active());
}

void EventBoardWindow::OnNewItem() {
  // Signed, so that more items on their way than waiting gives a negative count and not a huge
  // one.
  const auto count = std::ssize(queue_.Waiting()) - itemsOnTheirWay;
  if (count < 1 || !event_.IsRunning()) return;
  Tutorial().FinishCurrent(setup_.newItemGuide);
  if (MergeManager::Instance().MergeBoardIsFull(queue_.BoardId())) {
    AudioManager::Instance().PlaySound("sfx_error");
    MergePromptManager::Instance().ShowTextPrompt("UI_board_full", newItem->GetNode()->Position(), kPromptScale);
    return;
  }
  // This tap takes the last item. The fade comes before PlaceNext, as a refresh with nothing
  // waiting and isGivingWay_ unset would show Play at once.
  if (count == 1) Run(GiveWayToPlay());
  const int cell = queue_.PlaceNext(setup_.nearCell);
  AudioManager::Instance().PlaySound(MergeSounds::kItemOut);
  ShakeManager::Instance().ShakeLight();
  board_->FlyFrom(nextIcon->GetNode()->Position(), cell);
}

Task<> EventBoardWindow::GiveWayToPlay() {
  isGivingWay_ = true;
  newItemMotion->Play(UIAnimationConst::DisAppear);
  co_await Seconds(kGivingWaySeconds);
  isGivingWay_ = false;
  Refresh();
}

// --- Scenes ---

void EventBoardWindow::Tell(Task<> scene, std::vector<ResData> paid) {
  const auto hold = CurrencyGroupManager::Instance().HoldBack(UserData::Instance().AfterExchange(paid));
  scenes_.push_back({std::move(scene), std::move(paid), hold});
  // A size of 1 means that nothing was playing. With a scene at the front the size becomes 2, and
  // the running loop picks up the new one.
  if (scenes_.size() == 1) Run(PlayScenes());
}

Task<> EventBoardWindow::PlayScenes() {
  board_->LockBoard(true);
  while (!scenes_.empty()) {
    auto& scene = scenes_.front();
    const auto shown = Run(std::move(scene.show));  // on its own, so that an error in it leaves no locked board
    co_await shown;
    if (!scene.paid.empty()) {
      const Signal closed;
      // Emptying paid here keeps ShowUntoldRewards from showing the same rewards again if the
      // window closes under the popup.
      RewardPopup popup{.rewards = std::exchange(scene.paid, {}), .closed = [closed] { closed.Complete(); }};
      scene.hold = nullptr;
      CommonRewardManager::Instance().PopReward(std::move(popup));
      co_await closed;
    }
    // Not earlier: a Tell during the popup would find the queue empty and start a second
    // PlayScenes.
    scenes_.pop_front();
  }
  board_->LockBoard(false);
  Refresh();
}

void EventBoardWindow::ShowUntoldRewards() {
  std::vector<ResData> untold;
  for (auto& scene : scenes_) {
    untold.insert(untold.end(), scene.paid.begin(), scene.paid.end());
    scene.hold = nullptr;
  }
  if (!untold.empty()) CommonRewardManager::Instance().PopReward({.rewards = untold});
}
