#pragma once
// UIGameObjectWrapper holds a node of a window and reaches its parts by path. An empty path is the node itself.
//   UIGameObjectWrapper cell(node);
//   cell.GetItem<Text>("Title")->SetText(title);
//   cell.BindButton("Buy", {this, &Shop::Buy});

#include "engine/TypeName.h"
#include "engine/ui/Controls.h"

class UIGameObjectWrapper {
 public:
  explicit UIGameObjectWrapper(Ref<Node> node) : node_(node) {}
  Ref<Node> GameObject() const { return node_; }

  // None when it is missing; the forms without "Try" log that.
  Ref<Node> TryGetItem(std::string_view key) const { return node_ ? node_->Find(key) : nullptr; }
  template <class T> Ref<T> TryGetItem(std::string_view key = {}) const {
    auto item = TryGetItem(key);
    return item ? item->Get<T>() : nullptr;
  }
  template <class T> Ref<T> GetItem(std::string_view key = {}) const {
    auto item = TryGetItem<T>(key);
    if (!item)
      Log::Error("GetItem failed, game object name = {0}, key = {1}, Component type:{2}", node_ ? node_->Name() : "",
                 key, TypeName<T>());
    return item;
  }
  // The action becomes the button's only one.
  Ref<Button> BindButton(std::string_view key, Callback<void()> action) const {
    auto button = GetItem<Button>(key);
    if (!button) return nullptr;
    button->onClick.Clear();
    button->onClick += std::move(action);
    return button;
  }

 private:
  Ref<Node> node_;
};
