#include "minigame/Register.h"

#include "minigame/handgames/HandGames.h"

void RegisterMiniGames() { RegisterHandGames(); }
