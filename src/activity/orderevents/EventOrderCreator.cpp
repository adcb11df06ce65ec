/*
 * Turns ranges of difficulty into needed items and those into an order. DrawNeeds tries wider and
 * wider ranges until one holds an item, and Create hands the result to BaseOrderManager with the
 * type doubling as the slot. Nothing is kept between calls; WasMade asks the order manager
 * instead.
 */
#include "activity/orderevents/EventOrderCreator.h"

#include "engine/core/Random.h"
#include "orders/BaseOrderManager.h"
#include "orders/CreatorCommon.h"
#include "orders/OrderCreators.h"

namespace {

using CreatorCommon::AvailableItems, CreatorCommon::Difficulty;

// The range itself, its upper bound raised by a quarter five times, and at last all from 0 on.
std::vector<Difficulty> Tries(int min, int max, bool takesAnyAtLast) {
  constexpr int kRaises = 5;
  std::vector<Difficulty> tries;
  // Each raise is a quarter of the original bound, not of the last one: 20 gives 20, 25, 30, 35,
  // 40, 45. The cap at INT_MAX comes before the cast, as a larger double doesn't fit an int.
  for (int raise = 0; raise <= kRaises; ++raise)
    tries.push_back({.min = min, .max = static_cast<int>(std::min<double>((1 + 0.25 * raise) * max, INT_MAX))});
  tries.push_back({.min = 0, .max = takesAnyAtLast ? INT_MAX : max});
  return tries;
}

}  // namespace

std::vector<int> EventOrderCreator::DrawNeeds(const std::vector<int>& mins, const std::vector<int>& maxes) const {
  const auto available = CreatorCommon::GetAvailableItems(type);
  std::vector<int> needs;
  // Bounds without a partner in the other list are ignored. Two ranges may draw the same item,
  // since a drawn one stays available.
  for (std::size_t i = 0; i < std::min(mins.size(), maxes.size()); ++i) {
    for (auto& range : Tries(mins[i], maxes[i], takesAnyAtLast)) {
      const AvailableItems fitting = CreatorCommon::FilterAvailableItems(available, range, type);
      // The narrowest try that finds anything wins; the break below keeps it to one item for each
      // range.
      if (fitting.empty()) continue;
      needs.push_back(Random::Pick(fitting).id);
      break;
    }
  }
  return needs;
}

OrderPtr EventOrderCreator::Create(int orgId, std::vector<int> needs, std::vector<ResData> extraRewards,
                                   int coinFactor) const {
  if (needs.empty()) return nullptr;
  return BaseOrderManager::Instance().GenerateOrder({.orgId = orgId,
                                                     .needs = std::move(needs),
                                                     .type = type,
                                                     .slot = type,
                                                     .headId = DrawCustomer(headType),
                                                     .extraRewards = std::move(extraRewards),
                                                     .coinFactor = coinFactor});
}

bool EventOrderCreator::WasMade(int orgId) {
  auto& orders = BaseOrderManager::Instance();
  return orders.IsFinishOrder(orgId) || orders.HaveOrder(orgId);
}
