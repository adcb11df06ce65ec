/*
 * Fills the windows of the pass from its model and turns taps into calls on that model. Closing a
 * task list collects its points and opens the points window, which sends the score event as it
 * closes and may lead on to the list of new tasks. The tiers, the upgrade and the end offer begin
 * payments through Sell and listen for the purchase event to close. A window that leads on must
 * fetch what it still needs before it closes, as closing may destroy it.
 */
#include "activity/battlepass/BattlePassPopups.h"

#include "app/audio/AudioManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/ui/Groups.h"
#include "net/GameBIManager.h"
#include "ui/UIManager.h"

namespace {

using Card = BattlePassTaskView::Card;

// Makes a grid as high as its cells need, up to the height that the template gives it.
void ShrinkToCells(Node& grid, std::size_t cells) {
  // The height is written back to the grid itself, so the template's height is the limit only for
  // the first call; a later call can shrink the grid further but never let it grow.
  auto& layout = *grid.Find("Viewport/Content")->Get<GridGroup>();
  const auto step = layout.cell + layout.spacing;
  // The last column needs no spacing after it, so one spacing is added to the width first. With a
  // width of 320, cells of 100 and spacing of 10, that is 330 / 110 = 3 columns; without it, only
  // 2 would be counted.
  const float columns = std::floor((grid.Size().x + layout.spacing.x) / step.x);
  // Four cells in 3 columns take 2 rows, and an empty list still keeps the height of one.
  const float rows = std::max(1.0f, std::ceil(static_cast<float>(cells) / columns));
  // Each step includes a spacing, and the one after the last row is taken off again.
  const float height = layout.top + rows * step.y - layout.spacing.y + layout.bottom;
  grid.SetSize({grid.Size().x, std::min(grid.Size().y, height)});
}

Card CardOf(const BattlePass::BattlePassTask& task, int count) {
  Card card{.task = &task, .count = count};
  // The order matters: a difficulty above kChallenge passes both tests, and the second must have
  // the last word.
  if (task.Difficulty > BattlePass::kHardestDaily) card.type = BattlePassTaskView::Challenge;
  if (task.Difficulty > BattlePass::kChallenge) card.type = BattlePassTaskView::Fixed;
  return card;
}

}  // namespace

// --- Tasks ---

// The points are added here, in the step that strikes their tasks. The next window only tells of them.
void UIPopupBattlePassRefreshController::ClickUIMask() {
  if (!canClickMask) return;
  // Cleared before anything else, so that a second tap during the closing can't collect again.
  canClickMask = false;
  // Taken as a local, because the window's own members must not be touched after it has been
  // closed below.
  auto& model = Model();
  auto& tasks = model.Tasks().Saved();
  // Only a list of finished tasks leads on to new ones, and the two times are compared before
  // Collect can change the record.
  const bool newTasksFollow = type_ == BpTaskOpenType::Complete && tasks.getRewardTime != tasks.refreshTime;
  const int points = ListsPoints() ? model.Tasks().Collect() : 0;
  CloseWindowWithinUIMgr(/*destroy=*/true);
  // With no points to tell of, the chain ends here.
  if (points > 0) model.Open(model.Edition().windows.score, {points, newTasksFollow});
}

void UIPopupBattlePassRefreshController::Connect() {
  Bind(close, &UIPopupBattlePassRefreshController::ClickUIMask);
  Bind(button, &UIPopupBattlePassRefreshController::ClickUIMask);
}

void UIPopupBattlePassRefreshController::Show(const Args& args) {
  type_ = args.Get<BpTaskOpenType>(0);
  const bool isNew = type_ == BpTaskOpenType::NewTask;
  const auto listed = isNew ? NewCards() : CompleteCards();
  newHeader->SetActive(isNew);
  completeHeader->SetActive(!isNew);
  buttonText->SetText(ListsPoints() ? "&key.UI_button_claim" : "&key.UI_button_ok");
  cards.Show(listed);
  ShrinkToCells(*list, listed.size());
  // The event carries three task ids, so a shorter list is not reported.
  if (!isNew || listed.size() < 3) return;
  auto idAt = [&](std::size_t index) { return std::to_string(listed[index].task->Id); };
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpTaskRefrash, idAt(0), idAt(1), idAt(2));
}

std::vector<Card> UIPopupBattlePassRefreshController::NewCards() const {
  std::vector<Card> listed;
  // A saved task whose row is no longer in the tables is left out of the list.
  for (auto& task : Model().Tasks().Saved().dailyTask.taskInfos)
    if (auto* row = Model().Tasks().RowOf(task->id)) listed.push_back(CardOf(*row, task->totalNum));
  return listed;
}

std::vector<Card> UIPopupBattlePassRefreshController::CompleteCards() const {
  std::vector<Card> listed;
  // A finished task shows its goal as its count, such as 3 of 3, and not the count in the save.
  for (auto* row : Model().Tasks().Waiting()) listed.push_back(CardOf(*row, row->Number));
  return listed;
}

// A new task may be done before its list is seen.
bool UIPopupBattlePassRefreshController::ListsPoints() const {
  // Done but not yet shown means that the points are still to be collected. ClickUIMask asks
  // again, so a task that is finished while the list is open is collected as well.
  auto waits = [](auto& task) { return task->isComplete && !task->isShow; };
  return type_ == BpTaskOpenType::Complete || std::ranges::any_of(Model().Tasks().Saved().dailyTask.taskInfos, waits);
}

// --- Points ---

void UIBattlePassRewardController::ClickUIMask() {
  if (!canClickMask) return;
  canClickMask = false;
  auto& model = Model();
  // Both parts are settled before the closing, since newTasksFollow_ goes with the window. While
  // the main window is open, the list does not come up over it.
  const bool opensList = newTasksFollow_ && !UIManager::Instance().GetOpenedWindowByPath(Edition().windows.main);
  CloseWindowWithinUIMgr(/*destroy=*/true);
  if (opensList) model.Open(model.Edition().windows.taskList, {BpTaskOpenType::NewTask});
}

void UIBattlePassRewardController::Connect() {
  // Show plays a sound of its own instead.
  isPlayDefaultAudio = false;
  Bind(close, &UIBattlePassRewardController::ClickUIMask);
  // Sent on closing, so that whoever shows the points begins when this window is out of the way.
  // The model has had them since the list was closed.
  WhenClosed(
      {this, [this] { EventDispatcher::Instance().DispatchEventImmediately(Edition().events.score, {points_}); }});
}

void UIBattlePassRewardController::Show(const Args& args) {
  points_ = args.Get<int>(0);
  newTasksFollow_ = args.Get<bool>(1);
  points->SetText(points_);
  AudioManager::Instance().PlaySound("sfx_reward");
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpScorePop, std::to_string(points_));
}

// --- The tiers ---

void BattlePassPerkView::Show(const ResData& perk) {
  // Bonus and points are not goods that an item could show, so they get the emblem and a caption
  // in its place.
  const bool isBonus = perk.id == BattlePass::kBonus;
  const bool isGoods = !isBonus && perk.id != BattlePass::kPoints;
  goods->SetActive(isGoods);
  emblem->SetActive(!isGoods);
  caption->GetNode()->SetActive(!isGoods);
  if (isGoods) goods->GetOrAdd<CommonRewardItem>()->Show(perk);
  // The item is asked for the reward it ended up with, which is why its Show must come before
  // this.
  const auto shown = isGoods ? goods->Get<CommonRewardItem>()->Reward() : perk;
  amount->SetText(isBonus ? BonusText(perk.count) : CommonRewardItem::CountText(shown));
  caption->SetText(isBonus ? "&key.ui_battlepass_bonus" : "&key.ui_battlepass_points");
}

void BattlePassBuyGroup::Show(BattlePassModel& pass, BuyType tier) {
  const int shopId = pass.GetShopId(tier);
  // A tier without a product has the id -1, finds no row in the shop table and is hidden.
  GetNode()->SetActive(GlobalConfigManager::Instance().GetTableShopByID(shopId) != nullptr);
  perks.Show(BattlePassModel::PerksOf(pass.BattlePassActiveConfig(), tier));
  PriceLabel::Show(price, shopId);
  Bind(buy, [&pass, shopId] {
    // Asked at the tap and not when binding, because the pass may have been bought since the
    // window was filled.
    if (!pass.IsPurchase()) pass.Sell(shopId, {.source = std::string(pass.Edition().sources.tier)});
  });
}

void UIPopupBattlePassBuyNew::Connect() {
  BindClose(close);
  Listen(Edition().events.purchase, [this] { AnimCloseWindow(); });
}

void UIPopupBattlePassBuyNew::Show(const Args& args) {
  golden->GetOrAdd<BattlePassBuyGroup>()->Show(Model(), BuyType::Golden);
  ultimate->GetOrAdd<BattlePassBuyGroup>()->Show(Model(), BuyType::Ultimate);
  // A caller that names no source, such as the extra panel, is counted as the usual one.
  Model().CountOffer(args.Get<int>(0, BattlePassSource::kUsual));
  // Comes after the groups have been added, since TellOfPayment fetches them without adding any.
  // It is repeated because a payment may begin or be settled while the window is open.
  Every(1, &UIPopupBattlePassBuyNew::TellOfPayment);
}

void UIPopupBattlePassBuyNew::TellOfPayment() {
  const bool awaitsPayment = BattlePassModel::AwaitsPayment(Model().ActivityId());
  text->SetTerm(awaitsPayment ? "UI_purchase_deferred" : "ui_battlepass_tiers_desc");
  for (auto* tier : {golden.get(), ultimate.get()}) tier->Get<BattlePassBuyGroup>()->ColorPrice(!awaitsPayment);
}

// --- The upgrade ---

void UIPopupBattlePassBuyNewUltimate::Connect() {
  BindClose(close);
  Bind(buy, [this] {
    Model().Sell(Model().BattlePassActiveConfig().UltimateShopId, {.source = std::string(Edition().sources.upgrade)});
  });
  Listen(Edition().events.purchase, [this] { AnimCloseWindow(); });
}

void UIPopupBattlePassBuyNewUltimate::Show(const Args&) {
  auto& config = Model().BattlePassActiveConfig();
  // A step of 2 is shown as "+2".
  skipped->SetText("+" + std::to_string(config.UltimateSkipStep));
  bonus->SetText(BonusText(config.UltimateScoreMultiple));
  PriceLabel::Show(price, config.UltimateShopId);
}

// --- After the end ---

void UIPopupBattlePassEndBuyController::Connect() {
  Bind(close, &UIPopupBattlePassEndBuyController::Leave);
  Bind(receive, &UIPopupBattlePassEndBuyController::Leave);
  Bind(buy, [this] {
    // The offer is for the run that Show was given, so that run goes along with the payment. It is
    // read at the tap, after Show has set it.
    Model().Sell(Model().EndBuyShopId(), {.source = std::string(Edition().sources.endBuy), .activityId = activityId_});
  });
  Listen(Edition().events.purchase, [this] { OnPurchase(); });
}

void UIPopupBattlePassEndBuyController::Show(const Args& args) {
  activityId_ = args.Get<std::string>(0);
  type_ = args.Get<EndBuyOpenType>(1);
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpEndBuyPop);
  const bool isOffer = type_ == EndBuyOpenType::EndBuy;
  buy->GetNode()->SetActive(isOffer);
  receive->GetNode()->SetActive(!isOffer);
  PriceLabel::Show(price, Model().EndBuyShopId());
  if (isOffer)
    Every(1, &UIPopupBattlePassEndBuyController::TellOfPayment);
  else
    text->SetTerm("ui_battlepass_end_reward");
  // An offer lists what a purchase would bring, and the other kind what is owed anyway. If the
  // record is gone, the list is not filled.
  if (auto* pass = Model().RecordOf(activityId_))
    rewards.Show(isOffer ? BattlePassUtils::DueToBuyer(*pass) : BattlePassUtils::Due(*pass));
  ShrinkToCells(*list, rewards.size());
}

void UIPopupBattlePassEndBuyController::TellOfPayment() {
  const bool awaitsPayment = BattlePassModel::AwaitsPayment(activityId_);
  // Once the payment is settled either way, the next tick brings back the usual text and the
  // colour of the price.
  text->SetTerm(awaitsPayment ? "UI_purchase_deferred" : "ui_battlepass_end_desc", {BattlePassModel::kEndBuyEnergy});
  PriceLabel::ColorButton(*price, !awaitsPayment);
}

void UIPopupBattlePassEndBuyController::Leave() {
  // The callback runs when the window may be gone, so it copies the run and the type and holds the
  // model instead of the window. Each way out goes through here, so that leaving an offer also
  // tells the model that it was declined.
  AnimCloseWindow({&Model(), [&model = Model(), activityId = activityId_, type = type_] {
                     if (type == EndBuyOpenType::EndBuy)
                       model.DeclineEndBuy(activityId);
                     else
                       model.PayWhatIsLeft(activityId);
                   }});
}

// The payment may be a late one for another run.
void UIPopupBattlePassEndBuyController::OnPurchase() {
  auto* pass = Model().RecordOf(activityId_);
  // It stays open until its own run is both bought and paid out. If the record is gone there is
  // nothing left to wait for, and it closes too.
  if (pass && !(pass->isPurchase && pass->isGetAllReward)) return;
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventBpEndBuyBuySuccess);
  AnimCloseWindow();
}

// --- More days ---

void UIPopupBattlePassAddDayController::Show(const Args& args) {
  const int shopId = args.Get<int>(0);
  BindClose(close);
  BindClose(decline);
  // Where the product can't be sold, only the two ways out remain.
  buy->GetNode()->SetActive(BattlePassModel::IsSold(shopId));
  PriceLabel::Show(price, shopId);
  Bind(buy, [this, shopId] { Model().Sell(shopId, {.source = std::string(Edition().sources.tier)}); });
}
