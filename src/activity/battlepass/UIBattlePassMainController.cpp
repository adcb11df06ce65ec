#include "activity/battlepass/UIBattlePassMainController.h"

#include "app/SettingManager.h"
#include "app/audio/AudioManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "net/GameBIManager.h"
#include "sdk/save/StorageManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

using Card = BattlePassTaskView::Card;

constexpr double kSecondsALevel = 0.5;
constexpr Vec2 kMiddleOfFreeLine{130, -488};  // where the list stands when it shows nothing else

// A level stands between the one before it and the one that is being worked on.
int TopCellAt(int level) { return std::max(0, level - 2); }

void PointOut(GuideTargetType type, Ref<Node> target) {
  Tutorial().RegisterTarget(type, target, {.topLayers = {target}});
}

// The tasks of a list whose points haven't been collected.
std::vector<Card> OpenCards(const BattlePassTaskModel& tasks, const StorageBattlePassTaskData& list,
                            BattlePassTaskView::TaskUIType type) {
  std::vector<Card> cards;
  for (auto& task : list.taskInfos) {
    auto* row = tasks.RowOf(task->id);
    if (row && !(task->isComplete && task->isShow))
      cards.push_back({.task = row, .count = task->totalNum, .type = type});
  }
  return cards;
}

}  // namespace

void UIBattlePassMainController::Connect() {
  bar_ = barNode->GetOrAdd<BattlePassBar>();
  levels->onItemRender = {this, &UIBattlePassMainController::ShowLevel};
  Bind(close, &UIBattlePassMainController::Close);
  Bind(buy, &UIBattlePassMainController::OpenTiers);
  Bind(upgrade, [this] { Model().Open(Edition().windows.upgrade); });
  Bind(openBox, [this] { Model().CollectLoopReward(); });
  Bind(rewardsAbove, [this] { levels->ScrollTo(FirstRewardAbove().value_or(0), kSecondsALevel); });
  PointOut(GuideTargetType::Bp_Task, taskRow);
  PointOut(GuideTargetType::Bp_Pay, buy->GetNode());
  PointOut(GuideTargetType::Bp_PayButton, buy->GetNode());

  Model().onChanged += {this, &UIBattlePassMainController::Refresh};
  StorageManager::Instance().onRebuild += {this, &UIBattlePassMainController::Snap};
  Listen(Edition().events.newTasks, [this] { ShowTasks(); });
  Listen(Edition().events.purchase, [this] { Snap(); });
  Listen(Edition().events.box, [this] { Snap(); });
  Listen(Edition().events.score, {this, &UIBattlePassMainController::OnScore});
  Every(1, &UIBattlePassMainController::Tick, 1);
}

void UIBattlePassMainController::Show(const Args& args) {
  const int source = args.Get<int>(0, BattlePassSource::kUsual);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpMainPop, std::to_string(source));
  Model().Tasks().Refresh();
  if (!Model().HasBuyersLine()) levels->GetNode()->SetAnchoredPosition(kMiddleOfFreeLine);
  Snap();
  Run(GuideLogic());
}

void UIBattlePassMainController::Update() {
  close->interactable = !gaining_.Running();
  rewardsAbove->GetNode()->SetActive(FirstRewardAbove().has_value());
}

// Another run brings its score without a word.
void UIBattlePassMainController::Tick() {
  if (shownScore_ != Model().Score() && !HasPopup())
    Snap();
  else
    Refresh();
}

void UIBattlePassMainController::Close() {
  AnimCloseWindow([] { GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpMainClose); });
}

void UIBattlePassMainController::OpenTiers() {
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpMainBuy);
  Tutorial().FinishCurrent(GuideTargetType::Bp_PayButton);
  Model().Open(Edition().windows.tiers);
}

// One after the other: the tasks that are done and their points, the tutorial, the offer of the upgrade.
Task<> UIBattlePassMainController::GuideLogic() {
  co_await EndOfFrame();  // by now this window has its place, and the list comes to lie above it
  if (Model().IsRunning() && !Model().Tasks().Waiting().empty())
    Model().Open(Edition().windows.taskList, {BpTaskOpenType::Complete});
  co_await Until([this] { return !HasPopup() && !gaining_.Running() && !climbing_.Running(); });
  using enum GuideTriggerPosition;
  for (auto position : {Bp_Reward, Bp_Task, Bp_Pay, Bp_PayButton}) Tutorial().Trigger(position);
  co_await Seconds(0.5);
  if (!Tutorial().IsShowingGuide() && !HasPopup()) Model().OfferUpgrade();
}

bool UIBattlePassMainController::HasPopup() const {
  auto isOpen = [](std::string_view path) { return UIManager::Instance().GetOpenedWindowByPath(path) != nullptr; };
  return isOpen(Edition().windows.taskList) || isOpen(Edition().windows.score) || isOpen(UINameConst::UIPopupReward);
}

// --- As it is ---

void UIBattlePassMainController::Refresh() {
  ShowTitle();
  ShowLevels();
  ShowTasks();
}

// Ticket and bonus are those that the player has. What the upgrade would make of the bonus stands on its button. While
// a payment is under way, the window of the tiers tells so.
void UIBattlePassMainController::ShowTitle() {
  auto& pass = Model().Saved();
  const bool hasBest = pass.buyType == static_cast<int>(BuyType::Ultimate);
  const bool isPaying = !pass.isPurchase && BattlePassModel::AwaitsPayment(Model().ActivityId());
  timeLeft->SetText(Model().GetActivityLeftTimeString());
  buy->GetNode()->SetActive(Model().IsOnSale() || isPaying);
  upgrade->GetNode()->SetActive(Model().CanShowUltimatePurchase());
  upgradeBonus->SetText(BonusText(Model().BattlePassActiveConfig().UltimateScoreMultiple));
  ticket->SetActive(!hasBest);
  bestTicket->SetActive(hasBest);
  bonus->SetActive(pass.scoreMultiple > 0);
  bonusText->SetText(BonusText(pass.scoreMultiple));
}

void UIBattlePassMainController::ShowLevels() {
  auto& pass = Model().Saved();
  const int count = static_cast<int>(pass.reward.size());
  if (count == levels->Count()) {
    levels->Refresh();
  } else {
    levels->SetCount(count);
    rail->SetRange(1, static_cast<float>(std::max(count, 2)));
  }
  box->SetActive(Model().HasBuyersLine() && !BattlePassUtils::GetCurLoopRewards(pass).empty());
  boxText->SetTerm("ui_battlepass_box", {pass.loopRewardScore});
  boxLock->SetActive(!pass.isPurchase || shownLevel_ < count);
  openBox->GetNode()->SetActive(shownLevel_ == count && BattlePassUtils::BoxesReady(pass) > 0);
}

// The cells are drawn in the order of their levels. The tutorial points at the second of those that the list shows.
void UIBattlePassMainController::ShowLevel(int index, Node* cell) {
  cell->GetOrAdd<BattlePassItem>()->Show(Model(), index, /*isReached=*/index < shownLevel_);
  if (index == TopCellAt(shownLevel_) + 1) PointOut(GuideTargetType::Bp_Reward, cell);
  for (int later = index; later < levels->Count(); ++later)
    if (auto* shown = levels->CellAt(later)) shown->SetLast();
}

// The easiest daily tasks come first, so that one of each type is in sight. Of the challenges one is shown, locked
// until no daily task is left.
void UIBattlePassMainController::ShowTasks() {
  auto& model = Model().Tasks();
  auto cards = OpenCards(model, model.Saved().dailyTask, BattlePassTaskView::Daily);
  std::ranges::stable_sort(cards, {}, [](auto& card) { return card.task->Difficulty; });
  auto challenges = OpenCards(model, model.Saved().challengeTask, BattlePassTaskView::Challenge);
  if (!challenges.empty()) {
    challenges.front().isLocked = !cards.empty();
    cards.push_back(challenges.front());
  }
  for (auto& card : OpenCards(model, model.Saved().fixationTask, BattlePassTaskView::Fixed)) cards.push_back(card);
  tasks.Show(cards);
  renewal->SetText(model.GetActiveTime());
}

// The first cell with something to claim, if the list has left it behind.
std::optional<int> UIBattlePassMainController::FirstRewardAbove() const {
  using enum BattlePassUtils::Line;
  auto& pass = Model().Saved();
  const auto first = std::ranges::find_if(pass.reward, [&](auto& level) {
    return BattlePassUtils::CanClaim(pass, *level, Free) || BattlePassUtils::CanClaim(pass, *level, Buyers);
  });
  const auto index = static_cast<int>(first - pass.reward.begin());
  const auto cellsAbove = std::lround(Lane(levels->Get<ScrollArea>()).Scrolled() / levels->cell->Size().y);
  return first != pass.reward.end() && index < cellsAbove ? std::optional(index) : std::nullopt;
}

// --- Following the score ---

void UIBattlePassMainController::Snap() {
  gaining_.Stop();
  climbing_.Kill();
  shownScore_ = Model().Score();
  shownLevel_ = BattlePassUtils::LevelOf(Model().Saved());
  bar_->Show(Model().Saved(), shownScore_);
  Refresh();
  rail->SetValue(static_cast<float>(shownLevel_));
  levels->ScrollTo(TopCellAt(shownLevel_), 0);
}

void UIBattlePassMainController::OnScore(const BaseEvent& event) {
  const int gain = std::min(event.datas.Get<int>(0), Model().Score());
  if (gain < 1) return Snap();
  gaining_.Stop();
  gaining_ = Run(PlayGain(gain));
}

Task<> UIBattlePassMainController::PlayGain(int gain) {
  shownScore_ = Model().Score();
  co_await FlyPoints(gain);
  co_await bar_->CountUp(&Model(), shownScore_ - gain, shownScore_);
  Climb(BattlePassUtils::LevelAt(Model().Saved(), shownScore_));
}

Task<> UIBattlePassMainController::FlyPoints(int gain) {
  auto& flights = FlyGameObjectManager::Instance();
  const auto target = bar_->Emblem()->Position();
  const int count = std::min(gain, FlyGameObjectManager::kMostIcons);
  const Signal allLanded;
  for (int index = 0; index < count; ++index) {
    auto landed = [=] {
      FlyGameObjectManager::Instance().PlayHintStarsEffect(target, index);
      ShakeManager::Instance().ShakeLight();
      if (index + 1 == count) allLanded.Complete();
    };
    flights.FlyObject(bar_->Emblem(), Vec3(), target, CurveFlight{.seconds = 0.3, .delay = index * 0.1}, landed);
  }
  co_await allLanded;
}

// The rail passes the levels one by one, and each lights up as it is reached.
void UIBattlePassMainController::Climb(int toLevel) {
  if (shownLevel_ == levels->Count()) return;
  const double seconds = std::max(0, toLevel - shownLevel_) * kSecondsALevel;
  auto step = [this](float height) {
    rail->SetValue(height);
    const int level = static_cast<int>(height);
    if (level == shownLevel_) return;
    shownLevel_ = level;
    ShowLevels();
    AudioManager::Instance().PlaySound("sfx_red_point");
    if (auto* cell = levels->CellAt(level - 1)) cell->Get<BattlePassItem>()->Celebrate();
  };
  climbing_.Kill();
  climbing_ = TweenFloat(this, static_cast<float>(shownLevel_), static_cast<float>(toLevel), seconds, step);
  levels->ScrollTo(TopCellAt(toLevel), seconds + kSecondsALevel);
}
