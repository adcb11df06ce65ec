#pragma once
// GooglePlayReviewManager asks the player for a review, with the store's own prompt. Failures are only logged.
//   GooglePlayReviewManager::Instance().Prepare();     when the question is put
//   GooglePlayReviewManager::Instance().OpenReview();  when the player agrees; each launch needs its own Prepare

#include "framework/Singleton.h"

class GooglePlayReviewManager : public Manager<GooglePlayReviewManager> {
 public:
  void Prepare() { Run(RequestFlow()); }
  void OpenReview() { Run(LaunchFlow()); }

 private:
  Task<> RequestFlow();
  Task<> LaunchFlow();

  std::optional<std::string> playReviewInfo_;
};
