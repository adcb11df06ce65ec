/*
 * Runs one map's progress: it builds the areas from the tables and the save, opens what is due,
 * and answers where the player stands and what to build next. Areas finish in turn, and a finished
 * world unlocks the one with the next id through the shared library. The suggestions and the
 * selection kept here serve the screen.
 */
#include "decoration/DecoWorld.h"

#include "decoration/DecorationConfigManager.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/storage/StorageDecoration.h"

namespace {
constexpr int kFirstEventArea = 888;
}

DecoWorld::DecoWorld(const Decoration::Worlds& config, std::shared_ptr<StorageWorld> storage, DecoLibrary& library)
    : config_(config), storage_(std::move(storage)), library_(library) {
  if (Id() == kFirst) storage_->state = Unlock;
  graphic_ = std::make_unique<DecoWorldGraphic>(*this);
  library.WorldLib[Id()] = this;
  for (int areaId : config.AreaIds) {
    if (auto* row = DecorationConfigManager::Instance().GetAreaConfig(areaId))
      areas_.push_back(std::make_unique<DecoArea>(*row, storage_->areasData.GetOrAdd(areaId), *this));
    else
      Log::Warning("areaConfig is null:{0}", areaId);
  }
  // Has to wait until the areas exist, since it compares each with the one before.
  OpenWhatIsEarned();
}

DecoArea* DecoWorld::FindArea(int areaId) const {
  const auto found = std::ranges::find(areas_, areaId, &DecoArea::Id);
  return found == areas_.end() ? nullptr : found->get();
}

bool DecoWorld::IsLocked() const { return storage_->state == Lock; }

void DecoWorld::TryUnlock() {
  storage_->state = Unlock;
  if (!areas_.empty()) areas_.front()->Unlock();
}

bool DecoWorld::TryWorldFinish() {
  if (!std::ranges::all_of(areas_, &DecoArea::IsFinish)) return false;
  graphic_->ShowComingSoon();
  return true;
}

// Calling this has an effect: when it holds, the next world is unlocked. That world is found by
// Id() + 1, so ids must follow one another without gaps.
bool DecoWorld::IsFinish() {
  if (!std::ranges::all_of(areas_, [](auto& area) { return area->IsFinish() || area->Id() >= kFirstEventArea; }))
    return false;
  if (auto* next = library_.WorldLib.Find(Id() + 1)) next->TryUnlock();
  return true;
}

int DecoWorld::GetCurrentAreaId() const {
  for (auto& area : areas_)
    if (area->IsUnlock() && !area->IsFinish()) return area->Id();
  return 0;
}

int DecoWorld::GetCurrentStageId() const {
  // Goes from the last area to the first, so the furthest open area wins, while GetCurrentAreaId
  // takes the nearest. When nothing is open, the last area's last stage is the answer.
  for (auto area = areas_.rbegin(); area != areas_.rend(); ++area) {
    if (!(*area)->IsUnlock() || (*area)->IsFinish()) continue;
    for (auto& stage : (*area)->StageList())
      if (!stage->Locked() && !stage->IsFinish()) return stage->Id();
  }
  return areas_.empty() || areas_.back()->StageList().empty() ? 0 : areas_.back()->StageList().back()->Id();
}

OrderedMap<int, std::vector<DecoNode*>> DecoWorld::GetUnlockAndNotOwnedNodes() const {
  OrderedMap<int, std::vector<DecoNode*>> open;
  for (auto& area : areas_) {
    if (!area->IsUnlock() || area->Config().HideAreaInDeco) continue;
    // Points that are paid for but have no design yet are included. An open area without such
    // points still gets an empty entry.
    std::ranges::copy_if(area->Points(), std::back_inserter(open[area->Id()]),
                         [](auto* node) { return !node->Locked() && !node->IsFinish(); });
  }
  return open;
}

// The main progress comes first, in the designers' order.
DecoNode* DecoWorld::GetSuggestNode() const {
  DecoNode *main = nullptr, *rare = nullptr;
  for (auto& area : areas_) {
    for (auto* node : area->Points()) {
      if (!node->SuggestTest()) continue;
      if (node->CanPassTest()) rare = node;
      // The strict comparison keeps the first of equal levels: levels 3, 1, 1 give the second
      // point. For rare coins the last match stays.
      if (node->CostsCoins() && (!main || node->Config().SuggestLevel < main->Config().SuggestLevel)) main = node;
    }
  }
  return main ? main : rare;
}

void DecoWorld::UpdateSuggestNode() {
  // The list is shared by the worlds and holds plain pointers in table order, not by SuggestLevel.
  // It must not outlive the points.
  library_.SuggestNode.clear();
  for (auto& area : areas_)
    std::ranges::copy_if(area->Points(), std::back_inserter(library_.SuggestNode), &DecoNode::SuggestTest);
}

void DecoWorld::Select(DecoNode* node, int itemId, bool fromFirstBuy) {
  SelectedNode = node;
  // Without a node the area chosen earlier stays selected, and the checks below apply to it.
  if (node) SelectedArea = &node->Area();
  if (!SelectedArea) return CommonUtils::ShowTipAtTouchPosition("UI_explain1");
  if (!SelectedArea->IsUnlock()) return CommonUtils::ShowTipAtTouchPosition("UI_explain2");
  EventDispatcher::Instance().DispatchEventImmediately(EventEnum::SELECT_NODE, {itemId, fromFirstBuy});
}

// The game may have ended right after a building, or an update may have brought the area after the last.
void DecoWorld::OpenWhatIsEarned() {
  DecoArea* before = nullptr;
  for (auto& area : areas_) {
    // Finishing a stage unlocks the next, so table order lets one pass close several.
    for (auto& stage : area->StageList()) stage->TryFinish();
    area->TryFinish();
    const bool isDue = before && before->IsFinish() && !area->IsUnlock();
    if (isDue) area->Unlock();
    area->RemoveMask();
    // A load opens at most one area this way; those after it are left for a later one.
    if (isDue) return;
    before = area.get();
  }
}
