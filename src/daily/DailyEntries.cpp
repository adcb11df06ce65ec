/*
 * Decides when each entry shows and what a tap on it does. Both video shop entries first let the
 * model change to a new day's list, so that they don't show or hide by yesterday's.
 */
#include "daily/DailyEntries.h"

#include "daily/DailyBonusModel.h"
#include "daily/UIDailyRVController.h"
#include "framework/helpers/CommonUtils.h"
#include "net/GameBIManager.h"
#include "ui/UIManager.h"
#include "ui/popups/UIPopupNoticeController.h"

void Aux_DailyBonus::UpdateUI() { GetNode()->SetActive(DailyBonusModel::Instance().IsOpen()); }

void Aux_DailyBonus::OnButtonClick() {
  auto& model = DailyBonusModel::Instance();
  if (!model.IsOpen()) return;
  UIManager::Instance().OpenWindow(UINameConst::UIDailyBonus);
  // Asking also counts today into the run of days, so this call changes the record.
  const int daysInARow = model.CheckConsecutiveLoginDays();
  GameBIManager::Instance().SendGameEvent(GameEventType::GameEventDailySignInDesc, std::to_string(daysInARow),
                                          std::to_string(model.TotalDays()));
}

void Aux_DailyRv::UpdateUI() {
  auto& model = DailyRVModel::Instance();
  model.UpdateRVShopState();
  GetNode()->SetActive(model.IsRVShopOpen());
}

void Aux_DailyRv::OnButtonClick() {
  if (DailyRVModel::Instance().IsRVShopOpen()) return UIDailyRVController::Open("ClickHomeEntrance");
  // The list may have ended while the button was still in view.
  CommonUtils::OpenCommonConfirmWindow({.DescString = "&key.UI_tv_reward_over", .HasCloseButton = false});
}

void Game_DailyRv::UpdateUI() {
  auto& model = DailyRVModel::Instance();
  model.UpdateRVShopState();
  // The tile also needs the level and the switch that IsUnLock reads.
  GetNode()->SetActive(DailyRVModel::IsUnLock() && model.IsRVShopOpen());
  timeLeft->SetText(model.GetCurRVShopListRestTimeString());
}
