#pragma once
// A bundle is a zip archive. Equal entries make equal bytes.

#include <string>
#include <vector>

struct PackedEntry {
  std::string name;  // in lower case, with the ending of its kind
  std::string bytes;
  bool plain = false;  // stays uncompressed, because it is large and should load at once
};

// With a key, the entries are enciphered.
std::string Zip(std::vector<PackedEntry> entries, const std::string& key);
std::vector<PackedEntry> Unzip(const std::string& archive, const std::string& key);  // none of them is plain
