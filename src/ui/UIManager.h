#pragma once
// UIManager opens, finds, orders and closes all windows by their paths.
//   UIManager::Instance().OpenWindow(UINameConst::UIPopupSet, {source});
// A window is made at its first opening. Later windows of a layer stand in front of earlier ones, and all windows of a
// layer in front of those of the layers below.

#include <list>

#include "framework/OrderedMap.h"
#include "framework/Singleton.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"

struct WindowInfo {
  UIWindowType windowType = UIWindowType::Normal;
  UIWindowLayer windowLayer = UIWindowLayer::Normal;
  bool addUIMask = false;            // a dark area behind the window that closes it
  std::string_view controller = {};  // the class when it isn't named after the path
};

class UIManager : public Manager<UIManager> {
 public:
  // Fills the window table; once, at the start.
  void Init();
  // Adds a row unless the path has one.
  void AddWindowMeta(std::string_view path, const WindowInfo& info);
  void SetWindowMeta(std::string_view path, const WindowInfo& info);  // adds or replaces the row
  const OrderedMap<std::string, WindowInfo>& Table() const { return table_; }
  const WindowInfo* FindWindowMeta(std::string_view path) const;

  // Whether the path has its row, template and controller. A button whose window can't open is hidden.
  bool CanOpen(std::string_view path) const;
  // None when the path has no row, template or controller, which is logged.
  UIWindow* OpenWindow(std::string_view path, const Args& args = {});
  template <class T> T* OpenWindow(std::string_view path, const Args& args = {}) {
    return dynamic_cast<T*>(OpenWindow(path, args));
  }
  // Opens a window without the table and puts it on the window stack: when it closes, the one below shows again.
  UIWindow* OpenTollanWindow(std::string_view path, const WindowInfo& info, const Args& args = {});

  // False when it isn't loaded. Hidden windows stay loaded and open again as they were.
  bool CloseWindow(std::string_view path, bool destroy = false);
  void CloseAllWindows();
  void ClearAllWindows();
  bool Back();

  UIWindow* GetOpenedWindowByPath(std::string_view path) const;  // loaded and shown
  UIWindow* GetWindowByPath(std::string_view path) const;        // loaded, hidden or not
  template <class T> T* GetOpenedWindowByPath(std::string_view path) const {
    return dynamic_cast<T*>(GetOpenedWindowByPath(path));
  }
  template <class T> T* GetUIWindow() const {
    for (auto& slot : windows_)
      if (auto* found = dynamic_cast<T*>(slot.window.get())) return found;
    return nullptr;
  }

  bool HavePopUpWindow() const { return havePopUp_; }
  int GetWindowsCount() const;
  bool CanShowOtherWindows() const;
  int GetMaxSortingOrder() const;  // -1 when nothing is shown
  int GetCurrentOpenWindowCount() const;
  // The last window of the highest layer that isn't banned; a ban is a sum of LayerMasks.
  struct Top {
    UIWindow* window = nullptr;
    UIWindowLayer layer = UIWindowLayer::Max;
  };
  Top GetTopWindow(int banLayerMask = 0) const;
  static int LayerMask(UIWindowLayer layer) { return 1 << static_cast<int>(layer); }

  // Windows take or ignore touches.
  void EnableGraphicRaycaster(bool enable);
  // Shows or hides all windows at once, as stories do.
  void SetCanvasGroupAlpha(bool isShow, bool anim);

  int extraSiblingIndex = 0;  // added to every sorting order

 private:
  // A window that is made takes the place that was given up last.
  struct Slot {
    std::string path;
    Ref<UIWindow> window;
  };

  UIWindow* FindToOpen(std::string_view path);
  UIWindow* Load(std::string_view path, const WindowInfo& info);
  UIWindow* Open(Ref<UIWindow> window, const Args& args);
  static bool IsHint(const UIWindow& window) { return window.WindowLayer() == UIWindowLayer::Waiting; }
  bool IsLoaded(const Ref<UIWindow>& window) const;
  void AddMask(UIWindow* window);
  void InsertIntoLayer(UIWindow* window);
  void RemoveFromLayer(UIWindow* window);
  void UpdateSortingOrders();
  void CheckPopUpWindow();
  void Forget(const UIWindow* window);
  template <class F> void EachInLayers(F visit) const;

  std::vector<Slot> windows_;
  std::vector<std::size_t> freeSlots_;
  std::vector<Ref<UIWindow>> stack_;
  std::array<std::vector<Ref<UIWindow>>, 9> layers_;
  OrderedMap<std::string, WindowInfo> table_;
  std::shared_ptr<NodeTemplate> mask_;
  bool havePopUp_ = false;
};
extern template class Manager<UIManager>;
