/*
 * Picks the tutorial step that fits what lies on the merge board. OnMoment, TeachOn and
 * CheckMergeGuide only mark a look as due; LateUpdate does the looking, at most once a frame and
 * not while an item is held. RunChecks then asks the registered hooks and the board's checks in
 * order of urgency and stops at the first that has a step to show. It remembers that step in
 * found_, so that a later run which finds nothing can close it.
 */
#include "story/MergeGuideLogic.h"

#include "app/SceneFsm.h"
#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/StoreHooks.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "economy/level/ExperenceModel.h"
#include "engine/scene/Pointer.h"
#include "framework/text/StringExtension.h"
#include "merge/MergeMainController.h"
#include "merge/info/MergeResourceManager.h"
#include "orders/BaseOrderController.h"
#include "orders/BaseOrderManager.h"
#include "ui/Entries.h"
#include "ui/UIManager.h"

using Position = GuideTriggerPosition;
using Target = GuideTargetType;
using StringExtension::ToInt;

namespace {

constexpr int kMain = MergeBoardEnum::Main;
constexpr int kFirstGenerator = 100004;

MergeManager& Boards() { return MergeManager::Instance(); }
int FinishedOrders() { return BaseOrderManager::Instance().FinishOrderCount(); }

// Null both for a cell the board doesn't have and for one without an item, so callers need a
// single test.
Ref<MergeBoardItem> ViewAt(const MergeBoard& board, int cell) {
  auto* grid = board.GetGridByIndex(cell);
  return grid ? grid->board : nullptr;
}

void Lift(Target type, Ref<Node> node, const std::string& param = {}) {
  Tutorial().RegisterTarget(type, node, {.param = param, .topLayers = {node}});
}

// The "TriggerParam" of the steps that teach merging on a board.
std::string MergeParamOf(const MergeBoard* board) {
  // No board counts as the main one and gives the empty string; an event's board with the id 7
  // gives "7".
  return board && board->boardID() != kMain ? std::to_string(board->boardID()) : "";
}

// A deed counts also when the player was quicker than its step: those that wait for that one must come all the same.
void Finish(Position position, Target deed, const std::string& item, const std::string& triggerParam = {}) {
  // With such a step on show, FinishCurrent gets the item. Otherwise the step that Match finds is
  // finished unseen, but only if it asks for this very deed and item: a merge that makes 100005
  // leaves a step with the FinishParam "100006" alone.
  if (Tutorial().IsTargetTypeGuide(deed)) return Tutorial().FinishCurrent(deed, item);
  auto* step = Tutorial().Match(position, triggerParam);
  if (step && GuideSubSystem::TargetOf(*step) == deed && step->FinishParam == item) Tutorial().ForceFinished(step->Id);
}

bool CheckEnterMerge(MergeBoard&) { return Tutorial().Trigger(Position::EnterMerge); }

// --- Merging ---

// Of the cells that are just like the goal, so that the hand has a short way and the hole shows little else.
int NearestTwin(const MergeBoard& board, int from, int goal) {
  auto way = [&](int cell) { return (board.IndexToPosition(cell) - board.IndexToPosition(from)).Length(); };
  const auto model = Boards().GetBoardItem(goal, board.boardID());
  for (int cell = 0; cell < std::ssize(board.Grids()); ++cell) {
    const auto item = Boards().GetBoardItem(cell, board.boardID());
    // The goal moves along with the loop, so each further cell has to beat the nearest one so far,
    // and on a tie the earlier stays. With the goal at distance 3 and twins at 2, 2 and 1, it goes
    // to the first at 2 and ends at 1. The starting cell is left out, as it would win with
    // distance 0.
    if (cell != from && item->id == model->id() && item->state == model->state() && way(cell) < way(goal)) goal = cell;
  }
  return goal;
}

// The row's own cells, else the board's hint, else any two of the item.
std::optional<std::pair<int, int>> FindPair(MergeBoard& board, const Global::Guide& step) {
  const int item = ToInt(step.FinishParam);
  auto holds = [&](int cell) { return ViewAt(board, cell) && ViewAt(board, cell)->id() == item; };
  // Both cells must hold the item, but only the one the hand starts from has to be open.
  auto canMerge = [&](int from, int to) { return holds(from) && holds(to) && Boards().IsOpen(from, board.boardID()); };
  // An index below 1 means that the row names no pair, so cell 0 can't be given this way.
  if (step.MergeStartIndex >= 1 && step.MergeEndIndex >= 1 && canMerge(step.MergeStartIndex, step.MergeEndIndex))
    return std::pair(step.MergeStartIndex, step.MergeEndIndex);

  // A copy, so the swap below leaves the board's own hint as it is.
  auto cells = board.mergeTipList();
  // The board's hint may be for some other item; then a pair of this step's item is worked out.
  if (cells.size() < 2 || !holds(cells[0]))
    cells = board.CalculateAutoTip(/*filterTask=*/false, /*keepTwo=*/true, item);
  if (cells.size() < 2) return std::nullopt;
  // The hand starts at the first cell. The two change places if the second is the selected one, or
  // if the first can't be dragged: with 12 closed and 5 open, {12, 5} becomes {5, 12}.
  if (cells[1] == board.SelectIndex() || !canMerge(cells[0], cells[1])) std::swap(cells[0], cells[1]);
  // Only after the swap, because the distance is measured from the final starting cell.
  const int goal = NearestTwin(board, cells[0], cells[1]);
  return canMerge(cells[0], goal) ? std::optional(std::pair(cells[0], goal)) : std::nullopt;
}

// Shows the merge for the step on show or, without one, for the step that waits at MergeFinish. It
// runs again with every look, so hand and hint follow the items when they have moved.
bool CheckMergeFinish(MergeBoard& board) {
  auto& tutorial = Tutorial();
  const bool isCurrent = tutorial.IsTargetTypeGuide(Target::MergeItem);
  const auto param = MergeParamOf(&board);
  auto* step = isCurrent ? tutorial.CurrentConfig() : tutorial.Match(Position::MergeFinish, param);
  // A step that waits here but points at something other than a merge needs no pair and is
  // triggered as it is.
  if (step && GuideSubSystem::TargetOf(*step) != Target::MergeItem)
    return tutorial.Trigger(Position::MergeFinish, param);
  const auto pair = step ? FindPair(board, *step) : std::nullopt;
  // No step, or no two items for it. The old target would point at cells that no longer fit, so it
  // goes, and a merge step on show is closed with it.
  if (!pair) {
    tutorial.ClearTarget(Target::MergeItem);
    if (isCurrent) tutorial.CloseCurrent(true);
    return false;
  }
  const auto [from, to] = *pair;
  // The step's own position is used, since one that is already on show may have come from another
  // position than MergeFinish.
  tutorial.Trigger(static_cast<Position>(step->TriggerPosition), param);
  // Only for steps that work with fixed cells: the pair found may differ from the one in the row.
  if (step->AutoSetIndex || step->MergeStartIndex >= 1) tutorial.SetMergeIndexes(from, to);
  tutorial.RegisterTarget(Target::MergeItem, ViewAt(board, from)->GetNode(),
                          {.moveTo = {ViewAt(board, to)->GetNode()}});
  // The board's own hint then shows the same two cells as the hand.
  board.ShowTip({from, to});
  return true;
}

// --- Generators ---

// A generator of this item that a tap would make produce.
Ref<MergeBoardItem> FindGenerator(const MergeBoard& board, const std::string& item) {
  // On a full board or without energy a tap would produce nothing, so no generator is offered at
  // all.
  if (Boards().MergeBoardIsFull(kMain) || UserData::Instance().GetRes(ResourceId::Energy) < 1) return nullptr;
  for (int cell : board.GetGridsById(ToInt(item))) {
    const auto view = ViewAt(board, cell);
    if (!view || view->IsInProductCD()) continue;
    // Other types are taken at once; an eatBuild only while its cell isn't active.
    if (view->Row()->Type != MergeItemType::eatBuild || !Boards().IsActiveItem(cell, kMain)) return view;
  }
  return nullptr;
}

bool CheckProductFinish(MergeBoard& board) {
  auto& tutorial = Tutorial();
  const auto due = tutorial.GetActionParams(Position::ProductFinish);
  if (due.empty()) return false;
  // While a generator step is on show its own item counts, else the first one that waits. This
  // keeps the hand on the same kind of generator from look to look.
  const auto item = tutorial.IsTargetTypeGuide(Target::ProductBuild) ? tutorial.GetActionParams() : due[0];
  const auto generator = FindGenerator(board, item);
  if (!generator) return false;
  Lift(Target::ProductBuild, generator->GetNode());
  // The second try is for steps tied to progress: after three finished orders the parameter is
  // "task_3".
  if (!tutorial.Trigger(Position::ProductFinish) &&
      !tutorial.Trigger(Position::ProductFinish, "task_" + std::to_string(FinishedOrders())))
    return false;
  // The first tap on a cell only selects it, and the hand promises more.
  if (!tutorial.CurrentConfig()->IsWeak)
    board.SelectFocus(generator->Index(), /*isMergeAnim=*/false, /*isPlayAnim=*/false);
  return true;
}

// The resting generator that is cheapest to wake; of equals the last.
bool ChoseCdProduct(MergeBoard& board) {
  if (Tutorial().isFinished(Position::ChoseCdProduct)) return false;
  Ref<MergeBoardItem> chosen;
  for (auto& grid : board.Grids()) {
    if (!grid.board || !grid.board->IsInProductCD()) continue;
    auto* row = grid.board->Row();
    // The price is the second entry of Cdspeed_cost, so a row with fewer than two has none to
    // compare.
    if (row->Type == MergeItemType::box || row->Cdspeed_cost.size() < 2) continue;
    if (!chosen || row->Cdspeed_cost[1] <= chosen->Row()->Cdspeed_cost[1]) chosen = grid.board;
  }
  if (chosen) Lift(Target::ChoseCdProduct, chosen->GetNode());
  return chosen && Tutorial().Trigger(Position::ChoseCdProduct);
}

bool CheckChoseItemGuide(MergeBoard& board) {
  for (auto& item : Tutorial().GetActionParams(Position::ChoseItem)) {
    const auto cells = board.GetGridsById(ToInt(item));
    // Only the first cell with the item is looked at. If it shows nothing, or no step comes for
    // this item, the next item gets its turn.
    if (cells.empty() || !ViewAt(board, cells[0]) || !Tutorial().Trigger(Position::ChoseItem, item)) continue;
    Lift(Target::ChoseItem, ViewAt(board, cells[0])->GetNode());
    if (Tutorial().AutoChoose()) board.SelectFocus(cells[0]);
    return true;
  }
  return false;
}

// Points at the first bubble on the board, whichever item it holds.
bool CheckBubble(MergeBoard& board) {
  for (auto& grid : board.Grids()) {
    if (!grid.board || !Boards().IsBubble(grid.board->Index(), kMain)) continue;
    // The parameter is the same for every bubble, so after one refusal there is no use in trying
    // the others.
    if (!Tutorial().Trigger(Position::ChoseItem, "bubble")) return false;
    Lift(Target::ChoseItem, grid.board->GetNode());
    return true;
  }
  return false;
}

// --- The order strip ---

void BringIntoView(const Ref<Node>& node) {
  constexpr float kFromLeft = 420;
  auto* strip = BaseOrderController::Instance();
  // Does nothing without a strip or a node, so callers may pass on a target that wasn't found.
  if (strip && node) strip->ScrollTo(node.get(), kFromLeft);
}

bool CheckOrderNeedItem(MergeBoard&) {
  auto* strip = BaseOrderController::Instance();
  auto* card = strip ? strip->GetOrderAreaByIndex(0) : nullptr;
  // Only the first card of the strip counts, and of it the first item it needs: the id of that
  // item is the step's parameter.
  return card && Tutorial().Trigger(Position::ClickTaskNeedItem, std::to_string(card->GetFirstNeedItemId()));
}

bool CheckOrderFinish(MergeBoard&) {
  auto& tutorial = Tutorial();
  auto* strip = BaseOrderController::Instance();
  // Without a strip there is nothing to point at, and while it has a current area no order step is
  // started.
  if (!strip || strip->CurrentArea()) return false;
  for (auto& order : tutorial.GetActionParams(Position::TaskFinish)) {
    // The player was quicker than the step, and those that wait for it must come all the same.
    auto* step = tutorial.Match(Position::TaskFinish, order);
    // The order has been handed in already, so its card can't be pointed at any more. The search
    // then goes on with the cards and the remaining orders.
    if (step && BaseOrderManager::Instance().IsFinishOrder(ToInt(order))) {
      tutorial.ForceFinished(step->Id);
      tutorial.CheckBoard();
    }
    for (auto* card : strip->Cards()) {
      if (card->OrderOrgId() != order || !card->IsComplteTask()) continue;
      // The hand points at the card's guide node, while the whole card is the top layer.
      tutorial.RegisterTarget(Target::Task, card->Guide(), {.param = order, .topLayers = {card->GetNode()}});
      if (!tutorial.Trigger(Position::TaskFinish, order, order)) continue;
      BringIntoView(card->GetNode());
      return true;
    }
  }
  return false;
}

bool CheckUnLockDecoTask(MergeBoard&) {
  auto* strip = BaseOrderController::Instance();
  return strip && strip->TaskButton()->ActiveInScene() && Tutorial().Trigger(Position::UnlockDeco);
}

bool CheckGetReward(MergeBoard&) {
  auto* screen = MergeMainController::Instance();
  if (!screen->RewardItemIsShow()) return false;
  // A reward needs an empty cell to land on. With five rewards and two empty cells only the first
  // two places are searched, and with a full board none.
  const int reachable = std::min(Boards().GetRewardCount(kMain), Boards().GetLeftEmptyGridCount(kMain));
  for (auto& item : Tutorial().GetActionParams(Position::GetReward))
    for (int place = 0; place < reachable; ++place) {
      if (Boards().GetRewardItem(place, kMain)->id != ToInt(item)) continue;
      if (!Tutorial().Trigger(Position::GetReward, item)) continue;
      BringIntoView(screen->rewardBtnTrans());
      return true;
    }
  return false;
}

// --- Further features ---

// The step of an entry or a button has one number for the moment at which it comes and for what it points at.
Target TargetAt(Position position) { return static_cast<Target>(position); }

bool CheckUnLockStore(MergeBoard&) {
  using namespace UINameConst;
  if (Tutorial().isFinished(Position::ClickStore) || !StoreHooks::Instance().hasFreeItem()) return false;
  // While one of these windows is open the step holds back; it gets another chance at a later
  // look.
  for (auto window : {UIStoreGame, UIPopupLuckyBalloon, UIPopupReward, UIPopupMergePackage, UIPopupDailyChallenge})
    if (UIManager::Instance().GetOpenedWindowByPath(window)) return false;
  return FinishedOrders() >= GlobalConfigManager::Instance().GetNumValue("StoreGuideTaskNum") &&
         Tutorial().Trigger(Position::ClickStore);
}

bool EnergyTorrentLogic(MergeBoard&) {
  auto& frenzy = EnergyTorrentModel::Instance();
  // The fourfold step goes first once it is unlocked and until it is finished; otherwise the plain
  // one is tried.
  const bool isX4 = frenzy.IsUnlock4Multiply() && !Tutorial().isFinished(Position::EnergyTorrent4);
  const auto position = isX4 ? Position::EnergyTorrent4 : Position::EnergyTorrent1;
  // Another step on show blocks this one, but its own doesn't: the check has to stay true while
  // its step is shown, or RunChecks would close it.
  const bool isBusy = Tutorial().IsShowingGuide() && !Tutorial().IsTargetTypeGuide(TargetAt(position));
  if (!frenzy.IsShowStart() || isBusy || !Tutorial().Trigger(position)) return false;
  BringIntoView(Tutorial().GetTarget(TargetAt(position)));
  return true;
}

bool CheckMergePackageGuide(MergeBoard&) {
  const auto bag = MergeMainController::Instance()->bagTrans();
  // From level 3 on, and only with the bag visible.
  if (ExperenceModel::Instance().GetLevel() <= 2 || !bag->Active()) return false;
  // The bag helps only when the board has no room and the bag still has some.
  if (!Boards().MergeBoardIsFull(kMain) || Boards().IsBagFull(kMain)) return false;
  Lift(Target::MergeBoardFullGuideBag, bag);
  return Tutorial().Trigger(Position::MergeBoardFullGuideBag);
}

}  // namespace

void MergeGuideLogic::CheckMergeGuide(bool isPointerUp) {
  isDue_ = true;
  // One call that isn't a release is enough to clear the flag: a release and a merge in the same
  // frame count as a merge. It stays cleared until LateUpdate hands it to RunChecks and sets it
  // back to true.
  isOnlyRelease_ &= isPointerUp;
}

void MergeGuideLogic::OnMoment(MergeNeighbours::Moment moment, int item) {
  using enum MergeNeighbours::Moment;
  auto& tutorial = Tutorial();
  const auto id = std::to_string(item);
  if (moment == Dragged) {
    if (tutorial.IsTargetTypeGuide(Target::MergeItem) || tutorial.IsTargetTypeGuide(Target::ProductBuild))
      tutorial.HideCurrent();
  } else if (moment == Selected) {
    // A tap on an item can be what either of these two steps waits for, so both are told.
    tutorial.FinishCurrent(Target::ChoseItem, id);
    tutorial.FinishCurrent(Target::ChoseCdProduct);
  } else if (moment == Merged) {
    Finish(Position::MergeFinish, Target::MergeItem, id, MergeParamOf(BoardOnShow()));
  } else if (moment == Produced) {
    Finish(Position::ProductFinish, Target::ProductBuild, id);
  } else if (moment == RewardTaken) {
    // The id is given twice, because CheckGetReward uses it as the trigger parameter too.
    Finish(Position::GetReward, Target::GetReward, id, id);
  }
  // Every moment asks for a look, a drag as well. LateUpdate holds that one back until no item is
  // active, so the board is judged as it is after the drop.
  CheckMergeGuide(moment == Released);
}

// An empty reference ends the event's board, and BoardOnShow falls back to the main one.
void MergeGuideLogic::TeachOn(Ref<MergeBoard> board) {
  eventBoard_ = board;
  if (Tutorial().IsTargetTypeGuide(Target::MergeItem)) Tutorial().CloseCurrent(true);  // its pair lies elsewhere
  CheckMergeGuide(false);
}

MergeBoard* MergeGuideLogic::BoardOnShow() const {
  if (eventBoard_) return eventBoard_.get();
  auto* screen = MergeMainController::Instance();
  return screen ? &screen->Board() : nullptr;
}

bool MergeGuideLogic::CheckEntry(std::string_view key, GuideTriggerPosition position) {
  // A finished step spares the search for its entry.
  const auto entry = Tutorial().isFinished(position) ? nullptr : Entries().GetDynamicEntry(key);
  if (!entry || !entry->ActiveInScene()) return false;
  Lift(TargetAt(position), entry);
  if (!Tutorial().Trigger(position)) return false;
  BringIntoView(entry);
  return true;
}

void MergeGuideLogic::LateUpdate() {
  auto* board = BoardOnShow();
  // These returns leave isDue_ set, so the look is only put off, not lost.
  if (!isDue_ || !Tutorial().isOn || !board || board->activeIndex() >= 0) return;
  // An event's board is served in whatever scene is current; the main board below only in the Game
  // scene.
  if (eventBoard_) {
    isDue_ = false;
    CheckMergeFinish(*board);
    return;
  }
  if (SceneFsm::Instance().GetCurrSceneType() != StatusType::Game) return;
  auto* screen = MergeMainController::Instance();
  // Cleared before the checks, so that a look asked for while they run is kept for the next frame.
  isDue_ = false;
  RunChecks(screen->Board(), std::exchange(isOnlyRelease_, true));

  CheckBackHomeDecoNodeGuide(*screen->backTrans());
  // Each look starts the two seconds of waiting anew, so the hint comes only when the board has
  // been quiet for that long, and only after exactly two or three finished orders.
  hint_.Stop();
  if (FinishedOrders() == 2 || FinishedOrders() == 3) hint_ = Run(HintAtFirstGenerator());
}

void MergeGuideLogic::RunChecks(MergeBoard& board, bool isPointerUp) {
  // The most urgent first.
  constexpr bool (*kChecks[])(MergeBoard&) = {
      &CheckMergePackageGuide, &EnergyTorrentLogic, &CheckUnLockDecoTask, &CheckUnLockStore, &CheckBubble,
      &CheckChoseItemGuide,    &ChoseCdProduct,     &CheckGetReward,      &CheckOrderFinish, &CheckOrderNeedItem,
      &CheckProductFinish,     &CheckMergeFinish,   &CheckEnterMerge};
  auto& tutorial = Tutorial();
  // The board's own checks run only if no hook has found a step, and they end with the first
  // success. An earlier place in the list therefore means that a step can hold back all those
  // after it.
  const bool isFound = checks.Any() || std::ranges::any_of(kChecks, [&](auto check) {
                         // The mere release of an item doesn't start the store step, but one that
                         // is already on show must still be found, or it would be closed below.
                         const bool mayStart = !isPointerUp || tutorial.IsTargetTypeGuide(Target::ClickStore);
                         return (check != &CheckUnLockStore || mayStart) && check(board);
                       });
  // Only the step that the last run found is closed. If another has become current since, it
  // belongs to someone else and stays.
  if (!isFound && found_ && tutorial.CurrentConfig() == found_) tutorial.CloseCurrent(true);
  found_ = isFound ? tutorial.CurrentConfig() : nullptr;
}

// For a beginner who has run out of orders: more come with the next repair.
void MergeGuideLogic::CheckBackHomeDecoNodeGuide(Node& wayHome) {
  const bool isDue = ExperenceModel::Instance().GetLevel() == 2 && BaseOrderManager::Instance().CurrentOrders().empty();
  // The hand is made once and from then on only switched on and off. If its template can't be
  // loaded, the next look tries again.
  if (isDue && !homeHand_)
    if (const auto hand = LoadAsset<NodeTemplate>("Common/GuideHand")) homeHand_ = hand->Create(&wayHome);
  if (homeHand_) homeHand_->SetActive(isDue);
}

// For one who has nothing left to merge.
Task<> MergeGuideLogic::HintAtFirstGenerator() {
  co_await Seconds(2);
  // Fetched afresh after the wait, as the player may have left the board in the meantime.
  auto* screen = MergeMainController::Instance();
  if (!screen || SceneFsm::Instance().GetCurrSceneType() != StatusType::Game) co_return;
  if (!Pointer::Reaches(screen->Board().GetNode())) co_return;  // a window lies over it
  // Two or more cells in the list mean that there is a pair to merge, and no help is needed.
  if (screen->Board().mergeTipList().size() > 1)
    MergeResourceManager::Instance().CancelMergeResource();
  else
    MergeResourceManager::Instance().GetMergeResource(kFirstGenerator, /*containsSelf=*/true);
}
