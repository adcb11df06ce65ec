/*
 * Keeps made results as files named by a checksum, so that equal ingredients are drawn or played
 * once. Cached makes the folder, takes the lock that belongs to the sum, and only then looks for
 * the file; what it has to make itself it writes before the lock goes. TidyCache clears out by
 * age.
 */
#include "Cache.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

#include "Mistakes.h"
#include "assets/AssetUtils.h"
#include "engine/io/Files.h"

extern const char kSumOfSources[];  // written by Sum.cmake

namespace fs = std::filesystem;

namespace {

fs::path Folder() {
  const char *cache = std::getenv("XDG_CACHE_HOME"), *home = std::getenv("HOME");
  const auto base = cache && *cache ? fs::path(cache) : home ? fs::path(home) / ".cache" : fs::temp_directory_path();
  return base / "quillbarrow-dene" / "packer";
}

// Among processes and threads. In a folder that can't be written nobody waits, and nothing is kept.
class Turn {
 public:
  explicit Turn(const std::string& file) : file_(open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644)) {
    // The lock belongs to this one opening of the file, so two threads of the same process wait
    // for each other too. Closing the file gives it up.
    if (file_ >= 0) flock(file_, LOCK_EX);
  }
  Turn(const Turn&) = delete;
  ~Turn() {
    if (file_ >= 0) close(file_);
  }

 private:
  int file_;
};

}  // namespace

std::string Sum(std::string_view ingredients) {
  return AssetUtils::FormatMD5(AssetUtils::CreateMD5(kSumOfSources + AssetUtils::CreateMD5(ingredients)));
}

std::string Cached(const std::string& sum, const std::function<std::string()>& make) {
  std::error_code ignored;
  fs::create_directories(Folder(), ignored);
  const std::string file = Folder() / sum;
  const Turn turn(file + ".lock");
  if (auto kept = Files::Read(file)) {
    // A hit counts as fresh use, since TidyCache goes by the time of the last write.
    fs::last_write_time(file, fs::file_time_type::clock::now(), ignored);
    return std::move(*kept);
  }
  // Only this thread's mistakes count: one told elsewhere meanwhile doesn't keep this result from
  // being stored.
  const int before = Mistakes::OnThisThread();
  auto made = make();
  if (Mistakes::OnThisThread() == before) Files::Write(file, made);
  return made;
}

void TidyCache() {
  const auto old = fs::file_time_type::clock::now() - std::chrono::weeks(3);
  std::error_code ignored;
  for (auto& file : fs::directory_iterator(Folder(), ignored))
    if (file.last_write_time(ignored) < old) fs::remove(file, ignored);
}
