/*
 * Runs a rebate that is open for a limited time: a purchase within it earns one claim. OnPurchase
 * marks the purchase, OnPurchaseAniFinish then opens the window, and its button calls Claim, which
 * closes the rebate for good. All state is in the saved record.
 */
#include "store/packs/PayRebateLocalModel.h"

#include "app/CoolingTimeManager.h"
#include "config/tables/GlobalConfigManager.h"
#include "economy/StoreHooks.h"
#include "framework/helpers/CommonUtils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageHome.h"
#include "ui/ServeWindow.h"

namespace {

constexpr auto kCoolTimeKey = "PayRebate";

StoragePayRebate& Record() { return StorageManager::Instance().GetStorage<StorageHome>().payRebateLocal; }

}  // namespace

// Asking for the time is what starts it: the first call finds no end and stores one. The setting
// is in hours, so 24 becomes 86,400,000 ms.
std::int64_t PayRebateLocalModel::GetActivityLeftTime() {
  auto& end = Record().endTime;
  if (end == 0u)
    end = Clock::ServerMs() + GlobalConfigManager::Instance().GetNumValue("payrebate_continuousTime") * 3'600'000LL;
  return std::max<std::int64_t>(0, static_cast<std::int64_t>(end()) - Clock::ServerMs());
}

std::string PayRebateLocalModel::GetActivityLeftTimeString() {
  return CommonUtils::FormatLongToTimeStr(GetActivityLeftTime());
}

bool PayRebateLocalModel::IsOpened() { return !Record().isCliam && GetActivityLeftTime() > 0; }

// Doesn't look at the time, so a purchase made within the period can still be claimed after it.
bool PayRebateLocalModel::IsCanClaim() const { return !Record().isCliam && Record().isPurchase; }

void PayRebateLocalModel::OnPurchase() {
  if (IsOpened()) Record().isPurchase = true;
}

void PayRebateLocalModel::OnPurchaseAniFinish() {
  if (IsOpened() && Record().isPurchase) UIManager::Instance().OpenWindow(UINameConst::UIPopupPayRebateLocal);
}

void PayRebateLocalModel::Claim() { Record().isCliam = true; }

bool PayRebateLocalModel::CanShowUI() {
  auto& cooling = CoolingTimeManager::Instance();
  if (!IsOpened() || cooling.IsCooling(CoolingTimeManager::OtherDay, kCoolTimeKey)) return false;
  // Set before the window opens, so the attempt uses up the day whatever OpenWindow returns.
  cooling.UpdateCoolTime(CoolingTimeManager::OtherDay, kCoolTimeKey, CommonUtils::GetTimeStamp());
  return UIManager::Instance().OpenWindow(UINameConst::UIPopupPayRebateLocal);
}

class UIPopupPayRebateLocalController : public UIWindowController {
  Part<Text> time{this, "Root/TimeGroup/TimeText"};
  Part<Button> claim{this, "Root/Button"}, close{this, "Root/ButtonClose"};

  void PrivateAwake() override {
    BindClose(close);
    Bind(claim, &UIPopupPayRebateLocalController::OnClaimBtn);
    Every(1, &UIPopupPayRebateLocalController::UpdateTimeText);
  }

  void UpdateTimeText() { time->SetText(PayRebateLocalModel::Instance().GetActivityLeftTimeString()); }

  void OnClaimBtn() {
    // Without a purchase the button only closes the window.
    if (PayRebateLocalModel::Instance().IsCanClaim()) PayRebateLocalModel::Instance().Claim();
    AnimCloseWindow();
  }
};

// To be called once, since each call adds another handler to onPurchaseShown.
void RegisterPayRebate() {
  ServeWindow<UIPopupPayRebateLocalController>(UINameConst::UIPopupPayRebateLocal);
  StoreHooks::Instance().onPurchaseShown += [] { PayRebateLocalModel::Instance().OnPurchaseAniFinish(); };
}
