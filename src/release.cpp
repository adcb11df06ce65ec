// The players' edition of the game: no stand-ins, no debug panel, no scripts.

#include "app/Edition.h"
#include "sdk/ConfigurationController.h"

void Edition::Prepare() { ConfigurationController::Instance().version = VersionStatus::RELEASE; }

void Edition::RegisterStandIns() {}

void Edition::RegisterTools() {}

std::string_view Edition::Usage() { return "[--device NAME] [--link ADDRESS]"; }

bool Edition::HasDebugPanel() { return false; }

void Edition::InstallDebugPanel() {}

bool Edition::RunScript(std::istream&) {
  Log::Error("A release plays no scripts.");
  return false;
}
