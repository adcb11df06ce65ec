/*
 * Connects the daily features to the rest of the game: windows, automatic popups, entries, and
 * hooks for orders, videos, purchases and the story. RegisterDaily runs the parts one after
 * another. Most of what is handed over is a callback that looks up its model or storage when it is
 * called. The video shop has the most ties, since its first list begins with an order and its
 * payments may arrive long after the tap.
 */
#include "daily/Register.h"

#include "app/SceneHooks.h"
#include "config/ad/ADConstDefine.h"
#include "daily/AdRewardPopups.h"
#include "daily/DailyEntries.h"
#include "daily/UIDailyBonusController.h"
#include "daily/UIDailyRVController.h"
#include "daily/UIPopupWelcomeBackController.h"
#include "daily/mail/Register.h"
#include "daily/support/Register.h"
#include "economy/AdHooks.h"
#include "economy/Offered.h"
#include "framework/DebugRows.h"
#include "orders/OrderHooks.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "sdk/storage/StorageHome.h"
#include "ui/Entries.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/WindowSamples.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

StorageDailyBonus& BonusRecord() { return StorageManager::Instance().GetStorage<StorageHome>().dailyBonus; }
void OpenBonus() { UIManager::Instance().OpenWindow(UINameConst::UIDailyBonus); }

void RegisterBonus() {
  // Called for its effect alone: it brings the model into being, and with it the check, once a
  // second, for claims from a future day.
  DailyBonusModel::Instance();
  UIWindows::Register<UIDailyBonusController>();
  WindowSamples::Instance().Add(UINameConst::UIDailyBonus, [] {
    // Only the total is set, so the sample keeps the player's place in the week.
    BonusRecord().totalClaimDailyBonusDay = 1234;
    OpenBonus();
  });
  AutoPopUIManager::Instance().Add("UIDailyBonusController.CanShowUI", &UIDailyBonusController::CanShowUI,
                                   {UINameConst::UIDailyBonus});
  Entries().Add({.key = "ButtonDailyBonus",
                 .place = EntryPlace::HomeLeft,
                 .path = [] { return "Daily/BonusEntry"; },
                 .type = &TypeOf<Aux_DailyBonus>(),
                 .canCreate = [] { return DailyBonusModel::Instance().IsOpen(); }});
}

void RegisterVideoShop() {
  UIWindows::Register<UIDailyRVController>();
  AutoPopUIManager::Instance().Add("UIDailyRVController.CanShowUI", &UIDailyRVController::CanShowUI,
                                   {UINameConst::UIDailyRV});
  // Its lists begin with a video.
  const Callback<bool()> hasBegun = [] {
    // Asks for a list and not for an open shop. When the day's list is finished, the entry remains
    // and UpdateUI merely hides it, ready for tomorrow's.
    return EditionHas(Service::Videos) && DailyRVModel::Instance().IsRVShopInCd();
  };
  Entries().Add({.key = "ButtonDailyRv",
                 .place = EntryPlace::HomeRight,
                 .path = [] { return "Daily/VideoShopEntry"; },
                 .type = &TypeOf<Aux_DailyRv>(),
                 .canCreate = hasBegun});
  Entries().Add({.key = "RvItem",
                 .place = EntryPlace::Strip,
                 .path = [] { return "Daily/VideoShopTile"; },
                 .type = &TypeOf<Game_DailyRv>(),
                 .canCreate = hasBegun});

  OrderHooks::Instance().onDone += [](const StorageOrderItem&, OrderStep step, const Vec3&) {
    // An order reports several steps, and this one alone may begin the first list. With a list in
    // place the call does nothing.
    if (step == OrderStep::AfterRewards) DailyRVModel::Instance().LevelPassed4RVShop();
  };
  // A video or popup cut off by the return to login might not report its end, and TakeOffer would
  // then refuse every further take.
  SceneHooks::Instance().onBackLogin += [] { DailyRVModel::Instance().EndTake(); };
  // The key has to be the placement under which TakeForAVideo plays its videos.
  AdHooks::Instance().latePayers[ADConstDefine::RV_TV_REWARD] = [](const Json& subject) {
    DailyRVModel::Instance().PayVideoLate(subject);
  };
  StoreHooks::Instance().deliveries[ShopProductType::RvShop] = [](const Purchase& purchase) {
    return DailyRVModel::Instance().PurchaseSuccess(purchase);
  };
  // Tells what a product contains, by the entry on offer or else the first in the table that sells
  // it.
  StoreHooks::Instance().goods[ShopProductType::RvShop] = [](int shopId) {
    return DailyRVModel::Instance().GoodsOf(shopId);
  };
}

void RegisterGifts() {
  UIWindows::Register<UIPopupDailyController>();
  UIWindows::Register<UIPopupDiamondRewardController>();
  UIWindows::Register<UIPopupWelcomeBackController>();
  WindowSamples::Instance().Add(UINameConst::UIPopupWelcomeBack, [] {
    StorageManager::Instance().GetStorage<StorageCommon>().revenueUSDCents = 99'999;
    UIManager::Instance().OpenWindow(UINameConst::UIPopupWelcomeBack);
  });
  SceneHooks::Instance().story.WelcomeBack = &UIPopupWelcomeBackController::Welcome;
}

void AddDebugRows() {
  const DebugRows::Category general{"1_界面"};
  general.Command("DailyBonus", "每日奖励", &UIPopupDailyController::ShowUI).closes = true;
  general.Command("ShowDailyRv", "DailyRv", [] { UIDailyRVController::Open("Debug"); }).closes = true;
  // Counts the running list as ended, with or without a purchase, so it may also move the player's
  // tier.
  general.Command("ResetDailyRv", "ResetDailyRv", [] { DailyRVModel::Instance().RefreshRVShopList(); }).closes = true;

  const DebugRows::Category page{"每日签到"};  // the daily bonus
  page.Command("ShowDailyBonus", "签到", &OpenBonus).closes = true;
  page.Command("ClearDailyBonus", "重置签到", [] { ClearStorage(BonusRecord()); }).closes = true;
  // The pointer to member picks the number, so one pair of callbacks serves all three rows. It is
  // captured by value because the rows outlive this call, and the record is fetched anew for each
  // read and write.
  auto addNumber = [&](std::string_view name, std::string_view label, Stored<int> StorageDailyBonus::*member) {
    page.Value<int>(
        name, label, [member] { return (BonusRecord().*member)(); },
        [member](int value) { BonusRecord().*member = value; });
  };
  addNumber("LastClaimDailyBonusDay", "当前签到天数", &StorageDailyBonus::lastClaimDailyBonusDay);
  addNumber("AlreadyClaimDailyBonusDay", "当前已签到总天数", &StorageDailyBonus::alreadyClaimDailyBonusDay);
  addNumber("TotalClaimDailyBonus", "签到总天数", &StorageDailyBonus::totalClaimDailyBonusDay);
}

}  // namespace

void RegisterDaily() {
  RegisterBonus();
  RegisterVideoShop();
  RegisterGifts();
  AddDebugRows();
  RegisterMail();
  RegisterSupport();
}
