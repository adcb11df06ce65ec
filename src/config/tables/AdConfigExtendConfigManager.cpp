#include "config/tables/AdConfigExtendConfigManager.h"

AdConfigExtendConfigManager::AdConfigExtendConfigManager() : TableTrimSingleton("configs/userGroup/adextend") {}
AdConfigExtendConfigManager::~AdConfigExtendConfigManager() = default;
