#pragma once
// FileMemoryCacheManager keeps files in memory, up to 50 MiB; the one that was used longest ago goes first. Any thread.

#include <mutex>

#include "framework/OrderedMap.h"
#include "framework/Singleton.h"

class FileMemoryCacheManager : public Singleton<FileMemoryCacheManager> {
 public:
  using Data = std::shared_ptr<const std::string>;
  static constexpr std::size_t maxMemoryCacheSize = 50 << 20, maxSingleFileMemoryCacheSize = 5 << 20;

  void AddDataToMemoryCache(const std::string& key, Data data);  // a file of 5 MiB or more is not kept
  Data GetDataFromMemoryCache(const std::string& key);           // none when it isn't there
  void ClearMemoryCache();
  std::size_t CurrentMemoryCacheSize() const { return size_; }

 private:
  void Remove(const std::string& key);

  std::mutex mutex_;
  OrderedMap<std::string, Data> files_;  // the one used last is the last
  std::size_t size_ = 0;
};
