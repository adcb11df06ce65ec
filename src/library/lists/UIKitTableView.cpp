/*
 * Shows a data source's cells in a scroll area, loading those in view and putting the rest away
 * for reuse. Resize asks for lengths and margins and lays them out as rows_; ReloadCells compares
 * the rows in view with the loaded cells and calls LoadCell and UnloadCell for the difference.
 * Scrolling arrives through OnScrolled. When the source's data changes, ReloadData, RearrangeData,
 * AppendData or PrependData must follow, since count_, perRow_ and rows_ are what every index is
 * checked and placed by.
 */
#include "library/lists/UIKitTableView.h"

#include "engine/core/ClassName.h"
#include "engine/ui/Groups.h"

namespace UIKit {

using enum UITableViewCellLifeCycle;

namespace {
void Require(bool holds, const char* complaint) {
  if (!holds) throw std::logic_error(complaint);
}
}  // namespace

void UITableView::Awake() {
  area_ = Get<ScrollArea>();
  pool_ = Find("ReusableCells");
  if (!pool_) pool_ = Node::Create("ReusableCells", GetNode());
  Validate();
  area_->onChanged += {this, &UITableView::OnScrolled};
}

// Resize sets the content's length itself, and a fitter sizing the content would undo that.
void UITableView::Validate() const {
  const auto fit = area_->content->Get<FitContent>();
  Require(!fit || (!fit->width && !fit->height),
          "ContentSizeFitter which attaching to content can not be set to NON-Unconstrained.");
}

void UITableView::SetDirection(UITableViewDirection to) {
  if (std::exchange(direction, to) == to) return;
  Validate();
  ReloadData();
}

void UITableView::SetIgnoreCellLifeCycle(bool ignore) {
  if (std::exchange(ignoreCellLifeCycle, ignore) != ignore) ReloadData();
}

// --- Data ---

int UITableView::AskCount() {
  Require(dataSource, "DataSource can not be null!");
  return dataSource->NumberOfCellsInTableView(*this);
}

// The source's answers are checked before UnloadAll, so a refused call leaves the loaded cells
// alone. An empty table refuses even a startIndex of 0, as 0 < 0 fails.
void UITableView::ReloadData(std::optional<int> startIndex) {
  const int count = AskCount();
  Require(startIndex.value_or(0) >= 0, "Start index must be more than zero.");
  Require(!startIndex || *startIndex < count, "Start index must be less than quantity of cell.");
  auto* grid = dynamic_cast<IUIGridViewDataSource*>(dataSource);
  const int perRow = grid ? grid->NumberOfCellsAtRowOrColumnInGrid(*this) : 1;
  Require(perRow >= 1, "Number of cells at row or column can not be less than 1!");
  UnloadAll();
  perRow_ = perRow;
  if (grid) alignment_ = grid->AlignmentOfCellsAtRowOrColumnInGrid(*this);
  Resize(count);
  startIndex ? ScrollToCellAtIndex(*startIndex) : ReloadCells();
  UpdateReachable(false);
}

void UITableView::RearrangeData() {
  Require(AskCount() == count_, "Rearrange can not be called if count is changed");
  Resize(count_);
  Rearrange();
}

void UITableView::AppendData() {
  const int count = AskCount();
  Require(count >= count_, "AppendData() can not be called if number of cells is decreased");
  Resize(count);
  Rearrange();
}

// The view stays put because the scroll position moves by what the rows have grown. With 3 new
// cells of length 50 in a plain table without margins, cell 0 becomes cell 3 and Shift gets 150.
void UITableView::PrependData() {
  const int count = AskCount();
  Require(count >= count_, "PrependData() can not be called if number of cells is decreased.");
  const float before = rows_.Total();
  cells_.Renumber(count - count_);
  Resize(count);
  GetLane().Shift(rows_.Total() - before);
  Rearrange();
  // A running glide aims at a position from before the new rows. It ends last, so its callback
  // finds the table rearranged.
  EndScroll();
}

void UITableView::UnloadData() {
  AskCount();
  UnloadAll();
  Resize(0);
}

// The gap between two rows is the lower margin of the first plus the upper margin of the second: 4
// and 6 give 10. The last lower margin has no row after it, so it goes into the content's length
// but not into rows_.
void UITableView::Resize(int count) {
  count_ = count;
  rows_ = Track();
  upperMargins_.clear();
  float lower = 0;
  for (int row = 0; row < Track::LinesFor(count, perRow_); ++row) {
    upperMargins_.push_back(marginDataSource ? marginDataSource->ScalarForUpperMarginInTableView(*this, row) : 0);
    rows_.Add(dataSource->ScalarForCellInTableView(*this, row), lower + upperMargins_.back());
    if (marginDataSource) lower = marginDataSource->ScalarForLowerMarginInTableView(*this, row);
  }
  GetLane().SetLength(rows_.Total() + lower);
}

// --- Cells ---

void UITableView::Rearrange() {
  for (auto& [index, cell] : cells_.Live()) Place(index, *cell);
  ReloadCells();
}

void UITableView::OnScrolled() {
  if (count_ == 0) return;
  ReloadCells();
  UpdateReachable(true);
}

void UITableView::ReloadCells() {
  const auto wanted = ignoreCellLifeCycle ? IndexRange{0, count_ - 1} : GetLane().Seen(rows_).Entries(count_, perRow_);
  // Show has already taken the leaving cell out. A RecycleWhenReloaded cell is put straight back,
  // and so stays loaded until UnloadAll, which goes to UnloadCell directly.
  auto leave = [&](int index, const Cell& cell) {
    cell->lifeCycle == RecycleWhenReloaded ? cells_.Put(index, cell) : UnloadCell(index, cell);
  };
  cells_.Show(wanted, leave, std::bind_front(&UITableView::LoadCell, this));
}

void UITableView::LoadCell(int index) {
  const auto cell = dataSource->CellAtIndexInTableView(*this, index);
  cell->GetNode()->SetParent(area_->content.get(), Node::Reset);
  cells_.Put(index, cell);
  Place(index, *cell);
  cell->GetNode()->SetActive(true);
  if (delegate) delegate->CellAtIndexInTableViewWillAppear(*this, index);
}

void UITableView::UnloadCell(int index, const Cell& cell) {
  if (delegate) {
    cells_.Put(index, cell);  // for GetLoadedCell
    delegate->CellAtIndexInTableViewDidDisappear(*this, index);
    // If the handler itself unloaded the cell, say through UnloadData, there is nothing left to
    // take, and going on would put it away twice.
    if (!cells_.Take(index)) return;
  }
  if (cell->lifeCycle == DestroyWhenDisappeared) return cell->GetNode()->Destroy();
  Require(!cell->reuseIdentifier.empty(), "Queue is not existing.");
  cell->GetNode()->SetActive(false);
  cell->GetNode()->SetParent(pool_.get());
  cells_.Rest(cell, cell->reuseIdentifier);
}

void UITableView::UnloadAll() { cells_.Clear(std::bind_front(&UITableView::UnloadCell, this)); }

// A cell that keeps its own size stands in the middle of its room.
void UITableView::Place(int index, const UITableViewCell& cell) const {
  const auto lane = GetLane();
  // For index 6 of 7 cells, 3 to a row: row 2, missing 9 - 7 = 2, so Center moves the cell by one
  // column and RightOrTop by two. With 300 across, a column is 100 wide and the centred cell's
  // middle lies at 1.5 * 100 = 150.
  const int row = index / perRow_, missing = std::max(0, (row + 1) * perRow_ - count_);
  float moved = 0;
  if (alignment_ == UIGridViewAlignment::Center) moved = 0.5f;
  if (alignment_ == UIGridViewAlignment::RightOrTop) moved = 1;
  const float column = static_cast<float>(index % perRow_) + static_cast<float>(missing) * moved;
  const float width = lane.Across(area_->content->Size()) / static_cast<float>(perRow_);
  auto* node = cell.GetNode();
  // Has to come first, as both placements below read the node's size.
  if (cell.isAutoResize) node->SetSize(lane.Size(rows_.Length(row), width));
  lane.Place(node, rows_.Middle(row) - lane.Along(node->Size()) / 2);
  lane.PlaceAcross(node, (column + 0.5f) * width - lane.Across(node->Size()) / 2);
}

// Patterns of one class share a queue. An idle cell keeps the lifeCycle and isAutoResize it was
// cloned with; the arguments apply to a new clone.
UITableView::Cell UITableView::ReuseOrCreate(const UITableViewCell& pattern, UITableViewCellLifeCycle lifeCycle,
                                             bool isAutoResize) {
  const auto kind = ClassName(typeid(pattern));
  if (lifeCycle != DestroyWhenDisappeared)
    if (auto idle = cells_.Reuse(kind, Recycler<Cell>::Oldest)) return idle;
  const auto cell = pattern.GetNode()->Clone(area_->content.get())->Get<UITableViewCell>();
  cell->reuseIdentifier = kind;
  cell->isAutoResize = isAutoResize;
  cell->lifeCycle = lifeCycle;
  return cell;
}

UITableViewCell* UITableView::Loaded(int index, std::string_view type, bool (*fits)(UITableViewCell*)) const {
  Require(index >= 0 && index < count_, "Index is less than 0 or more than count of cells.");
  auto* cell = cells_.At(index).get();
  if (cell && !fits(cell)) throw std::logic_error(Format("Cell at index:{0} is not type of {1}", {index, type}));
  return cell;
}

std::vector<Ref<UITableViewCell>> UITableView::GetAllLoadedCells() const {
  std::vector<Cell> loaded;
  for (auto& [index, cell] : cells_.Live()) loaded.push_back(cell);
  return loaded;
}

void UITableView::RefreshAllLoadedCells() {
  for (auto& [index, cell] : cells_.Live())
    if (delegate) delegate->CellAtIndexInTableViewWillAppear(*this, index);
}

void UITableView::DestroyCachedReusableCells() {
  cells_.DropIdle([](const Cell& cell) { cell->GetNode()->Destroy(); });
}

// --- Scrolling ---

void UITableView::UpdateReachable(bool tell) {
  if (!reachable) return;
  const auto lane = GetLane();
  const float tolerance = reachable->TableViewReachableEdgeTolerance(*this);
  const bool atStart = lane.Scrolled() < tolerance;
  const bool atEnd = lane.Scrolled() > lane.Most() - tolerance;
  // Stored before a message goes out, so a handler that scrolls or reloads the table finds both
  // states up to date.
  const bool wasAtStart = std::exchange(atStart_, atStart), wasAtEnd = std::exchange(atEnd_, atEnd);
  if (tell && atStart != wasAtStart)
    atStart ? reachable->TableViewReachedTopmostOrRightmost(*this) : reachable->TableViewLeftTopmostOrRightmost(*this);
  if (tell && atEnd != wasAtEnd)
    atEnd ? reachable->TableViewReachedBottommostOrLeftmost(*this)
          : reachable->TableViewLeftBottommostOrLeftmost(*this);
}

// The last rows can't reach the leading edge: a row starting at 900 with Most() at 850 gives 850.
float UITableView::ScrollOf(int index, bool withUpperMargin) const {
  Require(index >= 0 && index < count_, "Index must be less than cells' number and more than zero.");
  const int row = index / perRow_;
  const float margin = withUpperMargin ? upperMargins_[static_cast<std::size_t>(row)] : 0;
  return std::min(rows_.Start(row) - margin, GetLane().Most());
}

Vec2 UITableView::GetNormalizedPositionOfCellAtIndex(int index, bool withUpperMargin) const {
  const auto lane = GetLane();
  const float scroll = ScrollOf(index, withUpperMargin);
  // Runs from 1 at the start to 0 at the end: a scroll of 200 with Most() at 800 gives 0.75.
  // ScrollOf never exceeds Most(), so a scroll above 0 also rules out dividing by zero.
  return lane.Size(scroll > 0 ? 1 - scroll / lane.Most() : 1, std::max(0.0f, lane.Across(area_->Normalised())));
}

void UITableView::ScrollToCellAtIndex(int index, bool withUpperMargin) {
  const float to = ScrollOf(index, withUpperMargin);
  EndScroll();
  GetLane().ScrollTo(to);
  ReloadCells();
}

void UITableView::ScrollToCellAtIndex(int index, float time, bool withUpperMargin,
                                      Callback<void()> onScrollingFinished) {
  const float to = ScrollOf(index, withUpperMargin);
  Require(time >= 0, "Time must be equal to or more than zero.");
  if (time == 0) return ScrollToCellAtIndex(index, withUpperMargin);
  // The old callback waits until the new glide is in place, so that it can start a scroll of its
  // own, which then replaces this one.
  const auto interrupted = std::exchange(onScrolled_, std::move(onScrollingFinished));
  scroll_.Kill();
  scroll_ = GetLane().Glide(this, to, time);
  scroll_.SetEase(Ease::Linear).OnComplete([this] { std::exchange(onScrolled_, {})(); });
  interrupted();
}

void UITableView::EndScroll() {
  scroll_.Kill();
  // Emptied before the call, so that a callback which starts another timed scroll doesn't have its
  // new onScrolled_ wiped.
  std::exchange(onScrolled_, {})();
}

}  // namespace UIKit
