#pragma once
// IFixManager lists the patches that came with the content. They are code from outside: their names are logged, and
// none is ever run.

#include <string>
#include <vector>

class IFixManager {
 public:
  static std::vector<std::string> Init();  // the names in "Patches/patchlist", which may be missing
};
