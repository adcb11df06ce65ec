/*
 * Draws a pass's levels, tasks and points, and passes a tap on a reward back to the model. A
 * level's cell hands its index to two line views, one for each reward, and each picks between
 * lock, claimed mark, claim button and tip. The bar works from a score that its caller gives, so
 * it can show fewer points than the record holds while a gain is still being played. Cells are
 * used again for other levels, so showing another index first ends a running tip or effect, and
 * each Show of the bar ends its fill.
 */
#include "activity/battlepass/BattlePassViews.h"

#include "app/UserData.h"
#include "app/localisation/LocalizationManager.h"
#include "config/tables/MergeConfigManager.h"
#include "ui/guide/Guide.h"

namespace {

using Line = BattlePassModel::Line;

const MergeItem* ItemOf(const BattlePass::BattlePassTask& task) {
  const bool isOnItem = static_cast<TaskType>(task.Type) == TaskType::MergerItem;
  return isOnItem ? MergeConfigManager::Instance().GetItemConfig(task.Mergeid) : nullptr;
}

// None when there is nothing more to reach.
std::optional<Progress> WayAt(const StorageBattlePass& pass, int score) {
  // The boxes get their turn only when no level is left to reach.
  if (const auto way = BattlePassUtils::WayToLevel(pass, score)) return way;
  if (BattlePassUtils::LoopRewardIsOpened(pass)) return BattlePassUtils::WayToBox(pass, score);
  return std::nullopt;
}

}  // namespace

std::string BonusText(int percent) {
  // Adds the base of 100 and rounds to the nearest tenth, halves up: 50 gives 155 / 10 = 15,
  // "x1.5", and 25 gives 130 / 10 = 13, "x1.3".
  const int tenths = (percent + 105) / 10;
  return Format("x{0}.{1}", {tenths / 10, tenths % 10});
}

// --- A level ---

void BattlePassLineView::Show(BattlePassModel& pass, int index, Line line, bool isReached) {
  // A refresh of the same level lets its tip run on. The index has to be a valid one in the
  // record's rewards, as it isn't checked here.
  if (index != index_) telling_.Stop();
  pass_ = &pass;
  index_ = index;
  line_ = line;
  auto& level = *pass.Saved().reward[static_cast<std::size_t>(index)];
  const bool isLocked = line == Line::Buyers && !pass.IsPurchase();
  const bool isClaimed = !isLocked && BattlePassUtils::IsClaimed(level, line);
  rewards.Show(BattlePassUtils::RewardsOf(level, line), [](auto& cell, auto& reward) { cell.Init2(reward, false); });
  if (lock) lock->SetActive(isLocked);
  finish->SetActive(isClaimed);
  // isReached is the caller's word, not the record's. The main window goes by the level its rail
  // has climbed to, so the button waits for the animation.
  claim->GetNode()->SetActive(isReached && !isLocked && !isClaimed);

  // The last match wins: a line that isn't bought says so even if its level isn't reached either.
  // A reward that can be claimed has no tip, and a tap on it outside the button does nothing.
  tip_ = nullptr;
  if (!isReached) tip_ = notReachedTip;
  if (isClaimed) tip_ = claimedTip;
  if (isLocked) tip_ = notBoughtTip;
}

void BattlePassLineView::PrivateAwake() {
  Bind(claim, &BattlePassLineView::Claim);
  Bind(whole, [this] {
    if (tip_ && !telling_.Running()) telling_ = Run(ShowTip());
  });
}

void BattlePassLineView::Claim() {
  if (line_ == Line::Buyers) Tutorial().FinishCurrent(/*isSkip=*/false);
  pass_->GetReward(index_, line_);
}

// The tip also goes when its cell leaves the list.
Task<> BattlePassLineView::ShowTip() {
  // Keeps its own reference, because a Show during the wait may point tip_ at another tip or at
  // none. The destructor hides the one that was lit, whether the wait ends or the task is stopped.
  struct Shown {
    Ref<Node> tip;
    ~Shown() {
      if (tip) tip->SetActive(false);
    }
  } const shown{tip_};
  tip_->SetActive(true);
  co_await Seconds(0.8);
}

void BattlePassItem::Show(BattlePassModel& pass, int index, bool isReached) {
  // The index starts at -1, so the first Show turns the effect off too. Later refreshes of the
  // same level leave a celebration running.
  if (index != index_) effect->SetActive(false);
  index_ = index;
  const int id = pass.Saved().reward[static_cast<std::size_t>(index)]->id;
  number->SetText(id);
  reachedNumber->SetText(id);
  reached->SetActive(isReached);
  freeLine->GetOrAdd<BattlePassLineView>()->Show(pass, index, Line::Free, isReached);
  buyersLine->GetOrAdd<BattlePassLineView>()->Show(pass, index, Line::Buyers, isReached);
  buyersLine->SetActive(pass.HasBuyersLine());
  // Without the buyers' line only half of the background is drawn.
  pages->amount = pass.HasBuyersLine() ? 1 : 0.5f;
}

void BattlePassItem::Celebrate() { effect->SetActive(true); }

// --- A task ---

std::shared_ptr<Sprite> BattlePassTaskView::IconOf(const BattlePass::BattlePassTask& task) {
  if (auto* item = ItemOf(task)) return MergeConfigManager::Instance().mergeIcon(item->Image);
  // A slash marks a path that already names its atlas. A bare name is looked up in the pass's own.
  const bool namesAtlas = task.Image.find('/') != std::string::npos;
  return LoadAsset<Sprite>(namesAtlas ? task.Image : "EventBattlePass/" + task.Image);
}

void BattlePassTaskView::Show(const Card& card) {
  auto& task = *card.task;
  daily->SetActive(card.type == Daily);
  challenge->SetActive(card.type == Challenge);
  fixed->SetActive(card.type == Fixed);
  normal->SetActive(!card.isLocked);
  lock->SetActive(card.isLocked);

  auto* item = ItemOf(task);
  const auto itemName = item ? LocalizationManager::Instance().GetLocalizedString(item->Name_key) : "";
  label->SetTerm(task.ContentKey, {task.Number, itemName});
  icon->SetSprite(IconOf(task));
  points->SetText(task.Reward);
  const Progress progress{.have = card.count, .need = task.Number};
  bar->SetValue(progress.Part());
  barText->SetText(progress.Text());
  finish->SetActive(progress.IsFull());
}

// --- The bar ---

void BattlePassBar::Show(const StorageBattlePass& pass, int score) {
  filling_.Kill();
  glow->GetNode()->SetActive(false);
  ShowGoal(pass, score);
  if (const auto way = WayAt(pass, score)) return ShowProgress(*way);
  bar->SetValue(1);
  text->SetText("&key.UI_max");
}

// The levels in between are passed over.
Task<> BattlePassBar::CountUp(Ref<BattlePassModel> pass, int from, int to) {
  // Starts from the old score at rest. If the goal changes, the old stage fills to its end, the
  // bar drops to 0 of the new need, and then the rest fills. From 80 of 100 to 30 of 120 it runs
  // 80 to 100, then 0 to 30.
  Show(pass->Saved(), from);
  auto way = WayAt(pass->Saved(), from);
  const auto newWay = WayAt(pass->Saved(), to);
  if (!way) co_return;
  glow->GetNode()->SetActive(true);
  if (!newWay || newWay->stage != way->stage) {
    co_await Fill(*way, way->need);
    // Nothing follows the last stage, so Show puts out the glow and leaves a full bar.
    if (!newWay) co_return Show(pass->Saved(), to);
    way = Progress{.need = newWay->need};
    ShowGoal(pass->Saved(), to);
    ShowProgress(*way);
    co_await RealSeconds(box->Active() ? 0.4 : 0.5);
  }
  co_await Fill(*way, newWay->have);
  glow->Play("disappear");
}

void BattlePassBar::ShowGoal(const StorageBattlePass& pass, int score) {
  const auto way = BattlePassUtils::WayToLevel(pass, score);
  // ShowGoal decides between box and level mark, and the mark below relies on that choice. With
  // all levels reached, the mark keeps the last level's id, and a record without levels shows no
  // mark.
  box->SetActive(!way && BattlePassUtils::LoopRewardIsOpened(pass));
  levelMark->SetActive(!box->Active() && !pass.reward.empty());
  if (levelMark->Active()) level->SetText(way ? way->stage : pass.reward().back()->id());
}

void BattlePassBar::ShowProgress(const Progress& progress) {
  bar->SetValue(progress.Part());
  text->SetText(progress.Text());
}

Task<> BattlePassBar::Fill(Progress from, int to) {
  filling_ = Tween::Run(this, 1, [=, this](float part) {
    // The text gets whole points and the slider the exact fraction, so that it glides even when
    // few points are gained. ShowProgress also sets the slider, to the rounded value, so the exact
    // one has to come after it. From 80 to 100 of 100, a part of 0.33 reads 87 and stands at
    // 0.866.
    const double count = from.have + static_cast<double>(part) * (to - from.have);
    ShowProgress({.have = static_cast<int>(std::lround(count)), .need = from.need});
    bar->SetValue(static_cast<float>(count / from.need));
  });
  co_await filling_.Wait();
}
