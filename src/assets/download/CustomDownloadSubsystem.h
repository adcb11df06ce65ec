#pragma once
// CustomDownloadSubsystem fetches small things that no version file lists, such as pictures and sums, into memory: four
// at a time, and one more each frame.

#include <deque>

#include "framework/Singleton.h"

class CustomDownloadSubsystem : public Manager<CustomDownloadSubsystem> {
 public:
  static constexpr int MaxDownloadCount = 4;
  using OnDone = Callback<void(bool success, const std::string& content)>;

  void Download(std::string fileUrl, OnDone callback) {
    pending_.emplace_back(std::move(fileUrl), std::move(callback));
  }
  void CancelAllDownloading() { pending_.clear(); }  // those that run are still answered
  int CurrentDownloadCount() const { return running_; }

 protected:
  void Update() override;

 private:
  Task<> Fetch(std::string url, OnDone callback);

  std::deque<std::pair<std::string, OnDone>> pending_;
  int running_ = 0;
};
