#include "account/DeepLinkModel.h"

#include "ads/Interruption.h"
#include "ads/plugins/SmallPlugins.h"
#include "economy/rewards/CommonRewardManager.h"
#include "engine/io/Preferences.h"
#include "framework/text/StringUtils.h"
#include "net/APIManager.h"
#include "net/AccountManager.h"
#include "protocol/coupon.pb.h"
#include "protocol/error_code.pb.h"
#include "sdk/SDKEvents.h"
#include "sdk/Utils.h"
#include "sdk/save/StorageManager.h"
#include "sdk/storage/StorageCommon.h"
#include "ui/popups/UIPopupNoticeController.h"

namespace {

using DeepLinkPlugin::kRawQueryKey;

const std::map<Protocol::ErrorCode, const char*> kRefusals{
    {Protocol::COUPON_NOT_EXISTS_ERROR, "&key.UI_coupon_unknown"},
    {Protocol::COUPON_ALREADY_CLAIMED_ERROR, "&key.UI_coupon_used"},
    {Protocol::COUPON_EXPIRE_ERROR, "&key.UI_coupon_expired"},
    {Protocol::COUPON_NO_MORE_ERROR, "&key.UI_coupon_none_left"},
};

// --- The notes of claims in the save: under "coupon:ID" ---

const std::string kNotePrefix = "coupon:", kAsked = "asked", kPaid = "paid";

auto& Notes() { return StorageManager::Instance().GetStorage<StorageCommon>().extensions; }
bool IsPaid(const std::string& id) { return Notes().Get(kNotePrefix + id) == kPaid; }

std::vector<std::string> OpenClaims() {
  std::vector<std::string> ids;
  for (auto& [key, note] : Notes())
    if (key.starts_with(kNotePrefix) && note == kAsked) ids.push_back(key.substr(kNotePrefix.size()));
  return ids;
}

// --- The link, and the server's words ---

std::string CouponIdIn(const OrderedMap<std::string, std::string>& query) {
  return query.contains("couponId") ? query.at("couponId") : "";
}

std::string KeptCouponId() { return CouponIdIn(Utils::ParseQueryString(Preferences::GetText(kRawQueryKey))); }

CouponData Read(const std::string& id, const Protocol::Coupon& coupon) {
  CouponData data{.id = id, .title = coupon.title(), .desc = coupon.message()};
  for (auto& reward : coupon.rewards()) {
    const auto type = StringUtils::ReadWhole<int>(reward.reward_type());
    if (type && std::in_range<int>(reward.reward_value())) data.Items[*type] = static_cast<int>(reward.reward_value());
  }
  return data;
}

}  // namespace

void DeepLinkModel::OnWorking(const DeepLinkEvent& link) {
  Log::Note("DeepLinkEvent : path = {0} title = {1} content = {2}", link.route, link.title, link.content);
  if (const auto id = CouponIdIn(link.rawData); link.route == "coupon" && !id.empty()) {
    couponId_ = id;
    isDue_ = true;
    isFromThisRun_ = true;
  }
  Preferences::Delete(kRawQueryKey);
}

void DeepLinkModel::TryClaimCoupon() {
  const bool canAsk = AccountManager::Instance().HasLogin() && APIManager::Instance().HasNetwork() && IsSaveSettled();
  if (isAsking_ || !canAsk) return;
  if (isDue_) {
    isDue_ = false;
    if (couponId_.empty()) couponId_ = KeptCouponId();
    waiting_ = OpenClaims();
    std::erase(waiting_, couponId_);
    if (!couponId_.empty()) waiting_.push_back(couponId_);
  }
  if (waiting_.empty()) return;
  const auto id = waiting_.back();
  waiting_.pop_back();
  if (IsPaid(id))
    OnRefused(id, Protocol::COUPON_ALREADY_CLAIMED_ERROR);
  else
    Claim(id);
}

void DeepLinkModel::Claim(const std::string& id) {
  Notes().Set(kNotePrefix + id, kAsked);
  const bool isNoted = StorageManager::Instance().SaveToLocal(true);
  if (!isNoted) return;  // the disk is full: it waits for the next loading
  isAsking_ = true;
  Protocol::CClaimCoupon request;
  request.set_coupon_id(id);
  auto onClaimed = [this, id](const Protocol::SClaimCoupon& reply) { OnClaimed(id, reply); };
  auto onRefused = [this, id](const APIError& error) { OnRefused(id, error.code); };
  APIManager::Instance().Send(request, {this, onClaimed}, {this, onRefused});
}

// The gift, its note and the end of its link reach the disk in one step. A save that has come meanwhile may have it
// already, and one that may yet come would take it along.
void DeepLinkModel::OnClaimed(const std::string& id, const Protocol::SClaimCoupon& reply) {
  isAsking_ = false;
  const auto coupon = Read(id, reply.coupon());
  if (coupon.Items.empty() || IsPaid(id)) return;
  if (!IsSaveSettled()) return waiting_.push_back(id);
  Notes().Set(kNotePrefix + id, kPaid);
  GiveCoupon(coupon);
  Forget(id);
  StorageManager::Instance().SaveToLocal(true);
}

// The staff may hand out more of a coupon that has run out, so that one is kept and asked for again in silence.
void DeepLinkModel::OnRefused(const std::string& id, Protocol::ErrorCode error) {
  isAsking_ = false;
  if (!kRefusals.contains(error)) return;
  if (!IsPaid(id)) Notes().Remove(kNotePrefix + id);
  const bool isFinal = error != Protocol::COUPON_NO_MORE_ERROR;
  const bool isAwaited = isFromThisRun_;
  isFromThisRun_ = false;
  if (isFinal) Forget(id);
  if (isFinal || isAwaited)
    Tasks::Start(this, UIPopupNoticeController::Ask({.DescString = kRefusals.at(error), .HasCloseButton = false}));
}

// Another link may have come while the server was asked.
void DeepLinkModel::Forget(const std::string& id) {
  if (couponId_ == id) couponId_.clear();
  if (KeptCouponId() == id) Preferences::Delete(kRawQueryKey);
}

void DeepLinkModel::GiveCoupon(const CouponData& coupon) {
  std::vector<ResData> rewards;
  for (auto [id, count] : coupon.Items) rewards.push_back({.id = id, .count = count});
  ItemChangeReasonArgs reason = ItemChangeReason::EmailRead;  // like a mail, it is a gift of the staff
  reason.data1 = "coupon";
  reason.data2 = coupon.id;
  CommonRewardManager::Instance().PopCommonReward(std::move(rewards), reason);
}
