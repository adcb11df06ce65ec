/*
 * Shows one text in a window: Open hands it over as argument 0, and OnOpenWindow puts it into
 * testText.
 */
#include "debug/DebugTmpPanelController.h"

#include "ui/ServeWindow.h"
#include "ui/UINameConst.h"

void DebugTmpPanelController::Open(const std::string& text) {
  UIManager::Instance().OpenWindow(UINameConst::DebugTmpPanel, {text});
}

void DebugTmpPanelController::OnOpenWindow(const Args& args) { testText->SetPlainText(args.Get<std::string>(0)); }

void RegisterDebugTmpPanel() { ServeWindow<DebugTmpPanelController>(UINameConst::DebugTmpPanel); }
