#pragma once
// GameModeManager knows whether this player has the chapters, which is chosen once for a save, and whether the village
// or a chapter's stage is on show.
//   modes.SetCurrentGameMode(CurrentGameMode::MiniGame);
//   co_await modes.RefreshGameStatus(true, [] { ... });

#include "engine/core/Task.h"
#include "framework/Singleton.h"
#include "framework/text/Enum.h"

NAMED_ENUM(enum class, GameMode, None, DecoAndMerge, MiniAndMerge)
NAMED_ENUM(enum class, CurrentGameMode, None, Deco, MiniGame)

class GameModeManager : public Singleton<GameModeManager> {
 public:
  // At login. A new save gets the chapters and the coins for their first nodes; one that has been home goes without.
  void InitGameMode();
  GameMode GetGameMode() const;
  void SetGameMode(GameMode mode);
  bool HasChapters() const { return GetGameMode() == GameMode::MiniAndMerge; }

  CurrentGameMode GetCurrenGameMode() const;
  void SetCurrentGameMode(CurrentGameMode mode);  // of a player with chapters

  // Shows the world of the current mode and calls `switched`. With `isLoading` both happen behind a curtain, and the
  // task ends when that is open again.
  Task<> RefreshGameStatus(bool isLoading, Callback<void()> switched = {});
  void ShowDeco();
  void ShowMiniGame();

 private:
  void Switch(const Callback<void()>& switched);
};
