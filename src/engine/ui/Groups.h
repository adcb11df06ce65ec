#pragma once
// Groups place their children in a row, a column or a grid, and can take the size that the children need.
// Hidden children take no room.

#include "engine/Component.h"

namespace engine {

enum class Corner { UpperLeft, UpperCenter, UpperRight, MiddleLeft, Middle, MiddleRight, LowerLeft, LowerCenter, LowerRight };

class LayoutGroup : public Component {
 public:
  float left = 0, right = 0, top = 0, bottom = 0;
  Corner align = Corner::UpperLeft;
  FIELDS(LayoutGroup, left, right, top, bottom, align)

  // The size that the children need, and their places in a rectangle of the node's size.
  virtual Vec2 Preferred() = 0;
  virtual void Place() = 0;

 protected:
  std::vector<Node*> Members() const;
};

class LineGroup : public LayoutGroup {
 public:
  bool vertical = false;
  float spacing = 0;
  bool controlWidth = false, controlHeight = false;  // gives the children their preferred size
  bool expandWidth = false, expandHeight = false;    // and shares out the rest of the room
  FIELDS_MORE(LineGroup, LayoutGroup, vertical, spacing, controlWidth, controlHeight, expandWidth, expandHeight)
  Vec2 Preferred() override;
  void Place() override;
};

class GridGroup : public LayoutGroup {
 public:
  Vec2 cell{100, 100}, spacing;
  int columns = 0;   // 0: as many as fit
  FIELDS_MORE(GridGroup, LayoutGroup, cell, spacing, columns)
  Vec2 Preferred() override;
  void Place() override;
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
class FitContent : public Component {
 public:
  bool width = false, height = false;
  FIELDS(FitContent, width, height)
};

}  // namespace engine
