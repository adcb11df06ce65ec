#pragma once
// Unit is a figure from a template on a node of its own, which outlives scenes. It ends with the object.
//   Unit dog;  dog.Load("Pets/Dog");  dog.GetBone("Head")->SetLocalScale(1.1f);

#include "engine/ui/Graphic.h"

class Unit {
 public:
  Unit();
  ~Unit();
  Unit(const Unit&) = delete;
  Unit& operator=(const Unit&) = delete;

  int GetID() const { return id_; }  // counted from 1
  Ref<Node> GetNode() const { return node_; }

  // A template that is missing is logged and never calls back.
  void Load(std::string_view path, const Callback<void(Node*)>& onLoad = {});
  bool IsLoaded() const { return static_cast<bool>(model_); }

  Ref<Node> GetBone(std::string_view name) const { return model_ ? model_->FindDeep(name) : nullptr; }
  void SetVisible(bool visible);
  void SetColor(Color color);  // in place of its own colours
  void ResetColor();

 private:
  void Unload();

  int id_;
  Ref<Node> node_, model_;
  std::vector<std::pair<Ref<Graphic>, Color>> colors_;  // as they were made
};
