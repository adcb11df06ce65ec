/*
 * Passes requests for assets to the one source that was set, loads built-in ones from a shipped
 * bundle, and looks up sprites and clips by name. Until a source is set, LoadAsset gives none
 * without a log line. SpriteAtlas::Find searches in the order that CompareNames defines.
 */
#include "engine/io/Assets.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/io/BundleFile.h"
#include "engine/io/Files.h"
#include "engine/scene/Engine.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {
// Not owned: whoever sets it must keep it alive while assets are loaded through it.
AssetSource* source = nullptr;
}

void SetAssetSource(AssetSource* value) { source = value; }

std::shared_ptr<Asset> LoadAsset(std::string_view path, std::string_view kind) {
  return source ? source->Load(path, kind) : nullptr;
}

bool HasAsset(std::string_view path, std::string_view kind) { return source && source->Has(path, kind); }

std::shared_ptr<Asset> LoadBuiltIn(std::string_view path, std::string_view kind) {
  const auto bundle = BundleFile::Open(Files::ShippedFolder() + "/resources.ab", "resources.ab");
  std::shared_ptr<Asset> asset;
  if (bundle) Guarded(path, [&] { asset = bundle->Load(ToLower(path), kind); });
  if (!asset) Log::Error("{0} did not come with the game", path);
  return asset;
}

std::string ToLower(std::string_view name) {
  std::string lower(name);
  for (auto& letter : lower)
    if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
  return lower;
}

int CompareNames(std::string_view a, std::string_view b) {
  for (std::size_t i = 0; i < a.size() && i < b.size(); ++i) {
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c; };
    // Folding to lower case puts '_' (95) before the letters (97 and up). Folding to upper case
    // would put it after them, and a list sorted one way can't be searched the other.
    if (const int order = lower(a[i]) - lower(b[i])) return order;
  }
  return a.size() < b.size() ? -1 : a.size() > b.size();
}

std::shared_ptr<Sprite> SpriteAtlas::Find(std::string_view sprite) const {
  const auto found =
      std::ranges::partition_point(sprites, [&](auto& each) { return CompareNames(each->name, sprite) < 0; });
  return found != sprites.end() && CompareNames((*found)->name, sprite) == 0 ? *found : nullptr;
}

NodeTemplate::~NodeTemplate() {
  if (prototype) prototype->Discard();
}

Node* NodeTemplate::Create(Node* parent) const { return prototype->Clone(parent); }

// Unlike sprites, clips are found with regard to case. The pointer leads into `clips` and lasts
// until that vector changes or is freed.
const AnimationClip* AnimationClips::Find(std::string_view clip) const {
  const auto found = std::ranges::find(clips, clip, &AnimationClip::name);
  return found != clips.end() ? &*found : nullptr;
}

}  // namespace engine
