#pragma once
// AdPlacementMonitor sits on an ad's button and tells the analytics once each time that it can be seen and used.
//   AdPlacementMonitor::Bind(*watch->GetNode(), AD_Type::RewardVideo, placement);

#include "ads/hub/HubRecords.h"
#include "engine/scene/Component.h"

class AdPlacementMonitor : public Component {
 public:
  // For a video or an offerwall. A button keeps its first monitor.
  static void Bind(Node& button, AD_Type type, std::string placement, Callback<bool()> customCheck = {});
  void Check();  // the AdLogicManager calls it ten times a second

 private:
  bool IsExposed() const;

  AD_Type type_ = AD_Type::RewardVideo;
  std::string placement_;
  Callback<bool()> customCheck_;
  bool validShould_ = false;  // it was exposed at the last check
};
