/*
 * Opens, finds and closes windows by their exact class, one of each. Open has the window made by
 * the manager of all windows, puts the view into views_ and then creates it. Close only sends
 * EVENT_UI_CLOSE, which the view of that class answers by entering its closing state. Once that is
 * over, OnRemove calls ClearUI, which drops the view from views_ and closes its window.
 */
#include "ui/elements/UIView.h"

#include "app/audio/AudioManager.h"
#include "engine/draw/Screen.h"
#include "ui/UIManager.h"

namespace Framework::UI {

namespace {
float TopInset() { return Screen::Size().y - Screen::SafeArea().Max().y; }
}  // namespace

// --- UIView ---

void UIView::OnCreate() {
  UIElement::OnCreate();
  if (fitIphoneX) FitIphoneX();
  BindRes(true);
}

void UIView::OnOpen(const Data& data, UIStateOpen::Next next) {
  UIElement::OnOpen(data, next);
  if (playOpenSound) PlayOpenSound();
  EventBus::Register<EVENT_UI_CLOSE>({this, &UIView::OnEventUIClose});
  EventBus::Register<EVENT_UI_CLOSE_ALL_VIEW>({this, &UIView::Close});
}

void UIView::Close() { UIManager::Instance().Close(*this); }

void UIView::OnEventUIClose(const EVENT_UI_CLOSE& event) {
  if (event.t == typeid(*this)) OnClose();
}

void UIView::OnClose() {
  // Taken off first, so a second close event can't start the closing state again.
  EventBus::UnRegister<EVENT_UI_CLOSE>({this, &UIView::OnEventUIClose});
  EventBus::UnRegister<EVENT_UI_CLOSE_ALL_VIEW>({this, &UIView::Close});
  UIElement::OnClose();
  if (playCloseSound) PlayCloseSound();
}

void UIView::OnRemove() {
  UIManager::Instance().ClearUI(typeid(*this));  // while the window is still there for its manager to find
  UIElement::OnRemove();
  BindRes(false);
}

void UIView::PlayOpenSound() { AudioManager::Instance().PlaySoundByPath("Audio/Common/Sound_common_popup_open"); }
void UIView::PlayCloseSound() { AudioManager::Instance().PlaySoundByPath("Audio/Common/Sound_common_popup_close"); }

void UIView::FitIphoneX() {
  // Equal insets above and below, such as 0 and 0, leave the layout as it is.
  if (TopInset() == Screen::SafeArea().y) return;
  auto layout = IphoneXRoot()->GetLayout();
  layout.size.y += GetSafeAreaOffset();
  layout.position.y += GetSafeAreaOffset() * layout.pivot.y;  // the lower edge stays
  IphoneXRoot()->SetLayout(layout);
}

float UIView::GetSafeAreaOffset() {
  const int inset = static_cast<int>(TopInset());
  // The inset is halved as a whole number: at a scale of 1, an inset of 101 gives 50 and so -55.
  // An inset below 1 gives 0, not -5.
  return inset == 0 ? 0 : std::trunc(-5 - Screen::kHeight / Screen::Size().y * static_cast<float>(inset / 2));
}

// --- UIPopupView ---

int UIPopupView::PopupCount() { return UIManager::Instance().HasPopup() ? UIManager::Instance().popupCount_ : 0; }

void UIPopupView::OnCreate(const std::string& popupCommonItemPath, bool hasCloseButton) {
  UIView::OnCreate();
  if (AutoBgClose()) BindButtonEvent(popupCommonItemPath + "/ImgMask", {this, &UIPopupView::OnBgImgClick});
  if (hasCloseButton)
    closeBtn_ =
        BindButtonEvent(popupCommonItemPath + "/CommonGroup/ButtonClose", {this, &UIPopupView::OnCloseBtnClick});
}

void UIPopupView::OnOpen(const Data& data, UIStateOpen::Next next) {
  UIView::OnOpen(data, next);
  auto& manager = UIManager::Instance();
  // Open has put this view into views_ already, so it must be ignored here. The count goes up
  // while another popup is held, and closing one doesn't lower it: with one of two closed, the
  // next makes 3.
  manager.popupCount_ = manager.HasPopup(this) ? manager.popupCount_ + 1 : 1;
}

void UIPopupView::OnBgImgClick() {
  if (AutoBgClose()) Close();
}

// --- UIManager ---

void UIManager::Open(std::type_index type, std::string_view name, std::string_view path, const Data& data,
                     UIWindowLayer layer) {
  auto& windows = ::UIManager::Instance();
  const WindowInfo info{.windowLayer = layer, .controller = name};
  // A closing view is removed within this call, which takes it out of views_, so the next lookup
  // finds none and a new one is made.
  if (auto* view = Cached(type); view && dynamic_cast<UIStateClose*>(view->CurrentState())) view->Remove();
  if (auto* view = Cached(type)) {
    windows.OpenTollanWindow(view->WindowName(), info, {data});
    return;
  }
  auto* view = dynamic_cast<UIView*>(windows.OpenTollanWindow(path, info, {data}));
  // A window of another class isn't held, so GetView gives none.
  if (!view || type != typeid(*view)) return;
  std::erase(views_, nullptr);
  views_.emplace_back(view);
  view->Create(data);
}

void UIManager::ClearUI(std::type_index viewType) {
  auto* view = Cached(viewType);
  if (!view) return;
  // Erased before the window closes, so a call that comes back here finds nothing to do.
  std::erase(views_, Ref<UIView>(view));
  view->CloseWindowWithinUIMgr(true);
}

bool UIManager::HasPopup(const UIPopupView* ignore) const {
  return std::ranges::any_of(
      views_, [&](auto& view) { return view.get() != ignore && dynamic_cast<UIPopupView*>(view.get()); });
}

bool UIManager::HasView(const UIView* ignore) const {
  return std::ranges::any_of(
      views_, [&](auto& view) { return view && view.get() != ignore && view->GetNode()->Name() != "DebugMenu"; });
}

UIView* UIManager::Cached(std::type_index type) const {
  for (auto& held : views_)
    if (auto* view = held.get(); view && type == typeid(*view)) return view;
  return nullptr;
}

}  // namespace Framework::UI
