// Every wire between the live events and the rest of the game.
#include "activity/ActivityEntry.h"
#include "activity/ActivityManager.h"
#include "activity/UIActivityLeaderboardController.h"
#include "activity/UIActivityPosterController.h"
#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "economy/flights/FlyTargets.h"
#include "framework/events/EventDispatcher.h"
#include "merge/MergeManager.h"
#include "merge/MergeNeighbours.h"
#include "orders/OrderHooks.h"
#include "story/MergeGuideLogic.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

// A hook of the feature that answers no, 0 or nothing while the feature doesn't listen.
template <class Method> auto WhileListening(LiveFeature& feature, Method hook) {
  return [&feature, hook](auto&&... args) {
    return feature.IsListening() ? (feature.*hook)(args...) : decltype((feature.*hook)(args...))();
  };
}

void OnWallet(std::string_view event, Callback<void(int, int)> hook) {
  EventDispatcher::Instance().AddEventListener(event, [=](const BaseEvent& told) {
    Guarded(event, [&] { hook(told.datas.Get<int>(0), told.datas.Get<int>(1)); });
  });
}

void ConnectResource(LiveFeature& feature, int resource) {
  using Reason = const ItemChangeReasonArgs&;
  auto change = [&feature](int id, int by, Reason reason) {
    Guarded("resource", [&] { feature.ChangeRes(id, by); });
    GameBIManager::Instance().SendItemChangeEvent(id, by, static_cast<std::uint64_t>(feature.GetRes(id)), reason);
    RefreshBattlePassTasks(by < 0 ? TaskType::Consume : TaskType::GetRes, id, std::abs(by));
  };
  auto add = [=](int id, int count, Reason reason, bool) { change(id, count, reason); };
  auto consume = [=, &feature](int id, int count, Reason reason) {
    change(id, -std::min(count, feature.GetRes(id)), reason);
  };
  UserData::Instance().RegisterOwner(resource, resource, {{&feature, &LiveFeature::GetRes}, add, consume});
  FlyTargets::Instance().Add(resource, resource, [&feature, resource] { return feature.FlyTarget(resource); });
}

void ConnectItems(LiveFeature& feature, MergeItemType own) {
  auto& board = MergeNeighbours::Instance();
  board.takesItems += [&feature, own](MergeItemType type) { return type == own && feature.IsListening(); };
  board.onItemTaken += [&feature, own](int item, int cell) {
    if (MergeConfigManager::Instance().GetItemConfig(item)->Type == own) feature.OnItemUsed(item, cell);
  };
  SceneHooks::Instance().onTransition += [&feature, own] {
    if (feature.IsOver()) MergeManager::Instance().RemoveAllItemByType(own, MergeBoardEnum::Main);
  };
}

void ConnectProduct(LiveFeature& feature, ShopProductType type) {
  StoreHooks::Instance().deliveries[type] = [&feature](const Purchase& paid) {
    return feature.PrepareDelivery() ? feature.PurchaseSuccess(paid.row) : Delivery::Pending;
  };
}

void AddEntry(ActivityEntityBase& event, const ActivityInfo::Entry& entry) {
  Entries().Add({.key = std::string(entry.key),
                 .place = entry.place,
                 .path = [&entry] { return std::string(entry.path); },
                 .type = &TypeOf<ActivityEntry>(),
                 .canCreate = [&] { return ActivityEntry::StateOf(event, entry).isShown; }});
  if (entry.place != EntryPlace::Strip || entry.guide == GuideTargetType::None) return;
  MergeGuideLogic::Instance().checks += [&] {  // the step's position has the number of its target
    return event.IsOpenForPlayer() &&
           MergeGuideLogic::CheckEntry(entry.key, static_cast<GuideTriggerPosition>(entry.guide));
  };
}

// A step of the queue lasts while any window is open to which its first may lead.
void AddPopups(ActivityEntityBase& event) {
  auto& info = event.Info();
  AutoPopUIManager::Windows windows{info.mainWindow, info.leaderboard, UINameConst::UIPopupReward};
  for (auto& poster : info.posters) windows.push_back(poster.path);
  for (auto& popup : info.popups) windows.push_back(popup.path);

  auto& queue = AutoPopUIManager::Instance();
  for (auto& popup : info.popups)
    queue.Add(
        popup.step, [&] { return event.TryPopup(popup.step); }, windows);
  if (!info.owed.step.empty())
    queue.Add(info.owed.step, {&event, &ActivityEntityBase::TryPayOwed}, {UINameConst::UIPopupActivityUnCollectReward});
}

// One controller serves windows of many names.
void Serve(std::string_view window, const ComponentType& controller) {
  UIWindows::Register(std::string(window.substr(window.rfind('/') + 1)) + "Controller", controller);
}

void AddSample(const ActivityEntityBase& event, std::string_view window) {
  WindowSamples::Instance().Add(window, [&event, window] {
    ActivityManager::Instance().StartByHand(ActivityRun::Around(event.Guid(), 24, 72));
    UIManager::Instance().OpenWindow(window);
  });
}

}  // namespace

void ActivityManager::Connect(LiveFeature& feature, const Belongings& owns) {
  onSecond_ += {&feature, &LiveFeature::OnSecond};

  OnWallet(EventEnum::AddCoin,
           [hook = WhileListening(feature, &LiveFeature::OnCoins)](int count, int) { hook(count); });
  OnWallet(EventEnum::AddRes, WhileListening(feature, &LiveFeature::OnGained));
  OnWallet(EventEnum::ConsumeRes, WhileListening(feature, &LiveFeature::OnSpent));

  auto& board = MergeNeighbours::Instance();
  board.onPaidTap += WhileListening(feature, &LiveFeature::OnPaidTap);
  board.isCollected += WhileListening(feature, &LiveFeature::WantsItem);

  auto& orders = OrderHooks::Instance();
  orders.onMade += {&feature, &LiveFeature::OnOrderMade};
  orders.onDone += WhileListening(feature, &LiveFeature::OnOrderDone);
  orders.rewardFactors += WhileListening(feature, &LiveFeature::RewardFactor);
  orders.fillCard += WhileListening(feature, &LiveFeature::FillCard);

  if (owns.orderSlot) orders.creators[*owns.orderSlot] += WhileListening(feature, &LiveFeature::NextOrder);
  if (owns.itemType) ConnectItems(feature, *owns.itemType);
  for (int resource : owns.resources) ConnectResource(feature, resource);
  for (auto type : owns.products) ConnectProduct(feature, type);
  feature.AddDebugRows();
}

void ActivityManager::Register(ActivityEntityBase& model) {
  if (Find(model.Guid())) return Log::Error("register {0} to config hub repeated.", model.Guid());
  models_.push_back(&model);
  auto& info = model.Info();
  Connect(model, info.owns);
  AddPopups(model);
  for (auto& entry : info.entries) AddEntry(model, entry);
  for (auto& poster : info.posters) {
    Serve(poster.path, TypeOf<UIActivityPosterController>());
    AddSample(model, poster.path);
  }
  if (!info.leaderboard.empty()) Serve(info.leaderboard, TypeOf<UIActivityLeaderboardController>());
  for (auto window : {info.mainWindow, info.leaderboard})
    if (!window.empty()) AddSample(model, window);
}
