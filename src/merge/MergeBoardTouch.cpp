// How a touch becomes a move: press, drag, release, and the chain of procedures that a drop runs through.

#include "app/SettingManager.h"
#include "app/audio/AudioManager.h"
#include "framework/events/EventDispatcher.h"
#include "framework/helpers/CommonUtils.h"
#include "merge/MergeBoard.h"
#include "merge/MergeConfirm.h"
#include "merge/MergeNeighbours.h"
#include "merge/MergeSounds.h"
#include "merge/info/MergeResourceManager.h"
#include "net/GameBIManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"
#include "ui/popups/UIPopupNoticeController.h"

using Moment = MergeNeighbours::Moment;

namespace {

// MoveHome also uses this as the cell's cooldown, so an item can't be pressed or dropped on while
// it slides.
constexpr double kWayHome = 0.3;     // seconds
constexpr float kTremble = 0.2f;     // of a cell that a finger may move in a tap
constexpr float kProbeInset = 10;    // of the places around a drop that an equal item draws in
constexpr double kGripCloses = 0.1;  // seconds until a lifted item sits under the finger
constexpr std::string_view kTapSound = "button_tab_click", kDropSound = "sfx_item_drop";

void Play(std::string_view sound) { AudioManager::Instance().PlaySound(sound); }

void Tell(std::string_view event, Args datas) {
  EventDispatcher::Instance().DispatchEventImmediately(event, std::move(datas));
}

}  // namespace

// The first procedure to return true ends the chain, so the order matters. Negative targets must
// be gone before the later steps use target as a cell, and the held item's own cell must be
// handled before the equal id test, which it would pass. Default accepts whatever is left and
// stays last.
const MergeBoard::Procedure MergeBoard::kProcedures[] = {
    &MergeBoard::Procedure_Guide,           &MergeBoard::Procedure_BoardOutside, &MergeBoard::Procedure_BoardSameGrid,
    &MergeBoard::Procedure_GridCD,          &MergeBoard::Procedure_SameGridItem, &MergeBoard::Procedure_Tool,
    &MergeBoard::Procedure_LockAndNoBubble, &MergeBoard::Procedure_EatBuild,     &MergeBoard::Procedure_SpeedUp,
    &MergeBoard::Procedure_Default};

bool MergeBoard::OnPointer(PointerEvent& event) {
  // With no finger recorded, value_or yields the event's own finger, so the first one to come down
  // takes over. Events of a second finger are consumed without effect until the first is lifted.
  const bool isPlaying = event.finger == finger_.value_or(event.finger);
  switch (event.kind) {
    case PointerEvent::Down:
      if (!isPlaying) return true;
      finger_ = event.finger;
      OnPress(event.In(content.get()));
      return true;
    case PointerEvent::BeginDrag: return true;
    case PointerEvent::Drag:
      if (isPlaying) OnDrag(event);
      return true;
    case PointerEvent::Up:
      if (!isPlaying) return true;
      finger_.reset();
      OnRelease(event);
      return true;
    default: return false;
  }
}

void MergeBoard::OnPress(Vec2 place) {
  MergeResourceManager::Instance().CancelMergeResource();
  const int index = PosToIndex(place);
  auto view = ViewAt(index);
  // Returning here leaves activeIndex_ unset, so the drag and release that follow find nothing to
  // move.
  if (!view || GetGridByIndex(index)->cd > Clock::Time() || boards_.IsBox(index, boardID())) return;
  activeIndex_ = index;
  isDragged_ = false;
  pressPlace_ = place;
  view->GetNode()->SetLast();
  // Items in the middle of an animation are raised again, so that the pressed one doesn't cover
  // them.
  for (auto& grid : grids_)
    if (grid.isAnim && grid.board) grid.board->GetNode()->SetLast();
  view->RefreshHamsterBubble();
  CancelTip();
  // An item that can't be moved still becomes active and can be tapped; it just isn't lifted.
  if (IsMovable(index) && !GetGridByIndex(index)->isAnim) view->Lift(true);
}

void MergeBoard::OnDrag(PointerEvent& event) {
  auto view = ViewAt(activeIndex_);
  if (!view) return;
  // The item stays put and is selected once. isDragged_ remains false, so the release still
  // targets its own cell.
  if (!IsMovable(activeIndex_)) {
    if (activeIndex_ != selectIndex_) SelectFocus(activeIndex_);
    return;
  }
  fingerPlace_ = event.In(content.get());
  if (!isDragged_) {
    const auto way = fingerPlace_ - pressPlace_;
    // Both axes must stay under the limit to count as a tap. In a cell 100 wide and high, a move
    // of 19 by 19 is ignored and one of 20 by 0 starts the drag.
    if (std::abs(way.x) < kTremble * gridSize_.x && std::abs(way.y) < kTremble * gridSize_.y) return;
    isDragged_ = true;
    view->Land();
    view->Lift(true);
    // Hides the frame without telling listeners; OnRelease tells them if nothing is selected by
    // then.
    SelectFocus(-1);
    view->SetTaskStatus(/*isWanted=*/false, /*isComplete=*/false);
    view->SetGarageCleanupStatus(false);
    MergeNeighbours::Instance().onMoment(Moment::Dragged, view->id());
    // The item keeps its offset from the finger at first and the tween shrinks that to zero, so it
    // doesn't jump. An offset of (30, -10) is (15, -5) when open reaches 0.5. The finger's place
    // is read afresh at each step, so the item follows it meanwhile.
    const auto grip = Vec2(view->GetNode()->LocalPosition()) - fingerPlace_;
    grip_ = TweenFloat(this, 1, 0, kGripCloses, {this, [this, grip](float open) {
                                                   if (auto held = ViewAt(activeIndex_))
                                                     held->GetNode()->SetLocalPosition(fingerPlace_ + grip * open);
                                                 }});
  }
  // While the tween runs it places the item; setting the position here as well would make it jump
  // under the finger.
  if (!grip_.Running()) view->GetNode()->SetLocalPosition(fingerPlace_);
  Tell(EventEnum::MERGE_BOARD_DRAGIN, {event.hit});
  const int target = FindSameIndex(fingerPlace_, activeIndex_);
  Light(IsUseful(target) ? target : -1);
  // Light may have just raised the target, so the held item has to go back on top.
  view->GetNode()->SetLast();
}

void MergeBoard::OnRelease(PointerEvent& event) {
  // Read before Light(-1) clears it. The lit cell wins over a new search, so the drop lands where
  // the player saw the highlight.
  const int lit = litIndex_;
  Light(-1);
  // A tween still running would go on pulling the item to the finger after it is dropped.
  grip_.Kill();
  if (activeIndex_ < 0) return;
  if (auto held = ViewAt(activeIndex_)) held->Lift(false);
  int target = activeIndex_;
  if (isDragged_) target = lit >= 0 ? lit : FindSameIndex(event.In(content.get()), activeIndex_);
  // The bag button may take the item out of its cell.
  Tell(EventEnum::MERGE_BOARD_POINTERUP, {event.hit});
  // A button beside the board is no cell, however near; one that floats over it hides none.
  const bool isBeside = !content->LocalRect().Contains(event.In(content.get()));
  if (isBeside && event.hit && event.hit->GetInParents<Button>()) target = -1;
  // The cell is checked again because a listener of the event above may have emptied it; the
  // procedures read the held item's view without a test.
  if (!IsEmpty(activeIndex_)) {
    // By default the focus returns to the held item's cell. A procedure that moves, merges or uses
    // the item sets focusIndex_ to the target, and isMerge_ picks the shake over the click.
    focusIndex_ = activeIndex_;
    isMerge_ = false;
    for (auto procedure : kProcedures)
      if ((this->*procedure)(target)) break;
    if (activeIndex_ >= 0 && !boards_.IsBox(activeIndex_, boardID()) && (IsMovable(activeIndex_) || !isDragged_)) {
      SelectFocus(focusIndex_, isMerge_);
      if (!isDragged_) MergeNeighbours::Instance().onMoment(Moment::Selected, GetGridByIndex(focusIndex_)->id);
    }
    RefreshGridState(focusIndex_);
  }
  // Must come before AutoTips, which gives no hint while a cell is active.
  activeIndex_ = -1;
  if (selectIndex_ < 0) TellSelected();
  AutoTips();
  MergeNeighbours::Instance().onMoment(Moment::Released, 0);
}

// Ends a touch without running any procedure: the held item slides home and the next finger is
// accepted. activeIndex_ is cleared before AutoTips for the same reason as in a release.
void MergeBoard::RestoreInput() {
  finger_.reset();
  Light(-1);
  grip_.Kill();
  const int held = std::exchange(activeIndex_, -1);
  if (!ViewAt(held)) return;
  ViewAt(held)->Lift(false);
  MoveHome(held);
  RefreshGridState(held);
  if (selectIndex_ < 0) TellSelected();
  AutoTips();
}

void MergeBoard::LockBoard(bool isLocked) { content->Get<Graphic>()->touchable = !isLocked; }

// Looks for an equal, open item around the place before settling for the cell right under it,
// which makes merging more forgiving. In cells 140 wide the probes lie 60 to the left and right.
// The first match wins, even if the finger is over another cell. The result may be negative when
// the place is off the board, and index must be a real cell.
int MergeBoard::FindSameIndex(Vec2 place, int index) const {
  const int id = GetGridByIndex(index)->id;
  const float x = std::trunc(gridSize_.x / 2) - kProbeInset, y = std::trunc(gridSize_.y / 2) - kProbeInset;
  for (auto probe : {Vec2(-x, y), Vec2(x, y), Vec2(-x, -y), Vec2(x, -y)}) {
    const int cell = PosToIndex(place + probe);
    if (cell >= 0 && cell != index && GetGridByIndex(cell)->id == id && IsOpen(cell)) return cell;
  }
  return PosToIndex(place);
}

// At most one cell is lit. Passing -1 only puts out the old one, whose item may be gone already.
void MergeBoard::Light(int index) {
  if (index == litIndex_) return;
  if (auto old = ViewAt(litIndex_)) old->SetMergeStatus(false);
  litIndex_ = index;
  if (auto view = ViewAt(index)) {
    view->SetMergeStatus(true);
    view->GetNode()->SetLast();
  }
}

void MergeBoard::SelectFocus(int index, bool isMergeAnim, bool isPlayAnim) {
  selectIndex_ = index;
  auto view = ViewAt(index);
  if (view) {
    focus_->Focus(focusNode->Parent()->ToLocal(IndexToPosition(index)), rows_.IsMaxLevel(view->id()));
    if (isPlayAnim && !GetGridByIndex(index)->isAnim && !boards_.IsBox(index, boardID()))
      view->PlayAnimator(isMergeAnim ? "object_shake" : "click");
  } else {
    focus_->Hide();
  }
  // Clearing the selection is silent here, so that a drag doesn't report it at once; Deselect and
  // OnRelease report it themselves.
  if (index >= 0) TellSelected();
  PlayTipsAnimation();
}

void MergeBoard::Deselect() {
  SelectFocus(-1);
  TellSelected();
}

void MergeBoard::TellSelected() {
  auto* grid = GetGridByIndex(selectIndex_);
  // With no cell selected the pair is (0, 0). 0 is also a real cell index, so the first number
  // alone doesn't show that nothing is selected.
  Tell(EventEnum::MERGE_BORAD_SELECTED_GRID, {grid ? std::pair(selectIndex_, grid->id) : std::pair(0, 0), boardID()});
}

void MergeBoard::MoveHome(int index) {
  auto& grid = GridAt(index);
  if (!grid.board) return;
  grid.board->SetMergeStatus(false);
  grid.board->SlideTo(IndexToPos(index), kWayHome);
  grid.cd = Clock::Time() + kWayHome;
}

// Exchanges the cells in the model and in the grid together, since both are read by index. Each
// view is then bound to its new cell and slides there: after swapping 4 and 9, the view from 4 is
// bound to 9. The target may be empty, which makes this a plain move.
void MergeBoard::Swap(int source, int target) {
  boards_.SwapBoardItem(source, target, boardID());
  std::swap(GridAt(source), GridAt(target));
  Play(kDropSound);
  for (int index : {source, target}) {
    if (auto view = ViewAt(index)) {
      view->Bind(boardID(), index);
      view->GetNode()->SetLast();
    }
    MoveHome(index);
  }
}

// --- Procedures ---

bool MergeBoard::GoHome() {
  // The result is true so that a procedure can write "condition && GoHome()" and end the chain
  // just when the condition holds.
  if (isDragged_) Play("sfx_item_back");
  MoveHome(activeIndex_);
  return true;
}

// While the tutorial shows one merge, no other drop counts.
bool MergeBoard::Procedure_Guide(int target) {
  // The expected drop returns false here and is merged by a later procedure. A tap on the held
  // item's own cell is refused too, unless that cell is the end of the shown merge.
  return Tutorial().MergeStartIndex() >= 1 && target != Tutorial().MergeEndIndex() && GoHome();
}

bool MergeBoard::Procedure_BoardOutside(int target) { return target < 0 && GoHome(); }

// The first tap selects, the next one on the selected cell operates its item.
bool MergeBoard::Procedure_BoardSameGrid(int target) {
  if (target != activeIndex_) return false;
  if (isDragged_) MoveHome(target);
  // Starting a drag sets selectIndex_ to -1, so an item dropped back on its own cell isn't
  // operated. The selection changes only after the procedures, so a first tap still sees the old
  // one here.
  if (target == selectIndex_ && Tutorial().CanProduct())
    OperateItem(target);
  else
    Play(isDragged_ ? kDropSound : kTapSound);
  return true;
}

// The cell's item is on its way home, or the model holds one there that hasn't been seen yet.
bool MergeBoard::Procedure_GridCD(int target) {
  const bool isUnseen = !ViewAt(target) && boards_.IsBoardItemExist(target, boardID());
  return (isUnseen || GetGridByIndex(target)->cd > Clock::Time()) && GoHome();
}

bool MergeBoard::Procedure_SameGridItem(int target) {
  const int id = GetGridByIndex(activeIndex_)->id;
  if (GetGridByIndex(target)->id != id) return false;
  if (rules_.CanMerge(activeIndex_, target)) {
    isMerge_ = true;
    focusIndex_ = target;
    // Read before the merge, which may take the held view away; the merged view needs the place to
    // draw the twin in from.
    const auto held = ViewAt(activeIndex_)->GetIconPosition();
    rules_.MergeCells(activeIndex_, target);
    if (auto merged = ViewAt(target)) merged->DrawInTwin(held);
    MergeNeighbours::Instance().onMoment(Moment::Merged, id);
    return true;
  }
  // Twins that can't merge change places, unless one of them is held fast.
  const bool isFree = IsOpen(activeIndex_) && (IsOpen(target) || boards_.IsBubble(target, boardID()));
  if (!isFree) return GoHome();
  focusIndex_ = target;
  Swap(activeIndex_, target);
  return true;
}

bool MergeBoard::Procedure_Tool(int target) {
  const auto type = ViewAt(activeIndex_)->Row()->Type;
  if (!MergeRules::IsTool(type)) return false;
  if (IsEmpty(target)) return Procedure_Default(target);
  // Splitting and copying add an item and need a free cell, while raising a level happens in
  // place.
  const bool needsRoom = type != MergeItemType::universal;
  const bool hasRoom = !needsRoom || !boards_.MergeBoardIsFull(boardID());
  const bool fits = type == MergeItemType::split ? rules_.CanSplit(target) : rules_.IsPlain(target);
  if (!fits || !hasRoom) {
    // The full board is explained only if the target was right; on a wrong target the tool goes
    // home without a word.
    if (fits) Prompt("UI_board_full", target);
    return GoHome();
  }
  if (type == MergeItemType::universal && !rows_.GetItemConfig(ViewAt(target)->Row()->Next_level)) return GoHome();
  if (type == MergeItemType::universal)
    Ask(UINameConst::UIPopupMergeIncreaseLevel, target, &MergeRules::RaiseLevel);
  else if (type == MergeItemType::MagicWand)
    Ask(UINameConst::UIPopupMergeCopy, target, &MergeRules::Copy);
  else
    Ask(UINameConst::UIPopupMergeInSplitLevel, target, &MergeRules::Split);
  return true;
}

bool MergeBoard::Procedure_LockAndNoBubble(int target) {
  // Empty or movable targets are left to later procedures. Of the rest, only a web under a broom
  // is accepted, and anything else sends the item home.
  if (IsEmpty(target) || IsMovable(target)) return false;
  const bool isSwept =
      ViewAt(activeIndex_)->Row()->Type == MergeItemType::broom && boards_.IsLockWeb(target, boardID());
  if (!isSwept) return GoHome();
  rules_.Sweep(activeIndex_, target);
  focusIndex_ = target;
  ViewAt(target)->PlayAnimator("Lock_Open");
  return true;
}

bool MergeBoard::Procedure_EatBuild(int target) {
  auto building = ViewAt(target);
  if (!building || building->Row()->Type != MergeItemType::eatBuild || !boards_.IsActiveItem(target, boardID()) ||
      !IsOpen(activeIndex_))
    return false;
  // An active building doesn't change places with food it doesn't want. One that isn't active
  // falls through and can be swapped.
  if (!rules_.IsWanted(GetGridByIndex(activeIndex_)->id, target)) return GoHome();
  focusIndex_ = target;
  rules_.Feed(activeIndex_, target);
  Play(kDropSound);
  building->PlayEatMergeAni();
  building->UpdateData();
  return true;
}

bool MergeBoard::Procedure_SpeedUp(int target) {
  if (ViewAt(activeIndex_)->Row()->Type != MergeItemType::SpeedUp || !rules_.NeedsSpeedUp(target)) return false;
  // Copied because the callback runs after the release has reset activeIndex_. The id goes along
  // so that the rules can compare it with what the cell holds by then.
  const int tool = activeIndex_, id = GetGridByIndex(target)->id;
  auto use = [this, tool, target, id] {
    if (!rules_.SpeedUp(tool, target, id)) return;
    ViewAt(target)->PlaySpeedUpAnimator();
    AudioManager::Instance().PlaySound(MergeSounds::kCountdown);
  };
  CommonUtils::OpenCommonConfirmWindow({.TitleString = "&key." + ViewAt(tool)->Row()->Name_key,
                                        .DescString = "&key.ui_booster_desc",
                                        .OKCallback = {this, use},
                                        .OKButtonText = "&key.UI_button_yes",
                                        .HasCancelButton = true});
  // The tool returns at once and waits in its cell while the window is open, whatever the player
  // answers.
  return GoHome();
}

bool MergeBoard::Procedure_Default(int target) {
  // An item in the middle of an animation must not be swapped away from under it.
  if (GetGridByIndex(target)->isAnim) return GoHome();
  focusIndex_ = target;
  if (IsMovable(activeIndex_)) Swap(activeIndex_, target);
  return true;
}

// Decides only what lights up under a drag, yet a lit cell is also where the drop goes, so this
// has to agree with the procedures. Plain swaps aren't lit. Room isn't checked: a wand lights a
// plain item even on a full board, and Procedure_Tool then shows the prompt and sends it home.
bool MergeBoard::IsUseful(int target) const {
  if (!IsValid(target) || target == activeIndex_ || IsEmpty(target) || boards_.IsBubble(target, boardID()) ||
      boards_.IsBubble(activeIndex_, boardID()))
    return false;
  if (rules_.CanMerge(activeIndex_, target) || rules_.IsWanted(GetGridByIndex(activeIndex_)->id, target)) return true;
  switch (ViewAt(activeIndex_)->Row()->Type) {
    case MergeItemType::SpeedUp: return rules_.NeedsSpeedUp(target);
    case MergeItemType::broom: return boards_.IsLockWeb(target, boardID());
    case MergeItemType::split: return rules_.CanSplit(target);
    case MergeItemType::universal: return rules_.IsPlain(target) && !rows_.IsMaxLevel(GetGridByIndex(target)->id);
    case MergeItemType::MagicWand: return rules_.IsPlain(target);
    default: return false;
  }
}

void MergeBoard::Ask(std::string_view window, int target, bool (MergeRules::*use)(int, int, int)) {
  const int tool = activeIndex_, toolId = GetGridByIndex(tool)->id, id = GetGridByIndex(target)->id;
  MoveHome(tool);
  auto confirm = [this, tool, toolId, target, id, use] {
    // The board may change while the window is open. If the tool in cell 4 had id 90 and another
    // item is there now, the rule isn't even tried. When the rule itself refuses, the focus stays
    // where it was.
    if (GetGridByIndex(tool)->id != toolId || !(rules_.*use)(tool, target, id)) return;
    SelectFocus(target, true);
    if (use == &MergeRules::Split) Play("sfx_merge_split");
  };
  MergeConfirmController::Ask(window, id, toolId, {this, confirm});
}

void MergeBoard::OnMerged(int index, int id, int oldId, bool bubble) {
  ShakeManager::Instance().ShakeLight();
  const int level = rows_.GetItemLevel(id);
  // The level is clamped to the tones there are: 0 plays tone 1, 7 plays tone 7, and 8 or more
  // plays "max".
  Play("sfx_ui_merge_tone_" + (level > 7 ? "max" : std::to_string(std::max(1, level))));
  if (!bubble) MergeToProductActivity(index, id, oldId);
}

// --- Taps ---

void MergeBoard::Prompt(std::string_view key, int index) {
  MergePromptManager::Instance().ShowTextPrompt(key, IndexToPosition(index));
}

void MergeBoard::OperateItem(int index) {
  auto& audio = AudioManager::Instance();
  // Kept from before the tap, which can put another item in the cell.
  const int id = GetGridByIndex(index)->id;
  ViewAt(index)->SetTapImageActive(false);
  const auto result = rules_.Tap(index);
  switch (result) {
    case TapResult::NoEnergy:
      if (Tutorial().Trigger(GuideTriggerPosition::AddEnergy, "0")) return;
      // The text appears only if the window can't be opened. The event below is sent in both
      // cases, but not when the tutorial has taken over above.
      if (!UIManager::Instance().OpenWindow(UINameConst::UIPopupBuyEnergy, {"diamond_lack_energy"}))
        Prompt("UI_common_energy", index);
      GameBIManager::Instance().SendGameEvent(GameEventType::GameEventLackEnergyPop, "auto");
      return;
    case TapResult::BoardFull: Play("sfx_error"); return Prompt("UI_board_full", index);
    case TapResult::Opening: Play("sfx_error"); return Prompt("ui_opening", index);
    case TapResult::Recharging: audio.PlaySound(MergeSounds::kRecharging); return Prompt("ui_recharging", index);
    case TapResult::Replaced: audio.PlaySound(MergeSounds::kItemOut); return;
    case TapResult::Produced:
    case TapResult::Covered:
      audio.PlaySound(MergeSounds::kItemOut);
      ShakeManager::Instance().ShakeLight();
      // The view is looked up anew, since the tap may have used up the item.
      if (auto view = ViewAt(index)) view->UpdateData();
      MergeNeighbours::Instance().onMoment(Moment::Produced, id);
      break;
    case TapResult::Nothing: break;
  }
  // What a box leaves behind in its place isn't used with the same tap.
  auto view = ViewAt(index);
  // The item is used only if it is the one that was tapped and lies open. Covered gets the sound
  // and the refresh of a product but stops here.
  if (view && view->id() == id && IsOpen(index) && result != TapResult::Covered) {
    if (view->Row()->Type == MergeItemType::timeBooster) Run(PlayTimeSpeedAnimation(index));
    view->DoUseItem();
  }
  // Checked last, because using the item may have emptied the cell; then there is no tap sound.
  if (result == TapResult::Nothing && !IsEmpty(index)) Play(kTapSound);
}

// Spreads as a wave, one ring of cells every 0.05 seconds, so a board 7 wide takes 0.35 seconds.
// Views are looked up ring by ring, as items may move or vanish during the waits.
Task<> MergeBoard::PlayTimeSpeedAnimation(int index) {
  for (int near = 1; near <= width_; ++near) {
    for (int cell : FindNearGrid(index, near))
      if (auto view = ViewAt(cell)) view->DoTimeSpeedUpTween(IndexToPos(index));
    co_await Seconds(0.05);
  }
}
