#pragma once
// UIKit::UITableView is a table or grid that grows at either end while what is seen stays where it is, and tells when
// an end is reached: a chat, a feed. It stands on the node of its ScrollArea. Misuse throws std::logic_error.

#include "engine/core/TypeName.h"
#include "engine/ui/Scroll.h"

namespace UIKit {

enum class UITableViewDirection { TopToBottom, RightToLeft };
enum class UIGridViewAlignment { RightOrTop, LeftOrBottom, Center };  // of a last row that isn't full
enum class UITableViewCellLifeCycle { RecycleWhenDisappeared, RecycleWhenReloaded, DestroyWhenDisappeared };

class UITableView;

class UITableViewCell : public Component {
 public:
  std::string reuseIdentifier;
  bool isAutoResize = false;  // the table sets its size
  UITableViewCellLifeCycle lifeCycle = UITableViewCellLifeCycle::RecycleWhenDisappeared;
};

// The owner's sides. In a grid, lengths and margins are asked by the number of the row.
struct IUITableViewDataSource {
  virtual ~IUITableViewDataSource() = default;
  virtual int NumberOfCellsInTableView(UITableView&) = 0;
  virtual float ScalarForCellInTableView(UITableView&, int index) = 0;
  virtual Ref<UITableViewCell> CellAtIndexInTableView(UITableView&, int index) = 0;  // by ReuseOrCreateCell
};
struct IUIGridViewDataSource : IUITableViewDataSource {
  virtual int NumberOfCellsAtRowOrColumnInGrid(UITableView&) = 0;
  virtual UIGridViewAlignment AlignmentOfCellsAtRowOrColumnInGrid(UITableView&) = 0;
};
struct IUITableViewDelegate {
  virtual ~IUITableViewDelegate() = default;
  virtual void CellAtIndexInTableViewWillAppear(UITableView&, int index) = 0;
  virtual void CellAtIndexInTableViewDidDisappear(UITableView&, int /*index*/) {}
};
struct IUITableViewMargin {
  virtual ~IUITableViewMargin() = default;
  virtual float ScalarForUpperMarginInTableView(UITableView&, int index) = 0;
  virtual float ScalarForLowerMarginInTableView(UITableView&, int index) = 0;
};
struct IUITableViewReachable {
  static constexpr float DEFAULT_REACHABLE_EDGE_TOLERANCE = 0.1f;
  virtual ~IUITableViewReachable() = default;
  virtual void TableViewReachedTopmostOrRightmost(UITableView&) {}
  virtual void TableViewReachedBottommostOrLeftmost(UITableView&) {}
  virtual void TableViewLeftTopmostOrRightmost(UITableView&) {}
  virtual void TableViewLeftBottommostOrLeftmost(UITableView&) {}
  virtual float TableViewReachableEdgeTolerance(UITableView&) { return DEFAULT_REACHABLE_EDGE_TOLERANCE; }
};

class UITableView : public Component {
 public:
  UITableViewDirection direction = UITableViewDirection::TopToBottom;
  bool ignoreCellLifeCycle = false;  // every cell is loaded
  int tag = 0;                       // for the owner
  FIELDS(UITableView, direction, ignoreCellLifeCycle, tag)

  // They outlive the table. All but the first may be missing.
  IUITableViewDataSource* dataSource = nullptr;
  IUITableViewMargin* marginDataSource = nullptr;
  IUITableViewDelegate* delegate = nullptr;
  IUITableViewReachable* reachable = nullptr;

  void SetDirection(UITableViewDirection to);  // both reload at a change
  void SetIgnoreCellLifeCycle(bool ignore);
  Ref<ScrollArea> ScrollRect() const { return area_; }

  void ReloadData(std::optional<int> startIndex = {});
  void RearrangeData();  // lengths have changed, the count hasn't
  void AppendData();
  void PrependData();
  void UnloadData();

  void ScrollToCellAtIndex(int index, bool withUpperMargin = false);
  // Evenly. The callback comes at the end or when another scroll or PrependData takes over, but not after a time of 0.
  void ScrollToCellAtIndex(int index, float time, bool withUpperMargin, Callback<void()> onScrollingFinished);
  Vec2 GetNormalizedPositionOfCellAtIndex(int index, bool withUpperMargin) const;

  template <class T>
  Ref<T> ReuseOrCreateCell(Ref<T> pattern, UITableViewCellLifeCycle lifeCycle = {}, bool isAutoResize = true) {
    return dynamic_cast<T*>(ReuseOrCreate(*pattern, lifeCycle, isAutoResize).get());
  }
  template <class T> Ref<T> GetLoadedCell(int index) const {  // none while it isn't loaded
    return static_cast<T*>(
        Loaded(index, TypeName<T>(), [](UITableViewCell* cell) { return !!dynamic_cast<T*>(cell); }));
  }
  std::vector<Ref<UITableViewCell>> GetAllLoadedCells() const;
  void RefreshAllLoadedCells();
  void DestroyCachedReusableCells();

 protected:
  void Awake() override;

 private:
  using Cell = Ref<UITableViewCell>;
  Lane GetLane() const { return {area_, direction == UITableViewDirection::TopToBottom ? Lane::Down : Lane::Left}; }
  void Validate() const;
  int AskCount();
  void Resize(int count);
  void Rearrange();
  void OnScrolled();
  void ReloadCells();
  void LoadCell(int index);
  void UnloadCell(int index, const Cell& cell);
  void UnloadAll();
  void Place(int index, const UITableViewCell& cell) const;
  void UpdateReachable(bool tell);
  float ScrollOf(int index, bool withUpperMargin) const;
  void EndScroll();
  Cell ReuseOrCreate(const UITableViewCell& pattern, UITableViewCellLifeCycle lifeCycle, bool isAutoResize);
  UITableViewCell* Loaded(int index, std::string_view type, bool (*fits)(UITableViewCell*)) const;

  Ref<ScrollArea> area_;
  Ref<Node> pool_;
  Track rows_;
  std::vector<float> upperMargins_;
  Recycler<Cell> cells_;
  int count_ = 0, perRow_ = 1;
  UIGridViewAlignment alignment_ = UIGridViewAlignment::Center;
  bool atStart_ = false, atEnd_ = false;
  Tween scroll_;
  Callback<void()> onScrolled_;
};

}  // namespace UIKit
