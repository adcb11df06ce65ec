#pragma once
// UITableView is the list of the elements: cells of several kinds and lengths that the owner makes, which can be
// centred, glided to, and moved to another rank before the player's eyes. It stands on the node of its ScrollArea.
//   table = BindElement<UITableView>("Root/List");
//   table->Init({.numberOfCells = ..., .sizeOfIndex = ..., .transformOfIndex = ..., .onInitCell = ...});
//   table->ReloadData(ReloadType::Start);

#include "engine/ui/Scroll.h"
#include "ui/elements/UIElement.h"

namespace Framework::UI::TableView {

// The owner keeps a cell for as long as its node lives.
struct ITableViewCell {
  virtual ~ITableViewCell() = default;
  virtual Ref<Node> RectTrans() const = 0;
  virtual void RemoveFromParent() = 0;
};

class UIScrollRectHolder : public UIElement {
 public:
  Callback<void(const PointerEvent&)> OnBeginDragDelegate;
  Callback<void()> OnEndDragSlider;
  Callback<void(bool atBottom)> OnPullDelegate;  // a drag has ended beyond the top or the bottom

  Ref<ScrollArea> ScrollRect() const { return area; }
  void SetVertical(bool vertical) { area->vertical = vertical; }

 protected:
  void OnCreate() override;
  virtual void BeginDrag(const PointerEvent& event) { OnBeginDragDelegate(event); }
  virtual void EndDrag(const PointerEvent& event);
  virtual void OnMove() {}

  Ref<ScrollArea> area;
};

enum class ReloadType { Start, ScrollTo, Keep, End };  // from Start the list slides in

class UITableView : public UIScrollRectHolder {
 public:
  struct Delegates {
    Callback<int()> numberOfCells;
    Callback<float(int index)> sizeOfIndex;
    Callback<ITableViewCell*(int index)> transformOfIndex;  // tries DequeueReusabelCell first
    Callback<void(ITableViewCell&, int index)> onInitCell;
    // The others may stay empty.
    Callback<std::string(int index)> identifierOfIndex;  // cells of different kinds never stand in for each other
    Callback<void(ITableViewCell&, int index)> onCellMove;
    Callback<void()> onStopMove;
  };
  // The first and the last cell in view, and the parts of them that are seen.
  using DelegateCellsFading = Callback<void(int minIndex, float minPercent, int maxIndex, float maxPercent)>;
  enum Status { None, AutoMoving };

  float AppendWidthAdStart = 0, AppendWidthAdEnd = 0;  // room at both ends
  bool Reverse = false;                                // of ConvertIndexToCenter

  void Init(Delegates delegates, bool centralized = false);
  void SetCellFadingDelegate(DelegateCellsFading delegate) { onFading_ = std::move(delegate); }
  void ReloadData(ReloadType reloadType, int startIndex = 0, bool indexAtCenter = false, bool clearCell = false);
  void ReAllocateCellList();  // tells every cell to go

  ITableViewCell* DequeueReusabelCell(int index);
  ITableViewCell* GetCell(int index) const;  // one beyond each edge of the view is there too
  std::vector<ITableViewCell*> GetVisibleCells() const;
  IndexRange GetMinMaxVisibleIndex() const { return Lane(area).Seen(track).Widened(1).Entries(track.Count()); }
  int GetCellCountForOneScreen() const;
  int ConvertIndexToCenter(int index) const;
  Vec2 GetCellPos(int index) const { return Lane(area).Forward() * track.Start(index); }

  float GetCurrentPos() const { return Lane(area).Scrolled(); }
  void SetPos(float scrolled) { Lane(area).ScrollTo(scrolled); }
  float GetTargetContentPos(int targetIndex, bool indexAtCenter) const;
  void ScrollToIndex(int targetIndex, bool indexAtCenter) { SetPos(GetTargetContentPos(targetIndex, indexAtCenter)); }
  // Takes `delta` seconds for each cell between the two. A move that still runs ends at once, with its callback.
  void ScrollToTargetIndex(int currentIndex, int targetIndex, float delta, Callback<void()> onScrollFinish, Ease ease);
  // Carries a cell of a column to another place, and then shows the owner's data, which is in the new order already.
  void MoveCellToTargetIndex(int moveIndex, int targetIndex, Callback<void()> onMoveFinish);
  void SetScrollEnable(bool enable) { area->sensitivity = enable ? 1 : 0; }
  Status GetStatus() const { return status_; }

 protected:
  struct Held {
    ITableViewCell* cell = nullptr;
    Ref<Node> node;
    std::string kind;
    explicit operator bool() const { return static_cast<bool>(node); }
  };
  void OnMove() override;
  void OnRemove() override;
  virtual void OnCellsShown() {}  // after every reload and move

  Track track;
  Recycler<Held> cells;

 private:
  void LayOut();
  void ShowCells();
  void AddCellAtIndex(int index);
  void RemoveCell(int index, const Held& held);
  void UpdateFading();
  void CutMoveShort();
  void BeginMove();
  void EndMove(const Callback<void()>& onFinish);

  Delegates delegates_;
  DelegateCellsFading onFading_;
  bool centralized_ = false;
  Status status_ = None;
  std::optional<int> landing_;  // stays empty when it comes into view, or the carried cell would be seen twice
  Tween move_, glide_;          // the first ends with the owner's callback, the second scrolls meanwhile
};

// A row whose cells lie on an arc.
class UITableViewCircle : public UITableView {
 public:
  float ArcRadiusScale = 1;  // of the table's width

 protected:
  void OnCellsShown() override;
};

// A column in which a copy of one row, the player's own, stays at the edge over which that row has gone.
class UITableViewFloating : public UITableView {
 public:
  void SetFloatingTransformAndIndex(Ref<Node> atTop, Ref<Node> atBottom, Callback<int()> floatingIndex);

 protected:
  void OnCellsShown() override;

 private:
  Ref<Node> atTop_, atBottom_;
  Callback<int()> floatingIndex_;
};

}  // namespace Framework::UI::TableView
