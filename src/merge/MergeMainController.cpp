/*
 * Turns clicks, drags and game events on the main merge screen into calls on MergeManager, then
 * shows the result. PrivateAwake binds the handlers, and OnEnable redraws bag button, reward box
 * and cells from the model, since no copy of them is kept here. Rewards go from the box to a free
 * cell. Items go from a cell to the bag through OnDragIn, which only highlights the bag, and
 * OnDrop, which does the move; both take the cell from the board's activeIndex.
 */
#include "merge/MergeMainController.h"

#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "app/SettingManager.h"
#include "app/audio/AudioManager.h"
#include "economy/level/FunctionUnlock.h"
#include "framework/helpers/CommonUtils.h"
#include "framework/helpers/Global.h"
#include "merge/MergeEvent.h"
#include "merge/MergeNeighbours.h"
#include "merge/MergeSounds.h"
#include "merge/balloon/MergeMainBalloon.h"
#include "merge/info/MergeResourceManager.h"
#include "net/GameBIManager.h"
#include "ui/Entries.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

namespace {

constexpr int kMain = MergeBoardEnum::Main;
// With 120 rewards waiting, RefreshRewards writes 99.
constexpr int kLargestNumber = 99;  // that the red point has room for

bool HasBag() { return FunctionUnlock::IsOpen(FuncUnlockType::Bag); }

// The first gift waits until the tutorial is through with the first generator and the first repair.
bool IsHeldBack(int reward, const MergeBoard& board) {
  // Tapping the box does nothing while reward 1001 is first, a 100004 stands on the board and 281
  // is unfinished. Without a 100004 there, the gift can be taken at once.
  constexpr int kFirstGift = 1001, kFirstGenerator = 100004, kAfterFirstRepair = 281;
  return reward == kFirstGift && !Tutorial().isFinished(kAfterFirstRepair) &&
         !board.GetGridsById(kFirstGenerator).empty();
}

}  // namespace

void MergeMainController::PrivateAwake() {
  instance_ = this;
  isPlayDefaultAudio = false;
  CommonUtils::NotchAdapte(root);
  bag->onClick += {this, &MergeMainController::OnClickBagBtn};
  reward->onClick += {this, &MergeMainController::OnClickRewardBtn};
  back->onClick += {this, &MergeMainController::OnClickBackBtn};
  Tutorial().RegisterTarget(GuideTargetType::GetReward, rewardBtnTrans(), {.topLayers = {rewardBtnTrans()}});
  Tutorial().RegisterTarget(GuideTargetType::UnlockDeco, backTrans(), {.topLayers = {backTrans()}});
  Entries().SetParent(EntryPlace::Board, boardEntries);
  Every(1, &MergeMainController::MakeEntries);

  auto& bus = EventDispatcher::Instance();
  bus.AddEventListener(EventEnum::MERGE_BOARD_DRAGIN, {this, &MergeMainController::OnDragIn});
  bus.AddEventListener(EventEnum::MERGE_BOARD_POINTERUP, {this, &MergeMainController::OnDrop});
  bus.AddEventListener(EventEnum::MERGE_REWARD_REFRESH, {this, &MergeMainController::RefreshRewards});
  bus.AddEvent<EventMergeBoardRefresh>({this, &MergeMainController::OnBoardChanged});
  // RefreshBag asks HasBag anew on both events, so a bag unlocked meanwhile appears without
  // reopening the screen.
  for (auto event : {EventEnum::TASK_COMPLETE_REFRESH, EventEnum::OnLevelUp})
    bus.AddEventListener(event, {this, &MergeMainController::RefreshBag});
}

void MergeMainController::Start() {
  CommonUtils::SetShieldButTime(reward->GetNode(), 0);  // several rewards may be taken in a row
}

void MergeMainController::OnEnable() {
  UIWindowController::OnEnable();
  boards_.RefreshBubbleInfo();
  PlayBagAnim("normal");
  RefreshBag();
  RefreshRewards();
  board->RefreshAllGridState();
  // The handle is kept so that OnDisable can stop the checks; the next OnEnable starts a new
  // timer.
  balloonTimer_ = Every(60, {this, [this] { Balloon().Check(); }}, 60);
}

MergeMainBalloon& MergeMainController::Balloon() const { return *balloon->Get<MergeMainBalloon>(); }

Task<> MergeMainController::PlayAnimation(bool isAppear) {
  co_await CommonUtils::PlayAnimation(screen, isAppear ? "appear" : "disappear", {}, {},
                                      /*isPlaySound=*/true);
}

void MergeMainController::SetGuideMaskActive(bool isActive) {
  if (guideMask) guideMask->SetActive(isActive);
}

// Asking for entries makes those that have become due.
void MergeMainController::MakeEntries() { Entries().GetDynamicEntries(EntryPlace::Board); }

// --- Reward box ---

void MergeMainController::RefreshRewards() {
  const int count = boards_.GetRewardCount(kMain);
  reward->GetNode()->SetActive(count > 0);
  // Leaves before the first reward is dereferenced, since an empty box has none.
  if (count == 0) return;
  rewardCount->SetText(std::min(count, kLargestNumber));
  if (auto* row = boards_.Row(*boards_.GetRewardItem(0, kMain)))
    rewardIcon->SetSprite(MergeConfigManager::Instance().mergeIcon(row->Image));
}

void MergeMainController::OnClickRewardBtn() {
  // This shared pointer keeps the record alive, so its id can still be read after TakeReward.
  auto first = boards_.GetRewardItem(0, kMain);
  if (!first || IsHeldBack(first->id, *board)) return;
  // The search starts around the active cell and is checked before anything is taken: on a full
  // board it gives -1, the prompt appears and the reward stays in the box.
  const int cell = boards_.FindEmptyGrid(board->activeIndex(), kMain);
  const auto from = reward->GetNode()->Position();
  if (cell < 0) return MergePromptManager::Instance().ShowTextPrompt("UI_board_full", from, 1.5f);

  board->Deselect();
  boards_.TakeReward(cell, kMain);
  board->FlyFrom(from, cell);
  AudioManager::Instance().PlaySound(MergeSounds::kItemOut);
  if (MergeConfigManager::Instance().GetItemType(first->id) == MergeItemType::box)
    GameBIManager::Instance().SendGameEvent(GameEventType::GameEventChestPop);
  RefreshRewards();
  // A hand that pointed at the box follows its find onto the board.
  auto& sources = MergeResourceManager::Instance();
  // The search is ended and begun again for the same id, so that it works with the board as it is
  // now that the reward lies there.
  if (const int wanted = sources.Wanted()) {
    sources.CancelMergeResource();
    sources.GetMergeResource(wanted, /*containsSelf=*/true);
  }
  MergeNeighbours::Instance().onMoment(MergeNeighbours::Moment::RewardTaken, first->id);
}

// --- Bag ---

void MergeMainController::RefreshBag() { bag->GetNode()->SetActive(HasBag()); }

void MergeMainController::OnClickBagBtn() {
  Tutorial().FinishCurrent(GuideTargetType::MergeBoardFullGuideBag);
  Tutorial().FinishCurrent(GuideTargetType::MergeBoardGuideBag);
  if (HasBag()) UIManager::Instance().OpenWindow(UINameConst::UIPopupMergePackage);
}

void MergeMainController::OnBoardChanged(const CellChange* change) {
  const auto source = change ? change->source : RefreshItemSource::none;
  // Only these four sources set the bag moving. An item that comes out of the bag, for instance,
  // gives no hint to put it back.
  const bool isNew = source == RefreshItemSource::product || source == RefreshItemSource::timeProduct ||
                     source == RefreshItemSource::rewards || source == RefreshItemSource::deathAdd;
  if (isNew && boards_.MergeBoardIsFull(kMain)) PlayBagAnim("loop");  // there is room in here
}

bool MergeMainController::IsOverBag(const BaseEvent& event) const {
  const auto hit = event.datas.Get<Ref<Node>>(0);
  return hit && hit->IsBelow(&*bag->GetNode()) && HasBag();
}

void MergeMainController::OnDragIn(const BaseEvent& event) {
  ShowOverBag(IsOverBag(event) && boards_.IsOpen(board->activeIndex(), kMain));
}

void MergeMainController::ShowOverBag(bool isOver) {
  // Without this, each further drag event over the bag would start the scaling again.
  if (isOverBag_ == isOver) return;
  isOverBag_ = isOver;
  ScaleTo(bag->GetNode(), isOver ? 1.2f : 1, 0.12).SetEase(Ease::OutBack);
  bagOpen->SetActive(isOver);
}

void MergeMainController::OnDrop(const BaseEvent& event) {
  // Comes first so that the bag shrinks back whichever return below is taken.
  ShowOverBag(false);
  const int cell = board->activeIndex();
  if (!IsOverBag(event) || !boards_.IsOpen(cell, kMain) || !boards_.IsBoardItemExist(cell, kMain)) return;
  auto item = boards_.GetBoardItem(cell, kMain);
  auto& prompts = MergePromptManager::Instance();
  const auto place = bag->GetNode()->Position();
  // A chest of this kind with 30 seconds left on its clock is refused; with 0 left the Countdown
  // is false and it may go in.
  const bool isOpening = MergeConfigManager::Instance().GetActiveCostType(item->id) == ActiveCostType::time_inactive &&
                         boards_.GetLeftActiveTime(*item);
  if (isOpening) return prompts.ShowTextPrompt("ui_tips_chest_drop_package", place, 1);
  if (boards_.IsBagFull(kMain)) return prompts.ShowTextPrompt("UI_inventory_full", place, 1);
  // PauseCd takes a cell index, so it has to run while the item still lies there. The bag gets the
  // item before RemoveBoardItem sends its event, so listeners already find it stored.
  boards_.PauseCd(cell, kMain);
  boards_.AddBagItem(item, kMain);
  boards_.RemoveBoardItem(cell, kMain);
  AudioManager::Instance().PlaySound(MergeSounds::kBag);
  // An earlier run would hide the node at the end of its own two seconds: with drops at 0 and 1.5
  // seconds, the second effect would show for only half a second.
  bagEffect_.Stop();
  bagEffect_ = Run(ShowBagEffect());
}

Task<> MergeMainController::ShowBagEffect() {
  // Switched off first, so that a node left on by a stopped run is activated afresh.
  bagTaken->SetActive(false);
  bagTaken->SetActive(true);
  co_await Seconds(2);
  bagTaken->SetActive(false);
}

void MergeMainController::OnClickBackBtn() {
  if (!Tutorial().CanBackHome()) return;
  // The guide step is finished even if the world is not ready and only the hint appears.
  Tutorial().FinishCurrent(GuideTargetType::UnlockDeco);
  if (!SceneHooks::Instance().world.IsWorldReady) return Global::ShowHint("&key.UI_common_ComingSoon");
  SceneFsm::Instance().ChangeState(StatusType::Transition, {StatusType::BackHome});
}
