#pragma once
// ASMRSys is the life of one hand game: it loads the level behind the curtain, gives it the screen, keeps its entry in
// the save, and takes it away again with its pictures.

#include "config/tables/MiniGameTables.h"
#include "framework/Singleton.h"
#include "minigame/handgames/HandGames.h"

namespace engine {
class Camera;
}
class HandLevel;
class UIASMRLevel;
struct StorageAsmrLevelInfo;

class ASMRSys : public Manager<ASMRSys> {
 public:
  using Row = MiniGame::AsmrLevelCfg;
  static constexpr std::string_view LevelPrefabsPath = "MiniGame/ASMR/Levels/";
  static constexpr std::string_view UiPrefabsPath = "MiniGame/ASMR/Prefabs/";
  static constexpr std::string_view kBundleGroup = "MiniGame";

  static std::string TemplatePath(const Row& row);
  static std::string SoundPath(std::string_view resName, std::string_view sound);
  static std::vector<std::string> BundlesOf(const Row& row);  // templates, pictures, sounds and film

  Task<bool> Play(const Row* row, HandGames::Options options);
  bool IsPlaying() const { return row_ != nullptr; }
  Ref<HandLevel> Level() const { return level_; }

  // --- What the level asks for and reports ---
  UIASMRLevel* ShowUI() const;  // none when the screen can't open; the level goes on without it
  int PlayLevelSound(std::string_view name, bool loop = false, float timeScale = 1) const;  // gives the sound's id
  void RaiseMaxComplete(int percent);
  void FinishedLevel();                        // it is won, whatever it still shows
  void ProcessLevelFinish() { over_ = true; }  // and has shown all

  // --- What the player asks for. Without a level it is ignored ---
  void SetFinish();  // skips it
  void OnQuitGame() { over_ = true; }
  void Abandon();  // at once, for a player who logs out

 private:
  void LoadLevel();
  void ExitGame();

  const Row* row_ = nullptr;
  HandGames::Options options_;
  std::shared_ptr<StorageAsmrLevelInfo> entry_;  // from the loading on
  Ref<HandLevel> level_;
  std::vector<Ref<Camera>> restingCameras_;
  bool won_ = false, over_ = false;
};
