// Every wire between the live events and the rest of the game.
#include "activity/ActivityEntry.h"
#include "activity/ActivityManager.h"
#include "activity/UIActivityLeaderboardController.h"
#include "activity/UIActivityPosterController.h"
#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "economy/flights/FlyTargets.h"
#include "framework/events/EventDispatcher.h"
#include "merge/MergeNeighbours.h"
#include "orders/OrderHooks.h"
#include "story/MergeGuideLogic.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

// A hook of the feature that answers no, 0 or nothing while the feature doesn't listen, and when it has gone.
template <class Method> auto WhileListening(LiveFeature& feature, Method hook) {
  return [feature = Ref<LiveFeature>(&feature), hook](auto&&... args) {
    using Answer = decltype((feature.get()->*hook)(args...));
    // The reference is tested first, since asking a feature that has gone whether it listens would
    // be a call on null. For a hook that returns void, Answer() is void() and does nothing.
    return feature && feature->IsListening() ? (feature.get()->*hook)(args...) : Answer();
  };
}

void OnWallet(std::string_view event, Callback<void(int, int)> hook) {
  // The listener outlives this call, so it copies the hook. Of the event's name it copies only the
  // view, whose characters must stay alive as long as the listener.
  EventDispatcher::Instance().AddEventListener(event, [=](const BaseEvent& told) {
    Guarded(event, [&] { hook(told.datas.Get<int>(0), told.datas.Get<int>(1)); });
  });
}

void ConnectResource(LiveFeature& feature, int resource) {
  using Reason = const ItemChangeReasonArgs&;
  auto change = [&feature](int id, int by, Reason reason) {
    Guarded("resource", [&] { feature.ChangeRes(id, by, reason); });
    // Sent after the change, so that GetRes gives the new amount and not the old one.
    GameBIManager::Instance().SendItemChangeEvent(id, by, static_cast<std::uint64_t>(feature.GetRes(id)), reason);
    // The sign picks the kind of task and the count is told without it: a change of -5 counts as 5
    // consumed.
    RefreshBattlePassTasks(by < 0 ? TaskType::Consume : TaskType::GetRes, id, std::abs(by));
  };
  auto add = [=](int id, int count, Reason reason, bool) { change(id, count, reason); };
  // The feature is named apart because [=] alone would try to copy the object behind the
  // reference.
  auto consume = [=, &feature](int id, int count, Reason reason) {
    // Takes no more than there is, which keeps the amount from falling below 0: with 3 left, a
    // request for 5 becomes a change of -3.
    change(id, -std::min(count, feature.GetRes(id)), reason);
  };
  UserData::Instance().RegisterOwner(resource, resource, {{&feature, &LiveFeature::GetRes}, add, consume});
  FlyTargets::Instance().Add(resource, resource, [&feature, resource] { return feature.FlyTarget(resource); });
}

void ConnectItems(LiveFeature& feature, MergeItemType own) {
  auto& board = MergeNeighbours::Instance();
  board.takesItems += [&feature, own](MergeItemType type) { return type == own && feature.IsListening(); };
  board.onItemTaken += [&feature, own](int item, int cell) {
    // The board tells of items of other types too, so the type is looked up here. The config is
    // used unchecked: the item must have one.
    if (MergeConfigManager::Instance().GetItemConfig(item)->Type == own) feature.OnItemUsed(item, cell);
  };
}

void ConnectProduct(LiveFeature& feature, ShopProductType type) {
  auto& store = StoreHooks::Instance();
  // Assigned, not added: a product type has one deliverer, and a second feature with the same type
  // would replace the first. The purchase comes by value because PrepareDelivery may alter it, and
  // PurchaseSuccess must see it altered.
  store.deliveries[type] = [&feature](Purchase purchase) {
    const bool isPrepared = feature.PrepareDelivery(purchase);
    return isPrepared ? feature.PurchaseSuccess(purchase) : Delivery::Pending;
  };
  store.onFailed += [&feature, type](const Purchase& purchase) {
    if (purchase.row.ProductType == type) feature.PurchaseFailed(purchase);
  };
}

// The orders of a slot have its number as their type.
void ConnectOrderSlot(LiveFeature& feature, int slot) {
  auto& orders = OrderHooks::Instance();
  orders.creators[slot] += WhileListening(feature, &LiveFeature::NextOrder);
  // Asked about cards of other slots too, for which the answer is false. ShowsOrder is called
  // without WhileListening, so by default the card is hidden while the feature doesn't listen.
  orders.hidesCards += [&feature, slot](int type) { return type == slot && !feature.ShowsOrder(); };
}

void AddEntry(ActivityEntityBase& event, const ActivityInfo::Entry& entry) {
  // The lambdas keep references to the event and to its entry, so both must live, unmoved, as long
  // as the entry is listed.
  Entries().Add({.key = std::string(entry.key),
                 .place = entry.place,
                 .path = [&] { return event.PathOf(entry.path); },
                 .type = entry.type ? entry.type : &TypeOf<ActivityEntry>(),
                 .canCreate = [&] { return ActivityEntry::StateOf(event, entry).isShown; }});
  if (entry.place != EntryPlace::Strip || entry.guide == GuideTargetType::None) return;
  // An event that isn't open ends the check before CheckEntryGuide runs.
  MergeGuideLogic::Instance().checks += [&] { return event.IsOpenForPlayer() && event.CheckEntryGuide(entry); };
}

void AddPopups(ActivityEntityBase& event) {
  auto& info = event.Info();
  auto& queue = AutoPopUIManager::Instance();
  // The loop variable must stay a reference: the lambda runs later and reads popup.step then, from
  // the event's info. A copy would be gone by that time.
  for (auto& popup : info.popups) queue.Add(popup.step, [&] { return event.TryPopup(popup.step); });
  if (!info.owed.step.empty()) queue.Add(info.owed.step, [&] { return event.TryEnd(); });
}

void AddSample(const ActivityEntityBase& event, std::string_view window) {
  WindowSamples::Instance().Add(window, [&event, window] {
    // The run is started before the window opens, so that the sample can be shown when no run is
    // going on.
    ActivityManager::Instance().StartByHand(ActivityRun::Around(event.Guid(), 24, 72));
    event.Open(window);
  });
}

}  // namespace

void ActivityManager::Connect(LiveFeature& feature, const Belongings& owns) {
  // Hooks bound directly, as here, are called at any time; those in WhileListening are silent
  // while the feature doesn't listen. Which way a hook is bound must agree with the "always" notes
  // in LiveFeature.h.
  onSecond_ += {&feature, &LiveFeature::OnSecond};

  // OnCoins takes the count alone, so this lambda drops the second number that OnWallet passes.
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

  StoreHooks::Instance().addCells += {&feature, &LiveFeature::AddShopCells};

  if (owns.orderSlot) ConnectOrderSlot(feature, *owns.orderSlot);
  if (owns.itemType) ConnectItems(feature, *owns.itemType);
  for (int resource : owns.resources) ConnectResource(feature, resource);
  for (auto type : owns.products) ConnectProduct(feature, type);
  feature.AddDebugRows();
}

void ActivityManager::Register(ActivityEntityBase& model) {
  // Must come before any wiring: the hooks are added to lists, and a model registered twice would
  // hear everything twice.
  if (Find(model.Guid())) return Log::Error("register {0} to config hub repeated.", model.Guid());
  models_.push_back(&model);
  auto& info = model.Info();
  Connect(model, info.owns);
  SceneHooks::Instance().onTransition += {&model, &ActivityEntityBase::ClearItems};
  AddPopups(model);
  for (auto& entry : info.entries) AddEntry(model, entry);
  for (auto& poster : info.posters) {
    ServeWindow<UIActivityPosterController>(poster.path);
    AddSample(model, poster.path);
  }
  if (!info.leaderboard.empty()) ServeWindow<UIActivityLeaderboardController>(info.leaderboard);
  for (auto window : {info.mainWindow, info.leaderboard})
    if (!window.empty()) AddSample(model, window);
}
