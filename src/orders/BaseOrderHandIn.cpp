// The hand-in as the player sees it. The model settles everything in its first moment; the rest only shows it, and may
// end anywhere.

#include "app/SettingManager.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "merge/MergeMainController.h"
#include "orders/BaseOrderController.h"
#include "orders/BaseOrderManager.h"
#include "orders/OrderHooks.h"
#include "orders/UIPopupCompleteOrderController.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;
constexpr int kOrderSound = 20;

MergeBoard& Board() { return MergeMainController::Instance()->Board(); }
FlyGameObjectManager& Flights() { return FlyGameObjectManager::Instance(); }

void Deselect(const OrderHandIn& handIn) {
  // A selection elsewhere stays: only a cell whose item has been handed over gives up the focus.
  if (!std::ranges::count(handIn.fromBoard, Board().SelectIndex(), &OrderHandIn::Taken::cell)) return;
  Board().SelectFocus(-1);
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_BORAD_SELECTED_GRID, {std::pair(0, 0), kMain});
}

void FlyReward(const ResData& reward, const Vec3& from, Callback<void()> landed) {
  if (reward.count <= 0) return landed();
  if (!UserData::IsResource(reward.id))
    return Flights().FlyToRewardBox(reward.id, from, {.delay = 0.8, .toScale = 0.7f, .trail = true, .glow = true},
                                    landed);
  const CurrencyFlight how{.seconds = 1, .apart = reward.count < 5 ? 0.1 : 0.06, .icons = 6, .showNum = false};
  Flights().FlyCurrency(reward.id, reward.count, from, how, landed);
}

}  // namespace

void BaseOrderController::OnCompleteButton(BaseOrderArea* card) {
  if (current_ || scrolling_.Running() || card->GetState() != State::Waiting) return;
  const Callback<void()> goOn{this, [this, card = Ref(card), order = card->Order()] {
                                if (Running()) Run(HandIn(card, order));
                              }};
  // The progress may be as old as the last refresh, so the card looks at the board again before
  // fromBag decides whether the player is asked.
  card->RefreshView();
  if (card->Progress().fromBag.empty())
    goOn();
  else
    UIPopupCompleteOrderController::ShowEnsurePopup(card->Progress().fromBag, goOn);
}

Task<> BaseOrderController::HandIn(Ref<BaseOrderArea> card, OrderPtr order) {
  if (current_ || card->Order() != order || card->GetState() != State::Waiting) co_return;  // while the popup asked
  // Set before the first wait, so that a second press meanwhile is refused.
  current_ = card;
  card->SetState(State::HandingIn);
  // ButtonPlace is read for FinishOrder, so the strip must have come to rest.
  co_await ScrollIntoView(card->GetNode());

  const auto handIn = BaseOrderManager::Instance().FinishOrder(order, card->ButtonPlace());
  if (!handIn) {
    // Without a result nothing is staged: the card returns to Waiting, which makes it look at the
    // board again, and the next Update enables the buttons.
    current_ = nullptr;
    card->SetState(State::Waiting);
    co_return;
  }
  // No wait lies between FinishOrder and this line, or a Tick could give the new orders cards
  // while the old one is still there.
  next_.insert(next_.end(), handIn->created.begin(), handIn->created.end());
  auto rewards = handIn->rewards;
  rewards.insert(rewards.end(), handIn->extraRewards.begin(), handIn->extraRewards.end());
  // The model has paid by now, so the rewards are held back until the items have landed.
  // notYetFlying is cleared just before the rewards set out.
  auto notYetFlying = CurrencyGroupManager::Instance().HoldBack(rewards);
  AudioManager::Instance().PlaySound(kOrderSound);
  Deselect(*handIn);
  Tutorial().FinishCurrent(GuideTargetType::Task, order->orgId);

  co_await GuardedTask(FlyItems(card, *handIn));
  notYetFlying = nullptr;
  co_await GuardedTask(FlyRewards(card, *handIn));

  // Leave ends in FollowOrders, which goes on holding next_ back while current_ is set.
  current_ = nullptr;
  Run(Leave(card, /*wasHandedIn=*/true));
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_REWARD_REFRESH);
}

// Each to a cell of its own.
Task<> BaseOrderController::FlyItems(Ref<BaseOrderArea> card, OrderHandIn handIn) {
  std::vector<Ref<BaseOrderCell>> free(card->OrderCells().begin(), card->OrderCells().end());
  std::vector<Signal> flights;
  for (auto [index, id] : handIn.fromBoard) {
    // If three items are taken for one need, the first flies to its cell. The cell then leaves
    // free, so the other two find none and are passed over.
    const auto cell = std::ranges::find_if(free, [item = id](auto& one) { return one->id() == item; });
    if (cell == free.end()) continue;
    // Captures are set in the order written, so number already counts the new signal: the first
    // flight gets 1 and plays its stars with 0.
    const auto land = [target = *cell, landed = flights.emplace_back(), number = std::ssize(flights)] {
      if (target && target->Running()) {
        Flights().PlayHintStarsEffect(target->GetNode()->Position(), static_cast<int>(number) - 1);
        target->PlayShake();
      }
      // Completed even if the cell is gone, or the wait at the end would not finish.
      landed.Complete();
    };
    Flights().FlyFromCell(index, id, Board().IndexToPosition(index), (*cell)->GetNode(), 0.8, land);
    free.erase(cell);
  }
  for (auto& flight : flights) co_await flight;
}

Task<> BaseOrderController::FlyRewards(Ref<BaseOrderArea> card, OrderHandIn handIn) {
  ShakeManager::Instance().ShakeLight();
  AudioManager::Instance().PlaySound("sfx_villager_pleased");
  card->PlayShake();
  std::vector<Signal> flights;
  for (auto& reward : handIn.rewards)
    FlyReward(reward, card->PlaceOf(reward.id), [landed = flights.emplace_back()] { landed.Complete(); });
  // These get no signal, so the card may leave before they land.
  for (auto& reward : handIn.extraRewards) FlyReward(reward, card->PlaceOf(reward.id), {});
  OrderHooks::Instance().onDone(*handIn.order, OrderStep::Flown, card->ButtonPlace());
  for (auto& flight : flights) co_await flight;
}
