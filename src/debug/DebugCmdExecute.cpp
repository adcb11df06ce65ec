/*
 * Forwards the shared debug commands to the engine, the save and the render textures.
 */
#include "debug/DebugCmdExecute.h"

#include "framework/scene/CameraManager.h"
#include "framework/scene/RenderTextures.h"
#include "sdk/save/StorageManager.h"

void DebugCmdExecute::QuitApp() { Engine::Quit(); }

void DebugCmdExecute::ClearStorage() { StorageManager::Instance().Clear(); }

void DebugCmdExecute::SetRenderTextureAntiAliasing(int level) {
  constexpr int kMostSamples = 16;
  // A level of 0 becomes 1, and 64 becomes 16.
  RenderTextureFactory::SetAntiAliasing(std::clamp(level, 1, kMostSamples));
  CameraManager::ReRenderAll();
}
