/*
 * Resizes the panel by the difference between wanted and present list height: a list of 500 that
 * needs 300 takes 200 off it.
 */
#include "ui/FitToList.h"

#include "engine/ui/Groups.h"
#include "engine/ui/Scroll.h"

void FitToList(const ScrollArea& list, float most) {
  const bool isEmpty = std::ranges::none_of(list.content->Children(), [](auto& child) { return child->Active(); });
  const float height = isEmpty ? most : std::min(most, list.content->Get<LineGroup>()->Preferred(Axis::Y));
  auto panel = list.GetNode()->Parent();
  panel->SetSize(panel->Size() + Vec2(0, height - list.GetNode()->Size().y));
}
