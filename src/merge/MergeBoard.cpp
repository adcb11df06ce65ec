/*
 * Shows one merge board and keeps its picture in step with the save. Each cell has a Grid that
 * remembers the id and state last shown and holds a view borrowed from a shared pool. A change in
 * the model comes in as an event, is filtered by board id and reaches RefreshGrid, which compares
 * the saved item with the Grid and either updates the view or replaces it; Arrive then animates it
 * and OnArrived settles the cell. PrivateAwake must have sized the cells before any of this, and a
 * timer started in OnEnable drives the producers.
 */
#include "merge/MergeBoard.h"

#include "app/audio/AudioManager.h"
#include "economy/energy/EnergyTorrentModel.h"
#include "framework/pool/SimpleGameObjectPool.h"
#include "merge/MergeEvent.h"
#include "merge/MergeNeighbours.h"
#include "merge/MergeSounds.h"
#include "sdk/save/StorageManager.h"

namespace {

constexpr int kPooled = 120;

// Views are shared through one pool whose root survives a change of scene, so a board that closes
// gives its views back for the next one to use.
class ItemPool : public Singleton<ItemPool> {
 public:
  static std::string Path(int boardId) {
    return boardId == MergeBoardEnum::Main ? "Prefabs/Merge/Item2" : "Prefabs/Merge/Item1";
  }
  Ref<MergeBoardItem> Take(int boardId) {
    auto node = pool_.Create(Path(boardId));
    return node ? node->Get<MergeBoardItem>() : nullptr;
  }
  void GiveBack(const Ref<MergeBoardItem>& view) { pool_.Release(view->GetNode()); }

 private:
  friend Singleton;
  ItemPool() {
    root_->KeepAcrossScenes();
    // Two boards are enough to cover both prefabs, since Path gives every board but Main the same
    // one. Each prefab gets a full board of views in advance.
    for (int board : {MergeBoardEnum::Main, MergeBoardEnum::ShootMouse}) {
      pool_.SetCapacity(Path(board), kPooled, kPooled);
      pool_.CreateCache(Path(board), {}, MergeManager::BOARD_WIDTH * MergeManager::BOARD_HEIGHT);
    }
  }
  // Must stay above pool_: members are initialised in the order of declaration, and pool_ is built
  // from this node.
  Node* root_ = Node::Create("MergeItemPoolRoot");
  SimpleGameObjectPool pool_{root_};
};

// The sources whose items may fly in from another cell; Arrive still needs a valid starting cell
// for that.
bool Flies(RefreshItemSource source) {
  return source == RefreshItemSource::product || source == RefreshItemSource::timeProduct ||
         source == RefreshItemSource::mergeBubble || source == RefreshItemSource::exp ||
         source == RefreshItemSource::newGuide;
}

}  // namespace

// The order matters: the board is mended before its size is read, and grids_ gets its size before
// RefreshInitGrids walks over the cells. Listeners are added last, so no event finds the cells
// unprepared.
void MergeBoard::PrivateAwake() {
  rules_.boardId = InitBoardId();
  rules_.onMerged = {this, &MergeBoard::OnMerged};
  boards_.MendBoard(boardID());
  width_ = boards_.GetBoardWidth(boardID());
  height_ = boards_.GetBoardHeight(boardID());
  gridSize_ = content->Size() / Vec2(static_cast<float>(width_), static_cast<float>(height_));
  focus_ = focusNode->GetOrAdd<FocusLogic>();
  focus_->Hide();
  grids_.resize(static_cast<std::size_t>(width_ * height_));
  RefreshInitGrids();
  StorageManager::Instance().onRebuild += {this, &MergeBoard::RefreshInitGrids};

  auto& bus = EventDispatcher::Instance();
  bus.AddEvent<EventMergeBoardRefresh>({this, &MergeBoard::OnRefresh});
  bus.AddEvent<EventMergeBoardNewItem>({this, &MergeBoard::OnNew});
  bus.AddEventListener(EventEnum::MERGE_BOARD_USE_ITEM, {this, &MergeBoard::OnUse});
  bus.AddEventListener(EventEnum::MERGE_BORAD_SELL_ITEM, {this, &MergeBoard::OnSell});
  bus.AddEventListener(EventEnum::ORDER_REFRESH, {this, &MergeBoard::OnOrders});
  bus.AddEventListener(EventEnum::MERGE_BORAD_REFRESH_ENERGY_TORREND, {this, &MergeBoard::RefreshGridsStatus});
  bus.AddEventListener(EventEnum::MERGE_BORAD_REFRESH_UNLIMITEDPRODUCT, {this, &MergeBoard::RefreshGridsStatus});
  boards_.onResetBuilding += {this, &MergeBoard::OnReset};
  boards_.onBoardReset += {this, [this](int boardId) {
                             if (boardId == boardID()) RefreshInitGrids();
                           }};
  boards_.onLeaving += {this, &MergeBoard::Farewell};
  boards_.onClearAway += {this, &MergeBoard::RestoreInput};
}

void MergeBoard::OnEnable() {
  for (auto& grid : grids_)
    if (grid.board) grid.board->StopTweenAnim();
  CancelTip();
  AutoTips();
  productTimer_ = Every(1, &MergeBoard::RefreshAllProduct, 1);
}

// A flight may be cut short here. Clearing isAnim and putting each view back at orgLocalPosition
// keeps a cell from staying marked as moving, or its picture from hanging halfway, when the board
// is shown again.
void MergeBoard::OnDisable() {
  RestoreInput();
  CancelTip();
  productTimer_.Cancel();
  for (auto& grid : grids_) {
    grid.isAnim = false;
    if (!grid.board) continue;
    grid.board->Land();
    grid.board->GetNode()->SetLocalPosition(grid.board->orgLocalPosition);
  }
}

void MergeBoard::OnDestroy() {
  for (auto& grid : grids_) ReleaseView(grid);
}

// --- Cells and places ---

const MergeBoard::Grid* MergeBoard::GetGridByIndex(int index) const {
  return IsValid(index) ? &grids_[static_cast<std::size_t>(index)] : nullptr;
}

std::vector<int> MergeBoard::GetGridsById(int id) const {
  std::vector<int> cells;
  for (int i = 0; i < width_ * height_; ++i)
    if (GetGridByIndex(i)->id == id && IsOpen(i)) cells.push_back(i);
  return cells;
}

// With cells of 100 by 100 and 7 columns, a place 250 right of and 130 above the lower left corner
// gives x = 2, y = 1 and index 2 + 1 * 7 = 9. A place 50 left of the board gives -0.5, which
// becomes column 0, while 150 left gives -1 and so no cell. The size is checked first to avoid
// dividing by zero.
int MergeBoard::PosToIndex(Vec2 place) const {
  const auto from = place - content->LocalRect().Min();
  if (gridSize_.x <= 0 || gridSize_.y <= 0) return -1;
  // Towards zero: what lies just left of the board or below it still counts as its edge.
  const int x = static_cast<int>(from.x / gridSize_.x), y = static_cast<int>(from.y / gridSize_.y);
  return x >= 0 && y >= 0 && x < width_ && y < height_ ? x + y * width_ : -1;
}

// Gives the middle of the cell, hence the halves: with 7 columns, index 9 is column 2, row 1, and
// so lies 2.5 by 1.5 cells from the corner.
Vec3 MergeBoard::IndexToPos(int index) const {
  const Vec2 cell(static_cast<float>(index % width_) + 0.5f, static_cast<float>(index / width_) + 0.5f);
  return content->LocalRect().Min() + cell * gridSize_;
}

// Only the square ring at exactly this distance, cut off at the edges, not the cells inside it. On
// a board 7 wide, cell 0 with near = 1 gives 1, 7 and 8; near = 0 gives the cell itself.
std::vector<int> MergeBoard::FindNearGrid(int index, int near) const {
  std::vector<int> ring;
  const int column = index % width_, row = index / width_;
  for (int y = std::max(0, row - near); y <= std::min(height_ - 1, row + near); ++y)
    for (int x = std::max(0, column - near); x <= std::min(width_ - 1, column + near); ++x)
      if (std::max(std::abs(x - column), std::abs(y - row)) == near) ring.push_back(x + y * width_);
  return ring;
}

// --- What the cells show ---

void MergeBoard::RefreshGrid(int index, RefreshItemSource source, int oldIndex, int oldId) {
  auto item = At(index);
  if (!item || !IsValid(index)) return;
  auto& grid = GridAt(index);
  // The old state and the comparison of ids must be taken before the Grid is overwritten below, as
  // they decide what is animated.
  const int before = grid.state;
  const bool isSame = grid.board && item->id == grid.id;
  grid.isAnim = false;
  grid.state = item->state;
  if (before != grid.state && item->id > 0 && Running()) Uncover(index, static_cast<MergeItemStatus>(before), source);
  // The same item stays in its view, so nothing arrives anew; only a changed state needs more. A
  // broken box also changes the sides drawn on other cells, so all of them are refreshed.
  if (isSame) {
    grid.board->Bind(boardID(), index);
    if (before == grid.state) return AutoTips();
    if (before == static_cast<int>(MergeItemStatus::box)) {
      grid.board->PlayBoxBreakAnimator();
      RefreshALlBoardSide();
    } else {
      grid.board->UpdateData();
    }
    RefreshGridState(index);
    MergeNeighbours::Instance().onMoment(MergeNeighbours::Moment::ItemsChanged, grid.id);
    return AutoTips();
  }
  if (std::ranges::count(tips_, index)) CancelTip();
  // The frame stays on what a bubble leaves behind.
  const bool staysSelected =
      index == selectIndex_ && before == static_cast<int>(MergeItemStatus::bubble) && item->id > 0;
  if (index == selectIndex_) Deselect();
  grid.id = rows_.GetItemConfig(item->id) ? item->id() : -1;  // one without a row stays in the save, unseen
  if (grid.id < 1) {
    ReleaseView(grid);
    return AutoTips();
  }
  ShowView(index);
  if (source == RefreshItemSource::mergeOk) grid.board->UpdateIconImage(oldId);
  Arrive(index, source, oldIndex);
  if (staysSelected) SelectFocus(index, /*isMergeAnim=*/false, /*isPlayAnim=*/false);
  MergeNeighbours::Instance().onMoment(MergeNeighbours::Moment::ItemsChanged, grid.id);
}

// The leaves of a hedge fly, a web tears.
void MergeBoard::Uncover(int index, MergeItemStatus cover, RefreshItemSource source) {
  const bool isHedge = cover == MergeItemStatus::box;
  // A notDeal change shows no effect, and neither does leaving a state other than box or locked,
  // such as a bubble.
  if (source == RefreshItemSource::notDeal || (!isHedge && cover != MergeItemStatus::locked)) return;
  MergeEffectManager::Instance().Play(isHedge ? "Prefabs/Effects/Leaves" : "Prefabs/Effects/TornWeb", content,
                                      IndexToPos(index));
  AudioManager::Instance().PlaySound(isHedge ? "sfx_hedge_open" : "sfx_web_break");
}

// Mends the board again because this also runs after the save was rebuilt or the board reset, when
// the cells may hold other items than before.
void MergeBoard::RefreshInitGrids() {
  Deselect();
  boards_.MendBoard(boardID());
  for (int i = 0; i < width_ * height_; ++i) RefreshGrid(i);
  RefreshGridsStatus();
  RefreshALlBoardSide();
}

void MergeBoard::ShowView(int index) {
  auto& grid = GridAt(index);
  // A cell that already has a view reuses it after a Reset, which saves a trip through the pool.
  if (grid.board)
    grid.board->Reset();
  else
    grid.board = ItemPool::Instance().Take(boardID());
  auto* node = grid.board->GetNode();
  node->SetParent(content.get(), Node::Reset);
  node->SetName("Item_" + std::to_string(index));
  node->SetLocalPosition(IndexToPos(index));
  node->SetActive(true);
  // The resting place, to which OnDisable returns a view caught in flight.
  grid.board->orgLocalPosition = IndexToPos(index);
  grid.board->Bind(boardID(), index);
  grid.board->UpdateData();
}

void MergeBoard::ReleaseView(Grid& grid) {
  if (!grid.board) return;
  grid.board->Reset();
  // The cell lets go of the view in the same step, so it never points at one that the pool may
  // hand to another cell.
  ItemPool::Instance().GiveBack(std::exchange(grid.board, nullptr));
}

// Every branch either calls end or hands it to the animation, and a new one must do so too: until
// OnArrived runs, the cell stays marked as moving and its order marks are not refreshed.
void MergeBoard::Arrive(int index, RefreshItemSource source, int oldIndex) {
  auto& grid = GridAt(index);
  auto view = grid.board;
  const Callback<void()> end(this, [this, view] { OnArrived(view); });
  // A hidden board plays nothing, so the item counts as arrived at once.
  if (!GetNode()->ActiveInScene()) return end();
  grid.isAnim = true;
  // The guide's items start from the active cell, whatever origin the caller gave.
  if (source == RefreshItemSource::newGuide) oldIndex = activeIndex_;
  if (source == RefreshItemSource::timeProduct) AudioManager::Instance().PlaySound(MergeSounds::kTimedOutput);
  if (Flies(source) && oldIndex == index) {
    // What a producer leaves behind stands where it stood.
    view->PlayAnimator("object_appear");
    MergeEffectManager::Instance().PlayBombEffect(content, IndexToPos(index));
    view->GetNode()->SetLast();
    end();
  } else if (Flies(source) && IsValid(oldIndex)) {
    if (source == RefreshItemSource::mergeBubble) view->PlayBubbleAnimation("appear");
    // The producer may have left its cell by now, so its view can be null; the item then flies
    // without the frenzy.
    auto producer = ViewAt(oldIndex);
    const bool isFrenzy =
        producer && rows_.IsEnergyTorrentProduct(producer->Row()) && EnergyTorrentModel::Instance().IsOpen();
    view->DoProductTween(IndexToPos(oldIndex), IndexToPos(index), isFrenzy, end);
    if (grid.state == static_cast<int>(MergeItemStatus::locked))
      MergeEffectManager::Instance().PlayBombEffect(view->GetNode());
  } else if (source == RefreshItemSource::mergeOk || source == RefreshItemSource::mergeOk_omnipoten) {
    view->PlayMerged(end);
  } else {
    if (source == RefreshItemSource::rewards && view->Row()->Type == MergeItemType::box) view->PlayHintEffect();
    end();
  }
}

// For items that come from outside the cells: the start is a place in the world, which is
// converted to the board's own coordinates before the flight.
void MergeBoard::FlyFrom(const Vec3& world, int index) {
  auto view = ViewAt(index);
  if (!view) return;  // its row can't be read
  GridAt(index).isAnim = true;
  view->DoProductTween(content->ToLocal(world), IndexToPos(index), false, {this, [this, view] { OnArrived(view); }});
}

void MergeBoard::OnArrived(const Ref<MergeBoardItem>& view) {
  // The cell is asked of the view on landing, not remembered from the start, so a view bound to
  // another cell meanwhile settles that one.
  const int index = view->Index();
  GridAt(index).isAnim = false;
  RefreshGridState(index);
  AutoTips();
}

void MergeBoard::RefreshGridState(int index) {
  auto view = ViewAt(index);
  if (!view || !IsOpen(index) || boardID() != MergeBoardEnum::Main) return;  // nothing is handed in from another board
  const int id = GetGridByIndex(index)->id;
  view->SetTaskStatus(MergeNeighbours::Instance().isOrdered(id), MergeNeighbours::Instance().isOrderComplete(id));
  view->SetGarageCleanupStatus(MergeNeighbours::Instance().isCollected.Any(id));
}

void MergeBoard::RefreshAllGridState() {
  for (int i = 0; i < width_ * height_; ++i) RefreshGridState(i);
}

void MergeBoard::RefreshGridsStatus() {
  for (auto& grid : grids_)
    if (grid.board) grid.board->RefreshAllStatus();
}

void MergeBoard::RefreshALlBoardSide() {
  for (auto& grid : grids_)
    if (grid.board) grid.board->RefreshBoardSide();
}

void MergeBoard::RefreshAllProduct() {
  for (int i = 0; i < width_ * height_; ++i) {
    auto item = At(i);
    auto* row = item ? boards_.Row(*item) : nullptr;
    if (!row) continue;
    if (boards_.IsOpen(*item) && rows_.IsTimeProductItem(row)) {
      bool any = rules_.TimeProductItem(i);
      // With |= both calls run even if the first has already produced something; a || would skip
      // the free products in that case.
      any |= rules_.FreeTimeProductItem(i);
      if (auto view = ViewAt(i); any && view) view->RefreshAllStatus();
    }
    // Done for each item with a row, whether or not its cell is open or it produces by time.
    boards_.RefreshMaxStoreCount(*item);
  }
}

// --- What the model tells ---

void MergeBoard::OnRefresh(const CellChange* change) {
  if (change && change->boardId == boardID())
    RefreshGrid(change->index, change->source, change->oldIndex, change->oldId);
}

void MergeBoard::OnNew(const CellChange* change) {
  if (change && change->boardId == boardID())
    OnNewItem(change->index, change->oldIndex, change->id, change->oldId, change->source);
}

void MergeBoard::OnUse(const BaseEvent& event) {
  // The data are the board, then the two numbers for OnUseItem; a shorter event is ignored.
  if (event.datas.size() > 2 && event.datas.Get<int>(0) == boardID())
    OnUseItem(event.datas.Get<int>(1), event.datas.Get<int>(2));
}

void MergeBoard::OnSell(const BaseEvent& event) {
  if (event.datas.size() < 2 || event.datas.Get<int>(0) != boardID()) return;
  Farewell(boardID(), event.datas.Get<int>(1));
}

void MergeBoard::OnOrders(const BaseEvent& event) {
  if (!event.datas.empty() && event.datas.Get<int>(0) == boardID()) RefreshAllGridState();
}

void MergeBoard::OnReset(int boardId, int index) {
  if (auto view = boardId == boardID() ? ViewAt(index) : nullptr) view->PlaySpeedUpAnimator();
}

// The cell is free at once; a copy of the picture takes its leave.
void MergeBoard::Farewell(int boardId, int index) {
  // Needs the view still in its cell, as the icon is copied from it. On another board, or while
  // this one isn't running, nothing is shown.
  auto view = boardId == boardID() && Running() ? ViewAt(index) : nullptr;
  if (!view) return;
  if (auto copy = MergeEffectManager::Instance().Play("Prefabs/Merge/Farewell", content, IndexToPos(index)))
    copy->Find("Icon")->Get<Image>()->SetSprite(view->icon->sprite);
}
