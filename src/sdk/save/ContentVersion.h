#pragma once
// ContentVersion keeps in each save the highest version of the content that has opened it. An older game, on a second
// phone or after a step back, doesn't know all that lies in such a save, and leaves it alone.

#include "framework/Singleton.h"
#include "sdk/save/Stored.h"

struct StorageContentVersion {
  Stored<std::string> highest;  // such as v1_0_2
  FIELDS(StorageContentVersion, highest)
};

class ContentVersion : public Singleton<ContentVersion> {
 public:
  ContentVersion();

  void Use(std::string version);  // the content of this version is loaded, and opens this save and later ones
  bool IsOlderThanSave() const;   // false while no content is loaded

  static bool IsBefore(std::string_view version, std::string_view other);  // v1_0_9 is before v1_0_10

 private:
  void MarkSave();

  StorageContentVersion& inSave_;
  std::string used_;
};
