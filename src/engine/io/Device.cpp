/*
 * Collects facts about a Linux machine from /proc, /sys, the environment and system calls, and
 * keeps them in one Device that the whole program shares. A file that can't be read leaves its
 * fact empty or 0, except for the id, which is then made up. OpenUrl stands apart and hands an
 * address to the desktop.
 */
#include "engine/io/Device.h"

#include <openssl/evp.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <random>

#include "engine/core/Format.h"

namespace engine {

namespace {

std::string FirstLine(const char* file) {
  std::ifstream in(file);
  std::string line;
  std::getline(in, line);
  return line;
}

// A value of /proc/cpuinfo.
std::string OfProcessor(std::string_view key) {
  std::ifstream in("/proc/cpuinfo");
  for (std::string line; std::getline(in, line);)
    if (line.starts_with(key))
      if (const auto colon = line.find(": "); colon != line.npos) return line.substr(colon + 2);
  return "";
}

std::string Language() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(name); value && *value) {
      const std::string language(value);
      // "de_DE.UTF-8" gives "de_DE"; "C.UTF-8" names no language and counts as English.
      return language == "C" || language.starts_with("C.") || language == "POSIX"
                 ? "en"
                 : language.substr(0, language.find('.'));
    }
  return "en";
}

std::string RandomId() {
  std::random_device random;
  std::string id;
  for (int i = 0; i < 4; ++i) id += std::to_string(random());
  return id;
}

Device Read() {
  Device device;
  device.model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
  device.type = "Desktop";
  utsname system{};
  if (uname(&system) == 0) device.operatingSystem = std::string(system.sysname) + " " + system.release;
  device.language = Language();
  device.processor = OfProcessor("model name");
  device.processorMhz = std::atoi(OfProcessor("cpu MHz").c_str());
  // Both factors are divided first, which gives megabytes: 4194304 pages of 4096 bytes make 4096 *
  // 4 = 16384.
  device.memoryMb = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * (sysconf(_SC_PAGESIZE) / 1024));
  device.uniqueId = Device::IdOf(FirstLine("/etc/machine-id"), getuid());
  return device;
}

}  // namespace

Device& Device::Get() {
  static Device device = Read();
  return device;
}

std::string Device::IdOf(std::string machine, unsigned user) {
  // Until a new machine has its id, the file is empty or says "uninitialized".
  const bool hasId = machine.size() == 32 && machine.find_first_not_of("0123456789abcdef") == machine.npos;
  if (!hasId) machine = RandomId();
  // The machine's own id is to be kept secret, so this is a digest of it.
  const auto secret = Format("quillbarrow {0} {1}", {machine, user});
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(secret.data(), secret.size(), digest, &size, EVP_sha256(), nullptr);
  std::string id;
  // Half of the digest, 16 bytes as 32 hex digits. A change to the text above or to this length
  // gives every user a new id.
  for (unsigned i = 0; i < 16; ++i) id += Format("{0:x2}", {digest[i]});
  return id;
}

void Device::OpenUrl(const std::string& address) {
  // Only what a browser is for, and never through a shell.
  const bool isOnTheWeb = address.starts_with("https://") || address.starts_with("http://");
  if (!isOnTheWeb && !address.starts_with("mailto:")) return;
  const auto child = fork();
  if (child == 0) {
    // The second child loses its parent at once and is left to the system to reap, so the game
    // waits just for the first. The _exit below also ends it when xdg-open can't be started,
    // without running the exit handlers copied from the game.
    if (fork() == 0) execlp("xdg-open", "xdg-open", address.c_str(), nullptr);
    _exit(0);
  }
  if (child > 0) waitpid(child, nullptr, 0);
}

}  // namespace engine
