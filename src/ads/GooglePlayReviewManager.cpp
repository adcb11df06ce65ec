/*
 * Runs the store's review prompt as two coroutines that share playReviewInfo_: RequestFlow fills
 * it and LaunchFlow uses it up.
 */
#include "ads/GooglePlayReviewManager.h"

#include "platform/OutsideServices.h"
#include "platform/ReviewService.h"

Task<> GooglePlayReviewManager::RequestFlow() {
  const auto service = OutsideServices::Instance().review;
  if (!service) co_return;
  const auto prepared = co_await service->RequestReviewFlow();
  if (prepared.error.empty())
    playReviewInfo_ = prepared.info;
  else
    Log::Error("In App Review Prepare Error : {0}", prepared.error);
}

Task<> GooglePlayReviewManager::LaunchFlow() {
  // Emptied before the wait below, so a second launch without a new successful request finds
  // nothing and stops at the check.
  auto info = std::exchange(playReviewInfo_, std::nullopt);
  if (!info) {
    Log::Note("In App Review Launch Error : _playReviewInfo is null (没有拉到信息)!");  // "nothing was fetched"
    co_return;
  }
  const auto error = co_await OutsideServices::Instance().review->LaunchReviewFlow(*info);
  if (!error.empty()) Log::Error("In App Review Launch Error : {0}", error);
}
