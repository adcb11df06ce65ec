#include "activity/coincompetition/Register.h"

#include "activity/ActivityManager.h"
#include "activity/coincompetition/UICoinCompetitionMainController.h"
#include "story/MergeGuideLogic.h"
#include "ui/UIRoot.h"

void RegisterCoinCompetition() {
  ActivityManager::Instance().Register(CoinCompetitionModel::Instance());
  UIWindows::Register<UICoinCompetitionMainController>();
  MergeGuideLogic::Instance().checks +=
      [] { return MergeGuideLogic::CheckEntry("Dc_GameCoinCompetition", GuideTriggerPosition::CoinCompetitionTask); };
}
