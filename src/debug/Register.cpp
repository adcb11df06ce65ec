/*
 * Adds the debug rows and table checks, then registers the temporary panel.
 */
#include "debug/Register.h"

#include "debug/DebugTmpPanelController.h"
#include "debug/Rows.h"

void RegisterDebug() {
  AddGeneralRows();
  AddBoardRows();
  AddVillageRows();
  AddTableChecks();
  RegisterDebugTmpPanel();
}
