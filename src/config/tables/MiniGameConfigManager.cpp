/*
 * Passes the config path to the singleton base and defines the destructor.
 */
#include "config/tables/MiniGameConfigManager.h"

#include "config/tables/TableLoading.h"

MiniGameConfigManager::MiniGameConfigManager() : TableTrimSingleton("configs/minigame/minigameconfig") {}
MiniGameConfigManager::~MiniGameConfigManager() = default;
