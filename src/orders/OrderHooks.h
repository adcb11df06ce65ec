#pragma once
// OrderHooks are what the orders tell the features above them, and ask of them. Each feature adds its own when it is
// registered.
//   OrderHooks::Instance().onDone += [](const StorageOrderItem& order, OrderStep step, const Vec3& from) { ... };

#include "framework/Hook.h"
#include "orders/Order.h"

// The steps of a hand-in. The first two come in the call that settles it, after the creators were asked for the next
// order. Flown is for pictures alone: it never comes when the player leaves the board before.
enum class OrderStep { BeforeRewards, AfterRewards, Flown };

// What live events show on a card. It is asked for when the card is filled, and then every second.
struct OrderCardInfo {
  std::string_view back = {};  // the card's own picture
  std::vector<ResData> marks;  // what the order pays beside its rewards; there is room for three
  std::string timeLeft;
  // Of an order that is one of a series. It stands in the villager's place.
  struct Series {
    std::string_view window = {};  // opens at a tap; none without a series
    float part = 0;
    std::string text;  // "2/5"
    ResData reward;
  } series;
};

struct OrderHooks : Singleton<OrderHooks> {
  // --- Live events ---
  Hooks<void(StorageOrderItem&, int price)> onMade;  // before it joins the open orders; the price is in coins
  Hooks<void(const StorageOrderItem&, OrderStep, const Vec3& from)> onDone;  // from where its card stands in the world
  Hooks<float(int resource)> rewardFactors;  // multiplied with each other; 0 is no answer
  Hooks<void(const StorageOrderItem&, OrderCardInfo&)> fillCard;
  Hooks<bool(int type)> hidesCards;  // orders of the type get no card now

  // A creator is asked whenever its slot is empty, with the order that was just handed in, from whichever slot, or
  // none. It answers with an order of BaseOrderManager::GenerateOrder, or none.
  using Creator = OrderPtr(const OrderPtr& finished);
  std::map<int, Hooks<Creator>> creators;
  void AddCreator(SlotType::Id slot, Callback<Creator> creator) { creators[slot] += std::move(creator); }

  Hook<std::string(const StorageOrderItem&)> testersNote;  // covers the card

  // --- Village and home screen ---
  Hook<bool()> canBuild;  // the player could pay for something: the strip shows the button of the tasks
};
