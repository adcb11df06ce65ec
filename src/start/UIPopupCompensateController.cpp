/*
 * Grants up to two configured rewards on a tap, then closes the window.
 */
#include "start/UIPopupCompensateController.h"

#include "app/UserData.h"
#include "config/tables/GlobalConfigManager.h"

void UIPopupCompensateController::PrivateAwake() {
  Bind(claim, &UIPopupCompensateController::Claim);
  const auto setting = GlobalConfigManager::Instance().GetGlobal_Config_Number_Value("compensate_item");
  rewards_ = ResData::ParseList(setting).value_or(std::vector<ResData>());
  // Cuts a longer list and pads a shorter one with empty entries, which the erase drops: one
  // reward gives one card.
  rewards_.resize(2);
  std::erase(rewards_, ResData());
  cards.Show(rewards_);
}

void UIPopupCompensateController::Claim() {
  // The exchange empties rewards_, so a second tap adds nothing.
  UserData::Instance().AddRes(std::exchange(rewards_, {}), {});
  EventDispatcher::DispatchEvent(EventEnum::UserDataUpdate);  // no flight tells the bar
  AnimCloseWindow();
}
