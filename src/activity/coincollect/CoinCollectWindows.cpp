/*
 * Draws the tasks of the coin rush, in the main window's list and on the card that plays when one
 * is finished. The main window is redrawn whole on every change of the model and once a second.
 * Finished tasks go through a queue: PushCompletedTask holds their rewards back and opens the
 * window with them, PlayAll takes them one by one, and Play lets the hold go as the rewards fly.
 */
#include "activity/coincollect/CoinCollectWindows.h"

#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIManager.h"

using TaskRow = CoinCollect::TaskConfig;

void CoinCollectTaskItem::Show(const TaskRow& task, int count, bool isDone) {
  normal->SetActive(!isDone);
  complete->SetActive(isDone);
  // GetCoin is a negative marker and no resource, so the coin's picture has to be named here.
  const int resource = task.CollectType == CoinCollect::GetCoin ? ResourceId::Coin : task.CollectType;
  icon->SetSprite(UserData::IsResource(resource) ? UserData::GetResourceIcon(resource) : nullptr);
  label->SetTerm(task.LabelText, {task.CollectCount});
  // The counter may run past the goal: 420 of 350 is shown as 350 of 350.
  const Progress progress{std::min(count, task.CollectCount), task.CollectCount};
  bar->SetValue(progress.Part());
  barText->SetText(progress.Text());
  const auto rewards = RewardsOf(task);
  reward->SetActive(!rewards.empty());
  if (!rewards.empty()) reward->GetOrAdd<CommonRewardItem>()->Init2(rewards.front(), /*isShowNum=*/false);
}

// --- The list ---

namespace {

// Four pictures show how full the tin is: empty, two between, and heaped.
int PictureOfTin(const Progress& done) {
  // Of four tasks, none done gives picture 1, one gives 2, two or three give 3, and four give 4.
  if (done.have == 0) return 1;
  if (done.IsFull()) return 4;
  return done.Part() < 0.5f ? 2 : 3;
}

}  // namespace

void UICoinCollectController::PrivateAwake() {
  BindClose(close);
  model_.onChanged += {this, &UICoinCollectController::Refresh};
  Every(1, &UICoinCollectController::Refresh, 1);
}

void UICoinCollectController::Refresh() {
  timeLeft->GetNode()->Parent()->SetActive(model_.IsRunning());
  // Once the run is over nothing more is drawn, and the window only closes.
  if (!model_.IsRunning()) return AnimCloseWindow();
  timeLeft->SetText(model_.CountDown());

  const auto done = model_.TasksDone();
  bar->SetValue(done.Part());
  barText->SetText(done.Text());
  tin->SetSprite("EventCoinCollect/coin_collect_tin_" + std::to_string(PictureOfTin(done)));
  const auto last = model_.FinialRewards();
  lastReward->SetSprite(last.empty() ? nullptr
                                     : UserData::GetResourceIcon(UserData::Instance().InPlaceOf(last.front()).id));

  std::vector<const TaskRow*> tasks;
  for (auto& task : model_.TaskRows()) tasks.push_back(&task);
  // Open tasks come first, with the table's order kept within both groups: if only task 4 is open,
  // the list reads 4, 1, 2, 3. Pointers are sorted, so the table itself stays as it is.
  std::stable_partition(tasks.begin(), tasks.end(), [this](auto* task) { return !model_.IsDone(*task); });
  cards.Show(tasks, [this](auto& card, auto* task) {
    card.Show(*task, model_.GetTaskCollectCount(*task), model_.IsDone(*task));
  });
}

// --- A task gets done ---

namespace {

void Fly(const ResData& reward, Vec3 from) {
  auto& flights = FlyGameObjectManager::Instance();
  if (UserData::IsResource(reward.id))
    flights.FlyCurrency(reward.id, reward.count, from, CurrencyFlight{.seconds = 0.5});
  else
    flights.FlyToRewardBox(reward.id, from, {.seconds = 0.5, .delay = 1.1, .toScale = 0.7f, .trail = true});
}

}  // namespace

void UICoinCollectTaskCompletedController::PushCompletedTask(const TaskRow& task, int countBefore) {
  const auto rewards = UserData::Instance().AfterExchange(RewardsOf(task));
  // The hold travels with the task through the window's arguments and lasts until its card has
  // played.
  Open({&task, countBefore, CurrencyGroupManager::Instance().HoldBack(rewards)});
}

void UICoinCollectTaskCompletedController::Open(const Completed& completed) {
  UIManager::Instance().OpenWindow(UINameConst::UICoinCollectTaskCompleted, {completed});
}

void UICoinCollectTaskCompletedController::PrivateAwake() { CommonUtils::NotchAdapte(GetNode()); }

void UICoinCollectTaskCompletedController::OnOpenWindow(const Args& args) {
  if (const auto completed = args.Get<Completed>(0); completed.task) waiting_.push_back(completed);
  // The window may be opened again while it plays. The new task then just joins the queue, and a
  // second PlayAll would draw on the same card.
  if (hasBegun_) return;
  hasBegun_ = true;
  Run(PlayAll());
}

// What comes while the card is leaving gets a new one.
Task<> UICoinCollectTaskCompletedController::PlayAll() {
  while (!waiting_.empty()) {
    // The entry is moved into Play's own parameter before it is popped, so the hold lives on while
    // the queue changes.
    auto play = Play(std::move(waiting_.front()));
    waiting_.pop_front();
    co_await play;
  }
  AnimCloseWindow({this, [this] { std::ranges::for_each(std::exchange(waiting_, {}), &Open); }});
}

Task<> UICoinCollectTaskCompletedController::Play(Completed completed) {
  auto& task = *completed.task;
  const auto card = root->GetOrAdd<CoinCollectTaskItem>();
  card->Show(task, completed.countBefore, false);
  co_await Seconds(0.3);
  TweenFloat(this, static_cast<float>(completed.countBefore), static_cast<float>(task.CollectCount), 0.5,
             [card, &task](float count) { card->Show(task, static_cast<int>(count), false); });
  // Slightly longer than the 0.5 seconds of the count, whose last step would otherwise draw the
  // card as unfinished again.
  co_await Seconds(0.55);
  AudioManager::Instance().PlaySound("sfx_reward");
  for (auto& reward : *completed.rewards) Fly(reward, card->RewardPosition());
  // Let go only after the loop, which reads the rewards from the hold.
  completed.rewards = nullptr;
  card->Show(task, task.CollectCount, true);
  // Leaves the finished card in view before the next task takes its place.
  co_await Seconds(0.5);
}
