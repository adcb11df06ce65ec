#pragma once
// ServeWindow gives a window its controller and its row in the window table, whatever that said before. The window has
// a mask unless the row says otherwise, and one class may serve many windows.
//   ServeWindow<UIWellController>("Well/UIWell");
//   ServeWindow<UIWellSplash>("Well/UIWellSplash", {.windowLayer = UIWindowLayer::Tips});

#include "ui/UIManager.h"
#include "ui/UIRoot.h"

template <class Controller> void ServeWindow(std::string_view path, WindowInfo row = {.addUIMask = true}) {
  UIWindows::Register<Controller>();
  row.controller = TypeName<Controller>();
  UIManager::Instance().SetWindowMeta(path, row);
}
