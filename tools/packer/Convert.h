#pragma once
// Turns one source file into what lies in a bundle.

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/Template.h"

struct PackedEntry {
  std::string name;  // in lower case, with the ending of its kind
  std::string bytes;
  bool plain = false;  // stays uncompressed, because it is large and should load at once
};

std::vector<PackedEntry> Convert(const std::filesystem::path& file, const std::shared_ptr<Look>& look);
