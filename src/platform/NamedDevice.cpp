/*
 * Turns this process into another phone by moving its data folder and adding the name to its id.
 */
#include "platform/NamedDevice.h"

#include "engine/io/Device.h"
#include "engine/io/Files.h"

bool BecomeDevice(std::string_view name) {
  const bool isPlain = std::ranges::all_of(name, [](unsigned char letter) { return std::isalnum(letter); });
  // all_of is true of an empty name.
  if (name.empty() || !isPlain) return false;
  Files::SetFolders(Files::DataFolder() + "/devices/" + std::string(name), Files::ShippedFolder());
  Device::Get().uniqueId += name;
  return true;
}
