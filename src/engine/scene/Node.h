#pragma once
// Node is a scene object and its placement in one; components on it give it behaviour and looks.
//   auto* row = list->Find("Row")->Clone(list);
//   row->Find("Icon")->Get<Image>()->SetSprite(sprite);
// Child order is drawing order. Find and Get reach inactive nodes too and answer with a Ref, so a missing child or
// component is an empty Ref that throws only when it is used.
//
// A node inside a Canvas has a rectangle: anchors tie it to its parent's rectangle, the pivot is its own origin.
// All other nodes are placed by position, rotation and scale alone.

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "engine/core/Schema.h"

namespace engine {

class Component;
class Node;

// What the engine knows of a kind of component: how to make one, and its fields.
struct ComponentType {
  std::string_view name;
  SchemaOf schema = nullptr;  // none for a component without fields
  Component* (*create)() = nullptr;
  // What drawing and touching look for on every node; quicker than a cast.
  bool graphic = false, canvas = false, group = false, mask = false, gray = false, sorting = false, touchFilter = false,
       listener = false;
};
template <class T> const ComponentType& TypeOf();

class Node final : public Object {
 public:
  // Makes an active node, at the top of the scene or as the last child of a parent.
  static Node* Create(std::string name = "GameObject", Node* parent = nullptr);
  // A node outside the scene, the top of a template. No callback runs on it or below; Discard frees it.
  static Node* CreatePrototype(std::string name);
  void Discard();
  // Copies the node with everything below it; references inside the tree point into the copy. The copy keeps the local
  // placement, and its components wake before this returns.
  Node* Clone(Node* parent = nullptr) const;
  Node* ClonePrototype() const;  // a copy outside the scene

  // The node counts as gone at once: every Ref to it is empty. It stays among its parent's Children, and its memory
  // lives, until the end of the frame.
  void Destroy();
  void DestroyChildren();

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }

  // --- Tree ---
  Ref<Node> Parent() const { return parent_; }
  const std::vector<Node*>& Children() const { return children_; }
  enum Keep { KeepLocal, KeepWorld, Reset };  // Reset: position 0, no rotation, scale 1
  void SetParent(Node* parent, Keep keep = KeepLocal);
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetFirst() { SetSiblingIndex(0); }
  void SetLast() { SetSiblingIndex(1 << 30); }
  bool IsBelow(const Node* ancestor) const;  // or the ancestor itself
  // A child by its path "Root/Views/Icon"; an empty path is the node itself.
  Ref<Node> Find(std::string_view path) const;
  // The first node of that name below this one, depth first.
  Ref<Node> FindDeep(std::string_view name) const;

  // --- Activity ---
  bool Active() const { return active_; }                // its own switch
  bool ActiveInScene() const { return activeInScene_; }  // its own and every parent's
  void SetActive(bool active);
  void KeepAcrossScenes() { keepAcrossScenes_ = true; }

  // --- Components ---
  template <class T> T* Add();
  Component* Add(const ComponentType& type);
  template <class T> Ref<T> Get() const;  // derived types count
  template <class T> Ref<T> GetOrAdd();
  template <class T> Ref<T> GetInParents() const;  // this node included
  template <class T> Ref<T> GetBelow() const;      // the first in tree order, this node and inactive ones included
  template <class T> std::vector<T*> AllBelow(bool inactiveToo = true) const;
  const std::vector<Component*>& Components() const { return components_; }

  // --- Placement ---
  Vec3 LocalPosition() const;
  void SetLocalPosition(const Vec3& position);
  const Quat& LocalRotation() const { return rotation_; }
  void SetLocalRotation(const Quat& rotation);
  const Vec3& LocalScale() const { return scale_; }
  void SetLocalScale(const Vec3& scale);
  void SetLocalScale(float scale) { SetLocalScale({scale, scale, scale}); }
  Vec3 Position() const { return World().origin; }
  void SetPosition(const Vec3& world);
  Quat WorldRotation() const;
  const Matrix& World() const;
  Vec3 ToWorld(const Vec3& local) const { return World().Point(local); }
  Vec3 ToLocal(const Vec3& world) const { return World().Inverse().Point(world); }

  // --- Rectangle, in layout units ---
  bool HasRect() const { return rect_ != nullptr; }
  struct Layout {
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vec2 position;  // of the pivot, from its place between the anchors
    Vec2 size;      // added to the distance of the anchors
    bool operator==(const Layout&) const = default;
  };
  const Layout& GetLayout() const;  // a node without a rectangle gets one
  void SetLayout(const Layout& layout);
  Vec2 AnchoredPosition() const { return GetLayout().position; }
  void SetAnchoredPosition(Vec2 position);
  void SetSizeDelta(Vec2 size);
  void SetAnchors(Vec2 min, Vec2 max);
  void SetPivot(Vec2 pivot);
  void Stretch();           // fills the parent
  void SetSize(Vec2 size);  // the resulting size, whatever the anchors
  Vec2 Size() const { return LocalRect().Size(); }
  Rect LocalRect() const;  // around the pivot
  // The corners in the world: lower left, upper left, upper right, lower right.
  std::array<Vec3, 4> WorldCorners() const;

  // A number that stays the same for the node's life and is never used again.
  int Id() const { return id_; }

 private:
  friend class Component;
  friend class Engine;
  friend class Scene;
  friend struct NodeTree;

  Node();
  ~Node() override;
  void Moved();    // the world placement of this node and all below it is out of date
  void Resized();  // as Moved, and the rectangles that hang on this one too
  Vec2 AnchorPoint() const;

  std::string name_;
  Node* parent_ = nullptr;
  std::vector<Node*> children_;
  std::vector<Component*> components_;
  Vec3 position_;
  Quat rotation_;
  Vec3 scale_{1, 1, 1};
  struct Rectangle {
    Layout layout;
    Rect local;
    bool valid = false;
  };
  std::unique_ptr<Rectangle> rect_;
  mutable Matrix world_;
  mutable bool worldValid_ = false;
  bool active_ = true;
  bool activeInScene_ = false;
  bool keepAcrossScenes_ = false;
  bool inScene_ = false;  // a template's nodes never are, and none of their callbacks run
  bool destroyed_ = false;
  int id_;
};

}  // namespace engine

#include "engine/scene/Component.h"
