/*
 * Keeps the tree of nodes and carries placement, activity and life cycle through it. Placement is
 * lazy: setters only mark stored values as invalid down the tree, and World and LocalRect work
 * them out when they are read. NodeTree wakes a subtree as it enters the scene, then shows or
 * hides its components as activity changes. Destroy hides and marks a node and queues it with the
 * scene, while Free is what deletes it. Changes that may move other nodes' places are reported
 * through Engine::LayoutChanged.
 */
#include "engine/scene/Node.h"

#include <algorithm>
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Scene.h"

namespace engine {

namespace {
// Raised before use, so the first id is 1.
int lastId = 0;
const Node::Layout kNoLayout;
}  // namespace

Node::Node() : id_(++lastId) {}
Node::~Node() = default;

Node* Node::Create(std::string name, Node* parent) {
  auto* node = new Node;
  node->name_ = std::move(name);
  if (parent) {
    node->parent_ = parent;
    parent->children_.push_back(node);
    if (parent->rect_) node->rect_ = std::make_unique<Rectangle>();
  } else {
    Scene::Get().roots.push_back(node);
  }
  // Below a parent outside the scene, such as a prototype, the node stays asleep until the whole
  // tree enters.
  if (!parent || parent->inScene_) NodeTree::Enter(node);
  Engine::LayoutChanged();
  return node;
}

// Stands in no list of the scene and isn't entered, so components added to it don't awake. Whoever
// holds it ends it with Discard.
Node* Node::CreatePrototype(std::string name) {
  auto* node = new Node;
  node->name_ = std::move(name);
  return node;
}

// Frees at once and takes the node out of no list, so it suits only a node without a parent that
// isn't among the roots.
void Node::Discard() { NodeTree::Free(this); }

Node* Node::Clone(Node* parent) const {
  auto* copy = NodeTree::Copy(this, parent);
  if (!parent || parent->inScene_) NodeTree::Enter(copy);
  Engine::LayoutChanged();
  return copy;
}

Node* Node::ClonePrototype() const {
  auto* copy = NodeTree::Copy(this, nullptr);
  // Copy puts a node without a parent among the roots; a prototype must not stay there.
  std::erase(Scene::Get().roots, copy);
  return copy;
}

void Node::Destroy() {
  if (destroyed_) return;
  // Hiding goes before marking, so that OnDisable runs while references to the node haven't
  // expired yet.
  if (inScene_) NodeTree::RefreshActivity(this, false);
  NodeTree::MarkDestroyed(this);
  // The node still stands among its siblings for now, which is why Find, FindDeep and Copy skip
  // destroyed nodes.
  Scene::Get().destroyed.push_back(this);
  Engine::LayoutChanged();
}

void Node::DestroyChildren() {
  // Goes through a copy, because callbacks run by Destroy may change the list.
  for (auto* child : std::vector(children_)) child->Destroy();
}

// --- Tree ---

namespace {
// The usual axes give +1. With one or all three of them turned round the product is negative, with
// two it is positive again, since that is a plain turn.
bool IsMirrored(const Matrix& axes) { return Dot(Cross(axes.right, axes.up), axes.forward) < 0; }
}  // namespace

void Node::SetParent(Node* parent, Keep keep) {
  // IsBelow counts the node itself, so this refuses both a loop and a node as its own parent.
  if (destroyed_ || (parent && parent->IsBelow(this))) return;
  // Must be read before the parent changes, since World goes through parent_.
  const auto world = keep == KeepWorld ? World() : Matrix();
  auto& from = parent_ ? parent_->children_ : Scene::Get().roots;
  std::erase(from, this);
  parent_ = parent;
  (parent ? parent->children_ : Scene::Get().roots).push_back(this);
  if (parent && parent->rect_ && !rect_) {
    rect_ = std::make_unique<Rectangle>();
    // Until now position_ held the place; as an offset from the anchor it carries on in the new
    // rectangle.
    rect_->layout.position = position_;
  }
  // Size and anchor point depend on the parent's rectangle, so both stored values go, here and
  // below.
  Resized();
  if (keep == Reset) {
    rotation_ = {};
    scale_ = {1, 1, 1};
    SetLocalPosition({});
  } else if (keep == KeepWorld) {
    // The new parent's transform is taken out of the old world transform. Under a plain parent at
    // x = 10, a node at world x = 12 gets the local x = 2.
    const auto local = parent ? parent->World().Inverse() * world : world;
    const bool upsideDown = scale_.y < 0;
    // Lengths are never negative, so a mirrored axis loses its sign here. That is why upsideDown
    // is read first and the sign is put back below.
    scale_ = {local.right.Length(), local.up.Length(), local.forward.Length()};
    const auto outer = parent ? parent->WorldRotation() : Quat();
    rotation_ = outer.Inverse() * Quat::FromAxes(world);
    if (IsMirrored(world) || IsMirrored(local)) {
      // No turn gives a mirror image: one axis takes it, the same as before.
      auto axes = local;
      // A node with scale (1, -1, 1) keeps its minus on y. Without this it would come out as a
      // mirrored x and a half turn: the same picture, but other numbers for whoever reads the
      // scale.
      if (IsMirrored(local) && upsideDown) {
        axes.up = -axes.up;
        scale_.y = -scale_.y;
      }
      // Still mirrored only if y hasn't taken the flip; then x takes it.
      if (IsMirrored(axes)) {
        axes.right = -axes.right;
        scale_.x = -scale_.x;
      }
      rotation_ = Quat::FromAxes(axes);
    }
    SetLocalPosition(local.origin);
  }
  const bool parentActive = !parent || parent->activeInScene_;
  if (!parent || parent->inScene_) {
    // A node that is new to the scene has to awake first. One that is in it already only follows
    // the activity of its new parent.
    if (!inScene_)
      NodeTree::Enter(this);
    else
      NodeTree::RefreshActivity(this, parentActive);
  }
  Engine::LayoutChanged();
}

int Node::SiblingIndex() const {
  auto& siblings = parent_ ? parent_->children_ : Scene::Get().roots;
  return static_cast<int>(std::ranges::find(siblings, this) - siblings.begin());
}

void Node::SetSiblingIndex(int index) {
  auto& siblings = parent_ ? parent_->children_ : Scene::Get().roots;
  const auto at = std::ranges::find(siblings, this);
  // An index out of range means the nearest end: -1 is the first place, 99 in a list of four the
  // last.
  const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
  if (to == at) return;
  // The others keep their order. In A B C D, moving D to 1 gives A D B C, and moving A to 2 gives
  // B C A D.
  if (to < at)
    std::rotate(to, at, at + 1);
  else
    std::rotate(at, at + 1, to + 1);
  Engine::LayoutChanged();
}

// A node counts as below itself.
bool Node::IsBelow(const Node* ancestor) const {
  for (auto* node = this; node; node = node->parent_)
    if (node == ancestor) return true;
  return false;
}

// Follows a path such as "a/b" one name at a time and takes the first child of that name, without
// trying a second "a" if the first has no "b". An empty path gives the node itself, and inactive
// nodes are found too.
Ref<Node> Node::Find(std::string_view path) const {
  auto* node = const_cast<Node*>(this);
  while (!path.empty()) {
    const auto end = path.find('/');
    const auto name = path.substr(0, end);
    path = end == path.npos ? std::string_view() : path.substr(end + 1);
    Node* next = nullptr;
    for (auto* child : node->children_)
      if (!child->destroyed_ && child->name_ == name) {
        next = child;
        break;
      }
    if (!next) return nullptr;
    node = next;
  }
  return node;
}

// Searches the whole subtree of one child before the next child, so a deep match in the first goes
// before a direct second child. The node's own name isn't tried.
Ref<Node> Node::FindDeep(std::string_view name) const {
  for (auto* child : children_) {
    if (child->destroyed_) continue;
    if (child->name_ == name) return child;
    if (auto found = child->FindDeep(name)) return found;
  }
  return nullptr;
}

// --- Activity ---

void Node::SetActive(bool active) {
  if (active_ == active) return;
  active_ = active;
  // Outside the scene only the wish is kept; Enter applies it later.
  if (inScene_ && !destroyed_) NodeTree::RefreshActivity(this, !parent_ || parent_->activeInScene_);
  Engine::LayoutChanged();
}

// --- Components ---

Component* Node::Add(const ComponentType& type) {
  auto* component = type.create();
  component->node_ = this;
  component->type_ = &type;
  components_.push_back(component);
  if (inScene_) {
    // Set before the call, so that Awaken passes over this component if Awake leads there again.
    component->awake_ = true;
    Guarded(name_, [&] { component->Awake(); });
    // Asked after Awake, which may have switched the node. An inactive node's component awakes
    // too, but isn't enabled.
    if (activeInScene_) NodeTree::Show(component);
  }
  Engine::LayoutChanged();
  return component;
}

// --- Placement ---

void Node::Moved() {
  // A valid child means a valid parent, since World works out the parents first. So below an
  // invalid node nothing is left to mark, and repeated moves cost little.
  if (!worldValid_) return;
  worldValid_ = false;
  for (auto* child : children_) child->Moved();
}

void Node::Resized() {
  // Either value may have been read without the other, so the children are skipped only if both
  // were invalid.
  const bool known = worldValid_ || (rect_ && rect_->valid);
  worldValid_ = false;
  if (rect_) rect_->valid = false;
  if (known)
    for (auto* child : children_) child->Resized();
}

// The point on the parent from which layout.position counts: the pivot's share of the way between
// the two anchors. On a parent from x = -50 to 50, anchors 0 and 1 with pivot 0.5 give 0, and both
// anchors at 1 give 50.
Vec2 Node::AnchorPoint() const {
  if (!parent_ || !parent_->rect_) return {};
  const auto outer = parent_->LocalRect();
  auto& layout = rect_->layout;
  return {outer.x + outer.width * Lerp(layout.anchorMin.x, layout.anchorMax.x, layout.pivot.x),
          outer.y + outer.height * Lerp(layout.anchorMin.y, layout.anchorMax.y, layout.pivot.y)};
}

Vec3 Node::LocalPosition() const {
  if (!rect_) return position_;
  return {AnchorPoint() + rect_->layout.position, position_.z};
}

void Node::SetLocalPosition(const Vec3& position) {
  if (rect_) {
    // The reverse of LocalPosition: callers speak in the parent's coordinates, the layout stores
    // the offset from the anchor. Depth has no anchor and stays in position_.
    const Vec2 anchored = Vec2(position) - AnchorPoint();
    if (anchored == rect_->layout.position && position.z == position_.z) return;
    rect_->layout.position = anchored;
    position_.z = position.z;
  } else {
    if (position == position_) return;
    position_ = position;
  }
  Moved();
}

void Node::SetLocalRotation(const Quat& rotation) {
  if (rotation == rotation_) return;
  rotation_ = rotation;
  Moved();
}

void Node::SetLocalScale(const Vec3& scale) {
  if (scale == scale_) return;
  scale_ = scale;
  Moved();
}

void Node::SetPosition(const Vec3& world) { SetLocalPosition(parent_ ? parent_->ToLocal(world) : world); }

Quat Node::WorldRotation() const { return parent_ ? parent_->WorldRotation() * rotation_ : rotation_; }

// Works itself out on demand and asks the parents first, up to the nearest valid one.
const Matrix& Node::World() const {
  if (!worldValid_) {
    const auto local = Matrix::Of(LocalPosition(), rotation_, scale_);
    world_ = parent_ ? parent_->World() * local : local;
    worldValid_ = true;
  }
  return world_;
}

// --- Rectangle ---

const Node::Layout& Node::GetLayout() const { return rect_ ? rect_->layout : kNoLayout; }

void Node::SetLayout(const Layout& layout) {
  if (!rect_) {
    rect_ = std::make_unique<Rectangle>();
    rect_->layout.position = position_;
  }
  auto& mine = rect_->layout;
  if (mine == layout) return;
  // Tells a mere move from a change of size by comparing the layouts with the position made equal.
  // A move leaves the children's sizes alone and needs no new layout pass.
  auto moved = mine;
  moved.position = layout.position;
  const bool movedOnly = moved == layout;
  mine = layout;
  if (movedOnly) {
    Moved();
    return;
  }
  Resized();
  Engine::LayoutChanged();
}

void Node::SetAnchoredPosition(Vec2 position) {
  auto layout = GetLayout();
  layout.position = position;
  SetLayout(layout);
}

void Node::SetSizeDelta(Vec2 size) {
  auto layout = GetLayout();
  layout.size = size;
  SetLayout(layout);
}

void Node::SetAnchors(Vec2 min, Vec2 max) {
  auto layout = GetLayout();
  layout.anchorMin = min;
  layout.anchorMax = max;
  SetLayout(layout);
}

void Node::SetPivot(Vec2 pivot) {
  auto layout = GetLayout();
  layout.pivot = pivot;
  SetLayout(layout);
}

// Anchored to the parent's corners with nothing added, it takes the parent's size; only the pivot
// is kept.
void Node::Stretch() { SetLayout({{0, 0}, {1, 1}, GetLayout().pivot, {}, {}}); }

void Node::SetSize(Vec2 size) {
  auto layout = GetLayout();
  const auto outer = parent_ && parent_->rect_ ? parent_->LocalRect().Size() : Vec2();
  // The layout stores what is added to the stretch between the anchors. In a parent 200 wide with
  // anchors 0 and 1, a wanted width of 150 is stored as -50. Without stretch the size is stored as
  // it is.
  layout.size = size - outer * (layout.anchorMax - layout.anchorMin);
  SetLayout(layout);
}

Rect Node::LocalRect() const {
  if (!rect_) return {};
  if (!rect_->valid) {
    auto& layout = rect_->layout;
    const auto outer = parent_ && parent_->rect_ ? parent_->LocalRect().Size() : Vec2();
    // A parent without a rectangle adds nothing, so the size is then layout.size alone.
    const auto size = outer * (layout.anchorMax - layout.anchorMin) + layout.size;
    // The pivot is the origin: a width of 100 with pivot 0.25 runs from -25 to 75.
    rect_->local = {-size.x * layout.pivot.x, -size.y * layout.pivot.y, size.x, size.y};
    rect_->valid = true;
  }
  return rect_->local;
}

// From the lower left clockwise, so index 2 is the upper right.
std::array<Vec3, 4> Node::WorldCorners() const {
  const auto rect = LocalRect();
  const auto low = rect.Min(), high = rect.Max();
  auto& world = World();
  return {world.Point({low.x, low.y}), world.Point({low.x, high.y}), world.Point({high.x, high.y}),
          world.Point({high.x, low.y})};
}

// --- What reaches through a tree ---

void NodeTree::Enter(Node* node) {
  // The whole subtree awakes before any of it is enabled, so an OnEnable can rely on every Awake
  // there having run.
  Awaken(node);
  RefreshActivity(node, !node->parent_ || node->parent_->activeInScene_);
}

void NodeTree::Awaken(Node* node) {
  node->inScene_ = true;
  // Counted by index, because an Awake may add components or children and move the lists. What it
  // adds to a node already in the scene awakes there and is passed over here.
  for (std::size_t i = 0; i < node->components_.size(); ++i) {
    auto* component = node->components_[i];
    if (component->awake_) continue;
    component->awake_ = true;
    Guarded(node->name_, [&] { component->Awake(); });
  }
  for (std::size_t i = 0; i < node->children_.size(); ++i)
    if (!node->children_[i]->inScene_) Awaken(node->children_[i]);
}

void NodeTree::RefreshActivity(Node* node, bool parentActive) {
  const bool active = parentActive && node->active_ && !node->destroyed_;
  // Children follow their parents, so where nothing changes the walk can stop.
  if (active == node->activeInScene_) return;
  node->activeInScene_ = active;
  // A callback may change the tree: whoever it switched meanwhile has been told already.
  for (std::size_t i = 0; i < node->components_.size() && node->activeInScene_ == active; ++i)
    active ? Show(node->components_[i]) : Hide(node->components_[i]);
  for (std::size_t i = 0; i < node->children_.size() && node->activeInScene_ == active; ++i)
    RefreshActivity(node->children_[i], active);
}

void NodeTree::Show(Component* component) {
  // shown_ pairs the callbacks: no second OnEnable without an OnDisable between them.
  if (component->shown_ || !component->enabled_ || component->destroyed_) return;
  component->shown_ = true;
  Scene::Get().Enlist(component);
  Guarded(component->node_->name_, [&] { component->OnEnable(); });
}

void NodeTree::Hide(Component* component) {
  // Stands before the test of shown_, so tasks also stop for a component that isn't shown.
  Tasks::StopAll(component);
  if (!component->shown_) return;
  component->shown_ = false;
  Guarded(component->node_->name_, [&] { component->OnDisable(); });
}

// Marks the whole subtree, so a later Destroy on anything in it returns at once and isn't queued
// again.
void NodeTree::MarkDestroyed(Node* node) {
  if (node->destroyed_) return;
  node->destroyed_ = true;
  for (auto* component : node->components_) {
    component->destroyed_ = true;
    component->Expire();
  }
  for (auto* child : node->children_) MarkDestroyed(child);
  node->Expire();
}

// OnDestroy runs from the top down while the node's children and components still exist; only then
// are they deleted, children first. Components that never awoke, as in a prototype, aren't told.
void NodeTree::Free(Node* node) {
  for (auto* component : node->components_)
    if (component->awake_) Guarded(node->name_, [&] { component->OnDestroy(); });
  for (std::size_t i = 0; i < node->children_.size(); ++i) Free(node->children_[i]);
  for (auto* component : node->components_) delete component;
  delete node;
}

// Copies a subtree in two steps: first all nodes and components, noting each original with its
// copy, then the links between them. The copy isn't awake yet; callers that want it in the scene
// enter it.
Node* NodeTree::Copy(const Node* from, Node* parent) {
  struct Copier {
    std::unordered_map<const Object*, Object*> copies;
    std::vector<std::pair<const Schema*, void*>> links;

    // Remembers every reference below a value, to turn it to the copies once all of them exist.
    void Collect(const Schema& schema, void* value) {
      if (schema.kind == Schema::Link)
        links.emplace_back(&schema, value);
      else if (schema.kind == Schema::Record)
        EachField(schema, value, [&](const Schema& s, void* v) { Collect(s, v); });
      else if (schema.kind == Schema::List) {
        auto& element = schema.element();
        // Lists of plain values hold no references, and CopyFields has dealt with their contents.
        if (element.kind != Schema::Link && element.kind != Schema::Record) return;
        struct Context {
          Copier* copier;
          const Schema* element;
        } context{this, &element};
        // The callback takes no captures, so the copier and the element's schema travel in the
        // context.
        schema.each(value, &context, [](void* c, const void*, const void* e) {
          auto* at = static_cast<Context*>(c);
          at->copier->Collect(*at->element, const_cast<void*>(e));
        });
      }
    }

    static void CopyPlace(const Node* from, Node* node) {
      node->position_ = from->position_;
      node->rotation_ = from->rotation_;
      node->scale_ = from->scale_;
      // A copy needs a rectangle if the original has one or its new parent does.
      if (!from->rect_ && !(node->parent_ && node->parent_->rect_)) return;
      node->rect_ = std::make_unique<Node::Rectangle>();
      if (from->rect_)
        node->rect_->layout = from->rect_->layout;
      else
        node->rect_->layout.position = from->position_;
    }

    void CopyComponent(const Component* original, Node* node) {
      auto* component = original->type_->create();
      copies[original] = component;
      component->node_ = node;
      component->type_ = original->type_;
      component->enabled_ = original->enabled_;
      node->components_.push_back(component);
      // Without a schema the copy keeps the state that create gave it, apart from enabled_.
      if (!original->type_->schema) return;
      auto& schema = original->type_->schema();
      CopyFields(schema, component, original);
      Collect(schema, component);
    }

    Node* Copy(const Node* from, Node* parent) {
      auto* node = new Node;
      copies[from] = node;
      node->name_ = from->name_;
      node->parent_ = parent;
      (parent ? parent->children_ : Scene::Get().roots).push_back(node);
      node->active_ = from->active_;
      CopyPlace(from, node);
      node->components_.reserve(from->components_.size());
      for (auto* original : from->components_)
        if (!original->destroyed_) CopyComponent(original, node);
      for (auto* child : std::vector(from->children_))
        if (!child->destroyed_) Copy(child, node);
      return node;
    }
  } copier;
  auto* copy = copier.Copy(from, parent);
  // A link to something inside the subtree turns to its copy. A target outside isn't in the map,
  // so that link stays as it was copied.
  for (auto& [schema, value] : copier.links)
    if (auto found = copier.copies.find(schema->linked(value)); found != copier.copies.end())
      schema->link(value, found->second);
  return copy;
}

}  // namespace engine
