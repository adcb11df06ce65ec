/*
 * Keeps files in the order of their use, with size_ as the sum of their lengths. Reading moves an
 * entry to the end, and adding removes entries from the front until the new one fits.
 */
#include "library/files/FileMemoryCacheManager.h"

void FileMemoryCacheManager::AddDataToMemoryCache(const std::string& key, Data data) {
  // The limit for one file also guarantees that the loop below ends before files_ is empty.
  if (!data || key.empty() || data->size() >= maxSingleFileMemoryCacheSize) return;
  std::lock_guard lock(mutex_);
  // Takes the bytes of an older entry out of the sum before the key is added again at the end.
  Remove(key);
  while (size_ + data->size() > maxMemoryCacheSize) Remove(std::string(files_.begin()->first));
  size_ += data->size();
  files_[key] = std::move(data);
}

FileMemoryCacheManager::Data FileMemoryCacheManager::GetDataFromMemoryCache(const std::string& key) {
  std::lock_guard lock(mutex_);
  auto found = files_.find(key);
  if (found == files_.end()) return nullptr;
  auto data = found->second;
  files_.erase(found);
  return files_[key] = data;
}

void FileMemoryCacheManager::ClearMemoryCache() {
  std::lock_guard lock(mutex_);
  files_.clear();
  size_ = 0;
}

// Runs with mutex_ already held by the caller, and so must not lock it.
void FileMemoryCacheManager::Remove(const std::string& key) {
  auto found = files_.find(key);
  if (found == files_.end()) return;
  size_ -= found->second->size();
  files_.erase(found);
}
