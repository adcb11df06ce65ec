#pragma once
// OutsideServices holds what the phone offers of other companies' services. Each is there or not for a whole run of the
// game, and whatever needs a missing one is switched off.

#include "framework/Singleton.h"

class Billing;
class ReviewService;

struct OutsideServices : Singleton<OutsideServices> {
  std::shared_ptr<Billing> billing;
  std::shared_ptr<ReviewService> review;
};
