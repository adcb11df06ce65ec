#pragma once
// BundleFile is a file full of assets: a zip archive with one entry an asset, called by the asset's name in lower case
// and an ending for its kind. Assets that were loaded live on when the bundle is closed.
//   if (auto home = BundleFile::Open(file, "prefabs/home.ab")) home->Load("uihomemain", NodeTemplate::kAsset);

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Task.h"
#include "engine/io/Assets.h"

struct zip;

namespace engine {

class BundleFile : public std::enable_shared_from_this<BundleFile> {
 public:
  // None when the file is missing or no bundle; the latter is logged.
  static std::shared_ptr<BundleFile> Open(const std::string& file, std::string name);
  static Task<std::shared_ptr<BundleFile>> OpenAsync(std::string file, std::string name);
  // Opens enciphered bundles.
  static void SetKey(std::string key);
  ~BundleFile();

  const std::string& Name() const { return name_; }
  // None when it has no such asset of this kind, Asset::kAsset standing for any. A damaged one throws.
  std::shared_ptr<Asset> Load(std::string_view lowerName, std::string_view kind);
  bool Has(std::string_view lowerName, std::string_view kind) const { return Find(lowerName, kind).index >= 0; }
  Task<std::shared_ptr<Asset>> LoadAsync(std::string lowerName, std::string_view kind);

  struct Entry {
    std::string name;       // without the ending
    std::string_view kind;  // empty when the engine knows no such kind
  };
  std::vector<Entry> Entries() const;

 private:
  struct Kind;
  struct Found {
    const Kind* kind = nullptr;
    std::int64_t index = -1;
  };
  BundleFile(zip* archive, std::string name) : archive_(archive), name_(std::move(name)) {}
  Found Find(std::string_view lowerName, std::string_view kind) const;
  std::string Read(std::int64_t index) const;
  std::shared_ptr<Texture> ReadTexture(std::int64_t index) const;

  static const Kind kKinds[];
  static std::shared_ptr<Asset> MakeAtlas(const BundleFile& bundle, const std::string& json, const std::string& place);

  mutable std::mutex mutex_;  // one reader at a time
  zip* archive_;
  std::string name_;
  std::string version_;  // the file and its time
};

// How an atlas lies in its bundle: this document, and its textures beside it as "NAME.0.tga" and so on.
struct AtlasEntry {
  std::string name;
  int page = 0;
  int x = 0, y = 0, width = 0, height = 0;
  float left = 0, top = 0, right = 0, bottom = 0;  // borders
  Vec2 pivot{0.5f, 0.5f};
  FIELDS(AtlasEntry, name, page, x, y, width, height, left, top, right, bottom, pivot)
};
struct AtlasFile {
  int pages = 0;
  std::vector<AtlasEntry> sprites;  // sorted by name, whatever its case
  FIELDS(AtlasFile, pages, sprites)
};

}  // namespace engine
