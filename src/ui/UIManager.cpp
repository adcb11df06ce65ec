/*
 * Keeps three records of windows: slots by path say what is loaded, layers decide the drawing
 * order, and a stack holds windows opened by OpenTollanWindow. Opening finds a loaded window or
 * has UIRoot create one, puts it last in its layer, renumbers the canvases and then calls its
 * Open. Closing hides it; with destroy it also leaves slots and layers. Since Open, Hide, Reload
 * and Leave run window code that may open or close others, lists are copied and flags checked
 * again around such calls.
 */
#include "ui/UIManager.h"

#include "app/SceneFsm.h"
#include "engine/animation/Tween.h"
#include "ui/UIRoot.h"
#include "ui/WindowTable.h"

namespace {
constexpr int kHighestManagedOrder = 999;  // a window that asks for more keeps it
constexpr Vec2 kHidePosition{10000, 10000};
}  // namespace

void UIManager::Init() {
  for (auto& [path, info] : BuiltInWindows()) {
    // A path that already has a row is logged and keeps it, since AddWindowMeta doesn't replace.
    if (FindWindowMeta(path)) Log::Error("the window table has {0} twice", path);
    AddWindowMeta(path, info);
  }
}

void UIManager::AddWindowMeta(std::string_view path, const WindowInfo& info) {
  if (!FindWindowMeta(path)) SetWindowMeta(path, info);
}

void UIManager::SetWindowMeta(std::string_view path, const WindowInfo& info) { table_[std::string(path)] = info; }

const WindowInfo* UIManager::FindWindowMeta(std::string_view path) const {
  auto found = table_.find(std::string(path));
  return found == table_.end() ? nullptr : &found->second;
}

// --- Opening ---

bool UIManager::CanOpen(std::string_view path) const {
  auto* info = FindWindowMeta(path);
  return info && UIRoot::Instance().CanCreate(path, info->controller);
}

UIWindow* UIManager::OpenWindow(std::string_view path, const Args& args) {
  auto* info = FindWindowMeta(path);
  if (!info) {
    Log::Error("Create ui fail: {0}, no windows info inited", path);
    return nullptr;
  }
  if (info->windowType == UIWindowType::PopupTip) havePopUp_ = true;
  auto* window = FindToOpen(path);
  if (!window) {
    window = Load(path, *info);
    if (!window) return nullptr;
    // Only for a newly made window; one found loaded isn't given a second mask.
    if (info->addUIMask) AddMask(window);
  }
  // Before InsertIntoLayer, because UpdateSortingOrders gives numbers to active windows only.
  window->GetNode()->SetActive(true);
  InsertIntoLayer(window);
  return Open(window, args);
}

UIWindow* UIManager::OpenTollanWindow(std::string_view path, const WindowInfo& info, const Args& args) {
  auto* window = FindToOpen(path);
  if (!window) window = Load(path, info);
  if (!window) return nullptr;
  if (info.windowType != UIWindowType::Fixed) {
    const Ref<UIWindow> self = window;
    auto isStacked = [&] { return std::ranges::find(stack_, self) != stack_.end(); };
    // A window that is already stacked isn't pushed again: with A, B and C on the stack, opening A
    // closes C and B. Membership is tested in each round because closing a window can change the
    // stack.
    if (!isStacked()) stack_.push_back(self);
    // Closing a window takes it from the stack and shows the one below it.
    while (isStacked() && stack_.back() != self) {
      const auto top = stack_.back();
      if (top) top->CloseWindowWithinUIMgr(true);
      if (!stack_.empty() && stack_.back() == top) stack_.pop_back();  // it was closing already
    }
  }
  if (info.windowLayer != UIWindowLayer::None) InsertIntoLayer(window);
  return Open(window, args);
}

// A window that is about to disappear goes at once, so that what opens now stays.
UIWindow* UIManager::FindToOpen(std::string_view path) {
  if (auto* window = GetWindowByPath(path); window && window->disappearing_) CloseWindow(path, *window->disappearing_);
  return GetWindowByPath(path);
}

// None when the window closes itself while it opens.
UIWindow* UIManager::Open(Ref<UIWindow> window, const Args& args) {
  if (window) window->Open(args);
  return window.get();
}

UIWindow* UIManager::Load(std::string_view path, const WindowInfo& info) {
  auto* window = UIRoot::Instance().CreateWindow(path, info.controller);
  if (!window) {
    Log::Error("Create ui fail: {0}", path);
    return nullptr;
  }
  window->windowName_ = path;
  window->windowType_ = info.windowType;
  window->windowLayer_ = info.windowLayer;
  // A slot whose window was destroyed elsewhere still has this path. GetWindowByPath returns the
  // first match, so that slot would hide the new window.
  Forget(window);
  if (freeSlots_.empty()) {
    windows_.push_back({window->windowName_, window});
  } else {
    windows_[freeSlots_.back()] = {window->windowName_, window};
    freeSlots_.pop_back();
  }
  return window;
}

void UIManager::AddMask(UIWindow* window) {
  if (!mask_) mask_ = LoadAsset<NodeTemplate>("Prefabs/Common/UIMask");
  if (!mask_) return;
  auto* mask = mask_->Create(window->GetNode());
  mask->SetFirst();
  if (auto button = mask->Get<Button>()) button->onClick += {window, &UIWindow::ClickUIMask};
}

// --- Closing ---

bool UIManager::CloseWindow(std::string_view path, bool destroy) {
  auto* window = GetWindowByPath(path);
  if (!window) {
    CheckPopUpWindow();
    return false;
  }
  // The wish to destroy sticks: if Hide leads to a second CloseWindow with destroy, that call
  // returns early below, and the outer one sees isLeaving_ after Hide and removes the window.
  window->isLeaving_ |= destroy;
  if (window->isClosing_) return true;
  window->isClosing_ = true;
  window->Hide(destroy);
  if (window->isLeaving_) {
    RemoveFromLayer(window);
    Forget(window);
  }
  if (!stack_.empty() && stack_.back() == Ref<UIWindow>(window)) {
    // Only closing the top of the stack shows another window. Entries that were unloaded meanwhile
    // are dropped first, so Reload reaches one that is still loaded.
    stack_.pop_back();
    while (!stack_.empty() && !IsLoaded(stack_.back())) stack_.pop_back();
    if (!stack_.empty()) Guarded("window below", [&] { stack_.back()->Reload(); });
  }
  CheckPopUpWindow();
  window->isClosing_ = false;
  // Last, when slots and layers no longer hold a leaving window, so that code run from here can
  // open the path anew.
  window->Leave();
  return true;
}

void UIManager::CloseAllWindows() {
  while (!stack_.empty()) {
    const auto top = stack_.back();
    if (top && top->WindowType() == UIWindowType::Fixed) break;
    stack_.pop_back();  // first, so that the one below stays as it is
    if (IsLoaded(top)) CloseWindow(top->WindowName(), true);
  }
  ClearAllWindows();
}

void UIManager::ClearAllWindows() {
  // Some may open while others close.
  for (int round = 0; round < 5; ++round)
    for (auto& slot : std::vector(windows_)) CloseWindow(slot.path, true);
  // What five rounds couldn't close is taken out in one go. The lists are emptied before Leave is
  // called, so windows that ask the manager meanwhile find nothing stale; free slots go too, as
  // they are indices into windows_.
  const auto rest = std::exchange(windows_, {});
  freeSlots_.clear();
  for (auto& layer : layers_) layer.clear();
  for (auto& [path, window] : rest) {
    if (!window) continue;
    window->isLeaving_ = true;
    // A window still closing has a CloseWindow call of its own further up, which calls Leave when
    // it resumes.
    if (!window->isClosing_) window->Leave();
  }
}

bool UIManager::Back() {
  for (auto& slot : windows_)
    if (slot.window && slot.window->WindowType() != UIWindowType::Fixed) return slot.window->OnBack();
  return false;
}

// And another one of its path that was destroyed without the manager.
void UIManager::Forget(const UIWindow* window) {
  for (std::size_t i = 0; i < windows_.size(); ++i) {
    auto& slot = windows_[i];
    // Clears this window's own slot and slots of its path whose window is gone, but not one that
    // holds another living window.
    if (slot.path != window->WindowName() || (slot.window && slot.window.get() != window)) continue;
    slot = {};
    freeSlots_.push_back(i);
  }
}

// --- Looking up ---

UIWindow* UIManager::GetWindowByPath(std::string_view path) const {
  for (auto& slot : windows_)
    if (slot.path == path) return slot.window.get();
  return nullptr;
}

bool UIManager::IsLoaded(const Ref<UIWindow>& window) const {
  // The path alone isn't enough: a newer window may have taken it.
  return window && GetWindowByPath(window->WindowName()) == window.get();
}

UIWindow* UIManager::GetOpenedWindowByPath(std::string_view path) const {
  auto* window = GetWindowByPath(path);
  return window && window->GetNode()->Active() ? window : nullptr;
}

int UIManager::GetWindowsCount() const {
  return static_cast<int>(std::ranges::count_if(
      windows_, [](auto& slot) { return slot.window && slot.window->Running() && !IsHint(*slot.window); }));
}

bool UIManager::CanShowOtherWindows() const {
  const int count = GetWindowsCount();
  const auto scene = SceneFsm::Instance().GetCurrSceneType();
  // In the game up to three counted windows leave room for another; a fourth is accepted only
  // while MergeResource is loaded, hidden or not.
  if (scene == StatusType::Game) return count < 4 || (count == 4 && GetWindowByPath(UINameConst::MergeResource));
  return count <= 2 && scene == StatusType::Home;
}

// Goes from the lowest layer up and from back to front within each. It walks a copy of each layer,
// as a visit may run window code that opens or closes windows, and skips destroyed ones.
template <class F> void UIManager::EachInLayers(F visit) const {
  for (auto& layer : layers_)
    for (auto& window : std::vector(layer))
      if (window) visit(*window);
}

int UIManager::GetMaxSortingOrder() const {
  int highest = -1;
  EachInLayers([&](UIWindow& window) {
    if (window.GetNode()->Active()) highest = std::max(highest, window.GetCanvas().order);
  });
  return highest;
}

int UIManager::GetCurrentOpenWindowCount() const {
  int count = 0;
  EachInLayers([&](UIWindow& window) {
    if (IsHint(window)) return;
    auto& name = window.WindowName();
    count += window.GetNode()->Active() || name == UINameConst::MergeMain || name == UINameConst::UICurrencyGroup ||
             name == UINameConst::UIMainHome;
  });
  return count;
}

UIManager::Top UIManager::GetTopWindow(int banLayerMask) const {
  // From the top layer down; a ban of 1 << 8 = 256 passes over layer 8 and starts at 7.
  for (int layer = 8; layer >= 0; --layer) {
    auto& windows = layers_[static_cast<std::size_t>(layer)];
    if (!(banLayerMask & 1 << layer) && !windows.empty() && windows.back())
      return {windows.back().get(), static_cast<UIWindowLayer>(layer)};
  }
  return {};
}

// --- Order ---

void UIManager::InsertIntoLayer(UIWindow* window) {
  // Removing first avoids a second entry and moves a reopened window to the front of its layer.
  RemoveFromLayer(window);
  layers_[static_cast<std::size_t>(window->WindowLayer())].push_back(window);
  UpdateSortingOrders();
}

void UIManager::RemoveFromLayer(UIWindow* window) {
  std::erase(layers_[static_cast<std::size_t>(window->WindowLayer())], Ref<UIWindow>(window));
}

void UIManager::UpdateSortingOrders() {
  // With extraSiblingIndex 0 three active windows get 5, 15 and 25. A window above
  // kHighestManagedOrder keeps its own order yet still uses up a step.
  int order = extraSiblingIndex + 5;
  EachInLayers([&](UIWindow& window) {
    if (!window.GetNode()->Active()) return;
    if (window.GetCanvas().order <= kHighestManagedOrder) {
      window.GetCanvas().SetOrder(order);
      Guarded(window.WindowName(), [&] { window.UpdateCanvasSortOrder(); });
    }
    order += 10;
  });
}

// The flag is set by opening alone; here it only ends.
void UIManager::CheckPopUpWindow() {
  auto isPopUp = [](const Ref<UIWindow>& window) { return window && window->WindowType() == UIWindowType::PopupTip; };
  // Hidden windows that are still loaded count too, so the flag ends only when no pop-up is loaded
  // or stacked.
  if (std::ranges::none_of(windows_, isPopUp, &Slot::window) && std::ranges::none_of(stack_, isPopUp))
    havePopUp_ = false;
}

// --- All windows at once ---

void UIManager::EnableGraphicRaycaster(bool enable) {
  EachInLayers([&](UIWindow& window) { window.GetCanvas().takesTouches = enable; });
}

void UIManager::SetCanvasGroupAlpha(bool isShow, bool anim) {
  auto fade = [&](Node* node, Callback<void()> then) {
    auto group = node->GetOrAdd<CanvasGroup>();
    // An older fade still running would go on writing alpha against the new one.
    Tweens::Kill(group.get());
    const float target = isShow ? 1 : 0;
    if (anim) {
      TweenFloat(group.get(), group->alpha, target, 0.5, [group](float alpha) {
        group->alpha = alpha;
      }).OnComplete(then);
    } else {
      group->alpha = target;
      then();
    }
  };
  EachInLayers([&](UIWindow& window) {
    auto* node = window.GetNode();
    const bool home = window.WindowName() == UINameConst::UIMainHome;
    // Back in place before the fade starts, or it would fade in out of sight.
    if (isShow && home) node->SetAnchoredPosition({});
    // A faded home screen moves away, so that its buttons can't be hit.
    fade(node, {node, [=] {
                  if (home && !isShow) node->SetAnchoredPosition(kHidePosition);
                }});
  });
  fade(UIRoot::Instance().WorldUI(), {});
}

// The header declares this instantiation extern, so it has to be defined here once.
template class Manager<UIManager>;
