// Packs the content into bundles, one a folder, with the version file that lists them and the settings of the game.
//   packer CONTENT SHIPPED                  a bundle whose files have not changed stays as it is
//   packer CONTENT show NAME PICTURE.png    draws one atlas, to look at
//   packer CONTENT hear NAME SOUND          plays one piece of music as .ogg, or one sound as .wav, to listen to

#include <openssl/evp.h>
#include <zip.h>
#include <zlib.h>

#include <cstring>
#include <future>
#include <iostream>
#include <set>

#include "AssetConfigPrototype.h"
#include "Atlas.h"
#include "Convert.h"
#include "Sound.h"
#include "assets/AssetUtils.h"
#include "assets/AtlasConfigController.h"
#include "assets/FilePathTools.h"
#include "assets/VersionInfo.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Renderer.h"

namespace fs = std::filesystem;

namespace {

std::atomic<int> mistakes = 0;

struct Packed {
  std::string recipe;  // a sum over everything that it was made of
  AssetBundleInfo info;
  FIELDS(Packed, recipe, info)
};
using PackedBundles = std::map<std::string, Packed>;  // what the last run has made

void WriteZip(const std::string& file, std::vector<PackedEntry> entries, const std::string& key) {
  std::ranges::sort(entries, {}, &PackedEntry::name);
  FilePathTools::CreateFolderByFilePath(file);
  int error = 0;
  auto* archive = zip_open((file + ".new").c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
  if (!archive) throw std::runtime_error(file + " can't be written");
  for (auto& [name, bytes, plain] : entries) {
    const auto index =
        zip_file_add(archive, name.c_str(), zip_source_buffer(archive, bytes.data(), bytes.size(), 0), 0);
    if (index < 0) throw std::runtime_error(file + " has two assets " + name);
    const auto place = static_cast<zip_uint64_t>(index);
    zip_set_file_compression(archive, place, plain ? ZIP_CM_STORE : ZIP_CM_DEFLATE, 0);
    zip_file_set_dostime(archive, place, 0, 0x21, 0);  // equal content makes equal files
    if (!key.empty()) zip_file_set_encryption(archive, place, ZIP_EM_AES_128, key.c_str());
  }
  if (zip_close(archive)) throw std::runtime_error(file + ": " + zip_strerror(archive));
  fs::rename(file + ".new", file);
}

std::vector<fs::path> FilesOf(const fs::path& folder, bool deep = false) {
  std::vector<fs::path> files;
  for (auto& file : FilePathTools::GetFiles(folder, "^[^.]", deep))
    if (!file.ends_with(".md")) files.push_back(file);
  return files;
}

class Packer {
 public:
  Packer(std::string content, std::string shipped) : content_(std::move(content)), shipped_(std::move(shipped)) {
    const auto look = Files::Read(content_ + "/Styles/Look.xml");
    if (look) look_ = ParseLook(*look, content_ + "/Styles/Look.xml");
    base_ = AssetUtils::CreateMD5(Files::Read("/proc/self/exe").value_or("") + look.value_or(""));
    if (const auto last = Files::Read(shipped_ + "/packed.json"))
      ReadJson(std::string_view(*last), GetSchema<PackedBundles>(), &last_);
  }

  void Show(const std::string& atlas, const std::string& png) const {
    const auto file = content_ + "/SpriteAtlas/" + atlas + ".xml";
    auto drawn = DrawAtlas(Files::Read(file).value_or(""), file, look_);
    for (auto& page : drawn.pages) {
      for (auto& pixel : page.pixels) {  // on the green of a meadow
        auto mix = [&](int shift, std::uint32_t ground) {
          const auto alpha = pixel >> 24;
          return ((pixel >> shift & 255) * alpha + ground * (255 - alpha)) / 255 << shift;
        };
        pixel = mix(0, 0xb8) | mix(8, 0xd9) | mix(16, 0x9a) | 0xff000000;
      }
      Renderer::SavePng(page, png);
    }
  }

  void Hear(const std::string& name, const std::string& target) const {
    for (auto* folder : {"/Audio", "/Audios"})
      for (auto& file : FilesOf(content_ + folder, true)) {
        const auto xml = Files::Read(file).value(), path = file.string();
        for (auto& played : PlaySounds(XmlFile(xml, path), name)) {
          Files::Write(target, played.bytes);
          return;
        }
      }
    throw std::runtime_error("nothing is called " + name);
  }

  void Pack() {
    AssetConfigPrototype prototype;
    ReadDocument("AssetConfigPrototype", prototype);
    ReadDocument("AssetConfigController", settings_);
    prototype.Modify(settings_, content_, true);
    CheckEveryFolderIsPacked();
    FindAssets();

    VersionInfo version{.Version = settings_.RootVersion, .UnityVersion = "1.0.0f1"};
    std::string all;
    for (auto& group : settings_.Groups) {
      auto item = std::make_shared<VersionItemInfo>();
      item->Version = group.Version;
      item->UpdateWholeGroup = group.UpdateWholeAB;
      for (auto& bundle : group.Paths) {
        const auto info = PackBundle(bundle);
        item->Add(info.AssetBundleName, info);
        all += info.HashString;
      }
      version.ResGroups[group.GroupName] = item;
    }
    version.UniqueID = AssetUtils::FormatMD5(AssetUtils::CreateMD5(all));
    PackResources(version);
    Files::Write(shipped_ + "/packed.json", WriteJson(made_));
    RemoveOldBundles();
  }

 private:
  template <class T> void ReadDocument(const std::string& name, T& value) {
    const auto file = content_ + "/Resources/Settings/" + name + ".json";
    try {
      ReadJson(std::string_view(Files::Read(file).value_or("{}")), GetSchema<T>(), &value);
    } catch (const JsonError& error) {
      Log::Error("{0}: {1}", file, error.what());
    }
  }

  void CheckEveryFolderIsPacked() {
    std::set<std::string> packed{"Resources"};
    for (auto& group : settings_.Groups)
      for (auto& bundle : group.Paths) packed.insert(bundle.Path);
    for (auto& folder : FilePathTools::GetDirectories(content_, "", true)) {
      const auto path = folder.substr(content_.size() + 1);
      if (!packed.contains(path) && !path.starts_with("Resources/") && !FilesOf(folder).empty())
        Log::Error("{0} is packed by no group of Resources/Settings/AssetConfigPrototype.json", folder);
    }
  }

  // Where the assets lie that a template may name by a short path: "Common/CloseButton", "MergeIconAtlas/Herb_1".
  void FindAssets() {
    for (auto& group : settings_.Groups)
      for (auto& bundle : group.Paths)
        for (auto& file : FilesOf(content_ + "/" + bundle.Path)) {
          const auto name = ToLower(file.stem().string()), path = ToLower(bundle.Path);
          if (IsPartOfAtlas(file)) continue;
          if (path.starts_with("spriteatlas")) {
            places_[name] = path + ".ab";
            index_.AtlasPathNodeList.push_back(
                {file.stem(), bundle.Path + "/" + file.stem().string(), bundle.Path + "/" + file.stem().string()});
          } else {
            places_[path.substr(path.find('/') + 1) + "/" + name] = path + ".ab";
          }
        }
  }

  std::set<std::string> DependenciesOf(const std::string& xml) const {
    std::set<std::string> names;
    for (auto open = xml.find('"'); open != xml.npos; open = xml.find('"', open + 1)) {
      const auto close = std::min(xml.find('"', open + 1), xml.size());
      const auto value = ToLower(std::string_view(xml).substr(open + 1, close - open - 1));
      for (auto& path : {value, value.substr(0, value.rfind('/'))})
        if (const auto place = places_.find(path); place != places_.end()) names.insert(place->second);
      open = close;
      if (open >= xml.size()) break;
    }
    return names;
  }

  AssetBundleInfo PackBundle(const BundleState& bundle) {
    const auto name = ToLower(bundle.Path) + ".ab", address = bundle.Address() + ".ab";
    const auto target = shipped_ + "/assetpack/" + address;
    const auto files = FilesOf(content_ + "/" + bundle.Path);
    auto recipe = base_ + settings_.EnhancedEncryptionSecret;
    std::set<std::string> dependencies;
    for (auto& file : files) {
      const auto bytes = Files::Read(file).value();
      recipe += file.filename().string() + AssetUtils::CreateMD5(bytes);
      if (file.extension() == ".xml" && !bundle.Path.starts_with("SpriteAtlas"))
        dependencies.merge(DependenciesOf(bytes));
    }
    dependencies.erase(name);
    recipe = AssetUtils::FormatMD5(AssetUtils::CreateMD5(recipe));

    auto& made = made_[name];
    if (const auto last = last_.find(name);
        last != last_.end() && last->second.recipe == recipe && fs::exists(target)) {
      made = last->second;
    } else {
      const int before = mistakes;
      std::vector<std::future<std::vector<PackedEntry>>> converted;
      for (auto& file : files)
        if (!IsPartOfAtlas(file))
          converted.push_back(std::async(std::launch::async, [this, file] { return ConvertOrReport(file); }));
      std::vector<PackedEntry> entries;
      for (auto& future : converted) std::ranges::move(future.get(), std::back_inserter(entries));
      WriteZip(target, std::move(entries), settings_.EnhancedEncryptionSecret);
      // With a mistake in it, the bundle is made again each time, so that the mistake is told again.
      made.recipe = mistakes == before ? recipe : "";
      const auto bytes = Files::Read(target).value();
      made.info.AssetBundleName = name;
      made.info.AssetBundlePathAddress = address;
      made.info.Md5 = AssetUtils::FormatMD5(AssetUtils::CreateMD5(bytes));
      made.info.HashString = made.info.Md5;
      made.info.Crc =
          static_cast<std::uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
    }
    made.info.DependenciesBundleNames = {dependencies.begin(), dependencies.end()};
    return made.info;
  }

  // A picture that lies beside the atlases and is drawn into one of them.
  static bool IsPartOfAtlas(const fs::path& file) {
    return file.extension() != ".xml" && std::ranges::find(file, "SpriteAtlas") != file.end();
  }

  std::vector<PackedEntry> ConvertOrReport(const fs::path& file) const {
    try {
      return Convert(file, look_);
    } catch (const std::exception& error) {
      Log::Error("{0}: {1}", file.string(), error.what());
      return {};
    }
  }

  // What the game reads before any bundle is there keeps its folders in its name.
  void PackResources(const VersionInfo& version) {
    std::vector<PackedEntry> entries{{"versionfile/version.txt", WriteJson(version)},
                                     {"settings/atlasconfigcontroller.json", WriteJson(index_)},
                                     {"settings/assetconfigcontroller.json", WriteJson(settings_)}};
    const auto folder = content_ + "/Resources";
    for (auto& file : FilesOf(folder, true)) {
      const auto path = ToLower(fs::relative(file.parent_path(), folder).string());
      if (file.stem() == "AssetConfigPrototype" || file.stem() == "AssetConfigController") continue;
      for (auto& entry : ConvertOrReport(file)) entries.push_back({path + "/" + entry.name, entry.bytes, entry.plain});
    }
    WriteZip(shipped_ + "/resources.ab", std::move(entries), "");
  }

  void RemoveOldBundles() const {
    std::set<std::string> addresses;
    for (auto& [name, packed] : made_) addresses.insert(shipped_ + "/assetpack/" + packed.info.AssetBundlePathAddress);
    for (auto& file : FilePathTools::GetFiles(shipped_ + "/assetpack"))
      if (!addresses.contains(file)) fs::remove(file);
  }

  std::string content_, shipped_;
  std::shared_ptr<Look> look_;
  std::string base_;  // what every bundle depends on: this program and the look
  AssetConfigController settings_;
  AtlasConfigController index_;
  std::map<std::string, std::string> places_;  // of assets, by their short paths
  PackedBundles last_, made_;
};

}  // namespace

int main(int count, char** arguments) {
  const std::string_view wish = count == 5 ? arguments[2] : "";
  if (count != 3 && wish != "show" && wish != "hear") {
    std::cerr << "usage: packer CONTENT SHIPPED\n       packer CONTENT show ATLAS PICTURE.png\n"
                 "       packer CONTENT hear NAME SOUND\n";
    return 2;
  }
  Log::Listen([](Log::Level level, const std::string&) { mistakes += level == Log::Errors; });
  try {
    if (wish == "show")
      Packer(fs::absolute(arguments[1]), "").Show(arguments[3], arguments[4]);
    else if (wish == "hear")
      Packer(fs::absolute(arguments[1]), "").Hear(arguments[3], arguments[4]);
    else
      Packer(fs::absolute(arguments[1]), fs::absolute(arguments[2])).Pack();
  } catch (const std::exception& error) {
    std::cerr << "error: " << error.what() << '\n';
    return 1;
  }
}
