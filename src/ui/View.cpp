/*
 * Ties a view to the named nodes of its template. Parts enter themselves in parts_ while the view
 * is constructed; Awake binds them, logs the required ones that are missing and then calls
 * PrivateAwake.
 */
#include "ui/View.h"

#include "engine/core/ClassName.h"
#include "engine/ui/Controls.h"

PartBase::PartBase(View* view, std::string_view path, PartKind kind) : path_(path), kind_(kind) {
  // The list keeps the part's address, and path_ only refers to its text, so both must stay in
  // place as long as the view.
  view->parts_.push_back(this);
}

void View::Awake() {
  for (auto* part : parts_)
    if (!part->Bind(*GetNode()) && part->kind_ == Required)
      Log::Error("{0} on {1} lacks its part {2}", ClassName(typeid(*this)), GetNode()->Name(), part->path_);
  PrivateAwake();
}

Ref<Node> View::GetItem(std::string_view path, Node* parent) const {
  auto node = (parent ? parent : GetNode())->Find(path);
  if (!node) Log::Error("GetItem failed, window controller name : {0},  key = {1}", ClassName(typeid(*this)), path);
  return node;
}

void View::SetAction(const Ref<Button>& button, Callback<void()> action) {
  if (!button) return;
  button->onClick.Clear();
  button->onClick += std::move(action);
}

void View::ReportMissing(std::string_view node, std::string_view component) const {
  Log::Error("GetItem failed, window controller name : {0},  game object name = {1}, Component type:{2}",
             ClassName(typeid(*this)), node, component);
}
