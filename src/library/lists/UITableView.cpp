/*
 * Lays out cells of differing sizes in a scroll area and asks its delegates for those in view.
 * ReloadData measures them into track through LayOut, and ShowCells adds and removes cells as
 * OnMove reports scrolling. In a timed move glide_ scrolls the content and move_ decides when it
 * is over; until EndMove, scrolling is off and the status is AutoMoving. The heirs do their work
 * in OnCellsShown, after the cells have been placed. Init has to come before ReloadData, which
 * does nothing without numberOfCells.
 */
#include "library/lists/UITableView.h"

#include <numbers>

#include "ui/wheels/MonoHandler.h"

namespace Framework::UI::TableView {

namespace {
constexpr double kLift = 0.1;  // seconds before something glides
}  // namespace

// --- UIScrollRectHolder ---

void UIScrollRectHolder::OnCreate() {
  UIElement::OnCreate();
  area = BindItem<ScrollArea>("");
  if (!area || !area->content) return;
  auto* relay = GetNode()->Add<MonoHandler>();
  relay->OnBeginDragDelegate = {this, &UIScrollRectHolder::BeginDrag};
  relay->OnEndDragDelegate = {this, &UIScrollRectHolder::EndDrag};
  area->onChanged += {this, &UIScrollRectHolder::OnMove};
  area->content->SetLayout({{0, 1}, {1, 1}, {0, 1}, {}, {0, area->content->Size().y}});
  Lane(area).SwitchOffLayout();
}

void UIScrollRectHolder::EndDrag(const PointerEvent&) {
  OnEndDragSlider();
  if (!area || !area->vertical) return;
  const Lane lane(area, Lane::Down);
  // Tells of a release beyond either end: with Most() at 500, letting go at -30 passes false and
  // at 540 passes true.
  if (lane.Scrolled() < 0 || lane.Scrolled() > lane.Most()) OnPullDelegate(lane.Scrolled() > 0);
}

// --- UITableView ---

void UITableView::Init(Delegates delegates, bool centralized) {
  delegates_ = std::move(delegates);
  centralized_ = centralized;
  status_ = None;
  // Read from the member, because the parameter has been moved from.
  OnEndDragSlider = delegates_.onStopMove;
}

void UITableView::ReloadData(ReloadType reloadType, int startIndex, bool indexAtCenter, bool clearCell) {
  if (!delegates_.numberOfCells) return;
  cells.Clear(std::bind_front(&UITableView::RemoveCell, this));
  if (clearCell) area->content->DestroyChildren();
  LayOut();
  switch (reloadType) {
    case ReloadType::Start: SetPos(-Lane(area).View()); break;
    case ReloadType::ScrollTo: ScrollToIndex(startIndex, indexAtCenter); break;
    case ReloadType::Keep: break;
    case ReloadType::End: ScrollToIndex(track.Count() - 1, indexAtCenter); break;
    default: throw std::invalid_argument("类型未处理");  // "Unhandled type"
  }
  ShowCells();
}

void UITableView::LayOut() {
  const Lane lane(area);
  auto measure = [&](float before) {
    track = Track(before);
    for (int index = 0, count = delegates_.numberOfCells(); index < count; ++index)
      track.Add(delegates_.sizeOfIndex(index));
  };
  measure(AppendWidthAdStart);
  const bool centres = centralized_ && !lane.Sideways() && track.Total() < lane.View();
  // Total() includes the space at the start, so that is added back before halving. A view of 500,
  // a start of 20 and cells of 180 give (500 - 200 + 20) / 2 = 160, which leaves 160 on both
  // sides. The delegates are asked twice here and must give the same answers.
  if (centres) measure((lane.View() - track.Total() + AppendWidthAdStart) / 2);
  lane.SetLength(std::max(track.Total(), centres || lane.Sideways() ? lane.View() : 0) + AppendWidthAdEnd);
}

void UITableView::ReAllocateCellList() {
  cells.Clear(std::bind_front(&UITableView::RemoveCell, this));
  cells.DropIdle([](const Held& held) { held.cell->RemoveFromParent(); });
  // With an empty track OnMove does nothing, so no cells come back until the next ReloadData.
  track = Track();
}

void UITableView::OnMove() {
  if (track.Count() == 0) return;
  ShowCells();
  for (auto& [index, held] : cells.Live())
    if (held) delegates_.onCellMove(*held.cell, index);
}

void UITableView::OnRemove() {
  UIElement::OnRemove();
  delegates_ = {};
}

void UITableView::ShowCells() {
  cells.Show(GetMinMaxVisibleIndex(), std::bind_front(&UITableView::RemoveCell, this),
             std::bind_front(&UITableView::AddCellAtIndex, this));
  UpdateFading();
  OnCellsShown();
}

void UITableView::AddCellAtIndex(int index) {
  auto* cell = delegates_.transformOfIndex(index);
  if (!cell) return;
  const auto node = cell->RectTrans();
  const Vec2 anchor = Lane(area).Sideways() ? Vec2(0, 0.5f) : Vec2(0.5f, 1), size = node->Size();
  if (node->Parent() != area->content) node->SetParent(area->content.get());
  node->SetLocalScale(1);
  node->SetLayout({anchor, anchor, {0.5f, 0.5f}, Lane(area).Forward() * track.Middle(index), size});
  cells.Put(index, {cell, node, delegates_.identifierOfIndex(index)});
  delegates_.onInitCell(*cell, index);
  // The cell at landing_ stays hidden while a copy is on its way there. An empty landing_ differs
  // from every index, so otherwise the cell is shown.
  node->SetActive(index != landing_);
}

void UITableView::RemoveCell(int, const Held& held) {
  held.node->SetActive(false);
  // Goes back under the identifier noted when it was added, as the delegate may by now give
  // another for this index.
  cells.Rest(held, held.kind);
}

void UITableView::UpdateFading() {
  const Lane lane(area);
  const auto seen = lane.Seen(track);
  if (!onFading_ || seen.Empty()) return;
  // The share of a cell that is in view: for a length of 100, an end at 340 and a scroll of 300 it
  // is 0.4. A first cell that lies wholly in view would exceed 1 without the clamp.
  auto part = [&](int index, float length) { return std::clamp(length / track.Length(index), 0.0f, 1.0f); };
  onFading_(seen.first, part(seen.first, track.End(seen.first) - lane.Scrolled()), seen.last,
            part(seen.last, lane.Scrolled() + lane.View() - track.Start(seen.last)));
}

ITableViewCell* UITableView::DequeueReusabelCell(int index) {
  return cells.Reuse(delegates_.identifierOfIndex(index)).cell;
}

ITableViewCell* UITableView::GetCell(int index) const {
  const auto held = cells.At(index);
  return held ? held.cell : nullptr;
}

std::vector<ITableViewCell*> UITableView::GetVisibleCells() const {
  std::vector<ITableViewCell*> visible;
  for (auto& [index, held] : cells.Live()) visible.push_back(held.cell);
  return visible;
}

int UITableView::GetCellCountForOneScreen() const {
  // Takes the first cell's length for all: a view of 500 and a length of 180 give 2.78, rounded to
  // 3.
  const float first = track.Count() > 0 ? track.Length(0) : 0;
  return first > 0 ? static_cast<int>(Lane(area).View() / first + 0.5f) : 0;
}

int UITableView::ConvertIndexToCenter(int index) const {
  // Finds the cell to put at the leading edge so that index comes to the middle: with 5 to a
  // screen, index 7 gives 5, or 9 with Reverse.
  const int half = GetCellCountForOneScreen() / 2;
  return std::max(0, std::min(Reverse ? index + half : index - half, track.Count() - 1));
}

// A column brings the middle of the cell to its own middle or top; a row goes by whole cells.
float UITableView::GetTargetContentPos(int targetIndex, bool indexAtCenter) const {
  if (track.Count() == 0) return 0;
  const Lane lane(area);
  const int index = std::clamp(targetIndex, 0, track.Count() - 1);
  float wanted = 0;
  if (lane.Sideways())
    wanted = track.Start(indexAtCenter ? ConvertIndexToCenter(index) : index);
  else
    wanted = track.Middle(index) - (indexAtCenter ? lane.View() / 2 : 0);
  return std::clamp(wanted, 0.0f, lane.Most());
}

void UITableView::ScrollToTargetIndex(int currentIndex, int targetIndex, float delta, Callback<void()> onScrollFinish,
                                      Ease ease) {
  CutMoveShort();
  BeginMove();
  const double seconds = std::abs(targetIndex - currentIndex) * double{delta};
  glide_ = Lane(area).Glide(this, GetTargetContentPos(targetIndex, true), seconds).SetDelay(kLift).SetEase(ease);
  // Lasts as long as the glide and its delay together: 5 steps at a delta of 0.1 take 0.1 + 0.5
  // seconds. currentIndex serves for this length alone.
  move_ = Tween::Run(this, kLift + seconds, {}).OnComplete([=, this] { EndMove(onScrollFinish); });
}

void UITableView::MoveCellToTargetIndex(int moveIndex, int targetIndex, Callback<void()> onMoveFinish) {
  if (moveIndex == targetIndex) return onMoveFinish();
  CutMoveShort();
  // ReloadData asks the delegates before onMoveFinish runs, so an order changed only in that
  // callback isn't shown by this reload. landing_ is emptied first, or the cell there would stay
  // hidden.
  auto finish = [=, this] {
    landing_.reset();
    ReloadData(ReloadType::Keep);
    EndMove(onMoveFinish);
  };
  const auto moved = cells.At(moveIndex).node;
  if (!moved || !track.Has(targetIndex)) return finish();
  BeginMove();
  const int steps = std::abs(targetIndex - moveIndex);
  // Long ways go faster for each step: 3 steps take 0.9 seconds, 6 take 1.2 and 7 take 0.7.
  double secondsPerStep = steps <= 6 ? 0.2 : 0.1;
  if (steps <= 3) secondsPerStep = 0.3;
  const double seconds = steps * secondsPerStep;
  const Ref<Node> copy = moved->Clone(area->content.get());
  moved->SetActive(false);
  landing_ = targetIndex;
  const Lane lane(area);
  move_ =
      Sequence(this)
          .Append(ScaleTo(copy.get(), 1.03f, kLift))
          .Append(MoveToAnchored(copy.get(), lane.Forward() * track.Middle(targetIndex), seconds).SetEase(Ease::InSine))
          .Append(ScaleTo(copy.get(), 1, kLift))
          .OnUpdate({copy.get(), &Node::SetLast})
          .OnComplete([=] {
            if (copy) copy->Destroy();
            finish();
          });
  // Same delay, length and ease as the copy's flight, so that the content and the copy travel in
  // step.
  glide_ =
      lane.Glide(this, track.Start(ConvertIndexToCenter(targetIndex)), seconds).SetDelay(kLift).SetEase(Ease::InSine);
}

void UITableView::CutMoveShort() {
  glide_.Kill();
  // Completes the old move, so that its EndMove turns scrolling on again and its callback is
  // called. move_ is emptied beforehand, because that callback may start a move and store it
  // there.
  std::exchange(move_, {}).Kill(true);
}

void UITableView::BeginMove() {
  SetScrollEnable(false);
  status_ = AutoMoving;
  // Comes after the status is set, because UITableViewFloating hides its nodes while AutoMoving.
  OnCellsShown();
}

void UITableView::EndMove(const Callback<void()>& onFinish) {
  SetScrollEnable(true);
  status_ = None;
  OnCellsShown();
  // Last, so that the callback can start the next move from a table at rest.
  onFinish();
}

// --- Its heirs ---

void UITableViewCircle::OnCellsShown() {
  const Lane lane(area);
  const float radius = lane.View() * ArcRadiusScale;
  for (auto& [index, held] : cells.Live()) {
    // With a radius of 500, a cell 300 left of the middle has a sine of 0.6: it turns by about 37
    // degrees and sinks by 500 * (1 - 0.8) = 100. The clamp keeps asin within its range for cells
    // farther out than the radius.
    const float aside = lane.Scrolled() + lane.View() / 2 - track.Middle(index);
    const float angle = radius > 0 ? std::asin(std::clamp(aside / radius, -1.0f, 1.0f)) : 0;
    held.node->SetLocalRotation(Quat::FromEuler({0, 0, angle * 180 / std::numbers::pi_v<float>}));
    held.node->SetAnchoredPosition({track.Middle(index), radius * (std::cos(angle) - 1)});
  }
}

void UITableViewFloating::SetFloatingTransformAndIndex(Ref<Node> atTop, Ref<Node> atBottom,
                                                       Callback<int()> floatingIndex) {
  atTop_ = atTop;
  atBottom_ = atBottom;
  floatingIndex_ = std::move(floatingIndex);
}

void UITableViewFloating::OnCellsShown() {
  if (!floatingIndex_) return;
  const Lane lane(area);
  const int index = floatingIndex_();
  // An index outside the track hides both nodes. Otherwise, with nodes 60 high and a view of 500,
  // the top one shows once the cell's end is 60 or less below the view's top, and the bottom one
  // while its start is 440 or more below it.
  const bool pins = GetStatus() != AutoMoving && track.Has(index);
  atTop_->SetActive(pins && track.End(index) - lane.Scrolled() <= atTop_->Size().y);
  atBottom_->SetActive(pins && track.Start(index) - lane.Scrolled() >= lane.View() - atBottom_->Size().y);
}

}  // namespace Framework::UI::TableView
