#pragma once
// ActivityResHotUpdate fetches the bundles that the server lists with a run of a live event, and knows whether they are
// all there. An entry of such a list, "a_b_c_7_SUM.ab", is version 7 of "a/b/c.ab"; once that has come with its sum, an
// empty file "a/b/c.ab.7" says so. An entry that could lead out of the download folder is never there.

#include "assets/download/DownloadInfo.h"

class ActivityResHotUpdate {
 public:
  bool IsActivityResourcesDownloaded(const std::string& activityId) const;
  std::vector<std::string> GetActivityMd5List(const std::string& activityId) const;  // its entries
  float GetActivityResourcesDownloadProgress(const std::string& activityId) const;   // 0 before the pull has begun

  static std::string GetFilePath(std::string_view entry);  // of its bundle; empty for one that is refused
  static bool IsFileNeedDownload(std::string_view entry);
  static bool CheckResExist(const std::vector<std::string>& paths);  // of bundles, whichever version

 protected:
  void SetActivityResList(const std::string& activityId, std::vector<std::string> entries);
  void CheckActivityResState();
  void TryPullActivityRes();  // asks for what is missing, and not on its way

 private:
  struct Files {
    std::vector<std::string> entries;
    bool areThere = false;
    std::map<std::string, std::shared_ptr<DownloadInfo>> asked;  // by entry; one that has failed is asked for again
  };
  void OnDownloaded(const std::string& entry, const DownloadInfo& download);

  std::map<std::string, Files> runs_;
};
