#include "library/scene/Unit.h"

#include "framework/scene/GameObjectFactory.h"
#include "framework/scene/GameplayInfoManager.h"

Unit::Unit() : node_(GameObjectFactory::Create(true)) {
  static int lastId = 0;
  id_ = ++lastId;
}

Unit::~Unit() {
  Unload();
  GameObjectFactory::Destroy(node_);
}

void Unit::Load(std::string_view path, const Callback<void(Node*)>& onLoad) {
  Unload();
  node_->SetName("unit(" + std::to_string(id_) + "):" + std::string(path));
  auto figure = LoadAsset<NodeTemplate>(path);
  if (!figure) return Log::Error("unit({0}) load resource failed,  path = {1}", id_, path);
  model_ = figure->Create(node_.get());
  for (auto* graphic : model_->AllBelow<Graphic>()) colors_.emplace_back(graphic, graphic->color);
  if (auto* infos = GameplayInfoManager::Find()) infos->Register(model_->Id(), {id_, GameplayInfo::Unit});
  onLoad(model_.get());
}

void Unit::Unload() {
  colors_.clear();
  if (!model_) return;
  if (auto* infos = GameplayInfoManager::Find()) infos->UnRegister(model_->Id());
  model_->Destroy();
}

void Unit::SetVisible(bool visible) {
  for (auto& [graphic, color] : colors_)
    if (graphic) graphic->SetEnabled(visible);
}

void Unit::SetColor(Color to) {
  for (auto& [graphic, color] : colors_)
    if (graphic) graphic->SetColor(to);
}

void Unit::ResetColor() {
  for (auto& [graphic, color] : colors_)
    if (graphic) graphic->SetColor(color);
}
