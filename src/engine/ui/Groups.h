#pragma once
// Groups place their children in a row, a column or a grid, and can take the size that the children need.
// Hidden children take no room. After a change to the fields of a group alone, call Engine::LayoutChanged().

#include "engine/scene/Component.h"

namespace engine {

enum class Corner {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  Middle,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};
enum class Axis { X, Y };

// What takes part in the layout. Widths are settled before heights, from the top of the tree down: the height of a text
// depends on its width.
class LayoutPart : public Component {
 public:
  virtual void Arrange(Axis axis) = 0;

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

class LayoutGroup : public LayoutPart {
 public:
  float left = 0, right = 0, top = 0, bottom = 0;
  Corner align = Corner::UpperLeft;
  FIELDS(LayoutGroup, left, right, top, bottom, align)

  virtual float Preferred(Axis axis) const = 0;  // what the children need, with the room around them

 protected:
  std::vector<Node*> Members() const;
  float Padding(Axis axis) const { return axis == Axis::X ? left + right : top + bottom; }
  float AlignPart(Axis axis) const;  // 0 at the left or the top, 1 at the right or the bottom
  // Where something begins that is to be aligned in the free room, counted from the left or the top.
  float StartOf(Axis axis, float size) const;
  static void Put(Node* child, Axis axis, float start, float size);  // from the left or the top
};

class LineGroup : public LayoutGroup {
 public:
  bool vertical = false;
  float spacing = 0;
  bool controlWidth = false, controlHeight = false;  // gives the children the size that they prefer
  bool expandWidth = false, expandHeight = false;    // and shares out the rest of the room
  FIELDS_MORE(LineGroup, LayoutGroup, vertical, spacing, controlWidth, controlHeight, expandWidth, expandHeight)
  float Preferred(Axis axis) const override;
  void Arrange(Axis axis) override;

 private:
  struct Share;
  Share ShareOf(const Node* child, Axis axis) const;
};

class GridGroup : public LayoutGroup {
 public:
  Vec2 cell{100, 100}, spacing;
  int columns = 0;          // 0: as many as fit
  bool alignsRows = false;  // a last row that isn't full is aligned by itself, and not with the others
  FIELDS_MORE(GridGroup, LayoutGroup, cell, spacing, columns, alignsRows)
  float Preferred(Axis axis) const override;
  void Arrange(Axis axis) override;

 private:
  int Columns() const;
  float Extent(Axis axis, int members) const;
};

// What a child tells its group beyond its size; -1 leaves it to the child's content.
class LayoutElement : public Component {
 public:
  bool ignore = false;
  float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1, flexibleWidth = -1,
        flexibleHeight = -1;
  FIELDS(LayoutElement, ignore, minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight)
};

// FitContent gives its node the size that its text or group needs.
class FitContent : public LayoutPart {
 public:
  bool width = false, height = false;
  FIELDS(FitContent, width, height)
  void Arrange(Axis axis) override;
};

}  // namespace engine
