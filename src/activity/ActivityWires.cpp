// Every wire between the live events and the rest of the game.
#include "activity/ActivityEntry.h"
#include "activity/ActivityManager.h"
#include "activity/UIActivityPosterController.h"
#include "framework/EventDispatcher.h"
#include "merge/MergeNeighbours.h"
#include "orders/OrderHooks.h"
#include "story/MergeGuideLogic.h"
#include "ui/AutoPopUIManager.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"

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
  AutoPopUIManager::Windows windows{info.mainWindow, UINameConst::UIPopupReward};
  for (auto& poster : info.posters) windows.push_back(poster.path);
  for (auto& popup : info.popups) windows.push_back(popup.path);

  auto& queue = AutoPopUIManager::Instance();
  for (auto& popup : info.popups)
    queue.Add(
        popup.step, [&] { return event.TryPopup(popup.step); }, windows);
  if (!info.owed.step.empty())
    queue.Add(info.owed.step, {&event, &ActivityEntityBase::TryPayOwed}, {UINameConst::UIPopupActivityUnCollectReward});
}

void AddSample(const ActivityEntityBase& event, std::string_view window) {
  WindowSamples::Instance().Add(window, [&event, window] {
    ActivityManager::Instance().StartByHand(ActivityRun::Around(event.Guid(), 24, 72));
    UIManager::Instance().OpenWindow(window);
  });
}

}  // namespace

void ActivityManager::Connect(LiveFeature& feature) {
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
  if (const auto slot = feature.OrderSlot()) orders.creators[*slot] += WhileListening(feature, &LiveFeature::NextOrder);
}

void ActivityManager::Register(ActivityEntityBase& model) {
  if (Find(model.Guid())) return Log::Error("register {0} to config hub repeated.", model.Guid());
  models_.push_back(&model);
  Connect(model);
  AddPopups(model);
  auto& info = model.Info();
  for (auto& entry : info.entries) AddEntry(model, entry);
  for (auto& poster : info.posters) {
    UIActivityPosterController::Serve(poster.path);
    AddSample(model, poster.path);
  }
  if (!info.mainWindow.empty()) AddSample(model, info.mainWindow);
}
