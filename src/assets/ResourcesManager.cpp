/*
 * Loads assets out of bundles and decides how long they stay in memory. A name becomes a key in
 * lower case, and the key a bundle and an asset within it; the cached objects are asked first,
 * then the open bundles, then the files. Plain loads do this at once, while asynchronous ones go
 * through loaders that Update starts and opens within a limit. Atlases are kept apart, until their
 * sprites have gone unused for a while. Awake must run before the first load, since it sets the
 * key of the bundles.
 */
#include "assets/ResourcesManager.h"

#include <malloc.h>

#include "assets/AssetConfigController.h"
#include "assets/AtlasConfigController.h"
#include "assets/FilePathTools.h"
#include "assets/versions/VersionManager.h"
#include "engine/core/Format.h"
#include "engine/scene/Template.h"

void ResourcesManager::Awake() {
  EventBus::Register<DownloadFileEvent>({this, &ResourcesManager::OnNotify});
  auto& settings = AssetConfigController::Instance();
  // Overrides what the settings say, so that BundleMode() is true from here on.
  settings.UseAssetBundle = true;
  BundleFile::SetKey(settings.EnhancedEncryptionSecret);
  SetAssetSource(this);
  Every(10, &ResourcesManager::TryClearCache);
  Every(10, &ResourcesManager::ReleaseIdleAtlases);
}

// The engine holds a plain pointer to this manager, which must not outlast it.
void ResourcesManager::OnDestroy() { SetAssetSource(nullptr); }

void ResourcesManager::OnNotify(const DownloadFileEvent& event) {
  if (event.stage != "finish") return;
  // The next load reads the new file.
  bundles_.Unload(event.name, true);
  // Otherwise LoadSpriteAtlasVariant would go on handing out the atlases of the old file. The
  // event must name its bundle in lower case to match.
  std::erase_if(atlases_, [&](auto& kept) { return PlaceOf(ToLower(kept.first)).bundle == event.name; });
}

// --- Loading ---

ResourcesManager::Place ResourcesManager::PlaceOf(std::string_view key, std::string_view deepPath) {
  // The folder is the bundle: "prefabs/common/popup" is "popup" in "prefabs/common.ab".
  if (deepPath.empty())
    return {std::string(FilePathTools::GetDirectoryName(key)) + ".ab", std::string(FilePathTools::GetFileName(key))};
  // With a deepPath the bundle ends before that part: "prefabs/map/trees/oak" with "trees" is
  // found at 12, and the first 11 characters give "prefabs/map.ab", with "oak" as the asset.
  const auto deep = key.find(ToLower(deepPath));
  // At 0 no folder would be left to name the bundle, and deep - 1 would wrap around.
  if (deep == key.npos || deep == 0)
    throw std::invalid_argument(std::string(deepPath) + " is no part of " + std::string(key));
  return {std::string(key.substr(0, deep - 1)) + ".ab", std::string(FilePathTools::GetFileName(key))};
}

std::shared_ptr<Asset> ResourcesManager::LoadResource(std::string_view name, std::string_view kind, bool addToCache,
                                                      std::string_view deepPath) {
  auto key = FilePathTools::NormalizePath(ToLower(name));
  if (auto cached = Cached(key, kind)) return cached;
  TryClearCache();
  // Pictures may push out idle objects and atlases before they are loaded themselves.
  if (kind == SpriteAtlas::kAsset || kind == Sprite::kAsset) MakeRoom();
  // A deepPath that doesn't fit is logged like a failed load, and the caller gets null in either
  // case.
  try {
    const auto place = PlaceOf(key, deepPath);
    auto asset = Read(Open(place.bundle), place, kind);
    if (!asset)
      Log::Error("Asset not found at path:{0}", name);
    else if (addToCache)
      AddCache(std::move(key), asset, kind);
    return asset;
  } catch (const std::exception& error) {
    Log::Error("{0}: {1}", name, error.what());
    return nullptr;
  }
}

// Every road to an asset ends here. A damaged file gives way to another of its bundle, if the device has one.
std::shared_ptr<Asset> ResourcesManager::Read(std::shared_ptr<BundleFile> bundle, const Place& place,
                                              std::string_view kind) {
  for (; bundle; bundle = Open(place.bundle)) {
    try {
      // A null result goes back as it is; only an exception makes the file count as damaged.
      return bundle->Load(place.asset, kind);
    } catch (const std::exception& error) {
      Log::Error("{0}/{1}: {2}", place.bundle, place.asset, error.what());
    }
    // Goes on only while the version manager has another file to offer. The damaged bundle must
    // then leave memory, or Open would find it there and hand it back.
    if (!VersionManager::Instance().DropDamagedFile(place.bundle)) break;
    bundles_.Unload(place.bundle, true);
  }
  return nullptr;
}

// With what it depends on; they close again after a while.
std::shared_ptr<BundleFile> ResourcesManager::Open(const std::string& name) {
  std::vector<std::string> opened, visited;
  auto bundle = LoadBundle(name, opened, visited, 0);
  // Only the bundles that this call opened are released later; those it found open were counted
  // instead. With alwaysCache_ nothing is released.
  if (!alwaysCache_ && !opened.empty()) Run(UnloadAssetbundle(std::move(opened)));
  return bundle;
}

std::shared_ptr<BundleFile> ResourcesManager::OpenUndamaged(const std::string& name) {
  auto& versions = VersionManager::Instance();
  // Each round drops the file that failed, so that GetBundleFile can name another. It ends when
  // there is none left.
  do {
    if (auto bundle = BundleFile::Open(versions.GetBundleFile(name), name)) return bundle;
  } while (versions.DropDamagedFile(name));
  return nullptr;
}

std::shared_ptr<BundleFile> ResourcesManager::LoadBundle(const std::string& name, std::vector<std::string>& opened,
                                                         std::vector<std::string>& visited, int depth) {
  if (depth > kMaxDependencyDepth) {
    Log::Warning(
        "{0}.LoadBundle, path = {1}, dependency stack reach max count({2}, check if its a bad bundle strategy or "
        "a dead code cycle!)",
        "ResourcesManager", name, kMaxDependencyDepth);
    return nullptr;
  }
  // Noted before the dependencies are walked, so two bundles that need each other end the walk,
  // and one that several share is counted once in a load.
  visited.push_back(name);
  auto bundle = bundles_.GetAssetBundle(name);
  const auto info = VersionManager::Instance().GetAssetBundleInfo(name);
  if (!bundle) {
    bundle = OpenUndamaged(name);
    if (!bundle) return nullptr;
    opened.push_back(name);
    bundles_.AddAssetBundle(bundle, info);
  }
  // Walked for a bundle that was open already too, since what it needs may have closed before it.
  // A dependency that fails to open doesn't fail the bundle itself.
  for (auto& dependency : info.DependenciesBundleNames)
    if (std::ranges::find(visited, dependency) == visited.end()) LoadBundle(dependency, opened, visited, depth + 1);
  return bundle;
}

Task<> ResourcesManager::UnloadAssetbundle(std::vector<std::string> names) {
  co_await Seconds(bundleCacheDuration_);
  // Opened bundles start at the count 0. If nobody found one during the wait this closes it; if
  // two loads did, it goes from 2 to 1 and stays open.
  for (auto& name : names) bundles_.Unload(name, false);
}

void ResourcesManager::LoadResourceAsync(std::string_view name, std::string_view kind, bool addToCache,
                                         Callback<void(const std::shared_ptr<Asset>&)> onFinished) {
  const auto key = FilePathTools::NormalizePath(ToLower(name));
  // A hit calls back before this function returns, so callers can't count on a later frame.
  if (auto cached = Cached(key, kind)) return onFinished(cached);
  TryClearCache();
  const auto [bundleName, assetName] = PlaceOf(key);
  if (auto bundle = bundles_.GetAssetBundle(bundleName)) {
    Run(LoadFromAssetBundle(bundle, assetName, key, kind, addToCache, onFinished));
    return;
  }
  // The names are copied into the callback because it runs some frames later. `kind` stays a view,
  // so its text must live on, as that of the kAsset constants does.
  LoadAssetBundleAsync(bundleName,
                       {this, [=, this, assetName = assetName](AssetBundleAsyncLoader* loader) {
                          if (!loader) return onFinished(nullptr);
                          Run(LoadFromAssetBundle(loader->AssetBundle(), assetName, key, kind, addToCache, onFinished));
                        }});
}

Task<> ResourcesManager::LoadFromAssetBundle(std::shared_ptr<BundleFile> bundle, std::string asset, std::string key,
                                             std::string_view kind, bool addToCache,
                                             Callback<void(const std::shared_ptr<Asset>&)> onFinished) {
  std::shared_ptr<Asset> loaded;
  try {
    if (bundle) loaded = co_await bundle->LoadAsync(asset, kind);
  } catch (const std::exception&) {
    // Open finds the same bundle still in memory, so Read meets the damage again, drops the file
    // and turns to another one if there is any.
    loaded = Read(Open(bundle->Name()), {bundle->Name(), asset}, kind);
  }
  if (!loaded)
    Log::Error("Asset not found at path:{0}", key);
  else if (addToCache)
    AddCache(key, loaded, kind);
  // Called with null too, so that the caller learns of the failure.
  onFinished(loaded);
}

// --- The cache ---

std::shared_ptr<Asset> ResourcesManager::Cached(std::string_view key, std::string_view kind) const {
  const auto found = objects_.find(key);
  // An object isn't given out as another kind than it was cached as, except to those who ask for
  // the general Asset::kAsset.
  return found != objects_.end() && (found->second.kind == kind || kind == Asset::kAsset) ? found->second.asset
                                                                                          : nullptr;
}

void ResourcesManager::AddCache(std::string key, std::shared_ptr<Asset> asset, std::string_view kind) {
  // There is one place for each key, so a second kind under the same name replaces the first. The
  // time is that of adding and Cached doesn't renew it: even an object in steady use leaves the
  // cache when its time is up, and lives on with those who hold it.
  objects_[std::move(key)] = {std::move(asset), kind, Clock::Time()};
}

void ResourcesManager::TryClearCache() {
  if (alwaysCache_) return;
  std::erase_if(objects_, [this](auto& entry) { return Clock::Time() - entry.second.time > objectCacheDuration_; });
}

void ResourcesManager::RemoveCacheByPath(std::string_view name) {
  if (const auto found = objects_.find(FilePathTools::NormalizePath(ToLower(name))); found != objects_.end())
    objects_.erase(found);
}

void ResourcesManager::ReleaseRes(std::string_view path) {
  const auto key = FilePathTools::NormalizePath(ToLower(path));
  // Only an object that was in the cache gives back a count of its bundle, so a second release in
  // a row changes nothing.
  if (objects_.erase(key)) bundles_.Unload(PlaceOf(key).bundle, false);
}

void ResourcesManager::ReleaseBundle(std::string_view bundle) {
  // Drops what was loaded from the bundle but leaves the bundle open. Its name is compared in
  // lower case with ".ab".
  auto liesInIt = [&](auto& kept) { return PlaceOf(ToLower(kept.first)).bundle == bundle; };
  std::erase_if(objects_, liesInIt);
  std::erase_if(atlases_, liesInIt);
}

void ResourcesManager::Clear() {
  objects_.clear();
  atlases_.clear();
  bundles_.Clear();
}

// --- Bundles over some frames ---

void AssetBundleAsyncLoader::Complete(const std::shared_ptr<BundleFile>& bundle) {
  bundle_ = bundle;
  state_ = LoadState::State_Complete;
  const auto waiting = onComplete;
  // The list is emptied before its copy runs, so a handler that asks for this loader again joins a
  // new list and not the one being called.
  onComplete.Clear();
  waiting(this);
}

std::shared_ptr<AssetBundleAsyncLoader> ResourcesManager::LoadAssetBundleAsync(
    std::string_view path, Callback<void(AssetBundleAsyncLoader*)> handler) {
  auto loader = CreateLoader(FilePathTools::NormalizePath(ToLower(path)));
  if (!loader) {
    handler(nullptr);
    return nullptr;
  }
  loader->onComplete += std::move(handler);
  // Nothing is opened yet. The loader waits for the next Update, once however many ask for it, and
  // even a bundle that is open calls its handlers there; only an unknown one calls back at once.
  if (std::ranges::find(requested_, loader.get()) == requested_.end()) requested_.push_back(loader.get());
  return loader;
}

std::shared_ptr<AssetBundleAsyncLoader> ResourcesManager::CreateLoader(const std::string& name) {
  // An unknown name leaves an empty entry behind, so a later call asks the version manager again.
  auto& loader = loaders_[name];
  if (!loader) {
    auto info = VersionManager::Instance().GetAssetBundleInfo(name);
    if (info.AssetBundleName.empty()) {
      Log::Error("### abInfo Error: ###{0}", name);
      return nullptr;
    }
    loader = std::make_shared<AssetBundleAsyncLoader>(std::move(info));
  }
  // The bundle was closed after this loader had finished, so it has to start anew.
  if (loader->IsComplete() && !bundles_.CheckAssetBundleExists(name)) loader->state_ = LoadState::State_None;
  return loader;
}

void ResourcesManager::Update() {
  // The list is emptied first because StartLoader can call handlers that request more bundles.
  // Those wait for the next Update.
  for (auto* loader : std::exchange(requested_, {})) StartLoader(*loader);
  while (places_ > 0 && !queue_.empty()) {
    // OpenFile gives the place back when its file has been tried, so places_ limits how many open
    // side by side. The others wait in the order in which they came.
    --places_;
    Run(OpenFile(queue_.front()));
    queue_.erase(queue_.begin());
  }
}

void ResourcesManager::StartLoader(AssetBundleAsyncLoader& loader) {
  // There is nothing to open, but handlers were added that still need their call. Peek doesn't
  // count them as users.
  if (loader.IsComplete()) return loader.Complete(bundles_.Peek(loader.info_.AssetBundleName));
  // The handlers that were just added are called when the opening under way completes.
  if (loader.state_ == LoadState::State_Loading) return;
  loader.state_ = LoadState::State_Loading;
  loader.starting_ = true;
  for (auto& name : loader.info_.DependenciesBundleNames) {
    if (bundles_.GetAssetBundle(name)) continue;
    const auto dependency = CreateLoader(name);
    // Two that depend on each other: the one that began opens last.
    if (!dependency || dependency->starting_) continue;
    // With two dependencies to open this reaches 2, and whichever completes last puts the loader
    // in the queue. One that fails completes as well, so the count still comes down.
    ++loader.waiting_;
    // Holds a plain reference to the loader, which relies on loaders_ keeping its entries; Clear
    // leaves them alone too.
    dependency->onComplete += [this, &loader](AssetBundleAsyncLoader*) {
      --loader.waiting_;
      if (loader.waiting_ == 0) queue_.push_back(&loader);
    };
    StartLoader(*dependency);
  }
  loader.starting_ = false;
  // Nothing had to be waited for, so it can open right away.
  if (loader.waiting_ == 0) queue_.push_back(&loader);
}

Task<> ResourcesManager::OpenFile(AssetBundleAsyncLoader* loader) {
  auto& info = loader->info_;
  auto bundle = co_await BundleFile::OpenAsync(VersionManager::Instance().GetBundleFile(info.AssetBundleName),
                                               info.AssetBundleName);
  // Given back before anything below can fail, or a damaged file would cost a place for good.
  ++places_;
  // The opening beside the frames tries one file only. This repeats it on the spot and goes on to
  // other files of the bundle.
  if (!bundle) bundle = OpenUndamaged(info.AssetBundleName);
  if (!bundle) Log::Error("### Cant load AB : {0} ###", info.AssetBundleName);
  // A load that didn't wait may have opened it meanwhile.
  if (auto open = bundles_.Peek(info.AssetBundleName))
    bundle = open;
  else
    bundles_.AddAssetBundle(bundle, info);
  // Runs without a bundle too, since loaders that depend on this one would otherwise wait for
  // ever.
  loader->Complete(bundle);
}

// --- Atlases ---

std::string ResourcesManager::GetExistingSpriteAtlasPath(std::string_view atlasName) {
  const auto* node = AtlasConfigController::Instance().GetAtlasPath(atlasName);
  if (!node) {
    Log::Error("SpriteAtlas Path Error:{0}", atlasName);
    return "";
  }
  const auto bundle = ToLower(FilePathTools::GetDirectoryName(node->HdPath)) + ".ab";
  // The high resolution needs its bundle on the device; until then the low one takes its place.
  return !useSdAtlas_ && VersionManager::Instance().HasBundleFile(bundle) ? node->HdPath : node->SdPath;
}

std::string ResourcesManager::GetNormalSpriteAtlasPath(std::string_view atlasName) const {
  const auto* node = AtlasConfigController::Instance().GetAtlasPath(atlasName);
  if (!node) return "";
  // Goes by the setting alone and doesn't ask whether the bundle is on the device, unlike
  // GetExistingSpriteAtlasPath.
  return ToLower(FilePathTools::GetDirectoryName(useSdAtlas_ ? node->SdPath : node->HdPath)) + ".ab";
}

std::shared_ptr<SpriteAtlas> ResourcesManager::KeepAtlas(const std::string& path) {
  const auto kept = atlases_.find(path);
  // A kept atlas isn't subject to objectCacheDuration_. A failed load leaves no entry, so the next
  // call tries again.
  auto atlas = kept != atlases_.end() ? kept->second.atlas : LoadResource<SpriteAtlas>(path);
  if (atlas) atlases_[path] = {atlas};
  return atlas;
}

// Expects the bare name in its exact case, since ReleaseAtlasesIdleFor compares it with the last
// part of the path. It spares the atlas from that clean-up, not from the calls that unload it by
// name.
void ResourcesManager::SpareAtlas(std::string_view atlasName) { sparedAtlases_.emplace(atlasName); }

void ResourcesManager::ReleaseIdleAtlases() {
  constexpr double kIdleSeconds = 30;
  if (!alwaysCache_) ReleaseAtlasesIdleFor(kIdleSeconds);
}

// Whoever opens window after window does so faster than their pictures grow old. Before the memory gets short, what
// nobody shows goes earlier, the oldest first.
void ResourcesManager::MakeRoom() {
  constexpr std::size_t kRoomyHeap = 180 << 20;  // bytes
  const auto hasRoom = [] {
    const auto heap = mallinfo2();
    // The first number counts the bytes in use within the heap, the second the large blocks that
    // were mapped on their own, as big pictures can be.
    return heap.uordblks + heap.hblkhd < kRoomyHeap;
  };
  if (alwaysCache_) return;
  // Each step is stricter than the last: what is older than 60 seconds goes first, then 20, down
  // to whatever isn't of this very moment. It stops as soon as there is room, and the load goes
  // ahead even if there is none in the end.
  for (const double seconds : {60, 20, 5, 1, 0}) {
    if (hasRoom()) return;
    std::erase_if(objects_, [=](auto& entry) { return Clock::Time() - entry.second.time > seconds; });
    ReleaseAtlasesIdleFor(seconds);
  }
}

void ResourcesManager::ReleaseAtlasesIdleFor(double seconds) {
  // The atlas itself holds each sprite once, so a higher count means that someone else has it.
  const auto isHeld = [](auto& sprite) { return sprite.use_count() > 1; };
  std::vector<std::string> idle;
  for (auto& [path, kept] : atlases_) {
    if (sparedAtlases_.contains(FilePathTools::GetFileName(path))) continue;
    // Idle time runs from the last check that found a sprite held. If that was at second 100 and
    // the limit is 30, the atlas goes at the first check after second 130.
    if (std::ranges::any_of(kept.atlas->sprites, isHeld)) kept.lastUse = Clock::Time();
    if (Clock::Time() - kept.lastUse > seconds) idle.push_back(path);
  }
  // Erased in a loop of its own, since erasing while atlases_ is being walked would break the
  // iteration.
  for (auto& path : idle) {
    atlases_.erase(path);
    // The cache of objects may hold the same atlas and would keep its pictures in memory.
    RemoveCacheByPath(path);
  }
  if (!idle.empty()) malloc_trim(0);  // or the heap would keep their pages from the system
}

std::shared_ptr<SpriteAtlas> ResourcesManager::LoadSpriteAtlasVariant(std::string_view atlasName) {
  if (const auto* node = AtlasConfigController::Instance().GetAtlasPath(atlasName))
    if (const auto kept = atlases_.find(useSdAtlas_ ? node->SdPath : node->HdPath); kept != atlases_.end()) {
      kept->second.lastUse = Clock::Time();
      return kept->second.atlas;
    }
  const auto path = GetExistingSpriteAtlasPath(atlasName);
  return path.empty() ? nullptr : KeepAtlas(path);
}

std::shared_ptr<Sprite> ResourcesManager::GetSpriteVariant(std::string_view atlasName, std::string_view spriteName,
                                                           bool ignoreErrorLog) {
  if (const auto* node = AtlasConfigController::Instance().GetAtlasPath(atlasName); node && node->IsLoose) {
    // Each sprite is an asset beside the others in the atlas's folder: for the HdPath "a/b/Icons"
    // the sprite "x" is "a/b/x".
    const auto path = Format("{0}/{1}", {FilePathTools::GetDirectoryName(node->HdPath), spriteName});
    return LoadResource<Sprite>(path);
  }
  const auto atlas = LoadSpriteAtlasVariant(atlasName);
  auto sprite = atlas ? atlas->Find(spriteName) : nullptr;
  if (atlas && !sprite && !ignoreErrorLog)
    Log::Error("sprite load error, atlas : {0}, sprite name : {1}", atlasName, spriteName);
  return sprite;
}

void ResourcesManager::ReleaseAtlas(const std::string& path) {
  // Gives the bundle's count back only for an atlas that was kept, so a repeated call does
  // nothing.
  if (atlases_.erase(path)) ReleaseRes(path);
}

void ResourcesManager::UnloadSpriteAtlasImmediateVariant(std::string_view atlasName) {
  ReleaseAtlas(GetExistingSpriteAtlasPath(atlasName));
}

void ResourcesManager::UnloadSpriteAtlasByName(std::string_view atlasName) {
  // Forgets the atlas but leaves the cached object and the bundle's count as they are, which the
  // immediate variant releases too.
  atlases_.erase(GetExistingSpriteAtlasPath(atlasName));
}

std::vector<std::string> ResourcesManager::GetAllCachedAtlasName() const {
  std::vector<std::string> names;
  for (auto& [path, atlas] : atlases_) names.emplace_back(FilePathTools::GetFileName(path));
  return names;
}

std::shared_ptr<SpriteAtlas> ResourcesManager::LoadSpriteAtlas(std::string_view name) {
  // The first prefix under which the atlas loads wins, so their order matters. Those that fail
  // before it leave errors in the log.
  for (auto& prefix : atlasPrefixes_)
    if (auto atlas = KeepAtlas(prefix + std::string(name))) return atlas;
  return nullptr;
}

void ResourcesManager::LoadSpriteAtlasAsync(std::string_view name,
                                            Callback<void(std::shared_ptr<SpriteAtlas>)> onFinished) {
  // The loads of all prefixes share this count. With two prefixes the first failure makes it 1 and
  // stays silent; the second makes it 2 and reports null.
  const auto failures = std::make_shared<std::size_t>(0);
  for (auto& prefix : atlasPrefixes_) {
    const auto path = prefix + std::string(name);
    if (const auto kept = atlases_.find(path); kept != atlases_.end()) return onFinished(kept->second.atlas);
    LoadResourceAsync<SpriteAtlas>(path, {this, [this, path, failures, onFinished](std::shared_ptr<SpriteAtlas> atlas) {
                                            if (atlas)
                                              atlases_[path] = {atlas};
                                            else if (++*failures < atlasPrefixes_.size())
                                              return;
                                            onFinished(atlas);
                                          }});
  }
}

std::shared_ptr<Sprite> ResourcesManager::GetSprite(std::string_view atlasPath, std::string_view spriteName) {
  const auto atlas = LoadSpriteAtlas(atlasPath);
  return atlas ? atlas->Find(spriteName) : nullptr;
}

void ResourcesManager::UnloadSpriteAtlas(std::string_view name) {
  for (auto& prefix : atlasPrefixes_) atlases_.erase(prefix + std::string(name));
}

void ResourcesManager::UnloadSpriteAtlasImmediate(std::string_view name) {
  for (auto& prefix : atlasPrefixes_) ReleaseAtlas(prefix + std::string(name));
}

// --- The engine's own look-ups ---

namespace {
// Each kind has a folder of its own, which a short path leaves out.
std::string WholePath(std::string_view path, std::string_view kind) {
  constexpr std::pair<std::string_view, std::string_view> folders[] = {
      {NodeTemplate::kAsset, "Prefabs/"}, {AnimationClips::kAsset, "Animations/"}, {AudioClip::kAsset, "Audios/"},
      {Sprite::kAsset, "Textures/"},      {Texture::kAsset, "Textures/"},          {Look::kAsset, "Styles/"}};
  std::string whole(path);
  const auto lower = ToLower(path);
  if (lower.starts_with("audio/")) return whole;  // the sounds of the framework's views
  // The template "Common/Popup" becomes "Prefabs/Common/Popup", while a path that begins with its
  // folder, in whatever case, stays as it is.
  for (auto& [of, folder] : folders)
    if (of == kind && !lower.starts_with(ToLower(folder))) whole.insert(0, folder);
  return whole;
}
}  // namespace

std::shared_ptr<Asset> ResourcesManager::Load(std::string_view path, std::string_view kind) {
  // A sprite whose folder bears the name of an atlas, as in "Garden/Rose", comes from that atlas
  // and not from a file below "Textures/".
  if (kind == Sprite::kAsset && AtlasConfigController::Instance().GetAtlasPath(FilePathTools::GetDirectoryName(path)))
    return GetSpriteVariant(FilePathTools::GetDirectoryName(path), FilePathTools::GetFileName(path));

  // A template names dozens of assets: they neither count as users of their bundle nor keep it open.
  const auto whole = WholePath(path, kind), key = ToLower(whole);
  if (auto cached = Cached(key, kind)) return cached;
  const auto place = PlaceOf(key);
  const auto bundle = bundles_.Peek(place.bundle);
  // A closed bundle takes the full road, which opens it and what it depends on. So does an asset
  // that the open bundle lacks, whose absence is logged there.
  if (!bundle || !bundle->Has(place.asset, kind)) return LoadResource(whole, kind, true, {});
  auto asset = Read(bundle, place, kind);
  if (asset) AddCache(key, asset, kind);
  return asset;
}

bool ResourcesManager::Has(std::string_view path, std::string_view kind) {
  const auto key = ToLower(WholePath(path, kind));
  if (Cached(key, kind)) return true;
  const auto place = PlaceOf(key);
  auto bundle = bundles_.Peek(place.bundle);
  // The answer needs the bundle's list of contents, so a first question about a folder opens its
  // file. Open sees to its later release.
  if (!bundle) bundle = Open(place.bundle);
  return bundle && bundle->Has(place.asset, kind);
}

// Generates the members of Manager for this class here, where other files can link to them.
template class Manager<ResourcesManager>;
