/*
 * Passes asset loading on to one shared source and finds sprites and clips by name within loaded
 * assets.
 */
#include "engine/Assets.h"

#include <algorithm>

#include "engine/Log.h"
#include "engine/Node.h"

namespace engine {

namespace {
// Not owned: whoever sets it must keep it alive while assets are loaded.
AssetSource* source = nullptr;
}

void SetAssetSource(AssetSource* value) { source = value; }

std::shared_ptr<Asset> LoadAsset(std::string_view path, std::string_view kind) {
  return source ? source->Load(path, kind) : nullptr;
}

std::shared_ptr<Sprite> SpriteAtlas::Find(std::string_view sprite) const {
  // A binary search, so sprites must stay sorted by name.
  const auto found = std::ranges::lower_bound(sprites, sprite, {}, [](auto& each) -> std::string_view { return each->name; });
  return found != sprites.end() && (*found)->name == sprite ? *found : nullptr;
}

NodeTemplate::~NodeTemplate() {
  if (prototype) prototype->Discard();
}

Node* NodeTemplate::Create(Node* parent) const { return prototype->Clone(parent); }

const AnimationClip* AnimationClips::Find(std::string_view clip) const {
  // Of clips with equal names the first wins. The result points into clips and lasts only while
  // that is unchanged.
  const auto found = std::ranges::find(clips, clip, &AnimationClip::name);
  return found != clips.end() ? &*found : nullptr;
}

}  // namespace engine
