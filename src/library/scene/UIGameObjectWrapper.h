#pragma once
// UIGameObjectWrapper holds a node of a window and reaches its parts by path. An empty path is the node itself.
//   UIGameObjectWrapper cell(node);
//   cell.GetItem<Text>("Title")->SetText(title);
//   cell.BindButton("Buy", {this, &Shop::Buy});

#include "engine/core/TypeName.h"
#include "engine/ui/Controls.h"
#include "library/scene/GameObjectWrapper.h"

class UIGameObjectWrapper : public GameObjectWrapper {
 public:
  using GameObjectWrapper::GameObjectWrapper;

  // None when it is missing. A component that is missing is logged by the forms without "Try".
  Ref<Node> TryGetItem(std::string_view key) const { return node_ ? node_->Find(key) : nullptr; }
  Ref<Node> GetItem(std::string_view key) const { return TryGetItem(key); }
  template <class T> static Ref<T> TryGetItem(Ref<Node> item) { return item ? item->Get<T>() : nullptr; }
  template <class T> Ref<T> TryGetItem(std::string_view key = {}) const { return TryGetItem<T>(TryGetItem(key)); }
  template <class T> Ref<T> GetItem(Ref<Node> item) const {
    return Reported<T>(TryGetItem<T>(item), item ? item->Name() : "");
  }
  template <class T> Ref<T> GetItem(std::string_view key = {}) const { return Reported<T>(TryGetItem<T>(key), key); }

  // The action becomes the button's only one.
  Ref<Button> BindButton(std::string_view key, Callback<void()> action) const {
    auto button = TryGetItem<Button>(key);
    if (!button) {
      Log::Error("BindButton failed, button key = {0}", key);
      return nullptr;
    }
    button->onClick.Clear();
    button->onClick += std::move(action);
    return button;
  }
  Ref<Button> BindButton(Callback<void()> action) const { return BindButton("", std::move(action)); }

 private:
  template <class T> Ref<T> Reported(Ref<T> item, std::string_view name) const {
    if (!item)
      Log::Error("GetItem failed, window controller name : {0},  game object name = {1}, Component type:{2}",
                 node_ ? node_->Name() : "", name, TypeName<T>());
    return item;
  }
};
