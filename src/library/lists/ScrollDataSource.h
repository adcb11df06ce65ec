#pragma once
// What a ring list shows: a feature derives a data source, and a cell too where one needs more than a rectangle.

#include "engine/ui/Scroll.h"

namespace Framework::UI::ScrollView {

class OptimizeScrollView;

class ScrollCell : public Component {
 public:
  int Idx = 0;            // of the entry that it shows
  Ref<Node> childObject;  // for the data source's own use

  // Told by a CircleListView how far its middle is from the marker's, and how long both are.
  virtual void UpdateScaleTrans(float /*away*/, float /*length*/, float /*marker*/, float /*selectScale*/,
                                float /*unselectScale*/) {}
  virtual void SetScale(const Vec3&) {}
  virtual void SetScaleTransform(Ref<Node>) {}
  virtual void UpdateContentSize(Vec2 size) { GetNode()->SetSize(size); }
  float GetWidth() const { return GetNode()->Size().x; }
  float GetHeight() const { return GetNode()->Size().y; }
  float GetPosX() const { return GetNode()->LocalPosition().x; }
  float GetPosY() const { return GetNode()->LocalPosition().y; }
};

struct ScrollCellTransformInfo {
  Vec2 anchorMin, anchorMax, pivot;
};

class ScrollDataSource {
 public:
  using View = const OptimizeScrollView&;
  virtual ~ScrollDataSource() = default;

  virtual int NumberOfCellsInTableView() { return 0; }
  virtual Vec2 CellSizeForIndex(View, int) { return {}; }
  virtual Ref<ScrollCell> CreateCellAtInfo(const ScrollCellTransformInfo* info);
  virtual void UpdateItemAtIndex(ScrollCell& cell, int idx) { cell.Idx = idx; }

  // Move an end of what is shown by one entry, and give its index. At an end of the list that stays the same.
  virtual int FetchPrevFrontIndex(View view) { return Move(currentFrontIndex, -Step(view)); }
  virtual int FetchNextFrontIndex(View view) { return Move(currentFrontIndex, Step(view)); }
  virtual int FetchPrevBackIndex(View view) { return Move(currentBackIndex, -Step(view)); }
  virtual int FetchNextBackIndex(View view) { return Move(currentBackIndex, Step(view)); }

  bool IsNeedCircle = true;  // the first entry follows the last
  int currentFrontIndex = 0, currentBackIndex = 0;

 protected:
  virtual int Step(View) const { return 1; }  // from an index to the next
  static Node* CreateNode(std::string name, const ScrollCellTransformInfo* info);

 private:
  int Move(int& index, int by);
};

// Runs backwards unless its view is a ListView that fills from the top.
class ListViewDataSource : public ScrollDataSource {
 public:
  static bool IsUpDown(View view);

 protected:
  int Step(View view) const override { return IsUpDown(view) ? 1 : -1; }
};

// Is at its largest within a quarter of its length from the marker, and at its smallest once it has left it.
class CircleListCell : public ScrollCell {
 public:
  float scale = 1;
  void UpdateScaleTrans(float away, float length, float marker, float selectScale, float unselectScale) override;
  void SetScale(const Vec3& to) override;
  void SetScaleTransform(Ref<Node> node) override { scaled_ = node; }

 private:
  Ref<Node> scaled_;
};

class CircleListDataSource : public ScrollDataSource {
 public:
  explicit CircleListDataSource(bool isNeedCircle) { IsNeedCircle = isNeedCircle; }
  Ref<ScrollCell> CreateCellAtInfo(const ScrollCellTransformInfo* info) override;
};

}  // namespace Framework::UI::ScrollView
