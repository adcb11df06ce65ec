/*
 * Works out sizes and places of child nodes, one axis at a time, for rows, columns and grids, and
 * fits a node to its content. Sizes are asked for from the outside in: a group asks its members
 * what they prefer, and a member that is a group itself asks its own in turn. Arranging then goes
 * by the size the node has by now, so a parent has to be arranged before the groups inside it.
 * Widths must come before heights, because the number of columns in a grid depends on its width.
 */
#include "engine/ui/Groups.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Text.h"

namespace engine {

namespace {

float Of(Axis axis, Vec2 value) { return axis == Axis::X ? value.x : value.y; }

// What a child says of itself, or -1.
float Told(const Node* child, Axis axis, float LayoutElement::*width, float LayoutElement::*height) {
  auto element = child->Get<LayoutElement>();
  if (!element || !element->Enabled()) return -1;
  return (*element).*(axis == Axis::X ? width : height);
}

// The first that answers wins: the element's own word, then the group, then the text, then the
// present size. A told 0 counts as an answer; only a negative one passes the question on.
float PreferredOf(const Node* node, Axis axis) {
  const float told = Told(node, axis, &LayoutElement::preferredWidth, &LayoutElement::preferredHeight);
  if (told >= 0) return told;
  if (auto group = node->Get<LayoutGroup>()) return group->Preferred(axis);
  if (auto text = node->Get<Text>()) return Of(axis, text->PreferredSize());
  return Of(axis, node->Size());
}

// The size that a child has, or will have after this pass.
float OwnSize(const Node* child, Axis axis) {
  // A child that fits its content may still have an old size here, so its preferred one is taken
  // instead of waiting for its own turn.
  auto fit = child->Get<FitContent>();
  const bool fits = fit && fit->Enabled() && (axis == Axis::X ? fit->width : fit->height);
  return fits ? PreferredOf(child, axis) : Of(axis, child->Size());
}

}  // namespace

// --- LayoutGroup ---

std::vector<Node*> LayoutGroup::Members() const {
  std::vector<Node*> members;
  for (auto* child : GetNode()->Children()) {
    if (!child->Active() || !Ref<Node>(child)) continue;
    if (auto element = child->Get<LayoutElement>(); element && element->ignore) continue;
    members.push_back(child);
  }
  return members;
}

float LayoutGroup::AlignPart(Axis axis) const {
  // Relies on the corners being numbered row by row from the upper left, three to a row. Number 5
  // gives 5 % 3 = 2, so 1 across, and 5 / 3 = 1, so 0.5 down.
  const int corner = static_cast<int>(align);
  return static_cast<float>(axis == Axis::X ? corner % 3 : corner / 3) / 2;
}

// Counted from the left or the top edge, padding included. With 400 of width, 10 at each side and
// 210 to place in the middle, it is 10 + (380 - 210) / 2 = 95.
float LayoutGroup::StartOf(Axis axis, float size) const {
  const float room = Of(axis, GetNode()->Size()) - Padding(axis);
  return (axis == Axis::X ? left : top) + (room - size) * AlignPart(axis);
}

// Changes one axis and keeps the other as it was, so the two passes don't undo each other. The
// child is tied to the upper left corner, and since y grows upwards, a start of 95 with a size of
// 90 and a middle pivot becomes -95 - 45 = -140.
void LayoutGroup::Put(Node* child, Axis axis, float start, float size) {
  auto layout = child->GetLayout();
  if (axis == Axis::X) {
    layout.anchorMin.x = layout.anchorMax.x = 0;
    layout.size.x = size;
    layout.position.x = start + size * layout.pivot.x;
  } else {
    layout.anchorMin.y = layout.anchorMax.y = 1;
    layout.size.y = size;
    layout.position.y = -start - size * (1 - layout.pivot.y);
  }
  child->SetLayout(layout);
}

// --- LineGroup ---

struct LineGroup::Share {
  float least = 0, preferred = 0, flexible = 0;
  void operator+=(const Share& o) {
    least += o.least;
    preferred += o.preferred;
    flexible += o.flexible;
  }
};

LineGroup::Share LineGroup::ShareOf(const Node* child, Axis axis) const {
  Share share;
  if (axis == Axis::X ? controlWidth : controlHeight) {
    share.least = std::max(0.0f, Told(child, axis, &LayoutElement::minWidth, &LayoutElement::minHeight));
    share.preferred = std::max(share.least, PreferredOf(child, axis));
    share.flexible = std::max(0.0f, Told(child, axis, &LayoutElement::flexibleWidth, &LayoutElement::flexibleHeight));
  } else {
    // With least and preferred alike, a child whose size isn't controlled has nothing to give when
    // room is short.
    share.least = share.preferred = OwnSize(child, axis);
  }
  if (axis == Axis::X ? expandWidth : expandHeight) share.flexible = std::max(share.flexible, 1.0f);
  return share;
}

float LineGroup::Preferred(Axis axis) const {
  // Along the line sizes add up, with spacing between them; across it the largest child decides.
  const bool along = (axis == Axis::Y) == vertical;
  float size = 0;
  int count = 0;
  for (auto* child : Members()) {
    const float preferred = ShareOf(child, axis).preferred;
    if (along)
      size += preferred + (count++ ? spacing : 0);
    else
      size = std::max(size, preferred);
  }
  return size + Padding(axis);
}

void LineGroup::Arrange(Axis axis) {
  const auto members = Members();
  const bool control = axis == Axis::X ? controlWidth : controlHeight;
  const float room = Of(axis, GetNode()->Size()) - Padding(axis);
  if ((axis == Axis::Y) != vertical) {
    for (auto* child : members) {
      const auto share = ShareOf(child, axis);
      // Across the line a child that is flexible takes the whole room, and another what it
      // prefers, as far as there is room. Its least size holds even if that sticks out.
      const float size = control ? std::max(share.least, share.flexible > 0 ? room : std::min(room, share.preferred))
                                 : share.preferred;
      Put(child, axis, StartOf(axis, size), size);
    }
    return;
  }
  Share total;
  for (auto* child : members) total += ShareOf(child, axis);
  // The size is unsigned, so an empty group is counted as one member to keep the subtraction from
  // wrapping around.
  const float gaps = spacing * static_cast<float>(std::max<std::size_t>(members.size(), 1) - 1);
  const float rest = room - gaps - total.preferred;
  // Too little room shrinks the children towards their least size; what is left over goes to the flexible ones.
  const float shrink =
      rest < 0 && total.preferred > total.least ? std::min(1.0f, -rest / (total.preferred - total.least)) : 0;
  const float grow = rest > 0 && total.flexible > 0 ? rest / total.flexible : 0;
  // When the children fill the room or overflow it, nothing is left to align, and the line begins
  // at its padding.
  float at = StartOf(axis, grow > 0 || rest < 0 ? room : total.preferred + gaps);
  for (auto* child : members) {
    const auto share = ShareOf(child, axis);
    // At most one of the two terms changes anything: two that prefer 370 in a room for 370 get a
    // shrink of 0.5 and 185 each. A child that isn't controlled keeps its size and is aligned
    // within its slot instead.
    const float slot = Lerp(share.preferred, share.least, shrink) + share.flexible * grow;
    if (control)
      Put(child, axis, at, slot);
    else
      Put(child, axis, at + (slot - share.preferred) * AlignPart(axis), share.preferred);
    at += slot + spacing;
  }
}

// --- GridGroup ---

int GridGroup::Columns() const {
  if (columns > 0) return columns;
  const float room = GetNode()->Size().x - Padding(Axis::X);
  // n cells have only n - 1 gaps, so one spacing is added to the room before dividing. The 0.01
  // keeps a cell that fits exactly from being lost to rounding, and a grid too narrow for one cell
  // still has a column.
  return std::max(1, static_cast<int>((room + spacing.x + 0.01f) / (cell.x + spacing.x)));
}

// Rows are rounded up: four members in three columns make two. Without members it is 0 and not a
// negative spacing.
float GridGroup::Extent(Axis axis, int members) const {
  const int count = axis == Axis::X ? std::min(members, Columns()) : (members + Columns() - 1) / Columns();
  return count ? static_cast<float>(count) * Of(axis, cell + spacing) - Of(axis, spacing) : 0;
}

float GridGroup::Preferred(Axis axis) const { return Extent(axis, static_cast<int>(Members().size())) + Padding(axis); }

void GridGroup::Arrange(Axis axis) {
  const auto members = Members();
  const int count = static_cast<int>(members.size()), across = Columns();
  const bool alignsEach = alignsRows && axis == Axis::X;
  for (int i = 0; i < count; ++i) {
    const int place = axis == Axis::X ? i % across : i / across;
    // Leaves out the members above, so that the extent is that of this row. For the last of four
    // cells in three columns that is 4 - 3 = 1 cell; a full row is still capped at the number of
    // columns.
    const int before = alignsEach ? i - place : 0;  // in the rows above
    const float start = StartOf(axis, Extent(axis, count - before));
    Put(members[static_cast<std::size_t>(i)], axis, start + static_cast<float>(place) * Of(axis, cell + spacing),
        Of(axis, cell));
  }
}

// --- FitContent ---

void FitContent::Arrange(Axis axis) {
  if (!(axis == Axis::X ? width : height)) return;
  auto size = GetNode()->Size();
  // Without a least size this is -1, which any real size exceeds.
  const float least = Told(GetNode(), axis, &LayoutElement::minWidth, &LayoutElement::minHeight);
  (axis == Axis::X ? size.x : size.y) = std::max(least, PreferredOf(GetNode(), axis));
  GetNode()->SetSize(size);
}

}  // namespace engine
