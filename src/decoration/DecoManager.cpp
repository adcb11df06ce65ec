/*
 * Runs the decoration worlds from loading to building. LoadWorlds builds the model and fills
 * library_, EnterWolrd loads the graphics, and ShowWorld picks the current world, on which the
 * frame updates and several of the progress questions rest. Selecting a point and installing items
 * run as tasks started on this object, so that CleanCurrentWorld can stop them before CleanAll
 * destroys the points they hold. Points with a design on trial wait in previewNodes_ until
 * EndPreviews.
 */
#include "decoration/DecoManager.h"

#include "app/BackHomeControl.h"
#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "decoration/DecoExtendAreaManager.h"
#include "decoration/DecoSounds.h"
#include "decoration/DecorationConfigManager.h"
#include "decoration/DecorationHooks.h"
#include "decoration/StoryBlock.h"
#include "decoration/map/DecoItemGraphic.h"
#include "decoration/map/QualityLevel.h"
#include "decoration/world/DecoSceneRoot.h"
#include "decoration/world/NodeBubbleManager.h"
#include "economy/level/FunctionUnlock.h"
#include "engine/scene/Input.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageDecoration.h"
#include "sdk/storage/StorageGlobal.h"
#include "ui/UIRoot.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kDecoAndMerge = 1;  // the game mode without chapters

auto& Events() { return EventDispatcher::Instance(); }
auto& Tables() { return DecorationConfigManager::Instance(); }

}  // namespace

DecoManager::DecoManager() {
  Events().AddEventListener(EventEnum::UNSELECT_NODE, {this, &DecoManager::EndPreviews});
  Events().AddEventListener(EventEnum::SELECT_ONE_ITEM, {this, [this](const BaseEvent& e) { OnPreviewItem(e.datas); }});
}

// --- Worlds ---

void DecoManager::LoadWorlds() {
  // library_ holds bare pointers into the old worlds, so both are emptied before the constructors
  // below register the new ones.
  CleanAll();
  DecoExtendAreaManager::Instance().Init();
  auto& records = StorageManager::Instance().GetStorage<StorageDecoration>().worldMap;
  for (auto& row : Tables().WorldsList)
    worlds_.push_back(std::make_unique<DecoWorld>(row, records.GetOrAdd(row.Id), library_));
}

// Whoever has come beyond the first world goes back and forth, and a strong phone keeps them all ready.
Task<> DecoManager::EnterWolrd(int worldId) {
  isWorldReady_ = false;
  const bool loadsAll = worldId != DecoWorld::kFirst && RateQuality(Device::Get()) >= QualityLevel::Medium;
  for (auto& world : worlds_)
    if (loadsAll || world->Id() == worldId) world->GetGraphic().Load(DecoSceneRoot::Instance().mRoot);
  // The flag turns true a fixed 0.4 seconds after the loads were started; nothing here asks the
  // graphics whether they are done.
  co_await Seconds(0.4);
  isWorldReady_ = true;
}

void DecoManager::ShowWorld(int worldId, bool fromLogin, bool focusToSuggestNode) {
  // The new world is in place before the old one hides, so code called from Hide already sees the
  // new one. An unknown id gives null: the old world is still hidden, and the updates stop.
  // Showing the same world again runs Show once more, but keeps the bubbles and doesn't call
  // onWorldShown.
  auto* before = std::exchange(currentWorld_, library_.WorldLib.Find(worldId));
  if (before && before != currentWorld_) {
    before->GetGraphic().Hide();
    NodeBubbleManager::Instance().UnLoadBubble();
  }
  EnableUpdate = currentWorld_ != nullptr;
  if (!currentWorld_) return;
  currentWorld_->GetGraphic().Show(fromLogin, focusToSuggestNode);
  if (before != currentWorld_) DecorationHooks::Instance().onWorldShown(*currentWorld_);
}

// The designs near the camera come in while the loading screen still waits.
void DecoManager::BringUp() {
  LoadWorlds();
  Tasks::Start(this, EnterWolrd(DecoWorld::kFirst));
  ShowWorld(DecoWorld::kFirst, /*fromLogin=*/true, /*focusToSuggestNode=*/true);
  // ShowWorld has just switched EnableUpdate on; this sets it back to what isOnScreen_ and
  // isParked_ allow.
  SetOnScreen(isOnScreen_);
}

void DecoManager::SetOnScreen(bool isOnScreen) {
  isOnScreen_ = isOnScreen;
  // The two flags are kept apart so that neither undoes the other: a parked map stays dark when
  // the home screen comes back, and one that is off the screen stays dark when it is unparked.
  const bool isSeen = isOnScreen && !isParked_;
  EnableUpdate = isSeen;
  DecoSceneRoot::Instance().mSceneCamera->GetNode()->SetActive(isSeen);
  UIRoot::Instance().WorldUI()->SetActive(isSeen);
}

void DecoManager::SetParked(bool isParked) {
  isParked_ = isParked;
  SetOnScreen(isOnScreen_);
  if (!currentWorld_) return;
  if (isParked)
    currentWorld_->GetGraphic().HideByPosition();
  else
    currentWorld_->GetGraphic().ShowByPosition();
}

void DecoManager::CleanCurrentWorld() {
  // Comes first, because Approach and Install keep bare pointers to points and items across their
  // waits.
  Tasks::StopAll(this);
  previewNodes_.clear();
  NodeBubbleManager::Instance().UnLoadBubble();
  if (auto* world = std::exchange(currentWorld_, nullptr)) world->GetGraphic().Unload();
  EnableUpdate = isPauseMove_ = isWorldReady_ = false;
}

void DecoManager::CleanAll() {
  CleanCurrentWorld();
  // CleanCurrentWorld has unloaded the current world only, while EnterWolrd may have loaded the
  // others too.
  for (auto& world : worlds_) world->GetGraphic().Unload();
  // Emptied before the worlds go, so that no lookup can return a destroyed level.
  library_ = {};
  worlds_.clear();
}

void DecoManager::Update() {
  if (EnableUpdate && currentWorld_) currentWorld_->GetGraphic().Update();
}

// --- Touches on the map ---

bool DecoManager::TakesTouches() const {
  return UIStatus == DecoUIStatus::Normal && !InputBlock::Any() && !SceneHooks::Instance().plot.InPlotScene();
}

bool DecoManager::CanMoveMap() const {
  return EnableUpdate && TakesTouches() && SceneFsm::Instance().IsInSceneHome() && !Tutorial().IsShowingGuide() &&
         !IsMovieShowing();
}

// --- What there is ---

DecoNode* DecoManager::FindNodeByItem(int itemId) const {
  auto* item = FindItem(itemId);
  return item ? &item->OwnerNode() : nullptr;
}

// --- Progress ---

bool DecoManager::IsAreaUnLock(int areaId) const { return FindArea(areaId) && FindArea(areaId)->IsUnlock(); }

DecoArea* DecoManager::GetLockArea() const {
  // Follows the order of the table and covers the areas of all worlds, not just the current one.
  for (auto& row : Tables().AreasList)
    if (auto* area = FindArea(row.Id); area && !area->IsUnlock()) return area;
  return nullptr;
}

float DecoManager::GetAreaDecorationRate(int areaId) const {
  // Asks the current world only, so an area of another world gives 0, just like a locked or
  // unknown one.
  auto* area = currentWorld_ ? currentWorld_->FindArea(areaId) : nullptr;
  return area && area->IsUnlock() ? area->GetProgress().Rate() : 0;
}

bool DecoManager::IsOwnedNode(int nodeId) const { return FindNode(nodeId) && FindNode(nodeId)->IsOwned(); }
bool DecoManager::IsOwnedDecoBuilding(int itemId) const { return FindItem(itemId) && FindItem(itemId)->IsOwned(); }

int DecoManager::GetOwnedNodeNum() const {
  int owned = 0;
  for (auto& [id, node] : library_.NodeLib) {
    // With no current world nothing is within reach and the count is 0. Points paid for in
    // anything but coins don't count either.
    const bool isWithinReach = &node->World() == currentWorld_ && node->Area().IsUnlock();
    if (isWithinReach && node->CostsCoins() && node->IsOwned()) ++owned;
  }
  return owned;
}

bool DecoManager::IsFinishLastNode() const { return IsOwnedNode(Tables().LastNodeId()); }

bool DecoManager::CanBuyOrGet() const {
  // In modes up to kDecoAndMerge the map alone decides. In higher ones a chapter that can go on is
  // enough, and the map counts only once its function is unlocked.
  if (StorageManager::Instance().GetStorage<StorageGlobal>().gameMode <= kDecoAndMerge) return CanBuyOrGet_Deco();
  return CanBuyOrGet_Mini() || (FunctionUnlock::IsOpen(FuncUnlockType::MiniGame_Deo) && CanBuyOrGet_Deco());
}

// After a building only the first of the suggested points counts.
bool DecoManager::CanBuyOrGet_Deco() const {
  const auto hasPrice = [](DecoNode* node) { return UserData::IsResource(node->Config().CostId); };
  // As long as there are suggestions, the rest of the map isn't asked. If the first one with a
  // resource price is too dear, or none has such a price, the answer is false even though a
  // cheaper point may be open elsewhere.
  if (auto& suggested = library_.SuggestNode; !suggested.empty()) {
    const auto first = std::ranges::find_if(suggested, hasPrice);
    return first != suggested.end() && (*first)->CanAfford();
  }
  if (!currentWorld_) return false;
  // CanAfford is true for an owned point whatever the wallet holds, so one that still waits for
  // its design counts as something to get. A point not yet owned counts only while its area is
  // below 1: at 3 of 4 needed points the rate is 0.75 and it counts, at 4 of 4 it no longer does.
  for (auto& [areaId, nodes] : currentWorld_->GetUnlockAndNotOwnedNodes())
    for (auto* node : nodes)
      if (hasPrice(node) && node->CanAfford() && (node->IsOwned() || GetAreaDecorationRate(areaId) < 1)) return true;
  return false;
}

bool DecoManager::CanBuyOrGet_Mini() const { return DecorationHooks::Instance().chapters.CanGoOn(); }

// --- Building ---

void DecoManager::SelectNode(DecoNode& node) {
  // A new choice ends the camera ride of the last one; otherwise both would open their panels on
  // arrival.
  approach_.Stop();
  approach_ = Tasks::Start(this, Approach(&node, false));
}

void DecoManager::SelectNodeByRv(DecoNode& node) {
  // Without a price the video itself buys the point, and Approach then finds it owned and goes on
  // to its designs. A point with a price stays unowned, and Approach opens nothing for it after a
  // video.
  if (node.Config().CostId <= 0) node.Buy();
  approach_.Stop();
  approach_ = Tasks::Start(this, Approach(&node, true));
}

// The way home has left the home screen's buttons away for it; with nothing to do they come after all.
void DecoManager::Carry(DecoOperationType operation, const Args& what) {
  // The first argument is a point or a list of item ids, depending on the operation, so it is read
  // both ways.
  const auto node = what.Get<Ref<DecoNode>>(0);
  const auto itemIds = what.Get<std::vector<int>>(0);
  const bool hasItem = std::ranges::any_of(itemIds, [this](int itemId) { return FindItem(itemId) != nullptr; });
  if (operation == DecoOperationType::Install) InstallItem(itemIds, what.Get<Callback<void()>>(1));
  if (operation == DecoOperationType::Preview) Events().DispatchEventImmediately(EventEnum::NODE_PREVIEW, what);
  if (operation == DecoOperationType::Buy && node) SelectNode(*node);
  if (!node && !hasItem) Events().DispatchEventImmediately(EventEnum::HIDE_NODE_BUY);
}

void DecoManager::PreviewItem(DecoNode& node, int itemId) {
  // Taken off the list first, so that EndPreviews spares this point and a change from one of its
  // designs to the next doesn't put the old look back in between.
  std::erase(previewNodes_, &node);
  EndPreviews();
  node.GetGraphic().PreviewItem(itemId, true);
  previewNodes_.push_back(&node);
}

void DecoManager::OnNodePreView(const std::vector<int>& itemIds) {
  for (int itemId : itemIds) {
    auto* node = FindNodeByItem(itemId);
    if (!node) continue;
    node->GetGraphic().PreviewItem(itemId, false);
    node->GetGraphic().SetNodeDependsActive(true);
    previewNodes_.push_back(node);
  }
}

void DecoManager::EndPreviews() {
  // The list is emptied before the loop, so a nested call finds nothing left to end. The
  // dependence test runs even for a point whose preview is already over.
  for (auto* node : std::exchange(previewNodes_, {})) {
    if (node->GetGraphic().IsPreview()) node->GetGraphic().EndPreview(false);
    node->GetGraphic().ViewDependenceTest();
  }
}

void DecoManager::InstallItem(std::vector<int> itemIds, Callback<void()> installed) {
  std::vector<DecoItem*> items;
  for (int itemId : itemIds)
    if (auto* item = FindItem(itemId)) items.push_back(item);
  // The callback runs even when no id is known, so that whoever waits for it can go on.
  if (items.empty()) return installed();
  // An area that isn't the one shown in its slot is swapped in before the camera sets out for it.
  for (auto* item : items)
    if (DecoExtendAreaManager::Instance().ReceiveExtendArea(item->OwnerNode().Area()))
      DecorationHooks::Instance().map.ForceLoadCurrentChunk();
  // Single refers to the ids asked for, not the items found: two ids of which one is unknown don't
  // count as single, and the closing story isn't told.
  Tasks::Start(this, Install(std::move(items), itemIds.size() == 1, std::move(installed)));
}

void DecoManager::ApplyItem(const std::vector<int>& itemIds) {
  for (int itemId : itemIds) {
    auto* node = FindNodeByItem(itemId);
    if (!node || !node->IsOwned()) continue;
    node->ReplaceItem(itemId);
    Tasks::Start(this, node->GetGraphic().ReplaceItem(false));
  }
}

void DecoManager::UnlockDecoBuilding(int itemId, bool unlockNode) {
  auto* item = FindItem(itemId);
  if (!item) return;
  if (unlockNode) item->OwnerNode().Buy();
  item->Buy();
}

void DecoManager::LockDecoBuilding(int itemId) {
  if (auto* item = FindItem(itemId)) item->Lock();
}

void DecoManager::BuildingPlayAnimation(int itemId, std::string_view animation) {
  if (auto* item = FindItem(itemId)) return item->GetGraphic().PlayAnimation(animation);
  Log::Warning("BuildingPlayAnimation not found building: {0}", itemId);
}

// The player may set out for the board while the camera is on its way.
Task<> DecoManager::Approach(DecoNode* node, bool byVideo) {
  // The guide step and an open panel are finished before the ride. After the wait the state is
  // checked anew: away from home, or with a panel open again, nothing more happens.
  Tutorial().FinishCurrent(GuideTargetType::TouchBubble);
  if (UIStatus == DecoUIStatus::Decoration) Events().DispatchEventImmediately(EventEnum::HIDE_NODE_BUY);
  auto& world = node->World();
  world.SelectedNode = node;
  co_await world.Camera().LookAtSuggestNodeBySpeed(*node, world.Camera().Scale());
  if (!SceneFsm::Instance().IsInSceneHome() || UIStatus == DecoUIStatus::Decoration) co_return;
  // Set again because other code may have changed it during the ride.
  world.SelectedNode = node;
  if (node->IsOwned())
    world.Select(node, 0, !node->IsFinish());
  else if (!byVideo)
    Events().DispatchEvent(EventEnum::SHOW_NODE_BUY);
}

// Items are handled in order and each story is waited for, but the changes of look are only
// started in the loop and run side by side. The callback comes last, after all of them have ended.
Task<> DecoManager::Install(std::vector<DecoItem*> items, bool isSingle, Callback<void()> installed) {
  StoryBlock block;
  auto& camera = items.front()->OwnerNode().World().Camera();
  co_await camera.LookAtSuggestNodeBySpeed(items.front()->OwnerNode(), camera.Scale());
  AudioManager::Instance().PlaySound(DecoSounds::kOpenChoice);
  SceneHooks::Instance().home.HideUI(HomeMove::Slide);
  Events().DispatchEventImmediately(EventEnum::SHOW_BUILD_BUBBLE, {false});
  Tasks::Start(this,
               SceneHooks::Instance().home.AnimShow(AnimKey::Der_BuyNode, /*isShow=*/false, /*isImmediately=*/false));

  std::vector<TaskHandle> growing;
  for (auto* item : items) {
    auto& node = item->OwnerNode();
    const bool follows = node.Config().NodeDepends > 0;
    // A point that depends on another takes a design only once it is owned. One that depends on
    // none takes it in any state.
    if (follows && !node.IsOwned()) continue;
    co_await block.Tell(StoryTrigger::GetDecoItem, item->Id());
    // In a chain of three owned points, the middle one tells its story but keeps its look, because
    // its own follower is owned.
    if (follows && node.Follower() && node.Follower()->IsOwned()) continue;
    node.ReplaceItem(item->Id());
    growing.push_back(Tasks::Start(this, node.GetGraphic().ReplaceItem(true)));
  }
  for (auto& change : growing) co_await change;
  // If every item was skipped, nothing has changed and there is no success to tell.
  if (isSingle && !growing.empty()) co_await block.Tell(StoryTrigger::DecoItemSuccess, items.front()->Id());
  Events().DispatchEventImmediately(EventEnum::HIDE_NODE_BUY);
  installed();
}

void DecoManager::OnPreviewItem(const Args& choice) {
  auto* node = FindNode(choice.Get<int>(0));
  // Choices with fewer than three values are ignored, although only the point's id and the item's
  // id are read. An unknown id leaves the running trial as it is.
  if (choice.size() >= 3 && node && FindItem(choice.Get<int>(1))) PreviewItem(*node, choice.Get<int>(1));
}
