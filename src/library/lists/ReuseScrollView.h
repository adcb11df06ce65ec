#pragma once
// ReuseScrollView shows a list in any of four directions with a fixed number of items of one size, which fill
// themselves: the template of an item carries an heir of ReuseItemBase. It stands on the node of its ScrollArea.

#include "engine/ui/Scroll.h"

class ReuseScrollView : public Component {
 public:
  enum ScrollType { Vertical, Horizontal };
  enum VerticalType { TopToBottom, BottomToTop };
  enum HorizontalType { LeftToRight, RigthToLeft };

  Ref<Node> prefab;
  ScrollType type = Vertical;
  VerticalType verticalType = TopToBottom;
  HorizontalType horizontalType = LeftToRight;
  float itemSize = 68;
  int itemGenerate = 10;  // enough to fill the view, and one more
  int totalNumberItem = 100;
  FIELDS(ReuseScrollView, prefab, type, verticalType, horizontalType, itemSize, itemGenerate, totalNumberItem)

  void Setup(int numberItem, Ref<Node> itemPrefab);
  void Setup();
  void InternalReload();
  int GetCurrentIndex() const;  // the first in view
  float GetContentSize() const { return area_->content->Size().y; }
  Vec2 GetLocationAppear(int index, Vec2 place) const;  // which stays as it is across the list

 protected:
  void Awake() override;
  virtual void Reload(Node& item, int index);  // names it "item_7", places it and tells it

 private:
  Lane GetLane() const;
  void Rest(int index, Ref<Node> item);

  Ref<ScrollArea> area_;
  Recycler<Ref<Node>> items_;
  int count_ = 0;  // that was set up
};

class ReuseItemBase : public Component {
 public:
  int Index = std::numeric_limits<int>::min();
  std::string fbId;

  virtual void Reload(ReuseScrollView& list, int index);
  virtual void SelfReload() {}
  Ref<ReuseScrollView> GetInfinityScrollView() const { return list_; }

 private:
  Ref<ReuseScrollView> list_;
};
