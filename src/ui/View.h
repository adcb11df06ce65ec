#pragma once
// View is a component that knows the parts of its template by name. A part that the template lacks is reported with the
// view and the path when the template is created, and is an empty Ref from then on.
//   class RewardCell : public View {
//     Part<Image> icon{this, "Icon"};
//     Part<Button> tips{this, "TipsBtn", Optional};
//     void PrivateAwake() override { Bind(tips, &RewardCell::ShowTips); }
//   };

#include "engine/core/TypeName.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
}
class View;

enum PartKind { Required, Optional };

class PartBase {
 protected:
  PartBase(View* view, std::string_view path, PartKind kind);
  ~PartBase() = default;

 private:
  friend class View;
  virtual bool Bind(const Node& root) = 0;
  std::string_view path_;
  PartKind kind_;

 protected:
  Ref<Node> FindIn(const Node& root) const { return root.Find(path_); }
};

template <class T> class Part final : public Ref<T>, private PartBase {
 public:
  // An empty path is the view's own node.
  Part(View* view, std::string_view path, PartKind kind = Required) : PartBase(view, path, kind) {}

 private:
  bool Bind(const Node& root) override {
    auto node = FindIn(root);
    if constexpr (std::is_same_v<T, Node>)
      static_cast<Ref<T>&>(*this) = node;
    else if (node)
      static_cast<Ref<T>&>(*this) = node->template Get<T>();
    return static_cast<bool>(*this);
  }
};

class View : public Component {
 public:
  // An object or component below this view, or below `parent`. A missing one is logged and gives none.
  Ref<Node> GetItem(std::string_view path, Node* parent = nullptr) const;
  template <class T> Ref<T> GetItem(std::string_view path, Node* parent = nullptr) const {
    auto node = GetItem(path, parent);
    if (!node) return nullptr;
    auto found = node->template Get<T>();
    if (!found) ReportMissing(node->Name(), TypeName<T>());
    return found;
  }

 protected:
  void Awake() override;
  // Once, when the parts are bound.
  virtual void PrivateAwake() {}

  // Makes a method of this view, or a function that ends with the view, the button's only action. A missing button is
  // left out.
  template <class T> void Bind(const Ref<Button>& button, void (T::*method)()) {
    SetAction(button, {static_cast<T*>(this), method});
  }
  void Bind(const Ref<Button>& button, Callback<void()> action) { SetAction(button, {this, std::move(action)}); }

 private:
  friend class PartBase;
  static void SetAction(const Ref<Button>& button, Callback<void()> action);
  void ReportMissing(std::string_view node, std::string_view component) const;
  std::vector<PartBase*> parts_;
};
