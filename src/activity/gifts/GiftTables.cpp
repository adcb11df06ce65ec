/*
 * Turns the rows of the gift tables into chains and answers which pack stands at a position. A
 * chain has a head, passed through once, and a round that repeats; either may be empty. It points
 * into the tables instead of copying them, so Trim drops the old chains and builds them from the
 * present rows.
 */
#include "activity/gifts/GiftTables.h"

#include "config/tables/TableLoading.h"

GiftChain::GiftChain(const GiftBag::List& row, const Table<GiftBag::Resource>& packs) : row_(&row) {
  for (int place = 0; place < std::ssize(row.ListData); ++place) {
    auto* pack = packs.Find(row.ListData[static_cast<std::size_t>(place)]);
    // Counts places in ListData, including ids without a pack. With five ids and RepeatPosition 3,
    // places 0 to 2 go to the head, 3 and 4 to the round.
    const bool repeats = row.RepeatPosition >= 0 && place >= row.RepeatPosition;
    if (pack) (repeats ? round_ : head_).push_back(pack);
  }
}

const GiftBag::Resource* GiftChain::At(int position) const {
  if (position < 0) return nullptr;
  const auto place = static_cast<std::size_t>(position);
  if (place < head_.size()) return head_[place];
  // With a head of 3 and a round of 2, position 6 gives (6 - 3) % 2 = 1, the round's second pack.
  return round_.empty() ? nullptr : round_[(place - head_.size()) % round_.size()];
}

GiftChain::Packs GiftChain::From(int position) const {
  if (!At(position)) return {};
  // The rest of the head plus one full round: in that chain 2 + 2 = 4 packs from position 1, and 0
  // + 2 = 2 from position 6.
  const auto count = std::max<std::ptrdiff_t>(0, std::ssize(head_) - position) + std::ssize(round_);
  Packs packs;
  for (int step = 0; step < count; ++step) packs.push_back(At(position + step));
  return packs;
}

GiftChain::Packs GiftChain::FreeFrom(int position) const {
  auto packs = From(position);
  // As From stops after one round, this ends even where the round has only free packs.
  packs.erase(std::ranges::find_if(packs, [](auto* pack) { return !pack->IsFree(); }), packs.end());
  return packs;
}

const GiftChain* GiftChainTables::ChainOf(int group) const {
  const auto found = chains_.find(group);
  return group < 1 || found == chains_.end() ? nullptr : &found->second;
}

GiftChainTables::GiftChainTables(std::string_view path, std::string_view listKey, std::string_view resourceKey)
    : TableFamily(path), Lists(this, listKey), Resources(this, resourceKey) {}

void GiftChainTables::Trim() {
  chains_.clear();
  // try_emplace leaves an existing entry alone, which is why the first row of a group wins.
  for (auto& row : Lists) chains_.try_emplace(row.UserGroup, row, Resources);
}

GiftBagLinkConfigManager::GiftBagLinkConfigManager()
    : GiftChainTables("Configs/Activity/GiftBagLink/giftbaglink", "giftbaglinklist", "giftbaglinkresource") {}

GiftBagSendOneConfigManager::GiftBagSendOneConfigManager()
    : GiftChainTables("Configs/Activity/GiftBagSendOne/giftbagsendone", "giftbagsendonelist",
                      "giftbagsendoneresource") {}

MultipleGiftConfigManager::MultipleGiftConfigManager()
    : TableTrimSingleton("Configs/MultipleGift/multiplegift"),
      ThreeGiftLevelConfigList(this, "threegiftlevelconfig"),
      ThreeGiftConfigList(this, "threegiftconfig") {}
