/*
 * Loads what the camera sees or may soon see, and unloads what it has left. When the view changes,
 * Follow picks the chunks around its centre and all in view, and sorts their blocks: near_ has
 * those to keep, left_ those that wait to go, with the time they were left. Chunks in unseen_ have
 * not been in view yet: LateUpdate loads them at once when they are, and begins the others in the
 * background. UnLoadInvoke repeatedly works through left_ and may drop an area's atlas. LoadView
 * loads the visible part and can be awaited.
 */
#include "decoration/map/DynamicMapManager.h"

#include "assets/PrepareAtlas.h"
#include "decoration/DecoExtendAreaManager.h"
#include "decoration/DecoManager.h"
#include "decoration/map/AreaScenery.h"
#include "decoration/map/DecoItemGraphic.h"
#include "decoration/map/MapAssets.h"
#include "decoration/world/NodeBubbleManager.h"
#include "engine/core/Random.h"
#include "sdk/device/QualityManager.h"

namespace {

constexpr int kAtlasCacheCount = 6;     // areas whose plants are kept
constexpr double kUnloadAtlasTime = 2;  // seconds between two that go

Ref<AreaScenery> SceneryOf(DynamicMap::Block block) {
  return block._nodeId == 0 ? AreaScenery::Of(DecoManager::Instance().FindArea(block._areaId)) : nullptr;
}

// Behind a design on trial the installed one stays hidden.
void ShowLoaded(DecoItem& item) {
  auto& node = item.OwnerNode();
  if (node.GetGraphic().IsPreview()) return item.GetGraphic().SetActive(false);
  // A design that is no longer the node's choice by the time it has loaded is unloaded again.
  if (node.CurrentItem() == &item)
    item.GetGraphic().Show(true);
  else
    item.GetGraphic().Unload();
}

}  // namespace

void DynamicMapManager::InitDynamicObject(Ref<Camera> camera, DynamicMap map) {
  StopTasks();
  camera_ = camera;
  map_ = std::move(map);
  view_ = {};
  PauseLogic = false;
  // The chunk sets point into the old map's chunks, so they have to go with it.
  chunks_.clear();
  unseen_.clear();
  near_.clear();
  left_.clear();
  // The stopped tasks can no longer take out their ids, and an id left here would keep LoadSoon
  // from starting for that design.
  loadItems_.clear();
}

Task<> DynamicMapManager::LoadView() {
  if (!camera_ || PauseLogic) co_return;
  Follow();
  std::set<Block> blocks;
  for (auto* chunk : chunks_)
    if (IsInView(chunk)) blocks.insert(chunk->_blocks.begin(), chunk->_blocks.end());
  co_await PrepareAtlas(std::string(MapAssets::kPlantsAtlas));
  std::vector<Task<>> loads;
  for (auto block : blocks)
    if (DecoExtendAreaManager::Instance().CanShowArea(block._areaId)) loads.push_back(LoadWhenPrepared(block));
  co_await All(std::move(loads));
}

void DynamicMapManager::LoadCurrentChunk(bool isForce) {
  // A force that still waits is kept when the same chunk is asked for again without one.
  for (auto* chunk : chunks_) unseen_[chunk] |= isForce;
  isFresh_ = true;
}

void DynamicMapManager::Awake() {
  unloadTime_ = QualityManager::IsLowPowerDevice() ? 1.5 : 2;
  Every(0.5, &DynamicMapManager::UnLoadInvoke);
}

// After all that moves the camera, so that not even a jump shows an empty place.
void DynamicMapManager::LateUpdate() {
  if (!camera_ || !camera_->Running() || PauseLogic) return;
  if (view_ != View()) Follow();
  LoadWhatIsInView();
  if (isFresh_) BeginWithTheRest();
}

void DynamicMapManager::LoadWhatIsInView() {
  for (auto entry = unseen_.begin(); entry != unseen_.end();) {
    const auto [chunk, isForce] = *entry;
    if (!IsInView(chunk)) {
      ++entry;
      continue;
    }
    entry = unseen_.erase(entry);
    for (auto block : chunk->_blocks) Load(block, isForce, /*isInView=*/true);
  }
}

void DynamicMapManager::BeginWithTheRest() {
  isFresh_ = false;
  // They stay in unseen_, so one that comes into view before its background load is done is loaded
  // at once.
  for (auto [chunk, isForce] : unseen_)
    for (auto block : chunk->_blocks) Load(block, isForce, /*isInView=*/false);
}

void DynamicMapManager::Follow() {
  view_ = View();
  auto chunks = map_.Neighbourhood(map_.ChunkAt(view_.Center()));
  // The centre is in no chunk: what is near stays as it was.
  if (chunks.empty()) return;
  // When zoomed out, the view can reach past the nine chunks around the centre.
  for (auto& chunk : map_._chunks)
    if (IsInView(&chunk) && !std::ranges::count(chunks, &chunk)) chunks.push_back(&chunk);
  if (chunks == chunks_) return;
  chunks_ = std::move(chunks);
  // All that was near is marked as left now, then what is near again is taken out; a block that
  // left earlier keeps its time.
  for (auto block : std::exchange(near_, {})) left_[block] = Clock::RealTime();
  for (auto* each : chunks_) near_.insert(each->_blocks.begin(), each->_blocks.end());
  for (auto block : near_) left_.erase(block);
  unseen_.clear();
  LoadCurrentChunk(false);
}

bool DynamicMapManager::IsInView(const Chunk* chunk) const {
  const auto seen = chunk->GetRect().Intersection(view_);
  return seen.width > 0 && seen.height > 0;
}

Rect DynamicMapManager::View() const {
  const Vec2 middle = camera_->GetNode()->Position(), half = Vec2{camera_->Aspect(), 1} * camera_->halfHeight;
  return Rect::Between(middle - half, middle + half);
}

// None when the block has no design to show, or shows it already.
DecoItem* DynamicMapManager::DesignToLoad(Block block) const {
  auto* node = DecoManager::Instance().FindNode(block._nodeId);
  auto* item = node ? node->CurrentItem() : nullptr;
  if (!item || item->GetGraphic().GetNode()) return nullptr;
  return node->Area().IsUnlock() || node->Config().IsLockShow ? item : nullptr;
}

Task<> DynamicMapManager::LoadWhenPrepared(Block block) {
  if (const auto scenery = SceneryOf(block))
    co_await PrepareAtlas(scenery->atlas);
  else if (auto* item = DesignToLoad(block))
    co_await PrepareAtlas(MapAssets::DesignAtlas(item->Id()));
  Load(block, /*isForce=*/false, /*isInView=*/true);
}

void DynamicMapManager::Load(Block block, bool isForce, bool isInView) {
  if (!isForce && !DecoExtendAreaManager::Instance().CanShowArea(block._areaId)) return;
  if (!std::ranges::count(areaAtlas_, block._areaId)) areaAtlas_.push_back(block._areaId);
  if (const auto scenery = SceneryOf(block)) return isInView ? scenery->Load() : scenery->LoadSoon();

  auto* node = DecoManager::Instance().FindNode(block._nodeId);
  if (!node) return;
  NodeBubbleManager::Instance().OnLoadBubble(*node);
  auto* item = DesignToLoad(block);
  if (!item) return;
  if (isInView) {
    item->GetGraphic().Load(node->GetGraphic().GetNode());
    ShowLoaded(*item);
  } else if (!item->GetGraphic().IsAsync() && loadItems_.insert(item->Id()).second) {
    Run(LoadSoon(item, block));
  }
}

// Meanwhile the player may look there, go elsewhere or choose another design.
Task<> DynamicMapManager::LoadSoon(Ref<DecoItem> item, Block block) {
  // Copied because the item may be gone after the wait.
  const int id = item->Id();
  co_await PrepareAtlas(MapAssets::DesignAtlas(id));
  loadItems_.erase(id);
  const bool isNear = item && near_.contains(block),
             isCurrent = isNear && item->OwnerNode().CurrentItem() == item.get();
  // Another design was chosen while this one waited, so the block is begun again for the new one.
  if (isNear && !isCurrent) Load(block, /*isForce=*/true, /*isInView=*/false);
  if (!isCurrent || item->GetGraphic().GetNode()) co_return MapAssets::LetGo(MapAssets::DesignAtlas(id));
  item->GetGraphic().AsyncLoad(item->OwnerNode().GetGraphic().GetNode(), true, [item] {
    // A node that is active already was shown in the meantime.
    if (const auto* node = item->GetGraphic().GetNode(); node && !node->Active()) ShowLoaded(*item);
  });
}

void DynamicMapManager::UnLoadInvoke() {
  // The time is tested first; where Unload gives false, the entry stays for the next round.
  std::erase_if(left_,
                [this](auto& entry) { return Clock::RealTime() - entry.second >= unloadTime_ && Unload(entry.first); });
  UnLoadAreaBuildAtlas();
}

// False when it has to wait.
bool DynamicMapManager::Unload(Block block) {
  if (const auto scenery = SceneryOf(block)) scenery->Unload();
  auto* node = DecoManager::Instance().FindNode(block._nodeId);
  if (!node) return true;
  if (node->GetGraphic().IsPreview()) return false;
  for (auto& item : node->Items()) item->GetGraphic().Unload();
  NodeBubbleManager::Instance().UnLoadBubble(*node);
  return true;
}

void DynamicMapManager::UnLoadAreaBuildAtlas() {
  if (Clock::RealTime() - lookedAtAtlases_ < kUnloadAtlasTime) return;
  lookedAtAtlases_ = Clock::RealTime();
  if (std::ssize(areaAtlas_) <= kAtlasCacheCount) return;
  auto unused = areaAtlas_;
  // At most one atlas goes per round, and only beyond six areas; an area with blocks that are near
  // or still waiting to go is spared.
  for (auto block : near_) std::erase(unused, block._areaId);
  for (auto& [block, since] : left_) std::erase(unused, block._areaId);
  if (unused.empty()) return;
  const int areaId = Random::Pick(unused);
  std::erase(areaAtlas_, areaId);
  MapAssets::LetGo(MapAssets::BuildAtlas(areaId));
}
