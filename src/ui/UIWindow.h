#pragma once
// UIWindow is the base of every window's controller. The manager creates it with its template, opens it with arguments,
// hides or destroys it; the window itself wires its parts and shows its model.
//   class UIWellController : public UIWindowController {
//     Part<Button> close{this, "Root/ButtonClose"};
//     void PrivateAwake() override { BindClose(close); }
//     void OnOpenWindow(const Args& args) override { Refresh(); }
//   };

#include "engine/animation/Animator.h"
#include "engine/core/Args.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "ui/View.h"

// What a window is to the manager.
enum class UIWindowType {
  Normal,
  PopupTip,  // counts for UIManager::HavePopUpWindow
  Fixed,     // never on the window stack
};

// From back to front. Waiting holds the hints, which lie above notices and don't count as windows.
enum class UIWindowLayer { None, Min, Under, Currency, Normal, Tips, Notice, Waiting, Max };

namespace UIAnimationConst {
inline constexpr std::string_view Appear = "appear";
inline constexpr std::string_view DisAppear = "disappear";
}  // namespace UIAnimationConst

class UIWindow : public View {
 public:
  const std::string& WindowName() const { return windowName_; }
  UIWindowType WindowType() const { return windowType_; }
  UIWindowLayer WindowLayer() const { return windowLayer_; }
  bool IsWindowOpened() const { return isOpen_; }
  Canvas& GetCanvas() const { return *canvas_; }

  // Closes through the manager: `callback` runs first. Hidden windows stay loaded and keep their state.
  void CloseWindowWithinUIMgr(bool destroy = false, Callback<void()> callback = {});
  // Plays "disappear" and closes; `closeCall` runs once the window has gone, whoever closes it. Meanwhile the window
  // takes no more answers.
  virtual void AnimCloseWindow(Callback<void()> closeCall = {}, bool destroy = true);
  virtual bool OnBack();
  // A tap on the dark area behind the window. Ignored in the first half second.
  virtual void ClickUIMask();
  void SetCanClickMask(bool canClick) { canClickMask = canClick; }

 protected:
  virtual void OnOpenWindow(const Args& args) { (void)args; }  // at every opening
  virtual void OnCloseWindow(bool destroy) { (void)destroy; }
  virtual void OnReloadWindow() {}  // shown again, being the top of the window stack
  virtual void UpdateCanvasSortOrder() {}
  virtual void OpenWindowAudio();

  void Awake() override;
  void OnEnable() override;

  void BindClose(const Ref<Button>& button);
  // Runs once when the window has gone, whoever closes it.
  void WhenClosed(Callback<void()> call);

  bool isPlayDefaultAudio = true;
  bool canClickMask = false;
  bool isFullView = false;  // covers the screen

 private:
  friend class UIManager;
  void Open(const Args& args);
  void Reload();
  void Hide(bool destroy);  // the first half of closing
  void Leave();             // the second, when the manager has let the window go
  void Show();
  Task<> UnlockMask();

  Ref<Canvas> canvas_;
  Ref<Animator> animator_;
  std::string windowName_;
  UIWindowType windowType_ = UIWindowType::Normal;
  UIWindowLayer windowLayer_ = UIWindowLayer::None;
  bool isOpen_ = false;
  bool isClosing_ = false;
  bool isLeaving_ = false;            // is destroyed when it closes
  std::optional<bool> disappearing_;  // and whether it is destroyed then
  std::vector<Callback<void()>> closeCalls_;
};

class UIWindowController : public UIWindow {};
