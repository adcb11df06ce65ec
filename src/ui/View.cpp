#include "ui/View.h"

#include <cxxabi.h>

#include <cstdlib>

#include "engine/ui/Controls.h"

namespace {
std::string ClassName(const View& view) {
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(typeid(view).name(), nullptr, nullptr, nullptr),
                                              std::free);
  return name ? name.get() : typeid(view).name();
}
}  // namespace

PartBase::PartBase(View* view, std::string_view path, PartKind kind) : path_(path), kind_(kind) {
  view->parts_.push_back(this);
}

void View::Awake() {
  for (auto* part : parts_)
    if (!part->Bind(*GetNode()) && part->kind_ == Required)
      Log::Error("{0} on {1} lacks its part {2}", ClassName(*this), GetNode()->Name(), part->path_);
  PrivateAwake();
}

Ref<Node> View::GetItem(std::string_view path, Node* parent) const {
  auto node = (parent ? parent : GetNode())->Find(path);
  if (!node) Log::Error("GetItem failed, window controller name : {0},  key = {1}", ClassName(*this), path);
  return node;
}

void View::SetAction(const Ref<Button>& button, Callback<void()> action) {
  if (!button) return;
  button->onClick.Clear();
  button->onClick += std::move(action);
}

void View::ReportMissing(std::string_view node, std::string_view component) const {
  Log::Error("GetItem failed, window controller name : {0},  game object name = {1}, Component type:{2}",
             ClassName(*this), node, component);
}
