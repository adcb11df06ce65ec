/*
 * Shows a season pass outside its own windows and leads from there to its tiers. A progress event
 * of the edition reaches the tile, which chooses one of three items by the task's difficulty and
 * lets it show the count for a few seconds. The shop cell and the extra panel merely open the
 * tiers window.
 */
#include "activity/battlepass/BattlePassEntries.h"

#include "activity/battlepass/BattlePassViews.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"

// --- In the order strip ---

void MergeBattlePassItem::Show(const BattlePass::BattlePassTask& task, const Progress& progress) {
  // While unfinished task 4 is on view, progress 2/5 of task 6 is dropped, but 5/5 takes its
  // place. A finished task leaves tiedTo_ empty, so the next progress may replace it at once.
  const bool isTaken = GetNode()->Active() && tiedTo_ && tiedTo_ != task.Id;
  if (isTaken && !progress.IsFull()) return;
  tiedTo_ = progress.IsFull() ? std::nullopt : std::optional(task.Id);
  GetNode()->SetActive(true);
  icon->SetSprite(BattlePassTaskView::IconOf(task));
  bar->SetValue(progress.Part());
  count->SetText(progress.Text());
  finish->SetActive(progress.IsFull());
  animator->Play("hint");
  // Without the stop, the countdown of the previous showing could hide this one early.
  lingering_.Stop();
  lingering_ = Run(Linger());
}

Task<> MergeBattlePassItem::Linger() {
  co_await Seconds(2.5);
  co_await CommonUtils::PlayAnimationAsync(animator, "disappear");
  GetNode()->SetActive(false);
}

void Game_BattlePass::PrivateAwake() {
  ActivityEntry::PrivateAwake();
  // Above the picture, below the time and the red point; the daily tasks on top.
  for (auto* item : {daily.get(), fixed.get(), challenge.get()}) item->SetSiblingIndex(picture->SiblingIndex() + 1);
  auto& pass = static_cast<BattlePassModel&>(Owner());
  EventDispatcher::Instance().AddEventListener(pass.Edition().events.progress, {this, &Game_BattlePass::OnProgress});
}

// What was shown when the board was left has had its time.
void Game_BattlePass::OnEnable() {
  // An inactive item doesn't count as taken in Show, whatever tiedTo_ still holds.
  for (auto* item : {daily.get(), fixed.get(), challenge.get()}) item->SetActive(false);
}

void Game_BattlePass::OnProgress(const BaseEvent& event) {
  auto* task = event.datas.Get<const BattlePass::BattlePassTask*>(0);
  // Progress that comes while the tile is out of the scene is dropped, not kept for later.
  const auto item = task && GetNode()->ActiveInScene() ? ItemFor(task->Difficulty) : nullptr;
  const Progress progress{.have = event.datas.Get<int>(1), .need = event.datas.Get<int>(2)};
  if (item) item->GetOrAdd<MergeBattlePassItem>()->Show(*task, progress);
}

Ref<Node> Game_BattlePass::ItemFor(int difficulty) const {
  if (difficulty <= BattlePass::kHardestDailyOrders) return daily;
  if (difficulty == BattlePass::kChallenge) return challenge;
  if (difficulty == BattlePass::kFixed) return fixed;
  return nullptr;
}

// --- Ways to the tiers ---

void UIStoreItemBattlePass::LeadTo(BattlePassModel& pass) {
  Bind(button, [&pass] { pass.Open(pass.Edition().windows.tiers, {BattlePassSource::kShop}); });
}

void BattlePassExtraView::Init() {
  // A second Init must not start another timer.
  if (std::exchange(isInit_, true)) return;
  Bind(buy, [this] {
    if (CanShow()) pass->Open(pass->Edition().windows.tiers);
  });
  auto& reward = pass->BattlePassActiveConfig().BuyReward;
  count->SetText(reward.size() > 1 ? std::to_string(reward[1]) : "");
  Every(1, {this, [this] { timeLeft->SetText(pass->GetActivityLeftTimeString()); }});
}
