#include "activity/piggybank/Register.h"

#include "activity/ActivityManager.h"
#include "activity/piggybank/PigBankModel.h"
#include "activity/piggybank/PigBankViews.h"
#include "ui/ServeWindow.h"
#include "ui/WindowSamples.h"

namespace {

// The window with its bank filled up to a stage.
void AddSample(int PigBankModel::Bank::*stage) {
  WindowSamples::Instance().Add(UINameConst::UIPopupPigBox, [stage] {
    auto& model = PigBankModel::Instance();
    ActivityManager::Instance().StartByHand(ActivityRun::Around(model.Guid(), 24, 72));
    while (model.GetCurCollectValue() < model.GetAdPigBankTable()->*stage) model.AddCollectValue();
    model.OpenWindow();
  });
}

}  // namespace

void RegisterPiggyBank() {
  ActivityManager::Instance().Register(PigBankModel::Instance());
  ServeWindow<UIPopupPigBoxController>(UINameConst::UIPopupPigBox);
  AddSample(&PigBankModel::Bank::Stage_1);
  AddSample(&PigBankModel::Bank::Stage_2);
}

// Its banks stand among the tables of the offers.
void ListPiggyBankTables(TableFamilies&) {}
