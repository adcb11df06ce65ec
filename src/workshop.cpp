// The developers' edition of the game: with stand-ins, debug panel and scripts.

#include "ads/pretend/StandIns.h"
#include "app/Edition.h"
#include "debug/DebugPanel.h"
#include "debug/Register.h"
#include "sdk/ConfigurationController.h"
#include "store/pretend/PretendStore.h"
#include "testing/Script.h"

// The stand-ins have pages of their own to agree to.
void Edition::Prepare() {
  auto& settings = ConfigurationController::Instance();
  settings.PrivacyPolicyURL = "Pages/PretendPrivacy";
  settings.TermsOfServiceURL = "Pages/PretendTerms";
}

void Edition::RegisterStandIns() {
  ::RegisterStandIns();
  RegisterPretendStore();
}

void Edition::RegisterTools() { RegisterDebug(); }

std::string_view Edition::Usage() { return "[--debug] [--device NAME] [--link ADDRESS] | --script FILE"; }

bool Edition::HasDebugPanel() { return DebugPanel::MayBeInstalled(); }

void Edition::InstallDebugPanel() { DebugPanel::Install(); }

bool Edition::RunScript(std::istream& script) { return ::RunScript(script); }
