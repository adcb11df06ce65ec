#pragma once
// NewDecoAssetManager loads decorations that come neither with the game nor in its version file. The server's path file
// names the file of each key; a file is downloaded when it is first wanted and stays on the disk.
//   decorations.DownPathFile({this, &Gallery::Open});
//   decorations.Load<Sprite>("bench", {this, &Gallery::Show});
// An asset stays loaded while somebody holds it, and so do the three that were held last.

#include "engine/io/Assets.h"
#include "framework/Singleton.h"

class NewDecoAssetManager : public Manager<NewDecoAssetManager> {
 public:
  void DownPathFile(Callback<void(bool isLoaded)> callback);
  void Download(std::string_view resKey, Callback<void(bool isHere)> callback);
  // Out of a bundle or, for a sprite, a PNG or JPEG file. Tells it, or none; at once when it is loaded.
  template <class T> void Load(std::string_view resKey, Callback<void(std::shared_ptr<T>)> callback) {
    Load(ToLower(resKey), T::kAsset,
         [callback](std::shared_ptr<Asset> asset) { callback(std::dynamic_pointer_cast<T>(asset)); });
  }
  void CleanUnusedAsset(std::size_t saveCount);

 protected:
  void Awake() override;

 private:
  struct ResProp {
    std::string BatchName, path;
    FIELDS(ResProp, BatchName, path)
  };
  struct AssetData {
    std::shared_ptr<Asset> asset;
    double lastUsingTime = 0;
  };

  void Load(const std::string& key, std::string_view kind, Callback<void(std::shared_ptr<Asset>)> callback);
  void BringUpToDate(const std::string& path, Callback<void(bool)> callback);
  bool ReadPathFile();

  std::map<std::string, ResProp> paths_;  // by key in lower case
  std::map<std::string, AssetData> loaded_;
};
