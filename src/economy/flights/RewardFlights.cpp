// The flights of amounts: to the currency bar, which counts them, and to the reward box.
#include "app/SettingManager.h"
#include "app/UserData.h"
#include "config/tables/MergeConfigManager.h"
#include "economy/bar/BarLift.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/flights/Flyer.h"
#include "engine/core/Random.h"
#include "engine/draw/Screen.h"
#include "framework/OrderedMap.h"
#include "framework/pool/GamePool.h"
#include "framework/time/CoroutineManager.h"
#include "ui/CommonRewardItem.h"

namespace {

// What a list shows first, in this order.
constexpr std::array<int, 4> kMainResources{ResourceId::Exp, ResourceId::Energy, ResourceId::Coin,
                                            ResourceId::RareDecoCoin};

FlyGameObjectManager& Flights() { return FlyGameObjectManager::Instance(); }

// Turns layout units into world units, so offsets can be written in the scale of the layout.
Vec3 Units(float x, float y) { return Vec3(x, y) / Screen::kUnits; }

void RefreshRewardBox() { EventDispatcher::Instance().DispatchEventImmediately(EventEnum::MERGE_REWARD_REFRESH); }

// A missing node, animator or state is passed over silently, so callers needn't check their
// targets.
void PlayIfThere(const Ref<Node>& node, std::string_view state) {
  if (auto animator = node ? node->Get<Animator>() : nullptr; animator && animator->Has(state)) animator->Play(state);
}

// The icons of one amount on their way. Until the first has landed, the bar doesn't show the amount.
struct Arrival {
  // The hold is taken here, before an icon starts, so the bar can't show the amount ahead of the
  // first landing.
  Arrival(const ResData& amount, int icons, double countSeconds, Callback<void()> landed)
      : amount(amount),
        to(Flights().GetResourcePosition(amount.id)),
        icons(icons),
        countSeconds(countSeconds),
        landed(std::move(landed)),
        hold(CurrencyGroupManager::Instance().HoldBack({amount})),
        lift(BarLift::ForLanding(amount.id)) {}

  // Runs once for each icon, also for one that could not be spawned. With three icons, landing is
  // 0, 1, 2 and the third call is the last; with a single icon, the first call is the last as
  // well.
  void Land() {
    const int landing = landings++;
    const bool isFirst = landing == 0, isLast = landings == icons;
    Flights().PlayHintStarsEffect(to, landing);
    if (UserData::IsResource(amount.id)) {
      auto& bar = CurrencyGroupManager::Instance();
      // The hold ends before UpdateText, which is to count the amount in. Later landings find it
      // already empty, which does no harm.
      hold = nullptr;
      if (lift) lift->Prolong();
      // The first landing hands over the whole amount, not one icon's share. The bar counts up
      // over countSeconds while the other icons arrive.
      if (isFirst) bar.UpdateText(amount.id, amount.count, countSeconds);
      bar.PlayShakeAnim(amount.id);
      ShakeManager::Instance().ShakeLight();
    } else if (isFirst || isLast) {
      RefreshRewardBox();
    }
    if (isLast) landed();
  }

  ResData amount;
  Vec3 to;
  int icons, landings = 0;
  double countSeconds;
  Callback<void()> landed;
  CurrencyGroupManager::Hold hold;
  Ref<BarLift> lift;
};

// Icons that appear around a place, wait for their turn and dip on their way to the bar.
struct Swarm {
  Vec2 spread;  // in layout units, to each side
  double appearApart, seconds;
};

// The player waits for nothing in the game as long as for these.
constexpr Swarm kOverTheHomeScreen{.spread = {100, 50}, .appearApart = 0.08, .seconds = 1.5};
constexpr Swarm kOutOfACell{.spread = {50, 10}, .appearApart = 0.05, .seconds = 1.2};

// Ends a quarter of a second after the last icon has landed. The number of icons is capped at
// kMostIcons, but the Arrival carries the full amount. An amount below one returns before anything
// is held back.
Task<> FlySwarm(ResData amount, Vec3 middle, Swarm swarm) {
  const int icons = std::min(amount.count, FlyGameObjectManager::kMostIcons);
  if (icons < 1) co_return;
  Signal landed;
  // Each launched icon's callback shares the Arrival, which therefore lives until the last of them
  // has landed.
  auto arrival = std::make_shared<Arrival>(amount, icons, 0.7, [landed] { landed.Complete(); });
  for (int i = 0; i < icons; ++i) {
    const auto [x, y] = swarm.spread;
    const auto from = middle + Units(Random::Range(-x, x), Random::Range(-y, y));
    Flyer icon(ObjectPoolName::ResourceItem, amount.id, from);
    if (!icon) {
      // An icon that the pool can't supply counts as landed at once. Without this, landings would
      // never reach icons, the signal would stay open and the flight would never end.
      arrival->Land();
      continue;
    }
    // The dip lies a third to a half of the way across and a little below the start: for a target
    // 3 to the right, between 1 and 1.5 to the right.
    const Vec3 dip{(arrival->to.x - from.x) * Random::Range(1 / 3.f, 0.5f), -Random::Range(0.1f, 0.5f)};
    icon->SetLocalScale(0);
    // Both the delay and the insertion grow with i, so the icons arrive further apart than they
    // appear. Out of a cell, icon i lands about 1.2 + 0.13 * i seconds after the start: the first
    // at 1.2, the fifth at 1.72.
    Sequence motion(icon.Get());
    motion.Append(ScaleTo(icon.Get(), 1, 0.2).SetEase(Ease::OutBack))
        .Insert(0.08 * i, MoveAlong(icon.Get(), {from, from + dip, arrival->to}, swarm.seconds).SetEase(Ease::InQuart))
        .SetDelay(swarm.appearApart * i);
    std::move(icon).Launch(motion, [arrival] { arrival->Land(); });
  }
  // The number stands 30 layout units above the upper edge of the spread: 80 above the middle over
  // the home screen, 40 out of a cell.
  Flights().PlayNumEffect(middle + Units(0, swarm.spread.y + 30), amount);
  co_await landed;
  co_await Seconds(0.25);
}

// Wraps the callback of FlyToRewardBox in a signal, so that a coroutine can wait for the landing.
Task<> FlyItem(int id, Vec3 from, float scale, double delay) {
  Signal landed;
  Flights().FlyToRewardBox(id, from,
                           {.seconds = 0.6,
                            .delay = delay,
                            .fromScale = scale,
                            .toScale = 0.6f,
                            .trail = true,
                            .glow = true,
                            .ease = Ease::InBack},
                           [landed] { landed.Complete(); });
  co_await landed;
}

// --- Lists of amounts ---

struct Waiting {
  ResData amount;
  CurrencyGroupManager::Hold hold;
};

// Takes the entry by value, because the coroutine outlives the list it came from.
Task<> FlyAmount(Waiting waiting, double delay) {
  if (delay > 0) co_await Seconds(delay);
  // FlySwarm takes a hold of its own through its Arrival. If this one stayed, the amount would
  // still be held back after the first icon had landed.
  waiting.hold = nullptr;
  const auto amount = waiting.amount;
  if (!UserData::IsResource(amount.id)) {
    co_await FlyItem(amount.id, {}, 1.4f, 0.4);
    co_return;
  }
  const auto point = FlyTargets::Instance().homeFlyPoint();
  co_await FlySwarm(amount, point ? point->Position() : Vec3(), kOverTheHomeScreen);
}

// One amount for each id, in the order of their first mention. A resource that has no place of its own doesn't fly.
std::vector<Waiting> Gather(const std::vector<ResData>& rewards) {
  // Coin 5, energy 2, coin 3 become coin 8, energy 2, so an id flies once however often it is
  // listed. Sums of zero or less are dropped below.
  OrderedMap<int, int> sums;
  for (auto& reward : rewards)
    if (!UserData::IsResource(reward.id) || FlyTargets::Instance().OwnPlaceOf(reward.id))
      sums[reward.id] += reward.count;
  std::vector<Waiting> gathered;
  for (auto& [id, count] : sums)
    if (count > 0) gathered.push_back({{id, count}, CurrencyGroupManager::Instance().HoldBack({{id, count}})});
  return gathered;
}

// The main resources fly one after the other, each waiting for the one before; the rest overlap.
// From an item, coins and energy, the energy lands first, then the coins, then beforeRest is
// called and the item sets off.
Task<> FlyInWaves(std::vector<Waiting> list, Callback<void()> beforeRest) {
  bool hadFirstWave = false;
  for (const int id : kMainResources) {
    const auto found = std::ranges::find(list, id, [](auto& waiting) { return waiting.amount.id; });
    if (found == list.end()) continue;
    // The amount is moved into the flight before its entry is erased, so the flight doesn't depend
    // on the list. What remains in the list afterwards is the rest.
    auto flight = FlyAmount(std::move(*found), 0);
    list.erase(found);
    co_await flight;
    hadFirstWave = true;
  }
  // Not called when the main resources were everything, and called before the pause, not after it.
  if (!list.empty()) beforeRest();
  if (hadFirstWave) co_await Seconds(0.2);
  // Only the last of the rest is waited for.
  constexpr double kApart = 0.2;  // seconds
  TaskHandle last;
  // Three remaining amounts set off after 0, 0.2 and 0.4 seconds.
  for (std::size_t i = 0; i < list.size(); ++i)
    last = CoroutineManager::Instance().StartCoroutine(FlyAmount(std::move(list[i]), kApart * static_cast<double>(i)));
  co_await last;
  co_await Seconds(0.3);
}

// The flights run side by side. The inner scope ends the input block before landed() is called.
Task<> WithoutTouches(std::vector<Task<>> flights, Callback<void()> landed) {
  {
    InputBlock block;
    co_await All(std::move(flights));
  }
  landed();
}

// On the runner that ends with the visit, so that nothing flies on over the login window.
void StartBatch(std::vector<Task<>> flights, Callback<void()> landed) {
  // With nothing to fly, the callback runs inside the caller's own call, without a coroutine or an
  // input block.
  if (flights.empty()) return landed();
  CoroutineManager::Instance().StartCoroutine(WithoutTouches(std::move(flights), std::move(landed)));
}

}  // namespace

void FlyGameObjectManager::FlyCurrency(int id, int count, Vec3 from, const CurrencyFlight& how, Landed landed) {
  // The smallest of the three wins: a count of 3 flies as 3 icons even when more are asked for.
  // Nothing to fly still calls back.
  const int icons = std::min({count, how.icons, kMostIcons});
  if (icons < 1) return landed();
  // More icons count longer: with seconds 1 and apart 0.1, ten icons give 1.6 seconds and two give
  // 0.8. Few icons with a wide gap could fall below zero, hence the floor.
  const double countSeconds = std::max(0.0, how.seconds + how.apart * (icons - 4));
  auto arrival = std::make_shared<Arrival>(ResData{id, count}, icons, countSeconds, landed);
  for (int i = 0; i < icons; ++i)
    FlyIcon(id, from, arrival->to, {.seconds = how.seconds, .delay = how.apart * i, .trail = how.trail},
            [arrival] { arrival->Land(); });
  if (how.showNum && UserData::IsResource(id))
    if (auto number = PlayNumEffect(from + Units(0, 40), {id, count})) number->SetLocalScale(0.8f);
}

// The target is looked up once and kept by the callback, so the effects play on the node that was
// flown to. Without a target the box is still refreshed and landed is still called.
void FlyGameObjectManager::FlyToRewardBox(int id, Vec3 from, const Flight& how, Landed landed) {
  const auto target = GetItemFlyTarget(id);
  FlyObject(id, from, target, how, [this, target, landed] {
    RefreshRewardBox();
    if (target) {
      PlayHintStarsEffect(target->Position());
      PlayIfThere(target, "shake");
      PlayIfThere(target->Find("Root"), "appear");
    }
    landed();
  });
}

void FlyGameObjectManager::FlyObject(const std::vector<ResData>& rewards, Landed landed, Callback<void()> beforeRest) {
  std::vector<Task<>> flights;
  // Gather runs within this call, so the amounts are held back before the coroutine begins.
  if (auto list = Gather(rewards); !list.empty()) flights.push_back(FlyInWaves(std::move(list), std::move(beforeRest)));
  StartBatch(std::move(flights), landed);
}

// Unlike the list of amounts, the cells all fly at the same time and equal ids are not summed.
void FlyGameObjectManager::FlyObject(const std::vector<Ref<CommonRewardItem>>& cells, Landed landed) {
  std::vector<Task<>> flights;
  int items = 0;
  for (auto& cell : cells) {
    if (!cell) continue;
    // Reward and icon position are read while the cell still shows; the flight takes over from the
    // icon that is then hidden.
    const auto reward = cell->Reward();
    const auto from = cell->IconPosition();
    cell->GetNode()->SetActive(false);
    // The count of items goes up for items alone, so they leave after 0.4, 0.6, 0.8 seconds
    // whatever resources lie between them. Resources start at once.
    flights.push_back(UserData::IsResource(reward.id) ? FlySwarm(reward, from, kOutOfACell)
                                                      : FlyItem(reward.id, from, 1.2f, 0.4 + 0.2 * items++));
  }
  StartBatch(std::move(flights), landed);
}

// Without a target the answer is the origin, so a flight still has somewhere to end.
Vec3 FlyGameObjectManager::GetResourcePosition(int id) const {
  const auto target = GetItemFlyTarget(id);
  return target ? target->Position() : Vec3();
}

ResData FlyGameObjectManager::MergeToResource(const ResData& reward) {
  const auto* item =
      UserData::IsResource(reward.id) ? nullptr : MergeConfigManager::Instance().GetItemConfig(reward.id);
  // Resources skip the table, and an item without a row there comes back as it was, like one of a
  // type not listed below.
  if (!item) return reward;
  switch (item->Type) {
    case MergeItemType::diamonds: return {ResourceId::Diamond, item->Value};
    case MergeItemType::energy: return {ResourceId::Energy, item->Value};
    case MergeItemType::decoCoin: return {ResourceId::Coin, item->Value};
    case MergeItemType::exp: return {ResourceId::Exp, item->Value};
    default: return reward;
  }
}
