/*
 * Keeps one area of the map: its state in the save, its stages with their building points, and the
 * graphic that shows them. The state climbs from locked through unlocked and unmasked to complete.
 * Each change is stored first, and then the graphic is told to refresh. Finishing an area unlocks
 * the one its row names, so areas open in a chain. The graphic does its part only once its node is
 * loaded, so the state can move on before anything is drawn.
 */
#include "decoration/DecoArea.h"

#include "decoration/DecoExtendAreaManager.h"
#include "decoration/DecoWorld.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/DecorationHooks.h"
#include "decoration/map/DecoItemGraphic.h"
#include "decoration/map/PolygonCollider.h"
#include "decoration/world/DecoSceneRoot.h"
#include "sdk/storage/StorageDecoration.h"

DecoArea::DecoArea(const Decoration::Areas& config, std::shared_ptr<StorageArea> storage, DecoWorld& world)
    : config_(config), storage_(std::move(storage)), world_(world) {
  // Comes first, since Unlock and RemoveMask below already call the graphic.
  graphic_ = std::make_unique<DecoAreaGraphic>(*this);
  // The library keeps a plain pointer, so the area must stay at its address.
  world.Library().AreaLib[Id()] = this;
  for (int stageId : config.Stages) {
    auto* row = DecorationConfigManager::Instance().GetStageConfig(stageId);
    // A stage without a row is logged and left out, and TryFinish doesn't wait for it.
    if (!row) {
      Log::Error("GetStorageStage Config Error: {0}", stageId);
      continue;
    }
    stages_.push_back(std::make_unique<DecoStage>(*row, storage_->stagesData.GetOrAdd(stageId), *this));
    // The stages own the points, and nodes_ only lists them across stages in table order.
    for (auto& node : stages_.back()->Points()) nodes_.push_back(node.get());
  }
  if (config.IsDefaultUnlock > 0) Unlock();
  // An area that is unlocked, by its row or by the save, loses its mask as soon as it is built. In
  // any other state this does nothing.
  RemoveMask();
}

DecoArea* DecoArea::NextArea() const { return world_.FindArea(config_.NextAreaId); }

DecoArea::Status DecoArea::GetStatus() const {
  // The save holds a plain number, so one outside the known states is drawn to the nearest.
  return static_cast<Status>(std::clamp<int>(storage_->state, Lock, Complete));
}
bool DecoArea::HaveOwnedNode() const { return std::ranges::any_of(nodes_, &DecoNode::IsOwned); }

DecoArea::Progress DecoArea::GetProgress() const {
  Progress progress;
  for (auto* node : nodes_) {
    // Points that can pass the test count neither as owned nor in the total, so they don't hold
    // the progress back.
    if (node->CanPassTest()) continue;
    ++progress.total;
    progress.owned += node->IsOwned();
  }
  return progress;
}

void DecoArea::Unlock() {
  // A second call changes nothing, so an area that is further along is not set back.
  if (IsUnlock()) return;
  storage_->state = Unlocked;
  // Only the first stage opens here.
  if (!stages_.empty()) stages_.front()->Unlock();
  graphic_->RefreshMask(false);
}

void DecoArea::RemoveMask() {
  if (GetStatus() != Unlocked) return;
  storage_->state = MaskRemove;
  graphic_->RefreshMask(true);
}

bool DecoArea::TryFinish() {
  // A finished area answers at once and doesn't unlock its successor again.
  if (IsFinish()) return true;
  if (!std::ranges::all_of(stages_, &DecoStage::IsFinish)) return false;
  storage_->state = Complete;
  // A NextAreaId of 0 or less ends the chain quietly, while a positive one that the world lacks is
  // logged.
  if (auto* next = NextArea())
    next->Unlock();
  else if (config_.NextAreaId > 0)
    Log::Error("Area {0} leads to area {1}, which its world doesn't have", Id(), config_.NextAreaId);
  graphic_->RefreshMask(false);
  return true;
}

// --- DecoAreaGraphic ---

Node* DecoAreaGraphic::Anchor(std::string_view name) const {
  if (!parent_) return nullptr;
  const auto anchor = parent_->Find(name);
  // Falls back to the node "LoadingTip", and gives null if that is absent too.
  return (anchor ? anchor : parent_->Find("LoadingTip")).get();
}

void DecoAreaGraphic::Show(bool fromLogin) {
  SetActive(DecoExtendAreaManager::Instance().CanShowArea(area_.Id()));
  if (!node_) return;
  for (auto* node : area_.Points()) node->GetGraphic().Show(fromLogin);
  // A point may have shown itself after the one that hides it.
  for (auto* node : area_.Points())
    if (!node->Config().HideNodes.empty() && node->GetGraphic().GetNode()) node->GetGraphic().HideNodeNeeded(false);
  RefreshMask(false);
}

void DecoAreaGraphic::RefreshMask(bool anim) {
  if (!node_) return;
  auto& hooks = DecorationHooks::Instance();
  // Asked anew at each refresh, so an area whose download has finished loses its gray here.
  resReady_ = !hooks.map.NeedsDownload(area_.Id());
  for (auto* node : area_.Points())
    if (auto* item = node->CurrentItem()) item->GetGraphic().MarkGray(IsGray(), anim);
  hooks.onAreaRefreshed(area_);
}

// Gray has two causes, files still to be fetched or a mask not yet removed, and both must be gone.
bool DecoAreaGraphic::IsGray() const { return !resReady_ || area_.GetStatus() < DecoArea::MaskRemove; }

bool DecoAreaGraphic::TouchTest(Vec2 screen) const {
  // The outline belongs to the parent, but it counts only while the area's own node is loaded and
  // active.
  const auto outline = node_ && node_->Active() ? parent_->Get<PolygonCollider>() : nullptr;
  return outline && outline->Contains(DecoSceneRoot::Instance().mSceneCamera->ToWorld(screen));
}

// At the same depth the later point of a stage wins, and the earlier stage.
DecoNode* DecoAreaGraphic::NodeTouchTest(Vec2 screen) const {
  // The first hit at a depth is kept, as a later one must lie in front of it. That is why stages
  // run forward and points backward.
  DecoItemTouchResult front;
  DecoNode* touched = nullptr;
  for (auto& stage : area_.StageList()) {
    for (auto node = stage->Points().rbegin(); node != stage->Points().rend(); ++node) {
      // Locked points let the touch through to what lies behind them.
      if ((*node)->Locked()) continue;
      if (const auto hit = (*node)->GetGraphic().TouchTest(screen); hit.InFrontOf(front)) {
        front = hit;
        touched = node->get();
      }
    }
  }
  return touched;
}

std::string DecoAreaGraphic::TemplatePath() const {
  return Format("Decoration/Worlds/World{0}/Prefabs/Area/{1}", {area_.World().Id(), area_.Id()});
}

void DecoAreaGraphic::OnLoad() {
  // Without a node from the template an empty one is made, and each point then logs that it has no
  // place.
  if (!node_) node_ = Node::Create(std::to_string(area_.Id()), parent_.get());
  for (auto* node : area_.Points()) {
    // A point's place is found by its id as the node's name, so the prefab has to use the ids of
    // the table.
    if (auto place = node_->Find(std::to_string(node->Id())))
      node->GetGraphic().Load(place);
    else
      Log::Warning("Building point {0} has no place in area {1}", node->Id(), area_.Id());
  }
  auto& hooks = DecorationHooks::Instance();
  resReady_ = !hooks.map.NeedsDownload(area_.Id());
  SetActive(DecoExtendAreaManager::Instance().CanShowArea(area_.Id()));
  // Called last, so listeners find the points loaded and the download state known.
  hooks.onAreaLoaded(area_);
}

void DecoAreaGraphic::OnUnload() {
  // The points are unloaded before the hook is told, so listeners must not rely on their graphics.
  for (auto* node : area_.Points()) node->GetGraphic().Unload();
  DecorationHooks::Instance().onAreaUnloaded(area_);
}
