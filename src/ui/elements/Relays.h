#pragma once
// Components that hand what the engine tells their node on to an object that is no component.

#include "engine/scene/Input.h"
#include "engine/ui/Scroll.h"

class MonoUpdateProxy : public Component {
 public:
  void BindingAction(Callback<void()> action) { action_ = std::move(action); }

 private:
  void Update() override { action_(); }
  Callback<void()> action_;
};

class MonoDestroyProxy : public Component {
 public:
  void BindingAction(Callback<void()> action) { action_ = std::move(action); }

 private:
  void OnDestroy() override { action_(); }
  Callback<void()> action_;
};

class NewMachineSimpleUpdater : public MonoUpdateProxy {
 public:
  void AddUpdateAction(Callback<void()> action) { BindingAction(std::move(action)); }
  void AddLateUpdateAction(Callback<void()> action) { late_ = std::move(action); }

 private:
  void LateUpdate() override { late_(); }
  Callback<void()> late_;
};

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
    if (const auto last = std::exchange(drag_, {})) OnEndDragDelegate(*last);
  }

  std::optional<PointerEvent> drag_;  // the last that was heard of its finger
};
