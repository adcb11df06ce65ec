#pragma once
// ResourcesManager is the one road by which the game loads what it shows. A path names a bundle by its folders and an
// asset by its last part, whatever the case. Loaded assets are cached for some minutes, and bundles close soon after
// their use; whoever shows an asset keeps it. An atlas stays until none of its sprites has been held for half a minute,
// or for a frame when the memory gets short.
//   auto home = ResourcesManager::Instance().LoadResource<NodeTemplate>("Prefabs/Home/UIHomeMain");
//   auto icon = ResourcesManager::Instance().GetSpriteVariant("MergeIconAtlas", "Herb_1");
// What is missing or broken gives none and a log line, and is tried again the next time. A damaged download is
// deleted, so that it is wanted again, and the bundle that came with the game stands in.
//
// Templates and LoadAsset name assets in short, below the folder of their kind: "Home/UIHomeMain",
// "MergeIconAtlas/Herb_1".

#include <set>

#include "assets/AssetBundleAsyncLoader.h"
#include "assets/OnMemoryAssetBundleManager.h"
#include "framework/Singleton.h"
#include "sdk/SDKEvents.h"

class ResourcesManager : public Manager<ResourcesManager>, public AssetSource {
 public:
  // With a deep path the bundle is the folder above that part of the path.
  template <class T>
  std::shared_ptr<T> LoadResource(std::string_view name, bool addToCache = true, std::string_view assetDeepPath = {}) {
    return std::static_pointer_cast<T>(LoadResource(name, T::kAsset, addToCache, assetDeepPath));
  }
  // Tells the asset, or none, at once when it is cached and else in a later frame.
  template <class T>
  void LoadResourceAsync(std::string_view name, Callback<void(std::shared_ptr<T>)> onFinished, bool isAddCache = true) {
    LoadResourceAsync(name, T::kAsset, isAddCache, [onFinished](const std::shared_ptr<Asset>& asset) {
      onFinished(std::static_pointer_cast<T>(asset));
    });
  }

  void RemoveCacheByPath(std::string_view name);
  void ReleaseRes(std::string_view path);       // forgets a cached asset and releases its bundle once
  void ReleaseBundle(std::string_view bundle);  // forgets all its cached assets and atlases
  void Clear();                                 // forgets every cached asset and atlas and closes every bundle
  void SetBundleCacheDuration(int seconds) { bundleCacheDuration_ = seconds; }
  void SetObjectCacheDuration(int seconds) { objectCacheDuration_ = seconds; }
  void SetAlwaysCache(bool always) { alwaysCache_ = always; }

  // --- Sprite atlases, by their names ---
  std::shared_ptr<Sprite> GetSpriteVariant(std::string_view atlasName, std::string_view spriteName,
                                           bool ignoreErrorLog = false);
  std::shared_ptr<SpriteAtlas> LoadSpriteAtlasVariant(std::string_view atlasName);
  std::string GetExistingSpriteAtlasPath(std::string_view atlasName);
  std::string GetNormalSpriteAtlasPath(std::string_view atlasName) const;  // the bundle's name
  void UnloadSpriteAtlasImmediateVariant(std::string_view atlasName);
  void UnloadSpriteAtlasByName(std::string_view atlasName);  // out of the kept atlases alone
  void SpareAtlas(std::string_view atlasName);               // once loaded, it stays while nothing shows it
  std::vector<std::string> GetAllCachedAtlasName() const;
  void UseSDAtlas(bool use) { useSdAtlas_ = use; }
  bool IsSdVariant() const { return useSdAtlas_; }

  // The same for atlases that the index doesn't know, looked for in some folders.
  void AddAtlasPrefix(std::string prefix) { atlasPrefixes_.push_back(std::move(prefix)); }
  std::shared_ptr<SpriteAtlas> LoadSpriteAtlas(std::string_view name);
  void LoadSpriteAtlasAsync(std::string_view name, Callback<void(std::shared_ptr<SpriteAtlas>)> onFinished);
  std::shared_ptr<Sprite> GetSprite(std::string_view atlasPath, std::string_view spriteName);
  void UnloadSpriteAtlas(std::string_view name);
  void UnloadSpriteAtlasImmediate(std::string_view name);

  // Opens a bundle over some frames. The handler gets its loader, or none when no such bundle exists.
  std::shared_ptr<AssetBundleAsyncLoader> LoadAssetBundleAsync(std::string_view path,
                                                               Callback<void(AssetBundleAsyncLoader*)> handler);

  std::shared_ptr<Asset> Load(std::string_view path, std::string_view kind) override;
  bool Has(std::string_view path, std::string_view kind) override;

 protected:
  void Awake() override;
  void Update() override;
  void OnDestroy() override;

 private:
  static constexpr int kMaxDependencyDepth = 6;
  static constexpr int kMaxRequests = 50;  // bundles that open at the same time

  struct CacheObject {
    std::shared_ptr<Asset> asset;
    std::string_view kind;
    double time = 0;
  };
  struct KeptAtlas {
    std::shared_ptr<SpriteAtlas> atlas;
    double lastUse = Clock::Time();
  };
  struct Place {
    std::string bundle, asset;
  };
  static Place PlaceOf(std::string_view key, std::string_view deepPath = {});

  std::shared_ptr<Asset> LoadResource(std::string_view name, std::string_view kind, bool addToCache,
                                      std::string_view deepPath);
  void LoadResourceAsync(std::string_view name, std::string_view kind, bool addToCache,
                         Callback<void(const std::shared_ptr<Asset>&)> onFinished);
  std::shared_ptr<Asset> Cached(std::string_view key, std::string_view kind) const;
  void AddCache(std::string key, std::shared_ptr<Asset> asset, std::string_view kind);
  void TryClearCache();
  std::shared_ptr<Asset> Read(std::shared_ptr<BundleFile> bundle, const Place& place, std::string_view kind);
  std::shared_ptr<BundleFile> Open(const std::string& name);
  static std::shared_ptr<BundleFile> OpenUndamaged(const std::string& name);
  std::shared_ptr<BundleFile> LoadBundle(const std::string& name, std::vector<std::string>& opened,
                                         std::vector<std::string>& visited, int depth);
  Task<> UnloadAssetbundle(std::vector<std::string> names);
  Task<> LoadFromAssetBundle(std::shared_ptr<BundleFile> bundle, std::string asset, std::string key,
                             std::string_view kind, bool addToCache,
                             Callback<void(const std::shared_ptr<Asset>&)> onFinished);
  void OnNotify(const DownloadFileEvent& event);

  std::shared_ptr<AssetBundleAsyncLoader> CreateLoader(const std::string& name);
  void StartLoader(AssetBundleAsyncLoader& loader);
  Task<> OpenFile(AssetBundleAsyncLoader* loader);

  std::shared_ptr<SpriteAtlas> KeepAtlas(const std::string& path);
  void ReleaseAtlas(const std::string& path);
  void ReleaseIdleAtlases();
  void ReleaseAtlasesIdleFor(double seconds);
  void MakeRoom();

  OnMemoryAssetBundleManager bundles_;
  std::map<std::string, CacheObject, std::less<>> objects_;  // by the path in lower case
  int bundleCacheDuration_ = 20;                             // seconds
  int objectCacheDuration_ = 120;
  bool alwaysCache_ = false;

  std::map<std::string, std::shared_ptr<AssetBundleAsyncLoader>, std::less<>> loaders_;
  std::vector<AssetBundleAsyncLoader*> requested_;  // since the last frame
  std::vector<AssetBundleAsyncLoader*> queue_;      // ready to open
  int places_ = kMaxRequests;

  bool useSdAtlas_ = false;
  std::map<std::string, KeptAtlas, std::less<>> atlases_;  // by path
  std::set<std::string, std::less<>> sparedAtlases_;       // by name
  std::vector<std::string> atlasPrefixes_{"SpriteAtlas/"};
};
extern template class Manager<ResourcesManager>;
