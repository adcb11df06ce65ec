/*
 * Plays what follows a confirmed design, as one chain of awaited coroutines. PlayBuilding picks
 * BuildFirst for a point that isn't finished and Rebuild for one that is. Both change the node
 * before they show anything, so the waits afterwards are presentation. One StoryBlock lives in
 * PlayBuilding and is passed down by pointer, which holds because the tasks below it are awaited.
 * At the end HIDE_NODE_BUY carries the node's id, by which MainDecorationController knows that
 * something was built.
 */
#include "decoration/views/BuildingSequence.h"

#include "app/UserData.h"
#include "app/audio/AudioManager.h"
#include "config/ad/ADConstDefine.h"
#include "decoration/DecoManager.h"
#include "decoration/DecoSounds.h"
#include "decoration/DecorationHooks.h"
#include "decoration/StoryBlock.h"
#include "decoration/world/NodeBubbleManager.h"
#include "decoration/world/NodeBubbles.h"
#include "economy/AdHooks.h"
#include "economy/bar/CurrencyGroupManager.h"
#include "economy/flights/FlyGameObjectManager.h"
#include "economy/level/ExperenceModel.h"
#include "framework/time/CoroutineManager.h"
#include "net/GameBIManager.h"
#include "ui/AnimControlManager.h"
#include "ui/UIManager.h"

namespace {

auto& Events() { return EventDispatcher::Instance(); }
auto& Groups() { return AnimControlManager::Instance(); }
auto& Bubbles() { return NodeBubbleManager::Instance(); }

Task<> AnnounceNewDay() {
  const Signal closed;
  const Callback<void()> complete = [closed] { closed.Complete(); };
  // It waits only if the window did open, since otherwise nothing would complete the signal.
  if (UIManager::Instance().OpenWindow(UINameConst::UIPopupTaskNewDay, {complete})) co_await closed;
}

// Play stays away until it works. Only when items are to land on it, it comes a little earlier.
void ShowPlayForItems() { Groups().AnimShow(AnimKey::Main_Bottom, true); }

// Looks at the rewards for leaving the present level, so it has to be asked before GainLevels
// runs. One reward that isn't a resource is enough.
bool LevelBringsItems() {
  auto& levels = ExperenceModel::Instance();
  const auto isItem = [](const ResData& gift) { return !UserData::IsResource(gift.id); };
  return std::ranges::any_of(levels.RewardsForLeaving(levels.GetLevel()), isItem);
}

// The hold belongs to BuildFirst, which awaits this task, so the pointer stays good. The rewards
// come by value because they are used after a wait.
Task<> FlyRewards(std::vector<ResData> rewards, CurrencyGroupManager::Hold* hold) {
  co_await Groups().AnimShowAsync(AnimKey::Main_ResBar, true);
  const Signal landed;
  FlyGameObjectManager::Instance().FlyObject(
      rewards, [landed] { landed.Complete(); }, &ShowPlayForItems);
  // The rewards are held back until their flight has been started, and not until it lands.
  hold->reset();
  co_await landed;
  for (auto event : {EventEnum::ASMR_REFRESH_REDPOINT, EventEnum::DIG_TRENCH_REFRESH_REDPOINT,
                     EventEnum::FISH_EAT_FISH_REFRESH_REDPOINT, EventEnum::ONE_PATH_REFRESH_REDPOINT,
                     EventEnum::CONNECT_LINE_REFRESH_REDPOINT})
    Events().DispatchEvent(event);
}

// Turns the camera to the new area, opens the lock on its first node and then lifts the fog. An
// area without a first node, or whose lock has no bubble, goes straight from the camera to the
// sound and the fog.
Task<> RevealArea(Ref<DecoArea> area, StoryBlock* block) {
  auto& map = DecorationHooks::Instance().map;
  map.ForceLoadCurrentChunk();
  Groups().AnimShow(AnimKey::Main_Bottom, false);
  auto* first = area->FirstNode();
  // Asked for before the camera moves, so that the lock is there to be opened when it arrives.
  if (first) Bubbles().KeepLockInSight(*first);
  co_await area->World().Camera().PlayAreaFinishCameraAnimation(area->Id());
  if (auto* lock = first ? Bubbles().GetBubble(NodeBubbleManager::Lock, *first) : nullptr) {
    co_await static_cast<LockBubbleController*>(lock)->PlayUnLockAnim();
    // The bubble may go only after its animation has been awaited, because that runs on the
    // bubble's own controller.
    Bubbles().UnLoadBubble(*first);
  }
  AudioManager::Instance().PlaySound("sfx_ui_area_unlock");
  DecorationHooks::Instance().home.PlayUnLockRoomEffect();
  area->RemoveMask();
  co_await map.LiftFog(area->Id());
  DecorationHooks::Instance().onCameraMoved();
  if (area->GetGraphic().IsResReady()) co_await block->Tell(StoryTrigger::UnLockNewArea, area->Id());
}

// A movie that was seen rules out a chapter, and a chapter rules out the move to the next point.
// The half second passes in each case.
Task<> GoOnToNextPoint(Ref<DecoNode> built, bool hasSeenMovie) {
  bool isInChapter = false;
  if (!hasSeenMovie) isInChapter = co_await DecorationHooks::Instance().chapters.EnterAfterNode(*built);
  if (!isInChapter && built->CostsCoins()) Events().DispatchEvent(EventEnum::FocusOnSuggestNode, {built});
  co_await Seconds(0.5);
}

Task<> BuildFirst(Ref<DecoNode> node, int itemId, StoryBlock* block) {
  // Read before the purchase changes it, because BuildFirstItem needs to know what stood there.
  auto* before = node->CurrentItem();
  const auto earned = node->BuyFirstItem(itemId);
  auto hold = CurrencyGroupManager::Instance().HoldBack(earned.rewards);
  const Ref<DecoArea> next = node->Area().NextArea();
  // The lock is read before and after the unlocking. An area that was open already gives false
  // here, so it isn't revealed a second time.
  const bool wasLocked = next && !next->IsUnlock();
  node->UnlockNextAfterFirstBuy();
  node->World().UpdateSuggestNode();
  const bool hasOpened = wasLocked && next->IsUnlock();

  Bubbles().UnLoadBubble(*node);
  co_await node->GetGraphic().BuildFirstItem(before);
  AudioManager::Instance().PlaySound(DecoSounds::kBuilt);
  Groups().AnimShow(AnimKey::Main_ResBar, true);  // in its place before the rewards aim at it
  co_await node->World().Camera().FocusDefaultCameraSize();
  co_await block->Tell(StoryTrigger::BuyNodeShowSuccess, node->Id());
  if (earned.isNewDay) co_await AnnounceNewDay();
  co_await FlyRewards(earned.rewards, &hold);

  if (hasOpened) co_await RevealArea(next, block);

  // Kept in a variable because it is needed again below, after GainLevels has run.
  const bool gainsLevel = CurrencyGroupManager::IsGainingLevel();
  if (gainsLevel && LevelBringsItems()) ShowPlayForItems();
  co_await block->LetThrough(CurrencyGroupManager::Instance().GainLevels());
  if (!hasOpened) {
    // Starts as false, and KeepResult puts the movie's answer into it, since LetThrough is awaited
    // here without a result.
    const auto hasSeenMovie = std::make_shared<bool>();
    co_await block->LetThrough(
        KeepResult(PlayMovie(StoryMovieTrigger::FinishNode, std::to_string(node->Id())), hasSeenMovie));
    co_await GoOnToNextPoint(node, *hasSeenMovie);
    AdHooks::Instance().playInterstitial(ADConstDefine::IN_Room_Decorate);
  }
  // Started but not awaited, so PlayBuilding can finish without waiting for the popups.
  if (gainsLevel) CoroutineManager::Instance().StartCoroutine(DecorationHooks::Instance().home.LevelUpPopUIViewLogic());
}

Task<> Rebuild(Ref<DecoNode> node, int itemId, StoryBlock* block) {
  // DecoChoseNodeView sends -1 when the point offers no design, and then there is nothing to
  // replace.
  if (itemId < 1) co_return;
  // Compared before ReplaceItem, after which the current item could no longer tell whether the
  // design is another one.
  const bool isOther = !node->CurrentItem() || node->CurrentItem()->Id() != itemId;
  node->ReplaceItem(itemId);
  co_await node->GetGraphic().ReplaceItem(isOther);
  co_await block->Tell(StoryTrigger::DecoItemSuccess, itemId);
}

}  // namespace

Task<> PlayBuilding(Ref<DecoNode> node, int itemId) {
  StoryBlock block;
  Groups().AnimShow(AnimKey::Der_Select, false);
  // Node 101002 is reported under 101. Without a design, the node's own id stands in for the
  // item's.
  GameBIManager::Instance().SendDecoEvent_ChangeItem(node->Id() / 1000, node->Id(),
                                                     std::to_string(itemId > 0 ? itemId : node->Id()));
  if (auto* leader = node->LeadDependedNode(itemId)) leader->GetGraphic().ShowCurrentItem();
  // IsFinish is asked before either task runs, as the first purchase may change its answer.
  auto building = GuardedTask(node->IsFinish() ? Rebuild(node, itemId, &block) : BuildFirst(node, itemId, &block));
  co_await building;
  node->World().SelectedNode = nullptr;
  Events().DispatchEventImmediately(EventEnum::HIDE_NODE_BUY, {node->Id()});
}
