/*
 * Looks places up afresh at each call, since what is on the screen changes, and falls back step by
 * step until one answers.
 */
#include "economy/flights/FlyTargets.h"

#include "economy/bar/CurrencyGroupManager.h"

void FlyTargets::Add(int firstId, int lastId, Place place) { added_.push_back({firstId, lastId, std::move(place)}); }

Ref<Node> FlyTargets::OwnPlaceOf(int id) const {
  // Earlier entries win where ranges overlap.
  for (auto& [firstId, lastId, place] : added_)
    if (auto node = id >= firstId && id <= lastId ? place() : nullptr; node && node->ActiveInScene()) return node;
  return CurrencyGroupManager::Instance().GetIconTransform(id);
}

Ref<Node> FlyTargets::Of(int id) const {
  if (auto own = OwnPlaceOf(id)) return own;
  auto box = rewardBox();
  return box ? box : play();
}
