/*
 * Answers two questions from the live state of scenes, windows and save, and stores nothing.
 * MayInterruptPlayer is the stricter: whenever it is true, IsSaveSettled is true as well, since
 * both need ClientLogin and no save conflict.
 */
#include "ads/Interruption.h"

#include "app/SceneFsm.h"
#include "app/SceneHooks.h"
#include "engine/scene/Input.h"
#include "framework/helpers/Global.h"
#include "sdk/save/StorageManager.h"
#include "ui/UIManager.h"
#include "ui/guide/Guide.h"

bool MayInterruptPlayer() {
  auto& scenes = SceneFsm::Instance();
  const bool hasArrived =
      scenes.ClientLogin && (scenes.IsInSceneHome() || scenes.GetCurrSceneType() == StatusType::Game);
  const bool isLed =
      Tutorial().IsShowingGuide() || IsStoryShowing() || IsMovieShowing() || SceneHooks::Instance().plot.InPlotScene();
  const bool isAsked =
      UIManager::Instance().GetOpenedWindowByPath(UINameConst::UINotice) || StorageManager::Instance().InConflict();
  // Either one is enough: blocked input or a waiting UI counts as busy.
  const bool isWaiting = InputBlock::Any() || Global::IsUIWaiting();
  return hasArrived && !isLed && !isAsked && !isWaiting;
}

bool IsSaveSettled() { return SceneFsm::Instance().ClientLogin && !StorageManager::Instance().InConflict(); }
