#pragma once
// A curtain that covers the screen, and keeps all touches off, while something is loaded behind it.
//   UILoadingTransitionController::Show([] { BuildStage(); UILoadingTransitionController::Hide(&BeginPlay); });
// It always comes in full before it goes.

#include "engine/scene/Input.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"

class TransitionWindow : public UIWindowController {
 protected:
  static void Hide(std::string_view path, Callback<void()> onHidden);  // of two calls the later counts
  void OnOpenWindow(const Args& args) override;
  void OpenWindowAudio() override;
  void OnCloseWindow(bool) override { block_.reset(); }

 private:
  Task<> Play(std::string_view clip);
  Task<> Cover(Callback<void()> onCovered);

  Part<Animator> animator{this, ""};
  std::optional<InputBlock> block_;
  std::optional<Callback<void()>> onHidden_;  // is there once the work is done
};

class UILoadingTransitionController : public TransitionWindow {
 public:
  static void Show(Callback<void()> onCovered);
  static void Hide(Callback<void()> onHidden) { TransitionWindow::Hide(UINameConst::UILoadingTransition, onHidden); }
};

// The same with a caption: how far the work has come, where somebody tells a part from 0 to 1.
class LoadingTransitionController : public TransitionWindow {
 public:
  static void Show(Callback<float()> progressGetter, Callback<void()> onCovered);
  static void Hide(Callback<void()> onHidden) { TransitionWindow::Hide(UINameConst::LoadingTransition, onHidden); }

 private:
  Part<Text> caption{this, "Text"};

  void OnOpenWindow(const Args& args) override;
  void FixedUpdate() override;

  Callback<float()> progressGetter_;
};
