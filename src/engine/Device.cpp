/*
 * Gathers facts about a Linux machine from system files, the environment and system calls, and
 * opens addresses in the desktop's own program. Get reads the facts on its first call and hands
 * out the same changeable object from then on.
 */
#include "engine/Device.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

#include "engine/Files.h"

namespace engine {

namespace {

std::string FirstLine(const char* file) {
  // A file that cannot be read gives an empty line.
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
  // The first variable that is set and not empty decides, in the order in which POSIX ranks them.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(name); value && *value) {
      const std::string language(value);
      // Cuts the encoding off: "de_DE.UTF-8" becomes "de_DE".
      return language == "C" || language.starts_with("C.") || language == "POSIX" ? "en" : language.substr(0, language.find('.'));
    }
  return "en";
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
  // Dividing both factors first keeps the product small: 4194304 pages of 4096 bytes are 4096 * 4
  // = 16384 MB.
  device.memoryMb = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * (sysconf(_SC_PAGESIZE) / 1024));
  device.uniqueId = FirstLine("/etc/machine-id");
  return device;
}

}  // namespace

Device& Device::Get() {
  static Device device = Read();
  return device;
}

void Device::OpenUrl(const std::string& address) {
  // Only what a browser is for, and never through a shell.
  if (!address.starts_with("https://") && !address.starts_with("http://") && !address.starts_with("mailto:")) return;
  if (fork() == 0) {
    if (fork() == 0) {
      execlp("xdg-open", "xdg-open", address.c_str(), nullptr);
      // Reached only when execlp fails; _exit leaves without running the exit handlers copied from
      // the game.
      _exit(1);
    }
    _exit(0);
  }
}

}  // namespace engine
