/*
 * Looks for a file in memory, then on the device, and downloads it if neither has it. The hash of
 * the address is the key in all three places: the memory cache, the file name and waiting_, which
 * gathers the callbacks of everybody who asks during a download. OnDone stores a good reply and
 * then answers them all together. Old files are cleared out once, when the manager is initialised.
 */
#include "library/files/NetworkFileIOManager.h"

#include <openssl/evp.h>

#include <filesystem>

#include "engine/core/Bytes.h"
#include "engine/io/Files.h"

namespace {

namespace fs = std::filesystem;

constexpr std::uintmax_t kMaxCacheSize = 100 << 20;
constexpr auto kMaxCacheAge = std::chrono::days(7);

std::string Folder() { return Files::DataFolder() + "/HttpCache"; }

// Deletes old files, and the oldest ones until the rest fits.
void TrimCache() {
  // The time stands first in the pair, so sorting puts the oldest file in front.
  std::vector<std::pair<fs::file_time_type, fs::path>> files;
  std::uintmax_t size = 0;
  std::error_code error;
  // With the error code, a folder that doesn't exist yet gives an empty loop and no exception.
  for (auto& entry : fs::directory_iterator(Folder(), error)) {
    files.emplace_back(entry.last_write_time(error), entry.path());
    size += entry.file_size(error);
  }
  std::sort(files.begin(), files.end());
  auto oldest = fs::file_time_type::clock::now() - kMaxCacheAge;
  for (auto& [written, file] : files) {
    // All later files are at least as new, so the first one that may stay ends the work. Of three
    // recent files of 50 MiB, one goes and the remaining 100 MiB fit.
    if (written >= oldest && size <= kMaxCacheSize) return;
    size -= fs::file_size(file, error);
    fs::remove(file, error);
  }
}

}  // namespace

void NetworkFileIOManager::InitImmediately() { TrimCache(); }

std::string NetworkFileIOManager::Url2Key(std::string_view url) {
  if (url.empty()) return "";
  // An MD5 digest has 16 bytes. As hex it can serve as a file name, whatever characters the
  // address contains.
  std::string digest(16, '\0');
  EVP_Digest(url.data(), url.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_md5(), nullptr);
  return ToHex(digest);
}

// Looks in memory alone, so a file that is just on the device counts as not downloaded. Asking
// also marks the file as used.
bool NetworkFileIOManager::IsImageDownloaded(std::string_view url) const {
  return FileMemoryCacheManager::Instance().GetDataFromMemoryCache(Url2Key(url)) != nullptr;
}

NetworkFileIOManager::Data NetworkFileIOManager::GetFileBytesWithUrl(const std::string& url, Response onResponse) {
  if (url.empty()) {
    Log::Warning("GetFileBytesWithUrl url is null or empty");
    return nullptr;
  }
  auto key = Url2Key(url);
  auto data = FileMemoryCacheManager::Instance().GetDataFromMemoryCache(key);
  if (!data) {
    if (auto stored = Files::Read(Folder() + "/" + key)) {
      data = std::make_shared<const std::string>(std::move(*stored));
      // The file on the device keeps its write time, so its week runs from the download and not
      // from the last use.
      FileMemoryCacheManager::Instance().AddDataToMemoryCache(key, data);
    }
  }
  if (data) {
    onResponse(true, data, 0);
    return data;
  }
  // The entry must exist before the download starts, since OnDone takes it out. Later askers find
  // it and just add their callback.
  auto [waiting, first] = waiting_.try_emplace(key);
  waiting->second += std::move(onResponse);
  if (first) DownloadFile(url);
  return nullptr;
}

void NetworkFileIOManager::RemoveGetFileBytesResponse(std::string_view url) {
  // Drops the callbacks of all askers but keeps the entry, which OnDone needs and which new askers
  // can still join.
  if (auto waiting = waiting_.find(Url2Key(url)); waiting != waiting_.end()) waiting->second = {};
}

void NetworkFileIOManager::DownloadFile(const std::string& url) {
  auto request = std::make_shared<HttpRequest>("GET", url);
  request->onDone += {this, [this, key = Url2Key(url)](HttpRequest& done) { OnDone(key, done); }};
  Http::Send(request);
}

void NetworkFileIOManager::OnDone(const std::string& key, const HttpRequest& request) {
  // After a failure the callbacks get the body of the reply too, with success false.
  auto bytes = std::make_shared<const std::string>(request.reply);
  if (request.Succeeded()) {
    FileMemoryCacheManager::Instance().AddDataToMemoryCache(key, bytes);
    Files::Write(Folder() + "/" + key, *bytes);
  } else {
    Log::Warning("download unfinished : {0}", request.url);
  }
  // Taken out before the call, so a callback that asks for the same address again after a failure
  // starts a new download.
  auto waiting = waiting_.extract(key);
  waiting.mapped()(request.Succeeded(), bytes, request.status);
}
