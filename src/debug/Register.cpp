#include "debug/Register.h"

#include "debug/Rows.h"

void RegisterDebug() {
  AddGeneralRows();
  AddBoardRows();
  AddVillageRows();
  AddTableChecks();
}
