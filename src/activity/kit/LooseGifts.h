#pragma once
// LooseGifts are what came with a pack that was bought, and can still be fetched free of charge. The save notes them
// for each run of an event, so that they can be paid once the run is over, whatever the tables say by then.
//   gifts_.Keep(ActivityId(), package.FreeGoods());

#include "framework/ResData.h"

class LooseGifts {
 public:
  explicit LooseGifts(std::string_view event) : prefix_(Format("gift:{0}:", {event})) {}

  // In place of what was kept. The number of packs that they came in is for the event's own use.
  void Keep(const std::string& activityId, const std::vector<ResData>& goods, int packs = 1) const;
  int PacksOf(const std::string& activityId) const;
  std::vector<ResData> Of(const std::string& activityId) const;
  std::vector<std::string> Runs() const;  // that have any
  void Clear() const;

 private:
  const std::string prefix_;
};
