/*
 * Carries a window from opening to closing on behalf of the manager. Open shows the node and then
 * lets the derived class fill it. Closing has two halves: Hide tells the class and switches the
 * node off, Leave runs the waiting close calls and destroys the node if isLeaving_ is set.
 * AnimCloseWindow puts the disappear animation before that when there is an animator.
 */
#include "ui/UIWindow.h"

#include "app/audio/AudioManager.h"
#include "app/localisation/LocalizationManager.h"
#include "framework/helpers/CommonUtils.h"
#include "ui/UIHooks.h"
#include "ui/UIManager.h"

namespace {
std::string_view Trim(std::string_view text) {
  const auto first = text.find_first_not_of(" \t\r\n");
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}
}  // namespace

void UIWindow::Awake() {
  canvas_ = GetNode()->GetOrAdd<Canvas>();
  canvas_->ownOrder = true;
  animator_ = Get<Animator>();
  // A template may write a bare key.
  for (auto* text : GetNode()->AllBelow<Text>())
    if (auto key = Trim(text->text); !key.empty() && LocalizationManager::Instance().TryGetLocalizedString(key))
      text->SetText("&key." + std::string(key));
  // Comes last, so that PrivateAwake finds the canvas, the animator and the texts ready.
  View::Awake();
}

void UIWindow::OnEnable() {
  canClickMask = false;
  Run(UnlockMask());
  disappearing_.reset();
  if (auto group = Get<CanvasGroup>()) group->interactable = true;
}

Task<> UIWindow::UnlockMask() {
  co_await Seconds(0.5);
  canClickMask = true;
}

// --- Opening ---

void UIWindow::Open(const Args& args) {
  Show();
  OnOpenWindow(args);
  // After OnOpenWindow, which may therefore still change isPlayDefaultAudio or isFullView for this
  // opening.
  OpenWindowAudio();
  if (isFullView) UIHooks::Instance().onFullView(true);
}

void UIWindow::Reload() {
  Show();
  OnReloadWindow();
}

void UIWindow::Show() {
  isOpen_ = true;
  GetNode()->SetActive(true);
}

void UIWindow::OpenWindowAudio() {
  if (isPlayDefaultAudio) AudioManager::Instance().PlaySound("sfx_ui_inferface_open_close");
}

// --- Closing ---

void UIWindow::Hide(bool destroy) {
  Guarded(windowName_, [&] { OnCloseWindow(destroy); });
  if (isFullView) UIHooks::Instance().onFullView(false);
  isOpen_ = false;
  disappearing_.reset();
  GetNode()->SetActive(false);
}

void UIWindow::Leave() {
  // The window still exists for those calls that are bound to it.
  while (!closeCalls_.empty()) {
    const auto call = closeCalls_.front();
    // Taken off the list before it runs, so a call that leads back here isn't run twice. One that
    // it adds still gets its turn in this loop.
    closeCalls_.erase(closeCalls_.begin());
    Guarded(windowName_, call);
  }
  if (isLeaving_) GetNode()->Destroy();
}

void UIWindow::CloseWindowWithinUIMgr(bool destroy, Callback<void()> callback) {
  callback();
  UIManager::Instance().CloseWindow(windowName_, destroy);
}

bool UIWindow::OnBack() {
  AudioManager::Instance().PlaySound("sfx_button_m");
  return UIManager::Instance().CloseWindow(windowName_, true);
}

void UIWindow::ClickUIMask() {
  if (canClickMask) {
    canClickMask = false;
    AnimCloseWindow();
  }
}

void UIWindow::AnimCloseWindow(Callback<void()> closeCall, bool destroy) {
  // Stored before the checks below, so that a second request during the animation has its call run
  // too.
  WhenClosed(std::move(closeCall));
  if (disappearing_) {
    *disappearing_ |= destroy;
    return;
  }
  if (isFullView) UIHooks::Instance().onFullView(false);
  if (!animator_ || !Running()) {
    // A window that the manager doesn't hold under its name can't be closed through it, so it
    // finishes by itself.
    if (UIManager::Instance().GetWindowByPath(windowName_) == this)
      CloseWindowWithinUIMgr(destroy);
    else
      Leave();
    return;
  }
  disappearing_ = destroy;
  GetNode()->GetOrAdd<CanvasGroup>()->interactable = false;
  // Reads disappearing_ only at the end: if a second request asks for destruction meanwhile, false
  // has become true by then.
  Callback<void()> close{this, [this] { CloseWindowWithinUIMgr(*disappearing_); }};
  // The animator's own task, because windows may stop all of theirs.
  animator_->Run(CommonUtils::PlayAnimation(animator_, std::string(UIAnimationConst::DisAppear), "", close, true));
}

void UIWindow::BindClose(const Ref<Button>& button) {
  Bind(button, [this] { AnimCloseWindow(); });
}

void UIWindow::WhenClosed(Callback<void()> call) {
  if (call) closeCalls_.push_back(std::move(call));
}
