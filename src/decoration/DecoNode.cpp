/*
 * Takes a building point through its states in the save. NoDependenceTest or DependenceTest opens
 * it, Purchase or Buy makes it owned, BuyFirstItem finishes it with a design and hands out the
 * rewards, and UnlockNextAfterFirstBuy passes the progress on to stage, area and world. A point
 * can follow another through NodeDepends; the designs of the two are then matched by their index
 * in ItemList.
 */
#include "decoration/DecoNode.h"

#include "app/UserData.h"
#include "config/ABTestManager.h"
#include "decoration/DaysManager.h"
#include "decoration/DecoWorld.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/DecorationHooks.h"
#include "sdk/save/ContentVersion.h"
#include "sdk/storage/StorageDecoration.h"

DecoNode::DecoNode(const Decoration::Nodes& config, std::shared_ptr<StorageNode> storage, DecoStage& stage)
    : config_(config), storage_(std::move(storage)), stage_(stage) {
  graphic_ = std::make_unique<DecoNodeGraphic>(*this);
  Library().NodeLib[Id()] = this;
  // The items must exist before FixCurrentItem looks the saved choice up among them.
  // NoDependenceTest also goes before it, since it can make the point owned, a state in which
  // FixCurrentItem leaves the choice alone.
  AddItem(config.DefaultItem);
  for (int itemId : config.ItemList) AddItem(itemId);
  NoDependenceTest();
  FixCurrentItem();
}

DecoArea& DecoNode::Area() const { return stage_.Area(); }
DecoWorld& DecoNode::World() const { return Area().World(); }
DecoLibrary& DecoNode::Library() const { return World().Library(); }

DecoNode::Status DecoNode::GetStatus() const {
  // A saved number outside the enum reads as its nearest end: below Lock as Lock, above Finish as
  // Finish.
  return static_cast<Status>(std::clamp<int>(storage_->status, Lock, Finish));
}
bool DecoNode::SuggestTest() const { return !World().IsLocked() && !Locked() && !IsFinish(); }
bool DecoNode::CanPassTest() const { return config_.CostId == ResourceId::RareDecoCoin; }
bool DecoNode::CostsCoins() const { return config_.CostId == ResourceId::Coin; }

int DecoNode::Price() const {
  // A tested price of 0 or less gives way to the table's, so a test can't make a point free.
  const int tested = ABTestManager::Instance().GetDecoNodePriceValue(Id());
  return tested > 0 ? tested : config_.Price;
}

bool DecoNode::CanAfford() const { return IsOwned() || UserData::Instance().CanAfford(config_.CostId, Price()); }

std::vector<ResData> DecoNode::Rewards() const {
  std::vector<ResData> rewards;
  // The shorter list sets the count: three ids with two numbers give two rewards.
  for (std::size_t i = 0; i < std::min(config_.RewardId.size(), config_.RewardNumber.size()); ++i)
    rewards.push_back({config_.RewardId[i], config_.RewardNumber[i]});
  return rewards;
}

DecoItem* DecoNode::FindItem(int itemId) const {
  const auto found = std::ranges::find(items_, itemId, &DecoItem::Id);
  return found == items_.end() ? nullptr : found->get();
}

DecoItem* DecoNode::CurrentItem() const {
  if (!IsCurrentItemAway()) return FindItem(storage_->currentItemId);
  // Stands in for a design that only newer content has. The save keeps the real id, so the design
  // returns with that content.
  return IsFinish() && !config_.ItemList.empty() ? FindItem(config_.ItemList.front()) : DefaultItem();
}

bool DecoNode::IsCurrentItemAway() const {
  const int current = storage_->currentItemId;
  return current > 0 && !FindItem(current) && ContentVersion::Instance().IsOlderThanSave();
}

int DecoNode::SelectItemIndex(int itemId) const {
  const auto found = std::ranges::find(config_.ItemList, itemId);
  return found == config_.ItemList.end() ? -1 : static_cast<int>(found - config_.ItemList.begin());
}

DecoNode* DecoNode::Follower() const {
  auto* row = DecorationConfigManager::Instance().NodesList.First([&](auto& row) { return row.NodeDepends == Id(); });
  return row ? Library().NodeLib.Find(row->Id) : nullptr;
}

// --- Unlocking ---

void DecoNode::NoDependenceTest() {
  // Does nothing while the stage is locked, so it has to run again once the stage opens.
  if (Locked() && !stage_.Locked() && config_.DependNodeIds.empty()) Open();
}

bool DecoNode::DependenceTest() {
  if (!Locked() || config_.DependNodeIds.empty()) return false;
  for (int nodeId : config_.DependNodeIds) {
    auto* before = stage_.FindNode(nodeId);
    if (!before) break;  // only those of its own stage hold it back
    // Being owned isn't enough; the earlier point must also have its design chosen.
    if (!before->IsFinish()) return false;
  }
  Open();
  return true;
}

// --- What the player does ---

bool DecoNode::Purchase() {
  if (!UnLocked() || !CanAfford()) return false;
  UserData::Instance().ConsumeRes(config_.CostId, Price(), ItemChangeReason::Decorate);
  Buy();
  return true;
}

void DecoNode::Buy() {
  // A locked point passes too, and nothing is paid here. Only a repeated call is stopped, so that
  // the event isn't sent twice.
  if (IsOwned()) return;
  storage_->status = Owned;
  EventDispatcher::Instance().DispatchEvent(EventEnum::OwnDecoNode, {Ref(this)});
}

DecoRewards DecoNode::BuyFirstItem(int itemId) {
  // The status moves on to Finish below, so a second call ends here and the rewards are given
  // once.
  if (GetStatus() != Owned) return {};
  ChangeItemSilence(itemId);
  storage_->status = Finish;
  DecorationHooks::Instance().map.Interact(config_.InteractLogic);

  auto& wallet = UserData::Instance();
  DecoRewards earned{wallet.AfterExchange(Rewards())};
  GameBIManager::Instance().SendMergeEvent(earned.rewards, MergeEventType::MergeItemChangeDecorateReward);
  wallet.AddRes(earned.rewards, ItemChangeReason::DecorateReward);
  // Only points bought with coins advance the days. The day's rewards join the returned list after
  // AddRes, which therefore covers the point's own rewards alone.
  if (auto& days = DaysManager::Instance(); CostsCoins() && days.InitDays()) {
    days.OwnNode();
    std::ranges::copy(wallet.AfterExchange(days.GetDayStepReward(true)), std::back_inserter(earned.rewards));
    earned.isNewDay = days.NewDay();
  }
  return earned;
}

bool DecoNode::UnlockNextAfterFirstBuy() {
  // Goes from the inside out: the area is asked only when its stage has finished, and the world
  // only when the area has. The result tells of the stage alone.
  stage_.NodeDependenceTest();
  if (!stage_.TryFinish()) return false;
  if (Area().TryFinish()) World().TryWorldFinish();
  return true;
}

void DecoNode::ReplaceItem(int itemId) {
  // FollowerItem reads the current id to find the matching index, so this change has to come
  // first.
  ChangeItemSilence(itemId);
  if (auto* item = FollowerItem()) item->OwnerNode().ChangeItemSilence(item->Id());
}

void DecoNode::ChangeItemSilence(int itemId) { storage_->currentItemId = itemId; }

DecoNode* DecoNode::LeadDependedNode(int itemId) {
  auto* leader = Library().NodeLib.Find(config_.NodeDepends);
  if (!leader || storage_->currentItemId < 1) return nullptr;
  // The third design here, index 2, gives the leader its third. If the leader has only two it
  // keeps what it has, and an id that isn't in the list counts as index 0.
  const auto index = static_cast<std::size_t>(std::max(0, SelectItemIndex(itemId)));
  if (auto& designs = leader->config_.ItemList; index < designs.size()) leader->ChangeItemSilence(designs[index]);
  return leader;
}

void DecoNode::FixWrongState() {
  // With a single design there is nothing to choose. BuyFirstItem ignores the call unless the
  // point is owned.
  if (config_.ItemList.size() == 1) BuyFirstItem(config_.ItemList.front());
}

void DecoNode::AddItem(int itemId) {
  // Skipping known ids matters when the default item is also in ItemList: it is made once, and not
  // as a default.
  if (itemId < 1 || FindItem(itemId)) return;
  auto* row = DecorationConfigManager::Instance().GetItemConfig(itemId);
  if (!row) return Log::Warning("## ItemConfig [{0}] not exist in Node [{1}] ##", itemId, Id());
  const bool isDefault = !config_.ItemList.Has(itemId);
  items_.push_back(std::make_unique<DecoItem>(*row, storage_->itemsData.GetOrAdd(itemId), *this, isDefault));
}

// The tables may have lost a design since the save was written. One that only newer content has comes back with it.
void DecoNode::FixCurrentItem() {
  const bool mayComeBack = ContentVersion::Instance().IsOlderThanSave();
  std::vector<int> lost;
  // The ids are collected first, because removing records inside this loop would disturb the
  // iteration.
  for (auto& [itemId, record] : storage_->itemsData)
    if (!mayComeBack && !FindItem(itemId)) lost.push_back(itemId);
  for (int itemId : lost) storage_->itemsData.Remove(itemId);

  // An owned point is left alone, as its first design is still to be chosen.
  if (CurrentItem() || IsCurrentItemAway() || GetStatus() == Owned) return;
  if (!IsFinish()) return ChangeItemSilence(config_.DefaultItem);
  const int current = storage_->currentItemId, first = config_.ItemList.empty() ? 0 : config_.ItemList.front();
  // For a finished point whose design 7 is gone, a list of 12 and 13 gives 12. An empty list gives
  // -1, and this test then leaves that -1 alone at the next load.
  if ((current == 0 && items_.empty()) || (current < 0 && first == 0)) return;
  if (first > 0) return ChangeItemSilence(first);
  ChangeItemSilence(first < 0 ? config_.DefaultItem : -1);
}

void DecoNode::Open() {
  storage_->status = Unlock;
  // A negative price means that the point is given as soon as it opens.
  if (Price() < 0) Buy();
}

// The follower's design at the place of this one's, when it is the player's to have.
DecoItem* DecoNode::FollowerItem() const {
  auto* follower = Follower();
  if (!follower || !follower->IsOwned() || follower->config_.ItemList.empty()) return nullptr;
  auto& designs = follower->config_.ItemList;
  const auto index = static_cast<std::size_t>(std::max(0, SelectItemIndex(storage_->currentItemId)));
  // Unlike in LeadDependedNode, an index beyond the follower's list falls back to its first
  // design: index 2 with two designs gives index 0.
  auto* item = follower->FindItem(designs[index < designs.size() ? index : 0]);
  if (!item || item->IsOwned()) return item;
  // A design that isn't owned is still returned if its BuildingInArea is the id of an area in the
  // table.
  const auto isItsArea = [&](auto& area) { return std::to_string(area.Id) == item->Config().BuildingInArea; };
  return DecorationConfigManager::Instance().AreasList.First(isItsArea) ? item : nullptr;
}
