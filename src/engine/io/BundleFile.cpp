/*
 * Turns entries of a zip archive into assets. Find looks for a name with each ending that the
 * table kKinds gives for a kind; Load then hands the bytes of the entry to that row's maker, or
 * reads a picture straight into a Texture. The lock is taken inside Find, Read, ReadTexture and
 * Entries and is not recursive, so makers run without it and may call back into the bundle, as
 * MakeAtlas does for its pages. Workers can thus parse side by side while reads of one archive
 * wait for each other.
 */
#include "engine/io/BundleFile.h"

#include <libdeflate.h>
#include <zip.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <set>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Worker.h"
#include "engine/media/SoundReader.h"
#include "engine/scene/Template.h"

namespace engine {

namespace {

// Read in Open alone, so a bundle that is already open keeps the password it was opened with.
std::string key;

template <class T> std::shared_ptr<Asset> MakeText(const BundleFile&, const std::string& bytes, const std::string&) {
  auto text = std::make_shared<T>();
  text->text = bytes;
  return text;
}

template <auto Parse>
std::shared_ptr<Asset> MakeParsed(const BundleFile&, const std::string& xml, const std::string& place) {
  return Parse(xml, place);
}

// Bytes that the reader refuses end here as a log line and no clip, whereas an entry that is
// damaged in the archive throws from Read.
std::shared_ptr<Asset> MakeClip(const BundleFile&, const std::string& bytes, const std::string& place) {
  try {
    SoundReader reader(bytes);
    auto clip = std::make_shared<AudioClip>();
    clip->channels = reader.Channels();
    clip->rate = reader.Rate();
    if (place.ends_with(".ogg")) {
      clip->encoded = bytes;
      // 441000 frames at a rate of 44100 last 10 seconds. The length has to be stored, since
      // `samples` stays empty here.
      clip->encodedLength = static_cast<double>(reader.Frames()) / reader.Rate();
    } else {
      // A frame has one sample for each channel: 1000 frames in stereo need 2000.
      clip->samples.resize(reader.Frames() * static_cast<std::size_t>(reader.Channels()));
      reader.Read(clip->samples);
    }
    return clip;
  } catch (const std::exception& error) {
    Log::Error("{0} is no sound: {1}", place, error.what());
    return nullptr;
  }
}

}  // namespace

struct BundleFile::Kind {
  std::string_view name, ending;
  std::shared_ptr<Asset> (*make)(const BundleFile&, const std::string& bytes,
                                 const std::string& place);  // none: a texture
  bool anywhere = true;                                      // can be made on any thread
};

// The order matters, as Find takes the first row that fits. Asked for any kind, a .tga comes as a
// Texture, since that row stands before Sprite's, and a .wav wins over an .ogg of the same name. A
// row without a maker must stay `anywhere`, because LoadAsync calls the maker of the others
// unchecked.
const BundleFile::Kind BundleFile::kKinds[] = {
    {NodeTemplate::kAsset, ".prefab", &MakeParsed<&ParseTemplate>, false},
    {AnimationClips::kAsset, ".anim", &MakeParsed<&ParseClips>, false},
    {Look::kAsset, ".look", &MakeParsed<&ParseLook>},
    {SpriteAtlas::kAsset, ".spriteatlas", &MakeAtlas},
    {Texture::kAsset, ".tga", nullptr},
    {Sprite::kAsset, ".tga", nullptr},
    {AudioClip::kAsset, ".wav", &MakeClip},
    {AudioClip::kAsset, ".ogg", &MakeClip},
    {TextAsset::kAsset, ".json", &MakeText<TextAsset>},
    {TextAsset::kAsset, ".txt", &MakeText<TextAsset>},
    {TextAsset::kAsset, ".xml", &MakeText<TextAsset>},
    {TextAsset::kAsset, ".html", &MakeText<TextAsset>},
    {TextAsset::kAsset, ".bytes", &MakeText<TextAsset>},
};

void BundleFile::SetKey(std::string value) { key = std::move(value); }

std::shared_ptr<BundleFile> BundleFile::Open(const std::string& file, std::string name) {
  int error = 0;
  auto* archive = zip_open(file.c_str(), ZIP_RDONLY, &error);
  if (!archive) {
    // A bundle that isn't there is an ordinary answer; whatever else keeps it from opening is
    // logged.
    if (error != ZIP_ER_NOENT) Log::Error("{0} is no bundle", file);
    return nullptr;
  }
  if (!key.empty()) zip_set_default_password(archive, key.c_str());
  const std::shared_ptr<BundleFile> bundle(new BundleFile(archive, std::move(name)));
  // With an error code, last_write_time doesn't throw. The time is part of the version so that the
  // pictures of a replaced file count as unchecked.
  std::error_code gone;
  bundle->version_ =
      file + "@" + std::to_string(std::filesystem::last_write_time(file, gone).time_since_epoch().count());
  return bundle;
}

Task<std::shared_ptr<BundleFile>> BundleFile::OpenAsync(std::string file, std::string name) {
  // The strings are copied into the job, so nothing refers to the caller's arguments once the
  // coroutine is suspended.
  auto opening = InBackground<std::shared_ptr<BundleFile>>([file, name] { return Open(file, name); });
  co_return co_await opening;
}

BundleFile::~BundleFile() { zip_discard(archive_); }

std::shared_ptr<Asset> BundleFile::Load(std::string_view lowerName, std::string_view kind) {
  const auto found = Find(lowerName, kind);
  if (!found.kind) return nullptr;
  std::shared_ptr<Asset> asset;
  if (found.kind->make) {
    asset = found.kind->make(*this, Read(found.index),
                             name_ + "/" + std::string(lowerName) + std::string(found.kind->ending));
  } else {
    auto texture = ReadTexture(found.index);
    asset = texture;
    // A picture loaded as a Sprite is shown whole, with the pivot in its middle and one pixel to a
    // layout unit.
    if (found.kind->name == Sprite::kAsset) {
      auto sprite = std::make_shared<Sprite>();
      sprite->texture = texture;
      sprite->width = texture->width;
      sprite->height = texture->height;
      asset = sprite;
    }
  }
  // Replaces any name that the maker has set; the sprites inside an atlas keep theirs.
  if (asset) asset->name = lowerName;
  return asset;
}

// `kind` is a view that is kept across the wait, so its text must outlive the task, as the kAsset
// constants do.
Task<std::shared_ptr<Asset>> BundleFile::LoadAsync(std::string lowerName, std::string_view kind) {
  const auto found = Find(lowerName, kind);
  if (!found.kind) co_return nullptr;
  // Keeps the archive open until the job is done, even if the caller drops the bundle meanwhile.
  const auto self = shared_from_this();
  if (found.kind->anywhere) {
    auto loading =
        InBackground<std::shared_ptr<Asset>>([self, lowerName, kind] { return self->Load(lowerName, kind); });
    co_return co_await loading;
  }
  // These kinds must not be made on just any thread, so the job reads the bytes and the maker runs
  // here after the wait.
  auto reading = InBackground<std::string>([self, found] { return self->Read(found.index); });
  const auto bytes = co_await reading;
  auto asset = found.kind->make(*self, bytes, self->name_ + "/" + lowerName + std::string(found.kind->ending));
  if (asset) asset->name = lowerName;
  co_return asset;
}

std::vector<BundleFile::Entry> BundleFile::Entries() const {
  std::lock_guard lock(mutex_);
  std::vector<Entry> entries;
  for (zip_int64_t i = 0; i < zip_get_num_entries(archive_, 0); ++i) {
    const std::string_view file = zip_get_name(archive_, static_cast<zip_uint64_t>(i), 0);
    // Without a dot rfind gives npos, which min turns into an empty ending and so into no kind.
    // "icons.0.tga" splits at the last dot into "icons.0" and ".tga".
    const auto ending = std::min(file.rfind('.'), file.size());
    const auto kind = std::ranges::find(kKinds, file.substr(ending), &Kind::ending);
    entries.push_back(
        {std::string(file.substr(0, ending)), kind != std::end(kKinds) ? kind->name : std::string_view()});
  }
  return entries;
}

// For "click" as an AudioClip this tries "click.wav", then "click.ogg". The archive compares names
// by case, so the caller must have lowered them.
BundleFile::Found BundleFile::Find(std::string_view lowerName, std::string_view kind) const {
  std::lock_guard lock(mutex_);
  for (auto& each : kKinds) {
    if (each.name != kind && kind != Asset::kAsset) continue;
    const auto file = std::string(lowerName).append(each.ending);
    if (const auto index = zip_name_locate(archive_, file.c_str(), 0); index >= 0) return {&each, index};
  }
  return {};
}

namespace {

// An entry that is being read.
class Reader {
 public:
  // The bundle's mutex must be held for as long as a Reader lives. The size is checked before a
  // caller allocates by it, and before the entry is opened, as a constructor that throws runs no
  // destructor to close it.
  Reader(zip* archive, std::int64_t index) : archive_(archive), index_(static_cast<zip_uint64_t>(index)) {
    zip_stat_t about{};
    zip_stat_index(archive_, index_, 0, &about);
    if (about.size > kLargest) throw std::runtime_error("an entry of a bundle claims to be larger than any asset");
    size_ = about.size;
    checksum_ = about.crc;
    file_ = zip_fopen_index(archive_, index_, 0);
  }
  ~Reader() {
    if (file_) zip_fclose(file_);
  }
  std::size_t Size() const { return size_; }
  bool Read(void* to, std::size_t count) {
    return file_ && zip_fread(file_, to, count) == static_cast<zip_int64_t>(count);
  }

  // The archive compares its checksum only for somebody who reads on to the end.
  bool Ends() {
    char more = 0;
    // A failed checksum gives -1 here and an entry that goes on gives 1. Call this after a
    // successful Read, which has made sure that file_ isn't null.
    return zip_fread(file_, &more, 1) == 0;
  }

  // All that follows the head. The archive leaves out the checksum for a part of an entry, which is as well: its own
  // way takes longer than the reading. Whoever reads the picture again needn't have it `summed`.
  bool ReadPixels(std::string_view head, std::vector<std::uint32_t>& pixels, bool isSummed) {
    const auto size = pixels.size() * sizeof(std::uint32_t);
    const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> part(
        zip_source_zip(archive_, archive_, index_, 0, head.size(), 0), &zip_source_free);
    if (!part || zip_source_open(part.get()) != 0) return false;
    if (zip_source_read(part.get(), pixels.data(), size) != static_cast<zip_int64_t>(size)) return false;
    // The checksum covers the head too, so the sum begins there and goes on over the pixels, which
    // must still be as they lie in the file.
    return !isSummed ||
           libdeflate_crc32(libdeflate_crc32(0, head.data(), head.size()), pixels.data(), size) == checksum_;
  }

 private:
  static constexpr std::size_t kLargest = 128 << 20;  // bytes; a texture of 4096 by 4096 has half of that

  zip* archive_;
  zip_uint64_t index_;
  zip_file_t* file_;
  std::size_t size_;
  std::uint32_t checksum_;
};

}  // namespace

std::string BundleFile::Read(std::int64_t index) const {
  std::lock_guard lock(mutex_);
  Reader reader(archive_, index);
  std::string bytes(reader.Size(), 0);
  if (!reader.Read(bytes.data(), bytes.size()) || !reader.Ends()) throw std::runtime_error(name_ + " is damaged");
  return bytes;
}

namespace {

// The pictures whose checksum was right in this run. They are read again whenever nobody has shown them for a while.
class SoundPictures {
 public:
  bool Contains(const std::string& picture) {
    const std::lock_guard lock(mutex_);
    return pictures_.contains(picture);
  }
  void Add(const std::string& picture) {
    const std::lock_guard lock(mutex_);
    pictures_.insert(picture);
  }

 private:
  // A bundle's own mutex wouldn't do, since bundles on several threads share this set.
  std::mutex mutex_;
  std::set<std::string> pictures_;
} soundPictures;

}  // namespace

// Of all the forms of a TGA file only the one that needs no decoding: 32 bits a pixel, the top row first.
std::shared_ptr<Texture> BundleFile::ReadTexture(std::int64_t index) const {
  std::lock_guard lock(mutex_);
  Reader reader(archive_, index);
  const std::runtime_error damaged("a texture in " + name_ + " is damaged");
  std::uint8_t head[18] = {};
  if (!reader.Read(head, sizeof head)) throw damaged;
  auto texture = std::make_shared<Texture>();
  // Low byte first: 0 and 4 make 1024.
  texture->width = head[12] | head[13] << 8;
  texture->height = head[14] | head[15] << 8;
  const auto size = static_cast<std::size_t>(texture->width) * static_cast<std::size_t>(texture->height) * 4;
  // 256 by 128 pixels need 131072 bytes and the 18 of the head, 131090 together. An entry with
  // more or less than its head promises is refused before memory is set aside for it.
  if (head[2] != 2 || head[16] != 32 || size + sizeof head != reader.Size()) throw damaged;
  texture->pixels.resize(size / 4);
  const auto picture = version_ + "/" + std::to_string(index);
  const bool isSummed = !soundPictures.Contains(picture);
  if (!reader.ReadPixels({reinterpret_cast<const char*>(head), sizeof head}, texture->pixels, isSummed)) throw damaged;
  // Reached once the picture was right, so a damaged one is summed again at the next attempt.
  soundPictures.Add(picture);
  // 0xff102030 becomes 0xff302010, with alpha still in the top byte, where SpriteRenderer::Covers
  // looks for it. This must come after the checksum.
  for (auto& pixel : texture->pixels)  // blue and red change places
    pixel = (pixel & 0xff00ff00) | (pixel >> 16 & 0xff) | (pixel & 0xff) << 16;
  return texture;
}

std::shared_ptr<Asset> BundleFile::MakeAtlas(const BundleFile& bundle, const std::string& json,
                                             const std::string& place) {
  AtlasFile file;
  ReadJson(json, file);
  std::vector<std::shared_ptr<Texture>> pages;
  // "ui/home.ab/icons.spriteatlas" gives "icons", whose pages are "icons.0", "icons.1" and so on.
  const auto begin = place.rfind('/') + 1;
  const auto name = place.substr(begin, place.rfind('.') - begin);
  for (int i = 0; i < file.pages; ++i) {
    const auto page = bundle.Find(name + "." + std::to_string(i), Texture::kAsset);
    if (!page.kind) throw std::runtime_error(place + " lacks a page");
    pages.push_back(bundle.ReadTexture(page.index));
  }
  auto atlas = std::make_shared<SpriteAtlas>();
  for (auto& entry : file.sprites) {
    if (entry.page < 0 || entry.page >= file.pages) throw std::runtime_error(place + " has no page for " + entry.name);
    auto sprite = std::make_shared<Sprite>();
    sprite->name = entry.name;
    // The sprites of a page share its texture, which stays in memory as long as one of them is
    // held.
    sprite->texture = pages[static_cast<std::size_t>(entry.page)];
    sprite->x = entry.x;
    sprite->y = entry.y;
    sprite->width = entry.width;
    sprite->height = entry.height;
    sprite->left = entry.left;
    sprite->top = entry.top;
    sprite->right = entry.right;
    sprite->bottom = entry.bottom;
    sprite->pivot = entry.pivot;
    // Kept in the order of the document, which must be the one of CompareNames, or
    // SpriteAtlas::Find misses sprites.
    atlas->sprites.push_back(std::move(sprite));
  }
  return atlas;
}

}  // namespace engine
