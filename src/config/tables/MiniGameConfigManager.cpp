#include "config/tables/MiniGameConfigManager.h"

MiniGameConfigManager::MiniGameConfigManager() : TableTrimSingleton("configs/minigame/minigameconfig") {}
MiniGameConfigManager::~MiniGameConfigManager() = default;
