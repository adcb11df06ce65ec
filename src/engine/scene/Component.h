#pragma once
// Component is the base of everything that hangs on a node: looks, behaviour, windows.
//   class Lamp : public Component {
//     void Awake() override { Every(1, &Lamp::Blink); }
//     void Blink() { GetNode()->SetActive(!GetNode()->Active()); }
//   };
// Tasks end when the node is switched off or destroyed. Repeating calls go on while it is hidden and end with it.

#include "engine/core/Callback.h"
#include "engine/core/Task.h"
#include "engine/scene/Node.h"

namespace engine {

class Canvas;
class CanvasGroup;
class Graphic;
class GrayEffect;
class Mask;
class PointerListener;
class SortingGroup;
class TouchFilter;

// A repeating call. An empty handle, or one that has ended, does nothing.
class RepeatHandle {
 public:
  void Cancel();
  bool Running() const;

 private:
  friend class Repeats;
  int id_ = 0;
};

class Component : public Object {
 public:
  Node* GetNode() const { return node_; }
  const ComponentType& Type() const { return *type_; }
  Ref<Node> Find(std::string_view path) const { return node_->Find(path); }
  template <class T> Ref<T> Get() const { return node_->Get<T>(); }

  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool Running() const { return awake_ && enabled_ && node_->ActiveInScene(); }
  void Destroy();  // the component alone

  TaskHandle Run(Task<> task) { return Tasks::Start(this, std::move(task)); }
  void StopTasks() { Tasks::StopAll(this); }

  // Calls at the next pass of the timers, or `first` seconds later, and then at every interval of game time.
  RepeatHandle Every(double seconds, Callback<void()> call, double first = 0);
  template <class T> RepeatHandle Every(double seconds, void (T::*method)(), double first = 0) {
    return Every(seconds, Callback<void()>(static_cast<T*>(this), method), first);
  }
  void CancelRepeats();

 protected:
  virtual void Awake() {}     // inside Add or Clone, on hidden nodes too
  virtual void OnEnable() {}  // at every showing
  virtual void Start() {}     // before the first frame in which it is active
  // An override that is there runs every frame; it never calls the base, which stands for "there is none".
  virtual void Update() { skips_ |= 1; }
  virtual void LateUpdate() { skips_ |= 2; }
  virtual void FixedUpdate() { skips_ |= 4; }
  virtual void OnDisable() {}
  virtual void OnDestroy() {}  // at the end of the frame in which it was destroyed
  virtual void OnPause(bool paused) { (void)paused; }
  virtual void OnFocus(bool focused) { (void)focused; }
  virtual void OnQuit() {}

  bool TakesTasks() const override { return node_ && node_->ActiveInScene(); }

 private:
  friend class Engine;
  friend class Node;
  friend class Scene;
  friend struct NodeTree;

  Node* node_ = nullptr;
  const ComponentType* type_ = nullptr;
  bool enabled_ = true;
  bool awake_ = false;
  bool shown_ = false;  // between OnEnable and OnDisable
  bool started_ = false;
  bool destroyed_ = false;
  std::uint8_t skips_ = 0;   // the per-frame callbacks that it does not have
  std::uint8_t listed_ = 0;  // those it is listed for, one bit each as in skips_
};

template <class T> const ComponentType& TypeOf() {
  static const ComponentType type = [] {
    ComponentType made{.create = []() -> Component* { return new T; },
                       .graphic = std::is_base_of_v<Graphic, T>,
                       .canvas = std::is_base_of_v<Canvas, T>,
                       .group = std::is_base_of_v<CanvasGroup, T>,
                       .mask = std::is_base_of_v<Mask, T>,
                       .gray = std::is_base_of_v<GrayEffect, T>,
                       .sorting = std::is_base_of_v<SortingGroup, T>,
                       .touchFilter = std::is_base_of_v<TouchFilter, T>,
                       .listener = std::is_base_of_v<PointerListener, T>};
    if constexpr (requires { T::Fields(); }) {
      made.name = T::kName;
      made.schema = &GetSchema<T>;
    }
    return made;
  }();
  return type;
}

template <class T> T* Node::Add() { return static_cast<T*>(Add(TypeOf<T>())); }

template <class T> Ref<T> Node::Get() const {
  for (auto* component : components_)
    if (auto* found = dynamic_cast<T*>(component); found && !component->destroyed_) return found;
  return nullptr;
}

template <class T> Ref<T> Node::GetOrAdd() {
  if (auto found = Get<T>()) return found;
  return Add<T>();
}

template <class T> Ref<T> Node::GetInParents() const {
  for (auto* node = this; node; node = node->parent_)
    if (auto found = node->Get<T>()) return found;
  return nullptr;
}

template <class T> Ref<T> Node::GetBelow() const {
  if (auto found = Get<T>()) return found;
  for (auto* child : children_)
    if (auto found = child->destroyed_ ? nullptr : child->GetBelow<T>()) return found;
  return nullptr;
}

template <class T> std::vector<T*> Node::AllBelow(bool inactiveToo) const {
  std::vector<T*> all;
  auto visit = [&](auto& self, const Node* node) -> void {
    if (node->destroyed_ || (!inactiveToo && !node->active_)) return;
    for (auto* component : node->components_)
      if (auto* found = dynamic_cast<T*>(component); found && !component->destroyed_) all.push_back(found);
    for (auto* child : node->children_) self(self, child);
  };
  visit(visit, this);
  return all;
}

}  // namespace engine
