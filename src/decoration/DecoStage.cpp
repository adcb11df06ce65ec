/*
 * Builds a stage's points from the tables and the save, and passes progress on from stage to
 * stage. The constructor pairs each table row with its saved record, repairs points left half done
 * and then tests what may open. Later, TryFinish closes the stage and unlocks the next one through
 * the library's index.
 */
#include "decoration/DecoStage.h"

#include "decoration/DecoWorld.h"
#include "decoration/DecorationConfigManager.h"
#include "sdk/storage/StorageDecoration.h"

namespace {

// An existing record is returned untouched, so the default design never overwrites the player's
// choice.
std::shared_ptr<StorageNode> RecordOf(const Decoration::Nodes& row, StorageStage& stage) {
  if (auto record = stage.nodesData.Get(row.Id)) return record;
  auto record = stage.nodesData.GetOrAdd(row.Id);
  record->id = row.Id;
  record->currentItemId = row.DefaultItem;
  return record;
}

}  // namespace

DecoStage::DecoStage(const Decoration::Stages& config, std::shared_ptr<StorageStage> storage, DecoArea& area)
    : config_(config), storage_(std::move(storage)), area_(area) {
  area.World().Library().StageLib[Id()] = this;
  for (int nodeId : config.Nodes) {
    auto* row = DecorationConfigManager::Instance().GetNodeConfig(nodeId);
    if (!row)
      Log::Warning("## BuildingPointConfig [{0}] not exist in Area [{1}] ##", nodeId, Id());
    else if (!FindNode(nodeId))
      nodes_.push_back(std::make_unique<DecoNode>(*row, RecordOf(*row, *storage_), *this));
  }
  // Repairs come first, because a point finished here may be what another one waits for.
  for (auto& node : nodes_) node->FixWrongState();
  NodeDependenceTest();
}

DecoNode* DecoStage::FindNode(int nodeId) const {
  const auto found = std::ranges::find(nodes_, nodeId, &DecoNode::Id);
  return found == nodes_.end() ? nullptr : found->get();
}

bool DecoStage::Locked() const { return storage_->state == Lock; }
bool DecoStage::IsFinish() const { return storage_->state == Finished; }

void DecoStage::Unlock() {
  // Only a locked stage changes state, so a finished one is never set back.
  if (Locked()) storage_->state = Unlocked;
  for (auto& node : nodes_) node->NoDependenceTest();
}

bool DecoStage::TryFinish() {
  if (IsFinish()) return true;
  // A stage without points passes at once.
  if (!std::ranges::all_of(nodes_, [](auto& node) { return node->IsFinish() || node->CanPassTest(); })) return false;
  storage_->state = Finished;
  if (auto* next = area_.World().Library().StageLib.Find(config_.NextStageId)) next->Unlock();
  return true;
}

void DecoStage::NodeDependenceTest() {
  for (auto& node : nodes_) node->DependenceTest();
}
