/*
 * Reports an ad button's exposure when it changes from hidden to usable, not for as long as it
 * lasts. Bind attaches a monitor to the button and registers it with the AdLogicManager, whose
 * repeated calls of Check compare the present exposure with the last one, kept in `validShould_`.
 */
#include "ads/AdPlacementMonitor.h"

#include "ads/AdLogicManager.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Input.h"
#include "engine/ui/Controls.h"

namespace {

bool IsOnScreen(const Node* node) {
  const auto place = Input::PositionOf(node);
  return place.x > 0 && place.y > 0 && place.x < Screen::Size().x && place.y < Screen::Size().y;
}

}  // namespace

void AdPlacementMonitor::Bind(Node& button, AD_Type type, std::string placement, Callback<bool()> customCheck) {
  if (button.Get<AdPlacementMonitor>()) return Log::Error("$已经绑定了");  // "is bound already"
  // These two mistakes are only logged: the monitor is still added, and IsExposed is false for as
  // long as they last.
  if (placement.empty()) Log::Error("placementId为无效值");                // "the placement is invalid"
  if (!button.Get<Button>()) Log::Error("需要绑定在button上");             // "must be bound to a button"
  auto& monitor = *button.Add<AdPlacementMonitor>();
  monitor.type_ = type;
  monitor.placement_ = std::move(placement);
  monitor.customCheck_ = std::move(customCheck);
  AdLogicManager::Instance().RegisterPlacementMonitor(monitor);
}

void AdPlacementMonitor::Check() {
  const bool wasExposed = std::exchange(validShould_, IsExposed());
  if (wasExposed || !validShould_) return;
  const bool isVideo = type_ == AD_Type::RewardVideo;
  SendAdEvent(isVideo ? AdEvent::RewardVideoShouldDisplay : AdEvent::OfferwallAdShouldDisplay, placement_);
  ++AdLogicManager::Instance().ValidShouleTotalCnt;
  // "Exposure check: this placement of a video, or of an offerwall, was seen once".
  Log::Note("曝光检测 {0}广告位：{1} 曝光一次", isVideo ? "激励" : "offerwall", placement_);
}

bool AdPlacementMonitor::IsExposed() const {
  const auto button = Get<Button>();
  if (placement_.empty() || !button || !button->Running() || !button->interactable) return false;
  // The rules are asked without `withBI`, since a check that runs many times a second must not
  // report refusals.
  if (type_ == AD_Type::RewardVideo &&
      !(IsOnScreen(GetNode()) && AdLogicManager::Instance().ShouldShowRV(placement_, false)))
    return false;
  return !customCheck_ || customCheck_();
}
