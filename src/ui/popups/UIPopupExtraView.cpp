/*
 * Panels register under their exact dynamic type as they wake, and a check by type tells the hosts
 * of those that no longer qualify.
 */
#include "ui/popups/UIPopupExtraView.h"

void UIPopupExtraView::Awake() {
  auto& views = views_[typeid(*this)];
  std::erase_if(views, [](auto& view) { return !view; });
  views.emplace_back(this);
  View::Awake();
}

bool UIPopupExtraView::CheckOpenState() {
  if (!GetNode()->ActiveInScene() || CanShow()) return false;
  onViewCanNotShow_();
  return true;
}

bool UIPopupExtraView::CheckAll(std::type_index type) {
  bool any = false;
  // Walks a copy, since a host's callback may wake another panel and change the list.
  for (auto& view : std::vector(views_[type]))
    if (view && view->CheckOpenState()) any = true;
  return any;
}
