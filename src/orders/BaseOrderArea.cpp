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
#include "sdk/ConfigurationController.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr std::size_t kMostRewards = 2, kMostMarks = 3;
constexpr float kNarrowest = 226, kCellWidth = 86, kTrayEdges = 20, kMarksWidth = 60;

// The cards of live events. One with a window is one of a series, and shows its progress in the villager's place.
struct SpecialKind {
  int type;
  std::string_view back, window = {};
};
constexpr SpecialKind kSpecialKinds[] = {
    {OrderType::LimitTime, "OrderCards/limited_time_order_card"},
    {OrderType::LimitLine, "OrderCards/order_line_card", UINameConst::UIPopupLimitOrderLine},
    {OrderType::CrazeOrder, "OrderCards/craze_order_card", UINameConst::UICrazeOrderMain},
};

const SpecialKind* KindOf(const StorageOrderItem& order) {
  auto* found = std::ranges::find(kSpecialKinds, order.type(), &SpecialKind::type);
  return found != std::end(kSpecialKinds) ? found : nullptr;
}

std::vector<ResData> Amounts(const StorageList<int>& ids, const StorageList<int>& counts, std::size_t most) {
  std::vector<ResData> amounts;
  for (std::size_t i = 0; i < std::min({ids.size(), counts.size(), most}); ++i) amounts.push_back({ids[i], counts[i]});
  return amounts;
}

BaseOrderManager& Orders() { return BaseOrderManager::Instance(); }

}  // namespace

// --- BaseOrderCell ---

void BaseOrderCell::Show(const OrderProgress::Need& need) {
  auto& items = MergeConfigManager::Instance();
  auto* row = items.GetItemConfig(need.id);
  if (std::exchange(id_, need.id) != need.id) {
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
  if (need.IsMet()) warning->SetActive(false);
}

void BaseOrderCell::ShowTips() {
  Tutorial().FinishCurrent(GuideTargetType::ClickTaskNeedItem);
  MergeInfoView::Instance().OpenMergeInfo(id_);
}

// --- OrderRewardInfo ---

void OrderRewardInfo::Show(const ResData& reward, float factor) {
  if (std::exchange(id_, reward.id) != reward.id) icon->SetSprite(UserData::GetResourceIcon(reward.id));
  count->SetText(reward.count);
  if (!multiple) return;
  multiple->GetNode()->SetActive(factor > 1);
  multiple->SetText(Format("X{0}", {factor}));
}

// --- BaseOrderArea ---

void BaseOrderArea::PrivateAwake() {
  Bind(button, [this] { onComplete(this); });
  Bind(series, &BaseOrderArea::OpenSeries);
}

void BaseOrderArea::Init(OrderPtr order) {
  order_ = std::move(order);
  progress_ = {};
  animator->Play("Normal");
  ShowKind();
  SetState(State::Arriving);
  RefreshMarks();
}

void BaseOrderArea::Complete() {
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
  const bool staysOpen = state_ <= State::Waiting, wasComplete = progress_.isComplete;
  if (staysOpen) {
    progress_ = Orders().Progress(*order_);
    cells.Show(progress_.needs);
  }
  button->GetNode()->SetActive(progress_.isComplete && staysOpen);
  glow->SetActive(progress_.isComplete);
  sparkles->SetActive(progress_.isComplete && (state_ == State::Waiting || state_ == State::HandingIn));
  if (progress_.isComplete && !wasComplete && state_ == State::Waiting) animator->Play("Finish_01");
  ShowMood();
}

void BaseOrderArea::RefreshMarks() {
  if (state_ > State::Waiting) return;
  rewards.Show(
      Amounts(order_->rewardIds, order_->rewardNums, kMostRewards),
      [](OrderRewardInfo& slot, const ResData& reward) { slot.Show(reward, Orders().RewardFactor(reward.id)); });
  OrderCardInfo info;
  if (order_->type == OrderType::LimitTime) info.marks = Amounts(order_->extraRewardIds, order_->extraRewardNums, 1);
  OrderHooks::Instance().fillCard(*order_, info);
  info.marks.resize(std::min(info.marks.size(), kMostMarks));
  marks.Show(info.marks);
  FitWidth();
  time->SetActive(!info.timeLeft.empty());
  timeText->SetText(info.timeLeft);

  auto& reward = info.series.reward;
  seriesBar->SetValue(info.series.part);
  seriesText->SetText(info.series.text);
  seriesIcon->SetSprite(reward.id > 0 ? UserData::GetResourceIcon(reward.id) : nullptr);
  seriesCount->SetText(reward.id > 0 ? std::to_string(reward.count) : "");
  ShowDebugInfo();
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

Vec3 BaseOrderArea::PlaceOf(int reward) const {
  for (auto* shown : {&rewards, &marks})
    for (auto& slot : *shown)
      if (slot->id() == reward) return slot->Place();
  return rewards.size() > 0 ? rewards[0].Place() : GetNode()->Position();
}

void BaseOrderArea::FitWidth() {
  const float above = kNarrowest + (marks.size() > 0 ? kMarksWidth : 0);
  const float onTray = static_cast<float>(cells.size()) * kCellWidth + kTrayEdges;
  GetNode()->SetSize({std::max(above, onTray), GetNode()->Size().y});
}

void BaseOrderArea::ShowKind() {
  auto* kind = KindOf(*order_);
  const bool isSeries = kind && !kind->window.empty();
  back->GetNode()->SetActive(kind != nullptr);
  if (kind) back->SetSprite(kind->back);
  tray->SetActive(!isSeries);
  series->GetNode()->SetActive(isSeries);
  if (!isSeries) ShowPortrait();
}

void BaseOrderArea::ShowPortrait() {
  auto& tables = OrderConfigManager::Instance();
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
  if (portrait_->Current() && portrait_->Current()->name == mood) return;
  portrait_->ResetPose();
  portrait_->Set(mood, true);
}

void BaseOrderArea::ShowDebugInfo() {
  const bool isShown =
      Orders().IsOpenDebugModule && ConfigurationController::Instance().version != VersionStatus::RELEASE;
  debugInfo->GetNode()->SetActive(isShown);
  if (!isShown) return;
  // Fixed, random 1 to 5, recycling, free; below them "reward" and "item".
  std::map<int, std::string> kinds{{OrderType::Fix, "固定"},     {OrderType::Random1, "随1"},
                                   {OrderType::Random2, "随2"},  {OrderType::Random3, "随3"},
                                   {OrderType::Random4, "随4"},  {OrderType::Random5, "随5"},
                                   {OrderType::Random6, "回收"}, {OrderType::Free, "免费"}};
  auto text = Format("ID:{0} Type: {1}  Slot:{2}\n", {order_->id, kinds[order_->type], order_->slot});
  for (int i = 0; auto& reward : Amounts(order_->rewardIds, order_->rewardNums, SIZE_MAX))
    text += Format("奖励{0}: I:{1}  N:{2}\n", {i++, reward.id, reward.count});
  for (int i = 0; int item : order_->needItemIds) text += Format("物品{0}: R:{1}\n", {i++, item});
  debugInfo->SetText(text);
}

void BaseOrderArea::OpenSeries() {
  auto& windows = UIManager::Instance();
  if (const auto window = KindOf(*order_)->window; windows.CanOpen(window)) windows.OpenWindow(window);
}
