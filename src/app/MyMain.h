#pragma once
// The game as a whole. A window, a test or a script starts it on the engine, steps the engine, and ends it:
//   StartGame();
//   while (!Engine::Quitting()) Engine::Step(1 / 60.0);
//   EndGame();
// It can be started again in the same process, and goes on from what it has saved.

#include "app/SubSystemManager.h"

void StartGame();
void EndGame();

// The registered subsystems, and what is started with them.
class MyGame {
 public:
  void Init();
  void InitManager(bool isLogin);  // once the tables and the save are there: after loading, and after each login
  void Start() { systems_.Start(); }
  void Update() { systems_.Update(Clock::Delta()); }
  void OnApplicationPause(bool paused) { systems_.OnApplicationPause(paused); }
  void Release() { systems_.Release(); }

 private:
  void InitSubSystems();
  SubSystemManager systems_;
};

// MyMain passes the engine's calls on to the game. Its node, "Main", lives as long as the game.
class MyMain : public Component {
 public:
  static MyGame& Game() { return *game_; }

 protected:
  void Awake() override;
  void Start() override;
  void Update() override { game_->Update(); }
  void OnPause(bool paused) override;
  void OnQuit() override;
  void OnDestroy() override;

 private:
  inline static std::unique_ptr<MyGame> game_;
};
