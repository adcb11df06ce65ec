// The developers' edition of the game: with stand-ins, debug panel and scripts.

#include "ads/pretend/StandIns.h"
#include "app/Edition.h"
#include "debug/DebugPanel.h"
#include "debug/Register.h"
#include "store/pretend/PretendStore.h"
#include "testing/Script.h"

void Edition::Prepare() {}

void Edition::RegisterStandIns() {
  ::RegisterStandIns();
  RegisterPretendStore();
}

void Edition::RegisterTools() { RegisterDebug(); }

bool Edition::HasDebugPanel() { return DebugPanel::MayBeInstalled(); }

void Edition::InstallDebugPanel() { DebugPanel::Install(); }

bool Edition::RunScript(std::istream& script) { return ::RunScript(script); }
