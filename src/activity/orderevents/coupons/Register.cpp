/*
 * Joins the coupons to the wallet, the entries, the popups and the analytics' reasons. A reward
 * with a coupon's id reaches the model's AddCoupon through the wallet. When a coupon starts, the
 * model's event comes back here and shows the message, at once or in its turn among the popups.
 * RegisterCoupons connects the model before the rest.
 */
#include "activity/orderevents/coupons/Register.h"

#include "activity/ActivityManager.h"
#include "activity/kit/UIActivityMessageController.h"
#include "activity/orderevents/coupons/CouponViews.h"
#include "app/UserData.h"
#include "economy/flights/FlyTargets.h"
#include "engine/scene/Template.h"
#include "ui/ServeWindow.h"
#include "ui/UIManager.h"
#include "ui/WindowSamples.h"
#include "ui/guide/Guide.h"
#include "ui/popups/AutoPopUIManager.h"

namespace {

constexpr int kFirstCoupon = ResourceId::ExtraOrderRewardCouponCoin1_5Free_30;
constexpr int kLastCoupon = ResourceId::ExtraOrderRewardCouponCoin2Pay_60;
constexpr std::string_view kTile = "Dc_GameMultipleOrderReward";
constexpr std::string_view kMessage = UINameConst::UIMultipleOrderRewardGet;

MultipleOrderRewardModel& Coupons() { return MultipleOrderRewardModel::Instance(); }

// Coupons are never spent through the wallet, and report their own coming.
void JoinWallet() {
  auto add = [](int id, int count, const ItemChangeReasonArgs& reason, bool) {
    Coupons().AddCoupon(id, count, std::string(EnumName(reason.reason)));
  };
  // The wallet hands over the whole range of ids between the first and the last coupon, so both
  // constants must enclose the ids in use.
  UserData::Instance().RegisterOwner(kFirstCoupon, kLastCoupon,
                                     {.get = {&Coupons(), &MultipleOrderRewardModel::GetLeftCoupon}, .add = add});
  for (int id = kFirstCoupon; id <= kLastCoupon; ++id)
    FlyTargets::Instance().Add(id, id, [id] {
      // Asked anew for each flight, since the tile exists only while pay coupons are held. Free
      // coupons have no target.
      return MultipleOrderRewardModel::IsPayCouponId(id) ? Entries().GetDynamicEntry(kTile) : nullptr;
    });
}

// The message takes its turn among the popups, since entering the board may also join an event. It would cover what a
// step of the tutorial points at: then the badge alone tells of the coupon.
void ShowStartCouponPopup(const EventMultipleOrderRewardStart* started) {
  if (!started || Tutorial().IsShowingGuide()) return;
  // An open message is filled anew at once, so a coupon that follows another doesn't wait behind
  // its predecessor's message.
  if (UIManager::Instance().GetOpenedWindowByPath(kMessage)) return ShowCouponMessage(started->StorageItem);
  auto show = [coupon = started->StorageItem] {
    // The popup's turn may come after the coupon has ended or another has started. Then this one
    // shows nothing.
    if (coupon == Coupons().RunningCoupon()) ShowCouponMessage(coupon);
  };
  AutoPopUIManager::Instance().PopCustomUI(show, {kMessage});
}

void RegisterViews() {
  Components::Register<MergeMultipleOrderRewardShowView>();
  Entries().Add({.key = std::string(kTile),
                 .place = EntryPlace::Strip,
                 .path = [] { return "Activity/MultipleOrderReward/DynamicGame_MultipleOrderReward"; },
                 .type = &TypeOf<Game_MultipleOrderReward>(),
                 .canCreate = [] { return Coupons().ShowEntrance(); }});
  ServeWindow<UIActivityMessageController>(kMessage);
  EventDispatcher::Instance().AddEvent<EventMultipleOrderRewardStart>(&ShowStartCouponPopup);
  WindowSamples::Instance().Add(kMessage, [] {
    // This coupon is in none of the save's lists, so the sample changes nothing the player has.
    const auto coupon = std::make_shared<StorageMultipleOrderRewardItem>();
    coupon->couponId = kFirstCoupon;
    ShowCouponMessage(coupon);
  });
}

}  // namespace

void RegisterCoupons() {
  ActivityManager::Instance().Connect(Coupons());
  JoinWallet();
  RegisterViews();
}
