#include "app/UILoginController.h"

#include "app/MyMain.h"
#include "app/SceneFsm.h"

void UILoginController::RunOnce() {}

void UILoginController::EnterGame() {
  MyMain::Game().InitManager(true);
  SceneFsm::Instance().EnterGame();
}
