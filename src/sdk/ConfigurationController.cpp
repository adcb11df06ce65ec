#include "sdk/ConfigurationController.h"

#include "engine/Settings.h"

ConfigurationController& ConfigurationController::Instance() {
  static auto settings = ReadSettings<ConfigurationController>("Settings/ConfigurationController");
  return settings;
}
