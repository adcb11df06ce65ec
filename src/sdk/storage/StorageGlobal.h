#pragma once
// Flags of the first start and the game mode.
#include "sdk/save/Stored.h"

struct StorageGlobal {
  Stored<int> lastLoginVersion;  // no feature writes it; the adaptation step reads it
  Stored<bool> isAdaptGame;      // true once the save has passed the adaptation step
  Stored<bool> isFirstLogin;     // despite its name, true once the player has entered the home scene at least once
  Stored<int> gameMode;          // game mode: 0 none, 1 decoration and merge, 2 mini games and merge
  Stored<int> currentGameMode;   // mode shown now: 0 none, 1 decoration, 2 mini game
  FIELDS(StorageGlobal, lastLoginVersion, isAdaptGame, isFirstLogin, gameMode, currentGameMode)
};

extern template const Schema& engine::GetSchema<StorageGlobal>();
