/*
 * Registers the chapters first, then the hand games, in one call.
 */
#include "minigame/Register.h"

#include "minigame/chapters/Register.h"
#include "minigame/handgames/HandGames.h"

void RegisterMiniGames() {
  RegisterChapters();
  RegisterHandGames();
}
