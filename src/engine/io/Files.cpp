/*
 * Finds the folders for the player's data and the shipped content, and reads and writes whole
 * files. The folders are worked out on first use and can be replaced by SetFolders. Failures of
 * the file system come back as nullopt or false, hence the error codes in its calls.
 */
#include "engine/io/Files.h"

#include <fcntl.h>
#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace engine {

namespace fs = std::filesystem;

namespace {

struct Folders {
  std::string data, shipped;
};

std::string Home() {
  if (const char* told = std::getenv("HOME"); told && *told) return told;
  const passwd* user = getpwuid(getuid());
  return user && *user->pw_dir ? user->pw_dir : "/tmp";
}

std::string DefaultDataFolder() {
  if (const char* chosen = std::getenv("XDG_DATA_HOME"); chosen && *chosen) return std::string(chosen) + "/quillbarrow";
  return Home() + "/.local/share/quillbarrow";
}

// Beside the program, which is where the build puts it.
std::string DefaultShippedFolder() {
  std::error_code error;
  // If the link can't be read, the path is empty and this becomes "shipped" in the working
  // directory.
  return fs::read_symlink("/proc/self/exe", error).parent_path() / "shipped";
}

Folders& Chosen() {
  static Folders folders{DefaultDataFolder(), DefaultShippedFolder()};
  return folders;
}

}  // namespace

const std::string& Files::DataFolder() { return Chosen().data; }
const std::string& Files::ShippedFolder() { return Chosen().shipped; }
void Files::SetFolders(std::string data, std::string shipped) { Chosen() = {std::move(data), std::move(shipped)}; }

std::optional<std::string> Files::Read(const std::string& file) {
  std::error_code error;
  if (!fs::is_regular_file(file, error)) return std::nullopt;
  std::ifstream in(file, std::ios::binary);
  if (!in) return std::nullopt;
  std::string content(static_cast<std::size_t>(fs::file_size(file, error)), '\0');
  in.read(content.data(), static_cast<std::streamsize>(content.size()));
  if (in.bad()) return std::nullopt;
  // The file may have become shorter since its size was asked.
  content.resize(static_cast<std::size_t>(in.gcount()));
  return content;
}

bool Files::Write(const std::string& file, std::string_view content) {
  std::error_code error;
  fs::create_directories(fs::path(file).parent_path(), error);
  // A file of its own first: whoever reads, or starts after a crash, finds the old content or the new one.
  const std::string fresh = file + ".new";
  const int out = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
  if (out < 0) return false;
  bool written = true;
  while (written && !content.empty()) {
    const auto count = write(out, content.data(), content.size());
    if (count < 0 && errno == EINTR) continue;
    // A count of 0 is a failure too, or the loop might go on forever.
    written = count > 0;
    if (written) content.remove_prefix(static_cast<std::size_t>(count));
  }
  // Both calls stand before `written` so that they run after a failed write as well. The sync must
  // come before the rename, or a crash could leave the final name on content that hasn't reached
  // the disk.
  written = fsync(out) == 0 && written;
  written = close(out) == 0 && written;
  if (written) fs::rename(fresh, file, error);
  if (written && !error) return true;
  fs::remove(fresh, error);
  return false;
}

bool Files::MayWriteTo(const std::string& folder) { return access(folder.c_str(), W_OK) == 0; }

std::optional<std::string> Files::Below(const std::string& folder, std::string_view name) {
  // A C function would end the name at the zero and open another file than the one checked here.
  if (name.find('\0') != name.npos) return std::nullopt;
  const fs::path inner(name);
  if (inner.is_absolute()) return std::nullopt;
  // Whole parts are compared: "a/../b" is refused, "a..b" is not.
  for (auto& part : inner)
    if (part == "..") return std::nullopt;
  return folder + "/" + std::string(name);
}

}  // namespace engine
