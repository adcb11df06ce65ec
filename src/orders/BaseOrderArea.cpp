/*
 * Draws one order on a reusable card and keeps it in step with the board and the live events. Init
 * takes the order and Complete gives it up. In between, SetState and RefreshView share progress_
 * and state_: the model is asked for progress until the hand-in begins, then the last answer stays
 * on show. RefreshMarks redraws what depends on events and time. Both refreshes read order_ while
 * the card is Arriving or Waiting, so Init has to come first.
 */
#include "orders/BaseOrderArea.h"

#include "app/UserData.h"
#include "economy/StoreHooks.h"
#include "engine/scene/Template.h"
#include "framework/pool/GamePool.h"
#include "merge/info/MergeInfoView.h"
#include "merge/info/MergeResourceManager.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderConfigManager.h"
#include "orders/OrderCreators.h"
#include "orders/OrderHooks.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr std::size_t kMostRewards = 2, kMostMarks = 3;
constexpr float kNarrowest = 226, kCellWidth = 86, kTrayEdges = 20, kMarksWidth = 60;

std::vector<ResData> RewardsOf(const StorageOrderItem& order) {
  std::vector<ResData> rewards;
  // The shorter list sets the limit, so neither index runs past its end: three ids with one number
  // give one reward.
  for (std::size_t i = 0; i < std::min({order.rewardIds.size(), order.rewardNums.size(), kMostRewards}); ++i)
    rewards.push_back({order.rewardIds[i], order.rewardNums[i]});
  return rewards;
}

OrderCardInfo InfoOf(const StorageOrderItem& order) {
  OrderCardInfo info;
  OrderHooks::Instance().fillCard(order, info);
  info.marks.resize(std::min(info.marks.size(), kMostMarks));
  return info;
}

BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }

}  // namespace

// --- BaseOrderCell ---

void BaseOrderCell::Show(const OrderProgress::Need& need) {
  auto& items = MergeConfigManager::Instance();
  auto* row = items.GetItemConfig(need.id);
  if (id_ != need.id) {
    id_ = need.id;
    icon->SetSprite(row ? items.mergeIcon(row->Image) : nullptr);
    icon->GetNode()->SetAnchoredPosition({0, row ? static_cast<float>(row->OffsetY) : 0});
    warning->SetActive(false);
  }
  GetNode()->SetActive(row != nullptr);
  count->GetNode()->SetActive(need.count > 1);
  count->SetText(Format("{0}/{1}", {need.have, need.count}));
  done->SetActive(need.IsMet());
  lit->SetActive(need.IsMet());
  shopTip->SetActive(!need.IsMet() && StoreHooks::Instance().hasFlashItem(id_));
  // A met need takes the warning away, and it stays away when the need opens again until
  // SetWarningStatus is called.
  if (need.IsMet()) warning->SetActive(false);
}

void BaseOrderCell::ShowTips() {
  Tutorial().FinishCurrent(GuideTargetType::ClickTaskNeedItem);
  MergeInfoView::Instance().OpenMergeInfo(id_);
}

// --- OrderRewardInfo ---

void OrderRewardInfo::Show(const ResData& reward, float factor) {
  if (id_ != reward.id) {
    id_ = reward.id;
    icon->SetSprite(UserData::GetResourceIcon(reward.id));
  }
  count->SetText(reward.count);
  if (!multiple) return;
  multiple->GetNode()->SetActive(factor > 1);
  multiple->SetText(Format("X{0}", {factor}));
}

// --- BaseOrderArea ---

void BaseOrderArea::PrivateAwake() {
  // onComplete is read at the press, so it may be set after the card has woken, as AddCard does.
  Bind(button, [this] { onComplete(this); });
  Bind(series, &BaseOrderArea::OpenSeries);
}

void BaseOrderArea::Init(OrderPtr order) {
  order_ = std::move(order);
  progress_ = {};
  animator->Play("Normal");
  ShowKind(InfoOf(*order_));
  // ShowKind comes before this, so that ShowMood finds the portrait. RefreshMarks comes after it:
  // a reused card may still be in Leaving, where RefreshMarks returns at once, and FitWidth needs
  // the cells that RefreshView fills.
  SetState(State::Arriving);
  RefreshMarks();
}

void BaseOrderArea::Complete() {
  // The portrait goes back under the name it was spawned with, before a later order overwrites
  // portraitPool_.
  if (portrait_) GamePool::ObjectPoolManager::Instance().DeSpawn(portraitPool_, portrait_->GetNode());
  portrait_ = nullptr;
  order_ = nullptr;
  GetNode()->SetActive(false);
}

void BaseOrderArea::SetState(State state) {
  state_ = state;
  if (state != State::Waiting) arrow->SetActive(false);
  RefreshView();
}

void BaseOrderArea::RefreshView() {
  // Relies on the order of State: Arriving and Waiting are open. From HandingIn on progress_ is
  // frozen, since a new look at the board would miss the items just handed over and the card would
  // turn incomplete.
  const bool staysOpen = state_ <= State::Waiting, wasComplete = progress_.isComplete;
  if (staysOpen) {
    progress_ = Orders().Progress(*order_);
    cells.Show(progress_.needs);
  }
  button->GetNode()->SetActive(progress_.isComplete && staysOpen);
  series->interactable = staysOpen;  // its window would hide the hand-in
  glow->SetActive(progress_.isComplete);
  sparkles->SetActive(progress_.isComplete && (state_ == State::Waiting || state_ == State::HandingIn));
  // Plays on the step from incomplete to complete while Waiting. An order already complete on
  // arrival skips it, because the refresh during Arriving has set isComplete before.
  if (progress_.isComplete && !wasComplete && state_ == State::Waiting) animator->Play("Finish_01");
  ShowMood();
}

void BaseOrderArea::RefreshMarks() {
  if (state_ > State::Waiting) return;
  auto& wallet = UserData::Instance();
  rewards.Show(wallet.AfterExchange(RewardsOf(*order_)), [](OrderRewardInfo& slot, const ResData& reward) {
    slot.Show(reward, Orders().RewardFactor(reward.id));
  });
  const auto info = InfoOf(*order_);
  marks.Show(info.marks);
  FitWidth();
  time->SetActive(!info.timeLeft.empty());
  timeText->SetText(info.timeLeft);

  const auto reward = wallet.InPlaceOf(info.series.reward);
  seriesBar->SetValue(info.series.part);
  seriesText->SetText(info.series.text);
  seriesIcon->SetSprite(reward.id > 0 ? UserData::GetResourceIcon(reward.id) : nullptr);
  seriesCount->SetText(reward.id > 0 ? std::to_string(reward.count) : "");

  const auto note = OrderHooks::Instance().testersNote(*order_);
  testersNote->GetNode()->SetActive(!note.empty());
  testersNote->SetText(note);
}

void BaseOrderArea::RefreshWaringStatus() {
  for (auto& cell : cells)
    cell->SetWarningStatus(!MergeResourceManager::Instance().HaveMergeItem(cell->id(), /*checkBox=*/true));
}

void BaseOrderArea::CheckTaskGuide() {
  if (cells.size() > 0 && !Tutorial().isFinished(GuideTriggerPosition::ClickTaskNeedItem)) Run(GuideToFirstNeed());
}

Task<> BaseOrderArea::GuideToFirstNeed() {
  co_await Seconds(0.2);
  const Ref<Node> first = cells[0].GetNode();
  const auto item = std::to_string(cells[0].id());
  if (!Tutorial().Match(GuideTriggerPosition::ClickTaskNeedItem, item)) co_return;
  Tutorial().RegisterTarget(GuideTargetType::ClickTaskNeedItem, first, {.topLayers = {first}});
  Tutorial().Trigger(GuideTriggerPosition::ClickTaskNeedItem, item);
}

Task<> BaseOrderArea::Play(std::string state) {
  animator->Play(state);
  co_await Seconds(animator->Length(state));
}

// Rewards are searched before marks, so an id found in both takes the place of its reward slot.
// With no rewards at all the card's own position serves.
Vec3 BaseOrderArea::PlaceOf(int reward) const {
  for (auto* shown : {&rewards, &marks})
    for (auto& slot : *shown)
      if (slot->id() == reward) return slot->Place();
  return rewards.size() > 0 ? rewards[0].Place() : GetNode()->Position();
}

void BaseOrderArea::FitWidth() {
  // Three cells without marks need 3 * 86 + 20 = 278, more than 226, so the tray decides. Two
  // cells with marks need 192 against 226 + 60 = 286, so the upper part decides.
  const float above = kNarrowest + (marks.size() > 0 ? kMarksWidth : 0);
  const float onTray = static_cast<float>(cells.size()) * kCellWidth + kTrayEdges;
  GetNode()->SetSize({std::max(above, onTray), GetNode()->Size().y});
}

void BaseOrderArea::ShowKind(const OrderCardInfo& info) {
  seriesWindow_ = info.series.window;
  // A window name makes it a series card, which shows the series button in place of the tray and
  // gets no portrait.
  const bool isSeries = !seriesWindow_.empty();
  back->GetNode()->SetActive(!info.back.empty());
  if (!info.back.empty()) back->SetSprite(info.back);
  tray->SetActive(!isSeries);
  series->GetNode()->SetActive(isSeries);
  if (!isSeries) ShowPortrait();
}

void BaseOrderArea::ShowPortrait() {
  auto& tables = OrderConfigManager::Instance();
  // An unknown head is replaced on the order itself, so the same customer appears when this order
  // gets a card again.
  if (!tables.GetOrderHeadConfig(order_->headId)) order_->headId = DrawCustomer();
  auto* head = tables.GetOrderHeadConfig(order_->headId);
  if (!head) return;
  auto& pools = GamePool::ObjectPoolManager::Instance();
  portraitPool_ = Format(ObjectPoolName::PortraitSpine, {head->SpineName});
  pools.CreatePool(portraitPool_, 1);
  const auto figure = pools.Spawn(portraitPool_);
  if (!figure) return;
  figure->SetParent(person.get(), Node::Reset);
  figure->SetAnchoredPosition({});
  portrait_ = figure->Get<Skeleton>();
}

void BaseOrderArea::ShowMood() {
  if (!portrait_) return;
  const auto mood = OrderConfigManager::Instance().GetSpineName(
      order_->headId, progress_.isComplete ? OrderConfigManager::Happy : OrderConfigManager::Normal);
  // Each refresh of the card comes here, and setting the same loop again would restart it.
  if (portrait_->Current() && portrait_->Current()->name == mood) return;
  portrait_->ResetPose();
  portrait_->Set(mood, true);
}

void BaseOrderArea::OpenSeries() {
  auto& windows = UIManager::Instance();
  if (windows.CanOpen(seriesWindow_)) windows.OpenWindow(seriesWindow_);
}
