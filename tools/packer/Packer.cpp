/*
 * Readies the content in the constructor, then makes one bundle of each folder that a group of the
 * settings lists. Pack compares each folder's recipe with that of the last run, remakes what
 * differs on several threads, then writes the resources and removes bundles no longer listed.
 * Publish runs Pack first and writes the bundles again, with a version file, for a server. Show
 * and Hear write out one atlas or one sound from the same content. The threads only read the
 * content and settings they share; each job writes to its own entry of packed_.
 */
#include "Packer.h"

#include <zlib.h>

#include <atomic>
#include <future>
#include <thread>

#include "AssetConfigPrototype.h"
#include "Atlas.h"
#include "Cache.h"
#include "Convert.h"
#include "Film.h"
#include "Map.h"
#include "Mistakes.h"
#include "Sound.h"
#include "Tables.h"
#include "Texts.h"
#include "assets/AssetUtils.h"
#include "assets/EncryptDecrypt.h"
#include "assets/FilePathTools.h"
#include "engine/draw/Renderer.h"
#include "engine/io/Files.h"
#include "engine/scene/Engine.h"
#include "sdk/ConfigurationController.h"

namespace fs = std::filesystem;

namespace {

void Write(const std::string& file, std::string_view bytes) {
  if (!Files::Write(file, bytes)) throw std::runtime_error(file + " can't be written");
}

// The sums are taken of the bytes exactly as written, so a bundle that is written again needs them
// set again. Both Pack and Publish come through here for that.
void WriteBundle(const std::string& folder, const std::string& bytes, AssetBundleInfo& info) {
  Write(folder + "/" + info.AssetBundlePathAddress, bytes);
  info.Md5 = AssetUtils::FormatMD5(AssetUtils::CreateMD5(bytes));
  info.Crc = static_cast<std::uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

void OnAllCores(const std::vector<std::function<void()>>& jobs) {
  std::atomic<std::size_t> next = 0;
  // The number of cores may be unknown and come back as 0; one worker must still run. The workers
  // are declared after the counter, so they are destroyed, and waited for, before it goes.
  std::vector<std::future<void>> workers(std::max(1u, std::thread::hardware_concurrency()));
  for (auto& worker : workers)
    worker = std::async(std::launch::async, [&] {
      for (auto job = next++; job < jobs.size(); job = next++) jobs[job]();
    });
  // get() passes on what a job threw. The worker that threw takes no more jobs, while the others
  // carry on until none are left.
  for (auto& worker : workers) worker.get();
}

// What players agree to must be true of their game.
void CheckPages(const Content& content) {
  ConfigurationController settings;
  if (const auto* source = content.Find("Resources/Settings", "ConfigurationController.json"))
    ReadJson(source->bytes, settings);
  // Offline pages will do only while neither server address is set.
  const bool hasServer = !settings.API_Server_URL_Release.empty() || !settings.Res_Server_URL_Release.empty();
  for (auto& page : {settings.PrivacyPolicyURL, settings.TermsOfServiceURL}) {
    if (page.empty() || (hasServer && page.starts_with("Pages/Offline")))
      throw std::runtime_error(
          "the publisher's pages on privacy and terms are missing; docs/publishing.md tells how to name them");
    // A page under Pages/ must come with the game: Pages/Terms needs Terms.json in
    // Resources/Pages. Other addresses are not looked up.
    if (page.starts_with("Pages/") && !content.Find("Resources/Pages", page.substr(page.find('/') + 1) + ".json"))
      throw std::runtime_error("the settings name " + page + ", but content/Resources has no such page");
  }
}

// Players of another release would find bundles there that don't fit their list.
void CheckVersionIsFree(const std::string& platform, const AssetConfigController& settings) {
  if (!fs::exists(platform)) return;
  for (auto& file : fs::directory_iterator(platform)) {
    const auto name = file.path().filename().string();
    // The file of the same version code is passed over, so a release can be published again under
    // its own RootVersion.
    if (!name.starts_with("Version.") || name == "Version." + settings.VersionCode + ".txt") continue;
    VersionInfo other;
    ReadJson(Files::Read(file.path().string()).value(), other);
    if (other.Version == settings.RootVersion)
      throw std::runtime_error(other.Version + " is another release's; enter a higher \"RootVersion\"");
  }
}

}  // namespace

// The order matters. WriteMap writes atlases of its own, so it runs before each atlas gets a
// folder. Only then can FindAssets note where the assets lie and fill index_, which is written
// into the content right after. The prototype works on settings_ last, when the folders are
// settled; Pack goes by the groups found there.
Packer::Packer(const std::string& content, Audience audience) : audience_(audience), content_(content, audience) {
  if (const auto* look = content_.Find("Styles", "Look.xml")) look_ = ParseLook(look->bytes, look->file);
  CheckTables(content_);
  JoinTables(content_);
  WriteTextTables(content_);
  CastFilms(content_);
  WriteMap(content_);
  GiveEachAtlasAFolder();
  FindAssets();
  content_.Add(AtlasConfigController::kFolder, {"AtlasConfigController.json", WriteJson(index_), "SpriteAtlas/"});

  AssetConfigPrototype prototype;
  TakeSettings("AssetConfigPrototype.json", prototype);
  TakeSettings("AssetConfigController.json", settings_);
  prototype.Modify(settings_, content_, true);
}

void Packer::Pack(const std::string& shipped) {
  if (audience_ == Audience::Players) CheckPages(content_);
  PackedBundles last;
  // Without notes from a last run, last stays empty, no recipe matches and each bundle is made
  // anew.
  Guarded("packed.json", [&] { ReadJson(Files::Read(shipped + "/packed.json").value_or("{}"), last); });
  std::vector<std::function<void()>> jobs;
  for (auto& group : settings_.Groups)
    for (auto& bundle : group.Paths)
      if (auto [packed, isNew] = packed_.emplace(bundle.Path, last[bundle.Path]); isNew)
        jobs.push_back([&, packed = &packed->second] { PackBundle(bundle, shipped, *packed); });
  // This comes before the mistakes are written out below, as what is logged here belongs among
  // them.
  for (auto& [folder, sources] : content_.folders)
    if (!packed_.contains(folder) && !folder.starts_with("Resources"))
      Log::Error("{0} is packed by no group of Resources/Settings/AssetConfigPrototype.json", folder);
  OnAllCores(jobs);
  // The list inside the resources needs the sums of the bundles, so the jobs must be done first.
  PackResources(shipped);
  RemoveOldBundles(shipped);
  if (audience_ == Audience::Players) {
    for (auto* notes : {"/mistakes.txt", "/packed.json"}) fs::remove(shipped + notes);
  } else {
    Write(shipped + "/mistakes.txt", Mistakes::All());
    Write(shipped + "/packed.json", WriteJson(packed_));
  }
  TidyCache();
}

// The hashes stay those of the content: a player fetches only what differs from the bundles that came with the game.
void Packer::Publish(const std::string& shipped, const std::string& server) {
  const auto platform = server + "/" + std::string(FilePathTools::targetName);
  // Asked before Pack, so that a version already in use stops the run before any bundle is
  // written.
  CheckVersionIsFree(platform, settings_);
  Pack(shipped);
  auto& key = settings_.EnhancedEncryptionSecret;
  std::vector<std::function<void()>> jobs;
  for (auto& [folder, packed] : packed_)
    jobs.push_back([&, &info = packed.info] {
      const auto bundle = Files::Read(shipped + "/assetpack/" + info.AssetBundlePathAddress).value();
      // The cache entry is named by the Md5 that Pack left, before WriteBundle replaces it with
      // that of the recompressed bytes. HashString is not touched.
      WriteBundle(platform + "/" + settings_.RootVersion,
                  Cached(Sum("published " + info.Md5), [&] { return Zip(Unzip(bundle, key), key); }), info);
    });
  OnAllCores(jobs);
  // Written last, when the bundles that it lists are in place.
  Write(platform + "/Version." + settings_.VersionCode + ".txt", WriteJson(ListBundles()));
}

void Packer::Show(const std::string& atlas, const std::string& png) const {
  const auto* place = index_.GetAtlasPath(atlas);
  if (!place) throw std::runtime_error("there is no atlas " + atlas);
  // The path holds the atlas's name twice, as folder and as file: SpriteAtlas/Icons/Icons leads to
  // Icons.xml in SpriteAtlas/Icons.
  const auto* source = content_.Find(FilePathTools::GetDirectoryName(place->HdPath), place->AtlasName + ".xml");
  for (int number = 0; auto& page : DrawAtlas(*source, look_).pages) {
    for (auto& pixel : page.pixels) {  // on the green of a meadow
      // Red 255 at alpha 128 over the ground's 0xb8 gives (255 * 128 + 184 * 127) / 255 = 219.
      auto mix = [&](int shift, std::uint32_t ground) {
        const auto alpha = pixel >> 24;
        return ((pixel >> shift & 255) * alpha + ground * (255 - alpha)) / 255 << shift;
      };
      pixel = mix(0, 0xb8) | mix(8, 0xd9) | mix(16, 0x9a) | 0xff000000;
    }
    // The first page takes the name as given. The second page of shop.png goes to shop.2.png, as
    // number has moved on by then.
    Renderer::SavePng(page,
                      number++ == 0 ? fs::path(png) : fs::path(png).replace_extension(std::to_string(number) + ".png"));
  }
}

// Asks the files of the Audio folders in turn and writes only the first sound that answers to the
// name.
void Packer::Hear(const std::string& name, const std::string& target) const {
  for (auto& [folder, sources] : content_.folders)
    for (auto& source : sources) {
      if (!folder.starts_with("Audio")) continue;
      if (const auto played = PlaySounds(XmlFile(source.bytes, source.file), name); !played.empty())
        return Write(target, played.front().bytes);
    }
  throw std::runtime_error("nothing is called " + name);
}

// The file leaves the content even when it can't be parsed, so that PackResources doesn't pack it
// as it stands. A missing file leaves value as it was. source points into the list that is erased
// from, so it can't be used afterwards.
template <class T> void Packer::TakeSettings(std::string_view name, T& value) {
  const auto* source = content_.Find("Resources/Settings", name);
  if (!source) return;
  if (const auto json = ParseOrReport(*source)) Guarded(source->file, [&] { ReadJson(*json, value); });
  std::erase_if(content_.folders["Resources/Settings"], [&](auto& each) { return each.name == name; });
}

// Whatever else lies beside the atlases is drawn into one of them.
void Packer::GiveEachAtlasAFolder() {
  // The names are gathered first, because the second loop changes the map.
  // SpriteAtlas/Ui/Icons.xml moves to the folder SpriteAtlas/Ui/Icons and so can be a bundle of
  // its own.
  std::vector<std::string> folders;
  for (auto& [folder, sources] : content_.folders)
    if (folder.starts_with("SpriteAtlas")) folders.push_back(folder);
  for (auto& folder : folders)
    for (auto& source : content_.Take(folder))
      if (source.name.ends_with(".xml")) content_.Add(folder + "/" + source.Stem(), source);
}

// Where the assets lie that a template may name by a short path: "Common/CloseButton", "MergeIconAtlas/Herb_1".
void Packer::FindAssets() {
  for (auto& [folder, sources] : content_.folders)
    for (auto& source : sources) {
      if (folder.starts_with("Resources")) continue;
      const auto name = source.Stem(), path = folder + "/" + name;
      // An atlas is found by its name alone, other files by their path without the first folder:
      // Prefabs/Common/CloseButton is kept as common/closebutton, in prefabs/common.ab. Of two
      // equal keys the later one wins.
      places_[ToLower(IsAtlas(source) ? name : path.substr(path.find('/') + 1))] = ToLower(folder) + ".ab";
      if (!IsAtlas(source)) continue;
      if (index_.GetAtlasPath(name)) source.Report(0, "there are two atlases " + name);
      index_.AtlasPathNodeList.push_back(
          {.AtlasName = name, .HdPath = path, .SdPath = path, .IsLoose = IsLooseAtlas(source)});
    }
}

// Doesn't parse the XML, but tries each text in double quotes as a short path, whole and without
// its last part. MergeIconAtlas/Herb_1 is a sprite and has no place of its own, but mergeiconatlas
// has, so that bundle is named. Texts that match nothing are passed over.
std::set<std::string> Packer::DependenciesOf(const std::string& xml) const {
  std::set<std::string> names;
  for (auto open = xml.find('"'); open != xml.npos; open = xml.find('"', open + 1)) {
    const auto close = std::min(xml.find('"', open + 1), xml.size());
    const auto value = ToLower(std::string_view(xml).substr(open + 1, close - open - 1));
    for (auto& path : {value, value.substr(0, value.rfind('/'))})
      if (const auto place = places_.find(path); place != places_.end()) names.insert(place->second);
    // Going on from the closing quote keeps the gap between two values from being taken for a
    // value.
    open = close;
    if (open >= xml.size()) break;
  }
  return names;
}

void Packer::PackBundle(const BundleState& bundle, const std::string& shipped, Packed& packed) const {
  auto& sources = content_.folders.at(bundle.Path);
  auto& info = packed.info;
  // Names and dependencies are set before the recipe is compared: an asset can move to another
  // bundle while this folder's recipe stays the same. The sums in info remain those of the last
  // run if the bundle does.
  info.AssetBundleName = ToLower(bundle.Path) + ".ab";
  info.AssetBundlePathAddress = bundle.Address() + ".ab";

  // The key is part of the recipe, since a new key means that each bundle must be made again.
  auto ingredients = bundle.Path + settings_.EnhancedEncryptionSecret;
  std::set<std::string> dependencies;
  for (auto& source : sources) {
    ingredients += Ingredients(source, look_);
    if (source.name.ends_with(".xml") && !IsAtlas(source)) dependencies.merge(DependenciesOf(source.bytes));
  }
  // Templates may name assets of their own folder, but a bundle is not its own dependency.
  dependencies.erase(info.AssetBundleName);
  info.DependenciesBundleNames = {dependencies.begin(), dependencies.end()};

  const auto recipe = Sum(ingredients);
  // The file is looked for as well, since the notes may outlive it.
  if (packed.recipe == recipe && fs::exists(shipped + "/assetpack/" + info.AssetBundlePathAddress)) return;
  // The count is this thread's own, so mistakes in bundles made at the same time don't spoil this
  // recipe.
  const int before = Mistakes::OnThisThread();
  auto make = [&] {
    std::vector<PackedEntry> entries;
    for (auto& source : sources) std::ranges::move(Convert(bundle.Path, source, look_), std::back_inserter(entries));
    return Zip(std::move(entries), settings_.EnhancedEncryptionSecret);
  };
  // Only a folder with something drawn in it goes through the cache; others are simply made.
  WriteBundle(shipped + "/assetpack", std::ranges::any_of(sources, IsDrawn) ? Cached(recipe, make) : make(), info);
  info.HashString = info.Md5;
  // With a mistake in it, the bundle is made again each time, so that the mistake is told again.
  packed.recipe = Mistakes::OnThisThread() == before ? recipe : "";
}

// Each bundle of the groups must have its entry in packed_, or at() throws. UniqueID is a sum over
// HashString and not Md5, so the list in the resources and the one that Publish writes share one
// id, even where the bundles' bytes differ.
VersionInfo Packer::ListBundles() const {
  VersionInfo version{.Version = settings_.RootVersion, .UnityVersion = "1.0.0f1"};
  std::string all;
  for (auto& group : settings_.Groups) {
    auto item = std::make_shared<VersionItemInfo>();
    item->Version = group.Version;
    item->UpdateWholeGroup = group.UpdateWholeAB;
    for (auto& bundle : group.Paths) {
      auto& info = packed_.at(bundle.Path).info;
      item->Add(info.AssetBundleName, info);
      all += info.HashString;
    }
    version.ResGroups[group.GroupName] = item;
  }
  version.UniqueID = AssetUtils::FormatMD5(AssetUtils::CreateMD5(all));
  return version;
}

// What the game reads before any bundle is there keeps its folders in its name.
void Packer::PackResources(const std::string& shipped) const {
  constexpr std::string_view kResources = "Resources/";
  std::vector<PackedEntry> entries{{"versionfile/version.txt", WriteJson(ListBundles())},
                                   {"settings/atlasconfigcontroller.json", WriteJson(index_)},
                                   {"settings/assetconfigcontroller.json", WriteJson(settings_)}};
  for (auto& [folder, sources] : content_.folders)
    for (auto& source : sources) {
      if (!folder.starts_with(kResources)) continue;
      for (auto& [name, bytes, plain] : Convert(folder, source, look_))
        entries.push_back({ToLower(folder.substr(kResources.size())) + "/" + name, bytes, plain});
    }
  // Matched by the names they are packed under, in lower case, and encrypted only after
  // conversion. Whoever reads them needs the same TextKey.
  for (auto& entry : entries)
    if (entry.name == "settings/pluginsconfig.json" || entry.name == "settings/adunits.json")
      entry.bytes = EncryptDecrypt::Encrypt(entry.bytes, settings_.TextKey);
  Write(shipped + "/resources.ab", Zip(std::move(entries), ""));
}

// Files are matched by spelling, so the paths built here must have the form that GetFiles gives,
// or bundles in use would go too. A folder goes with its last file.
void Packer::RemoveOldBundles(const std::string& shipped) const {
  std::set<std::string> files;
  for (auto& [folder, packed] : packed_) files.insert(shipped + "/assetpack/" + packed.info.AssetBundlePathAddress);
  for (auto& file : FilePathTools::GetFiles(shipped + "/assetpack")) {
    if (files.contains(file)) continue;
    fs::remove(file);
    if (const auto folder = fs::path(file).parent_path(); fs::is_empty(folder)) fs::remove(folder);
  }
}
