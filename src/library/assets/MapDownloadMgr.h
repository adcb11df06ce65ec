#pragma once
// MapDownloadMgr follows groups of downloads, such as those of a map, and tells how far each group has come.

#include "assets/download/DownloadManager.h"

class MapDownloadMgr : public Manager<MapDownloadMgr> {
 public:
  using Download = DownloadManager::Download;

  // Tells the group's average each frame until all are finished. Nothing when the tag is followed already.
  void AddTask(const std::string& tag, std::vector<Download> downloads, Callback<void(float)> onProgress);
  void RemoveTask(const std::string& tag);  // aborts what isn't finished
  bool HaveTask() const { return !groups_.empty(); }

 protected:
  void Update() override;

 private:
  struct Group {
    std::vector<Download> downloads;
    Callback<void(float)> onProgress;
  };
  OrderedMap<std::string, Group> groups_;
};
