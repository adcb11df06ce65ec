#pragma once
// UIView is an element that is a whole window, and UIPopupView one that a tap beside it closes. Their manager knows
// them by class, one of each, and leaves making, stacking and ordering to the manager of all windows.
//   Framework::UI::UIManager::Instance().Open<UIWin>("Chapter/UIWin", std::make_shared<UIDataParams<int>>(level));

#include <typeindex>

#include "ui/UIRoot.h"
#include "ui/elements/UIElement.h"

namespace Framework::UI {

struct EVENT_UI_CLOSE {
  std::type_index t;  // exactly this class, not its heirs
};
struct EVENT_UI_CLOSE_ALL_VIEW {};
struct EVENT_UI_CLOSE_ALL_POPUP {};

class UIView : public UIElement {
 public:
  virtual void Close();
  void OnClose() override;
  static float GetSafeAreaOffset();  // by which the top edge moves under a notch

 protected:
  void Awake() override { UIWindow::Awake(); }
  void OnEnable() override { UIWindow::OnEnable(); }
  void OnCreate() override;
  void OnOpen(const Data& data, UIStateOpen::Next next) override;
  void OnRemove() override;
  virtual void BindRes(bool) {}  // true when it is created, false when it is removed
  virtual void PlayOpenSound();
  virtual void PlayCloseSound();
  virtual Node* IphoneXRoot() const { return GetNode(); }
  void FitIphoneX();

  bool fitIphoneX = false, playOpenSound = true, playCloseSound = true;

 private:
  void OnEventUIClose(const EVENT_UI_CLOSE& event);
};

class UIPopupView : public UIView {
 public:
  static int PopupCount();  // opened since there was none
  void ShowCloseBtn(bool show) { closeBtn_->GetNode()->SetActive(show); }
  void OnEventCloseAllPopup(const EVENT_UI_CLOSE_ALL_POPUP&) { Close(); }  // for heirs to put on the EventBus

 protected:
  void OnCreate() override { OnCreate("Root/CommonPopupItem", CommonCloseBtn()); }
  void OnCreate(const std::string& popupCommonItemPath, bool hasCloseButton = true);
  void OnOpen(const Data& data, UIStateOpen::Next next) override;
  virtual bool AutoBgClose() const { return true; }
  virtual bool CommonCloseBtn() const { return true; }
  virtual void OnBgImgClick();
  virtual void OnCloseBtnClick() { Close(); }

 private:
  Ref<Button> closeBtn_;
};

class UIManager : public Singleton<UIManager> {
 public:
  // A view that is open comes to the front as it is; one that is closing goes at once. None when it can't be made.
  template <class T>
  Ref<T> Open(std::string_view filePath, const Data& data = {}, UIWindowLayer layer = UIWindowLayer::Normal) {
    UIWindows::Register<T>();
    Open(typeid(T), TypeName<T>(), filePath, data, layer);
    return GetView<T>();
  }
  template <class T> void Close() { EventBus::Send(EVENT_UI_CLOSE{typeid(T)}); }
  void Close(const UIView& view) { EventBus::Send(EVENT_UI_CLOSE{typeid(view)}); }
  void ClearUI(std::type_index viewType);  // closes its window at once

  template <class T> Ref<T> GetView() const { return static_cast<T*>(Cached(typeid(T))); }
  template <class T> void SetUIIndex(int index) {
    if (auto* view = Cached(typeid(T))) view->GetNode()->SetSiblingIndex(index);
  }
  bool HasPopup(const UIPopupView* ignore = nullptr) const;
  bool HasView(const UIView* ignore = nullptr) const;  // the "DebugMenu" doesn't count

  bool IsOpening = false;  // true from the first element on that has opened

 private:
  friend class UIPopupView;
  void Open(std::type_index type, std::string_view name, std::string_view path, const Data& data, UIWindowLayer layer);
  UIView* Cached(std::type_index type) const;

  std::vector<Ref<UIView>> views_;
  int popupCount_ = 0;
};

}  // namespace Framework::UI
