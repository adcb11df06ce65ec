#pragma once
// ConsumeExtendManager limits what a player may buy in place of watching a video: each placement has a rest and a count
// for the day. Offers are named by their rows of ConsumeExtend; one without a row has no limits.

#include "framework/Singleton.h"

class ConsumeExtendManager : public Singleton<ConsumeExtendManager> {
 public:
  bool CanShowConsumeExtend(int id) const { return !IsFailedByCDOK(id) && !IsFailedWithinLimit(id); }
  bool IsFailedByCDOK(int id) const;       // it still rests
  bool IsFailedWithinLimit(int id) const;  // today's are used up
  void ADConsumeRecord(int id);            // the player has taken it
};
