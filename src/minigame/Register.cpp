#include "minigame/Register.h"

void RegisterMiniGames() {}
