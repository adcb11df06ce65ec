/*
 * Draws the running coupon, the held pay coupons and the coupon message. The views keep no coupon
 * of their own: each update asks the model again and hides the view when there is no coupon or no
 * row for it. The model's events trigger the updates, so the model has to change its lists before
 * it sends them. A tap on the badge opens the message, and a tap on the tile hands a pay coupon to
 * the model.
 */
#include "activity/orderevents/coupons/CouponViews.h"

#include "activity/kit/UIActivityMessageController.h"
#include "app/UserData.h"
#include "framework/helpers/XUtility.h"
#include "ui/UINameConst.h"

namespace {

using namespace MultipleOrderRewardUtils;

constexpr int kBanana = 30101, kDogBiscuit = 20101;

MultipleOrderRewardModel& Coupons() { return MultipleOrderRewardModel::Instance(); }
const CouponRow* RowOf(const CouponPtr& coupon) { return coupon ? Coupons().Config(coupon->couponId) : nullptr; }
auto BigIcon(int id) { return UserData::GetResourceIcon(id, UserData::Big); }

// The resource or item that stands for what a coupon raises first, where there is one.
std::optional<int> RaisedBy(const CouponRow& row) {
  // Only the first type counts: a row that raises coins and then dog hope shows the coin.
  if (row.MultiType.empty()) return std::nullopt;
  switch (static_cast<MultipleOrderRewardType>(row.MultiType.front())) {
    case MultipleOrderRewardType::ClimbTree: return kBanana;
    case MultipleOrderRewardType::Coin: return ResourceId::Coin;
    case MultipleOrderRewardType::DogHope: return kDogBiscuit;
    default: return std::nullopt;
  }
}

void UpdateAt(std::initializer_list<std::string_view> events, Aux_ItemBase* view) {
  for (auto event : events) EventDispatcher::Instance().AddEventListener(event, {view, &Aux_ItemBase::UpdateUI});
}

}  // namespace

void ShowCouponMessage(const CouponPtr& coupon) {
  auto* row = RowOf(coupon);
  if (!row) return;
  // The time is a function, so the message can ask for it again. It holds the coupon itself, which
  // therefore stays alive after it has left the save's list.
  UIActivityMessageController::Show(UINameConst::UIMultipleOrderRewardGet,
                                    {.text = row->DescribeText, .picture = BigIcon(row->Id), .value = [coupon] {
                                       return CommonUtils::FormatLongToTimeStr(GetLeftTime(*coupon));
                                     }});
}

// --- The badge ---

void MergeMultipleOrderRewardShowView::UpdateUI() {
  const auto coupon = Coupons().RunningCoupon();
  auto* row = RowOf(coupon);
  GetNode()->SetActive(row != nullptr);
  if (!row) return;
  // Without a picture for the raised type, the icon stays as it was.
  if (const auto raised = RaisedBy(*row)) icon->SetSprite(BigIcon(*raised));
  timeLeft->SetText(XUtility::FormatLongToTimeStr(GetLeftTime(*coupon), XUtility::ShowTimeStrLevel::Minute));
}

void MergeMultipleOrderRewardShowView::PrivateAwake() {
  UpdateAt({EventEnum::EXTRA_ORDER_REWARD_COUPON_START, EventEnum::EXTRA_ORDER_REWARD_COUPON_END}, this);
}

void MergeMultipleOrderRewardShowView::OnButtonClick() { ShowCouponMessage(Coupons().RunningCoupon()); }

// --- The tile ---

void Game_MultipleOrderReward::UpdateUI() {
  auto* row = RowOf(Coupons().NextPayCoupon());
  GetNode()->SetActive(row != nullptr);
  if (!row) return;
  icon->SetSprite(BigIcon(row->Id));
  // The number counts the held pay coupons of whatever id, while the icon belongs to the one that
  // a tap would use.
  count->SetText(std::to_string(Coupons().Storage().payCouponList.size()));
  // A pay coupon hasn't started, so what runs down here is the rest of its row's day.
  timeLeft->SetText(CommonUtils::FormatLongToTimeStr(GetCurDayLeftTime(*row)));
}

void Game_MultipleOrderReward::PrivateAwake() {
  // Using a pay coupon sends the end event too, which is how the tile learns that it holds one
  // less.
  UpdateAt({EventEnum::EXTRA_ORDER_REWARD_COUPON_GET_NEW_COUPON, EventEnum::EXTRA_ORDER_REWARD_COUPON_END}, this);
}

void Game_MultipleOrderReward::OnButtonClick() { Coupons().UsePayCoupon(); }
