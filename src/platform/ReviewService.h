#pragma once
// ReviewService is the app store's own prompt for a review.

#include "engine/core/Task.h"

class ReviewService {
 public:
  struct Prepared {
    std::string error;  // its name; empty when all went well
    std::string info;   // good for one launch
  };

  virtual ~ReviewService() = default;
  virtual Task<Prepared> RequestReviewFlow() = 0;
  virtual Task<std::string> LaunchReviewFlow(std::string info) = 0;  // gives the name of an error, or nothing
};
