/*
 * Wires handlers to buttons and nodes, maps screen and world points onto a node, and scrolls lists
 * to a chosen element. A world point first becomes a screen point and then takes the same mapping
 * as a touch. Horizontal scrolling sets a normalised position from 0 to 1, vertical scrolling an
 * offset in content units. A missing node or scroll area ends the call without effect or gives
 * zero.
 */
#include "engine/core/Format.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Scroll.h"
#include "library/helpers/CommonUtils.h"

namespace CommonUtils {

void AddClickListener(Ref<Button> button, Callback<void()> action) {
  if (button) button->onClick += std::move(action);
}

void AddEventTrigger(Ref<Node> node, PointerEvent::Kind kind, Callback<void(PointerEvent&)> action) {
  if (node) node->GetOrAdd<EventTrigger>()->On(kind) += std::move(action);
}

void UpdateIconImage(Ref<Image> icon) {
  constexpr std::string_view kKey = "CoomonAtlas/Common_UI_BG_Key_1";
  // The sprite's name is compared with the end of the path, so an icon that already shows the key
  // isn't set again.
  if (icon && !(icon->sprite && kKey.ends_with(icon->sprite->name))) icon->SetSprite(kKey);
}

bool IsTouchUGUI() { return !Input::Touches().empty() && Input::IsOverUI(Input::Touches().front().position); }
Vec2 ScreenToCanvasPos(Ref<Node> parent, Vec2 screen) { return parent ? Input::PlaceOn(parent.get(), screen) : Vec2(); }
Vec2 WorldToCanvasPos(Ref<Node> parent, const Vec3& world) {
  return ScreenToCanvasPos(parent, Screen::FromWorld(world));
}

void HorizontallyAlign(Ref<ScrollArea> scroll, Ref<Node> target, float alignment) {
  if (scroll && target)
    scroll->SetNormalised({CalculateHorizontalNormalizedPosition(scroll, target, alignment), scroll->Normalised().y});
}

float CalculateHorizontalNormalizedPosition(Ref<ScrollArea> scroll, Ref<Node> target, float alignment) {
  if (!scroll || !target) return 0;
  const auto rect = target->LocalRect();
  const auto point = rect.Center() + Vec2{(alignment - 0.5f) * rect.width, 0};
  const float x = scroll->content->ToLocal(target->ToWorld(point)).x;
  const float view = scroll->GetNode()->Size().x, room = scroll->content->Size().x - view;
  // With a view of 200, content of 600 and a point at 250 this gives (250 - 100) / 400 = 0.375.
  // Content that fits the view has no room and stays at 0.
  return room > 0 ? std::clamp((x - view / 2) / room, 0.f, 1.f) : 0;
}

void ScrollVertically2Cell(Ref<ScrollArea> scroll, int cell, int cellCount, int columns, int frames,
                           float viewportHeight) {
  auto grid = scroll && scroll->content ? scroll->content->Get<GridGroup>() : nullptr;
  if (!grid || columns < 1 || cell < 0) return;
  const float rowHeight = grid->cell.y + grid->spacing.y;
  const int rows = (cellCount + columns - 1) / columns, rowsInView = static_cast<int>(viewportHeight / grid->cell.y);
  const float height = scroll->content->Size().y, whole = height > 1 ? height : static_cast<float>(rows) * rowHeight;
  // Cell 13 of 30 in 6 columns, with rows 40 high and a view of 100, is in row 2 and gives offset
  // 80. Cell 29 is held to row 3, and its 120 is then cut to the end, 200 - 100.
  const int row = std::min(cell / columns, std::max(rows - rowsInView, 0));
  const float offset = std::min(static_cast<float>(row) * rowHeight, std::max(whole - viewportHeight, 0.f));
  Callback<void(float)> show{scroll.get(), [scroll](float y) { scroll->SetOffset({scroll->Offset().x, y}); }};
  if (frames)
    TweenFloat(scroll.get(), scroll->Offset().y, offset, frames / 60.0, show);
  else
    show(offset);
}

}  // namespace CommonUtils
