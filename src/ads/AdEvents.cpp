/*
 * Passes ad events on to the analytics, with the event and the reason turned into plain numbers.
 */
#include "ads/AdEvents.h"

#include "net/BIManager.h"

void SendAdEvent(AdEvent event, const std::string& placement, const std::vector<std::string>& parameters,
                 AdFailReason reason) {
  BIManager::Instance().SendCommonMonetizationAdEvent(static_cast<int>(event), placement, static_cast<int>(reason),
                                                      parameters);
}
