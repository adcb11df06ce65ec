#pragma once
// StorageManager keeps the player's save game. Features take their record from it, read it and change it:
//   auto& home = StorageManager::Instance().GetStorage<StorageHome>();
//   home.level = 5;
// A change reaches the disk within the interval, one that is to be saved at once in the next frame. The save is read
// when the manager is first used.

#include "framework/Singleton.h"
#include "sdk/Stored.h"

class StorageManager : public Manager<StorageManager> {
 public:
  StorageManager();
  ~StorageManager() override;

  // A root record. It stays in its place; loading another save refills it.
  template <class T> T& GetStorage() { return *static_cast<T*>(Root(T::kName)); }

  std::string ToJson() const;
  void FromJson(std::string_view json);
  void Clear();

 private:
  void* Root(std::string_view name);

  struct Save;
  std::unique_ptr<Save> save_;
};
