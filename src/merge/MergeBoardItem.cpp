/*
 * Turns the item that the model holds for one cell into visible nodes. Bind fetches the shared
 * item first; UpdateData then rebuilds picture, cover, marks and clocks from it and dereferences
 * it, so it needs a bound item. RefreshAllStatus starts up to two repeating timers, one for a
 * bubble's life and one for a countdown, and both do nothing once the cell holds another item
 * object. Hiding the node stops them and showing it builds everything anew, while Reset empties
 * the view for its next item.
 */
#include "merge/MergeBoardItem.h"

#include "economy/energy/EnergyTorrentModel.h"
#include "engine/scene/Template.h"
#include "merge/MergeNeighbours.h"
#include "merge/MergeRules.h"

namespace {

MergeManager& Boards() { return MergeManager::Instance(); }
MergeConfigManager& Rows() { return MergeConfigManager::Instance(); }

// Several parts are optional in the node, so a missing one is skipped here instead of at each
// call.
void Show(const Ref<Node>& part, bool isShown) {
  if (part) part->SetActive(isShown);
}

// Resource items say when they are worth taking: at the end of their chain.
bool AsksForTap(const MergeItem& row) {
  switch (row.Type) {
    case MergeItemType::diamonds:
    case MergeItemType::energy:
    case MergeItemType::decoCoin:
    case MergeItemType::exp:
    case MergeItemType::dogCookies:
    case MergeItemType::CatSwimming: return row.Next_level == -1;
    default: return false;
  }
}

bool Eats(const MergeItem* row) {
  return row && (row->Type == MergeItemType::eatBuild || row->Type == MergeItemType::hamaster);
}

}  // namespace

void MergeBoardItem::PrivateAwake() { Reset(); }

// Only fetches; nothing on the screen changes until UpdateData. If the model later puts another
// object into the cell, this view keeps the old one until it is bound again.
void MergeBoardItem::Bind(int boardId, int index) {
  boardId_ = boardId;
  index_ = index;
  item_ = Boards().GetBoardItem(index, boardId);
}

void MergeBoardItem::UpdateData() {
  GetNode()->SetLocalScale(1);
  InitImages();
  // Under the hedge the player can't see what the item is, so it doesn't count as shown yet.
  if (State() != MergeItemStatus::box) Boards().AddShowedItemId(id());
  Boards().RecordGetItem(*item_);
  InitStatus();
  RefreshAllStatus();
}

void MergeBoardItem::Debug_ShowIcon() {
  box->GetNode()->SetActive(false);
  icon->GetNode()->SetActive(true);
}

void MergeBoardItem::InitImages() {
  UpdateIconImage();
  ShowFigure();
  if (State() != MergeItemStatus::box) return;
  // Cell 0 is at the lower left, so rows are turned over: on a board 7 wide and 9 high, cell 56
  // gives (9-1-8)*7+0+1 = 1 and cell 0 gives 57. Other boards repeat four crates, where piece 57
  // becomes 57%4+1 = 2.
  const int width = Boards().GetBoardWidth(boardId_), height = Boards().GetBoardHeight(boardId_);
  // The pieces of the hedge are numbered as one reads, from the upper left.
  const int piece = (height - 1 - index_ / width) * width + index_ % width + 1;
  constexpr int kCrates = 4;
  box->SetSprite(Rows().mergeIcon(boardId_ == MergeBoardEnum::Main ? "LockWall" + std::to_string(piece)
                                                                   : "LockBox" + std::to_string(piece % kCrates + 1)));
}

// An id without a row, such as the default -1, falls back to the bound item's own row.
void MergeBoardItem::UpdateIconImage(int id) {
  auto* row = Rows().GetItemConfig(id);
  if (!row) row = Row();
  if (!row) return;
  const bool isFull = row->Type == MergeItemType::eatBuild && Boards().IsEatAllFood(*item_);
  auto& name = isFull ? row->Image_full : row->Image;
  if (!icon->sprite || icon->sprite->name != name) icon->SetSprite(Rows().mergeIcon(name));
}

// An animal that moves stands in its picture's place.
void MergeBoardItem::ShowFigure() {
  constexpr std::string_view kFigure = "Merge/Squirrel";
  auto* row = Row();
  const bool moves = row && row->Type == MergeItemType::hamaster && HasAsset<NodeTemplate>(kFigure);
  // The figure is a child of the icon's node, so only the image component is switched off below.
  // Deactivating the node would hide the figure too.
  if (moves && !figure_) figure_ = LoadAsset<NodeTemplate>(kFigure)->Create(icon->GetNode());
  icon->SetEnabled(!moves);
}

void MergeBoardItem::InitStatus() {
  auto* row = Row();
  const auto state = State();
  const bool isOpen = state == MergeItemStatus::open;
  Show(web, state == MergeItemStatus::locked);
  Show(bubble, state == MergeItemStatus::bubble);
  icon->GetNode()->SetActive(state != MergeItemStatus::box);
  box->GetNode()->SetActive(state == MergeItemStatus::box);
  Show(openTips, state == MergeItemStatus::time || (isOpen && row && row->Type == MergeItemType::eatBuild));
  Show(star, isOpen && Rows().IsCanShowStar(row));
  Show(tap, isOpen && row && AsksForTap(*row));
}

void MergeBoardItem::RefreshAllStatus() {
  // Both are cancelled before anything else, so repeated calls never leave two timers running and
  // an empty view keeps none.
  bubbleTimer_.Cancel();
  cdTimer_.Cancel();
  if (!item_) return;
  RefreshOutPutStatus();
  const bool isBubble = State() == MergeItemStatus::bubble;
  Show(bubble, isBubble);
  if (isBubble) {
    PlayBubbleAnimation("loop");
    bubbleTimer_ = Every(2, &MergeBoardItem::RefreshBubbleStatus);
  }
  RefreshSlider();
  const bool waits = IsInProductCD();
  ShowCountdown(waits);
  if (waits) cdTimer_ = Every(1, &MergeBoardItem::RefreshCdStatus);
}

void MergeBoardItem::RefreshOutPutStatus() {
  const bool works = State() == MergeItemStatus::open && !Boards().GetLeftActiveTime(*item_);
  // A producer by time may still hold finished items while its product count is 0; those alone are
  // enough to show the output.
  const bool hasHeld = works && Rows().IsTimeProductItem(Row()) && !item_->productItems.empty();
  SetOutputActive(hasHeld || (works && Boards().GetLeftProductCount(*item_) > 0));
}

void MergeBoardItem::SetOutputActive(bool isActive) {
  auto* row = Row();
  const bool costsEnergy = Rows().IsEnergyProductItem(row);
  // A special look is chosen only if the node has that part, so a node without it falls back to
  // the plain one.
  const bool isSpecial =
      costsEnergy && !Rows().IsLimitNoCdProductItem(row) && Boards().IsInUnlimitedProduct(boardId_) && outputSpecial;
  const bool isFrenzy = row && row->Energy_frenzy && EnergyTorrentModel::Instance().IsOpen() && energyTorrent;
  Show(output, isActive && !isSpecial);
  Show(outputSpecial, isActive && isSpecial);
  Show(energy, isActive && costsEnergy && !isFrenzy);
  Show(energyTorrent, isActive && costsEnergy && isFrenzy);
  animator->Play(isActive ? "object_output" : "Normal");
}

bool MergeBoardItem::IsInProductCD() const {
  return item_ && State() != MergeItemStatus::bubble && MergeRules(boardId_).IsInProductCD(index_);
}

void MergeBoardItem::ShowCountdown(bool isActive) {
  Show(time, isActive);
  timeMask->GetNode()->SetActive(isActive);
}

void MergeBoardItem::RefreshCdStatus() {
  if (!IsCurrent()) return;
  // The wait has just ended: the full refresh cancels this timer, takes the mask away and may show
  // the output.
  if (!IsInProductCD()) return RefreshAllStatus();
  // Up to three clocks can apply, and the first that still runs is shown. With a quarter passed,
  // the mask covers 1 - 0.25 = 0.75.
  auto left = Boards().GetLeftProductTime(*item_);
  if (!left) left = Boards().GetLeftActiveTime(*item_);
  if (!left) left = Boards().GetTimeProductCd(*item_);
  timeMask->amount = 1 - left.passed;
}

void MergeBoardItem::RefreshBubbleStatus() {
  // Checked every two seconds, so the burst may come a little after less than one second is left.
  // A bubble out of sight waits until the board is shown again.
  if (GetNode()->ActiveInScene() && IsCurrent() && Boards().GetBubbleLeftCdTime(*item_) < 1) BubbleBreak();
}

void MergeBoardItem::RefreshSlider() {
  auto* row = Row();
  const bool isHungry = eatSlider && Eats(row) && !row->Produce_cost.empty() && State() == MergeItemStatus::time;
  if (eatSlider) eatSlider->GetNode()->SetActive(isHungry);
  if (isHungry) eatSlider->SetValue(Boards().GetEatProgress(*item_));
}

void MergeBoardItem::RefreshHamsterBubble() {
  auto* row = Row();
  // While the wishes are up, another call is ignored; otherwise the first call's delayed hiding
  // would cut the second showing short.
  if (!Eats(row) || row->Produce_cost.empty() || State() != MergeItemStatus::time || foods->Active()) return;
  static constexpr std::array kPlaces{"Root/Image", "Root/Image2"};
  // One iterator runs through both places and skips what has been eaten: of wishes a, b, c with a
  // eaten, the places show b and c. With only c left, the second place is hidden.
  auto wanted = row->Produce_cost.begin();
  for (auto* place : kPlaces) {
    while (wanted != row->Produce_cost.end() && Boards().IsBuildEat(*item_, *wanted)) ++wanted;
    auto image = foods->Find(place)->Get<Image>();
    auto* food = wanted == row->Produce_cost.end() ? nullptr : Rows().GetItemConfig(*wanted++);
    image->GetNode()->SetActive(food != nullptr);
    if (food) image->SetSprite(Rows().mergeIcon(food->Image));
  }
  ShowFor(foods, 2);
}

void MergeBoardItem::RefreshBoardSide() {
  if (!side) return;
  const bool isBox = item_ && State() == MergeItemStatus::box;
  side->SetActive(isBox);
  if (!isBox) return;
  const int width = Boards().GetBoardWidth(boardId_), height = Boards().GetBoardHeight(boardId_);
  const int x = index_ % width, y = index_ / width;
  // Open here means not a hedge, so a web counts too. Beyond the board's rim nothing is open, and
  // no edge is drawn there.
  auto isOpen = [&](int dx, int dy) {
    const int column = x + dx, row = y + dy;
    return column >= 0 && column < width && row >= 0 && row < height && !Boards().IsBox(column + row * width, boardId_);
  };
  const bool up = isOpen(0, 1), down = isOpen(0, -1), left = isOpen(-1, 0), right = isOpen(1, 0);
  // Corners are drawn only where no side is open. On a board 7 wide, cell 24 with only cell 16
  // open shows just angle0.
  const bool inside = !up && !down && !left && !right;
  const std::pair<std::string_view, bool> pieces[] = {{"sideTop", up},
                                                      {"sideBottom", down},
                                                      {"sideLeft", left},
                                                      {"sideRight", right},
                                                      {"angle0", inside && isOpen(-1, -1)},
                                                      {"angle1", inside && isOpen(1, -1)},
                                                      {"angle2", inside && isOpen(-1, 1)},
                                                      {"angle3", inside && isOpen(1, 1)}};
  for (auto& [piece, isShown] : pieces) Show(side->Find(piece), isShown);
}

void MergeBoardItem::SetTaskStatus(bool isWanted, bool isComplete) {
  Show(task, isWanted);
  Show(taskBg, isComplete);
}

void MergeBoardItem::SetGarageCleanupStatus(bool isWanted) { Show(cleanup, isWanted); }

void MergeBoardItem::Reset() {
  // Motions and tasks end before the item is dropped, or they would go on moving and hiding parts
  // of the next item that gets this view.
  StopTweenAnim();
  motion_.Kill();
  lift_.Kill();
  isLifted_ = false;
  StopTasks();
  bubbleTimer_.Cancel();
  cdTimer_.Cancel();
  item_ = nullptr;
  if (figure_) figure_->Destroy();
  icon->SetEnabled(true);
  // Everything goes dark, and InitStatus later switches on what the next item needs.
  for (auto* part : GetNode()->Children()) part->SetActive(false);
  animator->Play("Normal");
}

void MergeBoardItem::OnEnable() {
  GetNode()->SetLocalScale(1);
  // A view waiting in the pool has no item and stays as Reset left it.
  if (!item_) return;
  InitStatus();
  RefreshAllStatus();
  UpdateIconImage();
}

void MergeBoardItem::OnDisable() {
  bubbleTimer_.Cancel();
  cdTimer_.Cancel();
  // Passing effects are put away here so that they don't reappear when the board is opened again.
  for (auto* passing : {&hint, &foods, &eat, &glow, &smoke}) Show(*passing, false);
  Show(twin->GetNode(), false);
}

void MergeBoardItem::Restart(const Ref<Node>& effect) {
  // Off and on again, so that an effect already showing starts from its beginning.
  Show(effect, false);
  Show(effect, true);
}

// Takes the reference by value, because the coroutine goes on after its caller has returned.
Task<> MergeBoardItem::HideLater(Ref<Node> effect, double seconds) {
  Restart(effect);
  co_await Seconds(seconds);
  Show(effect, false);
}
