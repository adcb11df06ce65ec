#pragma once
// Components that hand what the engine tells their node on to an object that is no component.

#include "engine/Input.h"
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

// Added to the node of a ScrollArea, it tells of the drags that the area takes, after the area.
class MonoHandler : public Component, public PointerListener {
 public:
  Callback<void(const PointerEvent&)> OnBeginDragDelegate, OnEndDragDelegate;
  Callback<void()> UpdateDelegate;

  bool OnPointer(PointerEvent& event) override {
    if (event.kind == PointerEvent::EndDrag) OnEndDragDelegate(event);
    if (event.kind != PointerEvent::BeginDrag) return false;
    if (auto area = Get<ScrollArea>(); area && !area->Dragging()) return false;
    OnBeginDragDelegate(event);
    return true;
  }

 private:
  void Update() override { UpdateDelegate(); }
};
