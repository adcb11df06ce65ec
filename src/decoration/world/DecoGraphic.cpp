/*
 * Loads and frees what the scene shows of one level. node_ tells whether it is loaded, and parent_
 * is remembered so that a later load needs no parent. Load and AsyncLoad meet in LoadInit, and an
 * Unload that comes during an asynchronous load leaves a mark for its callback to act on.
 */
#include "decoration/world/DecoGraphic.h"

#include "assets/ResourcesManager.h"
#include "engine/animation/Skeleton.h"

void DecoGraphic::SetActive(bool active) {
  if (node_) node_->SetActive(active);
}

// Templates stay out of the cache: the pictures of a design are freed with its last copy.
void DecoGraphic::Load(Ref<Node> parent) {
  // A new wish to show it overrides an Unload still waiting for the asynchronous load.
  isMarkUnLoad_ = false;
  if (node_) return;
  if (parent) parent_ = parent;
  const auto path = TemplatePath();
  LoadInit(path.empty() ? nullptr : ResourcesManager::Instance().LoadResource<NodeTemplate>(path, false));
}

void DecoGraphic::AsyncLoad(Ref<Node> parent, bool isPreview, Callback<void()> onFinished) {
  if (node_) return onFinished();
  if (parent) parent_ = parent;
  isAsync_ = true;
  const auto arrived = [=, this](std::shared_ptr<NodeTemplate> prefab) {
    isAsync_ = false;
    // Load may have made the node in the meantime.
    if (!node_) {
      LoadInit(prefab);
      if (isPreview) SetActive(false);
    }
    if (isMarkUnLoad_) {
      isMarkUnLoad_ = false;
      Unload();
    }
    onFinished();
  };
  const auto path = TemplatePath();
  if (path.empty()) return arrived(nullptr);
  ResourcesManager::Instance().LoadResourceAsync<NodeTemplate>(path, {this, arrived}, false);
}

void DecoGraphic::Unload() {
  isMarkUnLoad_ = isAsync_;
  if (!node_) return;
  OnUnload();
  renders_.clear();
  // Asked again, since OnUnload may have let go of node_, as DecoNodeGraphic does.
  if (node_) node_->Destroy();
}

void DecoGraphic::ShowGraphic(bool show) {
  if (!node_) return;
  for (auto& render : renders_)
    if (render) render->SetEnabled(show);
  for (auto* figure : node_->AllBelow<Skeleton>()) figure->SetEnabled(show);
}

void DecoGraphic::LoadInit(const std::shared_ptr<NodeTemplate>& prefab) {
  if (prefab && parent_) {
    node_ = prefab->Create(parent_.get());
    const auto renders = node_->AllBelow<SpriteRenderer>();
    renders_.assign(renders.begin(), renders.end());
  }
  OnLoad();
}
