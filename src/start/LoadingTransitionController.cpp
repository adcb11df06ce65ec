/*
 * Plays a curtain in, runs the work behind it, and plays the curtain out once Hide has been
 * called. Show hands the callbacks over as window arguments, and Cover looks at onHidden_ in every
 * frame, so Hide may come from within the work or long after it.
 */
#include "start/LoadingTransitionController.h"

#include "app/audio/AudioManager.h"
#include "ui/UIManager.h"

// Without an open window at this path nothing happens, and onHidden isn't called either.
void TransitionWindow::Hide(std::string_view path, Callback<void()> onHidden) {
  if (auto* window = UIManager::Instance().GetOpenedWindowByPath<TransitionWindow>(path)) window->onHidden_ = onHidden;
}

void TransitionWindow::OnOpenWindow(const Args& args) {
  // A Cover left from an earlier opening would share onHidden_ with the new one.
  StopTasks();
  block_.emplace();
  onHidden_.reset();
  Run(Cover(args.Get<Callback<void()>>(0)));
}

void TransitionWindow::OpenWindowAudio() { AudioManager::Instance().PlaySound("sfx_curtain"); }

Task<> TransitionWindow::Play(std::string_view clip) {
  animator->Play(clip);
  co_await Seconds(animator->Length(clip));
}

Task<> TransitionWindow::Cover(Callback<void()> onCovered) {
  co_await Play("LoadingTransition_Appear");
  Guarded("behind the curtain", onCovered);
  while (!onHidden_) co_await NextFrame();
  co_await Play("LoadingTransition_Disappear");
  // Copied before the window closes, so the last call no longer depends on the member.
  const auto onHidden = *onHidden_;
  CloseWindowWithinUIMgr(true);
  onHidden();
}

void UILoadingTransitionController::Show(Callback<void()> onCovered) {
  UIManager::Instance().OpenWindow(UINameConst::UILoadingTransition, {onCovered});
}

void LoadingTransitionController::Show(Callback<float()> progressGetter, Callback<void()> onCovered) {
  UIManager::Instance().OpenWindow(UINameConst::LoadingTransition, {onCovered, progressGetter});
}

void LoadingTransitionController::OnOpenWindow(const Args& args) {
  progressGetter_ = args.Get<Callback<float()>>(1);
  TransitionWindow::OnOpenWindow(args);
}

void LoadingTransitionController::FixedUpdate() {
  if (progressGetter_) caption->SetText(Format("{0:F1}", {progressGetter_() * 100}));
}
