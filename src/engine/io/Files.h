#pragma once
// Files reads and writes whole files. Folders have one place each: what the game writes, and what came with it.

#include <optional>
#include <string>
#include <string_view>

namespace engine {

class Files {
 public:
  static const std::string& DataFolder();     // written by the game; survives updates
  static const std::string& ShippedFolder();  // came with the game; read only
  static void SetFolders(std::string data, std::string shipped);

  static std::optional<std::string> Read(const std::string& file);
  // Replaces the file in one step and makes its folder. False when the disk is full or it can't be written.
  static bool Write(const std::string& file, std::string_view content);

  static bool MayWriteTo(const std::string& folder);  // the disk may still be full

  // A name from outside, below a folder. None when it would lead out of it.
  static std::optional<std::string> Below(const std::string& folder, std::string_view name);
};

}  // namespace engine
