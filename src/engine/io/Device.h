#pragma once
// Device tells facts about the machine that the game runs on. Tests may change them.

#include <string>

namespace engine {

enum class Reachability { None, Mobile, Local };

struct Device {
  std::string model, type, operatingSystem, language, processor, uniqueId;
  int memoryMb = 0, processorMhz = 0;
  Reachability reachability = Reachability::Local;
  std::string clipboard;      // what the game has copied for other apps
  std::string advertisingId;  // of a phone, once it has told it

  static Device& Get();  // read once, on first use
  // The same at every start for one user of one machine, and for nobody else: each of them has an account of his own.
  // At random where the machine has no id; the save remembers it.
  static std::string IdOf(std::string machine, unsigned user);
  static void OpenUrl(const std::string& address);
};

}  // namespace engine
