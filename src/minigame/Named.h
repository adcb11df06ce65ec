#pragma once
// Named is a part of a view that is found by its name alone, so that a template may put it anywhere: a direct child
// first, else the first of that name in the order of the tree. A name with a "/" is a path, and nothing else.
//   Named<Button> back{this, "BackButton"};

#include "ui/View.h"

template <class T> class Named final : public Ref<T>, private PartBase {
 public:
  Named(View* view, std::string_view name, PartKind kind = Required) : PartBase(view, name, kind), name_(name) {}

 private:
  bool Bind(const Node& root) override {
    auto node = FindIn(root);
    if (!node) node = root.FindDeep(name_);
    if constexpr (std::is_same_v<T, Node>)
      static_cast<Ref<T>&>(*this) = node;
    else if (node)
      static_cast<Ref<T>&>(*this) = node->template Get<T>();
    return static_cast<bool>(*this);
  }

  std::string_view name_;
};
