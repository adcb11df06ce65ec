#include "sdk/ConfigurationController.h"

#include "framework/SettingsAsset.h"

ConfigurationController& ConfigurationController::Instance() {
  return SettingsAsset<ConfigurationController>("Settings/ConfigurationController");
}
