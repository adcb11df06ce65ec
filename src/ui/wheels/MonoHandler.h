#pragma once

#include "engine/scene/Input.h"
#include "engine/ui/Scroll.h"

// Added to the node of a ScrollArea, it tells of the drags that the area takes, after the area. One during which the
// node was hidden ends when it is shown again.
class MonoHandler : public Component, public PointerListener {
 public:
  Callback<void(const PointerEvent&)> OnBeginDragDelegate, OnEndDragDelegate;
  Callback<void()> UpdateDelegate;

  bool OnPointer(PointerEvent& event) override {
    if (drag_ && drag_->finger == event.finger) drag_ = event;
    if (drag_ && drag_->kind == PointerEvent::EndDrag) EndDrag();
    if (event.kind != PointerEvent::BeginDrag || drag_) return false;
    if (auto area = Get<ScrollArea>(); area && !area->Dragging()) return false;
    drag_ = event;
    OnBeginDragDelegate(event);
    return true;
  }

 private:
  void Update() override { UpdateDelegate(); }
  void OnEnable() override { EndDrag(); }
  void EndDrag() {
    const auto last = drag_;
    drag_.reset();
    if (last) OnEndDragDelegate(*last);
  }

  std::optional<PointerEvent> drag_;  // the last that was heard of its finger
};
