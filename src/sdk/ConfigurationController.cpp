#include "sdk/ConfigurationController.h"

#include <cstdlib>

#include "framework/SettingsAsset.h"

ConfigurationController& ConfigurationController::Instance() {
  auto& settings = SettingsAsset<ConfigurationController>("Settings/ConfigurationController");
  if (!settings.API_Server_URL_Beta.empty()) return settings;
  // The local server, as ./play and the tests make it known.
  const char *url = std::getenv("QUILLBARROW_SERVER_URL"), *secret = std::getenv("QUILLBARROW_SERVER_SECRET");
  if (url && secret) {
    settings.API_Server_URL_Beta = url;
    settings.API_Server_Secret_Beta = secret;
  }
  return settings;
}
