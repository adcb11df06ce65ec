/*
 * Ties the offer and reward tables to the configuration kept under configs/userGroup/adextend.
 */
#include "config/tables/AdConfigExtendConfigManager.h"

#include "config/tables/TableLoading.h"

AdConfigExtendConfigManager::AdConfigExtendConfigManager() : TableTrimSingleton("configs/userGroup/adextend") {}
AdConfigExtendConfigManager::~AdConfigExtendConfigManager() = default;
