#include "app/MyMain.h"

#include "app/Features.h"
#include "app/SceneFsm.h"
#include "framework/CoroutineManager.h"
#include "net/GameBIManager.h"

void StartGame() {
  auto* main = Node::Create("Main");
  main->KeepAcrossScenes();
  main->Add<MyMain>();
}

void EndGame() {
  Engine::Shutdown();
  ResetSingletons();
}

// --- MyMain ---

void MyMain::Awake() {
  GetNode()->Add<SceneFsm>();
  GetNode()->Add<GameBIManager>();
  game_ = std::make_unique<MyGame>();
  game_->Init();
}

void MyMain::Start() {
  game_->Start();
  SceneFsm::Instance().StartGame();
}

void MyMain::OnPause(bool paused) { game_->OnApplicationPause(paused); }

void MyMain::OnDestroy() {
  game_->Release();
  game_ = nullptr;
}

// --- MyGame ---

void MyGame::Init() {
  InitSubSystems();
  RegisterFeatures();
}

// In the order in which they need each other.
void MyGame::InitSubSystems() {
  if (systems_.AddGroup("Gameplay")) {
    systems_.AddSubSystem<CoroutineManager>();
  }
}

void MyGame::InitManager(bool isLogin) { (void)isLogin; }
