/*
 * Packs named entries into a zip archive in memory and reads them back. Both ways go through Open,
 * which puts a libzip archive over a buffer. Zip sorts the entries and gives them one fixed time,
 * so that neither their order nor the moment of packing shows in the result. Failures come out as
 * exceptions.
 */
#include "Archive.h"

#include <zip.h>

#include <algorithm>
#include <memory>
#include <mutex>
#include <stdexcept>

namespace {

using Buffer = std::unique_ptr<zip_source_t, decltype(&zip_source_free)>;
using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;

// One at a time: the library fills two statics at its first call, and refuses whoever comes between the two.
Archive Open(const Buffer& buffer, int flags) {
  static std::mutex mutex;
  const std::lock_guard lock(mutex);
  Archive archive(zip_open_from_source(buffer.get(), flags, nullptr), zip_discard);
  if (!archive) throw std::runtime_error("this is no archive");
  // An open archive takes over one reference to its source and drops it when closed or discarded.
  // This second one belongs to the Buffer and lets Zip read the bytes after zip_close.
  zip_source_keep(buffer.get());
  return archive;
}

}  // namespace

std::string Zip(std::vector<PackedEntry> entries, const std::string& key) {
  constexpr int kEffort = 6;  // 9 takes five times as long over pictures, for a few percent
  if (entries.empty()) return std::string("PK\5\6").append(18, '\0');
  std::ranges::sort(entries, {}, &PackedEntry::name);
  const Buffer buffer(zip_source_buffer_create(nullptr, 0, 0, nullptr), zip_source_free);
  auto archive = Open(buffer, ZIP_TRUNCATE);
  for (auto& [name, bytes, plain] : entries) {
    // The library does not copy the bytes but reads them in zip_close, so entries has to live
    // until then. A name that is there already gives a negative index.
    const auto index =
        zip_file_add(archive.get(), name.c_str(), zip_source_buffer(archive.get(), bytes.data(), bytes.size(), 0), 0);
    if (index < 0) throw std::runtime_error("one bundle has two assets " + name);
    const auto place = static_cast<zip_uint64_t>(index);
    zip_set_file_compression(archive.get(), place, plain ? ZIP_CM_STORE : ZIP_CM_DEFLATE, plain ? 0 : kEffort);
    zip_file_set_dostime(archive.get(), place, 0, 0x21, 0);
    if (!key.empty()) zip_file_set_encryption(archive.get(), place, ZIP_EM_AES_128, key.c_str());
  }
  // Closing writes the archive and frees it, hence the release; after a failure it still exists,
  // and the unique_ptr discards it.
  if (zip_close(archive.get())) throw std::runtime_error(zip_strerror(archive.get()));
  (void)archive.release();

  zip_stat_t about{};
  zip_source_stat(buffer.get(), &about);
  std::string bytes(about.size, '\0');
  zip_source_open(buffer.get());
  zip_source_read(buffer.get(), bytes.data(), bytes.size());
  zip_source_close(buffer.get());
  return bytes;
}

std::vector<PackedEntry> Unzip(const std::string& bytes, const std::string& key) {
  const Buffer buffer(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr), zip_source_free);
  const auto archive = Open(buffer, ZIP_RDONLY);
  if (!key.empty()) zip_set_default_password(archive.get(), key.c_str());
  std::vector<PackedEntry> entries;
  // The number of entries read so far is the next index; the first one past the end stops the
  // loop.
  for (zip_stat_t about{}; zip_stat_index(archive.get(), entries.size(), 0, &about) == 0;) {
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive.get(), about.index, 0),
                                                                  zip_fclose);
    auto& entry = entries.emplace_back(PackedEntry{about.name, std::string(about.size, '\0')});
    if (!file || zip_fread(file.get(), entry.bytes.data(), about.size) != static_cast<zip_int64_t>(about.size))
      throw std::runtime_error(entry.name + " is damaged");
  }
  return entries;
}
