#pragma once
// Ring lists: entries of any sizes that may go round for ever, from a ScrollDataSource. They stand on the node of their
// ScrollArea.

#include "library/lists/ScrollDataSource.h"
#include "ui/wheels/Course.h"

namespace Framework::UI::ScrollView {

// A place counts cells from the start of the content; in a ring it goes on beyond both ends.
class OptimizeScrollView : public Component {
 public:
  int spacing = 0;
  FIELDS(OptimizeScrollView, spacing)

  ScrollDataSource& GetDataSource() const { return *source_; }
  void SetDataSource(std::shared_ptr<ScrollDataSource> source);  // the cells of the one before go
  virtual void ReloadData(bool resetPos);

 protected:
  void Awake() override;
  virtual int FirstIndex() const { return 0; }
  virtual void ProcessNode(ScrollCell&) {}  // a cell has come to a new place
  virtual void UpdateFrontAndBackNode();

  Ref<ScrollArea> area;
  Track track;
  std::vector<int> order;  // the index at each place
  Recycler<Ref<ScrollCell>> cells;

 private:
  void Rest(int place, Ref<ScrollCell> cell);
  void Fill(int place);

  std::shared_ptr<ScrollDataSource> source_ = std::make_shared<ScrollDataSource>();
  int front_ = 0, back_ = 0;  // the places of the data source's two indices
};

// Can begin with the last entry; that takes a ListViewDataSource.
class ListView : public OptimizeScrollView {
 public:
  enum VerticalFillOrder { TOP_DOWN, BOTTOM_UP };
  VerticalFillOrder verticalFill = TOP_DOWN;
  FIELDS_MORE(ListView, OptimizeScrollView, verticalFill)

  void SetVerticalFill(VerticalFillOrder fill, bool isResetPos = true);

 protected:
  int FirstIndex() const override;
};

// A picker: cells grow towards a marker, and after a drag the nearest comes to rest on it.
class CircleListView : public OptimizeScrollView {
 public:
  Ref<Node> centerSelectTransform;
  bool enableScale = true;
  float moveToCenterSpeed = 10;
  float selectItemScale = 1, unselectItemScale = 0.5f;
  FIELDS_MORE(CircleListView, OptimizeScrollView, centerSelectTransform, enableScale, moveToCenterSpeed,
              selectItemScale, unselectItemScale)

  using SelectDelegate = Callback<void(int index, Ref<Node> cell)>;  // told at once, before the cell is there
  void SetSelectDelegate(SelectDelegate callback) { onSelect_ = std::move(callback); }
  void ReloadData(bool resetPos) override;  // where it keeps its place, the nearest cell is selected anew
  void ScrollToIndex(int itemIndex);        // for one that isn't there, the nearest cell is selected
  void LeftScroll() { SelectBeside(1); }
  void RightScroll() { SelectBeside(-1); }

 protected:
  void Awake() override;
  void Update() override;
  void UpdateFrontAndBackNode() override;

 private:
  float Marker() const { return Lane(area).InView(centerSelectTransform.get()); }
  void UpdateItemScale();
  void SelectNearest();
  void SelectBeside(int step);
  void Select(int place);

  SelectDelegate onSelect_;
  std::optional<int> selected_;  // a place
  Course snap_;
};

}  // namespace Framework::UI::ScrollView
