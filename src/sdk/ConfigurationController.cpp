#include "sdk/ConfigurationController.h"

#include <cstdlib>

#include "framework/SettingsAsset.h"

namespace {

constexpr auto kServerUrl = "QUILLBARROW_SERVER_URL";

std::string_view Variable(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

bool IsOnThisMachine(std::string_view url) {
  constexpr std::string_view kBeforePort = "http://127.0.0.1:";
  return url.starts_with(kBeforePort) && url.find_first_not_of("0123456789/", kBeforePort.size()) == url.npos;
}

}  // namespace

ConfigurationController& ConfigurationController::Instance() {
  auto& settings = SettingsAsset<ConfigurationController>("Settings/ConfigurationController");
  if (!settings.API_Server_URL_Beta.empty()) return settings;
  // The local server, as ./play and the tests make it known.
  const char *url = std::getenv(kServerUrl), *secret = std::getenv("QUILLBARROW_SERVER_SECRET");
  // With one of the two missing nothing is set, and the next call looks again.
  if (url && secret) {
    settings.API_Server_URL_Beta = url;
    settings.localServer_ = url;
    settings.API_Server_Secret_Beta = secret;
  }
  return settings;
}

bool ConfigurationController::MayPretend() {
  if (Variable("QUILLBARROW_STAND_INS") != "1" || Instance().IsForRealPlayers()) return false;
  const auto server = Variable(kServerUrl);
  return server.empty() || IsOnThisMachine(server);
}

bool ConfigurationController::IsForRealPlayers() const { return Release() || API_Server_URL_Beta != localServer_; }
