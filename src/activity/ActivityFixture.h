#pragma once
// What tests of live events do and look at, offline and against the server.
//   class WellTest : public Playing<GameTest> { WellTest() { StartEvent("WELL"); } };

#include "activity/ActivityManager.h"
#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "engine/ui/Text.h"
#include "merge/MergeManager.h"
#include "net/GameBIManager.h"
#include "orders/BaseOrderManager.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "testing/GameTest.h"
#include "ui/Entries.h"
#include "ui/UINameConst.h"
#include "ui/guide/Guide.h"

template <class Test> class Playing : public Test {
 protected:
  enum { Coin = ResourceId::Coin, Diamond = ResourceId::Diamond, Energy = ResourceId::Energy };
  static constexpr std::int64_t kHour = 3600, kDay = 24 * kHour;
  static constexpr std::string_view kOwed = UINameConst::UIPopupActivityUnCollectReward;

  static StorageHome& Home() { return StorageManager::Instance().GetStorage<StorageHome>(); }
  // The player gets the level from which on every event is open.
  static void ReachAllEvents() {
    for (auto* event : ActivityManager::Instance().Models())
      Home().level = std::max(Home().level(), FunctionUnlock::GetUnlockValue(event->Info().unlock));
  }
  static int Has(int id) { return UserData::Instance().GetRes(id); }
  static void Gain(int id, int count) { UserData::Instance().AddRes(id, count, {}); }
  // Hands in an order that pays so many coins.
  static void Serve(int coins) {
    auto& orders = BaseOrderManager::Instance();
    const auto order = orders.GenerateOrder({.needs = {101102}, .slot = SlotType::Special, .rewards = {{Coin, coins}}});
    orders.DebugFinishOrderIds.insert(order->id);
    ASSERT_TRUE(orders.FinishOrder(order));
  }

  // A part of an entry by its key; none while it isn't seen.
  static Node* OnEntry(std::string_view key, std::string_view part = {}) {
    const auto entry = Entries().GetDynamicEntry(key);
    return entry && entry->Find(part)->ActiveInScene() ? entry->Find(part).get() : nullptr;
  }
  static std::string TextOf(const Node* node) { return node ? node->Get<Text>()->text : "(not seen)"; }
  std::string TextAt(std::string_view path) const { return TextOf(this->Find(path)); }

  void Tap(Node* button) {
    ASSERT_TRUE(button && button->ActiveInScene());
    Pointer::Press(button);
    this->Pass(1.1);
  }
  void Tap(std::string_view button) { Tap(this->Find(button)); }
  void TakeRewards() {
    ASSERT_TRUE(this->Shows(UINameConst::UIPopupReward));
    Tap("Root/getRward");
    ASSERT_TRUE(this->PassUntil([this] { return !this->Shows(UINameConst::UIPopupReward); }));
    this->Pass(0.6);
  }
  // Writes down what the analytics hear from now on, a line each: game events whose names contain the word, as
  // "CoinrushMission 3", and merge items, as "item 40001 by 51", with a "+" when they are told with the change flag.
  static std::shared_ptr<std::string> Hear(std::string_view word) {
    const auto heard = std::make_shared<std::string>();
    auto& analytics = GameBIManager::Instance();
    analytics.onGameEvent += [heard, word](GameEventType type, auto& data1, auto& data2, auto&) {
      constexpr std::string_view kEvery = "GameEvent";
      const auto name = EnumName(type);
      if (name.find(word) == name.npos) return;
      *heard += Format("{0} {1} {2}\n", {name.substr(kEvery.size()), data1, data2});
    };
    analytics.onMergeEvent += [heard](const MergeEventArgs& event) {
      *heard +=
          Format("item {0} by {1}{2}\n", {event.itemAId, static_cast<int>(event.type), event.isChange ? "+" : ""});
    };
    return heard;
  }
  // With these steps alone still to come.
  static void TurnOnTutorial(const std::vector<int>& steps) {
    for (auto* step : GlobalConfigManager::Instance().GetGuides()) Home().guideFinished.Set(step->Id, step->Id);
    Tutorial().CleanGuideList(steps);
    Tutorial().isOn = true;
  }
  // The id of the step that shows within three seconds, or 0.
  int GuideStep() {
    this->PassUntil([this] { return this->Shows(UINameConst::UIGuidePortrait); }, 3);
    this->Pass(0.6);
    return Tutorial().CurrentConfig() ? Tutorial().CurrentConfig()->Id : 0;
  }
  // From the board, and long enough for a popup.
  void ComeHome() {
    this->GoToBoard();
    this->GoHome();
    this->Pass(1.2);
  }
};
