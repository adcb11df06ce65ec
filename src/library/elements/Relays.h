#pragma once
// Components that hand what the engine tells their node on to an object that is no component.

#include "engine/scene/Component.h"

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
