#pragma once
// NetworkFileIOManager fetches files such as pictures by address, one download for everybody who asks, and keeps them:
// in memory and for a week on the device.
//   NetworkFileIOManager::Instance().GetFileBytesWithUrl(url, {this, &Portrait::OnPicture});

#include "engine/io/Http.h"
#include "framework/Singleton.h"
#include "library/files/FileMemoryCacheManager.h"

class NetworkFileIOManager : public Manager<NetworkFileIOManager> {
 public:
  using Data = FileMemoryCacheManager::Data;
  using Response = Callback<void(bool success, const Data& bytes, int statusCode)>;

  static std::string Url2Key(std::string_view url);
  bool IsImageDownloaded(std::string_view url) const;
  // What is in memory comes back at once, and through the callback too.
  Data GetFileBytesWithUrl(const std::string& url, Response onResponse);
  void RemoveGetFileBytesResponse(std::string_view url);  // the download goes on

 protected:
  void InitImmediately() override;

 private:
  void DownloadFile(const std::string& url);
  void OnDone(const std::string& key, const HttpRequest& request);

  std::map<std::string, Event<bool, const Data&, int>, std::less<>> waiting_;
};
