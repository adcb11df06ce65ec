/*
 * Lists the shown canvases and works out from the tree which of them are layers, in what order
 * these are drawn, and whether a node's controls may work. Enabling a canvas lists it and
 * disabling takes it out, so Layers and FitAll reach shown canvases only. Questions of order and
 * world climb from canvas to canvas through Around.
 */
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <tuple>

#include "engine/draw/Screen.h"
#include "engine/scene/Engine.h"

namespace engine {

namespace {

std::vector<Canvas*> shown;  // in the order of showing

// Starts at the parent, so that a canvas is never taken to be around itself. Null when no canvas
// is above.
Canvas* Around(const Canvas* canvas) {
  auto* parent = canvas->GetNode()->Parent().get();
  return parent ? parent->GetInParents<Canvas>().get() : nullptr;
}

// The way down the tree to a node, as places among siblings.
std::vector<int> PathTo(const Node* node) {
  std::vector<int> path;
  for (; node; node = node->Parent().get()) path.push_back(node->SiblingIndex());
  std::ranges::reverse(path);
  return path;
}

}  // namespace

void Canvas::Awake() { Fit(); }

// Fits again, since FitAll passes over a canvas that isn't shown and the screen may have changed
// meanwhile.
void Canvas::OnEnable() {
  Fit();
  shown.push_back(this);
}

void Canvas::OnDisable() { std::erase(shown, this); }

int Canvas::Order() const {
  if (ownOrder) return order;
  auto* around = Around(this);
  return around ? around->Order() : order;
}

bool Canvas::IsLayer() const { return ownOrder || !Around(this); }

bool Canvas::InWorld() const {
  if (inWorld) return true;
  auto* around = Around(this);
  return around && around->InWorld();
}

Ref<Canvas> Canvas::LayerOf(const Node* node) {
  auto* canvas = node->GetInParents<Canvas>().get();
  while (canvas && !canvas->IsLayer()) canvas = Around(canvas);
  return canvas;
}

std::vector<Canvas*> Canvas::Layers() {
  struct Layer {
    bool onScreen;
    int order;
    float nearness;
    std::vector<int> path;
    Canvas* canvas;
    // False sorts before true, so the world comes first, then the lower order, then the greater z,
    // which is stored negated. Ties go by path: {0, 2} before {0, 2, 1}, a canvas before one
    // inside it, and both before {0, 3}.
    bool operator<(const Layer& o) const {
      return std::tie(onScreen, order, nearness, path) < std::tie(o.onScreen, o.order, o.nearness, o.path);
    }
  };
  std::vector<Layer> layers;
  for (auto* canvas : shown)
    if (canvas->IsLayer())
      layers.push_back(
          {!canvas->InWorld(), canvas->order, -canvas->GetNode()->Position().z, PathTo(canvas->GetNode()), canvas});
  std::sort(layers.begin(), layers.end());
  std::vector<Canvas*> canvases;
  for (auto& layer : layers) canvases.push_back(layer.canvas);
  return canvases;
}

void Canvas::Fit() {
  if (inWorld || Around(this)) return;
  auto* node = GetNode();
  node->SetLayout({.size = Screen::LayoutSize()});
  node->SetLocalScale(1 / Screen::kUnits);
}

void Canvas::FitAll() {
  for (auto* canvas : shown) canvas->Fit();
}

// A single enabled group that isn't interactable decides, however far up it is; the climb goes on
// past groups that allow.
bool CanvasGroup::Interactable(const Node* node) {
  for (; node; node = node->Parent().get())
    for (auto* component : node->Components())
      if (component->Type().group && component->Enabled() && !static_cast<CanvasGroup*>(component)->interactable)
        return false;
  return true;
}

}  // namespace engine
